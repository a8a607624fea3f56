/*
 * Shows the treasure bowl, where the player activates one of several options and then claims a
 * reward for each of its days. The table bowlDays gives the options, their costs and their
 * rewards, and CornucopiaInfo tells what is active, waiting or taken. Taps send requests and
 * change nothing on the page themselves; it redraws when the bowl or the hero changes, or when the
 * day turns. The first draw with table data creates the tabs, and what reads the chosen option
 * needs them.
 */
#include "state/treasure_bowl.h"

#include "base/screen.h"
#include "engine/change.h"
#include "screens/kit/activity_hub.h"
#include "screens/kit/activity_rows.h"
#include "screens/kit/slots.h"
#include "screens/kit/tabs.h"
#include "screens/offers.h"
#include "state/chat_text.h"
#include "state/welfare.h"
#include "world/roles.h"

namespace {

constexpr Ink green{20, COLOR_RICH::Green}, paleGold{20, COLOR_RICH::PaleGold};

// Both numbers count from 1, as the requests and CornucopiaInfo expect them.
struct Day {
  int option, number;
};

class DayLine : public Row<Day> {
 public:
  DayLine() : Row("特惠活动10") {
    onTap("claim", [this] { send_msg_28_135(entry().option, entry().number); });
  }
  void draw(const Day& day) override {
    write("text", "第" + std::to_string(day.number) + "天");
    // Days count from 1 but the rows from 0, hence the subtraction.
    g_InitItemCell(*this, {.slots = inRow("slot1", 4), .scale = 0.8f}, readRewards(bowlDays(day.option)[day.number - 1]["奖励"]));
    showClaim(*this, {}, CornucopiaInfo->waits(day.option, day.number), CornucopiaInfo->had(day.option, day.number));
  }
};

class Activity_Cornucopia : public ActivityPage {
 public:
  Activity_Cornucopia() : ActivityPage("新春活动10") {
    onTap("activate", [this] { send_msg_28_133(chosen()); });
    // The text has a link just when the option asks for the month card; it leads to that tab of
    // the welfare centre.
    widget<Label>("condition")->onLink([](auto&...) { PushUI(UI_welfareManager(welfareType::monthCard)); });
    for (Event<>* event : {&treasureBowlChanged, &heroChanged}) listen(*event, [this] { update(); });
    // The lambda keeps the last day it saw, so the page redraws when the day turns and not every
    // second.
    every(1, [this, day = CornucopiaInfo->dayOfIt()]() mutable {
      if (changeTo(day, CornucopiaInfo->dayOfIt())) update();
    });
  }

  void draw(const ActivityDetailRecord&) override {
    // An empty first option means that the table has none at all. Leaving here avoids the rows and
    // tabs that the rest depends on.
    if (bowlDays(1).empty()) return hide({"activation"});
    // Built once, so later redraws keep the player's choice.
    if (!tabs) {
      std::vector<std::string_view> names;
      // Options must be numbered from 1 without a gap, since the first empty one ends the loop.
      for (int option = 1; !bowlDays(option).empty(); ++option) names.push_back(bowlDays(option)[0]["名称"]);
      tabs.emplace(
          *this, Tag("tabs"), names,
          [this](int) {
            update();
            list("days")->toStart();
          },
          firstToShow() - 1);
    }
    using namespace COLOR_RICH;
    const int option = chosen();
    const TableRow& row = bowlDays(option)[0];
    const int held = CornucopiaInfo->curgoldjade;
    write("jade", markup(20, White, "当前可用金玉：") + markup(20, held > 0 ? Green : Red, std::to_string(held)), Align::right);
    const bool active = CornucopiaInfo->activated(option);
    show({"activation"}, !active);
    constexpr float below = 344, alone = 418;
    // The list grows from 344 to 418 once the activation part above is hidden.
    widget("days")->setSize({widget("days")->size().width, active ? alone : below});
    // The part about jade is left out if the option costs none.
    const std::string costs =
        green(row["激活消耗元宝"]) +
        (row["激活消耗金玉"] ? paleGold("元宝和") + green(row["激活消耗金玉"]) + paleGold("金玉可激活") : paleGold("元宝可激活"));
    // A row with a VIP requirement names the level to reach; otherwise the name becomes a link to
    // what must be activated.
    const std::string gate =
        row["需求vip"] ? paleGold("到达" + row["名称"]) : paleGold("激活") + green(link("福利中心", row["名称"], "33"));
    write("condition", gate + paleGold("且消耗") + costs);
    std::vector<Day> days;
    for (int day = 1; day <= std::ssize(bowlDays(option)); ++day) days.push_back({option, day});
    list("days").renew<DayLine>(days, {.gap = 6});
    for (int other = 1; !bowlDays(other).empty(); ++other) tabs->dot(other - 1, CornucopiaInfo->waits(other));
  }

 private:
  // Tabs count from 0, options from 1. The tabs must exist already.
  int chosen() const { return tabs->chosen() + 1; }

  // Returns an option with a reward to claim, or else one that can be activated.
  static int firstToShow() {
    for (const TreasureBowl::Option& active : CornucopiaInfo->awardInfos)
      if (CornucopiaInfo->waits(active.acttype)) return active.acttype;
    // Reached if no reward waits; the lowest option that can be activated wins, and option 1 is
    // the fallback.
    for (int option = 1; !bowlDays(option).empty(); ++option)
      if (CornucopiaInfo->canActivate(option)) return option;
    return 1;
  }

  std::optional<Tabs> tabs;
};

HostedPage<Activity_Cornucopia> page{{PageType::treasureBowl}};

}  // namespace
