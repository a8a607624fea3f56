// The arenas between the servers of the practice world. Opponents are found after a few seconds, and fight as monsters do.
#include "state/contests.h"

#include <algorithm>
#include <map>

#include "base/globals.h"
#include "base/random.h"
#include "base/server_clock.h"
#include "base/text.h"
#include "practice/arena.h"
#include "practice/belongings.h"
#include "practice/changes.h"
#include "practice/game_server.h"
#include "practice/kept.h"
#include "practice/mail.h"
#include "practice/people.h"
#include "practice/player.h"
#include "practice/relations.h"
#include "practice/reward_lists.h"
#include "practice/strength.h"
#include "practice/today.h"
#include "proto/contests.pb.h"
#include "state/function_gate.h"
#include "state/known_items.h"
#include "state/timed_events.h"
#include "world/roles.h"

namespace {

constexpr int soloInstance = 46001, threesInstance = 46002;
// seek() takes secondsToFindPlayers when the request wants no robots, and secondsToFind otherwise.
constexpr double secondsToFind = 6, secondsToFindPlayers = 15, secondsToAnswer = 2, secondsToGather = 8;

// Holds one player's arena state. A search ends in find(), which sets the instance; begin() starts
// the bout once the hero has joined the war; end() settles it and clears the instance for the next
// search. The standing is kept with the character, and the team outlives the object.
class Contests {
 public:
  explicit Contests(Player& player) : player(player) {
    standing.set_nindex(1);
    standing.set_ntopindex(1);
    if (player.character.veteran) {
      standing.set_nindex(9);
      standing.set_nrank(508);
      standing.set_ntopindex(13);
      standing.set_nlastindex(8);
      standing.set_bprize(true);
      standing.set_nvictory(3);
    }
    // The values above are only defaults, so what was kept has to be read after them.
    recall(player.character.grown["arena"], standing);
    alter(player, [](PracticeCharacter& character) {
      character.resources.try_emplace(GRT_HONOUR, fromBefore(character, 1260));
      character.resources.try_emplace(GRT_VILLA, fromBefore(character, 480));
    });
    // An empty team must return here, since leads() reads its first member. For a team led by
    // another, the wait for the leader's search starts anew, as its timer belonged to the former
    // object.
    if (team.empty() || isMatchServer()) return;
    tellTeam();
    if (!leads()) gather();
  }

  // Weeks change on Mondays. Day 3 after 1 January 1970, a Sunday, gives (3 + 3) / 7 = 0, and day
  // 4 gives 1.
  void beginDay() {
    constexpr int mondayBefore1970 = -3;
    const int week = (today() - mondayBefore1970) / 7;
    // Only players who have fought get a prize. For others, that of an earlier season may still wait.
    if (const int before = std::exchange(presentWeek, week); before && before != week && std::exchange(bouts, 0)) {
      claim();  // the next prize takes the place of one that still waits
      // This must follow claim(), which pays by the last index. Overwritten earlier, the waiting
      // prize would be paid at the wrong stage.
      standing.set_nlastindex(standing.nindex());
      standing.set_bprize(true);
    }
    // The allowance is given once a day, however often this runs. Otherwise signing in again would
    // refill the bouts.
    if (!std::exchange(doneToday(player.character, "arena")[0], 1)) {
      standing.set_ntimes(10);
      standing.set_nbuytimes(0);
      standing.set_bdaywin(true);
      standing.set_nmulticount(2);
    }
    tell();
  }

  void seek(MatchType type, bool wanted, bool robots = true) {
    if (wanted && !isOpen(type)) return void(refuse(player, Refusal::notOpen));
    // Only a wish to fight can fail for lack of bouts; calling off a search gives 0.
    const int err = wanted && standing.ntimes() < 1;
    if (type == soloMatch) {
      contests::stSoloMatch told;
      told.set_bcancel(!wanted);
      told.set_err(err);
      player.reply(told);
    } else {
      contests::ThreeVersusMatch told;
      told.set_type(wanted ? 1 : 2);
      told.set_err(err);
      told.set_team(!team.empty());
      player.reply(told);
    }
    const int arena = type == soloMatch ? soloInstance : threesInstance;
    // With robots allowed, chance decides whether the opponents count as robots, which changes the
    // points in end(). A failed request also drops a search that is already running for this
    // arena.
    if (wanted && !err) find(arena, robots ? secondsToFind : secondsToFindPlayers, robots && randomNumber(0, 1));
    else finding.erase(arena);
  }

  // Season matches take place on a separate server, where opponents are sought at once. Another player leads the hero's team.
  void joinSeason() {
    // The short wait applies here, and the opponents don't count as robots.
    if (isMatchServer()) return find(threesInstance);
    tellSeason();
    tellWhenever(player, [this] { return std::pair(seasonIsPlayed(), mayPlayInSeason()); }, [this] { tellSeason(); });
  }
  void tellSeason() const {
    constexpr int restDay = 3, openRound = 4;  // rows of the season's table
    contests::Season season;
    season.set_nracetype(3);
    season.set_binplayer(mayPlayInSeason());
    season.set_sleaderaccount(people[1].name);
    season.set_nindex(seasonIsPlayed() ? openRound : restDay);
    player.reply(season);
  }

  // Does nothing unless a search has set the instance, and a second call during a bout is ignored,
  // so one search gives one bout.
  void begin() {
    if (fighting || !instance) return;
    if (player.instance) return find(instance, secondsToFind, againstRobots);  // the hero has entered another instance
    fighting = true;
    beganAt = runTime();
    day = today();
    // A copy, because beginDay() may refill the standing during the bout. end() reads from it what
    // the bout was entitled to when it began.
    atFirst = standing;
    endTime = server.time() + static_cast<std::int64_t>(globalValue(Global::contestBoutSeconds));
    const std::vector<const Person*> mates = instance == threesInstance ? matesOfHero() : std::vector<const Person*>();
    // Rivals and lives follow from the number of mates: none gives one rival and one life, two
    // give three of each.
    arenaOf(player).begin({.instance = instance,
                           .waves = 1,
                           .strength = 8,
                           .quiet = 6.5,
                           .mates = mates,
                           .rivals = strangers(player, mates.size() + 1, mates),
                           .lives = static_cast<int>(mates.size()) + 1,
                           .falls = [this](int left, int) { tellCanyon(left); },
                           .ends = [this](bool won) { end(won); },
                           .left =
                               [this] {
                                 // Leaving during a bout is a defeat. After the result, end()
                                 // finds no bout running and does nothing, so leaving then costs
                                 // nothing.
                                 end(false, true);
                                 if (isMatchServer()) return player.reply(contests::SeasonMatchLeft());
                                 if (!team.empty() && !leads()) leaveTeam();  // the other players have left the team
                               }});
    tellBout();
    if (instance == threesInstance) scatterRunes();
  }
  void tellBout() const {
    contests::Bout bout;
    bout.set_endtime(endTime);
    player.reply(bout);
  }

  // A rune heals the hero.
  void takeRune(int index) {
    // The index comes from the client and refers to the list last sent by tellCanyon(). It has to
    // be in range, and the hero has to stand on the rune's cell.
    if (index < 0 || index >= std::ssize(runes) || runes[index].at != player.at.cell) return;
    logic::RoleLeaves leaves;
    leaves.set_id(runes[index].id);
    player.reply(leaves);
    runes.erase(runes.begin() + index);
    player.restore(player.hero.dwmaxhp(), player.hero.nnowmp());
    // Erasing moves the later runes down by one, so the client needs the new list before it can
    // name another. The number of opponents is repeated unchanged.
    tellCanyon(opponents);
  }

  // Returns a person's row of the ladder. The mightiest stand highest.
  static int stageOf(const Person& person) {
    // Place 0 gives 24, place 11 gives 2, and from place 12 on it stays at 1. People are compared
    // by address, so a copy of a Person isn't found.
    constexpr int highest = 24, lowest = 1;
    const auto place = std::ranges::find(everybody(), &person) - everybody().begin();
    return static_cast<int>(std::max<std::ptrdiff_t>(highest - 2 * place, lowest));
  }
  void tellRanking() {
    contests::SeasonRanking told;
    const auto add = [&](std::string_view name, int job, int index, int points, int bouts) {
      auto& fighter = *told.add_info();
      fighter.set_name(utf2asc(name));
      fighter.set_job(job);
      fighter.set_index(index);
      fighter.set_rank(points);
      fighter.set_vertimes(bouts);
    };
    // The ten get 1400 points down to 320, and 14 bouts down to 5.
    constexpr int ranked = 10;
    for (int place = 0; place < ranked; ++place) {
      const Person& person = *everybody()[place];
      add(person.name, person.job, stageOf(person), 1400 - 120 * place, 14 - place);
    }
    add(player.character.name, player.character.job, standing.nindex(), standing.nrank(), bouts);
    // The hero was added last and the sort is stable, so equal points leave the hero behind. With
    // 1280 points, the hero comes third, after the person in place 1.
    std::stable_sort(told.mutable_info()->begin(), told.mutable_info()->end(),
                     [](const auto& a, const auto& b) { return a.rank() > b.rank(); });
    player.reply(told);
  }

  // Pays for the stage of the last season, not the present one. The flag bprize alone keeps a
  // prize from being paid twice, and beginDay() relies on the refusal when none waits.
  Refusal claim() {
    if (!standing.bprize()) return Refusal::alreadyHad;
    const TableRow last = mydb_kuafujingji_tbl[standing.nlastindex()];
    reward(player, stacksOf(kuafujingji_table_index(last["段位编号"].integer())["赛季奖励"]));
    standing.set_bprize(false);
    tell();
    return Refusal::none;
  }
  Refusal buy(int count) {
    // A negative count would make the price negative and lower the number already bought.
    if (count < 1) return Refusal::notPossible;
    if (standing.nbuytimes() + count > globalValue(Global::contestBoutsSoldPerDay)) return Refusal::doneToday;
    // Paid before the counters change, so a refusal leaves the standing as it was.
    const Refusal refusal = charge(player, {{GRT_YB, count * static_cast<int>(globalValue(Global::contestBoutPrice))}});
    if (refusal != Refusal::none) return refusal;
    standing.set_ntimes(standing.ntimes() + count);
    standing.set_nbuytimes(standing.nbuytimes() + count);
    tell();
    return Refusal::none;
  }

  // --- Teams of three

  void operate(const contests::ThreeVersusTeamRequest& request) {
    // Answers of other players are imitated by a timer. Creating a team while in one changes
    // nothing and only shows it again.
    switch (request.operation()) {
      case TVOT_CEATE:
        if (team.empty()) {
          if (finding.contains(threesInstance)) seek(threesMatch, false);  // it was for the hero without a team
          join(ownPerson());
          answering = after(secondsToAnswer, [this] {
            requests = {people[4].name};
            tellTeam();
          });
        }
        return tellTeam(true);
      case TVOT_JOIN:
        if (finding.contains(soloInstance)) seek(soloMatch, false);
        if (finding.contains(threesInstance)) seek(threesMatch, false);  // it was for the hero without a team
        // A former team is dropped. people[1] has to join first, because leads() takes the first
        // member for the leader.
        team.clear();
        for (const Person* person : {&people[1], &people[2]}) join(*person);
        join(ownPerson());
        gather();
        return tellTeam(true);
      case TVOT_LEAVE: return leaveTeam();
      // The name is copied into the function, since the request may be gone when the timer fires.
      case TVOT_INVITE: answering = after(secondsToAnswer, [this, name = asc2utf(request.name())] { admit(name); }); return;
      case TVOT_ADMIT: return admit(asc2utf(request.name()));
      case TVOT_REFUSE: std::erase(requests, asc2utf(request.name())); return tellTeam();
    }
  }
  // Invites the hero to a team once the feature is open, but not during a season match. Returns false until then.
  bool invite() {
    // True tells the caller to stop asking, which is also right for a hero who already has a team.
    // On the match server the answer stays false, so the question is asked again.
    if (!FunctionGate::isOpenTo(features::threeVersus, player.character.level, player.character.vip) || isMatchServer())
      return false;
    if (!team.empty()) return true;
    contests::ThreeVersusInvitation invitation;
    invitation.set_leadername(utf2asc(people[1].name));
    invitation.set_teamid(4);
    player.reply(invitation);
    return true;
  }

 private:
  // Looks at the level alone, whereas invite() also passes on the VIP level.
  bool mayPlayInSeason() const { return player.character.level >= FunctionGate::GetFunctionOpenLevel(features::threeVersus); }
  // A round begins at eight every evening.
  static bool seasonIsPlayed() {
    // The end is excluded: second 72000 is played, 73800 no longer.
    constexpr int starts = 20 * 60 * 60, lasts = 30 * 60;
    const auto second = static_cast<int>(server.ofDay());
    return second >= starts && second < starts + lasts;
  }

  static bool isOpen(MatchType type) { return contestIsOpen(type == soloMatch ? OA_OneVOne : OA_ThreeVersus); }

  // Finds opponents after some seconds, or robots that pass for them. While the hero is in an instance, they wait.
  void find(int arena, double seconds = secondsToFind, bool robots = false) {
    // A new search for the same arena takes the place of the running one, while searches for both
    // arenas can run side by side. begin() needs the instance that is set below.
    finding[arena] = after(seconds, [=, this] {
      if (player.instance) return find(arena, seconds, robots);
      const MatchType type = arena == soloInstance ? soloMatch : threesMatch;
      // seek() with false drops the search and tells the client that it is over. Season matches
      // skip the opening hours.
      if (!isMatchServer() && !isOpen(type)) return seek(type, false);  // it has closed
      instance = arena;
      againstRobots = robots;
      player.reply(contests::MatchFound());
      // The first search to succeed ends the other one too. This also drops the entry of the
      // search now running, so it comes last.
      finding.clear();
    });
  }

  // The only place where the standing is stored, so each change has to be followed by a call, or
  // it is neither kept nor shown.
  void tell() {
    keep(player.character.grown["arena"], standing);
    player.reply(standing);
  }

  struct Rune {
    int id;
    MapCell at;
  };
  void scatterRunes() {
    constexpr MapCell cells[] = {{12, 16}, {20, 16}, {16, 23}};
    runes.clear();
    for (const MapCell cell : cells) {
      // The id is remembered so that takeRune() can make the same role disappear.
      runes.push_back({newRoleId(), cell});
      logic::RoleAppears rune;
      rune.set_id(runes.back().id);
      rune.set_ptype(Role::loot);
      rune.set_crettypeid(items::revivalCharm);
      rune.set_fullname(utf2asc(std::string(mydb_item_base_tbl[items::revivalCharm]["物品名称|szName"])));
      *rune.mutable_logicpos() = told(cell);
      player.reply(rune);
    }
    // Sent after the loop, so that the list holds all the runes.
    tellCanyon(3);
  }
  void tellCanyon(int left) {
    // Solo bouts report fallen rivals through the same callback, but have no canyon. Once end()
    // has cleared the instance, nothing is sent either.
    if (instance != threesInstance) return;
    opponents = left;
    contests::Canyon canyon;
    for (const Rune& rune : runes) {
      auto& cell = *canyon.add_runes();
      cell.set_x(rune.at.x);
      cell.set_y(rune.at.y);
    }
    canyon.set_process("敌方剩余" + std::to_string(left) + "人");
    player.reply(canyon);
  }

  void end(bool won, bool gaveUp = false) {
    // A bout may be reported as over and then as left. Only the first report counts.
    if (!std::exchange(fighting, false)) return;
    instance = 0;  // the next bout needs opponents of its own
    const int before = standing.nindex();
    // Points and prizes go by the stage before the bout, even if it changes below.
    const TableRow row = mydb_kuafujingji_tbl[before];
    contests::BoutOver over;
    over.set_bsuc(won);
    over.set_oldindex(before);
    over.set_bisrobot(againstRobots);
    if (won)
      for (const int bonus : bonuses()) over.add_ntyp(bonus);
    // Each bonus adds 5 points, so a fast victory in a series brings 10 on top of the row's
    // points.
    const int points =
        won ? row[againstRobots ? "战胜机器人积分" : "获胜积分奖励"] + 5 * over.ntyp_size() : int(row["失败积分奖励"]);
    standing.set_lastrank(standing.nrank());
    // A defeat may take points away, but never below zero.
    standing.set_nrank(std::max(standing.nrank() + points, 0));
    // The first loop climbs and the second falls, each over several rows if the points allow. If,
    // say, the next row asks for 400, going from 390 to 410 moves up one. The lowest row is 1.
    int index = before;
    while (mydb_kuafujingji_tbl.has(index + 1) && standing.nrank() >= mydb_kuafujingji_tbl[index + 1]["积分"]) ++index;
    while (index > 1 && standing.nrank() < mydb_kuafujingji_tbl[index]["积分"]) --index;
    standing.set_nindex(index);
    standing.set_ntopindex(std::max(index, standing.ntopindex()));
    const bool isOfToday = day == today();  // a bout that began yesterday takes nothing from today's
    // Season matches use up none of the daily bouts.
    if (!isMatchServer() && isOfToday) standing.set_ntimes(std::max(standing.ntimes() - 1, 0));
    if (won && isMatchServer() && isFirstCallToday(player.character, "season match")) sendSeasonPrize(player);
    // Changed only after bonuses() has read it, so the second victory in a row is the first to
    // count as a series.
    standing.set_nvictory(won ? standing.nvictory() + 1 : 0);
    // Paid for a defeat too. If the day has changed since the bout began, the prize is that of the
    // former day, and today's first bout still brings its own.
    if (atFirst.bdaywin()) sendFirstBoutPrize(player, before);
    if (isOfToday) standing.set_bdaywin(false);
    // beginDay() grants the season's prize only if this isn't zero.
    ++bouts;
    const bool doubled = atFirst.nmulticount() > 0;
    // The page of the result shows the prizes, and covers the lines about other gains.
    reward(player, stacksOf(row[boutPrizes(won, doubled)]));
    tell();
    // A hero who has left gets no page of the result.
    if (!gaveUp) player.reply(over);
    // The doubled prize of a bout begun yesterday isn't taken from today's number.
    if (!doubled || !isOfToday) return;
    standing.set_nmulticount(standing.nmulticount() - 1);
    tell();
  }

  // Returns for what a victory brings additional points, as the rules on the page say: for a series of victories, a fast one, and
  // one with little life left.
  std::vector<int> bonuses() const {
    // These numbers are sent to the client as they are.
    enum { series = 1, fast = 2, narrow = 4 };
    // begin() sets 6.5 quiet seconds, which leaves 23.5 for the fight.
    constexpr double fastSeconds = 30;  // with the time in which the opponents get ready
    std::vector<int> earned;
    if (standing.nvictory() > 0) earned.push_back(series);
    if (runTime() - beganAt <= fastSeconds) earned.push_back(fast);
    // With a maximum of 1000, 200 life points earn it and 201 do not.
    if (player.hero.nnowhp() <= player.hero.dwmaxhp() / 5) earned.push_back(narrow);
    return earned;
  }

  // Returns the hero's teammates. For season matches, they are fixed. Elsewhere, strangers fill free places in the team.
  std::vector<const Person*> matesOfHero() const {
    constexpr std::size_t most = 2;
    std::vector<const Person*> mates;
    if (isMatchServer()) mates = {&people[1], &people[2]};
    else
      for (const auto& member : team)
        if (const Person* person = findPerson(asc2utf(member.name()))) mates.push_back(person);
    // The number of strangers is worked out once, before the loop adds to the mates: one known
    // mate leaves room for one stranger.
    for (const Person* person : strangers(player, most - mates.size(), mates)) mates.push_back(person);
    return mates;
  }

  // The team must not be empty.
  bool leads() const { return team[0].name() == utf2asc(player.character.name); }
  // The leader of the hero's team, another player, begins the search soon.
  void gather() {
    // Opening hours are checked first, because seek() would send a refusal to a player who has
    // asked for nothing. If the arena is closed then, the leader doesn't try again.
    answering = after(secondsToGather, [this] {
      if (contestIsOpen(OA_ThreeVersus)) seek(threesMatch, true);
    });
  }
  void leaveTeam() {
    // Without a team, a running search is the hero's own and goes on.
    if (!team.empty()) finding.erase(threesInstance);
    team.clear();
    requests.clear();
    // Drops a pending answer or the leader's search, which would otherwise act on a team that is
    // gone.
    answering = {};
    tellTeam();
  }
  Person ownPerson() const {
    const PracticeCharacter& own = player.character;
    return {own.name.c_str(), "", own.job, own.sex, own.level};
  }
  // Adds at the end without looking for duplicates or a free place; that is up to the callers. The
  // hero's power and stage come from the character, as stageOf() wouldn't find the Person made by
  // ownPerson().
  void join(const Person& person) {
    auto& member = team.emplace_back();
    member.set_name(utf2asc(person.name));
    member.set_job(person.job);
    member.set_sex(person.sex);
    const bool isHero = person.name == player.character.name;
    member.set_power(isHero ? fightPower(player.character) : person.power());
    member.set_index(isHero ? standing.nindex() : stageOf(person));
  }
  void admit(const std::string& name) {
    constexpr std::size_t most = 3;
    const Person* person = findPerson(name);
    // The request goes even if the person can't join, and the client is told in either case.
    // Unknown names, members, a full team and a missing team are passed over.
    std::erase(requests, name);
    const bool isIn = std::ranges::any_of(team, [&](const auto& member) { return member.name() == utf2asc(name); });
    if (person && !isIn && !team.empty() && team.size() < most) join(*person);
    tellTeam();
  }
  // Sends the whole team each time. Only creating and joining ask the client to show it.
  void tellTeam(bool show = false) {
    contests::ThreeVersusTeam told;
    for (const auto& member : team) *told.add_members() = member;
    for (const std::string& name : requests) told.add_requests(utf2asc(name));
    told.set_show(show);
    player.reply(told);
  }

  Player& player;
  contests::Standing standing;
  // The instance is 0 until a search succeeds, and again after the bout.
  int instance = 0, opponents = 0;
  // The keys -1 and -2 hold the bouts and the week in the same map as the standing. Both members
  // are references, so assigning to them changes the character directly.
  int& bouts = keptFrom(fromBefore(player.character, 31), player.character.grown["arena"], -1);  // of this season
  int& presentWeek = player.character.grown["arena"][-2];
  std::vector<Rune> runes;
  bool fighting = false, againstRobots = false;
  double beganAt = 0;
  int day = 0;                 // on which the present bout has begun
  contests::Standing atFirst;  // what was true then
  std::int64_t endTime = 0;
  std::map<int, Timer> finding;  // the running searches, by arena
  // Holds one pending answer at a time; a new one replaces it, be it an invitation, a request to
  // join or the leader's search.
  Timer answering;
  // The hero's team of three stays together while the player is signed out.
  struct Team {
    std::vector<contests::ThreeVersusTeam::Member> members;
    std::vector<std::string> requests;
  };
  // Has to be declared before the two references below, which are initialised from it in this
  // order.
  Team& kept = remembered<Team>(player.character.id);
  std::vector<contests::ThreeVersusTeam::Member>& team = kept.members;
  std::vector<std::string>& requests = kept.requests;
};

const Feature contestsOfServers{[](Player& player) {
  // Each handler shares ownership, so the object lives as long as one of them does.
  const auto own = std::make_shared<Contests>(player);
  player.on<contests::stSoloMatch>(
      [own](const auto& request) { own->seek(soloMatch, !request.bcancel(), request.bmatchrobot()); });
  // Type 1 seeks a match and any other calls it off.
  player.on<contests::ThreeVersusMatch>(
      [own](const auto& request) { own->seek(threesMatch, request.type() == 1, request.bmatchrobot()); });
  player.on<contests::TakeRune>([own](const auto& request) { own->takeRune(request.index()); });
  player.on<contests::QuerySeasonRanking>([own](const auto&) { own->tellRanking(); });
  player.on<contests::ClaimSeasonReward>([own](const auto&) { return own->claim(); });
  player.on<contests::stBuySoloTimes>([own](const auto& request) { return own->buy(request.ntimes()); });
  player.on<contests::ThreeVersusTeamRequest>([own](const auto& request) { own->operate(request); });
  player.listen(player.joinsWar, [own](int war) {
    if (war == BS_AT_CONTEST) own->begin();
  });
  own->joinSeason();
  eachDay(player, [own] { own->beginDay(); });
  // Repeats as long as the function returns true, so it stops once invite() has succeeded.
  player.every(90, [own] { return !own->invite(); });
}};

}  // namespace
