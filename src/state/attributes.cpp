/*
 * Reads attribute lists from table texts, adds them up, formats their values and weighs them into
 * a fight power. One constant table of kinds stands behind names, percent signs and worths, and
 * lookups by type go through attributeKind(). A type that this table lacks therefore has an empty
 * name, shows as a plain number and adds no power. Texts become maps in getAttrsByStr(), += joins
 * such maps, and powerFor() reduces one to a single number for a class. The overloads without a
 * class take the job of the present hero at each call.
 */
#include "state/attributes.h"

#include <algorithm>

#include "base/classes.h"
#include "base/text.h"
#include "state/attribute_kinds.h"
#include "world/roles.h"

namespace {

using H = HeroAttributes;
// powerFor() compares these numbers with a job, so they have to agree with the values of
// HeroRecord::job.
constexpr int warrior = 0, mage = 1, taoist = 2;
constexpr bool percent = true;

// The number after the name is the power for one raw unit. Percent kinds count hundredths of a
// percent, so a worth of 3 gives 300 power for a full 1%. A row without a member is looked up in
// arrAttr by of(), except for life and mana, which have their own branches there. Keep each type
// to a single row, because a lookup stops at the first match.
constexpr AttributeKind kinds[] = {
    {ATAT_HEART, "心法", 0.1, false, &H::xinfamax},
    {ATAT_ATTACKSPEED, "攻击速度", 3, percent},
    {ATAT_MP, "法力", 0.05},
    {ATAT_HP, "生命", 0.1},
    {ATAT_PHYDC_MAX, "物理攻击", 2, false, &H::nMaxPhyAtt, &H::nMinPhyAtt, warrior},
    {ATAT_MAGICDC_MAX, "魔法攻击", 2, false, &H::nMaxMagicAtt, &H::nMinMagicAtt, mage},
    {ATAT_DAODC_MAX, "道术攻击", 2, false, &H::nMaxDaoAtt, &H::nMinDaoAtt, taoist},
    {ATAT_PHYDEF_MAX, "物理防御", 1.5, false, &H::nMaxPhyDef, &H::nMinPhyDef},
    {ATAT_MAGICDEF_MAX, "魔法防御", 1.5, false, &H::nMaxMagicDef, &H::nMinMagicDef},
    {ATAT_DAODEF_MAX, "道术防御", 1.5, false, &H::nMaxDaoDef, &H::nMinDaoDef},
    {ATAT_NICE, "准确", 3, percent, &H::nNicetyRate},
    {ATAT_JUCK, "敏捷", 3, percent, &H::nJuckRate},
    {ATAT_BIGHIT, "暴击", 4, percent, &H::bigHitRate},
    {ATAT_BIGHITDAMAGE, "暴击伤害", 4, percent},
    {ATAT_RENXING, "韧性", 4, percent, &H::RenXingRate},
    {ATAT_CRITICALWARD, "抗暴减伤", 4, percent},
    {ATAT_DAMAGEUPMONSTER, "对怪伤害", 5, percent},
    {ATAT_DAMAGEUP, "伤害加深", 6, percent, &H::DamageUpPercent},
    {ATAT_DAMAGEDOWN, "伤害减免", 6, percent, &H::DamageReducePercent},
    {ATAT_REAL, "神圣伤害", 5, false, &H::realDamageAttr},
    {ATAT_ANGERDAMAGE, "怒气伤害", 4, percent},
    {ATAT_LUCK, "幸运", 500, false, &H::nLucky},
    {ATAT_WARD, "守护", 400, false, &H::nWard},
    {ATAT_PK_DAMAGEUP, "PK加伤", 6, percent, &H::nPKdamageAdd},
    {ATAT_EXPERIENCE, "经验加成", 3, percent},
    {ATAT_GOLD, "金币加成", 3, percent},
    {ATAT_LOOT, "爆率加成", 3, percent},
    {ATAT_PK_DAMAGEDOWN, "PK减伤", 6, percent, &H::pkdamageReduce},
    {ATAT_PVE_DAMAGEDOWN, "对怪减伤", 5, percent},
    {ATAT_SHURAGUARD, "修罗之力", 5, false, &H::nShuraguard},
    {ATAT_ZHANHUN, "战魂", 5, false, &H::nZhanHun},
    {ATAT_WUXING, "五行之力", 5, false, &H::nWuXing},
    {ATAT_PHYPENETRATE, "物防破甲", 2, false, &H::nPhyPenetrate, nullptr, warrior},
    {ATAT_MAGICPENETRATE, "魔防破甲", 2, false, &H::nMagicPenetrate, nullptr, mage},
    {ATAT_DAOPENETRATE, "道防破甲", 2, false, &H::nDaoPenetrate, nullptr, taoist},
    {ATAT_PHYPENETRATEPERCENT, "物防穿透", 6, percent, &H::nPhyPenetratePercent, nullptr, warrior},
    {ATAT_MAGICPENETRATEPERCENT, "魔防穿透", 6, percent, &H::nMagicPenetratePercent, nullptr, mage},
    {ATAT_DAOPENETRATEPERCENT, "道防穿透", 6, percent, &H::nDaoPenetratePercent, nullptr, taoist},
    {ATAT_HOLYWARD, "幸运诅咒", 5, percent, &H::nHolyward},
    {ATAT_HOLYLUCK, "守护诅咒", 5, percent, &H::nHolylucky},
    {ATAT_PENETRATEDEF, "穿透抵抗", 6, percent, &H::nPenetratedefPercent},
    {ATAT_EPPAT_WEISHE, "巅峰威慑", 6, percent, &H::nPeakWeishe},
    {ATAT_EPPAT_PHY_ATTACK_MAX, "巅峰物理攻击", 4, false, &H::nMaxPeakPhyAttack, &H::nMinPeakPhyAttack, warrior},
    {ATAT_EPPAT_MAGIC_ATTACK_MAX, "巅峰魔法攻击", 4, false, &H::nMaxPeakMagicAttack, &H::nMinPeakMagicAttack, mage},
    {ATAT_EPPAT_DAO_ATTACK_MAX, "巅峰道术攻击", 4, false, &H::nMaxPeakDaoAttack, &H::nMinPeakDaoAttack, taoist},
    {ATAT_EPPAT_PHY_DEFENSE_MAX, "巅峰物理防御", 3, false, &H::nMaxPeakPhyDef, &H::nMinPeakPhyDef},
    {ATAT_EPPAT_MAGIC_DEFENSE_MAX, "巅峰魔法防御", 3, false, &H::nMaxPeakMagicDef, &H::nMinPeakMagicDef},
    {ATAT_EPPAT_DAO_DEFENSE_MAX, "巅峰道术防御", 3, false, &H::nMaxPeakDaoDef, &H::nMinPeakDaoDef},
    {ATAT_EPPAT_DAMAGEUP, "全能伤害提升", 8, percent, &H::nPeakQnDamageUp},
    {ATAT_EPPAT_REDUCEDAMAGE, "全能伤害减免", 8, percent, &H::nPeakQnDamageDown},
    {ATAT_EPPAT_PVP_DAMAGEUP, "全能PK加伤", 8, percent, &H::nPeakPvPQnDamageUp},
    {ATAT_EPPAT_PVP_REDUCEDAMAGE, "全能PK减伤", 8, percent, &H::nPeakPvPQnDamageDown},
    {ATAT_QIEGE, "切割", 5, percent, &H::nQiege},
    {ATAT_QIEGE_DIKANG, "切割抵抗", 5, percent, &H::nQiegeDikang},
    {ATAT_QIEGE_JIASHANG, "切割加伤", 5, percent, &H::nQiegeJiashang},
    {ATAT_QIEGE_JIANSHANG, "切割减伤", 5, percent, &H::nQiegeJianshang},
    {ATAT_PHY_DAMAGEDOWN, "物理伤害减免", 5, percent, &H::nPhysicalDamageDefPer},
    {ATAT_MAGIC_DAMAGEDOWN, "魔法伤害减免", 5, percent, &H::nMagicalDamageDefPer},
    {ATAT_DAO_DAMAGEDOWN, "道术伤害减免", 5, percent, &H::nDaoDamageDefPer},
    {ATAT_CHENMO, "静默", 5, percent},
    {ATAT_FANGMABI_MONSTER, "仙·防麻", 5, percent},
    {ATAT_FANGMABI_PLAYER, "神·防麻", 5, percent},
    {ATAT_POHUSHEN, "破护身", 5, percent},
    {ATAT_POFUHUO, "破复活", 5, percent},
    {ATAT_BINGDONG, "冰冻", 5, percent},
    {ATAT_JINYAOSHUI, "禁回血", 5, percent},
    {ATAT_RATIO, "爆率", 3, percent},
    {ATAT_DAODAO_QIEGE, "刀刀切割", 5},
};

}  // namespace

std::span<const AttributeKind> everyAttribute() { return kinds; }
// Returns a static placeholder for an unlisted type, so callers needn't test the result. Its worth
// of 0 keeps such types out of the fight power.
const AttributeKind& attributeKind(int type) {
  static constexpr AttributeKind unknown{0, "", 0};
  const auto found = std::ranges::find(kinds, type, &AttributeKind::type);
  return found == std::end(kinds) ? unknown : *found;
}

// Life and mana come first because their rows name no member and would otherwise be sought in
// arrAttr. A member's value is returned as it stands, even for percent kinds. Only values from
// arrAttr are divided, so 350 there becomes 3.5 for a percent kind.
double AttributeKind::of(const HeroRecord& hero) const {
  if (type == ATAT_HP) return hero.dwMaxHP;
  if (type == ATAT_MP) return hero.dwMaxMP;
  if (value) return hero.*value;
  const auto told = hero.arrAttr.find(type);
  if (told == hero.arrAttr.end()) return 0;
  return percent ? static_cast<double>(told->second) / 100 : static_cast<double>(told->second);
}

// A type that occurs twice is summed: "5-120|4-800|5-30" gives 150 for type 5 and 800 for type 4.
// Entries without a dash after their first character are skipped, so an empty text gives an empty
// map.
Attributes getAttrsByStr(std::string_view text) {
  Attributes read;
  for (const Cell entry : Split(text, "|"))
    if (const std::size_t dash = entry.find('-', 1); dash != entry.npos)  // the value may be below 0: "22--3"
      read[Cell(entry.substr(0, dash))] += Cell(entry.substr(dash + 1)).integer();
  return read;
}

Attributes classAttributes(const TableRow& row) { return classAttributes(row, PlayerPool.getHero()->job); }
// The warrior's column name stands for all three here; columnOfClass() picks the one that belongs
// to `job`.
Attributes classAttributes(const TableRow& row, int job) { return getAttrsByStr(row[columnOfClass("战士属性", job)]); }

// Types that `sum` lacks start at 0, so adding 5-30 and 4-800 to 5-120 gives 5-150 and 4-800.
Attributes& operator+=(Attributes& sum, const Attributes& more) {
  for (const auto& [type, value] : more) sum[type] += value;
  return sum;
}

std::string_view AttributeNames::operator[](int type) const { return attributeKind(type).name; }
bool needShowPercent(int type) { return attributeKind(type).percent; }

// The division is done in floating point, since an integer division would turn 350 into 3% instead
// of 3.5%.
std::string FormatAttrVal(int type, std::int64_t value) {
  return needShowPercent(type) ? numberText(static_cast<double>(value) / 100) + "%" : std::to_string(value);
}

std::int64_t calculateAttackByAttrs(const Attributes& values) { return powerFor(PlayerPool.getHero()->job, values); }
// Attributes of another class are left out. For a warrior, 120 physical attack, 800 life and 50
// magic attack give 120 * 2 + 800 * 0.1 = 320, because the magic attack counts for mages only.
std::int64_t powerFor(int job, const Attributes& values) {
  double power = 0;
  for (const auto& [type, value] : values)
    if (const AttributeKind& kind = attributeKind(type); kind.job < 0 || kind.job == job)
      power += kind.worth * static_cast<double>(value);
  // The fraction is cut off only after summing: 5 life and 10 mana are worth 0.5 each and give 1
  // together, not 0.
  return static_cast<std::int64_t>(power);
}
