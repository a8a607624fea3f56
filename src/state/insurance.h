// Insurance of equipment: an insured piece doesn't drop when the hero dies. A fund pays each time.
#pragma once
#include <cstdint>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "base/event.h"
#include "base/globals.h"
#include "base/per_login.h"
#include "state/items.h"

struct Insurance {
  // Not pieces but positions are insured: 0 to 18 on the hero's body, then those of the king's equipment.
  static constexpr int kingPositions = 19;
  std::set<int> positions;
  std::int64_t totalPremium = 0;         // the fund, in ingots
  std::int64_t tradelimit = 0;           // trade quota, which is paid into the fund together with ingots
  std::vector<std::string> dropItemLog;  // markup; what the hero has lost

  static std::optional<ItemRecord> pieceAt(int position);  // the piece that the hero wears there
  // The ingots that the fund pays for saving this piece. Empty if it can't be insured.
  static std::optional<std::int64_t> costOf(const ItemRecord&);
};
inline PerLogin<Insurance> InsuredInfo;
inline constexpr Global premiums[] = {Global::smallPremium, Global::mediumPremium,
                                      Global::largePremium};  // what the fund takes at a time
inline Event<> insuranceChanged;

void send_InsuredMoneyMsg(int tier);    // pays into the fund; tiers 1 to 3
void send_InsuredPosMsg(int position);  // insures a position, or ends its insurance
