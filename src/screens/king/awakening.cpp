// Awakens a piece of the king's equipment level by level, or splits an awakened piece, which returns all material spent on it.
#include <algorithm>
#include <array>

#include "base/globals.h"
#include "base/red_dots.h"
#include "base/screen.h"
#include "screens/dialogs.h"
#include "screens/king/tabs.h"
#include "screens/kit/button_words.h"
#include "screens/kit/glow.h"
#include "screens/kit/growth.h"
#include "screens/kit/item_grid.h"
#include "screens/kit/item_icon.h"
#include "screens/kit/word_art.h"
#include "state/function_gate.h"
#include "state/king_equipment.h"
#include "state/per_sign_in.h"
#include "world/roles.h"

namespace {

constexpr Ink white{22, COLOR_RICH::White}, brightGold{22, COLOR_RICH::BGold};

constexpr CostLine cost{"cost icon", "cost"};

PerSignIn<bool> awakenAtOnce;

std::int64_t affixPower(const ItemRecord& item, int level) { return awakeningOf(item, level)["词缀战斗力"].integer(); }

std::string rulesText(bool ofSplitting) {
  constexpr Ink green{22, "21-211-52-255"};
  const std::string refunds = white("“分解”已觉醒的装备将获得") + green("50%升级材料") + white("返还，“拆分”觉醒装备将获得") +
                              green("100%升级材料+激活材料") + white("返还");
  if (ofSplitting) return white("1. ") + refunds;
  return white("1. 王者融合部位激活后，可对该部位的王者装备进行觉醒操作\n2. 每件王者装备可觉醒") +
         green(globalValue(Global::highestAwakening) + "次") +
         white("，需要先消耗" + itemName(awakeningForce) + "进行激活，之后可通过消耗" + itemName(awakeningEssence) +
               "进行升级\n3. 王者装备觉醒后可获得") +
         green("装备词缀") +
         white("效果，获得强大的词缀属性（可触发不同的攻击效果或者防御效果）\n4. 不同级别的王者装备可获得的") +
         green("装备词缀") + white("效果不同（普通、圣、龙、至尊），级别越高，词缀属性越好\n5. 已觉醒的王者装备无法再进行") +
         green("寄售") + white("、") + green("捐献") + white("、") + green("合成") + white("操作\n6. ") + refunds;
}

class KingWaking : public Page {
 public:
  KingWaking() : Page("觉醒") {
    onTap("close", Sound::close, [this] { close(); });
    onTap("rules", [this] { PushUI(UI_ActivityPumpkin_Explain(rulesText(splits()))); });
    onTap("awaken", [this] {
      if (splits()) split();
      else awaken();
    });
    listen(itemsChanged, [this] { update(); });
    listen(heroChanged, [this] { update(); });
    if (!tabs.returns) kept = {};
    modes.choose(tabs.before);
    choose();
  }

  void update() override {
    const Items items = offered();
    if (chosen.i64ItemID) {
      const auto found = std::ranges::find(items, chosen.i64ItemID, &ItemRecord::i64ItemID);
      // After a split, the piece that has moved into its place is chosen. After the last awakening none is, since the next tap could
      // awaken a piece without a question.
      if (found != items.end()) place = found - items.begin();
      else if (!splits()) place = std::ssize(items);
      chosen = place < std::ssize(items) ? items[place] : ItemRecord();
    }
    kept[modes.chosen()] = chosen.i64ItemID;
    showItemGrid(list("pieces"), items, chosen.i64ItemID, [this](const ItemRecord& item) {
      chosen = item;
      update();
    });
    showIf(items.empty(), "nothing");
    showIf(chosen.i64ItemID, "awaken");
    showIf(!chosen.i64ItemID, "hint");
    writeDrawn(*this, "title", "王者神装", {splits() ? "juexing/biaoti1" : "juexing/biaoti"});
    write("hint", items.empty() ? ""  // the empty list shows a text of its own
                  : splits()    ? "请选择需要拆分的觉醒装备"
                                : "请选择觉醒装备");
    tabs.draw();
    showGlow(widget("source"), splits() ? 0 : 45129);
    showGlow(widget("result0"), splits() || !chosen.i64ItemID ? 0 : 45128);
    for (const Tag slot : {Tag("source"), Tag("result0")}) iconIn(widget(slot)).setVisible(chosen.i64ItemID);
    if (!chosen.i64ItemID) return drawNothing();
    iconIn(widget("source")).setItemDataByCItem(chosen);
    write("level", "觉醒等级：" + std::to_string(chosen._Parm8));
    if (splits()) drawSplit();
    else drawAwakening();
  }

 private:
  bool splits() const { return modes.chosen() == 1; }
  Items offered() const { return splits() ? getCanSplitEquips() : getWakeBagEquips(); }
  // Chooses the piece that the player has last chosen in this mode.
  void choose() {
    const Items items = offered();
    const auto last = std::ranges::find(items, kept[modes.chosen()], &ItemRecord::i64ItemID);
    chosen = last == items.end() ? ItemRecord() : *last;
    update();
  }

  // Before a piece is chosen, only the material that awakens it is shown.
  void drawNothing() const {
    for (const Tag text : {Tag("level"), Tag("gain")}) write(text, "");
    hide({"result1", "result2"});
    show({cost.icon, cost.text}, !splits());
    CItemIcon& material = iconIn(widget(cost.icon), 0.7f);
    material.setItemData(awakeningForce);
    material.onTap([] { openGainOf(awakeningForce); });
    write(cost.text, std::to_string(heldOf(awakeningForce)));
  }

  void drawAwakening() const {
    ItemRecord next = chosen;
    ++next._Parm8;
    iconIn(widget("result0")).setItemDataByCItem(next);
    hide({"result1", "result2"});
    const TableRow step = awakeningOf(chosen, next._Parm8);
    const std::int64_t more = affixPower(chosen, next._Parm8) - affixPower(chosen, chosen._Parm8);
    write("gain", more > 0 ? "战斗力 " + markup(24, COLOR_RICH::Green, "+" + std::to_string(more)) : "");
    showCost(*this, cost, {step["觉醒材料消耗"], step["消耗数量"].integer()}, COLOR_RICH::Green);
    writeOnButton(*this, "awaken", "awaken text", step["觉醒材料消耗"] == awakeningForce ? "觉醒激活" : "觉醒升级");
  }

  static std::int64_t priceOf(const ItemRecord& item) { return awakeningOf(item, item._Parm8)["拆分消耗元宝"]; }
  std::int64_t price() const { return priceOf(chosen); }
  bool canPay() const { return PlayerPool.getHero()->dwZhuGold >= price(); }

  void drawSplit() const {
    iconIn(widget("result0")).setItemData(chosen.dwBaseID);
    const std::map<int, std::int64_t> refund = awakeningCost(chosen);
    for (const auto& [slot, material] : {std::pair(Tag("result1"), awakeningForce), {Tag("result2"), awakeningEssence}}) {
      const auto back = refund.find(material);
      showIf(back != refund.end(), slot);
      if (back != refund.end()) iconIn(widget(slot)).setItemData(material, back->second);
    }
    write("gain", "拆分消耗 " + markup(22, canPay() ? COLOR_RICH::BGold : COLOR_RICH::Red, returnNumerStr(price())) + " 元宝");
    hide({cost.icon, cost.text});
    writeOnButton(*this, "awaken", "awaken text", "拆分");
  }

  // Whether the item still has the awakening level for which the player was asked. If an earlier request has raised it, the
  // question is obsolete.
  static bool isAsItWas(const ItemRecord& item) {
    const std::optional<ItemRecord> now = PackageInfo.getItemBy64id(item.i64ItemID);
    return now && now->_Parm8 == item._Parm8;
  }
  void awaken() {
    const auto send = whileOpen([this, item = chosen] {
      sendAwaken(item).whenEnded(whileOpen([this, item](bool answered) {
        if (answered && !isAsItWas(item)) celebrate(item.i64ItemID);
      }));
    });
    if (*awakenAtOnce) return send();
    const auto question = [item = chosen] { return isAsItWas(item) ? "装备觉醒后将无法再合成高级王者装备，是否确定？" : ""; };
    PushUI(UI_CommonTipBox4(question, {.onRight = [send](bool) { send(); },
                                       // The tick counts even if the player cancels.
                                       .onCheck = [](bool ticked) { *awakenAtOnce = ticked; }}));
  }
  // Plays an effect unless the player has chosen another piece. A piece at the highest level isn't in the list any more.
  void celebrate(std::int64_t id) const {
    const bool isListed = std::ranges::count(offered(), id, &ItemRecord::i64ItemID) > 0;
    if (splits() || (isListed && chosen.i64ItemID != id)) return;
    const std::optional<ItemRecord> item = PackageInfo.getItemBy64id(id);
    celebrateGrowth(widget("source"), item && item->_Parm8 == 1 ? 45127 : 45105);
  }
  void split() const {
    if (!canPay()) return PushMsg("元宝不足，拆分失败");
    // The question is written anew while it is open, since the answer to an earlier awakening may still raise the price.
    const auto question = [id = chosen.i64ItemID]() -> std::string {
      const std::optional<ItemRecord> item = PackageInfo.getItemBy64id(id);
      if (!item || !item->_Parm8) return "";
      return white("是否花费") + brightGold(priceOf(*item)) + white("元宝进行拆分？");
    };
    PushUI(UI_CommonTipBox(question, {.onOk = [item = chosen] { sendSplit(item); }, .align = Align::centre}));
  }

  ItemRecord chosen;
  std::ptrdiff_t place = 0;  // of the chosen piece in the list
  // The ids of the pieces chosen in each mode; kept while the player looks at the tab of fusion.
  static inline std::array<std::int64_t, 2> kept{};
  GodSuitTabs tabs{*this, Tag("tabs"), features::kingAwakening, [this] { return modes.chosen(); }};
  Tabs modes{*this, Tag("modes"), {"觉醒", "拆分"}, [this](int) { choose(); }};
};

Slot<KingWaking> page;
const FunctionOpener opener{features::kingAwakening, [] { return page.open(); }};

const RedDot dot{"getKingWakeRedStatue", [] {
                   return FunctionOpen.GetbOpenByFunctionId(features::kingAwakening) &&
                          std::ranges::any_of(getWakeBagEquips(), [](const ItemRecord& item) {
                            const TableRow step = awakeningOf(item, item._Parm8 + 1);
                            return fusion.level(placeOf(item.dwBaseID)->position) >= globalValue(Global::fusionLevelToAwaken) &&
                                   covered({step["觉醒材料消耗"], step["消耗数量"].integer()});
                          });
                 }};

}  // namespace
