// The royal city of the practice world, which a veteran's first guild holds, and the wars that the hero can join. Other players
// fight in them all the time.
#include "state/sieges.h"

#include <algorithm>
#include <cmath>

#include "base/globals.h"
#include "base/map.h"
#include "base/news.h"
#include "base/random.h"
#include "base/text.h"
#include "practice/belongings.h"
#include "practice/finds.h"
#include "practice/guild.h"
#include "practice/kept.h"
#include "practice/player.h"
#include "practice/rounds.h"
#include "practice/today.h"
#include "practice/wars.h"
#include "proto/fight.pb.h"
#include "proto/sieges.pb.h"
#include "state/resources.h"
#include "state/timed_events.h"

namespace {

constexpr int victorySeconds = 1800, leastStreak = 3;                     // leastStreak: others slain in a row that are announced
constexpr int siegeSeconds = 3600, lostAfter = 900, retakenAfter = 1800;  // when the city's guild loses it and retakes it
constexpr int vein = 52627;                                               // an NPC of the mine; standing beside it brings points

constexpr const char* guilds[] = {"听雪楼", "九州盟", "问剑山庄", "凌霄殿", "烟雨楼"};

struct War {
  int map, event;
};
constexpr War allWars[] = {{maps::castle, kInvalidBeg},
                           {maps::castleBetweenServers, OA_BSCITYSIEGE},
                           {maps::nightField, OA_NightWar},
                           {maps::starMine, OA_MineFight}};

struct Score {
  std::string name;
  int points, place;  // `place` is the key of the saved points
};

class Wars {
 public:
  explicit Wars(Player& player) : player(player) {}

  void tellCity() {
    constexpr std::int64_t held = 12 * 86'400 + 3600;
    sieges::RoyalCity told;
    told.set_clanname(utf2asc(guilds[0]));
    told.set_owntime(held);
    const Round siege = roundOf(kInvalidBeg);
    told.set_nextopentime(siege.isOn() ? -1 : siege.starts);
    told.set_canrecive(paid());
    const auto seat = [](sieges::RoyalCity::Holder& holder, const std::string& name, int sex, int job) {
      holder.set_name(name);
      holder.set_sex(sex);
      holder.set_job(job);
    };
    const PracticeGuild& own = guildOf(player);
    if (own.id == homeGuild && own.rank == 3) {
      seat(*told.mutable_client_infos_3(), utf2asc(player.character.name), player.character.sex, player.character.job);
      seat(*told.mutable_client_infos_2(), utf2asc("沐晚晴"), 0, 1);
    } else {
      seat(*told.mutable_client_infos_3(), utf2asc("沐晚晴"), 0, 1);
    }
    seat(*told.add_client_infos_1(), utf2asc("云中鹤影"), 1, 0);
    seat(*told.add_client_infos_1(), utf2asc("折柳寄北"), 1, 2);
    player.reply(told);
  }
  void tellCityAgain() {
    if (isNews(siegeIsOn, roundOf(kInvalidBeg).isOn())) tellCity();
  }
  void paySalary() {
    if (guildOf(player).id != homeGuild) return void(refuse(player, Refusal::notPossible));
    sieges::SalaryPaid told;
    told.set_err(paid());
    if (!std::exchange(paid(), 1)) reward(player, {{GRT_MERIT, globalValue(Global::siegeSalary)}});
    player.reply(told);
  }

  // Takes the hero to a war. Its scores are those that the hero has left earlier today.
  void join(int map) {
    war = map;
    streak = 0;
    scores.clear();
    guildScores.clear();
    joinedAt = runTime();
    event = 0;
    followRound();
    const auto pointsOfOthers = [this](int least, int most) { return hasBegun() ? randomNumber(least, most) : 0; };
    int place = 0;
    const auto add = [&](std::vector<Score>& all, const std::string& name, int points) {
      all.push_back({name, keptFrom(points, kept(), place), place});
      ++place;
    };
    for (const char* name : warriors) add(scores, name, pointsOfOthers(10, 90));
    add(scores, player.character.name, 0);
    for (const char* name : guilds) add(guildScores, name, pointsOfOthers(200, 900));
    const std::string& guild = guildOf(player).name;
    if (!guild.empty() && !ownGuild()) add(guildScores, guild, 0);
    takeTo(map);
  }
  void leave() {
    if (isAtWar()) takeTo(maps::mainCity);
  }

  // The others go on gaining points. The hero has to kill for them, or to hold the vein.
  void pass() {
    if (!isAtWar()) return;
    followRound();
    if (left() <= 0) return end();
    if (!hasBegun()) return tell();
    for (std::vector<Score>* all : {&scores, &guildScores}) {
      Score& other = (*all)[randomNumber(0, std::ssize(*all) - 1)];
      if (&other != &own()) gains(other);
    }
    const TableRow row = mydb_npcgen_tbl[vein];
    if (player.at.mapId == maps::starMine && player.hero.nnowhp() > 0 &&
        steps(player.at.cell, {row["PointX"], row["PointY"]}) <= 3) {
      gains(own());
      if (Score* guild = ownGuild()) gains(*guild);
    }
    tell();
  }
  void countKill() {
    if (player.at.mapId == maps::starMine || !isAtWar() || scores.empty()) return;
    gains(own());
    tell();
    if (++streak >= leastStreak && player.at.mapId == maps::nightField) announce(own(), streak);
  }
  void countFall() { streak = 0; }
  void tell() {
    if (scores.empty()) return;  // the hero hasn't joined a war in this visit
    const int passed = static_cast<int>(runTime() - joinedAt);
    if (maps::isCastle(player.at.mapId)) tellSiege(passed);
    if (player.at.mapId == maps::nightField) tellNight(passed);
    if (player.at.mapId == maps::starMine)
      for (const int type : {0, 1}) tellMine(type);
  }

 private:
  int& paid() const { return doneToday(player.character, "siege salary")[0]; }
  std::map<int, int>& kept() { return doneToday(player.character, "war " + std::to_string(war)); }
  bool hasBegun() const { return beginsAt <= runTime(); }
  int left() const { return static_cast<int>(std::ceil(endsAt - runTime())); }
  // A hero who comes before a round waits for it.
  void followRound() {
    for (const War& joined : allWars) {
      if (joined.map != war) continue;
      const Round round = roundOf(joined.event);
      if (event && !round.isOn()) continue;
      event = joined.event;
      beginsAt = runTime() + static_cast<double>(round.starts - server.time());
      endsAt = runTime() + static_cast<double>(round.ends - server.time());
    }
  }
  // A hero who has stayed until the end gets the announced prizes, once a day.
  void end() {
    if (player.hero.nnowhp() > 0) leave();  // a dead hero has to revive first
    if (!isFirstToday(player.character, "prizes of event " + std::to_string(event))) return;
    rewardForEvent(player, announcedPrizes(event, player.character.job));
  }
  void gains(Score& score) { kept()[score.place] = score.points += 5; }
  bool isAtWar() const { return maps::isCastle(player.at.mapId) || maps::isBattlefield(player.at.mapId); }
  void takeTo(int map) { player.takenTo(map, entranceOf(map)); }

  static void sort(std::vector<Score>& all) { std::ranges::stable_sort(all, std::greater(), &Score::points); }
  Score& own() { return *std::ranges::find(scores, player.character.name, &Score::name); }
  Score* ownGuild() {  // none without a guild
    const auto found = std::ranges::find(guildScores, guildOf(player).name, &Score::name);
    return found == guildScores.end() ? nullptr : &*found;
  }

  void tellSiege(int passed) {
    sieges::SiegeSituation told;
    const int sinceStart = std::max(siegeSeconds - left(), 0);
    const int takenAt = sinceStart < lostAfter ? 0 : sinceStart < retakenAfter ? lostAfter : retakenAfter;
    const int held = sinceStart - takenAt;
    told.set_clanname(utf2asc(guilds[takenAt == lostAfter]));
    told.set_guardnum(9);
    told.set_owntime(held);
    told.set_wintime(victorySeconds - held);
    told.set_endtime(left());
    told.set_staytime(passed);
    player.reply(told);
    sort(scores);
    sieges::SiegeKills kills;
    for (const Score& score : scores) {
      auto& killer = *kills.add_infos();
      killer.set_name(utf2asc(score.name));
      killer.set_killnum(score.points / 5);
      if (score.name == player.character.name) kills.set_myrank(kills.infos_size());
    }
    kills.set_mykill(own().points / 5);
    player.reply(kills);
  }

  void tellNight(int passed) {
    if (!hasBegun()) {
      sieges::NightGathering told;
      told.set_time(static_cast<int>(std::ceil(beginsAt - runTime())));
      told.set_players(24 + passed / 10);
      return player.reply(told);
    }
    sort(scores);
    sieges::NightSiege told;
    tellScores(scores, told);
    told.set_lefttime(left());
    told.set_mypoint(own().points);
    player.reply(told);
    const Score& other = scores[randomNumber(0, 2)];
    if (randomNumber(1, 4) == 1 && &other != &own()) announce(other, randomNumber(leastStreak, 14));
  }
  void announce(const Score& killer, int kills) {
    sieges::KillStreak told;
    told.set_szname(utf2asc(killer.name));
    told.set_kills(kills);
    player.reply(told);
  }

  void tellMine(int type) {
    std::vector<Score>& all = type == 0 ? scores : guildScores;
    sort(all);
    sieges::MineWar told;
    told.set_type(type);
    tellScores(all, told);
    told.set_lefttime(left());
    told.set_mypoint(type == 0 ? own().points : ownGuild() ? ownGuild()->points : 0);
    player.reply(told);
  }

  static void tellScores(const std::vector<Score>& scores, auto& told) {
    for (const Score& score : scores) {
      auto& line = *told.add_infos();
      line.set_szname(utf2asc(score.name));
      line.set_point(score.points);
    }
  }

  Player& player;
  std::vector<Score> scores, guildScores;
  int war = 0, event = 0;  // its map, and its row
  double joinedAt = 0, beginsAt = 0, endsAt = 0;
  bool siegeIsOn = false;
  int streak = 0;  // players whom the hero has slain in a row
};

const Feature fights{[](Player& player) {
  const auto wars = std::make_shared<Wars>(player);
  eachDay(player, [wars] { wars->tellCity(); });
  player.on<fight::SiegeRequest>([wars](const fight::SiegeRequest&) { wars->tellCity(); });
  player.on<sieges::ClaimSalary>([wars](const sieges::ClaimSalary&) { wars->paySalary(); });
  player.on<fight::EnterServerSiege>([wars, &player](const fight::EnterServerSiege& enter) {
    const int siege = enter.from() ? OA_BSCITYSIEGE : kInvalidBeg;
    if (!letsIn(siege)) return Refusal::notOpen;
    if (!isOldEnough(player.character, siege)) return Refusal::mapTooHard;
    wars->join(enter.from() ? maps::castleBetweenServers : maps::castle);
    return Refusal::none;
  });
  player.on<sieges::LeaveSiege>([wars](const sieges::LeaveSiege&) { wars->leave(); });
  player.listen(player.joinsWar, [wars](int war) {
    if (war == BS_AT_NIGHTWAR) wars->join(maps::nightField);
    if (war == BS_AT_MINEWAR) wars->join(maps::starMine);
  });
  player.listen(player.leavesWar, [wars](int) { wars->leave(); });
  player.listen(player.entersMap, [wars] { wars->tell(); });
  player.listen(player.defeats, [wars](int) { wars->countKill(); });
  player.listen(player.falls, [wars] { wars->countFall(); });
  player.every(5, [wars] {
    wars->tellCityAgain();
    wars->pass();
  });
}};

}  // namespace
