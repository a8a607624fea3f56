// The demon hall of the practice world is always open.
#include "state/demon_hall.h"

#include <algorithm>

#include "base/globals.h"
#include "base/text.h"
#include "practice/belongings.h"
#include "practice/money.h"
#include "practice/player.h"
#include "practice/reward_lists.h"
#include "practice/today.h"
#include "proto/events.pb.h"
#include "state/bosses.h"
#include "state/known_maps.h"
#include "world/map.h"

namespace {

constexpr int ticket = 804000, energyOfMonster = 10;
const Table mydb_hunshou_tbl{"hunshou"};  // by map

// Keeps one message, state, with the last slayer of each boss, and sends it whenever energy or a
// slayer changes. The energy is filled in just before sending because it belongs to the day.
class Hall {
 public:
  explicit Hall(Player& player) : player(player) {
    state.set_isopen(true);
    state.set_mapgateid(1);
    name(210001, "醉卧长安");
    name(210003, "独孤问天");
    // Runs after the two names above, so that a boss the hero has slain shows the hero instead.
    for (const auto& [boss, slain] : bosses) name(boss, player.character.name);
    // The flag is saved with the character, so the tickets are given once and not at each login.
    if (int& given = player.character.grown["demon tickets"][0]; !std::exchange(given, 1))
      give(player.character, {ticket, fromBefore(player.character, 6)});
  }

  void tell() {
    state.set_energy(energy());
    player.reply(state);
  }
  Refusal enter(const events::stWMPEnter& request) {
    const TableRow map = mydb_mapinfo_tbl[request.mapid()];
    if (request.optype() == 1) {
      // This kind of request moves the hero without a ticket or a check of strength. If the hero
      // is on no map or the target is unknown, nothing happens, yet it isn't refused.
      if (player.at.mapId && map) player.takenTo(request.mapid(), entranceOf(request.mapid()));
      return Refusal::none;
    }
    if (!map["进入门票"] || map["进入战力"] > player.hero.nfighting()) return Refusal::notPossible;
    // The ticket is charged before the journey, so a player without one stays where they are.
    const Refusal refusal = charge(player, {{map["进入门票"]}});
    if (refusal == Refusal::none) player.takenTo(request.mapid(), entranceOf(request.mapid()));
    return refusal;
  }
  void slain(int monster) {
    const bool inHall = mydb_mapinfo_tbl[player.at.mapId]["特殊地图标示|nSpecialMark"] == MapMark::demonHall;
    if (std::ranges::count(demonBosses, monster)) {
      bosses[monster] = 1;
      // The reward is for the first kill only. Bosses named in the constructor, by others or by
      // the hero, already have an entry, so they pay nothing here.
      if (name(monster, player.character.name)) reward(player, stacksOf(mydb_boss_tbl[monster]["全服首杀奖励"]));
    } else if (inHall && energy() < globalValue(Global::weaponEnergyPerDay)) {
      energy() += energyOfMonster;
      reward(player, {{GRT_WEAPONENERGY, energyOfMonster}});
    } else {
      return;
    }
    tell();
  }

 private:
  int& energy() const { return doneToday(player.character, "god weapon energy")[0]; }
  // Names the player who has slain a boss last. Returns false if somebody had slain it before.
  bool name(int boss, const std::string& killer) {
    auto& all = *state.mutable_bossfbinfo();
    const auto known = std::ranges::find(all, boss, &events::DemonHall::Killer::monsterid);
    const bool isFirst = known == all.end();
    events::DemonHall::Killer& last = isFirst ? *all.Add() : *known;
    last.set_monsterid(boss);
    last.set_playername(utf2asc(killer));
    return isFirst;
  }

  Player& player;
  // Has to stay below player, since members are initialized in the order of their declaration and
  // this one reads it.
  std::map<int, int>& bosses = player.character.grown["demon hall"];  // those that the hero has slain
  events::DemonHall state;
};

// The map of the soul beasts, where the player pays for each minute in advance. A hero who can't pay is taken to the city.
class SoulBeasts {
 public:
  explicit SoulBeasts(Player& player) : player(player) {}

  void enter() {
    const bool isTheirs = mydb_mapinfo_tbl[player.at.mapId]["特殊地图标示|nSpecialMark"] == MapMark::soulBeasts;
    // Remembers the map paid for until now. Another map of soul beasts starts a new stay with its
    // own first payment, and any other map sets inside to 0, which stops the payments.
    const int before = std::exchange(inside, isTheirs ? player.at.mapId : 0);
    if (!inside || inside == before) return;  // the hero may also fly within the map
    stay.set_since(static_cast<std::int64_t>(systemTime()));
    stay.set_ingots(0);
    charge();
  }

 private:
  // Pays for one minute and sets the timer for the next, so each payment leads to the following
  // one. If the player can't pay, it returns before setting a timer. The stay adds up what was
  // paid: three minutes at 5 ingots show 15.
  void charge() {
    const int perMinute = mydb_hunshou_tbl[player.at.mapId]["每分钟元宝"];
    if (!spend(player, {{ingots, perMinute}})) return player.takenTo(maps::mainCity, MapCell{32, 33});
    stay.set_ingots(stay.ingots() + perMinute);
    player.reply(stay);
    nextMinute = after(60, [this] {
      // The hero may have left during the minute, and then nothing more is due.
      if (inside) charge();
    });
  }

  Player& player;
  int inside = 0;  // the map for which the player pays; 0: none
  events::SoulBeastStay stay;
  Timer nextMinute;
};

const Feature feature{[](Player& player) {
  const auto hall = std::make_shared<Hall>(player);
  eachDay(player, [hall] { hall->tell(); });
  player.on<events::QueryDemonHall>([hall](const auto&) { hall->tell(); });
  player.on<events::stWMPEnter>([hall](const events::stWMPEnter& request) { return hall->enter(request); });
  player.listen(player.slays, [hall](int monster) { hall->slain(monster); });

  const auto beasts = std::make_shared<SoulBeasts>(player);
  player.listen(player.entersMap, [beasts] { beasts->enter(); });
  events::DemonSwordTrial trial;
  trial.set_claimed(true);
  player.reply(trial);
}};

}  // namespace
