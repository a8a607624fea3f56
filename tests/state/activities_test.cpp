#include "state/activities.h"

#include <gmock/gmock.h>

#include "base/text.h"
#include "own_files.h"

namespace {

using testing::ElementsAre;

TEST(Activities, RankingsNameThePlayersOnThePrizes) {
  OwnFiles files;
  files.write("tables/huodongzhu.csv", "编号,排行榜结算类型|RankkprizeType\n7,15\n");
  std::vector<ActivityCellRecord> cells(3, {.mainid = 7, .szName = "?"});
  const auto names = [&](const RankRecord& ranking) {
    g_ActivityRankData(cells, ranking);
    return std::vector{cells[0].szName, cells[1].szName, cells[2].szName};
  };
  const std::vector<RankRecord::Place> places{{utf2asc("李逍遥")}, {""}};
  EXPECT_THAT(names({{}, places}), ElementsAre("?", "?", "?"));
  EXPECT_THAT(names({14, places}), ElementsAre("?", "?", "?"));
  EXPECT_THAT(names({15, places}), ElementsAre("李逍遥", "虚位以待", "虚位以待"));
}

}  // namespace
