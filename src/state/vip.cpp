/*
 * Keeps the hero's VIP progress as the server last told it, stamped with the run time, and works
 * out from that stamp how long the gain goes on.
 */
#include "state/vip.h"

#include <algorithm>
#include <cmath>

#include "base/globals.h"
#include "base/messages.h"
#include "base/tables.h"
#include "proto/activities.pb.h"
#include "world/roles.h"

namespace {

const On<activities::VipExperience> told{[](const activities::VipExperience& told) {
  *VipInfo = {told.vipexp(), told.hascanreceivereward(), told.gainsonline(), runTime()};
  vipChanged();
}};

}  // namespace

std::string vipName(int level) {
  constexpr int highestPlain = 10;
  return level > highestPlain ? "SVIP" + std::to_string(level - highestPlain) : "VIP" + std::to_string(level);
}

// The server adds some experience each time an interval has passed.
double secondsOfVipExperience() {
  const int level = PlayerPool.getHero()->VIPLevel;
  const TableRow now = mydb_vipconfig_tbl[level], next = mydb_vipconfig_tbl[level + 1];
  const double gain = now["增加经验点数"];
  if (VipInfo->toldAt == 0 || !next || gain <= 0) return 0;
  // The limit is a share, in ten-thousandths, of the next level's cost: 5000 of 1000 gives 500.
  // With 430 points and a gain of 20, the missing 70 take 3.5 intervals, rounded up to 4.
  const double limit = next["花费元宝数量|nNeedMoney"] * now["赠送点数限制比例"] / 10000;
  const double intervals = std::ceil((limit - static_cast<double>(VipInfo->vipExp)) / gain);
  const double seconds = intervals * globalValue(Global::vipExperienceInterval);
  return std::max(seconds - (runTime() - VipInfo->toldAt), 0.);
}
