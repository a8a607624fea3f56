/*
 * Draws the war of the hero's guild from the record in ClanDiplomacyInfo: both sides' figures and
 * a countdown while it runs, or a "no war" part. The constructor asks the server for the record;
 * update() asks again on certain changes between war and peace, then redraws from what it holds.
 */
#include <algorithm>

#include "base/screen.h"
#include "base/server_clock.h"
#include "engine/change.h"
#include "screens/guilds/diplomacy_pages.h"
#include "state/diplomacy.h"

namespace {

using namespace COLOR_RICH;
constexpr Ink blue{22, Blue}, brightGold{22, BGold}, paleGold{22, PaleGold};

std::string describe(const GuildWar::Side& side) {
  return blue("行   会：\t" + plainText(side.sClanName)) + "\n\n" + paleGold("会   长：\t" + plainText(side.sClanMaster)) +
         "\n\n" + paleGold("总战力：\t" + std::to_string(side.dwCombat)) + "\n\n" +
         paleGold("成   员：\t" + std::to_string(side.nMember) + "/" + std::to_string(side.nTotalMember)) + "\n\n" +
         paleGold("杀敌数：\t") + brightGold(side.dwKill);
}

}  // namespace

WarReport::WarReport() : TabPart("行会外交3"), atWar(ClanDiplomacyInfo->isAtWar()) { waiting.ask(send_msg_6_97); }

void WarReport::update() {
  const std::optional<GuildWar>& war = ClanDiplomacyInfo->war;
  // Once a war is over, its report can still be read. It goes if another war begins, or if the hero leaves his guild.
  if (changeTo(atWar, ClanDiplomacyInfo->isAtWar()) && (atWar || !war)) send_msg_6_97();
  if (war) waiting.end();
  const bool fights = war && war->dwTime > 0;
  // Without a record both parts stay hidden, as nothing is known yet.
  showIf(war && !fights, "no war");
  showIf(fights, "report");
  if (!fights) return;
  write("own side", describe(war->my));
  write("other side", describe(war->other));
  // dwTime is the end on the server's clock: 5000 at clock 4940 leaves 60 seconds. A past end
  // gives 0.
  const double left = std::max(static_cast<double>(war->dwTime) - server.clock(), 0.);
  write("countdown", markup(24, PaleGold, "战争结束时间：\n") + markup(22, Green, formatTime(left)));
}
