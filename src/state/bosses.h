// The bosses: which the hero can fight now, when the others are there again, and the way to them.
#pragma once
#include <array>
#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "base/event.h"
#include "base/per_login.h"
#include "base/tables.h"

inline const Table mydb_boss_tbl{"boss"};                  // by monster
inline const Table mydb_bosshuanjing_tbl{"bosshuanjing"};  // those of the illusion realm
inline const TableIndex bosshuanjing_tbl_index{mydb_bosshuanjing_tbl, {"BOSSid"}};

// "BOSS类型|btBossType"
enum BossKind {
  fieldBoss = 1,
  personalBoss,
  darkBoss,
  illusionBoss,
  darkHallBoss,
  guildBoss,
  ancientBoss,
  timeSpaceBoss,
  demonHallBoss,
};
inline int bossKind(int boss) { return mydb_boss_tbl[boss]["BOSS类型|btBossType"]; }

struct BossState {
  enum Standing { ready = 1, waiting, aboveHero };
  int dwMonID = 0;  // row of the boss table
  int dwType = 0;
  double comesAt = 0, freeAt = 0;  // in run time

  double dwTime() const;  // seconds until it is there again; 0 or less: it is
  int minutes() const;    // the same, as players read it
  double nCD() const;     // seconds until the hero can be taken to it again
  Standing nIndex() const;
  bool isOpen() const;  // to the hero, now
};

struct Bosses {
  std::map<int, BossState> states;  // that the server has told, by monster
  std::map<int, int> sacrifices;    // monsters slain for an ancient boss
  std::optional<std::uint32_t> shamRooms;
  int prizesLeft = 0;  // merit rewards that can still be earned today
};
inline PerLogin<Bosses> BossInfo;
inline const BossState* bossState(int boss) {
  const auto found = BossInfo->states.find(boss);
  return found == BossInfo->states.end() ? nullptr : &found->second;
}
inline Event<> bossesChanged;  // the server has told their states, or a second has passed

// Asks for the states. The answer opens the bosses' screen, unless told otherwise.
struct BossQuestion {
  int kind = 0;     // whose page it opens
  bool noPanel = false;
  int boss = 0;            // that it selects; of the dark hall the floor
  bool floorList = false;  // opens the list of that floor's bosses
};
void send_msg_2_11(const BossQuestion& = {});
inline Event<BossQuestion> bossesTold;

// The states; asks for them if the server has told none yet.
const std::map<int, BossState>& g_getBossStateData();
// Those that the hero is strong enough for, as a list would show them: who is there first.
std::vector<BossState> g_getBossDataList();

inline Event<int> bossComes;  // this one is there again

// A field boss may have a room of its own for the hero, where it waits for him alone. He hasn't been there yet.
bool g_goToShamBoss(int shamRoom);
bool isSummoned(int ancientBoss);

// How many bosses of each kind are open to the hero.
std::array<int, demonHallBoss + 1> openBosses();

// --- To a boss
// The server takes the hero to its map, and he walks the rest; or all the way while it can't.
void goToBoss(int boss);
void goToDarkHall(int floor, int firstBoss);
void SendMsg_2_46(int target, int kind = 0);
bool isSwept(int personalBoss);           // in place of a fight
void send_msg_2_41(int monster, int mode);  // 1 fight, 2 sweep

// --- A token that calls a boss to where the hero is
void callBoss(std::int64_t token, bool now);  // false: draws which one it will be
inline Event<int> bossDrawn;                  // monster; 0: it can't be called now
void SendMsg_4_35(int mapId, int x, int y);   // to a cell of his map
void SendMsg_4_35();                          // out of the boss map that he is on

// --- On a boss's map
struct BossMap {
  int kind = 0, boss = 0;
  int floor = 0;          // of the illusion realm or the dark hall
  bool shamRoom = false;  // the boss is there for him alone
  double endsAt = 0;      // in run time; 0: he may stay
};
inline PerLogin<std::optional<BossMap>> bossMap;  // that the hero is on
inline Event<> bossMapChanged;

struct BossDamage {
  struct Player {
    std::string szName;
    double Damage = 0;
  };
  Player myInfo;
  std::vector<Player> Infos;  // in any order
  int bossId = 0;
};
inline Event<BossDamage> bossHurt;

inline Event<std::vector<int>> g_FakeBossPlayItemFly;  // what a boss has left in its sham room: the hero has it

void send_msg_2_77();  // to the main city
