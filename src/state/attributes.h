// The attributes that decide fights, by their types. Equipment and growth pages give them to the hero.
#pragma once
#include <cstdint>
#include <map>
#include <string>
#include <string_view>

#include "base/tables.h"

enum AffixexToAttrType {
  ATAT_MP = 3,
  ATAT_HP = 4,
  ATAT_PHYDC_MAX = 5,  // attack of the warrior; the mage's and the taoist's follow
  ATAT_MAGICDC_MAX = 6,
  ATAT_DAODC_MAX = 7,
  ATAT_PHYDEF_MAX = 8,  // defence against each of them
  ATAT_MAGICDEF_MAX = 9,
  ATAT_DAODEF_MAX = 10,
  ATAT_NICE = 11,
  ATAT_JUCK = 12,
  ATAT_BIGHIT = 13,
  ATAT_RENXING = 15,
  ATAT_DAMAGEUP = 18,
  ATAT_DAMAGEDOWN = 19,
  ATAT_LUCK = 22,
  ATAT_WARD = 23,
  ATAT_HOLYLUCK = 56,  // reduces the ward and the luck of others
  ATAT_HOLYWARD = 57,
  ATAT_CHENMO = 90,  // 90 and the following: chances of effects such as silence or paralysis
  ATAT_FANGMABI_MONSTER = 91,
  ATAT_FANGMABI_PLAYER = 92,
  ATAT_POHUSHEN = 93,
  ATAT_POFUHUO = 94,
  ATAT_BINGDONG = 95,
  ATAT_JINYAOSHUI = 96,
  ATAT_RATIO = 97,  // increases the loot
  ATAT_DAODAO_QIEGE = 98,
};

// Values by type, in the order in which they are shown.
using Attributes = std::map<int, std::int64_t>;
Attributes getAttrsByStr(std::string_view text);  // reads the notation of tables: "5-120|4-800"
// Reads the column "战士属性", "法师属性" or "道士属性". Without `job`, it is the one for the hero's class.
Attributes classAttributes(const TableRow& row);
Attributes classAttributes(const TableRow& row, int job);
Attributes& operator+=(Attributes&, const Attributes&);

// Names of attributes, and their values as texts: 1200, or 3.5%.
struct AttributeNames {
  std::string_view operator[](int type) const;
};
inline constexpr AttributeNames AffixexToAttrTypeStr;
bool needShowPercent(int type);  // whether its values are hundredths of a percent
std::string FormatAttrVal(int type, std::int64_t value);

std::int64_t calculateAttackByAttrs(const Attributes&);  // the fight power that these attributes give
