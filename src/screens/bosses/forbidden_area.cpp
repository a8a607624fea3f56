/*
 * Shows the floors of the forbidden area with their rewards and demands, and asks the questions
 * that come before entering. The floor selected on the page only decides what is displayed;
 * g_EnterBossForbiddenArea() works out the floor to enter from the hero's progress. It checks
 * progress and level, asks about the tickets, and goes on to payWithIngots() if some are missing.
 * The caller passes in the function that finally enters, and it runs only after the player has
 * agreed.
 */
#include "base/globals.h"
#include "base/levels.h"
#include "base/screen.h"
#include "screens/bosses.h"
#include "screens/dialogs.h"
#include "screens/items.h"
#include "screens/kit/item_icon.h"
#include "screens/kit/reward_row.h"
#include "screens/kit/slots.h"
#include "state/amounts.h"
#include "state/floor_instances.h"
#include "state/function_gate.h"
#include "state/items.h"
#include "state/known_items.h"
#include "world/roles.h"
#include "world/world.h"

namespace {

using namespace COLOR_RICH;
constexpr Ink green{20, Green}, paleGold{20, PaleGold}, paleGold22{22, PaleGold}, red{22, Red};

const FloorProgress& progress() { return (*FBClassData)[IST_BOSSFORBID]; }
// nNowFloors is the number of the last cleared floor: at 4, floors 1 to 4 are done and 5 is next.
// When it reaches the number of floors, nothing is left to enter.
bool isThrough() { return progress().nNowFloors >= floorsOf(IST_BOSSFORBID); }

// missing() counts the bag anew at each call, so a cost kept by an open question still gives the
// present number. It is zero or negative if there are enough.
struct EntryCost {
  int item, count;
  int missing() const { return count - PackageInfo.getBagItemNumNotInBaiTanWithoutTimeOut(item); }
};
EntryCost costOf(int floor) {
  // The parts are separated by "|" here, not by "-" as in the illusion realm: "301|3" means three
  // pieces of item 301.
  const Pieces cost = Split(mydb_bossjindi_tbl[floor]["进入消耗道具"], "|");
  return {cost[0], cost[1]};
}

// The rows and the page refer to each other. So the page is announced here, and the row's methods
// that call it are defined below it.
class BossForbiddenArea;

class AreaFloorRow : public Row<int> {
 public:
  explicit AreaFloorRow(BossForbiddenArea* area);
  void draw(const int& floor) override;

 private:
  BossForbiddenArea* const area;
};

class BossForbiddenArea : public Page {
 public:
  BossForbiddenArea() : Page("BOSS禁地") {
    onTap("close", Sound::close, [this] { close(); });
    for (const Tag button : {Tag("more tickets"), Tag("ticket")})
      onTap(button, [] { PushUI(UI_BagItem_GainAll(items::bossTicket)); });
    CItemIcon& icon = iconIn(widget("ticket"), 0.7f);
    icon.setItemData(items::bossTicket);
    icon.setTouchable(false);  // taps go to the button beneath
    // The handler doesn't pass on the selected floor. The message is sent only when the questions
    // have been answered.
    onTap("start", [] { g_EnterBossForbiddenArea([] { send_msg_20_3(IST_BOSSFORBID); }); });
    write("hint", paleGold(itemName(items::bossTicket) + "可用") + green("</S充值面板-元宝-1S/>") + paleGold("代替；") +
                      paleGold("BOSS禁地每天只可") + green("通关1次") + paleGold("。"));
    for (Event<>* change : {&itemsChanged, &floorsChanged, &heroChanged}) listen(*change, [this] { update(); });
    update();
  }

  void update() override {
    std::vector<int> floors;
    for (const TableRow row : mydb_bossjindi_tbl) floors.push_back(row.key());
    list("floors").renew<AreaFloorRow>(floors, {.gap = 8}, this);
    const int tickets = PackageInfo.getBagItemNumNotInBaiTanWithoutTimeOut(items::bossTicket);
    write("tickets", paleGold(itemName(items::bossTicket) + "：" + std::to_string(tickets)));
    grey("start", isThrough());

    const TableRow row = mydb_bossjindi_tbl[selected];
    const int level = row["进入等级"];
    write("floor", "第" + std::to_string(selected) + "层");
    write("boss",
          paleGold("刷新怪物：") + markup(20, Orange, shownName(mydb_monster_tbl[row["BOSSid"].integer()]["MonsterName"])));
    write("level", paleGold("进入等级：") +
                       markup(20, PlayerPool.getHero()->dwLevel >= level ? Green : Red, ReincarnationInfo.getShowLv(level).text));
    const EntryCost cost = costOf(selected);
    CItemIcon& icon = iconIn(widget("cost"), 0.7f);
    icon.setItemData(cost.item);
    icon.setNumber(std::to_string(PackageInfo.getBagItemNumNotInBaiTanWithoutTimeOut(cost.item)) + "/" +
                   std::to_string(cost.count));
  }

  void select(int floor) {
    // The new floor must be set before update(), since the rows ask isSelected() while they are
    // drawn.
    selected = floor;
    update();
  }
  bool isSelected(int floor) const { return floor == selected; }

 private:
  int selected = 1;
};

AreaFloorRow::AreaFloorRow(BossForbiddenArea* area) : Row("BOSS禁地1"), area(area) {
  onTap("choose", [this] {
    if (!this->area->isSelected(entry())) this->area->select(entry());
  });
}
void AreaFloorRow::draw(const int& floor) {
  const bool cleared = floor <= progress().nNowFloors;
  widget<Image>("choose")->wear(area->isSelected(floor) ? "row.on" : "row.off");
  write("floor", "第" + std::to_string(floor) + "层");
  g_InitItemCell(*this, {.slots = inRow("reward", 3), .scale = 0.8f}, rewardsOfClass(mydb_bossjindi_tbl[floor], "|"));
  picture("mark", cleared ? "res/UIEditor/Ostrel/zhenyaota/kuai1.png" : "res/UIEditor/Ostrel/zhenyaota/kuai2.png");
  root().setLook(cleared ? Look::grey : Look::plain);
}

Slot<BossForbiddenArea> page;
// The page opens without waiting for an answer to the message; floorsChanged redraws it when the
// progress changes.
const FunctionOpener opener{features::forbiddenArea, [] {
                              send_msg_20_1(IST_BOSSFORBID);
                              return UI_BossForbiddenArea();
                            }};

// The question about the next floor. It closes when the hero leaves the map.
NodeRef asked;
// Remembers the box so that a change of map can close it. If no box was made, the one remembered
// before is kept.
void ask(const std::string& question, std::function<void()> onOk) {
  const NodeRef box = UI_CommonTipBox(question, {.onOk = std::move(onOk), .align = Align::centre});
  if (box) asked = box;
  PushUI(box);
}
const Listening moved = mapChanged.listen([] {
  // The common box also serves other pages, so it is closed only if a question from here is
  // remembered.
  if (asked) CloseUI_CommonTipBox();
});

// Offers ingots for the missing pieces only: with 3 needed and 1 in the bag, the price is for 2.
// The colour of the price shows what the hero could afford when the box was opened.
void payWithIngots(int floor, const EntryCost& cost, const std::function<void()>& enter) {
  const std::int64_t price = inAll(globalValue(Global::bossTicketPrice), cost.missing());
  const bool rich = PlayerPool.getHero()->dwZhuGold >= price;
  ask(paleGold22("挑战第" + std::to_string(floor) + "层还差") + red(itemName(cost.item) + std::to_string(cost.missing()) + "个") +
          "\n" + paleGold22("是否花费") + markup(22, rich ? Green : Red, std::to_string(price) + "元宝") +
          paleGold22("代替" + itemName(cost.item) + "？"),
      [enter, price] {
        // The hero's ingots may have changed while the box was open, so they are compared again.
        if (PlayerPool.getHero()->dwZhuGold < price) return PushMsg("元宝不足，无法进入副本。");
        enter();
        page.close();
      });
}

}  // namespace

NodeRef UI_BossForbiddenArea() { return page.open(); }

void g_EnterBossForbiddenArea(const std::function<void()>& enter) {
  // This must come before the table is read, because there is no next floor after the last one.
  if (isThrough()) return PushMsg("已全部通关");
  const int floor = progress().nNowFloors + 1;
  if (PlayerPool.getHero()->dwLevel < mydb_bossjindi_tbl[floor]["进入等级"]) return PushMsg("等级不足");
  const EntryCost cost = costOf(floor);
  // The question appears even if tickets are missing, with the cost in red; agreeing then leads to
  // the offer to pay ingots.
  ask(paleGold22("挑战第" + std::to_string(floor) + "层需要消耗") +
          markup(22, cost.missing() > 0 ? Red : Green, itemName(cost.item) + "X" + std::to_string(cost.count) + "个"),
      [=] {
        // Tickets gained while the box was open count too, because the bag is looked at only now.
        if (cost.missing() > 0) return payWithIngots(floor, cost, enter);
        enter();
        page.close();
      });
}
