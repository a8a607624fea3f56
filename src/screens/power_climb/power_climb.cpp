/*
 * Draws the page of an activity that spreads quests over several days and gives chests for the
 * points they earn, in two editions with their own menu entry and tables. Quest rows, chests and
 * day tabs all read the shared powerClimb state, and taps send requests without touching that
 * state. The page redraws itself on powerClimbChanged, so the effect of a claim shows when the
 * change is announced. The page itself holds the chosen day, which decides what quests the list
 * gets.
 */
#include "state/power_climb.h"

#include <algorithm>
#include <memory>
#include <set>

#include "base/calendar.h"
#include "base/screen.h"
#include "engine/change.h"
#include "engine/image.h"
#include "screens/dialogs.h"
#include "screens/kit/lone_activity.h"
#include "screens/kit/reward_row.h"
#include "screens/kit/slots.h"
#include "screens/shop.h"
#include "state/activities.h"
#include "state/activity_types.h"

namespace {

using namespace COLOR_RICH;

// The edition for new servers has tables of its own.
struct Edition {
  ActivityMenu menu;
  const Table quests, chests;
};
// The page keeps a reference to one of these entries, so they have to outlive it. The order
// matters too: the slot and the icons at the end pick an edition by index.
const Edition editions[] = {{ActivityMenu::FightClimb, Table("panshengquest"), Table("panshengreward")},
                            {ActivityMenu::FightClimb_Open, Table("panshengquest2"), Table("panshengreward2")}};

struct Quest {
  TableRow row;
  bool toCome;  // whether its day hasn't come yet
};

// A quest that has no entry in the state yet gets a default one, so callers needn't tell the two
// cases apart.
PowerClimb::Quest stateOf(const TableRow& quest) {
  const auto known = powerClimb->quests.find(quest.key());
  return known == powerClimb->quests.end() ? PowerClimb::Quest() : known->second;
}

// Only a running quest can expire; a finished one can still be claimed after its day. On day 3, a
// running quest of day 2 has expired, one of day 3 hasn't.
bool hasExpired(const TableRow& quest) {
  return stateOf(quest).nStat == PowerClimb::running && quest["活动日"] < powerClimb->nDay;
}

std::string taskOf(const TableRow& quest) { return StringReplace(quest["任务描述"], "%d", quest["所需任务数量"]); }

class QuestRow : public Row<Quest> {
 public:
  QuestRow() : Row("备战攀升1") {
    onTap("act", [this] { act(); });
  }

  void draw(const Quest& quest) override {
    const TableRow row = quest.row;
    // The binding goes by the order of members in PowerClimb::Quest: first the count, then nStat.
    const auto [count, state] = stateOf(row);
    write("task", taskOf(row));
    write("points", markup(24, Green, "X" + row["增加参与度"]));
    write("done", "已完成：" + std::to_string(count) + "/" + row["所需任务数量"]);
    g_InitItemCell(*this, {.slots = inRow("slot1", 4), .scale = 0.7f},
                   row["任务奖励"] ? readRewards(row["任务奖励"], ":") : std::vector<Reward>());
    const bool expired = hasExpired(row);
    const bool over = expired || state == PowerClimb::claimed;
    showIf(over, "stamp");
    if (over)
      picture("stamp", std::string("res/UIEditor/Ostrel/beizhanpansheng/") + (expired ? "yiguoqi.png" : "yiwancheng.png"));
    showIf(!over, "act");
    showIf(!over, "done");
    showIf(state == PowerClimb::finished, "dot");
    constexpr const char* captions[] = {"", "快速完成", "购买", "充值", "领取"};  // indexed by Kind
    const Kind kind = kindOf(row);
    write("act text", state == PowerClimb::running ? captions[kind] : "领取");
    // A quest of a coming day is grey in any state. One that can't be bought is grey only while it
    // runs, because once finished it has a reward to claim.
    grey("act", quest.toCome || (state == PowerClimb::running && kind == cantBeBought));
  }

 private:
  // The order of the tests counts: a finished quest is claimed whatever its kind, and only then
  // does the kind choose between the payment page and a purchase that needs a confirmation.
  void act() const {
    const TableRow row = entry().row;
    const int id = row.key();
    const Kind kind = kindOf(row);
    if (stateOf(row).nStat == PowerClimb::finished) return send_msg_2_178(id);
    if (kind == recharge) return PushUI(UI_payMain());
    // Copies row and kind instead of capturing this, since an update renews the list of rows while
    // the box may be open. The text turns empty once the quest has expired or stopped running.
    const auto question = [row, kind] {
      if (hasExpired(row) || stateOf(row).nStat != PowerClimb::running) return std::string();
      const std::string cost = "是否确定花费" + row["快速完成消耗元宝"] + "元宝";
      return markup(20, White, kind == goods ? cost + "购买" + taskOf(row) + "？" : cost + "快速完成任务？");
    };
    PushUI(UI_CommonTipBox(question, {.onOk = [id] { send_msg_2_180(id); }, .align = Align::centre}));
  }

  enum Kind { ordinary = 1, goods, recharge, cantBeBought };
  // The clamp keeps the table's number inside the captions array: 0 becomes ordinary, 7 becomes
  // cantBeBought.
  static Kind kindOf(const TableRow& quest) {
    return static_cast<Kind>(std::clamp<int>(quest["任务前端判断类型"], ordinary, cantBeBought));
  }
};

class Activity_FightClimb : public LoneActivity {
 public:
  explicit Activity_FightClimb(const Edition& edition)
      : LoneActivity("备战攀升", {.pageType = PageType::powerClimb,
                                  .menu = edition.menu,
                                  .closing = "close",
                                  .sound = Sound::none,
                                  .timeLeft = "time left"}),
        edition(edition) {
    write("description", mydb_huodongzhu_tbl[mainId]["活动内容描述|text1"]);
    // The layout has a fixed number of places. With three chests in the table, places 4 and 5 are
    // hidden.
    for (int chest = 1; chest <= places; ++chest) {
      showIf(chest <= chests, nth("chest", chest));
      showIf(chest <= chests, nth("chest hint", chest));
      onTap(nth("chest", chest), [this, chest] { offer(chest); });
    }
    // The set counts each day once, and only its size is used below. So the days in the table have
    // to run from 1 without a gap, or the last ones get no tab.
    std::set<int> withQuests;  // days count from 1
    for (const TableRow quest : edition.quests) withQuests.insert(quest["活动日"]);
    for (int day = 1; day <= std::ssize(withQuests); ++day) {
      // Each tab sits behind a unique_ptr, so its address stays the same when the vector grows.
      const Widgets& tab = *days.emplace_back(std::make_unique<Widgets>("备战攀升2"));
      tab.onTap("day", [this, day] { choose(day); });
      list("days")->append(Held<Node>(&tab.root()));
    }
    listen(powerClimbChanged, [this] { update(); });
    showKnown();
    update();
  }

  // Of all that this class draws itself, only the dates on the tabs depend on the record.
  void draw(const ActivityDetailRecord&) override { showDays(); }

  void update() override {
    // The first update picks today, or the last tab when the activity has run past it: day 9 with
    // 7 tabs gives 7. Later updates keep the player's choice.
    if (!chosen) {
      chosen = std::min<int>(powerClimb->nDay, static_cast<int>(days.size()));
      list("days")->toRow(chosen - 1);
    }
    const int points = powerClimb->nPoint;
    write("points", std::to_string(points));
    for (int chest = 1; chest <= chests; ++chest) {
      const Tag button = nth("chest", chest);
      const Cell threshold = edition.chests[chest]["点数"];
      const bool reached = points >= threshold, had = powerClimb->chests.contains(chest);
      picture(button, std::string("res/UIEditor/Ostrel/meiritask/") + (reached && had ? "kaiopen.png" : "hegold.png"));
      (reached ? FUN_Shader_Close : FUN_Shader_HD)(widget(button));
      const std::string_view colour = reached ? BGold : White;
      write(nth("chest hint", chest),
            markup(20, colour, "累计") + markup(20, Green, threshold) + markup(20, colour, "参与度可获得宝箱"));
    }
    const Ref<Image> bar = widget<Image>("progress");
    bar->showPart({0, 0, bar->size().width, bar->size().height * share(points)});
    showDays();
  }

 private:
  static constexpr int places = 5;  // for chests in the layout
  // The chests' positions along the bar, in pixels.
  static constexpr float length = 472, lastStep = 79, steps[] = {0, 97, 190, 285, 377, length};

  // Turns points into the filled part of the bar, whose chests don't stand in proportion to their
  // thresholds. With thresholds 20 and 40, 30 points have reached one chest and are half way to
  // the next: (97 + 0.5 * 79) / 472, about 0.29. As lastStep is shorter than each gap between
  // chests, the bar stops short of a chest until its points are reached.
  float share(int points) const {
    int reached = 0;
    while (reached < chests && points >= edition.chests[reached + 1]["点数"]) ++reached;
    const int lower = reached ? int(edition.chests[reached]["点数"]) : 0;
    // After the last chest this row is empty. The upper bound is then lower + 1, which avoids a
    // division by zero, and the clamp below catches what runs over the end.
    const TableRow next = edition.chests[reached + 1];
    const int upper = next ? int(next["点数"]) : lower + 1;
    const float way = static_cast<float>(points - lower) / static_cast<float>(std::max(upper - lower, 1));
    return std::clamp((steps[reached] + way * lastStep) / length, 0.f, 1.f);
  }

  // Opens for a chest in any state. The condition reads the state at each call and copies row and
  // chest, so it doesn't depend on the page.
  void offer(int chest) const {
    const TableRow row = edition.chests[chest];
    const auto can = [row, chest] { return powerClimb->nPoint >= row["点数"] && !powerClimb->chests.contains(chest); };
    PushUI(
        UI_Common_GetRewardTips("累计" + row["点数"] + "参与度可获得宝箱", row["奖励"], can, [chest] { send_msg_2_179(chest); }));
  }

  // A tap on the day already shown changes nothing, so the list keeps its scroll position.
  void choose(int day) {
    if (!changeTo(chosen, day)) return;
    list("quests")->toStart();
    showDays();
  }

  void showDays() const {
    constexpr int secondsOfDay = 24 * 60 * 60;
    for (int day = 1; day <= std::ssize(days); ++day) {
      const Widgets& tab = *days[day - 1];
      tab.picture("day",
                  std::string("res/UIEditor/Ostrel/beizhanpansheng/") + (day == chosen ? "shanganniu2.png" : "shanganniu1.png"));
      if (record().subid) {
        // Day 1 is the day of begintime itself; day 3 lies 2 * 86400 seconds later. tm_mon counts
        // from 0, hence the 1 added below.
        const std::tm date = dateAt(record().begintime + (day - 1) * secondsOfDay);
        tab.write("date", markup(20, day == chosen ? Green : White,
                                 std::to_string(date.tm_mon + 1) + "月" + std::to_string(date.tm_mday) + "日"));
      }
      bool claimable = false;
      for (const TableRow quest : edition.quests)
        claimable |= quest["活动日"] == day && stateOf(quest).nStat == PowerClimb::finished;
      tab.showIf(claimable, "dot");
    }
    std::vector<Quest> quests;
    for (const TableRow quest : edition.quests)
      if (quest["活动日"] == chosen) quests.push_back({quest, chosen > powerClimb->nDay});
    list("quests").renew<QuestRow>(std::move(quests), {.gap = 5});
  }

  const Edition& edition;
  // Initialised from edition, so it has to be declared after it. The limit also keeps share within
  // the six entries of steps.
  const int chests = std::min(places, static_cast<int>(edition.chests.size()));
  int chosen = 0;  // the day whose quests are shown; 0: none yet
  std::vector<std::unique_ptr<Widgets>> days;
};

Slot<Activity_FightClimb> page{[] { return page.open(editions[0]); }};
const ActivityIcon icons[] = {
    {ActivityMenu::FightClimb, HudIcon::powerClimb, [] { return page.open(editions[0]); }},
    {ActivityMenu::FightClimb_Open, HudIcon::newServersPowerClimb, [] { return page.open(editions[1]); }}};

// Looks at finished quests only, not at chests, and gives both editions the same answer.
bool isClaimable() {
  return std::ranges::any_of(powerClimb->quests, [](const auto& quest) { return quest.second.nStat == PowerClimb::finished; });
}
const ActivityDot dots[] = {{ActivityMenu::FightClimb, isClaimable}, {ActivityMenu::FightClimb_Open, isClaimable}};
const Listening changes = powerClimbChanged.listen([] { activitiesChanged(); });

}  // namespace
