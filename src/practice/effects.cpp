/*
 * Turns the worded effects of passives into attributes that can be added up. One sum covers what
 * the player learns piece by piece; the larger one starts from it and adds brought skills, cards,
 * worn items and the peak awakening. Texts go through promisedBy, which takes a number from the
 * words, then looks for the name of a skill and, failing that, for a phrase in `meanings`. No sum
 * is kept between calls, so each call reads the character's present levels afresh.
 */
#include "practice/effects.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <set>

#include "base/classes.h"
#include "base/text.h"
#include "engine/from_files.h"
#include "practice/accounts.h"
#include "practice/growing.h"
#include "state/attribute_kinds.h"
#include "state/cards.h"
#include "state/companions.h"
#include "state/cultivation.h"
#include "state/king_equipment.h"
#include "state/king_forging.h"
#include "state/peak.h"
#include "state/protection.h"
#include "state/skills.h"
#include "state/talents.h"

namespace {

// The words by which passives and statuses name an attribute. The first ones that fit count.
constexpr struct {
  // A phrase must stand before a shorter one that it contains. "受到的暴击伤害" contains "暴击伤害", so with
  // these two rows swapped, words about critical damage taken would raise the critical damage
  // dealt.
  std::string_view words;
  int attribute;
} meanings[] = {{"受到的暴击伤害", ATAT_CRITICALWARD},
                {"暴击伤害", ATAT_BIGHITDAMAGE},
                {"暴击时的伤害", ATAT_BIGHITDAMAGE},
                {"怒气技能伤害", ATAT_ANGERDAMAGE},
                {"BOSS的伤害", againstBosses},
                {"对怪物的伤害", ATAT_DAMAGEUPMONSTER},
                {"受到怪物的伤害", ATAT_PVE_DAMAGEDOWN},
                {"对玩家的伤害", ATAT_PK_DAMAGEUP},
                {"玩家的伤害降低", ATAT_PK_DAMAGEDOWN},
                {"巅峰等级低于自己", ATAT_EPPAT_WEISHE},
                {"等级低于自己", againstWeaker},
                {"受到的物理伤害", ATAT_PHY_DAMAGEDOWN},
                {"受到的魔法伤害", ATAT_MAGIC_DAMAGEDOWN},
                {"受到的道术伤害", ATAT_DAO_DAMAGEDOWN},
                {"受到的伤害", ATAT_DAMAGEDOWN},
                {"真实伤害", ATAT_REAL},
                {"灼烧伤害", ATAT_DAMAGEUP},
                {"双倍伤害", ATAT_BIGHIT},
                {"双倍掉落", ATAT_LOOT},
                {"金币收获", ATAT_GOLD},
                {"经验提升", ATAT_EXPERIENCE},
                {"无视目标", piercing},
                {"防御提升", shareOfDefence},
                {"攻击速度", ATAT_ATTACKSPEED},
                {"再次出手", ATAT_ATTACKSPEED},
                {"攻击提", ATAT_DAMAGEUP},
                {"生命上限", shareOfLife},
                {"致命伤害", lastStand},
                {"抵挡全部伤害", ATAT_JUCK},
                {"敏捷", ATAT_JUCK},
                {"韧性", ATAT_RENXING},
                {"生命低于30%时", recoveryInNeed},
                {"恢复", recovery}};

// The names of the skills that heroes learn, with their ids.
FromFiles skillNames(+[] {
  // Skills without a name are left out: an empty name is found in every text, so promisedBy would
  // take all words to be about that skill.
  std::vector<std::pair<std::string, int>> names;
  for (const int job : {0, 1, 2})
    for (const int id : skillsOf(job))
      if (const std::string_view name = shownName(skill_table_index(id, 1)["技能名称ID|SkillNameID"]); !name.empty())
        names.emplace_back(name, id);
  return names;
});

bool says(std::string_view words, std::string_view part) { return words.find(part) != words.npos; }

// The skills that features bring, by id. A feature may bring a skill several times; its highest level counts.
std::map<int, int> broughtSkills(const PracticeCharacter& character) {
  std::map<int, int> skills;
  const auto bring = [&skills](int id, int level) { skills[id] = std::max(skills[id], level); };
  for (const auto& [id, level] : skillsOfMeridians(character.job, levelAt(levelsIn(character, meridians), 0))) bring(id, level);
  // Every step reached keeps its skill, so all steps from 1 are read, not just the latest one.
  for (int step = 1; step <= levelAt(levelsIn(character, reincarnation), 0); ++step)
    if (const Pieces skill = Split(mydb_zhuansheng_tbl[step]["转生技能"], "|"); skill.size() == 2) bring(skill[0], skill[1]);
  for (int talent = 1; talent <= allTalents; ++talent)
    if (const int level = levelAt(levelsIn(character, godWeapon), talent))
      bring(talentRow(character.job, talent, level)["对应技能"], level);
  // One field can hold several skills: "12_3|15_1" would bring skill 12 at level 3 and skill 15 at
  // level 1.
  for (const auto& [position, level] : levelsIn(character, divineProtection))
    for (const Cell entry : Split(divineProtection.rules.row(position, level)["技能"], "|"))
      if (const Pieces skill = Split(entry, "_"); skill.size() == 2) bring(skill[0], skill[1]);
  return skills;
}

// Affixes of awakened equipment: weapons and jewellery strike harder, armour protects better. Higher grades have better ones.
Attributes ofAwakening(const ItemRecord& worn) {
  if (!worn._Parm8) return {};
  constexpr int ofLevel = 10;  // 0.1 %
  const bool isArmour = mydb_item_equip_tbl[worn.dwBaseID]["装备部位|nEquipPos"] >= EQUIP_POS_SUIT;
  // In hundredths of a percent: level 3 on a weapon of grade 2 gives 10 * 3 * 2 = 60, which is 0.6
  // % more damage.
  return {{isArmour ? ATAT_DAMAGEDOWN : ATAT_DAMAGEUP, ofLevel * worn._Parm8 * kingGrade(worn.dwBaseID)}};
}

}  // namespace

// Finds the last `unit` and walks back over digits and dots, so the number has to touch the unit.
// With "%", "生命低于30%时恢复2%" gives 2, not 30.
double numberBefore(std::string_view unit, std::string_view words) {
  // If the number opens the text, `before` is npos, and `before + 1` wraps round to 0, the start
  // of the text.
  const std::size_t end = words.rfind(unit), before = words.find_last_not_of("0123456789.", end - 1);
  return end == words.npos ? 0 : std::atof(std::string(words.substr(before + 1, end - before - 1)).c_str());
}

// One text yields at most one attribute. Names of skills are tried before the general phrases,
// because a text about a skill may also contain such a phrase.
Attributes promisedBy(std::string_view words) {
  if (words.empty()) return {};
  const bool isRate = says(words, "%");
  // Rates become hundredths of a percent, points stay as they are: "12.5%" gives 1250, "30点" gives
  // 30.
  const double number = numberBefore(isRate ? "%" : "点", words) * (isRate ? 100 : 1);
  for (const auto& [name, id] : *skillNames)
    if (says(words, name)) return {{id, std::llround(number)}};
  const auto meant = std::ranges::find_if(meanings, [=](const auto& meaning) { return says(words, meaning.words); });
  if (meant == std::end(meanings) || number == 0) return {};
  // Recovery is spread over its interval: 1 % every 5 seconds gives 100 / 5 = 20 a second. Words
  // without a number of seconds count as one second, which also avoids a division by zero.
  const double seconds = meant->attribute == recovery ? std::max(1., numberBefore("秒", words)) : 1;
  return {{meant->attribute, std::llround(number / seconds)}};
}

Attributes ofLearntPassives(const PracticeCharacter& character) {
  Attributes sum;
  const Levels &ofPartner = levelsIn(character, partner), &forged = levelsIn(character, kingForging);
  for (int slot = 0; slot < partnerSkillSlots; ++slot)
    sum += promisedBy(
        huobanskill_tbl_index(levelAt(ofPartner, skillPlace + slot), levelAt(ofPartner, skillLevelPlace + slot))["技能描述"]);
  std::set<int> affixes;  // the same affix on several positions counts once
  for (int position = 0; position < kingForging.rules.places; ++position)
    for (int line = 0; line < affixLines(); ++line) affixes.insert(levelAt(forged, affixPlace(position, line)));
  for (const int affix : affixes) sum += promisedBy(mydb_duanzaoskill_tbl[affix]["描述"]);
  // The level saved under a skill's id is the id of the seal chosen for it, so only the row with
  // that very seal counts.
  for (const TableRow& seal : sealsOf(character.job))
    if (levelAt(levelsIn(character, "seals"), seal["技能ID"]) == seal["符印ID"]) sum += promisedBy(seal["符印1描述"]);
  return sum;
}

// Starts from the learnt passives, so a caller that adds both sums would count those twice.
Attributes ofPassives(const PracticeCharacter& character) {
  Attributes sum = ofLearntPassives(character);
  for (const auto& [id, level] : broughtSkills(character))
    sum += promisedBy(skill_table_index(id, level)["技能文字说明ID|DescID"]);
  for (const auto& [card, level] : levelsIn(character, cards))
    if (level > 0) sum += promisedBy(cards.rules.row(card, level)["特殊属性描述"]);
  for (const auto& [id, item] : character.items)
    if (isWorn(item)) {
      sum += promisedBy(mydb_item_base_tbl[item.dwBaseID]["特殊效果描述|specialeffects"]);
      sum += ofAwakening(item);
    }
  // The first star of the peak awakening strengthens one skill of each class.
  const TableRow star = peakAwakening.rules.row(0, levelAt(levelsIn(character, peakAwakening), 0));
  const std::string_view strengthened = star[columnOfClass("战士技能名称", character.job)].text();
  // Unlike promisedBy, which stops at the first name that fits, this strengthens each id that
  // bears the name exactly.
  for (const auto& [name, id] : *skillNames)
    if (name == strengthened) sum[id] += star["技能伤害"].integer();
  return sum;
}
