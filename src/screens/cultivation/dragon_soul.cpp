/*
 * Raises the dragon soul and offers an exchange that brings more of it. The page has two views,
 * switched by showExchange(): one for growth, one for the exchange and the pills on sale. A step
 * the player can't pay for leads from the first to the second. The exchange costs a character
 * level, or experience once the hero is at the highest level, and paysExperience() decides this
 * afresh for the texts, the checks and the question.
 */
#include "base/colours.h"
#include "base/globals.h"
#include "base/levels.h"
#include "base/red_dots.h"
#include "base/screen_stack.h"
#include "base/text.h"
#include "engine/sight.h"
#include "screens/dialogs.h"
#include "screens/items.h"
#include "screens/kit/growth_page.h"
#include "screens/kit/hero_figure.h"
#include "screens/kit/item_icon.h"
#include "screens/kit/level_beads.h"
#include "screens/kit/word_art.h"
#include "screens/shop.h"
#include "state/cultivation.h"
#include "state/function_gate.h"
#include "state/known_items.h"
#include "state/peak.h"
#include "state/shop.h"
#include "world/roles.h"

namespace {

constexpr int soulFull = 1019002, soulShort = 1019003;                                   // system messages
constexpr int pillsForSale[] = {items::highDragonSoulPill, items::superDragonSoulPill};  // items that give dragon soul

// The range of levels in which the soul has the same shape as at `level`.
struct Shape {
  // Walks down and up from `level` while the neighbouring rows exist and name the same picture. If
  // levels 11 to 20 share one, Shape(14) gives first = 11 and last = 20. The table's ends stop the
  // walk, because a row is looked up before its picture is compared.
  explicit Shape(int level) {
    const auto has = [look = std::string(mydb_longhun_tbl[level]["龙魂美术字"])](int other) {
      return mydb_longhun_tbl.has(other) && mydb_longhun_tbl[other]["龙魂美术字"] == look;
    };
    for (first = last = level; has(first - 1);) --first;
    while (has(last + 1)) ++last;
  }
  int first, last;
};

// The hero can exchange levels for dragon soul. At the highest level he pays experience instead, and the price depends on his
// peak level.
bool paysExperience() { return PlayerPool.getHero()->dwLevel >= globalValue(Global::highestLevel); }
// The row may be absent for some peak level, so mayExchange() tests it before it compares the
// price.
TableRow experiencePrice() { return mydb_peakexp_tbl[PlayerPool.getHero()->peaklevel]; }

class DragonSoul : public GrowthPage {
 public:
  DragonSoul()
      : GrowthPage(dragonSoul,
                   {"龙魂",
                    Tag("close"),
                    Tag("growth"),
                    Tag("beads"),
                    Tag("features"),
                    {.act = "升级龙魂", .full = "龙魂已达最高等级", .unchecked = GRT_LONGHUN, .enough = COLOR_RICH::Green},
                    Sound::close},
                   [this] { raise(); }) {
    onTap("toggle", [this] { showExchange(!exchanges); });
    onTap("get pills", [] { PushUI(UI_BagItem_GainAll(items::dragonSoulAptitudePill)); });
    onTap("exchange", [this] { offerExchange(); });
    for (int i = 0; i < static_cast<int>(std::size(pillsForSale)); ++i) {
      const int pill = pillsForSale[i];
      // `goods` is false if the pill isn't sold for ingots. The price and the button are then
      // hidden below, while the icon and the name stay.
      const TableRow goods = soldForIngots(pill);
      iconIn(widget(nth("pill", i)), 0.7f).setItemData(pill);
      write(nth("pill name", i), markup(20, itemColour(pill), itemName(pill)));
      write(nth("price", i), markup(18, COLOR_RICH::PaleGold, goods["商品现价|nCurrCost"] + "元宝"));
      // The tap keeps the key of the goods and not the row itself.
      onTap(nth("buy", i), [goods = goods.key()] { PushUI(UI_QuickPurchase(goods)); });
      show({nth("price", i), nth("buy", i)}, bool(goods));  // the mall may not sell it any more
    }
    using namespace COLOR_RICH;
    // Each markup() call gives one colour, so the sentence is put together from pieces.
    std::string hint;
    for (const auto& [colour, words] : {std::pair{PaleGold, "点击右上角"},
                                        {Green, "兑换/属性"},
                                        {PaleGold, "选项，可通过"},
                                        {Green, "降低角色等级"},
                                        {PaleGold, "兑换"},
                                        {Blue, "龙魂值"}})
      hint += markup(20, colour, words);
    write("hint", hint);
    showExchange(false);
    update();
  }

 private:
  static TableRow today() {
    const RoleRef<HeroRecord> hero = PlayerPool.getHero();
    return exp_table_index(hero->dwLevel, hero->job);
  }
  // The dragon soul that one level brings. It is 0 when experience is paid instead, and also where
  // the table grants nothing for the hero's level, so callers that see 0 must ask paysExperience()
  // to tell the two apart.
  static int forALevel() { return paysExperience() ? 0 : int(today()["降级兑换龙魂"]); }
  // The VIP level sets the daily allowance: with 5 allowed and 3 used, 2 are left. Callers test
  // for more than 0 rather than for a difference from 0.
  int exchangesLeft() const {
    return static_cast<int>(mydb_vipconfig_tbl[PlayerPool.getHero()->VIPLevel]["兑换龙魂次数"]) - feature.level(exchangesToday);
  }

  // Shows either how the soul grows, or the ways to more dragon soul.
  void showExchange(bool shown) {
    exchanges = shown;
    showIf(!exchanges, "growth area");
    showIf(exchanges, "exchange area");
    picture("toggle", exchanges ? "res/UIEditor/Ostrel/property/shuxing.png" : "res/UIEditor/Ostrel/longhun/duihuan.png");
    comesIntoSight(*widget("views"));
  }

  // Sends the request only if the costs are covered. Otherwise the player gets the message and is
  // taken to the view where he can obtain dragon soul.
  void raise() {
    if (covered(feature.costs())) return send_msg_2_166();
    PushMsg(soulShort);
    showExchange(true);
  }

  // Beads count from 0, so with 4 lit the newest is bead 3. The max keeps the index at 0 when none
  // is lit.
  void celebrate() override { celebrateGrowth(beadOf(widget("beads"), std::max(lit, 1) - 1)); }

  void drawArt() override {
    const int level = feature.level();
    const Shape shape(std::max(level, 1));
    // One bead stands for each level of the present shape. With levels 11 to 20 and level 14, 4 of
    // 10 beads are lit. At level 0 the beads of the first shape are shown, all dark.
    lit = showBeadRow(widget("beads"), shape.last - shape.first + 1, level ? level - shape.first + 1 : 0);
    showIf(level > 0, "soul");
    showIf(level == 0, "asleep");
    if (level > 0) {
      const TableRow soul = mydb_longhun_tbl[level];
      writeDrawn(*this, "soul", soul["名称"], {"longhun/" + soul["龙魂美术字"], "zuoqi/" + soul["阶数美术字"]});
    }
    standUp(*PlayerPool.getHero(), EquipInfo.getWearedEquipNoTreasure(), widget("figure"));  // his figure shows the soul, too
    write("held", markup(20, COLOR_RICH::PaleGold, "龙魂值 ") +
                      markup(24, COLOR_RICH::White, returnNumerStr(static_cast<double>(heldOf(GRT_LONGHUN)))));
    tellPills(Tag("pills"), Tag("about pills"), "龙魂资质丹");

    const RoleRef<HeroRecord> hero = PlayerPool.getHero();
    const int brings = forALevel();
    // The peak level replaces the ordinary one only for a hero at the highest level who has
    // already gained a peak level.
    write("level now",
          "当前等级 " + markup(20, COLOR_RICH::PaleGold,
                               paysExperience() && hero->peaklevel > 0 ? "巅峰" + std::to_string(hero->peaklevel)
                                                                       : ReincarnationInfo.getShowLv(hero->dwLevel).text));
    write("level after", "兑换后等级 " + markup(20, COLOR_RICH::PaleGold,
                                                brings > 0 ? ReincarnationInfo.getShowLv(hero->dwLevel - 1).text : "--/--"));
    // Three cases: a level brings the amount in `brings`, experience brings the amount of the peak
    // row, and a hero too low for either sees dashes, as he does for the level after the exchange.
    write("gain", markup(20, COLOR_RICH::PaleGold, "可获得龙魂值：") + markup(20, COLOR_RICH::Green,
                                                                              brings > 0         ? std::to_string(brings)
                                                                              : paysExperience() ? amount("获得龙魂")
                                                                                                 : "--/--"));
    for (const Tag left : {Tag("times left"), Tag("exchanges left")})
      write(left, markup(20, COLOR_RICH::PaleGold, "今日剩余次数：") +
                      markup(20, exchangesLeft() > 0 ? COLOR_RICH::Green : COLOR_RICH::Red, exchangesLeft()));
    // The limit on all exchanges together is read from the row of the hero's present level, so it
    // can change when his level does.
    const bool capped = feature.level(exchangedInAll) >= today()["龙魂值兑换上限"];
    show({"level now", "level after", "gain", "times left", "hint", "exchanges left"}, !feature.full());
    // While the soul can still grow, exactly one of "exchange" and "exchanged all" is visible.
    // Once it is full, both are hidden and the system message takes their place.
    showIf(!capped && !feature.full(), "exchange");
    showIf(capped && !feature.full(), "exchanged all");
    write("no exchange", feature.full() ? mydb_systemmessage_tbl[soulFull]["提示内容"] : Cell());
  }

  static std::string amount(std::string_view column) { return returnNumerStr(experiencePrice()[column].number()); }

  GrowthStep step() const override {
    GrowthStep step = GrowthPage::step();
    addPills(step);
    return step;
  }

  // Tells the player why he can't exchange: the soul has reached its highest level, or the hero lacks experience.
  bool mayExchange() const {
    const TableRow price = experiencePrice();
    // Paying with a level needs no price row. When experience is due, a missing row counts as not
    // affordable, and the && keeps its price from being read.
    const bool affordable = !paysExperience() || (price && heldOf(GRT_EXP) >= price["兑换龙魂消耗"].integer());
    // At most one message appears, and a full soul goes before a lack of experience.
    if (feature.full()) PushMsg(soulFull);
    else if (!affordable) PushMsg("经验不足");
    return affordable && !feature.full();
  }

  void offerExchange() {
    // The first check spares the player a question that he couldn't accept. The same check runs
    // again on his answer, since levels and experience may have changed in the meantime.
    if (!mayExchange()) return;
    // The price may change while the question is open, because the hero may reach the highest level.
    const auto question = [] {
      return markup(22, COLOR_RICH::Red,
                    paysExperience() ? "消耗" + amount("兑换龙魂消耗") + "经验可获得" + amount("获得龙魂") + "龙魂\n是否兑换"
                                     : "是否兑换龙魂值？\n成功兑换后将降低角色等级");
    };
    PushUI(UI_CommonTipBox(question, {.onOk = whileOpen([this] {
                                        if (!mayExchange()) return;
                                        // These two refusals come only after the player agrees.
                                        // The first concerns levels alone, because forALevel() is
                                        // also 0 when experience is paid.
                                        if (!paysExperience() && forALevel() <= 0) return PushMsg("当前等级无法兑换");
                                        if (exchangesLeft() <= 0) return PushMsg("今日兑换次数不足，每日零点重置！");
                                        send_msg_2_168();
                                      }),
                                      .align = Align::centre}));
  }

  bool exchanges = false;  // whether the exchange is shown
  // Set by drawArt() and read by celebrate(), which therefore marks the bead of the latest
  // drawing.
  int lit = 0;             // number of lit beads
};

Slot<DragonSoul> page;
const FunctionOpener opener{features::dragonSoul, [] { return page.open(); }};
const RedDot dot{"g_DragonSoulStatus", [] { return dragonSoul.canGrowAny(); }};

}  // namespace
