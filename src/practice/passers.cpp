// Other players who pass by in the practice world. Whoever is attacked fights back, and seeks refuge when he is losing;
// who has been killed comes back for revenge.
#include <algorithm>
#include <vector>

#include "base/random.h"
#include "base/roles.h"
#include "base/text.h"
#include "practice/guild.h"
#include "practice/people.h"
#include "practice/player.h"
#include "practice/relations.h"
#include "practice/strikes.h"
#include "state/items.h"

namespace {

constexpr int mainCity = 1006, trainingField = 1005, castle = 1301, castleBetweenServers = 1304;
constexpr double turn = 0.5;
constexpr int stepsPerTurn = 2;
constexpr int killingCosts = 400, redFrom = 2400;  // PK value
constexpr double greySeconds = 60;

struct Passer {
  int map;
  const char *name, *guild;
  int job, sex, level, infamy = Role::honest;
};
constexpr Passer passers[] = {
    {mainCity, "云中鹤影", "听雪楼", 0, 1, 86},      {mainCity, "沐晚晴", "听雪楼", 1, 0, 92},
    {mainCity, "一剑霜寒", "", 0, 1, 74},            {mainCity, "青丘月", "九州盟", 2, 0, 88},
    {mainCity, "小桥流水", "", 2, 0, 41},            {mainCity, "顾长风", "问剑山庄", 2, 1, 79},
    {mainCity, "红袖添香", "", 1, 0, 63},            {trainingField, "初入江湖", "", 0, 0, 12},
    {trainingField, "折柳寄北", "听雪楼", 2, 1, 62}, {trainingField, "剑舞流年", "问剑山庄", 0, 0, 57, Role::redName},
    {castle, "云中鹤影", "听雪楼", 0, 1, 86},        {castle, "楚狂人", "凌霄殿", 0, 1, 84},
    {castle, "苏幕遮", "烟雨楼", 1, 0, 78},          {castle, "顾长风", "问剑山庄", 2, 1, 79},
};

struct Walker {
  const Passer* who;
  int id = 0;  // in view; 0 while he is gone
  MapCell at, goal;
  int life = 0;
  int infamy = who->infamy;
  bool inTeam = false, angry = false;
  double busyUntil = 0, strikesAt = 0, greyUntil = 0;
  double changesAt = 0;  // who is dead leaves, and comes again

  int mostLife() const { return usualLife(who->level); }
  Fighter fighter() const { return usualFighter(id, who->level, who->job); }
  bool alive() const { return id && life > 0; }
  int guild = 0;
};

class Passers {
 public:
  explicit Passers(Player& player) : player(player) {
    player.listen(player.entersMap, [this] { populate(); });
    player.listen(player.casts, [this](int skill, int target, MapCell cell) {
      const Cast cast{skill, target, cell};
      for (Walker& walker : walkers) {
        // Who merely stands beside a monster is spared.
        if (!isFoe(walker) || (walker.id != target && !walker.angry)) continue;
        const auto blow = blowOf(this->player, cast, walker.fighter(), walker.at);
        if (!blow) continue;
        if (isOutOfReach(walker) && walker.id == target) warn();
        hurt(walker, *blow);
      }
    });
    player.listen(strikes, [this](int who, int target, int percent) {
      for (Walker& walker : walkers)
        if (walker.id == target && isFoe(walker)) hurt(walker, strike(heroAsFighter(this->player, who), walker.fighter(), percent));
    });
    if (player.at.mapId) populate();
  }

  void act() {
    for (Walker& walker : walkers) {
      if (!walker.alive()) {
        if (walker.changesAt <= runTime()) walker.id ? leave(walker) : appear(walker);
        continue;
      }
      tellStanding(walker);
      walker.angry &= player.hero.nnowhp() > 0 && steps(walker.at, player.at.cell) <= 14;
      walker.angry ? fight(walker) : stroll(walker);
    }
    tellInfamy();
  }

 private:
  void populate() {
    walkers.clear();
    for (const Passer& passer : passers)
      if (passer.map == place()) appear(walkers.emplace_back(Walker{&passer}));
  }

  void appear(Walker& walker) {
    const Passer& passer = *walker.who;
    walker.id = newRoleId();
    walker.at = walker.goal = somewhereNear(player.at.cell);
    walker.life = walker.mostLife();
    walker.inTeam = isTeammate(player, walker.who->name);
    walker.busyUntil = runTime() + randomNumber(0, 10);
    logic::RoleAppears role;
    role.set_id(walker.id);
    role.set_ptype(Role::player);
    role.set_fullname(utf2asc(passer.name));
    walker.guild = guildOf(passer);
    role.set_clanid(walker.guild);
    role.set_szclanname(nameOfGuild(walker));
    role.set_dwgroupid(walker.inTeam ? player.hero.dwgroupid() : 0);
    role.set_job(passer.job);
    role.set_sex(passer.sex);
    role.set_dwlevel(passer.level);
    role.set_nnowhp(walker.life);
    role.set_dwmaxhp(walker.life);
    *role.mutable_logicpos() = told(walker.at);
    role.set_dir(randomNumber(0, 7));
    role.set_infamy(walker.infamy);
    if (passer.level > 80) (*role.mutable_follower())[EQUIP_POS_GOD] = 904905;
    player.reply(role);
  }
  void leave(Walker& walker) {
    logic::RoleLeaves leaves;
    leaves.set_id(std::exchange(walker.id, 0));
    player.reply(leaves);
    walker.changesAt = runTime() + 15;
  }

  // --- What he does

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
    const TableRow map = mydb_mapinfo_tbl[player.at.mapId];
    const MapCell refuge{map["传送点坐标X|dwTransmitx"], map["传送点坐标Y|dwTransmity"]};
    if (walker.life < walker.mostLife() / 3 && isSafe(refuge)) {
      walk(walker, refuge, 1);  // he limps
      walker.angry = !isSafe(walker.at);
    } else if (steps(walker.at, player.at.cell) > reachOf[walker.who->job]) {
      walk(walker, player.at.cell, stepsPerTurn);
    } else if (walker.strikesAt <= runTime() && !isOutOfReach(walker)) {
      walker.strikesAt = runTime() + 1.5;
      if (infamyOfHero() == Role::honest && walker.infamy == Role::honest) walker.greyUntil = runTime() + greySeconds;
      const Person* person = findPerson(walker.who->name);
      strikeHero(player, {walker.fighter(), walker.who->name, person ? idOf(*person) : walker.id});
    }
  }

  int walk(Walker& walker, MapCell to, int most) { return ::walk(player, walker.id, walker.at, to, most); }

  // --- What the hero may do to him, and what it costs

  bool isFoe(const Walker& walker) const {
    enum { peace, infamous, team, guild, everybody };
    if (!walker.alive()) return false;
    switch (player.character.pkMode) {
      case infamous: return walker.infamy != Role::honest;
      case team: return !walker.inTeam;
      case guild: return !walker.guild || walker.guild != player.hero.clanid();
      case everybody: return true;
      default: return false;
    }
  }

  bool isOutOfReach(const Walker& walker) const { return isSafe(walker.at) || isSafe(player.at.cell); }
  int place() const {  // the same people fight in both castles
    return player.at.mapId == castleBetweenServers ? castle : player.at.mapId;
  }
  void warn() {
    if (warnsAt > runTime()) return;
    warnsAt = runTime() + 5;
    refuse(player, Refusal::safeHere);
  }

  void hurt(Walker& walker, const Blow& blow) {
    if (isOutOfReach(walker)) return;
    const bool atWar = place() == castle || isAtWarWith(player, walker.guild);
    const bool harmless = walker.infamy == Role::honest && !atWar;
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

  // --- How he and the hero stand

  void tellStanding(Walker& walker) {
    const int infamy = std::max<int>(walker.who->infamy, walker.greyUntil > runTime() ? Role::greyName : Role::honest);
    const bool inTeam = isTeammate(player, walker.who->name);
    const int guild = guildOf(*walker.who);
    if (infamy == walker.infamy && inTeam == walker.inTeam && guild == walker.guild) return;
    walker.infamy = infamy;
    walker.inTeam = inTeam;
    walker.guild = guild;
    logic::RoleAppears role;
    role.set_id(walker.id);
    role.set_infamy(infamy);
    role.set_dwgroupid(inTeam ? player.hero.dwgroupid() : 0);
    role.set_clanid(guild);
    role.set_szclanname(nameOfGuild(walker));
    player.reply(role);
  }
  // He may have come into the hero's guild, or left it.
  int guildOf(const Passer& passer) const {
    const int own = ::guildOf(player).id, before = guildIdOf(passer.guild);
    return isGuildmate(player, passer.name) ? own : before == own ? 0 : before;
  }
  std::string nameOfGuild(const Walker& walker) const {
    return walker.guild && walker.guild == ::guildOf(player).id ? utf2asc(::guildOf(player).name)
           : walker.guild                                       ? utf2asc(walker.who->guild)
                                                                : "";
  }
  int infamyOfHero() const {
    return player.character.pkValue >= redFrom ? Role::redName : greyUntil > runTime() ? Role::greyName : Role::honest;
  }
  void tellInfamy() {
    const int now = infamyOfHero();
    if (std::exchange(toldInfamy, now) == now) return;
    logic::RoleAppears hero;
    hero.set_id(player.hero.id());
    hero.set_infamy(now);
    player.reply(hero);
  }

  bool isSafe(MapCell cell) const { return player.at.map.safe[cell.y * player.at.map.side + cell.x]; }
  MapCell somewhereNear(MapCell cell) const {
    const std::vector<MapCell> path =
        player.at.grid.path(cell, {cell.x + randomNumber(-8, 8), cell.y + randomNumber(-6, 6)});
    return path.empty() ? cell : path.back();
  }

  Player& player;
  std::vector<Walker> walkers;
  int toldInfamy = Role::honest;  // the hero's
  double greyUntil = 0, warnsAt = 0;
};

const Feature others{[](Player& player) {
  const auto all = std::make_shared<Passers>(player);
  player.every(turn, [all] { all->act(); });
}};

}  // namespace
