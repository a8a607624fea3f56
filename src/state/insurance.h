// Insurance of what the hero wears: it doesn't drop when he dies, and a fund pays for that.
#pragma once
#include <cstdint>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "base/event.h"
#include "base/per_login.h"
#include "state/items.h"


struct Insurance {
  // It belongs to positions, whatever is worn there: 0 to 18 of the hero's body, then his king's equipment.
  static constexpr int kingPositions = 19;
  std::set<int> positions;
  std::int64_t totalPremium = 0;         // the fund, in ingots
  std::int64_t tradelimit = 0;           // quota that recharging brings, spent together with ingots
  std::vector<std::string> dropItemLog;  // markup: what he has lost

  static std::optional<ItemRecord> pieceAt(int position);  // that he wears there
  // What saving this piece takes from the fund; nothing for what can't be insured.
  static std::optional<std::int64_t> costOf(const ItemRecord&);
};
inline PerLogin<Insurance> InsuredInfo;
inline Event<> insuranceChanged;

void send_InsuredMoneyMsg(int tier);    // 1 to 3
void send_InsuredPosMsg(int position);  // insures it, or ends its insurance
