// The page of the dragon ridge in the cross-server hub: when the ridge opens, and the way there.
#include "base/globals.h"
#include "base/screen.h"
#include "screens/dialogs.h"
#include "screens/dragon_ridge.h"
#include "screens/world.h"
#include "state/dragon_ridge.h"
#include "state/npcs.h"
#include "state/travel.h"

namespace {

using namespace COLOR_RICH;
// The page shows a button, a wait in days or a note of absence, depending on whether the ridge
// exists and how many days are left. update() works this out again on ridgeChanged and every
// second. The button serves both directions: its text and the path through go() depend on whether
// the hero is on the ridge at that moment.
constexpr Ink white{22, White}, green{22, Green};

std::string rules() {
  constexpr Ink red{22, "251-0-6-255"};
  return white("1. 魔龙岭在") + green("开服第" + globalValue(Global::serverDaysBeforeRidge) + "天") + white("或者") +
         green("合服第" + globalValue(Global::daysBetweenMergeAndRidge) + "天") + white("开启\n2. 只有") +
         green(globalValue(Global::rebirthsForRidge) + "转以上") + white("的玩家才能前往魔龙岭\n3. 魔龙岭地图在") +
         red("23:30 - 00:30关闭") +
         white(
             "，其余时间均可进入\n4. 魔龙岭中可能会遇到其他服务器的玩家，可能会遭遇PK以及物品掉落\n5. "
             "魔龙岭中") +
         red("部分功能受到限制") + white("，请返回主城进行操作\n6. 魔龙岭内有大量全新玩法和BOSS以供发掘\n7. 魔龙岭野怪每隔") +
         green("10分钟") + white("刷新一次，每次") + green("100只");
}

class AcrossServer_Project : public Page {
 public:
  AcrossServer_Project() : Page("跨服1V12") {
    Save_Local_Data(1, "AcrossServer_Project_InOrNot", "1");
    onTap("go", [this] { go(); });
    onTap("rules", [] { PushUI(UI_ActivityPumpkin_Explain(rules())); });
    listen(ridgeChanged, [this] { update(); });
    every(1, [this] { update(); });  // a new day may begin
    update();
  }

  void update() override {
    const int left = daysUntilRidge();
    write("go text", isOnDragonRidge() ? "返回主城" : "前往魔龙岭");
    // With 0 days left the button appears, and with 1 or more the wait does. Without a ridge both
    // stay hidden, whatever the number of days.
    showIf(ridgeIsThere() && left == 0, "go");
    showIf(ridgeIsThere() && left > 0, "wait");
    showIf(!ridgeIsThere(), "absent");
    write("days", std::to_string(left));
  }

 private:
  void go() {
    if (const int missing = rebirthsForRidge()) return PushMsg(std::to_string(missing) + "转可进入魔龙岭");
    // A hero who is already on the ridge skips this test, so he can go home even when the ridge
    // lets no one in.
    if (!isOnDragonRidge() && (daysUntilRidge() > 0 || !ridgeLetsIn())) return PushMsg("活动未开启");
    if (isOnDragonRidge()) leaveRidge();
    else g_FindNPCandOpenPanel(ridgeGuard);
    // Reached only when a journey has begun. A refusal returns earlier and leaves the player on
    // this page.
    showWorld();
  }
};

Slot<AcrossServer_Project> page;

}  // namespace

NodeRef UI_AcrossServer_Project() { return page.open(); }
void CloseUI_AcrossServer_Project() { page.close(); }
