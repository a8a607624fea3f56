/*
 * Holds what the server tells about the two generators, works out their rates, capacities and
 * filling times from the table jiulongbi, and sends the requests to raise or empty them. Told
 * levels pass through known, so a stored level has a row in the client's table or is 0. Amounts go
 * through amountOf, which scales the tree's by the hero's row and leaves the wall's as they are.
 * Requests don't change the records; new values arrive in told, and the texts of answers go out
 * through generatorAnswered.
 */
#include "state/generators.h"

#include <algorithm>
#include <cmath>

#include "base/messages.h"
#include "base/text.h"
#include "proto/dungeons.pb.h"
#include "state/amounts.h"
#include "world/roles.h"

namespace {

const Table mydb_jiulongbi_tbl{"jiulongbi"};
constexpr int levels = 45;                                                       // the rows of the tree follow those of the wall
constexpr int ofTree = 6, ofWall = 7, capacity = 8, ingots = 9, condition = 12;  // columns

// The tree's amounts are multiples of a unit that grows with the hero's level.
double perHero(Generator kind, int column, const TableRow& ofHero) {
  constexpr int treeRate = 18, treeCapacity = 19;
  if (kind == nineDragonWall) return 1;
  const double share = ofHero[column == capacity ? treeCapacity : treeRate].number();
  // A share that isn't above 0 counts as 1, so the table's amount then stands unscaled.
  return share > 0 ? share : 1;
}
std::int64_t amountOf(Generator kind, int level, int column, const TableRow& ofHero) {
  // Rounded after scaling: 2.5 times 3 gives 8.
  return std::llround(generatorRow(kind, level)[column].number() * perHero(kind, column, ofHero));
}

const char* limitOf(Generator kind) { return kind == nineDragonWall ? "九龙壁限制" : "封灵树限制"; }

// A server may know more levels than the client's table.
int known(Generator kind, int level) {
  // A told level of 60 becomes 45, then falls further until the table has a row for it.
  level = std::clamp(level, 0, levels);
  while (level > 0 && !generatorRow(kind, level)) --level;
  return level;
}

const On<dungeons::stNineWallAndTree> told{[](const dungeons::stNineWallAndTree& told) {
  enum { all, wall, tree };
  // Fields that the message leaves out haven't changed.
  if (told.msgtype() == all || told.msgtype() == wall) {
    GeneratorRecord& now = (*generators)[nineDragonWall];
    if (told.has_walllev()) now.level = known(nineDragonWall, told.walllev());
    // Amount and time are set together, since secondsToFull subtracts the time that has passed
    // since then.
    if (told.has_wallgoldcur()) {
      now.store = told.wallgoldcur();
      now.storeToldAt = runTime();
    }
    if (told.has_conditionvalue()) now.progress = told.conditionvalue();
  }
  if (told.msgtype() == all || told.msgtype() == tree) {
    GeneratorRecord& now = (*generators)[spiritTree];
    if (told.has_treelev()) now.level = known(spiritTree, told.treelev());
    if (told.has_treeexp()) {
      now.store = amountTold(told.treeexp());
      now.storeToldAt = runTime();
    }
    if (told.has_treeconvalue()) now.progress = told.treeconvalue();
  }
  generatorsTold();
}};

const On<dungeons::stQueryGradeWall_Ret> raised{[](const dungeons::stQueryGradeWall_Ret& told) {
  constexpr std::string_view texts[] = {"升级成功",         "条件未达成",   "功能尚未开启",    "元宝不足",
                                        "已经达到最高等级", "未知的错误码", "VIP等级尚未达到", "其他意外错误"};
  // The code is the index into the texts: 3 gives "元宝不足". Codes outside the list get the text for
  // an unknown code.
  const int code = told.thecode();
  generatorAnswered(code >= 0 && code < std::ssize(texts) ? texts[code] : "未知的错误码");
}};

const On<dungeons::stQueryPrizeNineWallRet> claimed{[](const dungeons::stQueryPrizeNineWallRet& told) {
  constexpr std::int64_t messages = 750'000;
  constexpr int nothingThere = 1;
  const std::string_view text = mydb_systemmessage_tbl[messages + told.thecode()][2];
  generatorAnswered(told.thecode() == nothingThere ? "" : text);
}};

}  // namespace

TableRow generatorRow(Generator kind, int level) {
  // Tree level 3 is row 3 + 1 * 45 = 48. Without the range check, wall level 46 would read the
  // tree's first row and tree level 0 the wall's last.
  return level >= 1 && level <= levels ? mydb_jiulongbi_tbl[level + kind * levels] : TableRow();
}
int itemToWear(const TableRow& row, int job) {
  constexpr int byClass = 16;  // column
  return Split(row[byClass], "|")[job];
}
TableRow rowOfHero() { return exp_table_index(PlayerPool.getHero()->dwLevel, PlayerPool.getHero()->job); }
std::int64_t rateOf(Generator kind, int level, const TableRow& ofHero) {
  return amountOf(kind, level, kind == nineDragonWall ? ofWall : ofTree, ofHero);
}
std::int64_t capacityOf(Generator kind, int level, const TableRow& ofHero) { return amountOf(kind, level, capacity, ofHero); }
double secondsToFull(Generator kind) {
  // These names bind by position, so they must follow the order of the fields in GeneratorRecord.
  const auto& [level, store, progress, toldAt] = (*generators)[kind];
  const std::int64_t rate = rateOf(kind, level);
  if (rate <= 0) return 0;
  // Capacity 1000, store 400 and a rate of 60 give 600 seconds; told 100 seconds ago, 500 remain.
  // The result falls below 0 when the store has been full for a while.
  return static_cast<double>(capacityOf(kind, level) - store) / static_cast<double>(rate) * 60 - (runTime() - toldAt);
}

bool vipAllows(Generator kind, int level) { return mydb_vipconfig_tbl[PlayerPool.getHero()->VIPLevel][limitOf(kind)] >= level; }
std::optional<int> vipFor(Generator kind, int level) {
  // Takes the first row that allows the level, so finding the lowest VIP level relies on the
  // table's ascending order.
  for (const TableRow row : mydb_vipconfig_tbl)
    if (row[limitOf(kind)] >= level) return row.key();
  return {};
}
bool canRaiseFree(Generator kind) {
  const auto& [level, store, progress, toldAt] = (*generators)[kind];
  const TableRow row = generatorRow(kind, level);
  // The condition is read from the row of the present level, not the next. Level 0 and the last
  // level can't be raised, since one of the two rows is missing.
  return row && generatorRow(kind, level + 1) && progress >= row[condition] && vipAllows(kind, level + 1);
}
bool canRaiseForIngots(Generator kind) {
  const int level = (*generators)[kind].level;
  const TableRow row = generatorRow(kind, level);
  return row && generatorRow(kind, level + 1) && PlayerPool.getHero()->dwZhuGold >= row[ingots] && vipAllows(kind, level + 1);
}

void askForGenerators() { send(dungeons::QueryGenerators()); }
Sent raiseGenerator(Generator kind, bool forIngots) {
  dungeons::stQueryGradeWall raise;
  raise.set_iswall(kind == nineDragonWall);
  raise.set_isyb(forIngots);
  return send(raise);
}
void claimGenerator(Generator kind) {
  dungeons::stQueryPrizeNineWall claim;
  claim.set_iswall(kind == nineDragonWall);
  send(claim);
}
