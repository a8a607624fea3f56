// Battles in instances of the practice world. Monsters come in waves, each at the next point of the instance's route.
#pragma once
#include <functional>
#include <map>
#include <vector>

#include "practice/player.h"

inline constexpr int secondsBetweenWaves = 3;

struct Battle {
  int instance = 0;  // row of the table instanceinfo, with its map, its route and its time limit
  int seconds = 0;   // the time limit; 0: that of the row
  int waves = 0;     // 0: one for each point of the route
  int pack = 4;      // monsters in each wave; 0: none come, and the hero can look around
  int level = 0;     // of its monsters; 0: the hero's
  double strength = 1;
  double quiet = 0;                        // seconds before the first wave is announced
  bool withBoss = false;                   // in the last wave
  int boss = 0;                            // its row of the monster table; 0: the usual boss of the map
  std::map<int, int> bosses = {};          // those of certain waves
  std::vector<const Person*> mates = {};   // players who fight beside the hero
  std::vector<const Person*> rivals = {};  // other players, in place of the monsters of a wave
  int lives = 1;                           // how many deaths end the battle; after earlier ones, the hero revives on the spot
  std::function<void(int wave, int waves)> waveComes = {};  // called a few seconds before; the first wave is 1
  // A monster of this row has fallen; `left` of its wave are alive.
  std::function<void(int left, int monster)> falls = {};
  std::function<void()> revives = {};
  // The hero has won, and is still there; after a defeat, the hero is taken back. Without `wins` and `ends`, there is nothing to
  // lose, and the hero is only taken back when the time is up.
  std::function<void()> wins = {};
  // Replaces `wins` if the client shows a result. The hero then stays there until the player leaves.
  std::function<void(bool won)> ends = {};
  std::function<void()> left = {};  // the hero has left the instance
};

class Arena {
 public:
  explicit Arena(Player&);
  void begin(Battle);  // leaves a battle of another feature first; one of the same feature is replaced
  void end(bool won);
  void leave();
  void goesTo(int map);  // the hero is taken to a map; if it is another one, the battle is over
  int level() const { return battle.level; }
  int secondsLeft() const { return static_cast<int>(endsAt - runTime()); }

 private:
  void pass();
  void prepareWave();
  void sendWave();
  void countKill(int monster);
  void countDeath();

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

Refusal climbTower();            // begins the battle for the next floor
void beginFirstBattle(Player&);  // of a hero who has just been created
