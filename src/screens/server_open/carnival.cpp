// The carnival of the server's first days. Each day has quests and is an activity of its own.
#include <algorithm>

#include "base/request_end.h"
#include "base/screen.h"
#include "engine/change.h"
#include "screens/items.h"
#include "screens/kit/activity_hub.h"
#include "screens/kit/activity_rows.h"
#include "screens/kit/item_icon.h"
#include "screens/kit/slots.h"
#include "screens/kit/waiting.h"
#include "state/function_gate.h"
#include "state/items.h"

namespace {

constexpr int days = 10;

FunctionId functionOf(const ActivityCellRecord& quest) {
  return FunctionId{quest.can || quest.get ? 0 : std::max<int>(quest.row()["功能展示|Function"], 0)};
}

class QuestLine : public ClaimLine {
 public:
  explicit QuestLine(const std::function<void(const ActivityCellRecord&)>& act) : ClaimLine("\x7f开服嘉年华1") {
    onTap("claim", [this, act] { act(entry()); });
  }
  void draw(const ActivityCellRecord& quest) override {
    ClaimLine::draw(quest);
    writeProgress(quest, quest.value);
    const bool leads = functionOf(quest) > 0;
    caption(leads ? "前 往" : "领 取", "已领取");
    if (leads) grey("claim", false);
    g_InitItemCell(*this, {.slots = inRow("slot1", 5), .scale = 0.7f}, rewardsOf(quest));
  }
};

class Carnival : public ActivityPage {
 public:
  Carnival() : ActivityPage("\x7f开服嘉年华") {
    for (int day = 1; day <= days; ++day) onTap(buttonOf(day), [this, day] { choose(day); });
    onTap("special", [this] {
      if (const int item = specialItem()) PushUI(UI_baseEquipMain(item));
    });
    widget<List>("quests")->showBar(false);
    listen(activitiesChanged, [this] { showDays(); });
  }

  void draw(const ActivityDetailRecord& record) override {
    waiting.end();
    if (changeTo(drawn, record.subid)) list("quests")->toStart();  // quests of another day
    list("quests").renew<QuestLine>(cells(), {.gap = 6}, std::function([this](const ActivityCellRecord& quest) {
                                      const FunctionId function = functionOf(quest);
                                      if (function) leadTo(function);
                                      else claim(quest);
                                    }));
    const int item = specialItem();
    iconIn(widget("special item")).setItemData(item);
    write("special name", markup(22, itemColour(item), itemName(item)));
    write("power", std::to_string(EquipInfo.getEquipAttack({.dwBaseID = item})));
    chosen = record.subid;
    showDays();
  }

 private:
  // Returns the main id of the latest day that has begun; 0: none.
  static int newest() {
    int last = 0;
    for (const int mainId : ActivityInfo->openIn(ActivityMenu::Open))
      if (pageTypeOf(mainId) == PageType::carnivalDay) last = std::max(last, mainId);
    return last;
  }
  static int dayOf(int mainId) {
    const std::vector<TableRow>& entries = entriesOf(mainId);
    return entries.empty() ? 0 : int(entries[0]["关键字3|key3"]);
  }

  void showDays() const {
    const int latest = newest(), lastDay = dayOf(latest);
    for (int day = 1; day <= days; ++day) {
      const int mainId = latest + day - lastDay;
      const NodeRef button = widget(buttonOf(day));
      picture(buttonOf(day), std::string("res/UIEditor/Ostrel/kaifujianianhua/anniu") + (mainId == chosen ? "1.jpg" : "2.jpg"));
      button->find("lock")->setVisible(day > lastDay);
      button->find("dot")->setVisible(day <= lastDay && ActivityInfo->hasDot(mainId));
    }
  }

  void choose(int day) {
    const int latest = newest(), lastDay = dayOf(latest), mainId = latest + day - lastDay;
    if (day > lastDay) return PushMsg("活动未开启");
    if (mainId == chosen) return;
    waiting.ask([mainId] { send_msg_28_59(menuOf(mainId), mainId); });
    chosen = mainId;
    showDays();
  }

  // Opens the feature for a quest and closes the hub. Some features, such as the bosses' page, only open after an answer.
  void leadTo(FunctionId function) {
    bool isThere = false;
    const Sent asked = sentBy([&] { isThere = FunctionOpen.OpenPanelByFunctionIdEx(function); });
    if (isThere) closeHub();
    else asked.thenOpen(whileOpen([this] { closeHub(); }));
  }

  int specialItem() const {
    const std::vector<ActivityCellRecord> offers = cells();
    return offers.empty() ? 0 : int(offers[0].row()["关键字2|key2"]);
  }

  static constexpr Tag buttonOf(int day) { return nth("day1", day - 1); }
  int chosen = 0, drawn = 0;  // main ids: the chosen day, and the day that is shown until the answer
  Waiting waiting{*this, "day"};
};

// Writes a remaining time. Exactly one day is written as 24 hours, and so on: "24时0分" follows "1天0时1分". Seconds only appear in
// the last hour.
std::string carnivalTime(double seconds) {
  auto left = static_cast<std::int64_t>(std::clamp(seconds, 0., 1e12));
  const auto take = [&left](int unit) {
    const std::int64_t whole = left > unit ? left / unit : 0;
    left -= whole * unit;
    return whole;
  };
  const std::int64_t days = take(86400), hours = take(3600), minutes = take(60);
  const std::string exact = std::to_string(minutes) + "分";
  if (days > 0) return std::to_string(days) + "天" + std::to_string(hours) + "时" + exact;
  if (hours > 0) return std::to_string(hours) + "时" + exact;
  return (minutes > 0 ? exact : "") + std::to_string(left) + "秒";
}

HostedPage<Carnival> page{{PageType::carnivalDay}, {}, {.left = carnivalTime}};

}  // namespace
