/*
 * Shows the spirit mine as a frame around one tab at a time. Choosing a tab replaces the old one,
 * asks the server for its data and waits, and each later change of the mine or the hero is passed
 * to the tab through update, which also ends the waiting. The remaining time runs separately, once
 * a second.
 */
#include "base/screen.h"
#include "screens/events.h"
#include "screens/kit/part.h"
#include "screens/kit/tabs.h"
#include "screens/kit/waiting.h"
#include "screens/shop.h"
#include "screens/spirit_mine/tabs.h"
#include "state/activities.h"
#include "state/spirit_mine.h"
#include "world/roles.h"

namespace {

using namespace COLOR_RICH;

class Mine_Main : public Page {
 public:
  Mine_Main() : Page("灵石矿脉"), activity(mineActivity()) {
    onTap("close", [this] { close(); });
    onTap("recharge", [] { PushUI(UI_payMain()); });
    constexpr bool opens = false;
    if (activity) send_msg_28_17(menuOf(activity), opens);
    send_msg_2_148();
    if (activity) send_msg_28_59(menuOf(activity), activity);
    for (Event<>* change : {&spiritMineChanged, &heroChanged}) listen(*change, [this] { update(); });
    every(1, [this] { tellTime(); });
    listen(activityDetailTold, [this](int) { tellTime(); });
    // Builds the first tab, which update needs to exist.
    show(veins);
  }

  void update() override {
    write("ingots", std::to_string(PlayerPool.getHero()->dwZhuGold));
    write("stones held", std::to_string(MineInfo->mine));
    tab->update();
    // The ranking arrives separately from the other data, so it has a flag of its own to wait for.
    if (tabs.chosen() == ranking ? MineInfo->isRankingKnown : MineInfo->known) waiting.end();
  }

 private:
  enum Tab { veins, ranking, privileges, shop };

  void show(int wanted) {
    // The order must match both the enum and the captions of the tabs, since the chosen number is
    // the index.
    constexpr std::unique_ptr<MineTab> (*make[])() = {mineVeinsTab, mineRankingTab, minePrivilegesTab, mineShopTab};
    // Takes the old tab's widgets off the screen before the next line destroys their owner.
    if (tab) tab->root().remove();
    tab = make[wanted]();
    addPart(widget("tab"), *tab);
    waiting.ask(wanted == ranking ? send_msg_2_148 : send_msg_2_146);
    Widgets::show({"money", "time"}, wanted != ranking);
    showIf(wanted == veins, "recharge");
    update();
    tellTime();
  }

  void tellTime() const {
    // No detail may have arrived yet, in which case the time stays as it is.
    if (const ActivityDetailRecord* record = ActivityInfo->detail(activity))
      write("time", markup(20, White, "剩余时间：") + markup(20, Green, g_GetActivitFormatTime(record->secondsLeft())));
  }

  const int activity;
  std::unique_ptr<MineTab> tab;
  Waiting waiting{*this, "tab"};
  Tabs tabs{*this, Tag("tabs"), {"矿脉", "排名", "特权", "商城"}, [this](int chosen) { show(chosen); }};
};

Slot<Mine_Main> page;

}  // namespace

NodeRef UI_Mine_Main() { return page.open(); }
