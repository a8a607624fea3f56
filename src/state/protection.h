// What protects the hero at each position, whatever he wears there: levels that certain items raise.
#pragma once
#include <map>
#include <optional>
#include <string_view>

#include "base/event.h"
#include "base/per_login.h"
#include "base/tables.h"
#include "state/growing.h"

inline const Table mydb_shenyou_tbl{"shenyou"}, mydb_leitingtaozhuang_tbl{"leitingtaozhuang"};

// What marks a position of this level.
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
extern const Growing divineProtection;              // the same levels, and what they give and cost
std::optional<int> GodBlessItemPos(int baseId);     // the one that this item raises by itself
void send_msg_20_136(int position, bool withItem);  // raises it, with such an item or for the usual price

struct ThunderSuit : PositionLevels {  // 雷霆套装
  static int getLevMax(int position);
  static TableRow step(int position, int level);
};
inline PerLogin<ThunderSuit> ThunderEquipInfo;
std::optional<int> ThunderItemPos(int baseId);  // the position that this item raises
void send_msg_20_143(int position);             // raises it with the item

inline Event<> protectionChanged;  // either
