#include "state/treasure_hunt.h"

#include "base/roles.h"
#include "client.h"
#include "screens/shop.h"
#include "state/resources.h"

namespace {

constexpr int ten = 3;

struct Treasures : Client {};

TEST_F(Treasures, CostIngotsAndGivePointsForTheMall) {
  enterPracticeWorld();
  const std::int64_t ingots = heldOf(GRT_YB), points = heldOf(huntingPoints);
  PushUI(UI_shopMain());
  std::size_t found = 0;
  const Listening told = treasuresFound.listen([&](const auto& items) { found = items.size(); });
  tap(ten);
  pass(0.3f);
  EXPECT_EQ(found, 10u);
  EXPECT_LE(heldOf(GRT_YB), ingots - 160);  // 20% off
  EXPECT_EQ(heldOf(huntingPoints), points + 10);
  findScreen("TreasureHunting")->close();

  PushUI(UI_shopMain(pointsMall));
  EXPECT_TRUE(reads("寻宝积分：" + std::to_string(points + 10)));
}

}  // namespace
