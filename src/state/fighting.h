// What the hero does. The player gives him an order; without one he does what he is used to. Everybody else gives orders in
// the player's name, or changes the habit: only fighting.cpp turns them into steps and blows.
//
//   order           | given by                                   | done
//   go there        | travel(): maps, quests, bosses, the shoe   | when he is there, and talks, fights or rests
//   fight this one  | a tap on him, or a swipe while he fights   | when he has fallen and left nothing more
//   cast that       | a button                                   | at once; he stops walking for it
//
// The next order takes the place of the last one, and so does whatever way the player leads him by hand. A broken line or a match
// elsewhere only interrupts it, but a death ends it: nobody is sent back unasked to what has killed him.
//
//   habit           | given by
//   rest            | the switch, a talk, a safe place, the end of a way on foot
//   hunt            | the switch, a quest, a battleground, where nothing but the switch ends it
//   hold this place | the ways to bosses
//
// Who hunts and flies elsewhere hunts there. Whoever strikes him while he fights by himself is struck back.
#pragma once
#include <memory>
#include <optional>
#include <vector>

#include "base/event.h"
#include "base/path.h"
#include "base/per_login.h"
#include "base/roles.h"
#include "base/tables.h"

struct Habit {
  bool on = false;  // he fights by himself
  int quarry = 0;   // nobody but these monsters, by their row; 0 all
  MapCell post;     // nobody but who comes near this place; none: wherever they are
  bool wantsPeace = false;  // switched off by the player on a battleground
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
void fightHere();        // and nowhere else, until the player leads him away
void switchAutoFight();  // by the player's own hand

// A battleground is a place where there is nothing else to do, as the panel beside the map tells. He begins by himself, unless
// the player has switched that off on the floor before, and rests on the next map.
void enterBattleground(bool againstPlayers = false);  // he begins with them, too
void leaveBattleground();

// The way through a stage. There he waits for others while nobody is left. Whoever makes it keeps it as long as it holds.
struct StageWay {
  std::vector<MapCell> points;
  bool waitsForWaves = false;  // on each point, until he is told to go on
  bool leadsOn = false;        // also while he doesn't fight by himself
  std::size_t next = 0;
  const MapCell* ahead() const { return next < points.size() ? &points[next] : nullptr; }
};
inline std::weak_ptr<StageWay> stageWay;

// --- Orders; travel.h has those that lead him somewhere

// He casts the skill of a slot as soon as he can, and stops walking for it, or goes near enough to a foe.
// Only the last request counts, but one for the rage skill stays. Some skills go with his next attack in
// place of a cast of their own.
void UseSkill_Player(int slot);
void halt();  // he stays where he is, without an order

void isStruckBy(int role);  // by its id in view

// --- For those who want to know

RoleRef<Role> presentFoe();  // whom he strikes, or would with his next blow, if anybody has been chosen
RoleRef<Role> chosenFriend();  // whom the player wants to help; without anybody such a skill is for the hero himself
int GetAutoSeletedTarget();  // whom he would attack now if he fought by himself; 0 none
std::optional<int> lowestLevelHere();  // of the monsters that live on this map, if any do
bool isGathered(const TableRow& monster);  // like a root: it stands in the table of monsters, but nobody fights it
int G_PickUpItem();  // what lies near enough for him to fetch, and may be taken by him; 0 nothing does
