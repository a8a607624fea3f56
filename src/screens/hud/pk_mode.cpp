// The choice of the PK mode, which decides which players the hero's attacks can harm. It slides out below the hero's panel.
#include "screens/hud/pk_mode.h"

#include <algorithm>

#include "base/covered.h"
#include "base/globals.h"
#include "base/screen.h"
#include "screens/guilds.h"
#include "screens/settings.h"
#include "screens/sieges.h"
#include "state/pk.h"
#include "world/map.h"
#include "world/roles.h"

namespace {

constexpr Ink blue{22, COLOR_RICH::Blue}, paleGold{22, COLOR_RICH::PaleGold}, red{22, COLOR_RICH::Red};

constexpr float slideTime = 0.45f;

struct Mode {
  int mode;
  const char *colour, *name, *meaning, *confirmed;
};
// The order here is the order on the page, while the number is what the hero's record and
// changePkMode() use. Rows must be matched by number, not by position: mode 4 stands in the second
// row.
constexpr Mode modes[] = {
    {0, "220-169-64-255", "【和平】", "不对任何玩家造成伤害", "切换为和平模式，不对任何玩家造成伤害"},
    {4, "230-69-4-255", "【全体】", "对任何玩家均造成伤害", "切换为全体模式，对任何玩家均造成伤害"},
    {3, "51-190-249-255", "【行会】", "对行会外的玩家造成伤害", "切换为行会模式，对行会外的玩家造成伤害"},
    {1, "22-210-63-255", "【善恶】", "只对灰名和红名玩家造成伤害", "切换为善恶模式，只对红名和灰名玩家造成伤害"},
    {2, "163-53-210-255", "【组队】", "对队伍外的玩家造成伤害", "切换为组队模式，只对非队友玩家造成伤害"},
};

// This level has two uses: below it choose() refuses a change, and on reaching it the player is
// told that the protection has ended.
int levelOfFreeChoice() { return globalValue(Global::levelToChoosePkMode); }

class PkMode : public Page {
 public:
  PkMode() : Page("PK模式") {
    onTap("beside", [this] { slideBack(); });
    // The three widgets of a mode share the index i, so it may go up only in the last call. The
    // handler keeps a reference to the mode, which stays valid because the table is static.
    for (int i = 0; const Mode& mode : modes) {
      write(nth("mode name", i), markup(22, mode.colour, mode.name));
      write(nth("meaning", i), markup(20, "250-250-250-255", mode.meaning));
      onTap(nth("mode", i++), [this, &mode] { choose(mode); });
    }
    write("warning", "恶意杀死其他玩家将受到系统惩罚");
    mark(PlayerPool.getHero()->pkMode);
    // Puts the panel one height away from its place, then slides it back by the same distance, so
    // it comes to rest where the layout has it.
    widget("panel")->moveBy(0, height());
    widget("panel")->run(moveBy(slideTime, {0, -height()}).ease(Ease::exponentialOut));
  }

 private:
  float height() const { return widget("panel")->size().height; }

  void mark(int current) {
    for (int i = 0; const Mode& mode : modes) widget<Image>(nth("mode", i++))->wear(mode.mode == current ? "row.on" : "row.off");
  }

  // The panel leaves in either case, even if the level is too low. The page stays open until the
  // slide ends, so mark() can still show the choice. The message of success comes later, from the
  // listener to pkModeConfirmed.
  void choose(const Mode& mode) {
    slideBack();
    if (PlayerPool.getHero()->dwLevel < levelOfFreeChoice())
      return PushMsg("未达到" + std::to_string(levelOfFreeChoice()) + "级之前无法切换PK模式");
    mark(mode.mode);
    changePkMode(mode.mode);
  }

  // Taps are switched off first, so that none can start a second slide or choose another mode
  // while the panel leaves. close() has to be last in the sequence, or the slide wouldn't be seen.
  void slideBack() {
    root().setEnabled(false);
    widget("panel")->run(sequence({moveBy(slideTime, {0, height()}), call([this] { close(); })}));
  }
};

Slot<PkMode> page;

// Tells the player that the protection of new heroes has ended, and other players can harm the hero.
class PKLife : public Page {
 public:
  PKLife() : Page("PK生涯") {
    write("advice", paleGold("1.尽早") + blue("加入行会") + paleGold("可获得其他成员的帮助\n2.灵活") + blue("调整PK模式") +
                        paleGold("可提升您的战斗体验\n3.") + blue("系统设置") + paleGold("面板中进行更多PK设置\n") +
                        "</Tres/UIEditor/Ostrel/zhuangbei/gantanhao.png,0,-12T/>" + red("您已脱离新手保护期！"));
    onTap("close", [this] { close(); });
    onTap("join guild", [] { PushUI(UI_guildHallPanel()); });
    onTap("settings", [] { PushUI(UI_Seting_Main()); });
  }
};
Slot<PKLife> protectionEnds;

// Waits while another screen is open or an NPC talks, since the player is reading that.
PerLogin<Timer> waitsToTell;
// Tries again every half second until the view is free, then opens the page.
void tellThatProtectionEnds() {
  constexpr Rect place{0, 185, 520, 424};
  if (isWorldCovered() || isCovered(place)) *waitsToTell = after(0.5, tellThatProtectionEnds);
  else PushUI(protectionEnds.open());
}

PerLogin<int> level;  // the hero's last known level; 0: he isn't in the world yet
// Tells only on the step across the threshold. If that is 50, a change from 49 to 50 or from 48 to
// 52 tells, one from 50 to 51 doesn't. The first level seen has 0 before it, so a hero who enters
// the world at 60 isn't told.
const Listening grown = heroChanged.listen([] {
  const RoleRef<HeroRecord> hero = PlayerPool.getHero();
  const int before = hero ? std::exchange(*level, hero->dwLevel) : 0;
  if (before && before < levelOfFreeChoice() && *level >= levelOfFreeChoice()) tellThatProtectionEnds();
});

// A number that isn't in the table gives no message.
const Listening confirmed = pkModeConfirmed.listen([](int now) {
  if (const auto mode = std::ranges::find(modes, now, &Mode::mode); mode != std::end(modes)) PushMsg(mode->confirmed);
});

}  // namespace

void openPkMode() {
  constexpr int fixed[] = {MapMark::betweenServers, MapMark::springRace, 54};  // special marks of maps
  if (siegeForbids(InCamp::free)) return;
  if (std::ranges::count(fixed, Map_GetNowMapData().nSpecialMark)) return PushMsg("PK模式不可更改");
  PushUI(page.open());
}
