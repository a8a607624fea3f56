// The hero's attributes in fights, as the server calculates them. The names are those of the protocol's HeroAttributes; rates are
// in percent.
#pragma once
#include <cstdint>
#include <map>

// clang-format off
#define EVERY_HERO_ATTRIBUTE(DO) \
  DO(xinfamax) \
  DO(nMinPhyAtt) DO(nMaxPhyAtt) DO(nMinMagicAtt) DO(nMaxMagicAtt) DO(nMinDaoAtt) DO(nMaxDaoAtt) \
  DO(nMinPhyDef) DO(nMaxPhyDef) DO(nMinMagicDef) DO(nMaxMagicDef) DO(nMinDaoDef) DO(nMaxDaoDef) \
  DO(nNicetyRate) DO(nJuckRate) DO(bigHitRate) DO(RenXingRate) \
  DO(nQiege) DO(nQiegeDikang) DO(nQiegeJiashang) DO(nQiegeJianshang) \
  DO(nPhyPenetrate) DO(nMagicPenetrate) DO(nDaoPenetrate) \
  DO(nPhyPenetratePercent) DO(nMagicPenetratePercent) DO(nDaoPenetratePercent) DO(nPenetratedefPercent) \
  DO(DamageUpPercent) DO(DamageReducePercent) DO(nPKdamageAdd) DO(pkdamageReduce) \
  DO(realDamageAttr) DO(nShuraguard) DO(nLucky) DO(nWard) DO(nZhanHun) DO(nWuXing) DO(nHolyward) DO(nHolylucky) \
  DO(nPhysicalDamageDefPer) DO(nMagicalDamageDefPer) DO(nDaoDamageDefPer) \
  DO(nPeakWeishe) \
  DO(nMinPeakPhyAttack) DO(nMaxPeakPhyAttack) DO(nMinPeakMagicAttack) DO(nMaxPeakMagicAttack) \
  DO(nMinPeakDaoAttack) DO(nMaxPeakDaoAttack) \
  DO(nMinPeakPhyDef) DO(nMaxPeakPhyDef) DO(nMinPeakMagicDef) DO(nMaxPeakMagicDef) \
  DO(nMinPeakDaoDef) DO(nMaxPeakDaoDef) \
  DO(nPeakQnDamageUp) DO(nPeakQnDamageDown) DO(nPeakPvPQnDamageUp) DO(nPeakPvPQnDamageDown)
// clang-format on

struct HeroAttributes {
#define FIELD(name) double name = 0;
  EVERY_HERO_ATTRIBUTE(FIELD)
#undef FIELD
  std::map<int, std::int64_t> arrAttr;  // the others, by AffixexToAttrType
};
