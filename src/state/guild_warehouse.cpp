/*
 * Mirrors the content of the guild's warehouse and sends what the hero gives or takes. Each
 * message replaces the whole content, and leaving the guild empties it. Giving and taking change
 * neither the bag nor the warehouse here; the new content comes with the server's message.
 */
#include "state/guild_warehouse.h"

#include "base/messages.h"
#include "proto/clan.pb.h"
#include "state/at_hand.h"
#include "state/guild.h"
#include "state/item_messages.h"

namespace {

const On<clan::Warehouse> content{[](const clan::Warehouse& told) {
  guildWarehouse->clear();
  for (const equipment::Item& item : told.infos()) guildWarehouse->push_back(readItem(item));
  guildWarehouseChanged();
}};

const Listening leaves = guildLeft.listen([] { guildWarehouse->clear(); });

// Serves both directions, since both requests carry the same portions. dwCount is the number of
// pieces to move, which is why a record with a smaller count moves a part of its stack.
template <class Request>
void sendPortions(const Items& items) {
  Request request;
  for (const ItemRecord& item : items) {
    clan::Portion& portion = *request.add_items();
    portion.set_i64itemid(item.i64ItemID);
    portion.set_dwbaseid(item.dwBaseID);
    portion.set_num(item.dwCount);
  }
  send(request);
}

}  // namespace

int contributionFor(int baseId) { return mydb_item_base_tbl[baseId]["仓库捐献获得贡献值|nAddClanPoint"]; }
int contributionOf(int baseId) { return mydb_item_base_tbl[baseId]["仓库提取消耗贡献值|nNeedClanPoint"]; }

Items getBagGuildContributeList() {
  Items items = PackageInfo.getBagList();
  // A contribution of 0 or less marks materials that the warehouse doesn't take.
  std::erase_if(items, [](const ItemRecord& item) { return !isMaterial(item) || contributionFor(item.dwBaseID) <= 0; });
  return items;
}

void Send_6_57_Msg() { send(clan::QueryWarehouse()); }
void Send_6_55_Msg(const Items& items) { sendPortions<clan::GiveItems>(items); }
void Send_6_60_Msg(const Items& items) { sendPortions<clan::TakeItems>(items); }
