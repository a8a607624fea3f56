/*
 * Keeps what the server tells about purchase limits and the hero's further money, and sends the
 * requests to buy, sell and buy back. The requests change nothing here themselves: limits and
 * figures are written only by the handlers of the server's messages. moneyOf() links a price type
 * to the item that stands for the money, and the other price lookups build on it.
 */
#include "state/shop.h"

#include "base/messages.h"
#include "base/request_end.h"
#include "proto/shop.pb.h"
#include "state/companions.h"
#include "state/item_messages.h"
#include "state/resources.h"

namespace {

const OnRecord<shop::Limits> limitsTold{[](const shop::Limits& told) {
  for (const shop::Limits::Goods& goods : told.goods()) {
    // Goods not met before get an entry that has no limit. The limit changes only if the message
    // holds one, while the number bought is overwritten each time.
    Goods& known = ShopInfo->goodList[goods.goodsid()];
    if (goods.has_nclientalltimes()) known.nClientAllTimes = goods.nclientalltimes();
    known.nStock = goods.nstock();
  }
  shopChanged();
}};

const On<shop::Figures> figuresTold{[](const shop::Figures& told) {
  *figures = {told.dwgugold(),      told.dwsavedgold_bind(), told.dwsavedgold_notbind(),
              told.dwgiftzhugold(), told.dwjifengold(),      told.ncurse()};
}};

// Keeps the server's order, because Send_Msg_4_25() names an item by its place in this list.
const On<shop::Sold> soldTold{[](const shop::Sold& told) {
  std::vector<SoldItem> items;
  for (const shop::Sold::Entry& entry : told.entries())
    items.push_back({readItem(entry.m_item()), entry.nnum(), entry.saleprice()});
  soldItemsTold(items);
}};

}  // namespace

int moneyOf(int priceType) {
  // The ranges adjoin: 10 to 15 are mount essences and 16 to 21 soul essences, so 18 is soul
  // essence 2. With more kinds, the first range would take values of the second.
  constexpr int kinds = 6;
  if (priceType >= priceInMountEssence && priceType < priceInMountEssence + kinds)
    return essenceOf(LocationType::MOUNT, priceType - priceInMountEssence);
  if (priceType >= priceInSoulEssence && priceType < priceInSoulEssence + kinds)
    return essenceOf(LocationType::FIGHT_SOUL, priceType - priceInSoulEssence);
  if (priceType == priceInWeaponEnergy) return GRT_WEAPONENERGY;
  if (priceType == priceInSuitExp) return GRT_SUITEXP;
  if (priceType == priceInHonour) return GRT_HONOUR;
  if (priceType == priceInVillaPoints) return GRT_VILLA;
  return priceType == priceInGold ? GRT_GOLD : GRT_YB;
}
TableRow soldForIngots(int item) {
  for (const TableRow goods : mydb_shopmall_tbl)
    if (goods["物品ID|nItemID"] == item && moneyOf(goods["货币类型|btPriceType"]) == GRT_YB) return goods;
  return {};
}
std::int64_t heldMoney(int priceType) { return heldOf(moneyOf(priceType)); }

std::string_view moneyPicture(int priceType) {
  if (priceType == priceInSuitExp) return "res/img/icon/701047.png";
  if (priceType == priceInHonour) return "res/img/icon/803650.png";
  if (priceType == priceInVillaPoints) return "res/img/icon/803651.png";
  return priceType == priceInGold ? "res/UIEditor/Ostrel/property/iconjinbi.png" : "res/UIEditor/Ostrel/property/iconyuanbao.png";
}

Sent SendMsg_4_19(int goodsId, int count, bool useAtOnce) {
  shop::Buy buy;
  buy.set_goodsid(goodsId);
  buy.set_count(count);
  if (useAtOnce) buy.set_useatonce(true);
  buy.set_dwbaseid(mydb_shopmall_tbl[goodsId]["物品ID|nItemID"]);
  return send(buy);
}
void SendMsg_4_13(std::int64_t itemId) {
  shop::Sell sell;
  sell.set_i64itemid(itemId);
  send(sell);
}
void Send_Msg_4_27() { send(shop::QuerySold()); }
// With A, B and C in the list, buying back place 0 moves B there; a quick second tap on B's old
// place 1 would then get C.
void Send_Msg_4_25(int index) {
  // Each purchase moves the places in the list.
  if (isAwaited(commandOf<shop::BuyBack>(Direction::toServer))) return tellTooFast();
  shop::BuyBack back;
  back.set_index(index);
  send(back);
}
