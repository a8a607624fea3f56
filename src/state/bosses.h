// The bosses: which the hero can fight now, and when the others are there again.
#pragma once
#include <array>
#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "base/event.h"
#include "base/per_login.h"
#include "base/request_end.h"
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
inline int bossLevel(int boss) { return mydb_boss_tbl[boss]["BOSS等级|BossLevel"]; }
bool canFace(int boss);  // the hero's level reaches the boss's
bool isForHero(int boss);  // a personal one waits for a single class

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
Sent send_msg_2_11(const BossQuestion& = {});  // asks for their states
inline Event<BossQuestion> bossesTold;

// The states; asks for them if the server has told none yet.
const std::map<int, BossState>& g_getBossStateData();

inline Event<int> bossComes;  // this one is there again

// A field boss may have a room of its own for the hero, where it waits for him alone. He hasn't been there yet.
bool g_goToShamBoss(int shamRoom);
bool hasShamRoom(int boss);
bool isSummoned(int ancientBoss);
std::int64_t voucherPrice(int floor);  // in ingots, for one of the illusion realm that the hero lacks

// How many bosses of each kind are open to the hero.
std::array<int, demonHallBoss + 1> openBosses();
