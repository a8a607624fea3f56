// The royal city of the practice world, which a veteran's first guild holds unless the hero's guild has won the last siege, and the
// wars that the hero can join. Other players fight in them all the time.
#include "state/sieges.h"

#include <algorithm>
#include <cmath>

#include "base/globals.h"
#include "base/random.h"
#include "base/text.h"
#include "engine/change.h"
#include "practice/belongings.h"
#include "practice/fellows.h"
#include "practice/finds.h"
#include "practice/guild.h"
#include "practice/people.h"
#include "practice/player.h"
#include "practice/rounds.h"
#include "practice/strikes.h"
#include "practice/today.h"
#include "practice/wars.h"
#include "proto/festivals.pb.h"
#include "proto/fight.pb.h"
#include "proto/sieges.pb.h"
#include "state/chat.h"
#include "state/timed_events.h"
#include "world/map.h"

namespace {

constexpr int victorySeconds = 1800, mostGuards = 9, pointsOfAKill = 5;
constexpr int leastStreak = 3;                                            // others slain in a row that are announced
constexpr int siegeSeconds = 3600, lostAfter = 900, retakenAfter = 1800;  // when the city's guild loses it and retakes it
constexpr int vein = 52627;                                               // an NPC of the mine; standing beside it brings points

constexpr const char* guilds[] = {"听雪楼", "九州盟", "问剑山庄", "凌霄殿", "烟雨楼"};

// Keys of what is saved for a day of a war, besides the points.
enum KeptOfWar {
  isDecidedToday = -3,
  stayed = -4,       // how many seconds the hero has taken part
  lastFollowed = -5  // when the others' points were last counted, in seconds since 1970
};

// What the hero's last siege has decided until the next one begins: the guild that rules the city, and since when. `since` and
// `until` are in seconds since 1970.
enum Reign { since, until, ruler };
std::map<int, int>& reignOf(const Player& player) { return player.character.grown["royal city"]; }
std::uint32_t decidedUntil(const Player& player) { return asMoment(reignOf(player)[until]); }
bool isDecided(const Player& player) {
  constexpr int week = 7 * 86'400;  // more is left if the device's clock was ahead
  const std::int64_t left = decidedUntil(player) - server.time();
  return left > 0 && left <= week;
}
int rulingGuild(const Player& player) {
  if (!isDecided(player)) return homeGuild;
  const int victor = reignOf(player)[ruler];
  return findGuild(victor) ? victor : guildOf(player).id;  // which the hero has founded
}
std::uint32_t ruledSince(const Player& player) { return asMoment(reignOf(player)[isDecided(player) ? since : until]); }

struct Score {
  std::string name;
  int points, place;  // `place` is the key of the saved points
};

class Wars {
 public:
  explicit Wars(Player& player) : player(player) {}

  // A siege that has been decided is over before its time.
  Round roundOf(int event) const { return ::roundOf(event, isDecided(player) ? SiegeTime(decidedUntil(player)) : SiegeTime()); }

  void tellCity() {
    constexpr std::int64_t longest = 12 * 86'400 + 3600;
    const PracticeCharacter& hero = player.character;
    const PracticeGuild rulers = rulesCity(player) ? guildOf(player) : asMember(rulingGuild(player));
    sieges::RoyalCity told;
    told.set_clanname(utf2asc(rulers.name));
    told.set_owntime(std::clamp<std::int64_t>(server.time() - ruledSince(player), 0, longest));
    const Round siege = roundOf(kInvalidBeg);
    told.set_nextopentime(isDecided(player) ? decidedUntil(player) : siege.isOn() ? -1 : siege.starts);
    told.set_canrecive(paid());
    // The master is the lord of the city, and those whom he has given a rank are his officials.
    const auto seat = [&told](int rank, const std::string& name, int sex, int job) {
      constexpr int most = 4;  // besides the first two
      const bool isSecond = rank == 2 && !told.has_client_infos_2();
      if (!rank || (rank < 3 && !isSecond && told.client_infos_1_size() == most)) return;
      sieges::RoyalCity::Holder& holder = rank == 3  ? *told.mutable_client_infos_3()
                                          : isSecond ? *told.mutable_client_infos_2()
                                                     : *told.add_client_infos_1();
      holder.set_name(utf2asc(name));
      holder.set_sex(sex);
      holder.set_job(job);
    };
    if (rulesCity(player)) seat(rulers.rank, hero.name, hero.sex, hero.job);
    for (const PracticeGuild::Member& member : rulers.members)
      if (const Person* person = findPerson(member.id)) seat(member.rank, person->name, person->sex, person->job);
    player.reply(told);

    festivals::SiegeGuilds winners;
    for (const std::string& name : siegeWinners(player)) winners.add_names(utf2asc(name));
    player.reply(winners);
  }
  void tellCityAgain() {
    if (changeTo(siegeIsOn, roundOf(kInvalidBeg).isOn())) tellCity();
  }
  void paySalary() {
    if (!rulesCity(player)) return void(refuse(player, Refusal::notPossible));
    sieges::SalaryPaid told;
    told.set_err(paid());
    if (!std::exchange(paid(), 1)) reward(player, {{GRT_MERIT, globalValue(Global::siegeSalary)}});
    player.reply(told);
  }

  // Takes the hero to a war, which has gone on since he was there earlier today. Who is there already would lose the castle or
  // escape from his foes by coming anew.
  void join(int map) {
    if (player.at.mapId == map) return;
    war = map;
    streak = 0;
    scores.clear();
    guildScores.clear();
    joinedAt = runTime() - kept()[stayed];
    event = 0;
    holder = 0;  // whoever leaves a siege has lost the castle
    followRound();
    if (maps::isCastle(map)) followClock();
    int place = 0;
    const auto add = [&](std::vector<Score>& all, const std::string& name) {
      all.push_back({name, kept()[place], place});
      ++place;
    };
    for (const char* name : warriors) add(scores, name);
    add(scores, player.character.name);
    for (const char* name : guilds) add(guildScores, name);
    const std::string& guild = guildOf(player).name;
    if (!guild.empty() && !ownGuild()) add(guildScores, guild);
    followOthers();
    takeTo(map);
  }
  void leave() {
    if (isAtWar()) takeTo(maps::mainCity);
  }

  // The others go on gaining points. The hero has to kill for them, or to hold the vein.
  void pass() {
    if (!isAtWar()) return;
    followRound();
    if (maps::isCastle(war)) followClock();
    kept()[stayed] = static_cast<int>(runTime() - joinedAt);
    if (left() <= 0 || (isOurs() && heldFor() >= victorySeconds)) return end();
    if (!hasBegun()) return tell();
    followOthers();
    const TableRow row = mydb_npcgen_tbl[vein];
    if (player.at.mapId == maps::starMine && player.hero.nnowhp() > 0 &&
        steps(player.at.cell, {row["PointX"], row["PointY"]}) <= 3) {
      gains(own());
      if (Score* guild = ownGuild()) gains(*guild);
    }
    tell();
  }
  void countKill(int guild) {
    if (player.at.mapId == maps::starMine || !isAtWar() || scores.empty()) return;
    const int besieger = maps::isCastle(war) ? guildOf(player).id : 0;
    if (besieger && guild == besieger) return;  // he was no foe
    gains(own());
    if (besieger && !isOurs() && --guards == 0) take(besieger, runTime());
    tell();
    if (++streak >= leastStreak && player.at.mapId == maps::nightField) announce(own(), streak);
  }
  void countFall() { streak = 0; }
  void countDeath() {
    if (isAtWar() && isOurs() && --guards == 0) take(holder == homeGuild ? firstGuild : homeGuild, runTime());
    tell();
  }
  // Who comes to a siege in peace fights there for his guild, or against everybody without one.
  void chooseMode() {
    enum { peace, guild = 3 };
    const int chosen = player.character.pkMode;
    const int mode = maps::isCastle(player.at.mapId) && chosen == peace ? guild : chosen;
    if (mode == player.hero.pkmode()) return;
    logic::HeroRecord hero;
    hero.set_pkmode(mode);
    player.alters(hero);
  }
  // A guild that the hero has founded ends when he leaves it, and so does its rule.
  void changeGuild() {
    if (!findGuild(reignOf(player)[ruler])) reignOf(player).clear();
    tellCity();
  }
  bool isOver(int map) const { return doneToday(player.character, "war " + std::to_string(map))[isDecidedToday]; }

  void tell() {
    if (scores.empty()) return;  // the hero hasn't joined a war in this visit
    if (maps::isCastle(player.at.mapId)) tellSiege();
    if (player.at.mapId == maps::nightField) tellNight();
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
  // The others gain points all the time, also before the hero comes and while he is away.
  void followOthers() {
    constexpr int apart = 5;
    const std::int64_t began = server.time() + static_cast<std::int64_t>(beginsAt - runTime());
    std::uint32_t& followed = asMoment(kept()[lastFollowed]);
    followed = static_cast<int>(std::max(std::min<std::int64_t>(followed, server.time()), began));  // the clock may go back
    for (; followed + apart <= server.time(); followed += apart)
      for (std::vector<Score>* all : {&scores, &guildScores}) {
        Score& other = (*all)[randomNumber(0, std::ssize(*all) - 1)];
        if (&other != &own()) gains(other);
      }
  }
  // A hero who has stayed until the end gets the announced prizes, once a day.
  void end() {
    const bool isDecidedNow = maps::isCastle(war) && !std::exchange(kept()[isDecidedToday], 1);
    if (isDecidedNow) tellAll(nameOf(holder) + "赢得了王城！");
    if (isDecidedNow && war == maps::castle) {
      const int victor = holder, taken = static_cast<int>(server.time() - heldFor());
      reignOf(player) = {{since, victor == rulingGuild(player) ? static_cast<int>(ruledSince(player)) : taken},
                         {until, static_cast<int>(roundIn(nextOpening(kInvalidBeg, {})).starts)},
                         {ruler, victor}};
      tellCity();
    }
    if (player.hero.nnowhp() > 0) leave();  // a dead hero has to revive first
    if (!isFirstCallToday(player.character, "prizes of event " + std::to_string(event))) return;
    rewardForEvent(player, announcedPrizes(event, player.character.job));
  }
  void gains(Score& score) { kept()[score.place] = score.points += pointsOfAKill; }
  bool isAtWar() const { return maps::isCastle(player.at.mapId) || maps::isBattlefield(player.at.mapId); }
  void takeTo(int map) { player.takenTo(map, entranceOf(map)); }

  static void sort(std::vector<Score>& all) { std::ranges::stable_sort(all, std::greater(), &Score::points); }
  Score& own() { return *std::ranges::find(scores, player.character.name, &Score::name); }
  Score* ownGuild() {  // none without a guild
    const auto found = std::ranges::find(guildScores, guildOf(player).name, &Score::name);
    return found == guildScores.end() ? nullptr : &*found;
  }

  // --- The castle. Other guilds take it from each other by the clock, the hero's guild by slaying as many people as hold it.

  bool isOurs() const { return maps::isCastle(war) && guildOf(player).id && holder == guildOf(player).id; }
  int heldFor() const { return static_cast<int>(runTime() - heldSince); }
  std::string nameOf(int guild) const {
    const OtherGuild* other = findGuild(guild);
    return other ? other->name : guildOf(player).name;
  }
  void followClock() {
    const int passed = siegeSeconds - left();
    const int now = passed < lostAfter ? 0 : passed < retakenAfter ? lostAfter : retakenAfter;
    const bool isNextTurn = changeTo(turn, now);
    if (!isOurs() && (isNextTurn || !findGuild(holder)))
      take(now == lostAfter ? firstGuild : homeGuild, endsAt - siegeSeconds + now);
  }
  void take(int guild, double at) {
    if (std::exchange(holder, guild)) tellAll(nameOf(guild) + "占领了王城！");
    heldSince = at;
    guards = isOurs() ? std::min<int>(std::ssize(guildOf(player).members) + 1, mostGuards) : mostGuards;
  }

  void tellAll(const std::string& news) {
    logic::ChatMessage told;
    told.set_btchattype(chatTypes::rightSys);  // the chat keeps it for who has a page open
    told.set_szchatmsg(utf2asc(news));
    player.reply(told);
  }

  void tellSiege() {
    sieges::SiegeSituation told;
    const int held = heldFor();
    told.set_clanname(utf2asc(nameOf(holder)));
    told.set_guardnum(guards);
    told.set_owntime(held);
    told.set_wintime(victorySeconds - held);
    told.set_endtime(left());
    told.set_staytime(static_cast<int>(runTime() - joinedAt));
    player.reply(told);
    sort(scores);
    sieges::SiegeKills kills;
    for (const Score& score : scores) {
      auto& killer = *kills.add_infos();
      killer.set_name(utf2asc(score.name));
      killer.set_killnum(score.points / pointsOfAKill);
      if (score.name == player.character.name) kills.set_myrank(kills.infos_size());
    }
    kills.set_mykill(own().points / pointsOfAKill);
    player.reply(kills);
  }

  void tellNight() {
    if (!hasBegun()) {
      sieges::NightGathering told;
      told.set_time(static_cast<int>(std::ceil(beginsAt - runTime())));
      told.set_players(fellowsOf(player).size() + 1);
      return player.reply(told);
    }
    sort(scores);
    sieges::NightSiege told;
    tellScores(scores, told);
    told.set_lefttime(left());
    told.set_mypoint(own().points);
    player.reply(told);
    const Score& other = scores[randomNumber(0, 2)];
    const int kills = std::min(other.points / pointsOfAKill, 14);
    if (randomNumber(1, 4) == 1 && &other != &own() && kills >= leastStreak) announce(other, randomNumber(leastStreak, kills));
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
  int holder = 0;        // the guild that holds the castle; 0: nobody has come yet
  double heldSince = 0;  // run time
  int turn = 0;          // second of the siege at which the clock has last given the castle to a guild
  int guards = 0;        // people who hold it for that guild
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
    const int map = enter.from() ? maps::castleBetweenServers : maps::castle;
    if (!letsIn(wars->roundOf(siege))) return Refusal::notOpen;
    if (wars->isOver(map)) return Refusal::wonAlready;
    if (!isOldEnough(player.character, siege)) return Refusal::mapTooHard;
    wars->join(map);
    return Refusal::none;
  });
  player.on<sieges::LeaveSiege>([wars](const sieges::LeaveSiege&) { wars->leave(); });
  player.listen(player.joinsWar, [wars](int war) {
    const auto joined = std::ranges::find(allWars, war, &War::request);
    if (joined != std::end(allWars) && joined->map > 0) wars->join(joined->map);
  });
  player.listen(player.leavesWar, [wars](int) { wars->leave(); });
  player.listen(player.entersMap, [wars] {
    wars->chooseMode();
    wars->tell();
  });
  player.listen(player.defeats, [wars](int guild) { wars->countKill(guild); });
  player.listen(player.falls, [wars] { wars->countFall(); });
  player.listen(heroSlain, [wars](std::string_view) { wars->countDeath(); });
  player.listen(player.changesGuild, [wars] { wars->changeGuild(); });
  player.every(5, [wars] {
    wars->tellCityAgain();
    wars->pass();
  });
}};

}  // namespace

bool rulesCity(const Player& player) { return guildOf(player).id == rulingGuild(player); }
std::vector<std::string> siegeWinners(const Player& player) {
  std::vector<std::string> winners{rulesCity(player) ? guildOf(player).name : findGuild(rulingGuild(player))->name};
  for (const char* other : {"九州盟", "听雪楼"})
    if (winners[0] != other) winners.emplace_back(other);
  return winners;
}
