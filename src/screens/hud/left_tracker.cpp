#include "screens/hud/left_tracker.h"

#include <algorithm>
#include <cmath>

#include "base/covered.h"
#include "base/effects.h"
#include "base/looks.h"
#include "base/screen_stack.h"
#include "base/tables.h"
#include "engine/action.h"
#include "engine/change.h"
#include "engine/sight.h"
#include "engine/stage.h"
#include "screens/dragon_ridge.h"
#include "screens/gains.h"
#include "screens/guide.h"
#include "screens/hud.h"
#include "screens/kit/team_list.h"
#include "state/dragon_ridge.h"
#include "state/per_sign_in.h"
#include "state/quests.h"
#include "state/team.h"
#include "world/map.h"
#include "world/roles.h"

namespace {

constexpr float rowHeight = 64, slotHeight = 72, rowMargin = 8;
constexpr int glow = 777;
constexpr float tapTravel = 5;    // in pixels; a longer drag turns to other quests
constexpr float slipTravel = 16;  // in pixels; if there are no quests in that direction, a drag up to this length is still a tap

bool inSlots = true;
PerSignIn<int> chosen;              // 0: none
PerSignIn<std::size_t> firstShown;  // the first quest in the slots, after the player has turned to others

bool isMainQuest(int id) { return id > 0 && questType(id) == QuestType_MAINLINE; }

}  // namespace

// --- One row

void Tracker::Place::show(const TrackerRow& row, float leastHeight) {
  // Taps are ignored for a moment, since the player may have meant the quest that stood here before.
  if (changeTo(id, row.id)) comesIntoSight(*ground);
  words->write(row.text);
  const float text = words->textSize().height;
  const Size size{ground->size().width, text < leastHeight ? leastHeight : text + 10};
  ground->setSize(size);
  words->setSize({size.width - 2 * rowMargin, size.height});
  words->setPosition(rowMargin, size.height);
  if (!ground->child(glow)) {
    const Held<Node> light = load_Ani2D("Effect_Action/45013", -1);
    light->tag = glow;
    light->setVisible(false);
    ground->add(light);
  }
  constexpr Size effect{236, 63};
  const NodeRef light = ground->child(glow);
  light->setScale(size.width / effect.width, size.height / effect.height);
  light->setPosition(ground->centre() + Vec2{5, -5 * size.height / effect.height});
}

// --- The box

Tracker::Tracker(const Widgets& hud) : hud(hud), list(hud.list("quests")) {
  list->setGap(4);
  list->showBar(false);
  for (int i = 0; i < 3; ++i) {
    slots.push_back({0, hud.widget<Image>(nth("quest", i)), hud.widget<Label>(nth("quest text", i))});
    slots.back().ground->onTouch([this, i](Node&, const Touch& touch) {
      const float travel = touch.point.y - touch.start.y;
      if (touch.phase == Phase::ended && std::abs(travel) <= slipTravel && !turnsTo(travel)) tapped(slots[i].id);
    });
  }
  hud.widget("quest slots")->onTouch([this](Node&, const Touch& touch) {
    const float travel = touch.point.y - touch.start.y;
    const bool goesOn = touch.phase == Phase::began || touch.phase == Phase::moved;
    if (goesOn || !turnsTo(travel)) return;  // where the drag ends doesn't matter: a quick one may leave the box
    if (travel > 0) *firstShown += slots.size();
    else *firstShown -= std::min(*firstShown, slots.size());
    update();
  });
  watchTouches(*hud.widget("quests"), [this](const Touch& touch) { turnTeam(touch); });
  hud.onTap("ways", [this] { PushUI(waysTo(resource)); });
  FUN_Shader_Shine(hud.widget("ways"));
  select(Tab::quests);
}

void Tracker::select(Tab wanted) {
  tab = wanted;
  constexpr std::string_view on = "res/UIEditor/Zhujiemian/renwu1.png", off = "res/UIEditor/Zhujiemian/BOSSanniu1.png";
  hud.picture("quest tab", tab == Tab::quests ? on : off);
  hud.picture("team tab", tab == Tab::team ? on : off);
  update();
}

void Tracker::update() {
  const bool showsQuests = tab == Tab::quests && !isOnDragonRidge();
  hud.showIf(showsQuests && inSlots, "quest slots");
  hud.showIf(!showsQuests || !inSlots, "quests");
  const bool hadTeam = std::exchange(listsTeam, tab == Tab::team);
  const int before = std::exchange(ridge, showsQuests || listsTeam ? 0 : Map_GetNowMapData().MapID);
  if (before != ridge) CloseUI_MoLongLing_FuBenCell();
  if (!showsQuests) {
    hud.hide({"ways"});
    if (hadTeam && listsTeam) return updateTeam();  // updates the list without scrolling it back
    if (before != ridge || listsTeam) list.clear();
    listed.clear();
    if (listsTeam) updateTeam();
    else showRidge();
    return;
  }
  const std::vector<TrackerRow> rows = trackerRows(!inSlots);
  if (*chosen > 0 && std::ranges::find(rows, *chosen, &TrackerRow::id) == rows.end()) *chosen = 0;
  hud.picture("quest title", "res/UIEditor/Zhujiemian/taskname2.png");
  if (inSlots) showSlots(rows);
  else showList(rows);
  offerWays();
}

void Tracker::updateTeam() {
  if (tab != Tab::team) return;
  if (!inSlots) return showTeam(list, {.levels = false});
  const std::size_t members = TeamInfo->data.members.size(), last = members ? (members - 1) / slots.size() * slots.size() : 0;
  firstMember = std::min(firstMember, last);
  showTeam(list, {.levels = false, .from = firstMember, .most = slots.size()});
}

// A drag turns to other members, like one over the quests turns to other quests.
void Tracker::turnTeam(const Touch& touch) {
  constexpr float dragTravel = 8;  // in pixels; a shorter one is a tap on a member
  const float travel = touch.point.y - touch.start.y;
  const bool ends = touch.phase == Phase::ended || touch.phase == Phase::cancelled;
  if (!ends || tab != Tab::team || !inSlots || std::abs(travel) <= dragTravel) return;
  if (!list->onScreen() || !list->covers(touch.start) || isCovered({touch.start.x, touch.start.y, 1, 1})) return;
  if (travel > 0) firstMember += slots.size();
  else firstMember -= std::min(firstMember, slots.size());
  updateTeam();
}

void Tracker::showSlots(const std::vector<TrackerRow>& rows) {
  const std::size_t last = rows.empty() ? 0 : (rows.size() - 1) / slots.size() * slots.size();
  // The quest that the player has chosen moves when he takes it. It doesn't move out of his sight.
  const bool isInSight = firstDrawn == *firstShown && *chosen > 0 && std::ranges::count(slots, *chosen, &Place::id) > 0;
  if (isInSight) {
    const std::size_t at = std::ranges::find(rows, *chosen, &TrackerRow::id) - rows.begin();
    *firstShown = at - at % slots.size();
  }
  firstDrawn = *firstShown = std::min(*firstShown, last);
  rowCount = rows.size();
  for (std::size_t i = 0; i < slots.size(); ++i) {
    const bool filled = *firstShown + i < rows.size();
    slots[i].ground->setVisible(filled);
    if (!filled) slots[i].id = 0;
    else slots[i].show(rows[*firstShown + i], slotHeight);
  }
  chooseAmong(slots);
}

void Tracker::showList(const std::vector<TrackerRow>& rows) {
  const bool heldOthers = listed.empty();  // the list has just shown the team or the dragon ridge
  if (heldOthers || !std::ranges::equal(rows, listed, {}, &TrackerRow::id, &Place::id)) {
    list.clear();
    listed.clear();
    for (const TrackerRow& row : rows) {
      const Widgets built("主界面UI2.5");
      listed.push_back({row.id, built.widget<Image>("row"), built.widget<Label>("row text")});
      built.onTap("row", [this, id = row.id] { tapped(id); });
      list->append(Held<Node>(&built.root()));
    }
  }
  for (std::size_t i = 0; i < rows.size(); ++i) {
    listed[i].show(rows[i], rowHeight);
    listed[i].ground->parent()->setSize(listed[i].ground->size());
  }
  chooseAmong(listed);
}

bool Tracker::turnsTo(float travel) const {
  return travel > tapTravel ? *firstShown + slots.size() < rowCount : *firstShown > 0 && travel < -tapTravel;
}

// Highlights the quest that the player has chosen, or else the first main quest.
void Tracker::chooseAmong(const std::vector<Place>& places) {
  const auto main = std::ranges::find_if(places, [](const Place& place) { return isMainQuest(place.id); });
  if (*chosen <= 0 && main != places.end()) *chosen = main->id;
  light(places);
}

void Tracker::light(const std::vector<Place>& places) {
  for (const Place& place : places)
    if (place.id != 0) place.ground->child(glow)->setVisible(place.id == *chosen);
}

// Shows the button that leads to ways to a resource, if a quest that the hero has taken needs one. The last such quest decides.
void Tracker::offerWays() {
  constexpr int lastWithWays = 999;
  resource = 0;
  for (const QuestRecord& quest : MissionInfo->GetAllMissionData()) {
    if (quest.nID > lastWithWays) continue;
    const int wanted = mydb_questinfo_tbl[quest.nID]["资源提示"];
    if (wanted && (quest.nActionType == QUESTDOING || quest.nActionType == QUESTCOMPLETED)) resource = wanted;
  }
  hud.showIf(resource != 0, "ways");
  if (!resource) CloseUI_ResourceTips();
}

void Tracker::tapped(int id) {
  if (getHeroBeControl()) return;
  MissionInfo->OperateFunctionByMissionID(id);
  if (id > 0) {
    const QuestRecord* quest = MissionInfo->GetDataByMissionID(id);
    if (!quest) return;
    const TableRow row = mydb_questinfo_tbl[id];
    if (const int guide = row["点击任务目标挂接引导编号"]; guide && quest->nActionType == QUESTDOING)
      PlayGuide(guide, row["是否需要引导蒙版"] == 1);
  }
  *chosen = id;
  light(inSlots ? slots : listed);
}

// --- The dragon ridge

void Tracker::showRidge() {
  const int mark = Map_GetNowMapData().nSpecialMark;
  hud.picture("quest title",
              mark == MapMark::dragonRidge ? "res/UIEditor/Zhujiemian/taskname2.png" : "res/UIEditor/Zhujiemian/fuben.png");
  if (mark == MapMark::dragonRidge) {
    showRidgeRows(list);
  } else if (mark != MapMark::treasureVault) {  // the treasure vault has a panel of its own
    if (const NodeRef instance = UI_MoLongLing_FuBenCell(mark == MapMark::bloodRoad ? 5 : 6))
      list->append(Held<Node>(instance.get()));
  }
}

// --- For the rest of the HUD

void Tracker::setVisible(bool visible) {
  hud.show({"quest box", "quest fold"}, visible);
  if (visible) update();
  else hud.hide({"ways"});
}

float Tracker::wayOut() const { return list->size().width + coveredEnd; }

void Tracker::slide() {
  inPlace = !inPlace;
  hud.widget("quest box")->run(moveBy(0.6f, {inPlace ? wayOut() : -wayOut(), 0}).ease(Ease::exponentialOut));
  hud.picture("quest fold", inPlace ? "res/UIEditor/Zhujiemian/taskyou1.png" : "res/UIEditor/Zhujiemian/taskzuo2.png");
}

void Tracker::bringBack() {
  if (inPlace) return;
  inPlace = true;
  hud.widget("quest box")->setVisible(true);
  hud.widget("quest box")->moveBy(wayOut(), 0);
  hud.picture("quest fold", "res/UIEditor/Zhujiemian/taskzuo1.png");
}

NodeRef Tracker::waysTo(int type) const {
  const NodeRef button = hud.widget("ways");
  return UI_ResourceTips(type, button->screenPoint({button->size().width, 0}).x);
}

void g_setMissionBoxStyle(int style) {
  constexpr int threeAtATime = 2;
  if (changeTo(inSlots, style == threeAtATime)) g_UpdateCurMissionBox();
}
int g_GetClickMissionID() { return *chosen ? *chosen : -1; }
