/*
 * Tracks the mine cave around the hero and the office that deals in its ores, works out when new
 * ores appear, and sends the requests for both places. The cave's record exists only from the
 * server's message until the hero comes to a map of another kind, while the office's record isn't
 * tied to the map.
 */
#include "state/spring_mine.h"

#include <algorithm>

#include "base/messages.h"
#include "base/server_clock.h"
#include "base/text.h"
#include "proto/events.pb.h"
#include "state/amounts.h"
#include "state/at_hand.h"
#include "state/quests.h"
#include "world/map.h"
#include "world/world.h"

namespace {

const OnRecord<events::Mine> told{[](const events::Mine& told, const events::Mine& news) {
  if (news.refreshminetime() > 0) gatheringTold(0);  // new ores have replaced the one that the hero was digging
  *mineAround = {told.ores(), told.rareores(), told.digtimes(), told.bossalive(), momentTold(told.bossrefreshtime())};
  springMineChanged();
}};
// Runs on each change of map, but keeps the record if the new map is a spring mine too.
const Listening left = mapChanged.listen([] {
  if (Map_GetNowMapData().nSpecialMark != MapMark::springMine) mineAround->reset();
});
const On<events::MineOffice> officeTold{[](const events::MineOffice& told) {
  constexpr int most = 10'000;  // far beyond any real level, but small enough to be squared
  *mineOffice = {std::clamp(told.highestlevel(), 0, most), {told.exchanged().begin(), told.exchanged().end()}};
  for (auto& [exchange, times] : mineOffice->exchanged) times = countOf(times);
  mineOfficeChanged();
}};

}  // namespace

// Finds the nearest moment of the day that isn't past: with 36000|72000 in the table and 40000
// seconds gone, the result is 32000. When no moment is left today, it counts to midnight.
int secondsUntilOres() {
  constexpr int day = 24 * 60 * 60;
  const int now = static_cast<int>(server.ofDay());
  int next = day;
  for (const TableRow row : mydb_caikuang_tbl)
    if (row["类型"].text() == "0")
      for (const Cell moment : Split(row["刷新时间"], "|"))
        if (moment >= now && moment < next) next = moment;
  return next - now;
}

Items getBagMineItem() {
  Items ores = PackageInfo.getBagGoodsList();
  std::erase_if(ores, [](const ItemRecord& item) { return !isMaterial(item) || !mydb_item_base_tbl[item.dwBaseID]["矿石鉴定"]; });
  return ores;
}

void Send_Msg_21_11() { send(events::QueryMineOffice()); }
void send_msg_stQuerySpringMineEnter() { send(events::stQuerySpringMineEnter()); }
// Appraises a single ore, even if the id belongs to a stack.
Sent send_msg_stSpringMineIdentify(std::int64_t ore) {
  events::stSpringMineIdentify identify;
  identify.set_i64itemid(ore);
  identify.set_count(1);
  return send(identify);
}
void send_msg_stCommonItemExchange(int exchange) {
  events::stCommonItemExchange request;
  request.set_id(exchange);
  request.set_count(1);
  send(request);
}
void digOre(int npcId) {
  events::DigOre dig;
  dig.set_npcid(npcId);
  send(dig);
}
