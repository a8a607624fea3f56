#include "screens/role/attribute_page.h"

#include <cmath>

#include "base/function_gate.h"
#include "base/levels.h"
#include "base/random.h"
#include "base/roles.h"
#include "base/screen.h"
#include "screens/dialogs.h"
#include "screens/kit/tip_box.h"
#include "screens/role/attribute_tips.h"
#include "state/brewing.h"
#include "state/cultivation.h"
#include "state/observed.h"
#include "state/pk.h"

namespace {

constexpr int level = 1520, pkValue = 18750, clearPk = 4923, wineRow = 2, wine = 16142, drunk = 9137;
constexpr int guild = 54390, fightPower = 27660, attributes = 55390;
constexpr int pkArea = 66;
constexpr int drunkDream = 108;  // function id

enum class Form {
  plain,
  magnitude,  // without its sign
  percent,
  range,
  tightRange,
  number,  // by its type; the next two are hundredths of a percent
  tenths,
  shortest,
  life,
  mana,
  luck,
  pattern
};
enum Job { warrior, mage, taoist, any };

struct Attribute {
  using Field = double HeroAttributes::*;
  constexpr Attribute(int id, std::string_view name, Form form, Field value = nullptr, Job job = any)
      : Attribute(id, name, form, value, nullptr, job) {}
  constexpr Attribute(int id, std::string_view name, Form form, Field least, Field most, Job job = any)
      : id(id), name(name), form(form), value(least), most(most), job(job) {}
  constexpr Attribute(int id, std::string_view name, Form form, int type, Job job = any)
      : id(id), name(name), form(form), type(type), job(job) {}

  int id;  // names its tip
  std::string_view name;
  Form form;
  Field value = nullptr, most = nullptr;
  int type = 0;
  Job job;
};

using H = HeroAttributes;
constexpr Attribute every[] = {
    {1, "生命", Form::life},
    {2, "法力", Form::mana},
    {3, "心法", Form::plain, &H::xinfamax},
    {38, "爆率", Form::shortest, ATAT_RATIO},
    {31, "刀刀切割", Form::number, ATAT_DAODAO_QIEGE},
    {70, "巅峰威慑", Form::percent, &H::nPeakWeishe},
    {71, "巅峰物理攻击", Form::tightRange, &H::nMinPeakPhyAttack, &H::nMaxPeakPhyAttack, warrior},
    {72, "巅峰魔法攻击", Form::tightRange, &H::nMinPeakMagicAttack, &H::nMaxPeakMagicAttack, mage},
    {73, "巅峰道术攻击", Form::tightRange, &H::nMinPeakDaoAttack, &H::nMaxPeakDaoAttack, taoist},
    {4, "物理攻击", Form::range, &H::nMinPhyAtt, &H::nMaxPhyAtt, warrior},
    {4, "魔法攻击", Form::range, &H::nMinMagicAtt, &H::nMaxMagicAtt, mage},
    {4, "道术攻击", Form::range, &H::nMinDaoAtt, &H::nMaxDaoAtt, taoist},
    {74, "巅峰物理防御", Form::tightRange, &H::nMinPeakPhyDef, &H::nMaxPeakPhyDef},
    {75, "巅峰魔法防御", Form::tightRange, &H::nMinPeakMagicDef, &H::nMaxPeakMagicDef},
    {76, "巅峰道术防御", Form::tightRange, &H::nMinPeakDaoDef, &H::nMaxPeakDaoDef},
    {5, "物理防御", Form::range, &H::nMinPhyDef, &H::nMaxPhyDef},
    {6, "魔法防御", Form::range, &H::nMinMagicDef, &H::nMaxMagicDef},
    {7, "道术防御", Form::range, &H::nMinDaoDef, &H::nMaxDaoDef},
    {8, "准确", Form::percent, &H::nNicetyRate},
    {9, "敏捷", Form::percent, &H::nJuckRate},
    {10, "暴击", Form::percent, &H::bigHitRate},
    {11, "韧性", Form::percent, &H::RenXingRate},
    {32, "仙·防麻", Form::tenths, ATAT_FANGMABI_MONSTER},
    {33, "神·防麻", Form::tenths, ATAT_FANGMABI_PLAYER},
    {34, "冰冻", Form::tenths, ATAT_BINGDONG},
    {35, "破复活", Form::tenths, ATAT_POFUHUO},
    {36, "禁回血", Form::tenths, ATAT_JINYAOSHUI},
    {37, "破护身", Form::tenths, ATAT_POHUSHEN},
    {39, "静默", Form::tenths, ATAT_CHENMO},
    {81, "切割", Form::percent, &H::nQiege},
    {82, "切割抵抗", Form::percent, &H::nQiegeDikang},
    {83, "切割加伤", Form::percent, &H::nQiegeJiashang},
    {84, "切割减伤", Form::percent, &H::nQiegeJianshang},
    {12, "物防破甲", Form::magnitude, &H::nPhyPenetrate, warrior},
    {12, "魔防破甲", Form::magnitude, &H::nMagicPenetrate, mage},
    {12, "道防破甲", Form::magnitude, &H::nDaoPenetrate, taoist},
    {13, "物防穿透", Form::percent, &H::nPhyPenetratePercent, warrior},
    {13, "魔防穿透", Form::percent, &H::nMagicPenetratePercent, mage},
    {13, "道防穿透", Form::percent, &H::nDaoPenetratePercent, taoist},
    {14, "穿透抵抗", Form::percent, &H::nPenetratedefPercent},
    {77, "全能伤害提升", Form::percent, &H::nPeakQnDamageUp},
    {78, "全能伤害减免", Form::percent, &H::nPeakQnDamageDown},
    {79, "全能PK加伤", Form::percent, &H::nPeakPvPQnDamageUp},
    {80, "全能PK减伤", Form::percent, &H::nPeakPvPQnDamageDown},
    {15, "伤害加深", Form::percent, &H::DamageUpPercent},
    {16, "伤害减免", Form::percent, &H::DamageReducePercent},
    {17, "PK加伤", Form::percent, &H::nPKdamageAdd},
    {18, "PK减伤", Form::percent, &H::pkdamageReduce},
    {19, "神圣伤害", Form::plain, &H::realDamageAttr},
    {20, "修罗之力", Form::plain, &H::nShuraguard},
    {21, "幸运", Form::luck, &H::nLucky},
    {22, "守护", Form::magnitude, &H::nWard},
    {23, "武力", Form::pattern, 1, warrior},
    {23, "魔力", Form::pattern, 3, mage},
    {23, "道力", Form::pattern, 2, taoist},
    {24, "战魂", Form::magnitude, &H::nZhanHun},
    {25, "五行之力", Form::magnitude, &H::nWuXing},
    {26, "幸运诅咒", Form::percent, &H::nHolyward},
    {27, "守护诅咒", Form::percent, &H::nHolylucky},
    {28, "物理伤害减免", Form::percent, &H::nPhysicalDamageDefPer},
    {29, "魔法伤害减免", Form::percent, &H::nMagicalDamageDefPer},
    {30, "道术伤害减免", Form::percent, &H::nDaoDamageDefPer},
};

std::string percent(double value, int digits) {
  char text[64];
  std::snprintf(text, sizeof text, "%.*f%%", digits, value);
  return text;
}

std::string valueOf(const Attribute& attribute, const HeroRecord& hero, const Levels& patterns) {
  const double value = attribute.value ? hero.*attribute.value : 0;
  const auto typed = [&] {
    const auto found = hero.arrAttr.find(attribute.type);
    return found == hero.arrAttr.end() ? 0. : static_cast<double>(found->second);
  };
  switch (attribute.form) {
    case Form::plain:
      return numberText(value);
    case Form::luck:
    case Form::magnitude:
      return numberText(std::abs(value));
    case Form::percent:
      return percent(value, 2);
    case Form::range:
      return numberText(value) + " - " + numberText(hero.*attribute.most);
    case Form::tightRange:
      return numberText(value) + "-" + numberText(hero.*attribute.most);
    case Form::number:
      return numberText(typed());
    case Form::tenths:
      return percent(typed() / 100, 1);
    case Form::shortest:
      return numberText(typed() / 100) + "%";
    case Form::life:
      return std::to_string(hero.dwMaxHP);
    case Form::mana:
      return std::to_string(hero.dwMaxMP);
    case Form::pattern: {
      const auto steps = patterns.find(attribute.type - 1);
      return battlePatterns.rules.row(attribute.type - 1,
                                      steps == patterns.end() ? 0 : steps->second)["前端属性值"];
    }
  }
  return "";
}

struct Shown {
  int tip;
  std::string_view name;
  std::string value;
};

std::vector<Shown> rows(const HeroRecord& hero, bool observed) {
  const Levels& patterns = observed ? OtherInfo->patterns : levelsOf(battlePatterns.rules.function);
  std::vector<Shown> rows;
  for (const Attribute& attribute : every) {
    if (attribute.job != any && attribute.job != hero.job) continue;
    const bool isLuck = attribute.form == Form::luck;
    if (isLuck && std::abs(hero.nLucky) > 9) continue;
    rows.push_back({attributeTipKey(attribute.id, hero.job),
                    isLuck && hero.nLucky < 0 ? "诅咒" : attribute.name, valueOf(attribute, hero, patterns)});
  }
  return rows;
}

class AttributeRow : public Row<Shown> {
 public:
  AttributeRow() : Row("角色属性label") {
    root().onTap([this] { showTip(&root(), attributeTip(entry().tip), 480); });
  }
  void draw(const Shown& shown) override {
    write(1, shown.name);
    write(29302, shown.value);
  }
};

std::string pkText(int value) {
  const std::string_view colour = value < 800    ? COLOR_RICH::White
                                  : value < 2400 ? COLOR_RICH::Yellow
                                                 : COLOR_RICH::Red;
  return markup(23, colour, std::to_string(value));
}

}  // namespace

AttributePage::AttributePage(Of who)
    : Widgets("角色面板1"),
      who(who),
      sellsPk(who == ofHero && PlayerPool.getHero()->dwLevel >= globalValue(548)) {
  onTap(clearPk, [this] { sellPk(); });
  onTap(pkArea, [this] { showTip(widget(pkValue), attributeTip(pkTip), 480); });
  showIf(sellsPk, clearPk);
  update();
}

const HeroRecord& AttributePage::shownHero() const {
  return who == ofObserved ? OtherInfo->hero : *PlayerPool.getHero();
}

void AttributePage::update() {
  const HeroRecord* const hero = &shownHero();
  write(level, hero->peaklevel > 0 ? "巅峰" + std::to_string(hero->peaklevel)
                                   : ReincarnationInfo.getShowLv(hero->dwLevel).text + "级");
  write(pkValue, std::to_string(hero->pkValue));
  write(guild, hero->szClanName.empty() ? "无" : plainText(hero->szClanName));
  write(fightPower, std::to_string(hero->nFighting));
  write(wine, std::to_string(SevenSoulInfo->curwinemax));
  write(drunk, std::to_string(SevenSoulInfo->curdrunkval));
  showIf(who == ofHero && hero->dwLevel >= FunctionOpen.GetFunctionOpenLevel(drunkDream), wineRow);
  list(attributes).renew<AttributeRow>(rows(shownHero(), who == ofObserved), {.gap = 8, .perLine = 2});
}

std::string AttributePage::anyTip() const {
  const std::vector<Shown> shown = rows(shownHero(), who == ofObserved);
  return attributeTip(anyOf(shown).tip);
}

void AttributePage::sellPk() const {
  const int value = PlayerPool.getHero()->pkValue, unit = std::max<int>(1, globalValue(443));
  const std::int64_t price = globalValue(442);
  if (value <= 0) return PushMsg("您当前PK值为0,不需要再降低了");
  const int most = value / unit + (value % unit > 0);
  const auto dialog = std::make_shared<NodeRef>();
  const auto compare = [unit, dialog](int count) {
    const int now = PlayerPool.getHero()->pkValue;
    const auto write = [&](int tag, const std::string& text) { (*dialog)->find<Label>(tag)->write(text); };
    write(8845, "当前拥有PK值");
    write(13774, "清除后的PK值");
    write(63017, pkText(now));
    write(46468, pkText(static_cast<int>(std::max<std::int64_t>(0, now - std::int64_t{count} * unit))));
  };
  *dialog = UI_CommonBuyTipBox("", {.maxCount = most,
                                    .unitCost = price,
                                    .onOk =
                                        [](int count) {
                                          if (count > 0) send_msg_20_134(count);
                                        },
                                    .onChange = compare,
                                    .defaultCount = most});
  if (!*dialog) return;
  compare(most);
  PushUI(*dialog);
}
