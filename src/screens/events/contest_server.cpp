// Cross-server matches take place on a separate server. The operator's statistics service tells its address.
#include <algorithm>
#include <charconv>

#include "base/calendar.h"
#include "base/globals.h"
#include "base/screen.h"
#include "base/server_clock.h"
#include "base/settings.h"
#include "engine/http.h"
#include "engine/log.h"
#include "screens/events/kinds.h"
#include "screens/start.h"
#include "state/contests.h"
#include "state/server_list.h"
#include "state/session.h"
#include "world/roles.h"

namespace {

// The login there brings the player's token along. If nobody on the way can read it at his own server, nobody there may lead it
// elsewhere, either.
bool isTrusted(const std::string& address) {
  return !isEncrypted(LOGIN_DATA.address) || isEncrypted(UtiltityTool.statisticsAddress("")) ||
         std::ranges::count(getServerList(), address, &ServerRecord::ip);
}

void answered(const std::string& answer) {
  if (answer == "1001") return PushMsg(1026004);
  if (answer == "1002") return PushMsg("您已经晋级");
  if (answer.empty() || answer == "0" || answer == "nil") return;  // there is no match for the hero
  const std::size_t colon = std::min(answer.rfind(':'), answer.size());
  const std::string address = answer.substr(0, colon), number = answer.substr(std::min(colon + 1, answer.size()));
  int port = 0;
  const char* const end = number.data() + number.size();
  const auto [stop, error] = std::from_chars(number.data(), end, port);
  const bool isPort = error == std::errc() && stop == end && port > 0 && port < 65536;
  if (address.empty() || !isPort) return debugLog("the match server's address can't be read: ", answer.substr(0, 100));
  if (isTrusted(address)) return g_SkipServer(address, port);
  debugLog("the match server isn't in the server list, and the statistics service has no https: ", address);
}

const Listening over = seasonMatchLeft.listen([] {
  if (isAwayFromHome()) g_SkipServer(LOGIN_DATA.address, LOGIN_DATA.port);
});

}  // namespace

void enterCrossServerContest() {
  const SeasonRecord& season = *Info_3v3;
  const TableRow round = mydb_wushentan_tbl[season.nIndex.value_or(0)];
  if (!season.nRaceType || *season.nRaceType < 3 || *season.nRaceType > 7) return PushMsg(1026000);
  if (!season.bInPlayer) return PushMsg(1026001);
  if (!season.CurMyCropsInfo || season.CurMyCropsInfo->sLeaderAccount.empty()) return PushMsg(1026002);
  if (round["是否比赛时段"] != 1) return PushMsg(1026003);
  if (server.time() > momentIn(round["开启时间"]) + static_cast<int>(globalValue(Global::contestAdmissionSeconds)))
    return PushMsg(1026005);
  httpPost(UtiltityTool.statisticsAddress("GetInfo/TeamClientIP.php?"),
           formBody({{"account", season.CurMyCropsInfo->sLeaderAccount}, {"racetype", std::to_string(*season.nRaceType)}}),
           [asker = PlayerPool.getHero()->dwOnlyID](const std::string& answer) {
             const RoleRef<HeroRecord> hero = PlayerPool.getHero();
             if (hero && hero->dwOnlyID == asker) answered(answer);  // the player may have changed the character meanwhile
           });
}
