// Shows floating texts of what the hero has just gained: resources one after the other, attributes all at once.
#include <algorithm>
#include <array>
#include <cmath>

#include "base/covered.h"
#include "base/globals.h"
#include "base/notices.h"
#include "base/request_end.h"
#include "base/screen.h"
#include "engine/label.h"
#include "engine/timer.h"
#include "screens/kit/suspense.h"
#include "state/attribute_kinds.h"
#include "state/items.h"
#include "state/resources.h"
#include "world/map.h"
#include "world/roles.h"

namespace {

NodeRef batch;                        // the rows of attributes that the last change has raised
constexpr Vec2 batchPlace{410, 300};  // beside the icons of the HUD, below the celebration of the fight power

// The area in which texts of resources rise, one after the other. It fits beside the damage numbers of a fight, above the lines
// of gains.
constexpr Rect way{540, 415, 220, 176};
constexpr const char* areaName = "gains";
Node& gainsArea(Node& layer) {
  const NodeRef known = layer.childNamed(areaName);
  if (known && !known->children().empty()) return *known;
  Node& group = known ? *known : layer.addNew<Node>();
  group.name = areaName;
  group.setAnchor({0, 0});
  group.setSize({way.width, way.height});
  group.setPosition(way.x, way.y);
  return group;
}

// Keeps what is told above a page off its words, and off the HUD once the page has closed.
void keepClear(Node& notice, Vec2 inWorld) {
  if (isCovered({inWorld.x, inWorld.y, notice.size().width, notice.size().height})) return standBesideWords(notice);
  notice.setPosition(inWorld);
  standAside(notice);
}
bool keepInSight() {
  const NodeRef texts = G_MsgLayer().childNamed(areaName);
  const bool rises = !texts->children().empty();
  if (rises) keepClear(*texts, {way.x, way.y});
  if (batch->isBelow(G_MsgLayer())) keepClear(*batch, batchPlace);
  else if (batch && isCovered(*batch)) standAside(*batch);  // the talk with an NPC may open over it
  return batch || rises;
}
PerLogin<Timer> staysInSight;

// --- Resources

struct Resource {
  int item;  // the resource's item, or one of the three values below for those without an item
  const char *picture, *digits;
  std::optional<Global> threshold = {};  // smaller gains aren't shown
  Size glyph{18, 23};
};
constexpr int experience = 0, stamina = 1, rage = 2;
constexpr Resource resources[] = {
    {experience, "res/img/BattleImg/jingyan.png", "res/img/BattleImg/piaozi2.png"},
    {GRT_GOLD, "res/img/BattleImg/jinbi.png", "res/img/BattleImg/Dapiaozi3.png", Global::leastGoldShown},
    {GRT_YB, "res/img/BattleImg/yuanbao.png", "res/img/BattleImg/piaozi1.png", Global::leastIngotsShown},
    {stamina, "res/img/BattleImg/tili.png", "res/img/BattleImg/piaozi3.png"},
    {GRT_MERIT, "res/img/BattleImg/gongxun.png", "res/img/BattleImg/gongxunzi.png"},
    {GRT_SOUL, "res/img/BattleImg/hunpo.png", "res/img/BattleImg/piaozi4.png", Global::leastSoulsShown},
    {GRT_NEIGONG, "res/UIEditor/Ostrel/neigong/ngpiao.png", "res/UIEditor/Ostrel/neigong/ngpiaozi.png"},
    {GRT_GEMRES, "res/img/BattleImg/bspiaozi.png", "res/img/BattleImg/gongxunzi.png"},
    {GRT_LONGHUN, "res/img/BattleImg/longhun.png", "res/img/BattleImg/longhunzhi.png"},
    {rage, "res/img/BattleImg/nuqi.png", "res/img/BattleImg/xiaopiaozi1.png", {}, {19, 22}},
};

// A text starts every `apart` seconds, in the order of the gains. Further gains of a waiting resource are added to it, so that
// the texts of a long fight end soon after it.
constexpr double apart = 0.9;
constexpr float noticeLasts = 2;
struct Gain {
  const Resource* resource;
  std::int64_t amount;
  bool isOnPage;
  double came = runTime();
};
struct Gains {
  std::vector<Gain> waiting;
  double nextAt = -noticeLasts;  // the run time from which the next text can start
  Timer next;

  double quietAt() const { return nextAt + apart * (static_cast<double>(waiting.size()) - 1) + noticeLasts; }
};
PerLogin<Gains> gains;

void floatGain(Node& group, const Resource& resource, std::int64_t gain) {
  constexpr float phase = noticeLasts / 3, rise = 80;
  const Held<Node> notice = LoadUI("等级系统");
  DigitLabel& number = notice->find("frame")->addNew<DigitLabel>(resource.digits, resource.glyph);
  number.write(":" + std::to_string(gain));
  notice->find<Image>("resource")->show(resource.picture);
  const float room = notice->find("frame")->size().width, width = notice->find("resource")->size().width;
  const float left = (room - width - number.size().width) / 2;
  notice->find("resource")->setCorner(left, 0);
  number.setCorner(left + width, 8);
  notice->setPosition((way.width - room) / 2, 0);
  notice->setOpacity(0);
  group.add(notice);
  notice->run(
      sequence({together({fadeIn(phase), moveBy(phase, {0, rise})}), wait(phase),
                together({fadeOut(phase), moveBy(phase, {0, rise})}), call([node = NodeRef(notice)] { node->remove(); })}));
}

// Moves the area out of a fight, which may have begun or turned since the last text. Texts that are rising stay on their way.
void followFight(Node& group) {
  const Vec2 before = group.position();
  standAside(group);
  for (const Held<Node>& rising : group.children()) rising->setPosition(rising->position() + before - group.position());
}

// Starts the next text if its time has come. It waits up to two seconds while another notice is in the area.
bool tellNext() {
  constexpr double patience = 2;
  const Gain next = gains->waiting.front();
  Node& group = gainsArea(next.isOnPage ? G_MsgLayer() : G_NoticeLayer());
  const double late = runTime() - gains->nextAt;
  if (next.isOnPage) {
    if (late < 0 || !Suspense::isOver(next.came)) return true;
    *staysInSight = keepAside(keepInSight);
    if (group.children().empty()) keepClear(group, {way.x, way.y});
  } else {
    const bool isFirst = group.children().empty(), isTaken = isFirst && coversAnother(group);
    if (isFirst || late >= 0) followFight(group);
    if (late < 0 || (isTaken && late < patience)) return true;
  }
  gains->waiting.erase(gains->waiting.begin());
  floatGain(group, *next.resource, next.amount);
  gains->nextAt = runTime() + apart;
  return !gains->waiting.empty();
}

void tell(const Resource& resource, std::int64_t gain) {
  const bool isOnPage = isCovered(way);
  if (isOnPage && !isBeingServed()) return;  // not shown later, when it would be out of date
  for (Gain& other : gains->waiting)
    if (other.resource == &resource && other.isOnPage == isOnPage) {
      other.amount += gain;
      return;
    }
  if (gains->waiting.empty()) gains->nextAt = std::max(gains->nextAt, runTime());
  gains->waiting.push_back({&resource, gain, isOnPage});
  // Begins with the next frame, so that gains of the same message are added up.
  if (!gains->next.running()) gains->next = every(everyFrame, tellNext);
}

// --- Attributes

enum Digits { red, gold, violet, green };
constexpr struct {
  const char* picture;
  Size glyph;
} strips[] = {{"res/img/BattleImg/xiaopiaozi2.png", {18, 23}},
              {"res/img/BattleImg/xiaopiaozi1.png", {19, 22}},
              {"res/img/BattleImg/xinzlshuzi.png", {21, 27}},
              {"res/img/BattleImg/xiaopiaozi3.png", {19, 22}}};
constexpr int curse = -ATAT_LUCK;  // a loss of luck

struct Attribute {
  int type;
  const char* picture;
  Digits digits;

  const AttributeKind& kind() const { return attributeKind(std::abs(type)); }
};
constexpr Attribute attributes[] = {
    {ATAT_MP, "fali", red},
    {ATAT_HP, "shengming", red},
    {ATAT_PHYDC_MAX, "wlgongji", red},
    {ATAT_MAGICDC_MAX, "mfgongji", red},
    {ATAT_DAODC_MAX, "dsgongji", red},
    {ATAT_PHYDEF_MAX, "wlfangyu", red},
    {ATAT_MAGICDEF_MAX, "mffangyu", red},
    {ATAT_DAODEF_MAX, "dsfangyu", red},
    {ATAT_NICE, "zhunque", gold},
    {ATAT_JUCK, "minjie", gold},
    {ATAT_BIGHIT, "baoji", gold},
    {ATAT_BIGHITDAMAGE, "bishanghai", gold},
    {ATAT_RENXING, "renxing", gold},
    {ATAT_DAMAGEUP, "shjiashen", gold},
    {ATAT_DAMAGEDOWN, "shjianmian", gold},
    {ATAT_REAL, "ssshangahi", gold},
    {ATAT_ANGERDAMAGE, "nuqi", gold},
    {ATAT_ATTACKSPEED, "gongsu", gold},
    {ATAT_LUCK, "xingyun", gold},
    {curse, "zuzhou", green},
    {ATAT_WARD, "shouhu", gold},
    {ATAT_SHURAGUARD, "xiuluozhili", gold},
    {ATAT_ZHANHUN, "res/UIEditor/Ostrel/wuxingzhanwen/zhanhunzi.png", gold},
    {ATAT_WUXING, "res/UIEditor/Ostrel/wuxingzhanwen/wuxingzhili.png", gold},
    {ATAT_PHYPENETRATE, "wulipojia", violet},
    {ATAT_MAGICPENETRATE, "mofapojia", violet},
    {ATAT_DAOPENETRATE, "daoshupojia", violet},
    {ATAT_PHYPENETRATEPERCENT, "wulichuan", violet},
    {ATAT_MAGICPENETRATEPERCENT, "mofachuan", violet},
    {ATAT_DAOPENETRATEPERCENT, "daoshuchuan", violet},
    {ATAT_HOLYLUCK, "shenshengsh", green},
    {ATAT_HOLYWARD, "shenshengxy", gold},
    {ATAT_EPPAT_WEISHE, "dfweishe", gold},
    {ATAT_EPPAT_PHY_ATTACK_MAX, "dfwugong", red},
    {ATAT_EPPAT_MAGIC_ATTACK_MAX, "dfmogong", red},
    {ATAT_EPPAT_DAO_ATTACK_MAX, "dfdaofong", red},
    {ATAT_EPPAT_PHY_DEFENSE_MAX, "dswufang", red},
    {ATAT_EPPAT_MAGIC_DEFENSE_MAX, "damofang", red},
    {ATAT_EPPAT_DAO_DEFENSE_MAX, "dfdaofang", red},
    {ATAT_EPPAT_DAMAGEUP, "qnjiashang", gold},
    {ATAT_EPPAT_REDUCEDAMAGE, "qnjianshang", gold},
    {ATAT_EPPAT_PVP_DAMAGEUP, "qnpkjiashang", gold},
    {ATAT_EPPAT_PVP_REDUCEDAMAGE, "qnpkjianshang", gold},
    {ATAT_CHENMO, "jinmo", gold},
    {ATAT_FANGMABI_MONSTER, "xianfangma", gold},
    {ATAT_FANGMABI_PLAYER, "shenfangma", gold},
    {ATAT_POHUSHEN, "pohushen", gold},
    {ATAT_POFUHUO, "pofuhuo", gold},
    {ATAT_BINGDONG, "bingdong", gold},
    {ATAT_JINYAOSHUI, "jinhuixue", gold},
};

std::string pictureOf(const Attribute& attribute) {
  const std::string named = attribute.picture;
  return named.starts_with("res/") ? named : "res/img/BattleImg/" + named + ".png";
}

// Whether the attribute is of use for the hero's class. Each kind of armour penetration is only for one class.
bool concerns(const AttributeKind& kind, int job) {
  const bool pierces = kind.type >= ATAT_PHYPENETRATE && kind.type <= ATAT_DAOPENETRATEPERCENT;
  return !pierces || kind.job == job;
}

// Writes a gain for strips with pictures of digits, in which ";" shows "-", "=" shows "." and "<" shows "%".
std::string digitsOf(const Attribute& attribute, double gain, double least) {
  if (attribute.kind().least) return (least < 0 ? ";" : "") + numberText(std::abs(least)) + ";" + numberText(gain);
  if (!attribute.kind().percent) return numberText(gain);
  const auto hundredths = std::llround(gain * 100);
  char text[32];
  std::snprintf(text, sizeof text, "%lld=%02lld<", hundredths / 100, hundredths % 100);
  return text;
}

struct Values {
  double value = 0, least = 0;
  bool operator==(const Values&) const = default;
};
using Strength = std::array<Values, std::size(attributes)>;

Strength strengthOf(const HeroRecord& hero) {
  Strength strength;
  for (std::size_t i = 0; i < std::size(attributes); ++i) {
    const AttributeKind& kind = attributes[i].kind();
    const double value = kind.of(hero);
    strength[i] = {attributes[i].type == curse ? -value : value, kind.least ? hero.*kind.least : 0};
  }
  return strength;
}

void floatAttributes(const Strength& before, const Strength& now, int job) {
  const Held<Node> rows = make<Node>();
  float at = 0, width = 0;
  for (std::size_t i = 0; i < std::size(attributes); ++i) {
    const Attribute& attribute = attributes[i];
    const double gain = now[i].value - before[i].value;
    if (gain < 0.005) continue;
    if (concerns(attribute.kind(), job)) {
      const Held<Node> row = LoadUI("等级系统属性");
      row->find<Image>("attribute")->show(pictureOf(attribute));
      const auto& [strip, size] = strips[attribute.digits];
      DigitLabel& number = row->find("value")->addNew<DigitLabel>(strip, size);
      number.write(digitsOf(attribute, gain, now[i].least - before[i].least));
      number.setCorner(0, 3);
      row->setPosition(0, at);
      rows->add(row);
      width = std::max(width, number.screenPoint({number.size().width, 0}).x);
    }
    at += 30;
  }
  batch->remove();
  const bool isOnPage = isCovered({batchPlace.x, batchPlace.y, width, at});
  if (at == 0 || (isOnPage && !isBeingServed())) return;
  rows->setAnchor({0, 0});
  rows->setSize({width, at});
  batch = rows;
  if (isOnPage) {
    rows->setPosition(320, 485);
    G_MsgLayer().add(rows);
    standBesideWords(*rows);
  } else {
    rows->setPosition(batchPlace);
    G_NoticeLayer().add(rows);
    standAside(*rows);
  }
  *staysInSight = keepAside(keepInSight);
  rows->run(sequence({wait(2), fadeOut(32 / 60.f), call([node = batch] { node->remove(); })}));
}

// --- The hero's last known state, with which changes are compared

struct Known {
  bool hero = false;
  int level = 0;
  std::int64_t nowExp = 0;
  std::map<int, std::int64_t> held;
  Strength strength;
};
PerLogin<Known> known;
PerLogin<Timer> tellsLater;

bool worthTelling(const Resource& resource, std::int64_t gain, const HeroRecord& hero) {
  if (resource.item != experience) return gain >= (resource.threshold ? globalValue(*resource.threshold).integer() : 0);
  const TableRow row = exp_table_index(hero.dwLevel, hero.job);
  return row &&
         static_cast<double>(gain) >= globalValue(Global::leastExperienceShareShown) / 10'000 * row["升级所需经验|i64NeedExp"] &&
         gain >= row["触发经验飘字的下限值"].integer();
}

// Returns the experience gained since `before`, including what new levels have used up.
std::int64_t experienceSince(const Known& before, const HeroRecord& hero) {
  std::int64_t gain = hero.i64NowExp - before.nowExp;
  for (int level = before.level; level < hero.dwLevel; ++level)
    gain += exp_table_index(level, hero.job)["升级所需经验|i64NeedExp"].integer();
  return gain;
}

std::int64_t heldBy(const HeroRecord& hero, int item) {
  return item == stamina ? hero.nBodyNum : item == rage ? hero.Anger : heldOf(item);
}

void compare() {
  const RoleRef<HeroRecord> hero = PlayerPool.getHero();
  if (!hero || Map_GetNowMapData().MapID == 0) return;
  if (known->hero && !G_MsgLayer().visible()) {  // while a map loads, nobody could read it
    *tellsLater = after(0.1, compare);
    return;
  }
  Known now{true, hero->dwLevel, hero->i64NowExp, {}, strengthOf(*hero)};
  for (const Resource& resource : resources)
    if (resource.item != experience) now.held[resource.item] = heldBy(*hero, resource.item);
  const Known before = std::exchange(*known, now);
  if (!before.hero) return;
  constexpr double celebration = 2;  // seconds for the celebration of the new level and attributes, in the same place
  if (now.level > before.level) gains->nextAt = std::max(gains->nextAt, runTime() + celebration);
  for (const Resource& resource : resources) {
    const std::int64_t gain =
        resource.item == experience ? experienceSince(before, *hero) : now.held[resource.item] - before.held.at(resource.item);
    if (gain <= 0 || !worthTelling(resource, gain, *hero)) continue;
    // Every blow gives some rage. It waits until there are no other texts, and is then shown as one sum.
    const double busy = resource.item == rage ? gains->quietAt() - runTime() : 0;
    if (busy > 0) {
      known->held[rage] = before.held.at(rage);
      *tellsLater = after(busy, compare);
    } else {
      tell(resource, gain);
    }
  }
  if (now.strength != before.strength) floatAttributes(before.strength, now.strength, hero->job);
}

const Listening ofHero = heroChanged.listen(compare);
const Listening ofResources = itemsChanged.listen(compare);

}  // namespace
