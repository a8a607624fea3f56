/*
 * Fills the page with the attributes of the hero or of a player he observes, and lets the hero buy
 * down his PK value. update() writes the summary, then has rows() walk the table `listed`, drop
 * what doesn't concern the class, and format the rest with valueOf() or forceOf(). Each row keeps
 * the key of its tip, which a tap turns into text. sellPk() runs apart from this: it opens a
 * dialog, previews the result for the chosen count and sends the request.
 */
#include "screens/role/attribute_page.h"

#include <cmath>

#include "base/globals.h"
#include "base/levels.h"
#include "base/random.h"
#include "base/screen.h"
#include "screens/dialogs.h"
#include "screens/kit/tip_box.h"
#include "screens/role/attribute_tips.h"
#include "state/attribute_kinds.h"
#include "state/brewing.h"
#include "state/cultivation.h"
#include "state/function_gate.h"
#include "state/observed.h"
#include "state/pk.h"
#include "world/roles.h"

namespace {

constexpr int warrior = 0, mage = 1, taoist = 2;

// The attributes that the page lists, in this order. `id` is for the row's tip. `pattern` is the number of the battle pattern
// that gives this force; 0: it is an ordinary attribute.
struct Listed {
  // With a `pattern`, `type` holds a class instead of an attribute type: {23, mage, 3} shows the
  // force of pattern 3 to mages only.
  int id, type, pattern = 0;
};
constexpr Listed listed[] = {
    {1, ATAT_HP},
    {2, ATAT_MP},
    {3, ATAT_HEART},
    {38, ATAT_RATIO},
    {31, ATAT_DAODAO_QIEGE},
    {70, ATAT_EPPAT_WEISHE},
    {71, ATAT_EPPAT_PHY_ATTACK_MAX},
    {72, ATAT_EPPAT_MAGIC_ATTACK_MAX},
    {73, ATAT_EPPAT_DAO_ATTACK_MAX},
    {4, ATAT_PHYDC_MAX},
    {4, ATAT_MAGICDC_MAX},
    {4, ATAT_DAODC_MAX},
    {74, ATAT_EPPAT_PHY_DEFENSE_MAX},
    {75, ATAT_EPPAT_MAGIC_DEFENSE_MAX},
    {76, ATAT_EPPAT_DAO_DEFENSE_MAX},
    {5, ATAT_PHYDEF_MAX},
    {6, ATAT_MAGICDEF_MAX},
    {7, ATAT_DAODEF_MAX},
    {8, ATAT_NICE},
    {9, ATAT_JUCK},
    {10, ATAT_BIGHIT},
    {11, ATAT_RENXING},
    {32, ATAT_FANGMABI_MONSTER},
    {33, ATAT_FANGMABI_PLAYER},
    {34, ATAT_BINGDONG},
    {35, ATAT_POFUHUO},
    {36, ATAT_JINYAOSHUI},
    {37, ATAT_POHUSHEN},
    {39, ATAT_CHENMO},
    {81, ATAT_QIEGE},
    {82, ATAT_QIEGE_DIKANG},
    {83, ATAT_QIEGE_JIASHANG},
    {84, ATAT_QIEGE_JIANSHANG},
    {12, ATAT_PHYPENETRATE},
    {12, ATAT_MAGICPENETRATE},
    {12, ATAT_DAOPENETRATE},
    {13, ATAT_PHYPENETRATEPERCENT},
    {13, ATAT_MAGICPENETRATEPERCENT},
    {13, ATAT_DAOPENETRATEPERCENT},
    {14, ATAT_PENETRATEDEF},
    {77, ATAT_EPPAT_DAMAGEUP},
    {78, ATAT_EPPAT_REDUCEDAMAGE},
    {79, ATAT_EPPAT_PVP_DAMAGEUP},
    {80, ATAT_EPPAT_PVP_REDUCEDAMAGE},
    {15, ATAT_DAMAGEUP},
    {16, ATAT_DAMAGEDOWN},
    {17, ATAT_PK_DAMAGEUP},
    {18, ATAT_PK_DAMAGEDOWN},
    {19, ATAT_REAL},
    {20, ATAT_SHURAGUARD},
    {21, ATAT_LUCK},
    {22, ATAT_WARD},
    {23, warrior, 1},
    {23, taoist, 2},
    {23, mage, 3},
    {24, ATAT_ZHANHUN},
    {25, ATAT_WUXING},
    {26, ATAT_HOLYWARD},
    {27, ATAT_HOLYLUCK},
    {28, ATAT_PHY_DAMAGEDOWN},
    {29, ATAT_MAGIC_DAMAGEDOWN},
    {30, ATAT_DAO_DAMAGEDOWN},
};

std::string percent(double value, int digits) {
  char text[64];
  std::snprintf(text, sizeof text, "%.*f%%", digits, value);
  return text;
}

// The tests go from special to general. A kind with `least` is a range such as "10 - 25", written
// without spaces from ATAT_EPPAT_WEISHE upwards. Percentages get two decimals if `kind.value` is
// set, otherwise one: 12.50% or 12.5%. Other numbers lose their sign, apart from three types;
// negative luck needs none, because rows() names it 诅咒.
std::string valueOf(const AttributeKind& kind, const HeroRecord& hero) {
  const double value = kind.of(hero);
  if (kind.least) return numberText(hero.*kind.least) + (kind.type >= ATAT_EPPAT_WEISHE ? "-" : " - ") + numberText(value);
  if (kind.type == ATAT_RATIO) return numberText(value) + "%";
  if (kind.percent) return percent(value, kind.value ? 2 : 1);
  const bool signless = kind.type != ATAT_HEART && kind.type != ATAT_REAL && kind.type != ATAT_SHURAGUARD;
  return numberText(signless ? std::abs(value) : value);
}

std::string forceOf(int pattern, const Levels& patterns) {
  // Patterns count from 1 in `listed` but from 0 in the rules. One that has no entry in `patterns`
  // shows the value of step 0.
  const int place = pattern - 1;
  const auto steps = patterns.find(place);
  const int reached = steps == patterns.end() ? 0 : battlePatterns.known(place, steps->second);
  return battlePatterns.rules.row(place, reached)["前端属性值"];
}

struct Shown {
  int tip;
  std::string_view name;
  std::string value;
};

std::vector<Shown> rows(const HeroRecord& hero, bool observed) {
  const Levels& patterns = observed ? OtherInfo->patterns : levelsOf(battlePatterns.rules.function);
  std::vector<Shown> rows;
  constexpr const char* forces[] = {"武力", "魔力", "道力"};
  for (const auto& [id, type, pattern] : listed) {
    const int tip = attributeTipKey(id, hero.job);
    if (pattern) {
      // The class also indexes `forces`, so it must be 0 to 2.
      if (type == hero.job) rows.push_back({tip, forces[hero.job], forceOf(pattern, patterns)});
      continue;
    }
    const AttributeKind& kind = attributeKind(type);
    // A negative `job` marks a kind that all classes see.
    if (kind.job >= 0 && kind.job != hero.job) continue;
    // Luck from -9 to 9 is listed; at 10 or -10 the row is left out.
    if (type == ATAT_LUCK && std::abs(hero.nLucky) > 9) continue;
    rows.push_back({tip, type == ATAT_LUCK && hero.nLucky < 0 ? "诅咒" : kind.name, valueOf(kind, hero)});
  }
  return rows;
}

class AttributeRow : public Row<Shown> {
 public:
  AttributeRow() : Row("角色属性label") {
    // Reads the entry at the tap, so the tip belongs to what the row shows then.
    root().onTap([this] { showTipBeside(&root(), attributeTip(entry().tip), 480); });
  }
  void draw(const Shown& shown) override {
    write("attribute", shown.name);
    write("value", shown.value);
  }
};

std::string pkText(int value) {
  const std::string_view colour = value < 800 ? COLOR_RICH::White : value < 2400 ? COLOR_RICH::Yellow : COLOR_RICH::Red;
  return markup(23, colour, std::to_string(value));
}

}  // namespace

AttributePage::AttributePage(Of who) : Widgets("角色面板1"), who(who) {
  onTap("clear pk", [this] { sellPk(); });
  onTap("pk", [this] { showTipBeside(widget("pk value"), attributeTip(pkTip), 480); });
  update();
}

const HeroRecord& AttributePage::shownHero() const { return who == ofObserved ? OtherInfo->hero : *PlayerPool.getHero(); }

void AttributePage::update() {
  const HeroRecord* const hero = &shownHero();
  write("level",
        hero->peaklevel > 0 ? "巅峰" + std::to_string(hero->peaklevel) : ReincarnationInfo.getShowLv(hero->dwLevel).text + "级");
  write("pk value", std::to_string(hero->pkValue));
  write("guild", hero->szClanName.empty() ? "无" : plainText(hero->szClanName));
  write("fight power", std::to_string(hero->nFighting));
  // These two values are the hero's own whatever `who` is, which is why the wines are shown on his
  // page only.
  write("wine", std::to_string(SevenSoulInfo->curwinemax));
  write("drunk", std::to_string(SevenSoulInfo->curdrunkval));
  showIf(who == ofHero && hero->dwLevel >= globalValue(Global::pkCleansingLevel), "clear pk");
  showIf(who == ofHero && hero->dwLevel >= FunctionOpen.GetFunctionOpenLevel(features::drunkDream), "wines");
  list("attributes").renew<AttributeRow>(rows(shownHero(), who == ofObserved), {.gap = 8});
}

std::string AttributePage::anyTip() const {
  const std::vector<Shown> shown = rows(shownHero(), who == ofObserved);
  return attributeTip(anyOf(shown).tip);
}

void AttributePage::sellPk() const {
  // The lower bound of 1 keeps the division in `needed` valid if the global value is 0.
  const int unit = std::max<int>(1, globalValue(Global::pkValuePerCleansing));
  const std::int64_t price = globalValue(Global::pkCleansingPrice);
  // Rounds up, since a remainder costs a whole unit: a PK value of 250 with a unit of 100 needs 3.
  // It reads the hero afresh at each call, and a negative value counts as 0.
  const auto needed = [unit] {
    const int value = std::max(PlayerPool.getHero()->pkValue, 0);
    return value / unit + (value % unit > 0);
  };
  const int most = needed();
  if (!most) return PushMsg("您当前PK值为0,不需要再降低了");
  // The callback needs the dialog, which exists only once UI_CommonBuyTipBox() has returned. The
  // shared pointer gives it a place that is filled in afterwards.
  const auto dialog = std::make_shared<NodeRef>();
  const auto compare = [unit, dialog](int count) {
    const int now = PlayerPool.getHero()->pkValue;
    const auto write = [&](Tag tag, const std::string& text) { (*dialog)->find<Label>(tag)->write(text); };
    write("caption now", "当前拥有PK值");
    write("caption then", "清除后的PK值");
    write("value now", pkText(now));
    // The 64-bit product can't overflow with a large count. The last unit may exceed what is left:
    // 250 - 3 * 100 gives 0, not -50.
    write("value then", pkText(static_cast<int>(std::max<std::int64_t>(0, now - std::int64_t{count} * unit))));
  };
  *dialog = UI_CommonBuyTipBox("", {.maxCount = most,
                                    .unitCost = price,
                                    .onOk =
                                        [needed](int count) {
                                          // The PK value also falls with time, while the dialog is open.
                                          count = std::min(count, needed());
                                          if (count > 0) send_msg_20_134(count);
                                        },
                                    .onChange = compare,
                                    .defaultCount = most});
  if (!*dialog) return;
  // Fills in the captions and the values for the preselected count before the dialog appears.
  compare(most);
  PushUI(*dialog);
}
