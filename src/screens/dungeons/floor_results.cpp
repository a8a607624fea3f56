// The result of a floor in the tower, the boss forbidden area or the disordered realm.
#include <algorithm>

#include "base/classes.h"
#include "base/screen.h"
#include "engine/change.h"
#include "screens/dungeons.h"
#include "screens/kit/result_panel.h"
#include "screens/kit/slots.h"
#include "state/disordered_realm.h"
#include "state/dungeons.h"
#include "state/floor_instances.h"
#include "world/roles.h"

namespace {

// Shows what a cleared floor brought and leads on to the next floor, or out. floorEnds opens the
// window after a victory, except in the boss forbidden area, and passes a defeat to showDefeat().
// The window's kind picks the realm's or the tower's content, first in the constructor and then
// when the progress changes. Both end in leadUp(), which fills the slots and gives the button and
// the countdown the same action.
class FBClass_Success : public ResultPanel {
 public:
  FBClass_Success(int kind, int seconds) : ResultPanel("镇妖塔5") {
    for (const Tag button : {Tag("close"), Tag("leave")}) leadOn(button, send_msg_7_35);
    const auto tell = [=, this] {
      const int cleared = kind == IST_WXMJ ? realm->fbFloor : (*FBClassData)[IST_SKY].nNowFloors;
      // Progress may change without a new floor; then nothing is rebuilt and the countdown isn't
      // started again.
      if (changeTo(shown, cleared)) {
        if (kind == IST_WXMJ) tellOfRealm(seconds);
        else tellOfTower();
      }
    };
    tell();
    // The changes by the victory may arrive after it.
    listen(kind == IST_WXMJ ? realmChanged : floorsChanged, tell);
    if (kind == IST_SKY) listen(heroChanged, [this] { grey("go on", !canGoOn(IST_SKY)); });
  }

 private:
  void tellOfTower() {
    const FloorProgress& tower = (*FBClassData)[IST_SKY];
    std::vector<Reward> rewards;
    for (const auto& [item, count] : floorRewards(tower.nNowFloors, PlayerPool.getHero()->job))
      rewards.push_back({item, static_cast<double>(count)});
    const auto goOn = orLeave([] {
      if (canGoOn(IST_SKY)) send_msg_20_31();
      else send_msg_7_35();
    });
    leadUp(std::move(rewards), tower.nNowFloors >= floorsOf(IST_SKY), goOn);
    // Has to follow leadUp(), which greys the button only on the top floor, while canGoOn()
    // decides here.
    grey("go on", !canGoOn(IST_SKY));
  }

  // A floor that was cleared before has no rewards, so only the time is shown.
  void tellOfRealm(int seconds) {
    if (!realm->isrepeat) {
      const TableRow floor = mydb_wuxumijing_tbl[realm->fbFloor];
      // Floors are numbered from 1 up to the table's size: with 50 rows, floor 50 is the top and
      // leads out.
      const bool isTop = realm->fbFloor >= static_cast<int>(mydb_wuxumijing_tbl.size());
      return leadUp(readRewards(floor[columnOfClass("战士奖励", PlayerPool.getHero()->job)]), isTop, orLeave([isTop] {
                      if (isTop) send_msg_7_35();
                      else send_msg_19_32(false);
                    }));
    }
    // Passing true for isTop makes the countdown announce the closing, which fits the action of
    // leaving.
    leadUp({}, true, send_msg_7_35);
    write("cleared in", markup(26, COLOR_RICH::PaleGold, "本次通关时间：" + clearTime(seconds)));
    hide({"go on"});
  }

  void leadUp(std::vector<Reward> rewards, bool isTop, const std::function<void()>& goOn) {
    // The layout has 5 slots, so further rewards are cut off; fewer stay as they are.
    rewards.resize(std::min<std::size_t>(rewards.size(), 5));
    showGains({.slots = inRow("slot", 5), .names = inRow("name", 5), .nameSize = 18}, rewards);
    leadOn("go on", goOn);
    grey("go on", isTop);
    leadOnIn("ending", 10, isTop ? "秒后关闭面板" : "秒后进入下一层", goOn);
  }

  int shown = -1;  // the floor that was cleared
};

Slot<FBClass_Success> success{[] { return success.open(IST_SKY, 0); }};

const Listening ended = floorEnds.listen([](int kind, bool won, int seconds) {
  if (!won) showDefeat(kind == IST_BOSSFORBID ? 4 : 10);
  else if (kind != IST_BOSSFORBID)  // there the next floor is behind a gate
    PushUI(success.open(kind, seconds));
});

}  // namespace
