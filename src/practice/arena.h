// Instances of the practice world: monsters come in waves, each to its place along the way.
#pragma once
#include <functional>
#include <vector>

#include "practice/player.h"

struct Battle {
  int instance = 0;  // row of the table instanceinfo: its map, its way, and how long the hero has
  int seconds = 0;   // in place of the row's
  int waves = 0;     // 0: one for each place along the way
  int pack = 4;      // monsters in each
  int level = 0;     // of its monsters; 0: the hero's
  double strength = 1;
  double quiet = 0;  // seconds before the first wave is announced
  bool withBoss = false;  // in the last one
  int boss = 0;           // which; 0: who lives there
  std::vector<const Person*> mates = {};   // players who fight beside the hero
  std::vector<const Person*> rivals = {};  // other players, in place of the monsters of a wave
  int lives = 1;          // before the last he revives where he has fallen
  std::function<void(int wave, int waves)> waveComes = {};  // from 1, a few seconds before
  std::function<void(int left)> falls = {};                 // a monster, of this wave
  std::function<void()> revives = {};
  std::function<void()> wins = {};                          // the hero, who is still there; if he loses, he is sent home
  std::function<void(bool won)> ends = {};                  // in its place, where he sees a result
  std::function<void()> left = {};                          // now he isn't
};

class Arena {
 public:
  explicit Arena(Player&);
  void begin(Battle);  // from an earlier one of the same feature he goes on into this
  void leave();
  void goesTo(int map);  // whoever is taken elsewhere has left
  int level() const { return battle.level; }
  int secondsLeft() const { return static_cast<int>(endsAt - runTime()); }

 private:
  void pass();
  void prepareWave();
  void sendWave();
  void countKill();
  void countDeath();
  void end(bool won);

  Player& player;
  Battle battle;
  bool fighting = false;
  int mapId = 0, wave = 0, alive = 0;
  std::vector<MapCell> way;
  double waveComesAt = 0, endsAt = 0;
  struct Home {
    int mapId = 0;
    MapCell cell;
  } cameFrom;
  static Home townOf(int map);
};
Arena& arenaOf(Player&);

Refusal climbTower();  // to its next floor
void beginFirstBattle(Player&);  // of a hero who has just been created
