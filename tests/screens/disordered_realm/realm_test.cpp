#include "state/disordered_realm.h"

#include "base/map.h"
#include "base/roles.h"
#include "client.h"
#include "screens/disordered_realm.h"
#include "state/resources.h"

namespace {

constexpr int start = 4241, again = 43751, allCleared = 60509, ranks = 26746, ownRank = 30138, lives = 29991;

struct Realm : Client {
  Realm() {
    enterPracticeWorld();
    PushUI(UI_PeakFB_Main());
    pass(0.2f);
  }
};

TEST_F(Realm, RanksWhoHasComeFarthest) {
  EXPECT_EQ(text(ownRank), "我的排名：4");
  EXPECT_TRUE(reads("秘境排行第1名"));
  EXPECT_TRUE(reads("醉卧长安"));
  tap(ranks);
  EXPECT_TRUE(reads("1:26:24"));
  EXPECT_TRUE(reads("00:59:59") || reads("59:59"));
}

TEST_F(Realm, FloorsAreClearedOneByOne) {
  const int cleared = realm->fbFloor;
  tap(start);
  pass(1);
  ASSERT_TRUE(isOpen("PeakFB_Inside"));
  EXPECT_TRUE(reads(std::to_string(cleared + 1) + "层"));
  EXPECT_EQ(text(lives), "剩余生命：3");
  for (int seconds = 0; seconds < 280 && realm->inside; ++seconds) pass(1);
  EXPECT_EQ(realm->fbFloor, cleared + 1);
  EXPECT_FALSE(isOpen("PeakFB_Inside"));
  EXPECT_EQ(Map_GetNowMapData().MapID, 1006);
}

TEST_F(Realm, EndsAtItsLastFloor) {
  realm->fbFloor = static_cast<int>(mydb_wuxumijing_tbl.size());
  realmChanged();
  EXPECT_TRUE(shows(allCleared));
  EXPECT_FALSE(shown(start)->touchable());
  EXPECT_TRUE(shown(again)->touchable());
}

}  // namespace
