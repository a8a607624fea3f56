// What the hero does: he carries out his order, or follows his habit if he has none. The player gives orders; other code gives
// them in the player's name, or changes the habit. Only fighting.cpp turns orders and habits into steps and attacks.
//
//   order         | given by                                     | done
//   go there      | travel(): maps, quests, bosses, the shoe     | when the hero has arrived; he then talks, fights or rests
//   fight a foe   | a tap on the foe, or a swipe during a fight  | when the foe has fallen and its loot is picked up
//   cast a skill  | a button                                     | at once; the hero stops walking for it
//
// A new order replaces the last one, and so does any way that the player leads the hero by hand. A lost connection or a match on
// another server only interrupts an order. The hero's death ends it, so that he isn't sent back unasked to what has killed him.
//
//   habit           | given by
//   rest            | the switch, a talk, a safe place, another map, the end of a way on foot
//   hunt            | the switch, a quest, a battleground, where nothing but the switch ends it
//   hold this place | the ways to bosses
//
// A hero who hunts and then flies elsewhere on the map goes on hunting there. While he fights automatically, he strikes back at
// attackers.
#pragma once
#include <memory>
#include <optional>
#include <utility>
#include <vector>

#include "base/event.h"
#include "base/per_login.h"
#include "base/tables.h"
#include "world/path.h"
#include "world/roles.h"

struct Habit {
  bool on = false;          // the hero fights automatically
  int quarry = 0;           // he only attacks these monsters, by their row; 0: all
  MapCell post;             // he only attacks foes near this place; none: anywhere
  bool wantsPeace = false;  // the player has switched fighting off on a battleground
};
inline PerLogin<Habit> autoFight;
inline Event<> autoFightChanged;

// --- Habits
inline void follow(const Habit& habit) {
  if (std::exchange(*autoFight, habit).on != habit.on) autoFightChanged();
}
inline void setAutoFight(bool on, int quarry = 0) {
  follow({.on = on, .quarry = quarry, .wantsPeace = !on && autoFight->wantsPeace});
}
inline bool g_getPlayerFightStatu() { return autoFight->on; }
void fightHere();        // the hero fights around his present place, until the player leads him away
void switchAutoFight();  // for the player's own switch

// A battleground is a place with nothing to do but fight; the panel beside the map declares it. The hero begins to fight
// automatically, unless the player has switched that off on the floor before, and rests on the next map. `againstPlayers`: once the
// player has switched fighting on there, the hero also attacks players first.
void enterBattleground(bool againstPlayers = false);
void leaveBattleground();

// The way through a stage. When no foe is left, the hero goes to its next point. The code that creates a way owns it, and drops
// it when it no longer holds.
struct StageWay {
  std::vector<MapCell> points;
  bool waitsForWaves = false;  // at each point, the hero waits until `next` is raised
  bool leadsOn = false;        // the hero also goes on while he doesn't fight automatically
  std::size_t next = 0;
  const MapCell* ahead() const { return next < points.size() ? &points[next] : nullptr; }
};
inline std::weak_ptr<StageWay> stageWay;

// --- Orders; those to go somewhere are in travel.h

// The hero casts the skill of a slot as soon as he can. He stops walking for it, or walks near enough to a foe. Only the last
// request counts, except that one for the rage skill stays. Some skills replace his next attack instead of being cast at once.
void UseSkill_Player(int slot);
void halt();  // cancels the order and stops the hero

void isStruckBy(int role);  // tells who has struck the hero, by the role's id in view

// --- Questions

RoleRef<Role> presentFoe();                // the foe whom the hero attacks or would attack next, if one has been chosen
RoleRef<Role> chosenFriend();              // the selected role, if it isn't a foe; empty: skills that help are for the hero
int GetAutoSeletedTarget();                // whom the hero would attack now if he fought automatically; 0: nobody
std::optional<int> lowestLevelHere();      // the lowest level of the monsters on this map; empty: there are none
bool isGathered(const TableRow& monster);  // whether it is gathered, like a root, and not fought
int G_PickUpItem();                        // the nearest loot that the hero can fetch and may take; 0: none
