/*
 * Shows the shared jade pool, its chests and the winners of six periods. GetJinYuData_ByPhp asks
 * the statistics service, replaces the pool with the answer and then fires poolTold, on which the
 * open page and the winners' list redraw themselves from that one copy. The page shows the stored
 * pool first and asks afterwards, both on opening and whenever the treasure bowl changes. Chest
 * states come by another path, from the activity's own cells through draw, while tapping a chest
 * opens the reward box for its cell.
 */
#include "screens/jade_hall.h"

#include <algorithm>
#include <cmath>
#include <memory>

#include "base/globals.h"
#include "base/record.h"
#include "base/screen.h"
#include "base/settings.h"
#include "engine/http.h"
#include "screens/kit/activity_hub.h"
#include "screens/kit/part.h"
#include "screens/kit/reward_box.h"
#include "state/treasure_bowl.h"
#include "world/roles.h"

namespace {

using namespace COLOR_RICH;
constexpr Ink white{20, White}, white26{26, White}, green{20, Green}, green26{26, Green}, red{20, Red};

// The common pool of jade, as the statistics service has last told it.
struct Pool {
  std::int64_t jade = 0;
  std::vector<Record> winners;  // two for each period, in the periods' order
};
PerLogin<Pool> pool;
Event<> poolTold;

// --- The winners

class PeriodRow : public Row<int> {
 public:
  // Each row handles one period, counted from 1, and reads its two winners straight from the pool
  // at drawing time.
  PeriodRow() : Row("金玉满堂2") {}
  void draw(const int& period) override {
    write("period", std::to_string(period));
    // Period 3 starts at index 4, so its winners are records 4 and 5. If the list does not reach
    // that far, the period counts as unsettled.
    const std::size_t first = 2 * (period - 1);
    const bool settled = first < pool->winners.size();
    write("prize", settled ? markup(24, Green, plainText(pool->winners[first]["total"])) : markup(24, Red, "结算时间未到"));
    writeWinner("winner0", first);
    writeWinner("winner1", first + 1);
  }

 private:
  void writeWinner(Tag tag, std::size_t place) const {
    const bool known = place < pool->winners.size();
    // The index is checked first because the list may end before this place; the empty record then
    // merely stands in and its fields are not read.
    const Record winner = known ? pool->winners[place] : Record();
    write(tag, (known ? green(plainText(winner["value"])) : red("尚未产生")) + white("获得") +
                   "</Tres/UIEditor/Ostrel/VIPchongzhi/yuanbao.png,0,-12T/>" +
                   (known ? green(plainText(winner["count"])) : red("结算时间未到")));
  }
};

class Activity_Jinyu_WinList : public Page {
 public:
  Activity_Jinyu_WinList() : Page("金玉满堂1") {
    for (const Tag tag : {Tag("close"), Tag("mask")}) onTap(tag, [this] { close(); });
    listen(poolTold, [this] { update(); });
    update();
  }
  void update() override { list("periods").renew<PeriodRow>(std::vector{1, 2, 3, 4, 5, 6}, {.gap = 8, .perLine = 3}); }
};
Slot<Activity_Jinyu_WinList> winners;

// --- The chests

struct Jinyu_Reward : RewardBox {
  explicit Jinyu_Reward(const ActivityCellRecord& cell)
      : RewardBox(cell, {.text = white26("消耗") + green26(cell.row()["关键字2|key2"]) + white26("金玉可领取"),
                         .rewards = cell.row()["奖励物品|awardItem"]}) {}
};
// Opens the first chest of the first jade hall activity that has one, and gives an empty reference
// if there is none.
Slot<Jinyu_Reward> box{[]() -> NodeRef {
  for (const TableRow activity : mydb_huodongzhu_tbl)
    if (activity["nActivityType"] == PageType::jadeHall)
      for (const ActivityCellRecord& chest : g_OprateCellData_Empty(activity.key())) return box.open(chest);
  return {};
}};

class Activity_Jinyu : public ActivityPage {
 public:
  Activity_Jinyu() : ActivityPage("金玉满堂") {
    onTap("winners", [] { PushUI(winners.open()); });
    listen(poolTold, [this] {
      tellPool();
      const std::vector<TableRow>& targets = entriesOf(record().subid);
      if (targets.empty()) return;
      // At most five targets have a chest, so with seven entries the bar is measured against the
      // fifth, at index 4.
      const TableRow last = targets[std::min(targets.size(), places) - 1];
      // The divisor is at least 1, which rules out division by zero. A pool of 300 against a
      // target of 600 fills half the bar.
      fill(static_cast<float>(pool->jade / std::max(last["关键字1|key1"].number(), 1.0)));
    });
    listen(treasureBowlChanged, [this] { ask(); });
    tellPool();
    ask();
  }

  void draw(const ActivityDetailRecord&) override {
    std::vector<ActivityCellRecord> offers = cells();
    if (offers.size() > places) offers.resize(places);
    // Chests are rebuilt when their number changes; otherwise the existing widgets are kept and
    // just get new pictures and dots.
    if (chests.size() != offers.size()) layOut(offers);
    for (std::size_t i = 0; i < chests.size(); ++i) {
      // A chest waits while its reward can be claimed and has not been. Once claimed, it shows the
      // open picture and the claimed mark instead.
      const bool waits = offers[i].can && !offers[i].get;
      chests[i]->picture("chest", std::string("res/UIEditor/Ostrel/meiritask/") + (offers[i].get ? "kaiopen.png" : "hegold.png"));
      (waits ? FUN_Shader_MIZI : FUN_Shader_Close)(chests[i]->widget("chest"));
      chests[i]->showIf(waits, "chest dot");
      chests[i]->showIf(offers[i].get, "claimed");
    }
  }

 private:
  void layOut(const std::vector<ActivityCellRecord>& offers) {
    widget("chests")->removeChildren();
    chests.clear();
    int reached = 0;
    for (int i = 0; i < std::ssize(offers); ++i) {
      const Widgets& offer = *chests.emplace_back(std::make_unique<Widgets>("金玉满堂宝箱"));
      const Cell goal = offers[i].row()["关键字1|key1"];
      offer.write("target", numberText(goal / 10000) + "万");
      // The cell is looked up at the tap, not kept from the layout, so the box gets the present
      // claim state.
      offer.onTap("chest", [this, i] { PushUI(box.open(cells()[i])); });
      addPart(widget("chests"), offer);
      if (pool->jade > goal) reached = i + 1;
    }
    fill(static_cast<float>(reached) / places);
  }

  void fill(float share) const {
    // The clamp keeps the bar within its picture once the pool has passed the last target.
    widget<Image>("progress fill")->showLeft(widget("progress fill")->size().width * std::clamp(share, 0.f, 1.f));
  }
  void tellPool() const {
    write("total", std::to_string(pool->jade));
    // The prize is a tenth of the pool, rounded up: 1231 gives 124. The cast to double keeps the
    // fraction that ceil needs.
    write("prize", numberText(std::ceil(static_cast<double>(pool->jade) / 10)));
  }
  // Asks for the pool, which grows with the jade that the players spend.
  void ask() const {
    tellPart();
    GetJinYuData_ByPhp();
  }
  void tellPart() const {
    const bool takesPart = CornucopiaInfo->totalgoldjade >= globalValue(Global::jadeToEnterJadeHall);
    write("part", white("我的参与状态：") + (takesPart ? green("已参与") : red("未参与")));
  }

  static constexpr std::size_t places = 5;  // for chests above the bar
  std::vector<std::unique_ptr<Widgets>> chests;
};

HostedPage<Activity_Jinyu> page{{PageType::jadeHall}};

}  // namespace

void GetJinYuData_ByPhp() {
  httpPost(UtiltityTool.statisticsAddress("GetInfo/AllJinyuRet.php?"), formBody({{"rolename", PlayerPool.getHero()->fullname}}),
           [](const std::string& answer) {
             std::vector<Record> rows = readRecords(answer);
             // An empty list is a valid answer and clears the pool. Other text without rows leaves
             // the earlier figures standing.
             if (rows.empty() && answer != "[]") return;  // not a list but, for example, an error
             *pool = {};
             for (Record& row : rows) {
               const std::string key = row["key"], jade = row["total"];
               // The row with key -1 carries the pool's total. The others are winners and keep the
               // order of the answer, on which PeriodRow's indexing depends.
               if (Cell(key) == -1) pool->jade = Cell(jade).integer();
               else pool->winners.push_back(std::move(row));
             }
             poolTold();
           });
}
