/*
 * Keeps the mine's state, goods and ranking as the server tells them, and sends the player's
 * requests. The set of dug veins is filled from the first state message of a login and afterwards
 * grows with each vein reported as dug.
 */
#include "state/spirit_mine.h"

#include <algorithm>
#include <utility>

#include "base/messages.h"
#include "base/text.h"
#include "proto/games.pb.h"

namespace {

const OnRecord<games::Mine> told{[](const games::Mine& told, const games::Mine& news) {
  // Later, the server's list can be wrong: it doesn't know that the player has restored the veins on the page.
  if (!std::exchange(MineInfo->known, true))
    for (const int position : told.dug())
      if (position >= 1 && position <= mineVeins) MineInfo->dug.insert(position);
  MineInfo->mine = told.mine();
  MineInfo->minehistory = told.minehistory();
  for (const auto& goods : news.goods()) {
    // Goods without a table row are left out, since threshold() reads that row.
    if (!mydb_mineshop_tbl.has(goods.index())) continue;
    const MineRecord::Goods read{goods.index(), goods.buytimes(), goods.totaltimes()};
    // Goods are replaced one by one, so those that a message doesn't mention keep their last
    // counts.
    const auto known = std::ranges::find(MineInfo->goods, read.index, &MineRecord::Goods::index);
    if (known == MineInfo->goods.end()) MineInfo->goods.push_back(read);
    else *known = read;
  }
  spiritMineChanged();
}};

const On<games::Dug> dug{[](const games::Dug& told) {
  // A position outside 1 to 9 is dropped without an event.
  if (told.position() < 1 || told.position() > mineVeins) return;
  MineInfo->dug.insert(told.position());
  mineDug(told.position(), told.multiplier());
}};

const On<games::MineRanking> ranked{[](const games::MineRanking& told) {
  // Tells an empty ranking from one that hasn't arrived yet.
  MineInfo->isRankingKnown = true;
  MineInfo->sortData.clear();
  for (const auto& player : told.players())
    MineInfo->sortData.push_back({player.rank(), asc2utf(player.rolename()), player.integral()});
  spiritMineChanged();
}};

}  // namespace

Sent send_msg_2_145(int position, MineWay way) {
  games::Dig dig;
  dig.set_position(position);
  dig.set_way(way);
  return send(dig);
}
void send_msg_2_146() { send(games::QueryMine()); }
void send_msg_2_147(int goods, int count) {
  games::BuyFromMine purchase;
  purchase.set_goods(goods);
  purchase.set_count(count);
  send(purchase);
}
void send_msg_2_148() { send(games::QueryMineRanking()); }
