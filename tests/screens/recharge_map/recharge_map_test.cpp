// The maps for players who have recharged most.
#include "screens/recharge_map.h"
#include "base/hud_icons.h"
#include "base/server_clock.h"
#include "client.h"
#include "player.h"
#include "state/recharge_maps.h"
#include "world/map.h"
#include "world/roles.h"

namespace {

constexpr int hudIcon = HudIcon::rechargeMap, city = 1006;
constexpr Tag enter = "enter";

class RechargeMaps : public Client {
 protected:
  RechargeMaps() { enterPracticeWorld(); }

  // Returns the places of the ranking that can enter, from 1.
  static std::vector<int> open() {
    std::vector<int> places;
    int place = 0;
    // Counts each row that has an enter button, even a hidden one, so that the places keep their
    // numbers. It doesn't descend into such a row, which would gain nothing.
    const std::function<void(Node&)> look = [&](Node& node) {
      if (node.isRow && node.find(enter)) {
        ++place;
        if (node.find(enter)->visible()) places.push_back(place);
        return;
      }
      for (const Held<Node>& child : node.children()) look(*child);
    };
    look(*findScreen("RechargeMap")->root()->find("prizes"));
    return places;
  }
};

TEST_F(RechargeMaps, OpenToWhoeverHoldsAPlace) {
  PushUI(UI_RechargeMap());
  EXPECT_FALSE(shown("ranking")->touchable()) << "nobody has told it yet";
  pass(0.2f);
  const std::string hero = PlayerPool.getHero()->fullname;
  // The maps of this group require 20000, 10000, 5000 and 1000 ingots.
  struct Case {
    const char* what;
    std::vector<RechargeRank> ranks;
    std::vector<int> open;
    std::vector<const char*> reads;
  };
  // Players take places in order of their amounts, but only where they reach what the map
  // requires. With 12000 the hero gets place 2 and lacks 30000 - 12000 = 18000 for the first; with
  // 9000 and no rivals he skips two places and gets the third. The last map is open to whoever has
  // 1000, even the fifth, while 999 opens nothing and leaves 40000 - 999 = 39001 to the first.
  const Case cases[] = {
      {"second", {{"甲", 30'000}, {hero, 12'000}, {"乙", 6'000}}, {2, 4}, {"18000", "我的排名：", "甲", "乙"}},
      {"a place stays free that nobody reaches", {{hero, 9'000}}, {3, 4}, {"虚位以待", "9000"}},
      {"fifth, with enough for the last place",
       {{"甲", 40'000}, {"乙", 30'000}, {"丙", 20'000}, {"丁", 10'000}, {hero, 1'000}},
       {4},
       {"丙"}},
      {"too little", {{"甲", 40'000}, {hero, 999}}, {}, {"39001"}},
      {"not listed", {{"甲", 40'000}}, {}, {"未上榜"}},
  };
  for (const Case& one : cases) {
    SCOPED_TRACE(one.what);
    *rechargeRanks = one.ranks;
    rechargeRanksTold();
    EXPECT_EQ(open(), one.open);
    for (const char* words : one.reads) EXPECT_TRUE(reads(words)) << words;
    EXPECT_FALSE(reads("丁")) << "the last place names nobody";
  }
  tap("查看排行");
  EXPECT_TRUE(reads("我的充值:0元宝"));
}

TEST_F(RechargeMaps, TheServersAgeChoosesTheGroup) {
  constexpr std::int64_t day = 24 * 60 * 60;
  for (const auto& [days, amount] :
       {std::pair(1, "6000"), {7, "6000"}, {8, "12000"}, {14, "12000"}, {15, "20000"}, {90, "20000"}}) {
    SCOPED_TRACE(days);
    // Makes the server a minute younger than this number of whole days. So 7 is the last minute
    // before the second group and 8 lies within it; 14 and 15 do the same for the third.
    server.opened = server.time() - days * day + 60;
    PushUI(UI_RechargeMap());
    EXPECT_TRUE(reads("需充值" + std::string(amount) + "元宝"));
    EXPECT_EQ(reads("开服第八天起"), days < 8);
    EXPECT_FALSE(reads("尚未开放"));
    findScreen("RechargeMap")->close();
  }
  server.opened = server.time() + day;
  PushUI(UI_RechargeMap());
  EXPECT_TRUE(reads("充值地图尚未开放"));
}

TEST_F(RechargeMaps, AnotherGroupTakesOverAtMidnight) {
  // This midnight is 16:00 UTC, so it is one for a zone eight hours east. The server opened
  // exactly seven days earlier, which puts the change of groups on this very moment.
  constexpr std::int64_t day = 24 * 60 * 60, midnight = 1'800'028'800;
  useTestClock(midnight - 2);
  server.opened = midnight - 7 * day;
  PushUI(UI_RechargeMap());
  EXPECT_TRUE(reads("需充值6000元宝"));
  // Starting two seconds before midnight, this ends 0.9 seconds after it, when the countdown
  // already runs towards the next midnight. The page is given until two seconds after midnight to
  // show the new group.
  pass(2.9f);
  EXPECT_TRUE(reads("23:59:59", G_HudLayer())) << "until the next midnight";
  pass(1.1f);
  EXPECT_TRUE(reads("需充值12000元宝"));
  EXPECT_FALSE(reads("开服第八天起"));
}

TEST_F(RechargeMaps, AreEnteredAndLeftAgain) {
  shown(hudIcon)->tap();  // the icon may be beyond the edge of its row
  pass(0.2f);
  tap("进 入");
  pass(0.5f);
  EXPECT_FALSE(isOpen("RechargeMap"));
  ASSERT_TRUE(isOpen("RechargeMap_Inside"));
  EXPECT_NE(Map_GetNowMapData().MapID, city);
  tap("BOSS列表");
  pass(0.2f);
  EXPECT_TRUE(reads("聚宝") && reads("(已刷新)"));
  // Seconds are rounded up to minutes: 61 reads as two, 60 as one, and 0 means that the boss is
  // there.
  rechargeBossesTold({{36102, 61}, {36101, 60}, {36103, 0}});
  EXPECT_TRUE(reads("(2分钟后刷新)") && reads("(1分钟后刷新)") && reads("(已刷新)"));
  pass(60);
  // The times don't run down by themselves; they stay as told until another message comes.
  EXPECT_TRUE(reads("(2分钟后刷新)") && reads("(1分钟后刷新)")) << "the hero may have slain them again meanwhile";
  tap(Tag("close"));
  tap("退出");
  pass(0.5f);
  EXPECT_EQ(Map_GetNowMapData().MapID, city);
  EXPECT_FALSE(isOpen("RechargeMap_Inside"));
}

TEST_F(RechargeMaps, WhoHasNeverRechargedIsNotListed) {
  player->hero.set_maxbadge(0);
  PushUI(UI_RechargeMap());
  pass(0.2f);
  EXPECT_TRUE(reads("未上榜"));
}

TEST_F(RechargeMaps, WhoHasCaughtUpWithSomebodyStillMissesSomethingForTheNextPlace) {
  const HeroRecord& hero = *PlayerPool.getHero();
  for (const int recharged : {60, 300, 980}) {  // as much as other players
    player->hero.set_maxbadge(recharged);
    send_msg_chongzhimapRank();
    pass(0.2f);
    const auto own = std::ranges::find(*rechargeRanks, hero.fullname, &RechargeRank::szName);
    // Being listed but not first is what makes std::prev() below valid.
    ASSERT_TRUE(own != rechargeRanks->end() && own != rechargeRanks->begin());
    // Strictly more: a tie with the player ahead would leave nothing to recharge for the next
    // place.
    EXPECT_GT(std::prev(own)->nVal, recharged);
  }
}

}  // namespace
