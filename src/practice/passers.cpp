// Other players who pass by in the practice world. If the hero attacks one of them, this player fights back, seeks refuge when
// losing, and comes back for revenge after being killed.
#include <algorithm>
#include <cstdlib>
#include <vector>

#include "base/random.h"
#include "base/text.h"
#include "engine/change.h"
#include "practice/guild.h"
#include "practice/people.h"
#include "practice/player.h"
#include "practice/relations.h"
#include "practice/strikes.h"
#include "practice/wars.h"
#include "world/map.h"
#include "world/roles.h"

namespace {

constexpr double turn = 0.5;
constexpr int stepsPerTurn = 2;
constexpr int killingCosts = 400;  // PK value
constexpr double greySeconds = 60, waits = 180;
constexpr int foesInWar = 2;

struct Passer {
  int map;
  const char* name;
};
constexpr Passer passers[] = {
    {maps::mainCity, "云中鹤影"},      {maps::mainCity, "沐晚晴"},        {maps::mainCity, "一剑霜寒"},
    {maps::mainCity, "青丘月"},        {maps::mainCity, "小桥流水"},      {maps::mainCity, "顾长风"},
    {maps::mainCity, "红袖添香"},      {maps::trainingField, "初入江湖"}, {maps::castle, "云中鹤影"},
    {maps::castle, "楚狂人"},          {maps::castle, "苏幕遮"},          {maps::castle, "顾长风"},
    {maps::trainingField, "折柳寄北"}, {maps::trainingField, "剑舞流年"},
};

struct Walker {
  const Person* who;
  int usualInfamy = who->pkValue >= redFrom ? Role::redName : Role::honest;
  int id = 0;  // as a role on the map; 0 while away
  MapCell at, goal;
  int life = 0;
  int infamy = usualInfamy;
  bool inTeam = false, angry = false;
  double busyUntil = 0, strikesAt = 0, greyUntil = 0;
  double changesAt = 0;    // when a dead player leaves, or one who has left comes again
  int level = who->level;  // how strong this player is

  int mostLife() const { return usualLife(level); }
  Fighter fighter() const { return usualFighter(id, level, who->job); }
  bool alive() const { return id && life > 0; }
  int guild = 0;
};

class Passers {
 public:
  explicit Passers(Player& player) : player(player) {
    player.listen(player.entersMap, [this] { populate(); });
    player.listen(player.isCalled,
                  [this](const Person& who, int map, MapCell cell) { meet({&who, map, cell, runTime() + waits}); });
    player.listen(player.casts, [this](int skill, int target, MapCell cell) { suffer({skill, target, cell}); });
    player.listen(player.burns, [this](int skill, MapCell cell) { suffer({skill, 0, cell}); });
    player.listen(strikes, [this](const Fighter& by, int target, double percent) {
      for (Walker& walker : walkers)
        if (walker.id == target && isFoe(walker)) hurt(walker, strike(by, walker.fighter(), percent));
    });
    player.findPasser = [this](const Person& who) {
      const auto found = std::ranges::find(walkers, &who, &Walker::who);
      return found == walkers.end() ? Bystander() : Bystander{found->id, found->at, found->life, found->mostLife()};
    };
    if (player.at.mapId) populate();
  }

  void act() {
    endMeetings();
    if (place() == maps::trainingField) bringFoes();
    if (place() == maps::castle && guildOf(player).id) challenge();
    for (Walker& walker : walkers) {
      if (!walker.alive()) {
        if (walker.changesAt <= runTime()) {
          if (walker.id) leave(walker);
          else appear(walker, player.at.cell);
        }
        continue;
      }
      tellStanding(walker);
      walker.angry &= player.hero.nnowhp() > 0 && (place() == maps::castle || steps(walker.at, player.at.cell) <= 14);
      if (walker.angry) fight(walker);
      else stroll(walker);
    }
    tellInfamy();
  }

 private:
  // A player who has been called waits in that place, and isn't met anywhere else meanwhile.
  struct Meeting {
    const Person* who;
    int map;
    MapCell cell;
    double ends;
  };
  void meet(const Meeting& meeting) {
    std::erase_if(meetings, [&](const Meeting& other) { return other.who == meeting.who; });
    meetings.push_back(meeting);
    sendAway(meeting.who);
    if (meeting.map == player.at.mapId) appear(walkers.emplace_back(Walker{meeting.who}), meeting.cell);
  }

  void endMeetings() {
    const auto ended = std::erase_if(meetings, [this](const Meeting& meeting) {
      if (meeting.ends > runTime()) return false;
      sendAway(meeting.who);
      return true;
    });
    if (ended) bringPassers();
  }

  void sendAway(const Person* who) {
    for (Walker& walker : walkers)
      if (walker.who == who && walker.id) leave(walker);
    std::erase_if(walkers, [who](const Walker& walker) { return walker.who == who; });
  }

  void populate() {
    walkers.clear();
    endMeetings();
    bringPassers();
    for (const Meeting& meeting : meetings)
      if (meeting.map == player.at.mapId) appear(walkers.emplace_back(Walker{meeting.who}), meeting.cell);
  }

  // Brings everybody who usually walks here and isn't there yet, except those who wait somewhere.
  void bringPassers() {
    for (const Passer& passer : passers) {
      const Person* const who = findPerson(passer.name);
      if (passer.map == place() && !std::ranges::count(meetings, who, &Meeting::who) &&
          !std::ranges::count(walkers, who, &Walker::who))
        appear(walkers.emplace_back(Walker{who}), player.at.cell);
    }
  }

  // During a war between guilds, there are always some of the foes on the training ground, also of a guild whose members are
  // otherwise met nowhere. They are those whose level is nearest to the hero's.
  void bringFoes() {
    const int guild = guildAtWarWith(player);
    if (!guild || std::ranges::count(walkers, guild, &Walker::guild) >= foesInWar) return;
    const Person* nearest = nullptr;
    const auto distance = [this](const Person* person) { return std::abs(person->level - player.character.level); };
    for (const Person* person : everybody())
      if (!isAway(*person) && !isMetEverywhere(*person) && guildIdOf(player, *person) == guild &&
          !std::ranges::count(walkers, person, &Walker::who) && !std::ranges::count(meetings, person, &Meeting::who) &&
          (!nearest || distance(person) < distance(nearest)))
        nearest = person;
    if (nearest) appear(walkers.emplace_back(Walker{nearest}), player.at.cell);
  }

  // In a siege, at least one of them fights a hero who has come for his guild: the one who is the least hurt.
  void challenge() {
    if (std::ranges::any_of(walkers, &Walker::angry)) return;
    Walker* rival = nullptr;
    for (Walker& walker : walkers)
      if (walker.alive() && walker.guild != guildOf(player).id && (!rival || walker.life > rival->life)) rival = &walker;
    if (rival) rival->angry = true;
  }

  void appear(Walker& walker, MapCell near) {
    walker.id = newRoleId();
    walker.level = place() == maps::castle ? player.character.level : walker.who->level;  // a siege is a fair fight for everybody
    walker.at = walker.goal = somewhereNear(near);
    walker.life = walker.mostLife();
    walker.inTeam = isTeammate(player, walker.who->name);
    walker.guild = guildIdOf(player, *walker.who);
    walker.busyUntil = runTime() + randomNumber(0, 10);
    logic::RoleAppears role = inView(player, *walker.who, walker.id, walker.at);
    role.set_dir(randomNumber(0, 7));
    role.set_infamy(walker.infamy);
    role.set_nnowhp(walker.life);
    role.set_dwmaxhp(walker.life);
    player.reply(role);
  }
  void leave(Walker& walker) {
    logic::RoleLeaves leaves;
    leaves.set_id(std::exchange(walker.id, 0));
    player.reply(leaves);
    walker.changesAt = runTime() + 15;
  }

  // --- What other players do

  void stroll(Walker& walker) {
    if (const int most = walker.mostLife(); walker.life < most) {
      logic::RoleAppears recovers;
      recovers.set_id(walker.id);
      recovers.set_nnowhp(walker.life = std::min(most, walker.life + most / 20));
      player.reply(recovers);
    }
    if (walker.busyUntil > runTime()) return;
    if (walk(walker, walker.goal, stepsPerTurn) > 0) return;
    walker.goal = somewhereNear(walker.at);
    walker.busyUntil = runTime() + randomNumber(2, 12);
  }

  void fight(Walker& walker) {
    const MapCell refuge = entranceOf(player.at.mapId);
    if (walker.life < walker.mostLife() / 3 && isSafe(refuge)) {
      walk(walker, refuge, 1);  // this player limps
      walker.angry = !isSafe(walker.at);
    } else if (steps(walker.at, player.at.cell) > reachOf[walker.who->job]) {
      walk(walker, player.at.cell, stepsPerTurn);
    } else if (isSafe(walker.at)) {
      walker.angry = false;  // neither can strike the other, and both would wait for ever
    } else if (walker.strikesAt <= runTime() && !isOutOfReach(walker)) {
      walker.strikesAt = runTime() + 1.5;
      const bool isWrong = infamyOfHero() == Role::honest && walker.infamy == Role::honest && !isInWar(walker);
      if (isWrong) walker.greyUntil = runTime() + greySeconds;
      strikeHero(player, {walker.fighter(), walker.who->name, idOf(*walker.who)});
    }
  }

  int walk(Walker& walker, MapCell to, int most) { return ::walk(player, walker.id, walker.at, to, most); }

  // --- What the hero can do to other players, and what it costs

  bool isFoe(const Walker& walker) const {
    enum { peace, infamous, team, guild, everybody };
    if (!walker.alive()) return false;
    switch (player.hero.pkmode()) {
      case infamous: return walker.infamy != Role::honest;
      case team: return !walker.inTeam;
      case guild: return !walker.guild || walker.guild != player.hero.clanid();
      case everybody: return true;
      default: return false;
    }
  }

  // Whether the hero and this player may kill each other without becoming infamous.
  bool isInWar(const Walker& walker) const { return place() == maps::castle || isAtWarWith(player, walker.guild); }
  bool isOutOfReach(const Walker& walker) const { return isSafe(walker.at) || isSafe(player.at.cell); }
  int place() const {  // the same people fight in both castles
    return maps::isCastle(player.at.mapId) ? maps::castle : player.at.mapId;
  }
  void warn() {
    if (warnsAt > runTime()) return;
    warnsAt = runTime() + 5;
    refuse(player, Refusal::safeHere);
  }

  void suffer(const Cast& cast) {
    for (Walker& walker : walkers) {
      // Skills spare peaceful players who merely stand beside the target.
      if (!isFoe(walker) || (walker.id != cast.target && !walker.angry)) continue;
      const auto blow = blowOf(player, cast, walker.fighter(), walker.at);
      if (!blow) continue;
      if (isOutOfReach(walker) && walker.id == cast.target) warn();
      if (!isOutOfReach(walker)) player.hits(cast.skill, walker.id);
      hurt(walker, *blow);
    }
  }

  void hurt(Walker& walker, const Blow& blow) {
    if (isOutOfReach(walker)) return;
    const bool harmless = walker.infamy == Role::honest && !isInWar(walker);
    walker.life = std::max(walker.life - blow.damage, 0);
    walker.angry = true;
    if (harmless) greyUntil = runTime() + greySeconds;
    tellBlow(player, blow, walker.life);
    if (walker.life > 0) return;
    walker.changesAt = runTime() + 5;
    player.defeats(walker.guild);
    if (!harmless) return;
    logic::HeroRecord hero;
    hero.set_pkvalue(player.character.pkValue += killingCosts);
    player.alters(hero);
  }

  // --- How the client shows other players and the hero

  void tellStanding(Walker& walker) {
    const int infamy = std::max<int>(walker.usualInfamy, walker.greyUntil > runTime() ? Role::greyName : Role::honest);
    const bool inTeam = isTeammate(player, walker.who->name);
    const int guild = guildIdOf(player, *walker.who);
    if (infamy == walker.infamy && inTeam == walker.inTeam && guild == walker.guild) return;
    walker.infamy = infamy;
    walker.inTeam = inTeam;
    walker.guild = guild;
    logic::RoleAppears role;
    role.set_id(walker.id);
    role.set_infamy(infamy);
    role.set_dwgroupid(inTeam ? player.hero.dwgroupid() : 0);
    role.set_clanid(guild);
    role.set_szclanname(utf2asc(guildNameOf(player, *walker.who)));
    player.reply(role);
  }
  int infamyOfHero() const {
    return player.character.pkValue >= redFrom ? Role::redName : greyUntil > runTime() ? Role::greyName : Role::honest;
  }
  void tellInfamy() {
    const int now = infamyOfHero();
    if (!changeTo(toldInfamy, now)) return;
    logic::RoleAppears hero;
    hero.set_id(player.hero.id());
    hero.set_infamy(now);
    player.reply(hero);
  }

  bool isSafe(MapCell cell) const { return player.at.map.safe[cell.y * player.at.map.side + cell.x]; }
  MapCell somewhereNear(MapCell cell) const {
    const std::vector<MapCell> path = player.at.grid.path(cell, {cell.x + randomNumber(-8, 8), cell.y + randomNumber(-6, 6)});
    return path.empty() ? cell : path.back();
  }

  Player& player;
  std::vector<Walker> walkers;
  std::vector<Meeting> meetings;
  int toldInfamy = Role::honest;  // of the hero
  double greyUntil = 0, warnsAt = 0;
};

const Feature others{[](Player& player) {
  const auto all = std::make_shared<Passers>(player);
  player.every(turn, [all] { all->act(); });
}};

}  // namespace
