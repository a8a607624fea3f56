// What makes a fighter strong: attributes by their type. Equipment, growth pages and the hero all count in
// them.
#pragma once
#include <cstdint>
#include <map>
#include <string>
#include <string_view>

#include "base/tables.h"

enum AffixexToAttrType {
  ATAT_MP = 3,
  ATAT_HP = 4,
  ATAT_PHYDC_MAX = 5,  // attack: of the warrior, the mage, the taoist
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
  ATAT_HOLYLUCK = 56,  // curses on the ward and the luck of others
  ATAT_HOLYWARD = 57,
  ATAT_CHENMO = 90,  // from here on what strikes now and then: silence, palsy and so on
  ATAT_FANGMABI_MONSTER = 91,
  ATAT_FANGMABI_PLAYER = 92,
  ATAT_POHUSHEN = 93,
  ATAT_POFUHUO = 94,
  ATAT_BINGDONG = 95,
  ATAT_JINYAOSHUI = 96,
  ATAT_RATIO = 97,  // of loot
  ATAT_DAODAO_QIEGE = 98,
};

// Values by type, in the order in which they are shown.
using Attributes = std::map<int, std::int64_t>;
Attributes getAttrsByStr(std::string_view text);  // as tables write them: "5-120|4-800"
// Many tables have a column of them for each class: "战士属性", "法师属性" and "道士属性". Those of the
// hero's.
Attributes classAttributes(const TableRow& row);
Attributes classAttributes(const TableRow& row, int job);
Attributes& operator+=(Attributes&, const Attributes&);

// What an attribute is called, and how a value of it reads: 1200, or 3.5%.
struct AttributeNames {
  std::string_view operator[](int type) const;
};
inline constexpr AttributeNames AffixexToAttrTypeStr;
bool needShowPercent(int type);  // its values are hundredths of a percent
std::string FormatAttrVal(int type, std::int64_t value);

std::int64_t calculateAttackByAttrs(const Attributes&);  // the fight power that they give
