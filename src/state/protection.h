// Divine protection and the thunder suit. Both give each equipment position a level, which stays when another piece is worn
// there.
#pragma once
#include <map>
#include <optional>
#include <string_view>

#include "base/event.h"
#include "base/per_login.h"
#include "base/tables.h"
#include "state/growing.h"

inline const Table mydb_shenyou_tbl{"shenyou"}, mydb_leitingtaozhuang_tbl{"leitingtaozhuang"};

// The frame around a position with this level.
constexpr std::string_view protectionFrame(int level) {
  constexpr int strong = 10;
  return level > strong ? "res/UIEditor/Ostrel/shenyou/icon2.png" : "res/UIEditor/Ostrel/shenyou/icon.png";
}

struct PositionLevels {
  std::map<int, int> levels;
  int getLev(int position) const;  // 0 before the first step
};

struct GodBless : PositionLevels {  // 神佑
  static int equipPos(int baseId);  // the position whose levels are paid with this item
};
inline PerLogin<GodBless> GodBlessInfo;
extern const Growing divineProtection;              // the same levels, with their attributes and prices
std::optional<int> GodBlessItemPos(int baseId);     // the position that this item raises without any other price
void send_msg_20_136(int position, bool withItem);  // raises a position, with such an item or for the usual price

struct ThunderSuit : PositionLevels {  // 雷霆套装
  static int getLevMax(int position);
  static TableRow step(int position, int level);
};
inline PerLogin<ThunderSuit> ThunderEquipInfo;
std::optional<int> ThunderItemPos(int baseId);  // the position that this item raises
void send_msg_20_143(int position);             // raises a position with its item

inline Event<> protectionChanged;  // levels of either kind have changed
