#include "state/activities.h"

#include "base/messages.h"
#include "base/tables.h"
#include "base/text.h"
#include "proto/activities.pb.h"
#include "proto/fight.pb.h"
#include "proto/logic.pb.h"

void send_msg_28_17(ActivityMenu menu) {
  activities::ActivityListRequest request;
  request.set_menu(static_cast<int>(menu));
  send(request);
}

void send_msg_2_11() { send(logic::BossRequest()); }

void send_msg_7_20() {
  fight::SiegeRequest request;
  request.set_szname("");
  send(request);
}

void g_ActivityRankData(std::vector<ActivityCell>& cells, const RankRecord& ranking) {
  const TableRow activity = mydb_huodongzhu_tbl[cells.empty() ? 0 : cells[0].mainid];
  if (!activity || !ranking._type || activity["排行榜结算类型|RankkprizeType"] != *ranking._type) return;
  for (std::size_t place = 0; place < cells.size(); ++place) {
    const bool held = place < ranking.info.size() && !ranking.info[place].szName.empty();
    cells[place].szName = held ? asc2utf(ranking.info[place].szName) : "虚位以待";
  }
}
