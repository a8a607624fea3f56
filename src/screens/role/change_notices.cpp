// Floats what the hero has just gained: his resources one after the other, his attributes all at once.
#include <algorithm>
#include <array>
#include <cmath>

#include "base/covered.h"
#include "base/map.h"
#include "base/roles.h"
#include "base/screen.h"
#include "base/server_clock.h"
#include "engine/label.h"
#include "state/attributes.h"
#include "state/items.h"
#include "state/resources.h"

namespace {

constexpr Size glyph{18, 23};

// --- Resources

struct Resource {
  int item;  // that stands for it; two have none
  const char *picture, *digits;
  int threshold = 0;  // a global constant: what is less isn't worth a word
};
constexpr int experience = 0, stamina = 1;
constexpr Resource resources[] = {
    {experience, "res/img/BattleImg/jingyan.png", "res/img/BattleImg/piaozi2.png"},
    {GRT_GOLD, "res/img/BattleImg/jinbi.png", "res/img/BattleImg/Dapiaozi3.png", 107},
    {GRT_YB, "res/img/BattleImg/yuanbao.png", "res/img/BattleImg/piaozi1.png", 109},
    {stamina, "res/img/BattleImg/tili.png", "res/img/BattleImg/piaozi3.png"},
    {GRT_MERIT, "res/img/BattleImg/gongxun.png", "res/img/BattleImg/gongxunzi.png"},
    {GRT_SOUL, "res/img/BattleImg/hunpo.png", "res/img/BattleImg/piaozi4.png", 108},
    {GRT_NEIGONG, "res/UIEditor/Ostrel/neigong/ngpiao.png", "res/UIEditor/Ostrel/neigong/ngpiaozi.png"},
    {GRT_GEMRES, "res/img/BattleImg/bspiaozi.png", "res/img/BattleImg/gongxunzi.png"},
    {GRT_LONGHUN, "res/img/BattleImg/longhun.png", "res/img/BattleImg/longhunzhi.png"},
};

// Notices start so far apart, in the order in which they came.
double lastStart = 0;

void floatGain(const Resource& resource, std::int64_t gain) {
  if (isCovered({500, 420, 300, 200})) return;
  constexpr int frame = 44175, name = 46939;
  constexpr float apart = 0.9f, phase = 2 / 3.f, way = 80;
  const Held<Node> notice = LoadUI("等级系统");
  DigitLabel& number = notice->find(frame)->addNew<DigitLabel>(resource.digits, glyph);
  number.write(":" + std::to_string(gain));
  notice->find<Image>(name)->show(resource.picture);
  const float room = notice->find(frame)->size().width, width = notice->find(name)->size().width;
  const float left = (room - width - number.size().width) / 2;
  notice->find(name)->setCorner(left, 0);
  number.setCorner(left + width, 8);
  notice->setPosition(650 - room / 2, 435);
  notice->setOpacity(0);
  G_MsgLayer().add(notice);

  const double now = server.clock(), start = std::max(now, lastStart + apart);
  lastStart = start;
  notice->run(
      sequence({wait(static_cast<float>(start - now)), together({fadeIn(phase), moveBy(phase, {0, way})}),
                wait(phase), together({fadeOut(phase), moveBy(phase, {0, way})}),
                call([node = NodeRef(notice)] { node->remove(); })}));
}

// --- Attributes

using Value = double (*)(const HeroRecord&);
template <double HeroAttributes::*field>
double of(const HeroRecord& hero) {
  return hero.*field;
}
template <int type>
double percentOf(const HeroRecord& hero) {
  const auto found = hero.arrAttr.find(type);
  return found == hero.arrAttr.end() ? 0 : static_cast<double>(found->second) / 100;
}

enum Digits { red, gold, violet, green };
constexpr const char* strips[] = {"res/img/BattleImg/xiaopiaozi2.png", "res/img/BattleImg/xiaopiaozi1.png",
                                  "res/img/BattleImg/xinzlshuzi.png", "res/img/BattleImg/xiaopiaozi3.png"};
constexpr int any = -1, warrior = 0, mage = 1, taoist = 2;

struct Attribute {
  const char* picture;  // in BattleImg
  Digits digits;
  Value value;
  bool percent = false;
  Value least = nullptr;  // of a range
  int job = any;          // others aren't told of it
};
using H = HeroAttributes;
constexpr bool percent = true;
constexpr Attribute attributes[] = {
    {"fali", red, [](const HeroRecord& hero) -> double { return hero.dwMaxMP; }},
    {"shengming", red, [](const HeroRecord& hero) -> double { return hero.dwMaxHP; }},
    {"wlgongji", red, of<&H::nMaxPhyAtt>, false, of<&H::nMinPhyAtt>},
    {"mfgongji", red, of<&H::nMaxMagicAtt>, false, of<&H::nMinMagicAtt>},
    {"dsgongji", red, of<&H::nMaxDaoAtt>, false, of<&H::nMinDaoAtt>},
    {"wlfangyu", red, of<&H::nMaxPhyDef>, false, of<&H::nMinPhyDef>},
    {"mffangyu", red, of<&H::nMaxMagicDef>, false, of<&H::nMinMagicDef>},
    {"dsfangyu", red, of<&H::nMaxDaoDef>, false, of<&H::nMinDaoDef>},
    {"zhunque", gold, of<&H::nNicetyRate>, percent},
    {"minjie", gold, of<&H::nJuckRate>, percent},
    {"baoji", gold, of<&H::bigHitRate>, percent},
    {"renxing", gold, of<&H::RenXingRate>, percent},
    {"shjiashen", gold, of<&H::DamageUpPercent>, percent},
    {"shjianmian", gold, of<&H::DamageReducePercent>, percent},
    {"ssshangahi", gold, of<&H::realDamageAttr>},
    {"xingyun", gold, of<&H::nLucky>},
    {"zuzhou", green, [](const HeroRecord& hero) { return -hero.nLucky; }},
    {"shouhu", gold, of<&H::nWard>},
    {"xiuluozhili", gold, of<&H::nShuraguard>},
    {"zhanhunzi", gold, of<&H::nZhanHun>},
    {"wuxingzhili", gold, of<&H::nWuXing>},
    {"wulipojia", violet, of<&H::nPhyPenetrate>, false, nullptr, warrior},
    {"mofapojia", violet, of<&H::nMagicPenetrate>, false, nullptr, mage},
    {"daoshupojia", violet, of<&H::nDaoPenetrate>, false, nullptr, taoist},
    {"wulichuan", violet, of<&H::nPhyPenetratePercent>, percent, nullptr, warrior},
    {"mofachuan", violet, of<&H::nMagicPenetratePercent>, percent, nullptr, mage},
    {"daoshuchuan", violet, of<&H::nDaoPenetratePercent>, percent, nullptr, taoist},
    {"shenshengsh", gold, of<&H::nHolylucky>, percent},
    {"shenshengxy", green, of<&H::nHolyward>, percent},
    {"dfweishe", gold, of<&H::nPeakWeishe>, percent},
    {"dfwugong", red, of<&H::nMaxPeakPhyAttack>, false, of<&H::nMinPeakPhyAttack>},
    {"dfmogong", red, of<&H::nMaxPeakMagicAttack>, false, of<&H::nMinPeakMagicAttack>},
    {"dfdaofong", red, of<&H::nMaxPeakDaoAttack>, false, of<&H::nMinPeakDaoAttack>},
    {"dswufang", red, of<&H::nMaxPeakPhyDef>, false, of<&H::nMinPeakPhyDef>},
    {"damofang", red, of<&H::nMaxPeakMagicDef>, false, of<&H::nMinPeakMagicDef>},
    {"dfdaofang", red, of<&H::nMaxPeakDaoDef>, false, of<&H::nMinPeakDaoDef>},
    {"qnjiashang", gold, of<&H::nPeakQnDamageUp>, percent},
    {"qnjianshang", gold, of<&H::nPeakQnDamageDown>, percent},
    {"qnpkjiashang", gold, of<&H::nPeakPvPQnDamageUp>, percent},
    {"qnpkjianshang", gold, of<&H::nPeakPvPQnDamageDown>, percent},
    {"jinmo", gold, percentOf<ATAT_CHENMO>, percent},
    {"xianfangma", gold, percentOf<ATAT_FANGMABI_MONSTER>, percent},
    {"shenfangma", gold, percentOf<ATAT_FANGMABI_PLAYER>, percent},
    {"pohushen", gold, percentOf<ATAT_POHUSHEN>, percent},
    {"pofuhuo", gold, percentOf<ATAT_POFUHUO>, percent},
    {"bingdong", gold, percentOf<ATAT_BINGDONG>, percent},
    {"jinhuixue", gold, percentOf<ATAT_JINYAOSHUI>, percent},
};

// For pictures of digits: "5;10" reads 5-10, "3=25<" reads 3.25%.
std::string digitsOf(const Attribute& attribute, double gain, double least) {
  if (attribute.least) return numberText(least) + ";" + numberText(gain);
  if (!attribute.percent) return numberText(gain);
  const auto hundredths = std::llround(gain * 100);
  char text[32];
  std::snprintf(text, sizeof text, "%lld=%02lld<", hundredths / 100, hundredths % 100);
  return text;
}

NodeRef batch;  // the rows of the last change

struct Values {
  double value = 0, least = 0;
  bool operator==(const Values&) const = default;
};
using Strength = std::array<Values, std::size(attributes)>;

Strength strengthOf(const HeroRecord& hero) {
  Strength strength;
  for (std::size_t i = 0; i < std::size(attributes); ++i)
    strength[i] = {attributes[i].value(hero), attributes[i].least ? attributes[i].least(hero) : 0};
  return strength;
}

void floatAttributes(const Strength& before, const Strength& now, int job) {
  constexpr int name = 29379, place = 31054;
  const Held<Node> rows = make<Node>();
  float at = 0;
  for (std::size_t i = 0; i < std::size(attributes); ++i) {
    const Attribute& attribute = attributes[i];
    const double gain = now[i].value - before[i].value;
    if (gain < 0.005) continue;
    if (attribute.job == any || attribute.job == job) {
      const Held<Node> row = LoadUI("等级系统属性");
      row->find<Image>(name)->show(std::string("res/img/BattleImg/") + attribute.picture + ".png");
      DigitLabel& number = row->find(place)->addNew<DigitLabel>(strips[attribute.digits], glyph);
      number.write(digitsOf(attribute, gain, now[i].least - before[i].least));
      number.setCorner(0, 3);
      row->setPosition(0, at);
      rows->add(row);
    }
    at += 30;
  }
  batch->remove();
  if (at == 0 || isCovered({300, 300, 200, at})) return;
  rows->setPosition(300, 300);  // below his fight power, which celebrates too
  G_MsgLayer().add(rows);
  batch = rows;
  rows->run(sequence({wait(2), fadeOut(32 / 60.f), call([node = batch] { node->remove(); })}));
}

// --- What is known of the hero, from his first moment in the world on.

struct Known {
  bool hero = false;
  int level = 0;
  std::int64_t nowExp = 0, maxExp = 0;
  std::map<int, std::int64_t> held;
  Strength strength;
};
PerLogin<Known> known;

bool worthTelling(const Resource& resource, std::int64_t gain, const HeroRecord& hero) {
  if (resource.item != experience) return gain >= globalValue(resource.threshold).integer();
  const TableRow row = exp_table_index(hero.dwLevel, hero.job);
  return row && static_cast<double>(gain) >= globalValue(106) / 10'000 * row["升级所需经验|i64NeedExp"] &&
         gain >= row["触发经验飘字的下限值"].integer();
}

void compare() {
  const RoleRef<HeroRecord> hero = PlayerPool.getHero();
  if (!hero || Map_GetNowMapData().MapID == 0) return;
  Known now{true, hero->dwLevel, hero->i64NowExp, hero->i64MaxExp, {}, strengthOf(*hero)};
  for (const Resource& resource : resources)
    if (resource.item != experience)
      now.held[resource.item] = resource.item == stamina ? hero->nBodyNum : heldOf(resource.item);
  const Known before = std::exchange(*known, now);
  if (!before.hero) return;
  for (const Resource& resource : resources) {
    // What a level has taken counts too.
    const std::int64_t gain =
        resource.item != experience
            ? now.held[resource.item] - before.held.at(resource.item)
            : now.nowExp - before.nowExp + (now.level > before.level ? before.maxExp : 0);
    if (gain > 0 && worthTelling(resource, gain, *hero)) floatGain(resource, gain);
  }
  if (now.strength != before.strength) floatAttributes(before.strength, now.strength, hero->job);
}

const Listening ofHero = heroChanged.listen(compare);
const Listening ofResources = itemsChanged.listen(compare);

}  // namespace
