/*
 * Decides what happens when the player uses or sells an item of the bag. An item's use rule, a
 * table column, picks the way: a request to the server, a dialog, or the panel of the feature that
 * takes the item. Callers pass ids, and the item is looked up again at each tap. Wine and gold
 * have upper limits, which are checked before a request is sent.
 */
#include "screens/kit/item_actions.h"

#include <algorithm>
#include <cmath>

#include "base/globals.h"
#include "base/screen.h"
#include "engine/log.h"
#include "screens/bag.h"
#include "screens/bosses.h"
#include "screens/dialogs.h"
#include "screens/festivals.h"
#include "screens/sieges.h"
#include "state/brewing.h"
#include "state/dragon_ridge.h"
#include "state/features.h"
#include "state/function_gate.h"
#include "state/known_items.h"
#include "state/protection.h"
#include "state/shop.h"
#include "world/roles.h"

namespace {

constexpr Ink white{20, COLOR_RICH::White}, green{20, COLOR_RICH::Green}, red{20, COLOR_RICH::Red};

// Values of the column "是否弹出对应面板|Whetherthepopuppanel". All others are the function id of the feature that uses the item.
constexpr int notUsed = 0, usedDirectly = 1, prize = 998, skillBook = 999;

int useRule(int baseId) { return mydb_item_base_tbl[baseId]["是否弹出对应面板|Whetherthepopuppanel"]; }
bool canBeComposed(int baseId) { return mydb_item_base_tbl[baseId]["是否可合成"] == 1; }
// Any limit other than 1 counts as stacking, even 0.
bool stacks(int baseId) { return mydb_item_base_tbl[baseId]["最大叠加数量|dwMaxCount"] != 1; }

bool isWine(const ItemRecord& item) { return item.dwBaseID == globalValue(Global::wine); }
// How many more wines the hero can drink now.
int winesLeft() {
  // The lower bound of 1 prevents a division by zero if the setting is missing or 0.
  const double each = std::max(globalValue(Global::drunkennessPerWine).number(), 1.);
  // Rounds up, so the last wine may pass the limit: with 85 of 100 and 10 for each wine, 1.5
  // becomes 2.
  return static_cast<int>(std::ceil((SevenSoulInfo->curwinemax - SevenSoulInfo->curdrunkval) / each));
}

// Finds an item of the bag, which may have disappeared since its row was drawn.
std::optional<ItemRecord> stillThere(std::int64_t id) {
  std::optional<ItemRecord> item = PackageInfo.getItemBy64id(id);
  if (!item) debugLog("an item that is gone has been tapped: ", id);
  return item;
}

// Nothing is sent until the player confirms; `raise` then runs. `position` indexes EquipPosString,
// so it has to be a valid position of equipment.
void askToRaise(int baseId, std::string_view what, int position, std::function<void()> raise) {
  PushUI(UI_CommonTipBox(white("将使用") + red(mydb_item_base_tbl[baseId]["物品名称|szName"]) +
                             white("直接提升" + std::string(what)) + green(std::string(EquipPosString[position]) + "部位") +
                             white("等级1级，是否确定？"),
                         {.onOk = std::move(raise)}));
}

void raiseGodBless(int baseId) {
  // An item that belongs to one position raises that position directly; any other opens the panel.
  if (const std::optional<int> position = GodBlessItemPos(baseId))
    askToRaise(baseId, "神佑", *position, [position] { send_msg_20_136(*position, true); });
  else FunctionOpen.OpenPanelByFunctionId(features::divineProtection, GodBless::equipPos(baseId));
}

void raiseThunderSuit(int baseId) {
  constexpr int essence = 803202, closed = 1880001, complete = 1880002;
  const std::optional<int> position = ThunderItemPos(baseId);
  if (baseId == items::thunderStone || baseId == essence) {
    FunctionOpen.OpenPanelByFunctionId(features::thunderSuit, 1);
    return;
  }
  if (!position) {
    FunctionOpen.OpenPanelByFunctionId(features::thunderSuit, 2);
    return;
  }
  // The checks run after the confirmation, not before the box opens, so they see the state at that
  // moment.
  askToRaise(baseId, "雷霆套装", *position, [position] {
    if (!FunctionOpen.GetbOpenByFunctionId(features::thunderSuit)) PushMsg(closed);
    else if (ThunderEquipInfo->getLev(*position) >= ThunderSuit::getLevMax(*position)) PushMsg(complete);
    else send_msg_20_143(*position);
  });
}

}  // namespace

bool opensSkills(int baseId) { return useRule(baseId) == skillBook; }

bool canBeSold(int baseId) {
  // The column's name says the opposite of what its values mean.
  return mydb_item_base_tbl[baseId]["是否禁止出售|bCanSale"] == 1;
}

// An empty caption means that the item can be neither used nor composed. Use goes before
// composing, as in useItem().
std::string_view useCaption(int baseId) {
  if (useRule(baseId) > 0) return "使用";
  return canBeComposed(baseId) ? "合成" : "";
}

bool isUsedAtOnce(const ItemRecord& item) {
  const int baseId = item.dwBaseID, type = itemType(baseId);
  if (useRule(baseId) != usedDirectly || hasExpired(item) || type == ITEM_TYPE_CALLBOSS || mydb_optionsbox_tbl.has(baseId))
    return false;
  // Only a batch of at least two counts: with one piece left there is no number to choose, so it
  // is used at once.
  const bool many = mydb_item_base_tbl[baseId]["是否可批量使用|btBatchUse"] > 0 &&
                    PackageInfo.getBagItemNumNotInBaiTanWithoutTimeOut(baseId) > 1;
  // Treasures skip the choice of a number even if there are many.
  return !many || type == ITEM_TYPE_TREASURE;
}

// The order of the checks matters. Expired items, boss summons and option boxes are dealt with
// before the rule is looked at, since such an item may also have the rule for direct use. What
// remains goes by the rule, with the feature's panel as the last resort.
void useItem(std::int64_t id, UsedOn place) {
  const std::optional<ItemRecord> item = stillThere(id);
  if (!item) return;
  if (hasExpired(*item)) return void(PackageInfo.useItem(id));  // the server refuses and tells the player why
  const int baseId = item->dwBaseID, rule = useRule(baseId);
  // From the goods, items for divine protection, the thunder suit or cards don't pick a position
  // or card; they fall through to the last branch, which just opens the feature.
  const bool choosesTarget = place != UsedOn::goods;
  if (itemType(baseId) == ITEM_TYPE_CALLBOSS) return PushUI(UI_CallBoss(id, baseId));
  if (mydb_optionsbox_tbl.has(baseId)) return PushUI(UI_OptionBox1(baseId));
  if (isUsedAtOnce(*item)) {
    useSome(*item, 1);
  } else if (rule == usedDirectly) {
    // Only items that can be used in batches and of which there are several get here, so the
    // dialog can ask for the number.
    PushUI(UI_BagItem_Use(id));
  } else if (rule == notUsed) {
    if (!canBeComposed(baseId)) return PushMsg("暂不支持合成");
    if (place == UsedOn::allItems) {
      if (siegeForbids()) return;
      if (isOnDragonRidge()) return PushMsg("魔龙岭中无法进行该操作");
    }
    FunctionOpen.OpenPanelByFunctionId(features::synthesis, {}, baseId);
  } else if (choosesTarget && rule == features::divineProtection) {
    raiseGodBless(baseId);
  } else if (choosesTarget && rule == features::thunderSuit) {
    raiseThunderSuit(baseId);
  } else if (rule == prize) {
    PushUI(UI_Player_FillInInfo(id));
  } else if (choosesTarget && rule == features::cards) {
    FunctionOpen.OpenPanelByFunctionId(features::cards, baseId);
  } else {
    // Here the rule itself is the function id, except for skillBook, which is no feature and has
    // to be translated.
    FunctionOpen.OpenPanelByFunctionId(rule != skillBook                  ? FunctionId{rule}
                                       : baseId == items::dragonVeinStone ? features::dragonVeins
                                                                          : features::skills);
  }
}

// `before` is the number of wines to deduct from those the hero can still drink. The result is
// empty if nothing stands in the way.
std::string_view whyUseless(const ItemRecord& item, int before) {
  constexpr int mostGold = 2'000'000'000;
  if (item.dwBaseID == GRT_GOLD && PlayerPool.getHero()->dwGold >= mostGold) return "金币已达上限";
  return isWine(item) && winesLeft() <= before ? "醉酒值已达上限，无法继续使用" : "";
}

// Returns the number that was requested from the server, which can be less than `count`, or 0
// after a refusal.
int useSome(const ItemRecord& item, int count, int before) {
  if (const std::string_view why = whyUseless(item, before); !why.empty()) {
    PushMsg(why);
    return 0;
  }
  // Stays above 0, because whyUseless() has already refused if winesLeft() <= before. With 3 left,
  // `before` 1 and `count` 5, it asks for 2.
  if (isWine(item)) count = std::min(count, winesLeft() - before);
  PackageInfo.useItem(item.i64ItemID, count);
  return count;
}

void sellItem(std::int64_t id) {
  const std::optional<ItemRecord> item = stillThere(id);
  if (!item) return;
  const int baseId = item->dwBaseID;
  if (stacks(baseId)) return PushUI(UI_BagItem_Sell(id));
  // What is no equipment and doesn't stack is sold without a question.
  if (!placeOf(baseId)) return SendMsg_4_13(id);
  const std::optional<ItemRecord> worn = EquipInfo.wornInPlaceOf(baseId);
  // Equal strength counts as no loss: with 500 worn, a piece of 500 gets the usual dialog and one
  // of 501 the warning. With nothing worn in its place, the warning appears too.
  if (worn && EquipInfo.getEquipAttack(*worn) >= EquipInfo.getEquipAttack(*item)) return PushUI(UI_BagItem_Sell(id));
  PushUI(UI_CommonTipBox("当前装备战力高于已佩戴装备，是否继续出售？", {.onOk = [id] { SendMsg_4_13(id); }}));
}
