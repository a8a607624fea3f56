// The list of all attributes: their names, how values are written, what they are worth in fight power, and where the hero's
// record has them. Pages and notices refer to attributes by their type.
#pragma once
#include <span>
#include <string_view>

#include "state/attributes.h"
#include "world/hero_attributes.h"

struct HeroRecord;

// Types that are only needed in few places. state/attributes.h has the others.
enum : int {
  ATAT_HEART = 1,
  ATAT_ATTACKSPEED = 2,
  ATAT_BIGHITDAMAGE = 14,
  ATAT_CRITICALWARD = 16,
  ATAT_DAMAGEUPMONSTER = 17,
  ATAT_REAL = 20,
  ATAT_ANGERDAMAGE = 21,
  ATAT_PK_DAMAGEUP = 26,
  ATAT_EXPERIENCE = 31,  // these three increase what monsters bring
  ATAT_GOLD,
  ATAT_LOOT,
  ATAT_PK_DAMAGEDOWN = 42,
  ATAT_PVE_DAMAGEDOWN = 43,
  ATAT_SHURAGUARD = 47,
  ATAT_ZHANHUN,
  ATAT_WUXING,
  ATAT_PHYPENETRATE,  // 50
  ATAT_MAGICPENETRATE,
  ATAT_DAOPENETRATE,
  ATAT_PHYPENETRATEPERCENT,
  ATAT_MAGICPENETRATEPERCENT,
  ATAT_DAOPENETRATEPERCENT,
  ATAT_PENETRATEDEF = 58,
  ATAT_EPPAT_WEISHE = 61,  // 61 to 71 are the attributes of peak levels
  ATAT_EPPAT_PHY_ATTACK_MAX,
  ATAT_EPPAT_MAGIC_ATTACK_MAX,
  ATAT_EPPAT_DAO_ATTACK_MAX,
  ATAT_EPPAT_PHY_DEFENSE_MAX,
  ATAT_EPPAT_MAGIC_DEFENSE_MAX,
  ATAT_EPPAT_DAO_DEFENSE_MAX,
  ATAT_EPPAT_DAMAGEUP,
  ATAT_EPPAT_REDUCEDAMAGE,
  ATAT_EPPAT_PVP_DAMAGEUP,
  ATAT_EPPAT_PVP_REDUCEDAMAGE,
  ATAT_QIEGE = 74,
  ATAT_QIEGE_DIKANG,
  ATAT_QIEGE_JIASHANG,
  ATAT_QIEGE_JIANSHANG,
  ATAT_PHY_DAMAGEDOWN,
  ATAT_MAGIC_DAMAGEDOWN,
  ATAT_DAO_DAMAGEDOWN,
};

struct AttributeKind {
  using Field = double HeroAttributes::*;
  int type;
  std::string_view name;
  double worth;                            // fight power per point
  bool percent = false;                    // its values are hundredths of a percent
  Field value = nullptr, least = nullptr;  // members of the hero's record; `least` for the lower end of a range. Null: in arrAttr
  int job = -1;                            // the only class that uses it; -1: all do

  double of(const HeroRecord&) const;  // the hero's value; rates in percent
};

std::span<const AttributeKind> everyAttribute();
const AttributeKind& attributeKind(int type);       // for an unknown type, one without a name
std::int64_t powerFor(int job, const Attributes&);  // the fight power that they give this class, which uses only its own attack
