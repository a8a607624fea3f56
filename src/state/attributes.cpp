#include "state/attributes.h"

#include <algorithm>

#include "base/roles.h"
#include "base/text.h"

namespace {

struct Attribute {
  int type;
  std::string_view name;
  double worth;  // fight power for each point
  bool percent = false;
};
constexpr Attribute attributes[] = {
    {ATAT_MP, "法力", 0.05},
    {ATAT_HP, "生命", 0.1},
    {ATAT_PHYDC_MAX, "物理攻击", 2},
    {ATAT_MAGICDC_MAX, "魔法攻击", 2},
    {ATAT_DAODC_MAX, "道术攻击", 2},
    {ATAT_PHYDEF_MAX, "物理防御", 1.5},
    {ATAT_MAGICDEF_MAX, "魔法防御", 1.5},
    {ATAT_DAODEF_MAX, "道术防御", 1.5},
    {ATAT_NICE, "准确", 3, true},
    {ATAT_JUCK, "敏捷", 3, true},
    {ATAT_BIGHIT, "暴击", 4, true},
    {14, "暴击伤害", 4, true},
    {ATAT_RENXING, "韧性", 4, true},
    {16, "抗暴减伤", 4, true},
    {17, "对怪伤害", 5, true},
    {ATAT_DAMAGEUP, "伤害加深", 6, true},
    {ATAT_DAMAGEDOWN, "伤害减免", 6, true},
    {ATAT_LUCK, "幸运", 500},
    {ATAT_WARD, "守护", 400},
    {26, "PK伤害加深", 6, true},
    {31, "经验加成", 3, true},
    {32, "金币加成", 3, true},
    {33, "爆率加成", 3, true},
    {42, "PK伤害减免", 6, true},
    {ATAT_HOLYWARD, "守护诅咒", 5, true},
    {ATAT_HOLYLUCK, "幸运诅咒", 5, true},
};

const Attribute& find(int type) {
  static constexpr Attribute unknown{0, "", 0};
  const auto found = std::ranges::find(attributes, type, &Attribute::type);
  return found == std::end(attributes) ? unknown : *found;
}

}  // namespace

Attributes getAttrsByStr(std::string_view text) {
  Attributes read;
  for (const Cell entry : Split(text, "|"))
    if (const Pieces pair = Split(entry, "-"); pair.size() == 2) read[pair[0]] += pair[1].integer();
  return read;
}

Attributes classAttributes(const TableRow& row) { return classAttributes(row, PlayerPool.getHero()->job); }
Attributes classAttributes(const TableRow& row, int job) {
  constexpr std::string_view columns[] = {"战士属性", "法师属性", "道士属性"};
  return getAttrsByStr(row[columns[std::clamp(job, 0, 2)]]);
}

Attributes& operator+=(Attributes& sum, const Attributes& more) {
  for (const auto& [type, value] : more) sum[type] += value;
  return sum;
}

std::string_view AttributeNames::operator[](int type) const { return find(type).name; }
bool needShowPercent(int type) { return find(type).percent; }

std::string FormatAttrVal(int type, std::int64_t value) {
  return needShowPercent(type) ? numberText(static_cast<double>(value) / 100) + "%" : std::to_string(value);
}

std::int64_t calculateAttackByAttrs(const Attributes& values) {
  double power = 0;
  for (const auto& [type, value] : values) power += find(type).worth * static_cast<double>(value);
  return static_cast<std::int64_t>(power);
}
