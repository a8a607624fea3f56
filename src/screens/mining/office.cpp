// The way into the mine cave, and the exchange of ores.
#include <algorithm>

#include "base/classes.h"
#include "base/levels.h"
#include "base/screen.h"
#include "screens/kit/reward_row.h"
#include "screens/kit/slots.h"
#include "screens/mining.h"
#include "screens/world.h"
#include "state/resources.h"
#include "state/spring_mine.h"
#include "state/timed_events.h"
#include "world/map.h"
#include "world/roles.h"
#include "world/world.h"

namespace {

using namespace COLOR_RICH;

// How many times the exchange can still be made: the table's limit minus what mineOffice has
// counted. With a limit of 5 and 3 made, 2 are left.
int left(int exchange) { return static_cast<int>(mydb_duihuan_tbl[exchange]["兑换次数"]) - mineOffice->exchanged[exchange]; }
// The hero must hold enough of every cost. A cost without a count means one piece, and an exchange
// without costs is payable.
bool isPayable(int exchange) {
  for (const Reward& cost : readRewards(mydb_duihuan_tbl[exchange]["消耗物品"]))
    if (static_cast<double>(heldOf(cost.itemId)) < cost.count.value_or(1)) return false;
  return true;
}

class ExchangeRow : public Row<int> {
 public:
  ExchangeRow() : Row("特惠活动11") {
    hide({"stamp"});
    // The limit is checked again at the tap, so that a used-up exchange gives a message instead of
    // a request to the server.
    onTap("claim", [this] {
      if (left(entry()) <= 0) PushMsg("兑换次数不足");
      else send_msg_stCommonItemExchange(entry());
    });
  }
  void draw(const int& exchange) override {
    const TableRow row = mydb_duihuan_tbl[exchange];
    const std::vector<Reward> costs = readRewards(row["消耗物品"]);
    g_InitItemCell(*this, {.slots = inRow("cost1", 4), .scale = 0.7f}, costs);
    g_InitItemCell(*this, {.slots = {Tag("reward")}, .scale = 0.7f}, readRewards(row["获得物品"]));
    // A plus sign stands between two costs, so sign `plus` needs a cost after it. With two costs,
    // only sign 0 is shown; with one cost, none is.
    for (int plus = 0; plus < 3; ++plus) showIf(plus + 1 < std::ssize(costs), nth("plus1", plus));
    const int times = left(exchange);
    write("text", markup(22, PaleGold, "限兑：") + markup(22, times > 0 ? Green : Red, std::to_string(times)) +
                      markup(22, PaleGold, "次"));
    // The dot, the colour of the button and whether it takes taps all depend on this value, so
    // they can't contradict each other.
    const bool can = times > 0 && isPayable(exchange);
    showIf(can, "dot");
    grey("claim", !can);
    enable({"claim"}, can);
  }
};

class NewYearMining : public Page {
 public:
  NewYearMining() : Page("挖矿") {
    hideHud();
    onTap("close", Sound::close, [this] { close(); });
    onTap("appraisal", [] { PushUI(UI_MiningPanel()); });
    // A hero who is already in the cave only needs to see the world again. Otherwise the server is
    // asked, and the listener on mapChanged below shows the world once he has arrived.
    onTap("enter", [] {
      if (Map_GetNowMapData().nSpecialMark == MapMark::springMine) showWorld();
      else send_msg_stQuerySpringMineEnter();
    });
    listen(mapChanged, [] {
      if (Map_GetNowMapData().nSpecialMark == MapMark::springMine) showWorld();
    });
    const TableRow event = mydb_huodong_tbl[OA_SPRINGMINE];
    list("rules").write(event["规则介绍"]);
    write("hours", event["活动时间说明"]);
    // The preview depends on the hero's class: columnOfClass picks the column that belongs to his
    // job.
    g_InitItemCell(
        *this, {.slots = {Tag("preview0"), Tag("preview1"), Tag("preview2"), Tag("preview3"), Tag("preview4")}, .scale = 0.7f},
        readRewards(event[columnOfClass("战士奖励预览", PlayerPool.getHero()->job)]));
    // What the page shows rests on three sources: the exchanges made so far, the items held, and
    // the hero's level. A change in one of them redraws everything.
    for (Event<>* change : {&mineOfficeChanged, &itemsChanged, &heroChanged}) listen(*change, [this] { update(); });
    Send_Msg_21_11();
    update();
  }

  void update() override {
    std::vector<int> exchanges;
    // The keys are collected anew each time, and the rows are renewed with them, so that counts,
    // colours and dots match the current bag.
    for (const TableRow row : mydb_duihuan_tbl) exchanges.push_back(row.key());
    list("exchanges").renew<ExchangeRow>(std::move(exchanges), {.gap = 8});
    widget("appraisal")->setLook(getBagMineItem().empty() ? Look::plain : Look::sweep);
    // While the highest level is 0, it isn't known yet, and the line stays unwritten.
    if (const int highest = mineOffice->highestLevel) {
      // The required level grows with the highest level, is cut to a whole number and is never
      // below 80. A highest level of 200 gives 88 + 9.36 + 53.1585 = 150.5, so 150. A highest
      // level of 50 gives about 61, so 80 applies.
      const int needed = std::max(80, static_cast<int>(0.0022 * highest * highest + 0.0468 * highest + 53.1585));
      write("level", "进入等级：" + markup(20, PlayerPool.getHero()->dwLevel >= needed ? Green : Red,
                                           ReincarnationInfo.getShowLv(needed).text + "级"));
    }
  }
};

Slot<NewYearMining> page;

}  // namespace

NodeRef UI_NewYearMining() { return page.open(); }
