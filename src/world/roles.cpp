/*
 * Moves roles from cell to cell, turns touches into walks and talks, and tells friends from foes.
 * The stepList works as a stack: its last entry comes next, and ways, journeys to other maps and
 * orders are placed accordingly. walk() lets the drawn position follow logicPos and calls
 * takeStep() whenever it has caught up; arrive() resumes a journey on the next map. Roles are
 * looked up by id, since they can leave the view at any time.
 */
#include "world/roles.h"

#include <algorithm>
#include <limits>
#include <utility>

#include "base/covered.h"
#include "base/per_login.h"
#include "engine/timer.h"
#include "world/map.h"
#include "world/selection.h"

namespace {

constexpr float cellsPerSecond = 4;
constexpr int talkingDistance = 2;

// Lets the hero talk to the NPC before him. If he has walked there by himself while the player reads a page, the talk begins when
// the page closes.
PerLogin<Timer> patience;
void talkTo(int id) {
  const RoleRef<Role> npc = PlayerPool.getPlayerById(id);
  const RoleRef<HeroRecord> hero = PlayerPool.getHero();
  if (!npc || !hero || steps(hero->logicPos, npc->logicPos) > talkingDistance) return;
  // Only the id is kept for the next try, so that the NPC is looked up and the distance tested
  // again.
  if (isWorldCovered()) {
    *patience = after(0.2, [id] { talkTo(id); });
    return;
  }
  hero->face(npc->logicPos);
  npcTouched(npc);
}

// The way to a cell that avoids gates if possible, since the hero would be taken to another map by stepping on one.
std::vector<MapCell> wayTo(MapCell to) {
  const MapCell from = PlayerPool.getHero()->logicPos;
  const std::vector<MapCell> way = nowWalkGrid().path(from, to);
  std::vector<bool> blocked = nowMap().blocked;
  bool crossesGate = false;
  for (const Gate& gate : nowMap().gates) {
    const MapCell cell = gate.cell();
    // A gate that is itself the goal stays open. The test with free() also keeps the index below
    // within the map.
    if (cell == to || cell == from || !nowWalkGrid().free(cell)) continue;
    blocked[cell.y * nowMap().side + cell.x] = true;
    crossesGate |= std::ranges::count(way, cell) > 0;
  }
  if (!crossesGate) return way;
  const std::vector<MapCell> around = WalkGrid(nowMap().side, blocked).path(from, to);
  // If closing the gates cuts off the goal, path() ends at the nearest cell it can reach. A
  // different end therefore means that the gate must be crossed. `way` isn't empty here, as it
  // contains a gate.
  return !around.empty() && around.back() == way.back() ? around : way;
}

}  // namespace

// The next step is the last entry: a way A, B, C is stored as C, B, A, on top of what is already
// there.
void StepList::addNext(const std::vector<MapCell>& way) {
  for (auto cell = way.rbegin(); cell != way.rend(); ++cell) push_back({.x = cell->x, .y = cell->y});
}
// Entries at the beginning are walked last, so this cuts the far end: removeFirst(2) leaves the
// first 8 cells of a way of 10.
void StepList::removeFirst(int count) { erase(begin(), begin() + std::min<std::ptrdiff_t>(count, size())); }

// --- Every role

void Role::standAt(MapCell cell) {
  logicPos = cell;
  sencePos = TransLogicPosToWorldPosVec2(cell);
}

void Role::face(MapCell cell) {
  if (cell != logicPos) dir = directionTo(logicPos, cell);
}

void Role::walk(float seconds) {
  if (state == "die") stepList.clear();
  do {
    const Vec2 way = TransLogicPosToWorldPosVec2(logicPos) - sencePos;
    // Measured in cells, since these aren't square in pixels. With 0.1 seconds and one cell to go,
    // reach is 0.4 cells; with three to go, the pace is 2.5 times as fast and reach is 1.
    const float cells = length(TransSencePosToLogicPosVec2_float(way));
    // A role that is behind the position told by the server walks faster.
    const float reach = seconds * cellsPerSecond * std::max(1.f, cells - 0.5f);
    if (reach < cells) {
      sencePos = sencePos + way * (reach / cells);
      return;
    }
    sencePos = sencePos + way;
    // Time left over goes into the next step: of 0.5 seconds, one cell uses 0.25. The test avoids
    // dividing 0 by 0.
    if (cells > 0) seconds -= seconds * cells / reach;
  } while (takeStep());
}

// Takes the next entry of the walk. Returns whether the role is now walking to another cell.
bool Role::takeStep() {
  if (!stepList.empty() && stepList.back().x >= 0) {
    const MapCell next{stepList.back().x, stepList.back().y};
    stepList.pop_back();
    // Turns before logicPos changes, as the direction is taken from the old cell. sencePos stays
    // behind, and walk() lets it catch up.
    face(next);
    logicPos = next;
    state = "run";
    if (id == PlayerPool.heroId && onHeroStep) onHeroStep(next);
    return true;
  }
  if (state == "run") state = "stand";
  // The order may clear the list or start another walk, so it is held by a copied pointer and
  // removed only if it is still the last entry. A journey stays until arrive() takes it.
  if (!stepList.empty())
    if (const auto order = stepList.back().order) {
      (*order)();
      if (!stepList.empty() && stepList.back().order == order) stepList.pop_back();
    }
  return false;
}

void Role::touchevent() {
  SetTouchPlayer_UI_TargetSelet(id);
  const RoleRef<HeroRecord> hero = PlayerPool.getHero();
  if (!hero) return;
  if (pType == loot) return hero->runByAStar(logicPos.x, logicPos.y);
  if (GetRelation(*this) == hostile) foeTouched(PlayerPool.getPlayerById(id));
  if (pType != npc) return;
  if (steps(hero->logicPos, logicPos) <= talkingDistance) return talkTo(id);
  hero->runByAStar(logicPos.x, logicPos.y);
  // The way is shortened before the order is inserted, since that goes to the same end of the list
  // and would be cut off. The order keeps the id, as this role may be gone by then.
  hero->stepList.removeFirst(talkingDistance);
  hero->insertCustomOrder([id = id] { talkTo(id); });
}

// --- The hero

bool HeroRecord::isAbleMove() const { return state != "die" && Map_GetNowMapData().MapID != 0; }

void HeroRecord::runByAStar(int x, int y, int mapId) {
  stepList.clear();
  addWay(mapId ? mapId : Map_GetNowMapData().MapID, {x, y});
}

void HeroRecord::addWay(int mapId, MapCell to) {
  if (mapId != Map_GetNowMapData().MapID) {
    const Gate* gate = gateTowards(mapId);
    if (!gate) return stepList.clear();  // drops the orders, too: they were meant for the destination
    // Lies beneath the way to the gate. From map 1 to 3 by way of 2, arrive() takes this entry on
    // map 2 and calls addWay() again for the next gate.
    stepList.push_back({.mapId = mapId, .there = to});
    to = gate->cell();
  }
  stepList.addNext(wayTo(to));
}

void HeroRecord::insertCustomOrder(std::function<void()> order) {
  // Goes to the beginning, so it runs after all steps, journeys and orders already in the list.
  stepList.insert(stepList.begin(), {.order = std::make_shared<const std::function<void()>>(std::move(order))});
}

// changeMap() must come first, as addWay() starts from the present map. Steps left from the old
// map are dropped; orders beneath a journey stay, but without a journey they go as well.
void HeroRecord::arrive(MapCell cell) {
  standAt(cell);
  while (!stepList.empty() && !stepList.back().mapId) stepList.pop_back();
  if (stepList.empty()) return;
  const Step journey = stepList.back();
  stepList.pop_back();
  addWay(journey.mapId, journey.there);
}

// --- Those in view

template <class T>
std::shared_ptr<T> RoleRef<T>::operator->() const {
  if (std::shared_ptr<T> found = role.lock()) return found;
  // A single object, so that references into it stay valid. It is never destroyed: screens that are open when the client ends
  // still read roles.
  static const auto& nobody = *new std::shared_ptr<T>(std::make_shared<T>());
  *nobody = T();
  return nobody;
}
template class RoleRef<Role>;
template class RoleRef<HeroRecord>;

RolesInView::RolesInView() = default;
RolesInView::~RolesInView() = default;

RoleRef<HeroRecord> RolesInView::getHero() const {
  const auto found = playerList.find(heroId);
  return found == playerList.end() ? nullptr : std::dynamic_pointer_cast<HeroRecord>(found->second);
}

RoleRef<Role> RolesInView::getPlayerById(int id) const {
  const auto found = playerList.find(id);
  return found == playerList.end() ? nullptr : found->second;
}

RoleRef<Role> RolesInView::getNPCInScreenByID(int npcId) const {
  for (const auto& [id, role] : playerList)
    if (role->pType == Role::npc && role->crettypeid == npcId) return role;
  return {};
}

int RolesInView::GetLenthByTarPos(int x, int y, int mapId) const {
  const RoleRef<HeroRecord> hero = getHero();
  if (!hero || mapId != Map_GetNowMapData().MapID) return std::numeric_limits<int>::max();
  return steps(hero->logicPos, {x, y});
}

std::vector<RoleRef<Role>> RolesInView::allInScreen(Role::Kind kind) const {
  std::vector<RoleRef<Role>> found;
  for (const auto& [id, role] : playerList)
    if (role->pType == kind) found.push_back(role);
  return found;
}

void RolesInView::removeAllPlayer(bool exceptHero) {
  std::erase_if(playerList, [&](const auto& entry) { return !exceptHero || entry.first != heroId; });
}

std::string_view GetRelation(const Role& role) {
  enum { infamous = 1, team, guild, everybody };  // pkMode: attacks infamous players, all but the team or guild, or everybody
  const RoleRef<HeroRecord> hero = PlayerPool.getHero();
  if (role.pType == Role::monster && role.szMasterName.empty()) return hostile;
  const bool own = role.id == hero->id || (!role.szMasterName.empty() && role.szMasterName == hero->fullname);
  if (own || role.pType == Role::npc || role.pType == Role::loot) return friendly;
  // This goes only one level deep, as the master is a player. If he isn't in view, the creature is
  // judged by its own team and guild.
  if (role.pType == Role::monster)  // a summoned creature is on its master's side
    for (const auto& [id, other] : PlayerPool.playerList)
      if (other->pType == Role::player && other->fullname == role.szMasterName) return GetRelation(*other);
  const bool inTeam = role.dwGroupId && role.dwGroupId == hero->dwGroupId;
  const bool inGuild = role.ClanID && role.ClanID == hero->ClanID;
  if (hero->pkMode == everybody || (hero->pkMode == team && !inTeam) || (hero->pkMode == guild && !inGuild) ||
      (hero->pkMode == infamous && role.infamy))
    return hostile;
  return inTeam || inGuild ? friendly : neutral;
}
std::string_view GetRelation(int roleId) { return GetRelation(*PlayerPool.getPlayerById(roleId)); }

int GetSeletedTarget() {
  // chosenRole goes before pickedRole. An id that isn't in view is passed over but not cleared, so
  // it counts again if the role returns.
  for (const int id : {chosenRole, pickedRole})
    if (PlayerPool.playerList.contains(id)) return id;
  return 0;
}
void SetTouchPlayer_UI_TargetSelet(int roleId) { chosenRole = roleId; }
void CancelNowSelected() { chosenRole = pickedRole = 0; }
