/*
 * Checks how activity cells are filled from the tables that a test writes and the data that the
 * server sends. One test puts ranked names on prizes, the other matches values and bit masks to
 * table rows by their position.
 */
#include "state/activities.h"

#include <gmock/gmock.h>

#include "own_files.h"
#include "state/activity_ranking.h"

namespace {

using testing::ElementsAre;

TEST(Activities, RankingsNameThePlayersOnThePrizes) {
  OwnFiles files;
  files.write("tables/huodongzhu.csv", "编号,排行榜结算类型|RankkprizeType\n7,15\n");
  std::vector<ActivityCellRecord> cells(3, {.mainid = 7, .szName = "?"});
  const auto names = [&](int kind) {
    // The cells are kept between calls, so "?" means that nothing was written. Only kind 15
    // matches the table; the empty second name and the missing third both become the placeholder.
    g_ActivityRankData(cells, {.kind = kind, .places = {{"李逍遥"}, {""}}});
    return std::vector{cells[0].szName, cells[1].szName, cells[2].szName};
  };
  EXPECT_THAT(names(-1), ElementsAre("?", "?", "?")) << "not told yet";
  EXPECT_THAT(names(14), ElementsAre("?", "?", "?"));
  EXPECT_THAT(names(15), ElementsAre("李逍遥", "虚位以待", "虚位以待"));
}

TEST(Activities, OffersStandInTheOrderOfTheirKeysAsTheMasksDo) {
  OwnFiles files;
  files.write("tables/huodongzhu.csv", "编号,活动类型|ntype\n1,5\n");
  // The keys are out of order on purpose. Sorted, mask 0b101 opens 101 and 105, and the third
  // cell, for which no value is sent, gets 0.
  std::string entries = "编号,主条目|mainId,子条目|subId\n105,1,1\n101,1,2\n103,1,3\n";
  for (int key = 201; key <= 240; ++key) entries += std::to_string(key) + ",2," + std::to_string(key - 200) + "\n";
  files.write("tables/huodongzi.csv", entries);
  const std::vector<ActivityCellRecord> cells =
      g_OprateCellData({.subid = 1, .infos = {{.value = 7}, {.value = 8}}, .awardedBit = 0b001, .canAwardBit = 0b101});
  ASSERT_EQ(cells.size(), 3u);
  EXPECT_THAT((std::vector{cells[0].id, cells[1].id, cells[2].id}), ElementsAre(101, 103, 105));
  EXPECT_EQ(entriesOf(1)[0].key(), 101) << "has the activity's own values";
  EXPECT_THAT((std::vector<bool>{cells[0].can, cells[1].can, cells[2].can}), ElementsAre(true, false, true));
  EXPECT_THAT((std::vector<bool>{cells[0].get, cells[1].get, cells[2].get}), ElementsAre(true, false, false));
  EXPECT_THAT((std::vector<std::int64_t>{cells[0].value, cells[1].value, cells[2].value}), ElementsAre(7, 8, 0));

  // A mask has 32 bits for 40 cells. Cells from index 32 on must be closed, because a shift by 32
  // or more is undefined and might reuse the low bits.
  const std::vector<ActivityCellRecord> many = g_OprateCellData({.subid = 2, .canAwardBit = ~0u});
  ASSERT_EQ(many.size(), 40u);
  EXPECT_TRUE(many[31].can);
  EXPECT_FALSE(many[32].can);
  EXPECT_TRUE(g_OprateCellData_Empty(3).empty());
}

}  // namespace
