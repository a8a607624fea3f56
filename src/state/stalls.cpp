/*
 * Runs the hero's stall and his trade at the stalls of others. While his stall is closed, goods
 * are gathered in `chosen`; once it is open, the same calls to offer and take back become
 * requests, and the goods shown are those of the server's record. When it closes, the unsold goods
 * return to `chosen`. Players' names are converted on the way in and back on the way out.
 */
#include "state/stalls.h"

#include <algorithm>

#include "base/messages.h"
#include "base/screen_stack.h"
#include "base/text.h"
#include "proto/stalls.pb.h"
#include "state/item_messages.h"
#include "state/per_sign_in.h"

namespace {

PerSignIn<std::vector<StallGoods>> chosen;  // the goods for the next stall, while none is open

std::int64_t idOf(const StallGoods& good) { return good.item.i64ItemID; }

std::vector<StallGoods> readGoods(const google::protobuf::RepeatedPtrField<stalls::Good>& told) {
  std::vector<StallGoods> goods;
  for (const stalls::Good& good : told) goods.push_back({readItem(good.item()), good.costyb()});
  return goods;
}

const On<stalls::StallRecord> record{[](const stalls::StallRecord& told) {
  // The old flag and the old record are both needed to notice that the stall has just closed, so
  // this comes before either is overwritten.
  const bool wasOpen = std::exchange(*IsBaiTaning, told.open());
  // Unsold goods are proposed for the next stall.
  if (wasOpen && !told.open() && *stallRecord) *chosen = (*stallRecord)->myitems;
  // This destroys the earlier record, so references to goods or stalls in it must not be kept
  // across messages.
  StallRecord& now = stallRecord->emplace();
  now.ybret = told.ybret();
  now.myitems = readGoods(told.myitems());
  for (const auto& stall : told.otherinfos()) {
    const auto& keeper = stall.vinfo();
    now.otherinfos.push_back({asc2utf(keeper.name()), keeper.lev(), keeper.onlyid(), readGoods(stall.items())});
  }
  now.logs = readGoods(told.logs());
  now.buylogs = readGoods(told.buylogs());
  stallsChanged();
}};

const On<stalls::StallDetail> detail{[](const stalls::StallDetail& told) {
  // Details can only be added to a stall that the record lists, so they are dropped while there is
  // none.
  if (!*stallRecord) return;
  for (StallRecord::Stall& stall : (*stallRecord)->otherinfos)
    if (stall.keeper == asc2utf(told.name())) stall.items = readGoods(told.items());
  stallsChanged();
}};

// The earlier goods replace whatever has been chosen, and the stall is opened with them at once.
const On<stalls::PreviousStall> previous{[](const stalls::PreviousStall& told) {
  if (told.items().empty()) return;  // the hero had no stall
  *chosen = readGoods(told.items());
  SendToServerBAITAN();
}};

}  // namespace

// While the stall is closed, this also tidies `chosen`: with 10 pieces offered, a stack of 7 stays
// at the full price, but one of 12 is dropped, as is one that has left the bag.
std::vector<StallGoods> stallGoods() {
  if (*IsBaiTaning) return *stallRecord ? (*stallRecord)->myitems : std::vector<StallGoods>();
  std::vector<StallGoods> stillThere;  // with their present counts, but not stacks that have grown: the price was for fewer
  for (const StallGoods& good : *chosen)
    if (const std::optional<ItemRecord> item = PackageInfo.getBagItemBy64id(idOf(good));
        item && item->dwCount <= good.item.dwCount && !item->_Parm8)
      stillThere.push_back({*item, good.costyb});
  // Stored back because SendToServerBAITAN reads `chosen` itself and would otherwise still send
  // the dropped goods.
  return *chosen = stillThere;
}

// With an open stall this only sends a request, and the list changes when the server tells the
// record again. Otherwise the item joins `chosen` and the event is raised at once.
void offer(const ItemRecord& item, int ingots) {
  if (*IsBaiTaning) {
    stalls::stQueryTradeAddOne request;
    request.set_item64id(item.i64ItemID);
    request.set_yb(ingots);
    return void(send(request));
  }
  // The stack may have grown while the player thought about the price.
  chosen->push_back({PackageInfo.getBagItemBy64id(item.i64ItemID).value_or(item), ingots});
  stallsChanged();
}

void takeBack(std::int64_t item) {
  if (*IsBaiTaning) {
    stalls::stDropTradeItem request;
    request.set_itemguid(item);
    return void(send(request));
  }
  std::erase_if(*chosen, [item](const StallGoods& good) { return idOf(good) == item; });
  stallsChanged();
}

void SendToServerBAITAN() {
  if (chosen->empty()) return PushMsg("没有要上架出售的物品");
  stalls::stQueryAllTrade request;
  // Ids and prices travel as two parallel lists, so both must get an entry for each of the goods.
  for (const StallGoods& good : *chosen) {
    request.add_item64id(idOf(good));
    request.add_itemyb(good.costyb);
  }
  send(request);
}

void SendToServerSHOUTAN() {
  stalls::stDropTradeItem request;
  // The same message takes back a single item in takeBack; here the id 0 stands for the whole
  // stall.
  request.set_itemguid(0);
  send(request);
}

// Awakened pieces can't be sold.
bool isForStalls(const ItemRecord& item) {
  return mydb_item_base_tbl[item.dwBaseID]["是否可摆摊"] == 1 && !item._Parm8 && !expires(item);
}

Items getCanSellIemList() {
  Items items = PackageInfo.getBagList();
  std::erase_if(items, [](const ItemRecord& item) { return !isForStalls(item); });
  return inBagOrder(std::move(items));
}

void askForStalls() { send(stalls::QueryStalls()); }
void askForGoodsOf(const std::string& keeper) {
  stalls::stMapTradeDetail request;
  request.set_name(utf2asc(keeper));
  send(request);
}
// Buys the whole stack, with the count and price that the caller has in hand.
void buyFrom(const std::string& keeper, const StallGoods& good) {
  stalls::stQueryTradeBuy request;
  request.set_name(utf2asc(keeper));
  request.set_itemguid(idOf(good));
  request.set_itemcount(good.item.dwCount);
  request.set_costyb(good.costyb);
  send(request);
}
void withdrawStallIncome() { send(stalls::Withdraw()); }
