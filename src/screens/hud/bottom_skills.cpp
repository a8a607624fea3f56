#include "screens/hud/bottom_skills.h"

#include <algorithm>
#include <cmath>

#include "base/looks.h"
#include "base/tables.h"
#include "base/text.h"
#include "engine/action.h"
#include "engine/sight.h"
#include "engine/sound.h"
#include "screens/hud/bottom_targets.h"
#include "screens/kit/glow.h"
#include "screens/kit/word_art.h"
#include "state/fighting.h"
#include "state/function_gate.h"
#include "state/per_sign_in.h"
#include "state/skills.h"
#include "world/map.h"
#include "world/roles.h"

namespace {

constexpr int perPage = 4;
constexpr float pageAngles[] = {0, -180};
PerSignIn<int> page;  // the page of the wheel that the player sees, from 0

}  // namespace

bool skillsRest() {
  const int mark = Map_GetNowMapData().nSpecialMark;
  return mark == MapMark::goldDungeon || mark == MapMark::springRace;
}

// --- A button

SkillButton::SkillButton(std::string_view layout, int slot) : Widgets(layout), slot(slot) {
  root().tag = slot == angerSlot ? 2010 : slot == wineSlot ? 46152 : 2000 + slot;
  root().setAnchor({0.5f, 0.5f});
  root().setPressZoom(0.1f);
  if (slot == attackSlot) root().onTouch([this](Node&, const Touch& touch) { touched(touch); });
  else root().onTap([this] { tapped(); });
}

// A swipe from the attack button selects another target and casts nothing: up the next hostile player, down the next monster.
void SkillButton::touched(const Touch& touch) {
  constexpr float farEnough = 40;
  if (touch.phase == Phase::began) hasSwiped = false;
  if (getHeroBeControl()) return;
  const float up = touch.point.y - touch.start.y;
  if (touch.phase == Phase::moved && !hasSwiped && std::abs(up) > farEnough) {
    hasSwiped = true;
    playEffect("sound/choice.wav");
    const Ref<Node> sign = widget(up > 0 ? Tag("upwards") : Tag("downwards"));
    sign->stopActions();
    sign->setOpacity(0);
    sign->setVisible(true);
    sign->run(sequence({fadeIn(0.4f), wait(0.1f), fadeOut(0.4f)}));
    if (up > 0) selectNextFoe();
    else selectNextMonster();
  }
  if (touch.phase == Phase::ended && !hasSwiped) tapped();
}

void SkillButton::renew(bool open) {
  const SkillRecord* skill = skillInSlot(slot);
  show({"icon", "name ground", "skill name"}, skill);
  showIf(!skill && !open, "lock");
  showIf(!skill && open, "hint");
  root().setTouchable(skill || open);
  if (skill) {
    const TableRow row = mydb_skill_tbl[skill->nIndexTble];
    picture("icon", skillPicture(row["技能小图标编号|Skillssmalliconnumber"]));
    writeDrawn(*this, "skill name", std::string(shownName(row["技能名称ID|SkillNameID"])),
               {"skillIcon/" + row["主界面技能名称美术字"]});
  }
  showGlow(widget("icon"), skill && skill->boAuto ? 45029 : 0);
}

void SkillButton::coolDown() {
  const SkillRecord* skill = skillInSlot(slot);
  const double left = skill ? skill->coolDown() : 0;
  // The rage skill glows as soon as its cooldown is over, also while the hero's rage isn't full.
  const auto tellRested = [this, rages = skill && slot == angerSlot](float remaining) {
    showGlow(root(), rages && remaining <= 0 ? 45067 : 0);
    return true;
  };
  if (left > 0) {
    FUN_Shader_CD(widget("icon"), left, mydb_skill_tbl[skill->nIndexTble]["技能冷却时间|CoolDownTime"] / 1000., tellRested);
  } else {
    FUN_Shader_Close(widget("icon"));
    tellRested(0);
  }
}

void SkillButton::pulse(float size) { widget("icon")->run(sequence({scaleTo(0.1f, size), scaleTo(0.1f, 1)})); }

void SkillButton::tapped() {
  if (skillInSlot(slot)) {
    if (getHeroBeControl()) return;
    return UseSkill_Player(slot);
  }
  constexpr int itsSlots = 2;
  if (Map_GetNowMapData().nSpecialMark == MapMark::canyon) return;
  if (runTime() - std::exchange(lastTap, runTime()) < 1) FunctionOpen.OpenPanelByFunctionId(features::skills, itsSlots);
}

// --- All buttons

// The wheel with the skills. The player turns it by dragging anywhere on it. Taps between the skills don't reach the world, nor
// do taps on the rage button beside the wheel, which takes none itself while it is locked.
class SkillBar::Wheel : public Node {
 public:
  explicit Wheel(SkillBar& bar) : bar(&bar) {
    setSize({2 * radius, 2 * radius});
    setTouchable(true);
  }
  bool covers(Vec2 screen) const override {
    return length(ownPoint(screen) - centre()) < radius || (bar && bar->buttons[angerSlot].root().covers(screen));
  }
  bool takesDrags() const override { return true; }
  bool dragged(const Touch& touch) override { return bar && bar->dragged(touch); }

  static constexpr float radius = 204;
  SkillBar* bar;  // nullptr once the HUD has closed; a finger may still be on the wheel
};

SkillBar::SkillBar(const Widgets& bar) : bar(bar), place(&*bar.widget("skills")), wheel(place->addNew<Wheel>(*this)) {
  constexpr float reach = 168, first = 178, apart = 32;
  add(*place, "主界面UI4怒技", {-164, 197});
  add(*place, "主界面UI4普攻", {0, 0});
  for (int i = 0; i < 2 * perPage; ++i) {
    const float direction = first - apart * static_cast<float>(i % perPage) - pageAngles[i / perPage];
    const float radians = direction * 3.14159265f / 180;
    add(wheel, "主界面UI4技能", wheel.centre() + Vec2{std::cos(radians), std::sin(radians)} * reach);
  }
  add(*place, "主界面UI4技能", {-246, 240});
  for (const int mark : {0, 1}) bar.onTap(nth("page", mark), [this, mark] { turnTo(1 - mark); });
  turn(pageAngles[*page]);
  showPage();
  renew();
}

SkillBar::~SkillBar() { wheel.bar = nullptr; }

void SkillBar::add(Node& parent, std::string_view layout, Vec2 at) {
  SkillButton& button = buttons.emplace_back(layout, static_cast<int>(buttons.size()));
  button.root().setPosition(at);
  parent.add(Held<Node>(&button.root()));
}

void SkillBar::renew() {
  pointToOtherPage();
  renewAnger();
  if (skillsRest()) return;
  const int open = heroSkills->locked ? attackSlot : openSkillSlots();
  for (int slot = angerSlot; slot <= wineSlot; ++slot) {
    buttons[slot].renew(slot != angerSlot && slot <= open);
    coolDown(slot);
  }
  buttons[wineSlot].root().setVisible(skillInSlot(wineSlot));
}

void SkillBar::renewAnger() {
  const bool allowed = mydb_mapinfo_tbl[Map_GetNowMapData().MapID]["支持怒技|CanAnger"] == 1;
  bar.showIf(allowed && !skillsRest() && skillInSlot(angerSlot) && isAngerFull(), "rage ready");
}

void SkillBar::coolDown(int slot) { buttons[slot].coolDown(); }

void SkillBar::arrive(int slot) {
  // Only a new skill turns the wheel, since its level may rise in the middle of a fight.
  const bool isNew = levelOf(skillInSlot(slot)->nID) <= 1;
  if (slot > attackSlot && isNew) turnTo(slot > attackSlot + perPage ? 1 : 0);
  buttons[slot].pulse(slot == angerSlot ? 1.2f : 1.1f);
}

// --- The wheel

void SkillBar::turn(float to) {
  angle = to;
  wheel.setRotation(angle);
  for (const Held<Node>& button : wheel.children()) button->setRotation(-angle);
}

void SkillBar::showPage() {
  for (int i = 0; i < 2 * perPage; ++i) buttons[attackSlot + 1 + i].root().setVisible(i / perPage == *page);
  pointToOtherPage();
}

void SkillBar::pointToOtherPage() {
  const bool guided = heroSkills->locked;  // a new hero has only the attack at first
  for (const int mark : {0, 1}) bar.showIf(mark == *page && !skillsRest() && !guided, nth("page", mark));
}

void SkillBar::turnTo(int wanted) {
  *page = wanted;
  comesIntoSight(*bar.widget(nth("page", wanted)));  // taps are ignored for a moment, since the other page's arrow was there
  if (angle == pageAngles[wanted]) return showPage();
  for (const Held<Node>& button : wheel.children()) button->setVisible(true);
  turning = every(everyFrame, [this](float seconds) {
    const float way = pageAngles[*page] - angle, reach = 600 * seconds;
    turn(angle + std::clamp(way, -reach, reach));
    if (angle == pageAngles[*page]) showPage();
    return angle != pageAngles[*page];
  });
}

bool SkillBar::dragged(const Touch& touch) {
  const float way = touch.point.y - touch.start.y;
  if (draggedFrom && *draggedFrom != touch.start) return false;  // another finger, which may tap a skill
  if (!draggedFrom && (heroSkills->locked || std::abs(way) < 12 || touch.phase != Phase::moved)) return false;
  draggedFrom = touch.start;
  constexpr float degreesPerPixel = 0.4f, enough = 20;  // a drag by less than `enough` degrees springs back
  const float turned = way * degreesPerPixel;
  if (touch.phase == Phase::moved) {
    turning.stop();
    for (const Held<Node>& button : wheel.children()) button->setVisible(true);
    turn(std::clamp(pageAngles[*page] + turned, pageAngles[1], pageAngles[0]));
  } else {
    draggedFrom = {};
    turnTo(turned > enough ? 0 : turned < -enough ? 1 : *page);
  }
  return true;
}
