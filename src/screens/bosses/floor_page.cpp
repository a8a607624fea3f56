/*
 * Builds the boss hub's page for the illusion realm or the dark hall, and holds the functions that
 * find and draw their bosses. FloorPage::update() renews both lists, and a tap on a floor returns
 * to it through select(). Which floors exist follows from bossesOnFloor(), which reads a table for
 * the realm and the states told by the server for the hall. Entering the realm leads to a dialog
 * that checks the demands, while the hall is entered from here.
 */
#include "base/levels.h"
#include "base/screen.h"
#include "engine/change.h"
#include "screens/bosses.h"
#include "screens/bosses/floors.h"
#include "screens/kit/monster_model.h"
#include "screens/kit/reward_row.h"
#include "screens/kit/slots.h"
#include "screens/world.h"
#include "state/boss_travel.h"
#include "world/roles.h"

namespace {

using namespace COLOR_RICH;
constexpr Ink white{20, White}, green{20, Green}, orange{20, Orange}, red{20, Red};

const RewardSlots slots{.slots = inRow("reward", 9), .scale = 0.75f};

// Returns the floors that have bosses. In the dark hall, only the server tells which ones are open.
std::vector<int> floorsOf(int kind) {
  // Counts up from 1 and stops at the first floor without bosses, so the floors must follow each
  // other without a gap: bosses on 1, 2 and 4 give only 1 and 2.
  std::vector<int> floors;
  for (int floor = 1; !bossesOnFloor(kind, floor).empty(); ++floor) floors.push_back(floor);
  return floors;
}

class FloorRow : public Row<int> {
 public:
  explicit FloorRow(FloorPage* page, bool isHall) : Row("BOSS功能1"), page(page), isHall(isHall) {
    onTap("choose", [this] { this->page->select(entry()); });
  }
  void draw(const int& floor) override {
    widget<Image>("choose")->wear(floor == page->selected() ? "row.on" : "row.off");
    write("name", markup(22, PaleGold, (isHall ? "暗殿" : "幻境") + g_numChangeCharacter(floor) + "层"));
    // Centres the name vertically, for a text that hangs down from its position: in a row 60 high,
    // a text 24 high is put at 42 and leaves 18 above and below.
    widget("name")->setPosition(widget("name")->position().x, (root().size().height + widget("name")->size().height) / 2);
  }

 private:
  FloorPage* const page;
  const bool isHall;
};

class BossCell : public Row<int> {
 public:
  BossCell() : Row("BOSS幻境4") {}
  void draw(const int& boss) override {
    drawFloorBoss(*this, boss);
    const BossState* state = bossState(boss);
    if (!state) return writeStanding(*this, "", true);
    const RoleRef<HeroRecord> hero = PlayerPool.getHero();
    const double power = bosshuanjing_tbl_index(boss)["进入所需战力"].number();
    const int level = mydb_boss_tbl[boss]["BOSS房间等级限制|nLimitLV"];
    // The first case that fits wins. A hero who is too weak for the realm or too low for the hall
    // sees that demand even while the boss is away; the time is told only to those who could
    // fight.
    if (bossKind(boss) == illusionBoss && static_cast<double>(hero->nFighting) < power)
      writeStanding(*this, red("(" + returnNumerStr(power) + "战力可挑战)"), false);
    else if (bossKind(boss) == darkHallBoss && hero->dwLevel < level)
      writeStanding(*this, red("(" + ReincarnationInfo.getShowLv(level).text + "级可挑战)"), false);
    else if (state->dwTime() > 0) writeStanding(*this, red("(" + std::to_string(state->minutes()) + "分钟后刷新)"), false);
    else writeStanding(*this, markup(20, PaleGold, "(已刷新)"), true);
  }
};

std::string prizeNote() {
  return white("对BOSS造成伤害前10名玩家可获得“") + orange("5000点功勋值") + white("”今日还可获取") +
         green(std::to_string(BossInfo->prizesLeft) + "次") + white("功勋奖励");
}

}  // namespace

// Floor 3 has a fixed text and floor 4 takes its level from the table, where the last matching row
// counts. The other floors share a general note.
std::string darkHallNote(int floor) {
  if (floor != 3 && floor != 4) return white("开服时间越长，BOSS等级越高，掉落越好");
  if (floor == 3) return white("开服") + green("第20天") + white("后开启");
  int level = 0;
  for (const TableRow boss : mydb_boss_tbl)
    if (boss["BOSS类型|btBossType"] == darkHallBoss && boss["层数"] == floor) level = boss["BOSS房间等级限制|nLimitLV"];
  return green(ReincarnationInfo.getShowLv(level).text + "级") + white("后开启");
}

std::vector<int> bossesOnFloor(int kind, int floor) {
  std::vector<int> bosses;
  if (kind == illusionBoss) {
    for (const TableRow row : mydb_bosshuanjing_tbl)
      if (row["幻境层数"] == floor) bosses.push_back(row["BOSSid"]);
  } else {
    // Until the server has told the states, the hall has no bosses here and therefore no floors.
    for (const auto& [id, state] : BossInfo->states)
      if (state.dwType == darkHallBoss && mydb_boss_tbl[id]["层数"] == floor) bosses.push_back(id);
  }
  return bosses;
}

// The realm's own table has priority for the name and the head, and the common table fills in for
// bosses that aren't in it. The level is from the common table in both cases.
void drawFloorBoss(const Widgets& row, int boss) {
  const TableRow common = mydb_boss_tbl[boss], illusion = bosshuanjing_tbl_index(boss);
  row.write("name", markup(22, White, illusion ? illusion["BOSS名称"] : common["BOSS名称|BossName"]));
  row.write("level", white(ReincarnationInfo.getShowLv(common["BOSS等级|BossLevel"]).text + "级"));
  row.widget<Image>("head")->show(headIcon(illusion ? illusion["BOSS头像"] : common["BOSS头像|BossHead"]));
}

void writeStanding(const Widgets& row, std::string_view markup, bool ready) {
  row.write("standing", markup);
  row.widget("head")->setLook(ready ? Look::plain : Look::grey);
}

FloorPage::FloorPage(int kind) : Widgets("BOSS幻境"), kind(kind) {
  list("floors")->showBar(false);
  onTap("enter", [this] { enter(); });
  // `floor` is still 0, so this isn't taken for a repeated choice and does the first update().
  select(1);
}

void FloorPage::select(int wanted) {
  if (wanted == floor) return;
  floor = wanted;
  list("bosses").clear();
  update();
}

// The rewards of the first boss stand for the whole floor. Only floors 3 and 4 of the hall show a
// cost.
void FloorPage::describe(int first) {
  const bool isHall = kind == darkHallBoss;
  const bool costs = isHall && (floor == 3 || floor == 4);
  write("cost", costs ? white("消耗") + green("暗殿" + g_numChangeCharacter(floor) + "层凭证*1") : "");
  g_InitItemCell(*this, slots, rewardsOfClass(isHall ? mydb_boss_tbl[first] : bosshuanjing_tbl_index(first)));
}

void FloorPage::update() {
  const std::vector<int> bosses = bossesOnFloor(kind, floor);  // a floor of the dark hall may open while the page is open
  list("floors").renew<FloorRow>(floorsOf(kind), {.gap = 8}, this, kind == darkHallBoss);
  list("bosses").renew<BossCell>(bosses, {.gap = 12, .perLine = 2});
  showIf(!bosses.empty(), "floor");
  write("note", kind == darkHallBoss ? darkHallNote(floor) : prizeNote());
  // update() may run often, but the description is redrawn only when the first boss has changed.
  // An empty floor gives 0, for which there is nothing to describe.
  if (const int first = bosses.empty() ? 0 : bosses.front(); changeTo(described, first) && first) describe(first);
  // Only the hall greys the button by level; for the realm, FantasyTips checks the demands after
  // the tap. An empty floor is left out because front() needs an element.
  if (kind == darkHallBoss && !bosses.empty())
    grey("enter", PlayerPool.getHero()->dwLevel < mydb_boss_tbl[bosses.front()]["BOSS房间等级限制|nLimitLV"]);
}

void FloorPage::enter() {
  if (kind == illusionBoss) return PushUI(UI_FantasyTips(floor));
  goToDarkHall(floor, bossesOnFloor(kind, floor).front());
  showWorld();
}
