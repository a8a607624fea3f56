/*
 * Checks both ends of a reward's path: lists and table cells are parsed into Reward records, and
 * such records fill the slots of a row. The fixture builds three slots of 80 in a row of 500.
 */
#include "screens/kit/reward_row.h"

#include "client.h"
#include "engine/flow.h"
#include "state/bosses.h"

namespace {

using testing::ElementsAre;

struct Rewards : Client {
  Rewards() {
    row->setSize({500, 100});
    row->fitsWidth = false;
    for (const int tag : {1, 2, 3}) {
      Node& slot = row->addNew<Node>();
      slot.tag = tag;
      slot.setSize({80, 80});
      slot.addNew<Label>().tag = 10 + tag;
    }
  }
  const Held<Flow> row = make<Flow>();
  const Widgets page{row};
};

TEST_F(Rewards, AreReadFromTheirLists) {
  const std::vector<Reward> rewards = readRewards("701001-500|801006-2.5|702001");
  ASSERT_EQ(rewards.size(), 3u);
  EXPECT_EQ(rewards[0].itemId, 701001);
  EXPECT_EQ(rewards[1].count, 2.5);
  EXPECT_FALSE(rewards[2].count);
  EXPECT_EQ(readRewards("701001:500", ":")[0].count, 500);
  EXPECT_TRUE(readRewards("").empty());
  EXPECT_TRUE(readRewards("0").empty()) << "tables write this for nothing, too";

  writeTable("boss", "编号,战士物品奖励\n7,801006-702001\n8,0\n");
  addUpdates(folder);
  EXPECT_EQ(rewardsOfClass(mydb_boss_tbl[7]).size(), 2u);
  EXPECT_TRUE(rewardsOfClass(mydb_boss_tbl[8]).empty());
}

TEST_F(Rewards, StandInTheMiddleOneInEachSlot) {
  PushUI(page.root());
  const RewardSlots slots{.slots = {1, 2, 3}, .names = {11, 12, 13}};
  g_InitItemCell(page, slots, readRewards("701001-500|801006-3|702001-1"));
  // The second call must leave nothing of the first: the third slot is hidden, 500 gives way to
  // 20,000, shown as 2万, and a text of its own such as 3/5 takes the place of the count 3.
  g_InitItemCell(page, slots, {{701001, 20'000}, {801006, 3, "3/5"}});
  EXPECT_FALSE(shows(3));
  // Two slots lie in the middle if their positions mirror each other, so the sum is the full width
  // of 500.
  EXPECT_EQ(page.widget(1)->position().x + page.widget(2)->position().x, 500);
  EXPECT_EQ(text(11), "金币");
  EXPECT_TRUE(reads("2万", *page.widget(1)));
  EXPECT_FALSE(reads("500", *page.widget(1)));
  EXPECT_TRUE(reads("3/5", *page.widget(2)));
}

}  // namespace
