/*
 * Derives the bonus for the whole body from the least enhanced position, and writes the step that
 * is reached and the one that comes next.
 */
#include "screens/role/body_bonus.h"

#include <algorithm>

#include "base/screen.h"
#include "state/equipment_suits.h"
#include "world/roles.h"

namespace {

std::string gainsOf(const TableRow& tier) {
  std::string lines;
  for (const auto& [type, value] : bodyBonus(tier, PlayerPool.getHero()->job))
    lines.append(AffixexToAttrTypeStr[type]).append("：").append(FormatAttrVal(type, value)).append("\n");
  return lines;
}

std::string text(std::string_view title, std::string_view levelColour, const std::string& level, std::string_view gainsColour,
                 const TableRow& tier) {
  return markup(22, COLOR_RICH::White, title) + markup(22, levelColour, level) +
         markup(22, COLOR_RICH::Yellow, "\n获得以下属性\n") + markup(22, gainsColour, gainsOf(tier));
}

}  // namespace

void BodyBonus::update() {
  if (!PlayerPool.getHero()) return;
  int lowest = EquipInfo.getIntensifyResult(EQUIP_POS_WEAPON);
  for (int position = EQUIP_POS_WEAPON; position <= EQUIP_POS_SHOES; ++position)
    lowest = std::min(lowest, EquipInfo.getIntensifyResult(position));

  const auto [reached, next] = bodySteps(lowest);
  std::string now, later;
  if (reached)
    now = text("全身装备强化", COLOR_RICH::Green, std::to_string(levelOfBody(reached)) + "级" + (next ? "" : "(已满级)"),
               COLOR_RICH::White, reached);
  if (next) {
    // Counts only positions that hold an item and have the next step's level, whereas `lowest`
    // ignores whether anything is worn. With seven of them there, the text ends in (7/8).
    int there = 0;
    for (int position = EQUIP_POS_WEAPON; position <= EQUIP_POS_SHOES; ++position)
      there += EquipInfo.getWearedEquipByPos(position) && EquipInfo.getIntensifyResult(position) >= levelOfBody(next);
    later = text("下一级全身装备强化", COLOR_RICH::Red, std::to_string(levelOfBody(next)) + "级(" + std::to_string(there) + "/8)",
                 COLOR_RICH::Gray, next);
  }
  // Before the first step, the next one takes the place of the current one and the second text
  // stays empty. At the last step `later` is empty.
  write("bonus now", reached ? now : later);
  write("bonus next", reached ? later : "");
}
