// The bosses: which ones the hero can fight now, and when the others appear again.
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

inline const Table mydb_boss_tbl{"boss"};                  // keyed by the monster's row
inline const Table mydb_bosshuanjing_tbl{"bosshuanjing"};  // the bosses of the illusion realm
inline const TableIndex bosshuanjing_tbl_index{mydb_bosshuanjing_tbl, {"BOSSid"}};

// Values of the column "BOSS类型|btBossType"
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
bool canFace(int boss);    // whether the hero's level is at least the boss's
bool isForHero(int boss);  // false for personal bosses of other classes

struct BossState {
  enum Standing { ready = 1, waiting, aboveHero };
  int dwMonID = 0;  // row of the boss table
  int dwType = 0;
  double comesAt = 0, freeAt = 0;  // run times: when the boss appears, and when the hero can be taken to it again

  double dwTime() const;  // seconds until the boss appears; 0 or less: it is there
  int minutes() const;    // the same in minutes, for display
  double nCD() const;     // seconds until the hero can be taken to it again
  Standing nIndex() const;
  bool isOpen() const;  // whether the hero can fight it now
};

struct Bosses {
  std::map<int, BossState> states;  // by the monster's row, as far as the server has told them
  std::map<int, int> sacrifices;    // for ancient bosses: monsters slain to wake them
  std::optional<std::uint32_t> shamRooms;
  int prizesLeft = 0;  // merit rewards that can still be earned today
};
inline PerLogin<Bosses> BossInfo;
inline const BossState* bossState(int boss) {
  const auto found = BossInfo->states.find(boss);
  return found == BossInfo->states.end() ? nullptr : &found->second;
}
inline Event<> bossesChanged;  // the server has told states, or a second has passed

// Which part of the bosses' screen the answer to send_msg_2_11() opens.
struct BossQuestion {
  int kind = 0;  // the kind of boss whose page opens
  bool noPanel = false;
  int boss = 0;            // the boss to select; for the dark hall, the floor
  bool floorList = false;  // also opens the list of that floor's bosses
};
Sent send_msg_2_11(const BossQuestion& = {});  // asks for the states
inline Event<BossQuestion> bossesTold;

// Returns the states, and asks for them if the server hasn't told any yet.
const std::map<int, BossState>& g_getBossStateData();

inline Event<int> bossComes;  // this boss has appeared again

// A field boss may have a sham room, in which it waits for this hero alone. Both functions return whether he can still go there.
bool g_goToShamBoss(int shamRoom);
bool hasShamRoom(int boss);
bool isSummoned(int ancientBoss);
std::int64_t voucherPrice(int floor);  // in ingots, for a missing voucher of the illusion realm

// The number of bosses of each kind that the hero can fight now.
std::array<int, demonHallBoss + 1> openBosses();
