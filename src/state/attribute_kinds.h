// Every attribute that there is: what it is called, how its values read, what they are worth, and where the hero's own
// stands. Pages and notices name the types that they show.
#pragma once
#include <span>
#include <string_view>

#include "base/hero_attributes.h"
#include "state/attributes.h"

struct HeroRecord;

// The types that only few know; the others stand in state/attributes.h.
enum : int {
  ATAT_HEART = 1,
  ATAT_ATTACKSPEED = 2,
  ATAT_BIGHITDAMAGE = 14,
  ATAT_DAMAGEUPMONSTER = 17,
  ATAT_REAL = 20,
  ATAT_ANGERDAMAGE = 21,
  ATAT_PK_DAMAGEUP = 26,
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
  ATAT_EPPAT_WEISHE = 61,  // of the peak, up to 71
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
  double worth;                          // fight power for each point
  bool percent = false;                  // its values are hundredths of a percent
  Field value = nullptr, least = nullptr;  // the hero's, rates in percent; least: of a range. Without: in arrAttr
  int job = -1;                          // the only class that it serves

  double of(const HeroRecord&) const;  // rates in percent
};

std::span<const AttributeKind> everyAttribute();
const AttributeKind& attributeKind(int type);  // one without a name for a type that there isn't
