/*
 * Decides by the columns of the item table what happens when a bag item is used or sold. The two
 * actions take the id of a stack, look it up again and do nothing if it has gone. They then send a
 * request at once, open a dialog, or hand over to the panel of another feature.
 */
#include "screens/bag/item_actions.h"

#include "base/function_gate.h"
#include "base/screen.h"
#include "engine/log.h"
#include "screens/bag.h"
#include "screens/bosses.h"
#include "screens/dialogs.h"
#include "state/shop.h"

namespace {

// Values of the column "是否弹出对应面板|Whetherthepopuppanel". Others are the function id of the feature
// that uses the item.
constexpr int notUsed = 0, usedDirectly = 1, skillBook = 999;
constexpr int skills = 1, synthesis = 56;

int useRule(int baseId) { return mydb_item_base_tbl[baseId]["是否弹出对应面板|Whetherthepopuppanel"]; }
bool canBeComposed(int baseId) { return mydb_item_base_tbl[baseId]["是否可合成"] == 1; }
bool stacks(int baseId) { return mydb_item_base_tbl[baseId]["最大叠加数量|dwMaxCount"] != 1; }

// The item may have gone since its row was filled.
std::optional<ItemRecord> stillThere(std::int64_t id) {
  std::optional<ItemRecord> item = PackageInfo.getItemBy64id(id);
  if (!item) debugLog("an item that is gone has been tapped: ", id);
  return item;
}

}  // namespace

bool canBeSold(int baseId) {
  // The column's name says the opposite of what its values mean.
  return mydb_item_base_tbl[baseId]["是否禁止出售|bCanSale"] == 1;
}

std::string_view useCaption(int baseId) {
  // A use rule takes precedence over composing, as it does in useItem, so the caption and the
  // action have to be changed together.
  if (useRule(baseId) > 0) return "使用";
  return canBeComposed(baseId) ? "合成" : "";
}

void useItem(std::int64_t id) {
  const std::optional<ItemRecord> item = stillThere(id);
  if (!item) return;
  const int baseId = item->dwBaseID, rule = useRule(baseId);
  // This comes before the use rule is looked at, so the rule has no effect on these items.
  if (itemType(baseId) == ITEM_TYPE_CALLBOSS) return PushUI(UI_CallBoss(id, baseId));
  if (rule == usedDirectly) {
    // The number is counted over all stacks of the item, so two stacks of 1 lead to the question
    // as well. Chests skip the question even if the table allows using many.
    const bool many = mydb_item_base_tbl[baseId]["是否可批量使用|btBatchUse"] > 0 &&
                      PackageInfo.getBagItemNumNotInBaiTan(baseId) > 1;
    if (many && itemType(baseId) != ITEM_TYPE_TREASURE)
      PushUI(UI_BagItem_Use(id));
    else
      PackageInfo.useItem(id);
  } else if (rule == notUsed) {
    if (canBeComposed(baseId))
      FunctionOpen.OpenPanelByFunctionId(synthesis, {}, baseId);
    else
      PushMsg("暂不支持合成");
  } else {
    // The skill book value isn't a function id and has to be translated. Other rules are passed on
    // as they are.
    FunctionOpen.OpenPanelByFunctionId(rule == skillBook ? skills : rule, baseId);
  }
}

void sellItem(std::int64_t id) {
  const std::optional<ItemRecord> item = stillThere(id);
  if (!item) return;
  const int baseId = item->dwBaseID;
  if (stacks(baseId)) return PushUI(UI_BagItem_Sell(id));
  // What neither stacks nor can be worn is sold at once, without a question.
  if (!placeOf(baseId)) return SendMsg_4_13(id);
  const std::optional<ItemRecord> worn = EquipInfo.wornInPlaceOf(baseId);
  // If the worn piece is at least as strong, the ordinary sale dialog is enough. With 400 worn, a
  // piece of 400 goes there, while one of 500 gets the warning below, and so does any piece whose
  // place is empty.
  if (worn && EquipInfo.getEquipAttack(*worn) >= EquipInfo.getEquipAttack(*item)) return PushUI(UI_BagItem_Sell(id));
  PushUI(UI_CommonTipBox("当前装备战力高于已佩戴装备，是否继续出售？", {.onOk = [id] { SendMsg_4_13(id); }}));
}
