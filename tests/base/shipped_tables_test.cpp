/*
 * Checks the tables that ship with the client against each other and against what the code expects
 * of them. Each test goes through the rows of one or more tables and follows their references,
 * such as from goods to items, from bosses to monsters, or from a quest's text to the level it
 * needs. Most failures name the row or the item, so that whoever edits a table finds the place.
 * Problems that the table reader reports itself are checked where a test looks at files.problems.
 */
#include <gmock/gmock.h>

#include <algorithm>
#include <filesystem>
#include <map>
#include <optional>
#include <regex>
#include <set>

#include "base/calendar.h"
#include "base/classes.h"
#include "base/levels.h"
#include "base/tables.h"
#include "base/text.h"
#include "own_files.h"
#include "state/activities.h"
#include "state/activity_types.h"
#include "state/dungeons.h"
#include "state/features.h"
#include "state/mystery_shops.h"
#include "state/shop.h"

namespace {

using testing::IsEmpty;

TEST(ShippedTables, AreSoundAndInTheOrderOfTheirKeys) {
  OwnFiles files;
  addSearchPath(RESOURCES);
  for (const auto& file : std::filesystem::directory_iterator(RESOURCES "/tables")) {
    const std::string name = file.path().stem().string();
    // Below every key that is allowed, so a table may begin with row 0.
    std::int64_t last = -1;
    for (const TableRow row : Table(name.c_str())) {
      const std::int64_t key = row.key();
      // A key is a number only if the number, written out again, gives the same text.
      if (numberText(key) != row.key()) continue;  // the key is a text
      EXPECT_GT(key, last) << name;
      last = key;
    }
  }
  EXPECT_THAT(files.problems, IsEmpty());
}

// An event with a mistyped time would never begin.
TEST(ShippedTables, HaveEventsWithinADayAndAWeek) {
  OwnFiles files;
  addSearchPath(RESOURCES);
  for (const TableRow event : Table("huodong")) {
    SCOPED_TRACE("huodong, row " + event.key());
    const auto hours = event["活动时间|times"], days = event["周几开启|week"];
    // An opening is a start and an end in seconds since midnight, and several are joined by "|".
    // For example, 43200/46800 is from 12:00 to 13:00.
    for (const Cell opening : Split(hours, "|")) {
      const Pieces ends = Split(opening, "/");
      EXPECT_EQ(ends.size(), 2) << "no opening: " << opening;
      const int start = ends[0], end = ends[1];
      // The end may be 86400, which is midnight at the end of the day. An opening across midnight
      // would fail, because its start has to be smaller than its end.
      EXPECT_TRUE(0 <= start && start < end && end <= 86'400) << "not within a day: " << opening;
    }
    // Events without a first day aren't bound to dates.
    if (event["活动开始日期"]) {
      EXPECT_LE(dateIn(event["活动开始日期"]), dateIn(event["活动结束日期"])) << "it ends before it begins";
    }
    for (const Cell day : Split(days, "|")) EXPECT_TRUE(0 <= day && day <= 6) << "no day of the week: " << day;
  }
  EXPECT_THAT(files.problems, IsEmpty());  // for example for "周五" instead of 5
}

// The client draws random rows of these tables by their numbers, which therefore have to be consecutive.
TEST(ShippedTables, HaveNamesAndTipsForEveryDraw) {
  OwnFiles files;
  addSearchPath(RESOURCES);
  std::map<int, int> marks, places;
  // Goes by the number of rows instead of the rows themselves, as the draw does, so a gap in the
  // keys shows up.
  for (int key = 1; key <= int(mydb_playername_tbl.size()); ++key) {
    const TableRow row = mydb_playername_tbl[key];
    ++marks[row["字库标识"]];
    EXPECT_LE(displayWidth(row["字库内容"]), 4)
        << key;  // so that a surname and a given name fit into the width of a name, which is 10
    // The text has to survive the way into the other encoding and back, or the name would change
    // on it.
    EXPECT_EQ(asc2utf(utf2asc(row["字库内容"])), row["字库内容"]);
  }
  for (int key = 1; key <= int(mydb_xiaotieshi_tbl.size()); ++key) ++places[mydb_xiaotieshi_tbl[key]["出现位置|Appearposition"]];
  // The three marks are the only ones, since a row with any other would make the map larger than
  // 3.
  EXPECT_TRUE(marks[2] > 0 && marks[3] > 0 && marks[4] > 0 && marks.size() == 3);
  EXPECT_TRUE(places[1] > 0 && places[2] > 0 && places.size() == 2);
}

TEST(ShippedTables, OpenTheMapsThatInscriptionPagesPromise) {
  OwnFiles files;
  addSearchPath(RESOURCES);
  const Table bosses("boss");
  for (const TableRow slot : Table("mingwen")) {
    // Both tables have to tell the same: the boss that a slot names must ask for that slot's page
    // and stand on the map that the slot promises.
    const TableRow boss = bosses[slot["挂接Boss"]];
    EXPECT_EQ(boss["进入地图需要解锁的铭文页"], slot["铭文页编号"]) << slot.key();
    EXPECT_EQ(boss["所在地图|boss_map_id"], slot["可解锁地图ID"]) << slot.key();
  }
}

// If a level is missing, the client treats the one before it as the highest.
TEST(ShippedTables, HaveEveryLevel) {
  OwnFiles files;
  addSearchPath(RESOURCES);
  for (const char* name : {"douhun", "guangyi", "huoban", "jingmai", "longhun", "neigong", "office", "peakexp", "shenbing",
                           "shizhuang", "zhuansheng", "zuoqi"}) {
    std::optional<int> before;
    for (const TableRow row : Table(name)) {
      const int level = row.key();
      // The first level may be any number. From then on each row has to be exactly one higher, so
      // after 7 only 8 will do.
      EXPECT_TRUE(!before || level == *before + 1) << name << " has no row " << *before + 1;
      before = level;
    }
  }
}

// res/README.md tells operators which rows they need. The shipped tables have to have them, too.
TEST(ShippedTables, HaveTheRowsThatTheClientAsksFor) {
  OwnFiles files;
  addSearchPath(RESOURCES);
  // Without the file there are no rows to look for, and the count at the end fails.
  const std::string told = readFile("README.md").value_or("");
  // Lines about another column than the key name it beside the table, and don't count here.
  const std::regex line("\n\\| `(\\w+)`(?!, column)[^|\n]*\\|([^\n]*)"), number("\\b(\\d{4,6})\\b(?: to (\\d{4,6}))?");
  int rows = 0;
  for (std::sregex_iterator each(told.begin(), told.end(), line), end; each != end; ++each) {
    const std::string name = each->str(1), keys = each->str(2);
    const Table table(name.c_str());
    for (std::sregex_iterator some(keys.begin(), keys.end(), number); some != end; ++some) {
      // A single number is a range of one. For example, "1001 to 1005" asks for five rows, and
      // "1001" for one.
      const int first = std::stoi(some->str(1)), last = (*some)[2].matched ? std::stoi(some->str(2)) : first;
      for (int key = first; key <= last; ++key, ++rows) EXPECT_TRUE(table.has(key)) << name << " has no row " << key;
    }
  }
  EXPECT_GT(rows, 40);
}

// The client shows level 121 as 3转1级.
TEST(ShippedTables, AskForLevelsAsPlayersReadThem) {
  OwnFiles files;
  addSearchPath(RESOURCES);
  const std::regex level("(\\d+转)?\\d+级");
  int named = 0;
  for (const TableRow quest : Table("questinfo"))
    for (const char* column : {"任务描述|questcontent", "任务目标|questtarget", "开始npc描述|szBeginNpccontent"}) {
      const std::string words = quest[column];
      // Every level in the three texts has to be the one that the quest needs, in the players' way
      // of counting. So a text that says 121级 fails for level 121.
      for (std::sregex_iterator found(words.begin(), words.end(), level), end; found != end; ++found, ++named)
        EXPECT_EQ(found->str(), ReincarnationInfo.getShowLv(quest["任务所需等级|dwLvNeed"]).text + "级") << quest.key();
    }
  // Keeps the test from passing if the pattern or the columns no longer match anything.
  EXPECT_GT(named, 100);
  constexpr int reachLevel = 1;
  for (const TableRow achievement : Table("chengjiu")) {
    if (achievement["类型"] != reachLevel) continue;
    EXPECT_EQ(achievement["成就内容"], "人物达到" + ReincarnationInfo.getShowLv(achievement["需求值"]).text + "级");
  }
}

TEST(ShippedTables, GiveEachMonsterTheFaceOfItsFigure) {
  OwnFiles files;
  addSearchPath(RESOURCES);
  std::map<std::string, std::string> faces;
  for (const TableRow monster : mydb_monster_tbl) {
    const std::string figure(monster["形象|Figure"]), face(monster["HeadID"]);
    if (face.empty()) continue;
    // The first monster with a figure sets its face. try_emplace leaves that entry alone for all
    // later ones and returns it, so they are compared with the first.
    EXPECT_EQ(faces.try_emplace(figure, face).first->second, face) << monster["MonsterName"];
  }
  for (const TableRow boss : Table("boss"))
    EXPECT_EQ(boss["BOSS头像|BossHead"], mydb_monster_tbl[int(boss["怪物ID|dwMonsterID"])]["HeadID"])
        << boss["BOSS名称|BossName"];
}

TEST(ShippedTables, SpeakOnlyOfItemsThatThereAre) {
  OwnFiles files;
  addSearchPath(RESOURCES);
  // For lists such as 701001-50000|702002-5
  const std::regex entry("[,|\"]([789]\\d{5})[:-]\\d");  // of a list such as 701001-50000|702002-5
  // Reads the files as plain lines and not as tables, so that lists in any column are found.
  for (const auto& file : std::filesystem::directory_iterator(RESOURCES "/tables")) {
    std::ifstream lines(file.path());
    std::string line;
    for (int number = 1; std::getline(lines, line); ++number)
      for (std::sregex_iterator item(line.begin(), line.end(), entry), end; item != end; ++item)
        EXPECT_TRUE(mydb_item_base_tbl.has(item->str(1)))
            << file.path().filename() << ", line " << number << ": " << item->str(1);
  }
  // The rows of these tables have an item's number as their key, so each one needs its row among
  // the items.
  for (const Table* table : {&mydb_item_equip_tbl, &mydb_goldweapon_tbl, &mydb_quickpurchase_tbl})
    for (const TableRow row : *table) EXPECT_TRUE(mydb_item_base_tbl.has(row.key())) << row.key();
  for (const TableRow goods : mydb_shopmall_tbl) EXPECT_TRUE(mydb_item_base_tbl.has(goods["物品ID|nItemID"])) << goods.key();
  // The key is the item that the player wants, and the goods named in the row have to sell just
  // that one.
  for (const TableRow row : mydb_quickpurchase_tbl) EXPECT_EQ(mydb_shopmall_tbl[row["商品ID"]]["物品ID|nItemID"], row.key());
}

TEST(ShippedTables, LeadToItemsByFeaturesAndTextsThatThereAre) {
  // Finds the texts by the function they belong to, because that isn't their key.
  const TableIndex texts(mydb_item_output_tbl, {"功能ID"});
  for (const TableRow item : mydb_item_base_tbl) {
    const Pieces ways = Split(item["产出途径|Accessmethod"], "|");
    EXPECT_FALSE(ways.empty()) << item.key();
    for (const Cell way : ways) {
      // A way is a feature if it has an "f" in front or is at most 100, and otherwise the number
      // of a text. So "f120" is feature 120, but "120" is a text.
      const bool isFeature = way.starts_with('f') || way <= 100;
      const int number = way.starts_with('f') ? Cell(way.substr(1)) : way;
      EXPECT_TRUE(isFeature ? mydb_functionopen_tbl.has(number) : static_cast<bool>(texts(number)))
          << item.key() << " can be had by " << way;
    }
  }
}

TEST(ShippedTables, SendThePlayerToTheMallForAllThatItSellsAndNothingElse) {
  OwnFiles files;
  addSearchPath(RESOURCES);
  // For honour only if that is the only way to pay. The goods for villa points have a tab that no item window opens.
  std::map<int, std::string> prices;
  // The order of the currencies decides: try_emplace keeps the first price, so an item sold for
  // both gold and ingots is expected with its price in gold.
  for (const auto& [money, name] : {std::pair(priceInGold, "金币"), {priceInIngots, "元宝"}, {priceInHonour, "荣誉值"}})
    for (const TableRow goods : mydb_shopmall_tbl)
      if (goods["货币类型|btPriceType"] == money) prices.try_emplace(goods["物品ID|nItemID"], goods["商品现价|nCurrCost"] + name);
  const Cell mall("33");
  for (const TableRow item : mydb_item_base_tbl) {
    const bool isSent = std::ranges::count(Split(item["产出途径|Accessmethod"], "|"), mall) > 0;
    // For an item that isn't sold, the map yields an empty text. An item that is sold but doesn't
    // send the player to the mall therefore fails, as does one that shows another price.
    EXPECT_EQ(isSent ? item["商城售价"].text() : "", prices[item.key()]) << item["物品名称|szName"].text();
  }
}

TEST(ShippedTables, OfferWaysToExperienceBesideQuestsForALevel) {
  OwnFiles files;
  addSearchPath(RESOURCES);
  constexpr int experience = 1;
  for (const TableRow quest : mydb_questinfo_tbl) {
    const std::string goal(quest["任务目标|questtarget"]);
    // Holds in both directions: a quest that asks for a level has the hint, and no other quest has
    // it.
    EXPECT_EQ(quest["资源提示"] == experience, goal.starts_with("提升到")) << goal;
  }
}

TEST(ShippedTables, NameTheStagesThatDropAnItem) {
  OwnFiles files;
  addSearchPath(RESOURCES);
  const Cell storyDungeons("14");
  for (const TableRow item : mydb_item_base_tbl) {
    const Pieces stages = Split(item["产出关卡"], "|");
    const bool isDropped = std::ranges::count(Split(item["产出途径|Accessmethod"], "|"), storyDungeons) > 0;
    // An item has stages exactly if story dungeons are among the ways to it. A first stage of 0
    // means that there are none.
    EXPECT_EQ(isDropped, stages[0] != 0) << item["物品名称|szName"].text();
    for (const Cell stage : stages)
      if (stage) {
        // The "|" in front lets the first reward match like the others, and keeps the item's
        // number from matching the end of a longer one. The "-" does the same for its end.
        EXPECT_THAT("|" + pinsinfo_tbl_index(stage)["奖励显示"], testing::HasSubstr("|" + item.key() + "-")) << stage.text();
      }
  }
}

TEST(ShippedTables, DisplayOnlyWhatThePointsShopSells) {
  OwnFiles files;
  addSearchPath(RESOURCES);
  // Only goods with a price in points count, as the same table can hold others.
  std::set<int> sold;
  for (const TableRow goods : mydb_mystershop_tbl)
    if (goods["积分"]) sold.insert(goods["物品ID"]);
  for (const TableRow entry : mydb_huodongzi_tbl)
    if (pageTypeOf(entry["主条目|mainId"]) == PageType::anniversaryShop)
      for (const Cell item : Split(entry["文字1|text1"], "|")) EXPECT_TRUE(sold.contains(item)) << item;
}

// Nothing tells the player which level a potion needs.
TEST(ShippedTables, SellPotionsOnlyToHeroesWhoCanDrinkThem) {
  OwnFiles files;
  addSearchPath(RESOURCES);
  // Nobody below this level can buy in the mall, so a potion that needs no more than this can be
  // drunk by every buyer.
  const int mallOpens = mydb_functionopen_tbl[features::shoppingMall]["开启等级|dwOpenLevel"];
  const Table potions("medicine");
  int sold = 0;
  for (const TableRow goods : mydb_shopmall_tbl) {
    const TableRow potion = potions[goods["物品ID|nItemID"]];
    EXPECT_LE(potion["使用等级|Usegrade"], mallOpens) << potion.key();
    // Most checks above would mean nothing if no goods were potions, so they are counted.
    if (potion) ++sold;
  }
  EXPECT_GT(sold, 0);
}

TEST(ShippedTables, GiveEveryClassWhatItCanWear) {
  OwnFiles files;
  addSearchPath(RESOURCES);
  // Everybody gets the same from these columns, whatever their class, so an item for one class
  // would be useless to the others.
  constexpr std::pair<const char*, const char*> shared[] = {
      {"shouchong", "道具ID|数量"},  {"xianshizhigou", "每日宝藏奖励"}, {"shenlong", "高级奖励预览"},
      {"wontreasure", "夺宝物品ID"}, {"chuangtianguan", "展示道具"},    {"huodongzi", "奖励物品|awardItem"},
      {"huodongzi", "文字1|text1"},  {"huodongzi", "文字2|text2"},      {"huodongzi", "关键字2|key2"}};
  const std::regex number("\\d{6}");
  for (const auto& [table, column] : shared)
    for (const TableRow row : Table(table)) {
      if (row.key() == 240104) continue;  // the second text of this row names a gift for each class
      const std::string gift = row[column];
      for (std::sregex_iterator item(gift.begin(), gift.end(), number), end; item != end; ++item)
        if (const TableRow known = mydb_item_base_tbl[item->str()]) {
          EXPECT_TRUE(known["职业类型|dwOccupation"] == everyClass) << table << " " << row.key() << ": " << item->str();
        }
    }
}

TEST(ShippedTables, OfferThePassWithRewardsThatItBrings) {
  OwnFiles files;
  addSearchPath(RESOURCES);
  const Table levels("shenlong");
  // The views don't own their texts, so the table they come from has to stay alive beside the set.
  std::set<std::string_view> rewards;
  for (const TableRow level : levels)
    for (const Cell reward : Split(level["高级奖励"], "|")) rewards.insert(reward);
  // The preview stands in the first row for the whole pass. Its entries are compared as whole
  // texts, so an amount written differently fails as well.
  for (const Cell shown : Split(levels[1]["高级奖励预览"], "|")) EXPECT_TRUE(rewards.contains(shown)) << shown.text();
}

}  // namespace
