#include "practice/fellows.h"

#include <algorithm>
#include <utility>

#include "practice/relations.h"

Fellows& fellowsOf(Player& player) {
  if (!player.fellows) player.fellows = std::make_shared<Fellows>(player);
  return *player.fellows;
}

Fellows::Fellows(Player& player) : player(player) {
  player.listen(player.entersMap, [this] { all.clear(); });
}

// Whatever their level, fellows are as strong as the hero usually is, so that they help without winning the fight alone.
void Fellows::join(const std::vector<const Person*>& people, int apart) {
  constexpr MapCell beside[] = {{-1, 0}, {1, 0}, {0, -1}, {0, 1}, {-1, 1}, {1, 1}};
  for (const Person* person : people) {
    const MapCell here = player.at.cell, offset = beside[all.size() % std::size(beside)],
                  wanted{here.x + apart * offset.x, here.y + apart * offset.y};
    const Fellow& fellow = all.emplace_back(Fellow{
        .who = person, .role = newRoleId(), .level = player.character.level, .at = player.at.grid.free(wanted) ? wanted : here});
    logic::RoleAppears role = inView(player, *person, fellow.role, fellow.at);
    role.set_szmastername(player.hero.fullname());  // so the client never takes a fellow for a foe
    role.set_nnowhp(fellow.life);
    role.set_dwmaxhp(fellow.life);
    player.reply(role);
  }
}

void Fellows::part() {
  for (const Fellow& fellow : std::exchange(all, {})) {
    logic::RoleLeaves leaves;
    leaves.set_id(fellow.role);
    player.reply(leaves);
  }
}

// All blows fall at the end: any of them may end the fight, take the hero to another map, and clear the list.
void Fellows::fight(const std::vector<Foe>& foes) {
  constexpr int stepsPerTurn = 2, apart = 3;
  constexpr double between = 1.5;  // seconds
  std::vector<std::pair<Fighter, int>> blows;
  for (Fellow& fellow : all) {
    if (fellow.life == 0) continue;
    const auto foe = std::ranges::min_element(foes, {}, [&](const Foe& foe) { return steps(fellow.at, foe.at); });
    if (foe == foes.end()) {
      if (steps(fellow.at, player.at.cell) > apart) walk(player, fellow.role, fellow.at, player.at.cell, stepsPerTurn);
    } else if (steps(fellow.at, foe->at) > reachOf[fellow.who->job]) {
      walk(player, fellow.role, fellow.at, foe->at, stepsPerTurn);
    } else if (fellow.strikesAt <= runTime()) {
      fellow.strikesAt = runTime() + between;
      blows.emplace_back(fellow.fighter(), foe->role);
    }
  }
  for (const auto& [fighter, foe] : blows) strikes(fighter, foe, 100);
}

// Foes spread over the hero and the fellows, and turn to the next one after some seconds.
Fellow* Fellows::facing(int foe) {
  constexpr double turn = 6;  // seconds
  std::vector<Fellow*> standing;
  for (Fellow& fellow : all)
    if (fellow.life > 0) standing.push_back(&fellow);
  const std::size_t place = (foe + static_cast<std::size_t>(runTime() / turn)) % (standing.size() + 1);
  return place < standing.size() ? standing[place] : nullptr;
}

void Fellows::hurt(Fellow& fellow, const Blow& blow) {
  fellow.life = std::max(fellow.life - blow.damage, 0);
  tellBlow(player, blow, fellow.life);
}

void Fellows::heal(double percent) {
  if (!player.instance) return;  // those who hunt the same boss aren't in the hero's team
  for (Fellow& fellow : all) {
    const int most = usualLife(fellow.level);
    if (fellow.life == 0 || fellow.life == most) continue;
    logic::RoleAppears recovers;
    recovers.set_id(fellow.role);
    recovers.set_nnowhp(fellow.life = std::min(most, fellow.life + static_cast<int>(most * percent / 100)));
    player.reply(recovers);
  }
}

const Fellow* Fellows::find(int role) const {
  const auto found = std::ranges::find(all, role, &Fellow::role);
  return found == all.end() ? nullptr : &*found;
}
const Fellow* Fellows::find(const Person& who) const {
  const auto found = std::ranges::find(all, &who, &Fellow::who);
  return found == all.end() ? nullptr : &*found;
}
