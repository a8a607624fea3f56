// What the hero does. The player gives him an order; without one he does what he is used to. Everybody else gives orders in
// the player's name, or changes the habit: only fighting.cpp turns them into steps and blows.
//
//   order           | given by                                   | done
//   go there        | travel(): maps, quests, bosses, the shoe   | when he is there, and talks, fights or rests
//   fight this one  | a tap on him, or a swipe while he fights   | when he has fallen and left nothing more
//   cast that       | a button; it comes before the other two    | at once
//
// The next order takes the place of the last one, and so does whatever way the player leads him by hand. A broken line or a match
// elsewhere only interrupts it, but a death ends it: nobody is sent back unasked to what has killed him.
//
//   habit           | given by
//   rest            | the switch, an NPC, a safe place, the end of a walk
//   hunt            | the switch, whatever place is made for fights, a quest
//   hold this place | the ways to bosses
#pragma once
#include <memory>
#include <vector>

#include "base/event.h"
#include "base/path.h"
#include "base/per_login.h"
#include "base/roles.h"

struct Road;

struct Habit {
  bool on = false;  // he fights by himself
  int quarry = 0;   // nobody but these monsters, by their row; 0 all
  MapCell post;     // nobody but who comes near this place; none: wherever they are
  bool wantsPeace = false;  // switched off by the player: he doesn't begin by himself where there is nothing else to do
};
inline PerLogin<Habit> autoFight;
inline Event<> autoFightChanged;

struct Order {
  std::shared_ptr<const Road> road;  // to go there
  int foe = 0;                       // to fight this one, by his id in view
  // How far he is with it.
  bool hasAsked = false;   // the server to take him nearer
  bool isFetched = false;  // it may still do so
  bool isTaken = false;    // it has
  MapCell from;            // where he has set out on foot
  bool isAtEnd = false;    // of his way
  double until = 0;        // in run time: then he gives up
  Habit before;            // which he has left for the road
  bool isForNextLife = false;  // given to a dead hero, who sets out once he lives again
};
inline PerLogin<Order> order;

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

// A place where there is nothing else to do, as the panel beside the map tells. He begins by himself, unless the player has
// switched that off on the floor before, and rests on the next map.
struct Battleground {
  int panels = 0;
  bool againstPlayers = false;  // he begins with them, too
  int mapId = 0;        // where he is
  bool isHere = false;  // and whether that is such a place, even if its panel has closed
};
inline PerLogin<Battleground> battleground;
void enterBattleground(bool againstPlayers = false);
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

void isStruckBy(int role);  // by its id in view: if he fights by himself, he strikes back

// --- For those who want to know

RoleRef<Role> presentFoe();  // whom he strikes, or would with his next blow, if anybody has been chosen
RoleRef<Role> chosenFriend();  // whom the player wants to help; without anybody such a skill is for the hero himself
int GetAutoSeletedTarget();  // whom he would attack now if he fought by himself; 0 none
int G_PickUpItem();  // what lies near enough for him to fetch, and may be taken by him; 0 nothing does

// --- Between fighting.cpp and travel.cpp, which carries out the order to go somewhere
void followRoad();  // the next step of it
bool isFetched();   // the server is to take him there, or near
bool isLed();  // by the player's hand
bool walk(int mapId, MapCell, int butFor = 0);  // so many steps; false: he needn't, or no way leads there
