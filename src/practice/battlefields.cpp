// The players around the hero in the wars between servers of the practice world. In the night siege two camps fight each other,
// and in the mine everybody wants the vein. They fight as players do in the arenas.
#include <algorithm>
#include <utility>
#include <vector>

#include "base/random.h"
#include "engine/change.h"
#include "practice/fellows.h"
#include "practice/guild.h"
#include "practice/people.h"
#include "practice/player.h"
#include "practice/rounds.h"
#include "practice/wars.h"
#include "proto/fight.pb.h"
#include "world/map.h"

namespace {

struct Field {
  int map;
  std::size_t players, mates;  // all others who fight there, and those of them who fight beside the hero
  double strength, rest;       // of a rival, as in arenas; seconds until those who have fallen come again
};
constexpr Field fields[] = {{maps::nightField, 5, 1, 6, 6}, {maps::starMine, 2, 0, 8, 20}};

class Battlefield {
 public:
  explicit Battlefield(Player& player) : player(player) {}

  void arrive() {
    const auto found = std::ranges::find(fields, player.at.mapId, &Field::map);
    const Field* const before = std::exchange(field, found == std::end(fields) ? nullptr : &*found);
    standing = 0;
    comeAt = runTime() + 3;  // the map has to load first
    if (field && field != before) gather();
  }

  void pass() {
    if (!field || player.hero.nnowhp() == 0) return;
    const War& war = *std::ranges::find(allWars, field->map, &War::map);
    const Round round = roundOf(war.event);
    if (round.isOn() && field->mates) changeCamps(static_cast<int>(round.ends - server.time()));
    if (standing == 0 && runTime() >= comeAt && letsIn(war.event, war.early)) {
      if (round.isOn()) come();
      else await();
    }
  }
  void countFall() {
    if (field && standing > 0 && --standing == 0) comeAt = runTime() + field->rest;
  }

  // The hero goes on from the entrance after some seconds.
  void fall() {
    if (!field) return;
    constexpr int seconds = 10;
    fight::RevivesSoon told;
    told.set_seconds(seconds);
    player.reply(told);
    player.every(seconds, [this] {
      if (field) player.takenTo(field->map, entranceOf(field->map));
      player.restore(player.hero.dwmaxhp(), player.hero.dwmaxmp());
      return false;
    });
  }

 private:
  void gather() {
    others.clear();
    for (const char* name : warriors)
      if (const Person* person = findPerson(name); !isAway(*person) && (field->mates || !isGuildmate(player, name)))
        others.push_back(person);
    while (others.size() > field->players) others.erase(others.begin() + randomNumber(0, static_cast<int>(others.size()) - 1));
  }

  // The hero's companions become his foes whenever the remaining time is a multiple of five minutes.
  void changeCamps(int left) {
    constexpr int apart = 300;
    const int now = (left + apart - 1) / apart;
    if (!changeTo(camps, now)) return;
    std::ranges::reverse(others);
    if (standing > 0) player.takenTo(field->map, player.at.cell);  // everybody there appears anew
  }

  // Before it begins, everybody stands together.
  void await() {
    if (Fellows& fellows = fellowsOf(player); fellows.empty()) fellows.join(others, 2);
  }

  void come() {
    const auto firstRival = others.begin() + static_cast<std::ptrdiff_t>(std::min(field->mates, others.size()));
    Fellows& fellows = fellowsOf(player);
    fellows.part();
    fellows.join({others.begin(), firstRival});
    const std::vector<const Person*> rivals(firstRival, others.end());
    standing = static_cast<int>(rivals.size());
    for (const Person* rival : rivals) player.rivalAppears(*rival, somewhereNear(), field->strength);
  }
  MapCell somewhereNear() const {
    const MapCell here = player.at.cell;
    const std::vector<MapCell> way = player.at.grid.path(here, {here.x + randomNumber(-8, 8), here.y + randomNumber(-6, 6)});
    return way.empty() ? here : way.back();
  }

  Player& player;
  const Field* field = nullptr;
  std::vector<const Person*> others;  // the hero's companions first
  int standing = 0;                   // rivals
  int camps = 0;                      // how many times the camps will still change
  double comeAt = 0;
};

const Feature battlefields{[](Player& player) {
  const auto battlefield = std::make_shared<Battlefield>(player);
  player.listen(player.entersMap, [=] { battlefield->arrive(); });
  player.listen(rivalFalls, [=] { battlefield->countFall(); });
  player.listen(player.falls, [=] { battlefield->fall(); });
  player.every(1, [=] { battlefield->pass(); });
}};

}  // namespace
