/*
 * Holds the state of the race for the hero and sends what he does in it. Each state message
 * replaces the record as a whole, and leaving the race's map clears it. Answers, runes and skills
 * are only requested here, so the lists of skills and runes change with the server's next message.
 */
#include "state/spring_race.h"

#include <algorithm>

#include "base/messages.h"
#include "base/text.h"
#include "proto/events.pb.h"
#include "proto/fight.pb.h"
#include "state/amounts.h"
#include "world/map.h"
#include "world/world.h"

namespace {

const On<events::Race> told{[](const events::Race& told) {
  SpringRace& race = *SpringRaceInfo;
  // An id that the message lacks becomes -1, because protobuf would read it as 0.
  race = {.starttime = momentTold(told.starttime()),
          .endtime = momentTold(told.endtime()),
          .npcId = told.has_npcid() ? told.npcid() : -1,
          .missionId = told.has_missionid() ? told.missionid() : -1,
          .skills = {told.skills().begin(), told.skills().end()},
          .runeidTbl = {told.runes().begin(), told.runes().end()}};
  for (const std::string& name : told.firstthree()) race.firstthree.push_back(asc2utf(name));
  raceChanged();
  // Raised last, so listeners find the skill in the record already.
  if (told.learned()) raceSkillLearned(told.learned());
}};

// The race is reset when the hero leaves its map. What was told just before he came to the map is kept.
const Listening left = mapChanged.listen([] {
  if (Map_GetNowMapData().nSpecialMark != MapMark::springRace) *SpringRaceInfo = {};
});

const On<events::RaceEnds> ends{[](const events::RaceEnds& told) {
  std::vector<Racer> racers;
  for (const events::RaceEnds::Racer& racer : told.racers()) racers.push_back({asc2utf(racer.playername()), racer.usetime()});
  raceEnded(racers);
}};

}  // namespace

void send_msg_21_28(int npcId) {
  events::RaceAnswer answer;
  answer.set_npcid(npcId);
  send(answer);
}

void takeRaceRune(MapCell cell) {
  for (const TableRow rune : mydb_jingsu_shenfu_tbl) {
    if (rune["posx"] != cell.x || rune["posy"] != cell.y) continue;
    const int id = rune.key();
    // The search ends at the first rune on the cell, whether it is taken or not. Until the server
    // lists the rune, another call sends the request again.
    if (std::ranges::count(SpringRaceInfo->runeidTbl, id)) return;
    events::TakeRaceRune take;
    take.set_id(id);
    return void(send(take));
  }
}

void castRaceSkill(const RaceCast& cast) {
  fight::stFightAttackSkill order;
  // Without a target the field stays unset instead of carrying a 0.
  if (cast.target) order.set_target(cast.target);
  order.set_skillid(cast.skill);
  order.set_dstx(cast.x);
  order.set_dsty(cast.y);
  order.set_dir(cast.dir);
  order.set_springraceskill(true);
  send(order);
}
