// The page of the demon tower: its floors with their rewards, and the buttons to fight, sweep and reset.
#include <algorithm>

#include "base/globals.h"
#include "base/levels.h"
#include "base/request_end.h"
#include "base/screen.h"
#include "screens/dialogs.h"
#include "screens/dungeons.h"
#include "screens/kit/reward_row.h"
#include "screens/kit/slots.h"
#include "state/amounts.h"
#include "state/daily_times.h"
#include "state/floor_instances.h"
#include "state/function_gate.h"
#include "world/roles.h"

namespace {

// Shows the tower's floors as a list with the details of one of them, and sends the requests to
// fight, sweep and reset. Progress comes from the shared floor record: nNowFloors is how far the
// hero has cleared, and nTopFloor limits how far a sweep can take him. The page itself keeps only
// the player's selection and whether a sweep is waiting for its answer. Taps and events change
// these and then call update(), which derives the rows, the details and the buttons from them.
constexpr Ink green{20, COLOR_RICH::Green}, paleGold{20, COLOR_RICH::PaleGold};

const FloorProgress& tower() { return (*FBClassData)[IST_SKY]; }
// Stays at the last floor when all are cleared: of 50 floors, 49 cleared gives 50, and so does 50.
int nextFloor() { return std::min(tower().nNowFloors + 1, floorsOf(IST_SKY)); }
RightTimes resets() { return (*VIP_RightTimes)[VIP_RIGHT::VR_TTTCOPY6_TIME]; }

struct Floor {
  int number;
  bool chosen;
};

class FloorRow : public Row<Floor> {
 public:
  explicit FloorRow(std::function<void(int floor)> choose) : Row("镇妖塔1") {
    onTap("choose", [this, choose = std::move(choose)] { choose(entry().number); });
  }
  void draw(const Floor& floor) override {
    write("number", std::to_string(floor.number));
    widget<Image>("choose")->wear(floor.chosen ? "row.on" : "row.off");
    const bool cleared = floor.number <= tower().nNowFloors;
    picture("mark", cleared ? "res/UIEditor/Ostrel/zhenyaota/kuai1.png" : "res/UIEditor/Ostrel/zhenyaota/kuai2.png");
    root().setLook(cleared ? Look::grey : Look::plain);
    std::vector<Reward> rewards;
    for (const auto& [item, count] : floorRewards(floor.number, PlayerPool.getHero()->job))
      rewards.push_back({item, static_cast<double>(count)});
    // The row has four slots, so further rewards are cut off. Taking the smaller number keeps
    // resize() from adding empty rewards to a short list.
    rewards.resize(std::min<std::size_t>(rewards.size(), 4));
    g_InitItemCell(*this, {.slots = inRow("slot", 4), .scale = 0.9f}, rewards);
  }
};

class InhibitDemonTower : public Page {
 public:
  InhibitDemonTower() : Page("镇妖塔") {
    onTap("close", [this] { close(); });
    onTap("reset", reset);
    onTap("sweep", [this] {
      // The flag is set before the request, so that update() greys the sweep, reset and challenge
      // buttons while the answer is awaited.
      sweeping = true;
      write("sweep text", "扫荡中...");
      update();
      // The flag and the caption are put back whatever the outcome, or the buttons would stay grey
      // after a failure. The callback uses this, hence whileOpen, as the answer may come after the
      // page has closed.
      SendMsg_7_42(IST_SKY).whenEnded(whileOpen([this](bool) {
        sweeping = false;
        write("sweep text", "扫荡");
        update();
      }));
    });
    onTap("challenge", [this] {
      send_msg_20_3(IST_SKY);
      close();
    });
    write("rules", rulesText());
    listen(towerSwept, [](int refusal) {
      // A refusal of 0 means that the sweep went through, and only then does the notice appear.
      if (refusal == 0) PushUI(UI_InhibitDemonTower_Tips());
    });
    listen(floorsChanged, [this] {
      // Progress makes the player's selection out of date. It must be cleared before update(),
      // which then shows the next floor, and the list is scrolled only after its rows are renewed.
      selected = 0;
      update();
      scroll();
    });
    listen(dailyTimesChanged, [this] { update(); });
    listen(heroChanged, [this] { showFloor(shown()); });  // his level may rise while the page is open
    update();
    scroll();
  }

  void update() override {
    constexpr int listedAtFirst = 100;
    // With a top floor of 40 the list has 100 rows, and with 130 it has 131, so that the floor
    // after the best one can be seen. The table's size limits both.
    const int count = std::min(static_cast<int>(mydb_zhenyaota_tbl.size()), std::max(listedAtFirst, tower().nTopFloor + 1));
    std::vector<Floor> floors;
    for (int floor = 1; floor <= count; ++floor) floors.push_back({floor, floor == shown()});
    list("floors").renew<FloorRow>(std::move(floors), {.gap = 6}, std::function([this](int floor) {
                                     selected = floor;
                                     // The rows hold a copy of the chosen mark, so the list has to
                                     // be renewed for the mark to move.
                                     update();
                                   }));
    showFloor(shown());
    const auto [used, most] = resets();
    write("resets", paleGold("重置次数：" + std::to_string(most - used)));
    grey("reset", sweeping || used >= most);
    // A sweep can only make up the floors between the present progress and the top floor: at 0 of
    // 30 there is something to sweep, at 30 of 30 there isn't.
    grey("sweep", sweeping || tower().nNowFloors >= tower().nTopFloor);
    showIf(tower().nNowFloors >= floorsOf(IST_SKY), "all cleared");
  }

 private:
  // Without a selection, the page follows the next floor, so it moves on as the hero advances.
  int shown() const { return selected ? selected : nextFloor(); }

  void showFloor(int floor) {
    using namespace COLOR_RICH;
    const TableRow row = mydb_zhenyaota_tbl[floor];
    const RoleRef<HeroRecord> hero = PlayerPool.getHero();
    const auto line = [this](Tag tag, const char* caption, std::string_view colour, std::string_view value) {
      write(tag, markup(26, White, caption) + markup(26, colour, value));
    };
    // The level decides whether the floor can be challenged, whereas the recommended power changes
    // only the colour of its line.
    const bool grown = hero->dwLevel >= row["进入等级"];
    write("floor", "第" + std::to_string(floor) + "层");
    line("level", "进入等级：", grown ? Green : Red, ReincarnationInfo.getShowLv(row["进入等级"]).text);
    line("power", "推荐战力：", hero->nFighting >= row["推荐战力"] ? Green : Red, row["推荐战力"]);
    line("monster", "刷新怪物：", Green, shownName(mydb_monster_tbl[int(row["怪物id"])]["MonsterName"]));
    // This doesn't use nextFloor(), which stays at the last floor: with all 50 cleared, floor 50
    // would then still count as the next one.
    const bool isNext = floor == tower().nNowFloors + 1 && floor <= floorsOf(IST_SKY);
    grey("challenge", sweeping || !isNext || !grown);
  }

  // Scrolls to the next floor to clear.
  void scroll() { list("floors")->toRow(std::max(nextFloor() - 1, 0), 0.3f); }

  static std::string rulesText() {
    const auto link = [](std::string_view text) { return markup(20, COLOR_RICH::Yellow, 11, text); };
    std::string text;
    for (const auto& [vip, times] : {std::pair("VIP1", "1"), std::pair("VIP6", "2"), std::pair("SVIP1", "3")})
      text += link("</S充值面板-" + std::string(vip) + "-0S/>") + paleGold("每天可重置") + green(times) + paleGold("次") + "\n";
    return text + link("</S福利中心-月卡特权-33S/>") + green("免费重置");
  }

  static void reset() {
    using namespace COLOR_RICH;
    // The price may change while the question is open, because the month card may begin or end.
    const auto price = [] {
      // A running month card makes the reset free. Otherwise the price starts from the base and
      // rises with the resets already used today.
      const bool isFree = PlayerPool.getHero()->monthcardleftdays > 0;
      return isFree ? 0
                    : sumOf(globalValue(Global::towerResetPrice),
                            inAll(globalValue(Global::towerResetPriceRise), resets().nInsTimes));
    };
    const auto canPay = [price] { return PlayerPool.getHero()->dwZhuGold >= price(); };
    // The functions capture by value because the box calls them after reset() has returned, when
    // its local variables are gone.
    const auto question = [=] {
      if (price() == 0) return paleGold("是否重置镇妖塔?");
      return paleGold("是否花费") + markup(20, canPay() ? Green : Red, std::to_string(price()) + "元宝") +
             paleGold("重置镇妖塔？");
    };
    const auto pay = [=] {
      // The gold is compared again on confirming, since both it and the price may have changed
      // since the question was drawn.
      if (canPay()) send_msg_20_29(IST_SKY);
      else PushMsg("您没有足够的元宝");
    };
    PushUI(UI_CommonTipBox(question, {.onOk = pay, .align = Align::centre}));
  }

  int selected = 0;       // the floor that the player has selected; 0: none
  bool sweeping = false;  // a sweep waits for its answer
};

class InhibitDemonTower_Tips : public Page {
 public:
  InhibitDemonTower_Tips() : Page("镇妖塔2") {
    onTap("mask", [this] { close(); });
    // The notice goes away by itself after 2.5 seconds, or sooner with a tap on the mask.
    after(2.5, [this] { close(); });
  }
};

Slot<InhibitDemonTower> page;
Slot<InhibitDemonTower_Tips> tips;

const FunctionOpener opener{features::tower, [] { return UI_InhibitDemonTower(); }};

}  // namespace

NodeRef UI_InhibitDemonTower() { return page.open(); }
NodeRef UI_InhibitDemonTower_Tips() { return tips.open(); }
