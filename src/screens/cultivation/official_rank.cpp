// The hero's official rank, its salary, and the shop for merit.
#include <algorithm>
#include <optional>

#include "base/colours.h"
#include "base/looks.h"
#include "base/red_dots.h"
#include "base/row.h"
#include "base/screen_stack.h"
#include "base/text.h"
#include "engine/action.h"
#include "engine/sound.h"
#include "screens/cultivation.h"
#include "screens/dialogs.h"
#include "screens/items.h"
#include "screens/king.h"
#include "screens/kit/growth_page.h"
#include "screens/kit/item_icon.h"
#include "screens/kit/purchase.h"
#include "state/cultivation.h"
#include "state/features.h"
#include "state/function_gate.h"
#include "state/items.h"
#include "state/merit_shop.h"

namespace {

constexpr Ink white{20, COLOR_RICH::White}, white22{22, COLOR_RICH::White}, green{20, COLOR_RICH::Green},
    green22{22, COLOR_RICH::Green};

// The test of next comes first, so that at the highest rank, where no next row exists, the answer
// is no and no requirement is read. What counts is historyPoints, the total, and not the merit the
// hero holds to spend.
bool canRise() {
  const TableRow next = officialRank.next();
  return next && officialRank.level(historyPoints) >= next["升官所需历史功勋"];
}

// Asks how many of these goods the player buys for merit.
class GovernmentItemBuy : public PurchasePage {
 public:
  // Here most bounds the count the player may choose, while leftToday is text for the question: an
  // empty optional writes 无限, a number such as 3 writes that number.
  GovernmentItemBuy(const TableRow& goods, int most, std::optional<int> leftToday)
      : PurchasePage(goods.key(), goods["消耗量|costjf"]) {
    write("question", white("今日还可兑换") + green(leftToday ? std::to_string(*leftToday) : "无限") + white("次"));
    picture("currency", "res/UIEditor/Ostrel/guanzhi/gzicon.png");
    // The row is captured by value, because the goods parameter is a reference and the player
    // confirms long after this constructor has returned.
    offer(most, [goods](int count) { SendMsg_3_61(goods.key(), goods["消耗枚举值|Consumption"], count); }, closesWhenBought);
  }
};
// The constructor needs arguments, so this opener supplies the first goods of the table, with 3 as
// the bound and 3 left today.
Slot<GovernmentItemBuy> purchase{[] { return purchase.open(*mydb_zhenbaoge_tbl.begin(), 3, 3); }};

// One line of the merit shop. Price and remaining count are worked out from entry() at each use,
// so a tap on the button reckons with the merit and purchases of that moment and not with those of
// the last drawing.
class MeritGoods : public Row<TableRow> {
 public:
  MeritGoods() : Row("官职1") {
    onTap("exchange", [this] { buy(); });
  }
  void draw(const TableRow& row) override {
    const int item = row.key();
    iconIn(widget("icon"), 0.8f).setItemData(item, row["兑换个数|daytime"].number());
    write("name", markup(22, itemColour(item), g_LimitStrLength(itemName(item), 5)));
    // A limit of 0 means unlimited. It has to be handled apart, because remaining() would return 0
    // for such goods and they would look sold out.
    const int limit = row["兑换限制|daycount"];
    write("left", markup(18, COLOR_RICH::White, "今日剩余兑换:") +
                      (limit == 0 ? "无限制" : markup(18, remaining() ? COLOR_RICH::White : COLOR_RICH::Red, remaining())));
    write("price", markup(20, heldOf(GRT_MERIT) >= price() ? COLOR_RICH::White : COLOR_RICH::Red, price()));
  }

 private:
  // The 64-bit type is kept through the comparison and the division below, where the price meets
  // the hero's merit.
  std::int64_t price() const { return entry()["消耗量|costjf"]; }
  // Purchases beyond the limit count as none left: with a limit of 5 and 6 bought, the difference
  // of -1 becomes 0.
  int remaining() const { return std::max(0, int(entry()["兑换限制|daycount"]) - MeritShopInfo->boughtToday[entry().key()]); }
  void buy() const {
    const bool limited = entry()["兑换限制|daycount"] != 0;
    if (limited && remaining() <= 0) return PushMsg("剩余兑换次数不足!");
    // With 250 merit and a price of 100 the hero can afford 2. The lower bound of 1 for the price
    // prevents a division by zero when the table has no price.
    const int affordable = static_cast<int>(heldOf(GRT_MERIT) / std::max<std::int64_t>(1, price()));
    if (affordable < 1) return PushMsg("功勋不足!");
    constexpr int unlimited = 99;
    // The smaller of both bounds wins: 2 affordable and 3 remaining offer 2. Goods without a limit
    // are offered up to 99 at a time, and the empty optional makes the question say 无限.
    PushUI(purchase.open(entry(), std::min(affordable, limited ? remaining() : unlimited),
                         limited ? std::optional(remaining()) : std::nullopt));
  }
};

// Congratulates the player on a new rank, and closes by itself.
class GovernmentGetRich : public Page {
 public:
  explicit GovernmentGetRich(int row) : Page("官职2") {
    write("new rank", mydb_office_tbl[row]["小阶名称"]);
    // The banner stays for 3 seconds, fades for 0.3 and then closes the page, so no tap is needed.
    widget("banner")->run(sequence({wait(3), fadeOut(0.3f), call([this] { close(); })}));
  }
};
Slot<GovernmentGetRich> banner{[] { return UI_GovernmentGetRich(5); }};

// The rank page. The level of officialRank is the rank, and the levels historyPoints and
// salaryClaimed belong to the same feature. Rising goes through the growth button, whose message
// is SendMsg_28_64, and the salary through claim().
class Government : public GrowthPage {
 public:
  Government()
      : GrowthPage(officialRank, {"官职", "close", "growth", "art", "features", {.act = "升官", .full = "已达最高官职"}},
                   SendMsg_28_64) {
    CloseUI_Suit_Main();
    CloseUI_BagItem_GainAll();  // from which the player may have come
    onTap("salary", [this] { claim(); });
    for (const Tag way : {Tag("merit icon"), Tag("more merit")}) onTap(way, [] { PushUI(UI_BagItem_GainAll(GRT_MERIT)); });
    // Purchases change only the shop, so just the goods are drawn again and not the whole page.
    listen(meritShopChanged, [this] { drawGoods(); });
    PlayOnlyOneEffect("res/sound/guanzhi.mp3");
    update();
  }

  void stepTaken(bool grown) override {
    if (!grown) return;
    banner.close();  // the hero may rise again while it is open
    // The banner takes a row of mydb_office_tbl, which is one more than the level: level 4 shows
    // row 5.
    PushUI(UI_GovernmentGetRich(feature.level() + 1));
  }

 private:
  void closed() override { banner.close(); }  // without this page it would cover buttons of the HUD

  // Claims the salary at once if no higher rank is within reach. Otherwise it first points out
  // that a higher rank pays more, and the OK button then sends the request to rise, not the one
  // for the salary.
  void claim() const {
    if (!canRise()) return SendMsg_28_65();
    // The rank is remembered when the question is asked. As soon as the current rank differs, the
    // function returns an empty text instead of the question.
    const auto question = [rank = officialRank.level()] {  // a late answer may raise the rank meanwhile
      if (officialRank.level() != rank) return std::string();
      return white22("检测到您当前还可以") + green22("升级官职\n") + white22("官职等级越高,官职俸禄越多!");
    };
    PushUI(UI_CommonTipBox(question, {.onOk = SendMsg_28_64, .align = Align::centre, .okText = "升级"}));
  }

  void drawArt() override {
    write("merit", returnNumerStr(static_cast<double>(heldOf(GRT_MERIT))));
    const TableRow row = feature.rules.row(0, feature.level());
    write("rank", row["小阶名称"]);
    // The salary is one text with two amounts, ingots before gold: 100|5000 gives 100 ingots and
    // 5000 gold.
    const Pieces pay = Split(row["每日俸禄"].text(), "|");
    iconIn(widget("ingots")).setItemData(GRT_YB, pay[0].number());
    iconIn(widget("gold")).setItemData(GRT_GOLD, pay[1].number());
    const bool claimed = feature.level(salaryClaimed);
    grey("salary", claimed);
    write("salary text", claimed ? "已领取" : "领取俸禄");
    if (!claimed) FUN_Shader_MIZI(widget("salary"));
    const int merit = feature.level(historyPoints);
    // At the highest rank there is no next row to read a requirement from, so the total stands
    // alone. Below it the text reads like 300/500, with the first number red until canRise()
    // agrees.
    write("merit in all", "历史功勋 : " + (feature.full() ? std::to_string(merit)
                                                          : markup(20, canRise() ? COLOR_RICH::Green : COLOR_RICH::Red, merit) +
                                                                white("/" + feature.next()["升官所需历史功勋"])));
    drawGoods();
  }

  // The rows are copied out of the table first, so that sorting them by their display index leaves
  // the table itself as it is.
  void drawGoods() const {
    std::vector<TableRow> rows;
    for (const TableRow row : mydb_zhenbaoge_tbl) rows.push_back(row);
    std::ranges::sort(rows, {}, [](const TableRow& row) { return int(row["排序|theindex"]); });
    list("goods").renew<MeritGoods>(std::move(rows), {.gap = 8, .perLine = 2});
  }

  // The fields up to the current rank's name are valid at each rank. Those after the return need
  // the next row, so the step of a full rank must leave before them.
  GrowthStep step() const override {
    GrowthStep step = GrowthPage::step();
    step.gives = feature.gives(0, feature.level());
    step.ranges = true;
    step.now = feature.rules.row(0, feature.level())["小阶名称"];
    if (feature.full()) return step;
    step.next = feature.next()["小阶名称"];
    step.allowed = canRise();
    step.refusal = "历史功勋不足，无法升官";
    return step;
  }
};

Slot<Government> page;
const FunctionOpener opener{features::officialRanks, [] { return page.open(); }};
// The dot needs the feature to be open, and then one of two reasons: a salary not yet claimed, or
// a rank within reach.
const RedDot dot{"g_GovernmentStatus", [] {
                   return FunctionOpen.GetbOpenByFunctionId(features::officialRanks) &&
                          (!officialRank.level(salaryClaimed) || canRise());
                 }};

}  // namespace

NodeRef UI_GovernmentGetRich(int row) { return banner.open(row); }
