// Everything that a hero needs can be obtained where the window of the item sends him.
#include <algorithm>
#include <filesystem>
#include <fstream>
#include <regex>
#include <set>

#include "base/classes.h"
#include "base/text.h"
#include "client.h"
#include "practice/finds.h"
#include "practice/player.h"
#include "state/bosses.h"
#include "state/companions.h"
#include "state/features.h"
#include "state/function_gate.h"
#include "state/growing.h"
#include "state/inscriptions.h"
#include "state/items.h"
#include "state/resources.h"

namespace {

// The finds are computed from a hero given by value, with just job and level set, so no test here
// calls enterPracticeWorld.
struct Sources : Client {
  static constexpr int jobs[] = {0, 1, 2};
  static PracticeCharacter hero(int job, int level) { return {.job = job, .level = level}; }
};

// Checks the prices in all tables: for features that grow, entrances and exchanges.
TEST_F(Sources, ThereAreForAllThatAnythingCosts) {
  constexpr int melted = 701046, fromSuits = 701047, composed = 801022;
  // These three count as obtainable whether or not the loops below come across them. The finds of
  // all heroes join one set, so it is enough that some hero can get an item.
  std::set<int> had{melted, fromSuits, composed};
  for (const int job : jobs)
    for (const int level : {1, 15, 30, 50, 70, 300})
      for (const Way way : {Way::bosses, Way::hunting, Way::events})
        for (const auto& finds : {goodsOf(way, hero(job, level)), piecesOf(way, hero(job, level))})
          had.insert(finds.begin(), finds.end());
  for (const TableRow goods : mydb_shopmall_tbl) had.insert(goods["物品ID|nItemID"]);
  had.insert({GRT_GOLD, GRT_YB, GRT_EXP});

  for (const auto& file : std::filesystem::directory_iterator(RESOURCES "/tables")) {
    const std::string name = file.path().stem().string();
    std::string header;
    // The names of the columns are needed before the rows can be asked for them, so the first line
    // is read from the file itself.
    std::getline(std::ifstream(file.path()), header);
    for (const Cell column : Split(header, ",")) {
      if (column.find("消耗") == column.npos) continue;
      for (const TableRow row : Table(name.c_str())) {
        const std::string cost(row[column]);
        // Cells may mix items with counts and separators, so six digits in a row are a candidate:
        // 701046-20|701047-5 would give 701046 and 701047. A longer number gives its first six
        // digits, and what isn't a key of the item table is dropped next.
        static const std::regex number("[0-9]{6}");
        for (std::sregex_iterator found(cost.begin(), cost.end(), number), end; found != end; ++found)
          if (const int item = std::stoi(found->str()); mydb_item_base_tbl.has(item)) {
            EXPECT_TRUE(had.contains(item)) << itemName(item) << ", which " << name << " asks for";
          }
      }
    }
  }
}

// The window of an item lists ways to it. Resources have features of their own.
TEST_F(Sources, AreWhereTheWindowOfAnItemSendsThePlayer) {
  // The keys are the numbers by which the items' own lists name a way, so the values of Way and
  // the FunctionIds below share one map.
  std::map<int, std::set<int>> had;
  // Levels are tried one by one up to 100 and then in tens (99, 100, 110, up to 300), which makes
  // 120 levels.
  for (const int job : jobs)
    for (int level = 1; level <= 300; level += level < 100 ? 1 : 10)
      for (const Way way : {Way::bosses, Way::hunting, Way::events})
        for (const auto& finds : {goodsOf(way, hero(job, level)), piecesOf(way, hero(job, level))})
          had[static_cast<int>(way)].insert(finds.begin(), finds.end());
  constexpr struct {
    FunctionId way;
    const char *table, *column;
  } prizes[] = {{features::storyDungeons, "pinsinfo", "奖励显示"},   {features::decomposition, "fenjie", "获得道具"},
                {features::decomposition, "fenjie", "概率获得"},     {features::godSuits, "shopmall", "物品ID|nItemID"},
                {features::godSuits, "duanzaohecheng", "合成道具"},  {features::shoppingMall, "shopmall", "物品ID|nItemID"},
                {features::treasureHunt, "xunbao", "物品"},          {features::fightSoulDungeon, "dayins", "奖励类型"},
                {features::synthesis, "hecheng", "获得道具"},        {features::pavilion, "zuduifb", "波数奖励"},
                {features::pointsMall, "xunbaojifenshop", "物品ID"}, {features::furnace, "daojuronghe", "获得道具"}};
  // An entry such as 702002-5 counts for the number before the dash. Rows with the same feature
  // fill one set, so an item needs to be in just one of its tables.
  for (const auto& [way, table, column] : prizes)
    for (const TableRow row : Table(table))
      for (const Cell entry : Split(row[column], "|")) had[way].insert(int(Split(entry, "-")[0]));

  // A way that neither loop above has entered is skipped, so an item that names no other ways
  // passes unchecked.
  for (const TableRow item : mydb_item_base_tbl)
    for (const Cell way : Split(item["产出途径|Accessmethod"], "|"))
      if (had.contains(way) && itemType(item.key()) != ITEM_TYPE_RESOURCE) {
        EXPECT_TRUE(had[way].contains(item.key())) << itemName(item.key()) << " (" << item.key() << "), way " << int(way);
      }
}

TEST_F(Sources, IncludeTheRecipesOfEquipment) {
  // The count must be exactly 1, so the test fails both when the equipment doesn't name this way
  // and when it names it twice.
  const Cell synthesis("56");
  for (const TableRow recipe : Table("hecheng")) {
    const int made = Split(recipe["获得道具"], "-")[0];
    if (!placeOf(made)) continue;
    EXPECT_EQ(std::ranges::count(Split(mydb_item_base_tbl[made]["产出途径|Accessmethod"], "|"), synthesis), 1) << itemName(made);
  }
}

TEST_F(Sources, AGodWeaponBringsThePointsForAllTalents) {
  // Ten rows of the table stand for one point, and the division drops the remainder: 95 rows would
  // pay for 9 points.
  constexpr int levelsForPoint = 10;
  for (const int job : jobs) {
    int points = 0;
    for (const TableRow talent : Table("tianfu"))
      if (talent["职业"] == job) points += int(talent["需要消耗天赋点数"]);
    EXPECT_LE(points, Table("shenbing").size() / levelsForPoint) << "class " << job;
  }
}

// A page that lacks something opens the window of that item.
TEST_F(Sources, AreNotThePagesWhereTheyAreNeeded) {
  std::map<int, std::set<int>> needs;  // by feature
  constexpr int most = 100;            // the places of cards are their ids
  // The loop's condition tests rules.costs before any call, because a feature may come without it.
  for (const Growing* feature : everyGrowing())
    for (int place = 0; feature->rules.costs && place < std::min(feature->rules.places, most); ++place)
      for (int level = 1; level <= feature->highest(place); ++level)
        for (const Cost& cost : feature->rules.costs(feature->rules.row(place, level)))
          needs[feature->rules.function].insert(cost.item);
  EXPECT_GT(needs.size(), 20u);
  for (const TableRow item : mydb_item_base_tbl)
    for (const Cell way : Split(item["产出途径|Accessmethod"], "|")) {
      constexpr int lastFunction = 100;  // larger numbers only name a text, unless they have an f
      if (!way.starts_with('f') && way > lastFunction) continue;
      // With an f the number is a function whatever its size: f150 gives 150, while a plain 150
      // was skipped above. A function without known costs gets an empty set, which forbids
      // nothing.
      const int function = way.starts_with('f') ? Cell(way.substr(1)) : way;
      EXPECT_FALSE(needs[function].contains(item.key())) << itemName(item.key()) << " (" << item.key() << "), way " << function;
    }
}

// Some features open long after the level of the equipment that they take.
TEST_F(Sources, StillLeaveWhatLateFeaturesTake) {
  for (const int job : jobs) {
    // The set is built anew for each class, because the rewards of bosses are read from a column
    // that depends on the class.
    std::set<int> ofBosses;
    for (const TableRow boss : mydb_boss_tbl)
      for (const Cell item : Split(boss[columnOfClass("战士物品奖励", job)], "-")) ofBosses.insert(item);
    for (const TableRow& slot : slotsOf(1))
      if (const SlotKind kind = kindOf(slot, job); kind.takes == SlotKind::equipment)
        for (const int piece : {kind.ordinary, kind.advanced}) EXPECT_TRUE(ofBosses.contains(piece)) << itemName(piece);
  }
  // The pieces must be there when the feature opens and also at level 85, each exactly once.
  for (const auto& [feature, wearer] :
       {std::pair(features::mounts, LocationType::MOUNT), {features::fightSoul, LocationType::FIGHT_SOUL}})
    for (const int level : {FunctionOpen.GetFunctionOpenLevel(feature), 85}) {
      const std::vector<int> found = piecesOf(Way::events, hero(0, level));
      for (int position = 0; position < gearPositions; ++position) {
        const int piece = equipLowQuality(wearer, position);
        EXPECT_EQ(std::ranges::count(found, piece), 1) << itemName(piece) << " at level " << level;
      }
    }
}

TEST_F(Sources, LeaveEquipmentThatServesHisClassAndLevel) {
  for (const int job : jobs)
    for (const int level : {15, 30, 50, 70, 85, 200}) {
      // Several pieces may fit one position, and one is enough. placeOf is dereferenced below
      // without a check, so the finds must consist of equipment.
      std::set<int> positions;
      for (const int piece : piecesOf(Way::hunting, hero(job, level))) {
        const TableRow row = mydb_item_equip_tbl[piece];
        EXPECT_TRUE(isFor(row["需求职业|nJob"], job)) << itemName(piece);
        EXPECT_LE(int(row["需求等级|nNeedLev"]), level) << itemName(piece);
        positions.insert(placeOf(piece)->position);
      }
      for (int position = EQUIP_POS_WEAPON; position <= EQUIP_POS_SHOES; ++position)
        EXPECT_TRUE(positions.contains(position)) << "level " << level << ", position " << position;
    }
}

}  // namespace
