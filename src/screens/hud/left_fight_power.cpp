/*
 * Announces a change of the hero's fight power with a notice, and lets roll() run the HUD's number
 * afterwards. update() sets shown when it pushes the notice, so isCurrent() already holds while
 * the number still lags behind.
 */
#include "screens/hud/left_fight_power.h"

#include "base/covered.h"
#include "base/notices.h"
#include "engine/action.h"
#include "screens/kit/rolling_number.h"
#include "screens/role.h"
#include "world/roles.h"

namespace {

constexpr int pulse = 1;

std::int64_t now() { return PlayerPool.getHero()->nFighting; }

constexpr Rect celebrationPlace{530, 480, 480, 48};

}  // namespace

FightPower::FightPower(const Widgets& hud) : group(hud.widget("fight power")), number(hud.widget<Label>("fight power text")) {}

bool FightPower::isCurrent() const { return shown == now(); }

void FightPower::update() {
  if (shown == 0 || isCurrent()) {
    shown = now();
    number->write(std::to_string(shown));
    return;
  }
  CloseUI_FightValueFromeMUI();
  // A closed celebration can't let the number roll to its value any more, so the value is written here.
  if (!rolling.running()) number->write(std::to_string(shown));
  if (isCovered(celebrationPlace) || celebration.running()) return;
  // Changes within the 0.1 s become one celebration: 100, then 150, then 180 gives a single notice
  // from 100 to 180.
  celebration = after(0.1, [this] {
    if (isCurrent()) return;
    PushNotice(UI_FightValue(shown, now()));
    shown = now();
  });
}

void FightPower::roll(std::int64_t from, std::int64_t to) {
  rolling.stop();
  group->stopAction(pulse);
  // A pulse that was cut off may have left the group at another scale, such as 0.9.
  group->setScale(1);
  group->run(sequence({scaleTo(0.05f, 0.9f), scaleTo(0.033f, 1.1f), scaleTo(0.017f, 1),
                       call([=, this] { rolling = rollNumber(number, from, to); })})
                 .tagged(pulse));
}
