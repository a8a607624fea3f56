// The death of the hero, and the ways to revive.
#include <fstream>
#include <sstream>

#include "base/requests.h"
#include "base/text.h"
#include "client.h"
#include "player.h"
#include "practice/belongings.h"
#include "proto/activities.pb.h"
#include "proto/events.pb.h"
#include "proto/fight.pb.h"
#include "proto/guild.pb.h"
#include "proto/shop.pb.h"
#include "screens/world.h"
#include "state/function_gate.h"
#include "state/items.h"
#include "state/potions.h"
#include "state/red_packets.h"
#include "state/travel.h"
#include "world/world.h"

namespace {

constexpr Tag townButton = "town", townCaption = "town text", hereButton = "here", hereCaption = "here text", cost = "cost",
              seconds = "countdown";
constexpr int story = 15316;
constexpr Tag questionText = "question", questionOk = "yes", questionCancel = "no", questionBox = "box";
constexpr int rose = 801006, boss = 30201;

// The hero exists twice here: player->hero is the server's record, and hero() is the client's
// copy, which follows the server's messages.
class Death : public Client {
 protected:
  // The rows at the end are maps with their own rules for revival.
  Death() {
    std::ostringstream maps;
    // The first added row follows the file directly, so the table in the resources has to end with
    // a line break.
    maps << std::ifstream(RESOURCES "/tables/mapinfo.csv").rdbuf()
         << "2,围城,1,1,1006,32,33,2,0,1,1,0,0,0\n51,圣殿,1,1,1006,32,33,51,0,1,1,0,0,0\n"
            "59,旧址,1,1,1006,32,33,59,0,1,1,0,0,1\n";
    write("tables/mapinfo.csv", maps.str());
    // Three rows of three open cells. The cell {1, 1}, where the tests enter, is the middle one.
    for (const char* map : {"2", "51", "59"}) write("maps/" + std::string(map) + ".map", "map\n...\n...\n...\n");
    enterPracticeWorld();
  }

  static HeroRecord& hero() { return *PlayerPool.getHero(); }
  // Sets the server's record to no health before telling the client, so that both agree and a
  // request for revival meets a dead hero. With mapMark 14 the countdown is 9 s and revives in
  // place; with 0 it is 99 s and leads to town.
  void die(int mapMark = 0) {
    player->hero.set_nnowhp(0);
    fight::HeroDies dies;
    dies.set_szkillname(utf2asc("黑风寨主"));
    dies.set_timedie(1'800'000'000);
    dies.set_mapmark(mapMark);
    player->reply(dies);
    pass(0.1f);
  }
};

TEST_F(Death, TheBossLeavesNothingButTheChoiceHowToRevive) {
  // Without potions nothing keeps the hero alive, so the boss is sure to win within the 90 s
  // below.
  for (const PotionKind kind : potionKinds) choosePotion(kind, 0);
  const Place lair = placeOfMonster(boss);
  travel({.to = lair, .flight = lair});
  for (int second = 0; second < 90 && !isOpen("DieAndRelive"); ++second) pass(1);
  ASSERT_TRUE(isOpen("DieAndRelive"));
  EXPECT_FALSE(G_HudLayer().visible());
  EXPECT_THAT(text(story), testing::EndsWith("您被怪物黑风寨主击败了"));
  // A tap beside the window must neither close it nor reach the map beneath; it only gives the
  // reminder.
  tapAt({20, 20});
  EXPECT_TRUE(reads("请先复活您的角色！"));

  EXPECT_EQ(text(hereCaption), "原地复活");
  tap(hereButton);
  pass(0.2f);
  EXPECT_FALSE(isOpen("DieAndRelive"));
  EXPECT_TRUE(G_HudLayer().visible());
  EXPECT_TRUE(hero().alive());
  EXPECT_EQ(Map_GetNowMapData().MapName, "黑风山");
}

// The first tap may close the window, and the second then lands on whatever lies at the same
// place. It must neither use an item nor send the hero walking.
TEST_F(Death, ADoubleTapRevivesHimAndDoesNothingElse) {
  const auto others = [] {
    int count = 0;
    // Roses don't count, because the revival itself uses one.
    for (const ItemRecord& item : PackageInfo.getBagGoodsList()) count += item.dwBaseID == rose ? 0 : item.dwCount;
    return count;
  };
  die();
  const int before = others();
  doubleTap(hereButton);
  pass(0.5f);
  EXPECT_TRUE(hero().alive());
  EXPECT_EQ(others(), before) << "of what lies beneath";
  EXPECT_TRUE(hero().stepList.empty());
}

TEST_F(Death, HeRevivesByHimselfWhenTheTimeIsUp) {
  die();
  EXPECT_EQ(text(seconds), "99秒后自动回城复活");
  // Half a second after the 99 s the window still stands and shows 0; the revival follows within
  // the next second.
  pass(99.5f);
  EXPECT_EQ(text(seconds), "0秒后自动回城复活");
  pass(1);
  EXPECT_TRUE(hero().alive());
  // The cell in town. The second death revives in place, so he must still be there afterwards.
  const MapCell place = hero().logicPos;

  die(14);
  EXPECT_EQ(text(seconds), "9秒后自动原地复活");
  pass(10.2f);
  EXPECT_TRUE(hero().alive());
  EXPECT_EQ(hero().logicPos, place);
}

TEST_F(Death, WhoIsRefusedWhenTheTimeIsUpTriesAgainByHimself) {
  // Takes all his roses, so that the revival in place is refused when the 9 s are over.
  EXPECT_TRUE(spend(*player, {{rose, PackageInfo.getBagItemNumNotInBaiTan(rose)}}));
  die(14);
  pass(10.5f);
  ASSERT_FALSE(hero().alive()) << "it costs a rose";
  reward(*player, {{rose}});
  // A refusal starts another countdown. He now has a rose, so the next attempt succeeds without a
  // tap.
  pass(10.5f);
  EXPECT_TRUE(hero().alive());
}

TEST_F(Death, ARoseThatIsAlsoSoldForGoldCostsIngots) {
  // The first row sells the rose for 50000 in currency 1, the second for 30 in currency 2. The
  // offer must come from the second, although it is not the first match.
  writeTable("shopmall", "编号,物品ID|nItemID,货币类型|btPriceType,商品现价|nCurrCost\n1,801006,1,50000\n2,801006,2,30\n");
  addUpdates(folder);
  EXPECT_TRUE(spend(*player, {{rose, PackageInfo.getBagItemNumNotInBaiTan(rose)}}));
  die();
  tap(hereButton);
  EXPECT_TRUE(reads("30元宝"));
}

TEST_F(Death, ARoseIsBoughtWhereHeHasNone) {
  EXPECT_TRUE(spend(*player, {{rose, PackageInfo.getBagItemNumNotInBaiTan(rose)}}));
  die();
  EXPECT_EQ(text(hereCaption), "购买并复活");
  EXPECT_EQ(text(cost), "消耗一朵玫瑰花(0/1)可原地复活");
  // Renames the item in the table to show that the texts take the name from there rather than
  // having it built in.
  write("tables/item_base.csv", StringReplace(*readFile("tables/item_base.csv"), "801006,玫瑰花,", "801006,还魂草,"));
  addUpdates(folder);
  UpdateUI_DieAndRelive();
  EXPECT_EQ(text(cost), "消耗一朵还魂草(0/1)可原地复活");
  // Level 70 is the last one that revives for free. The former level is put back below, as
  // otherwise no question would appear.
  const int level = std::exchange(hero().dwLevel, 70);
  UpdateUI_DieAndRelive();
  EXPECT_EQ(text(hereCaption), "原地复活") << "a beginner needs none";
  EXPECT_EQ(text(cost), "您的等级不高于70级，可免费原地复活");
  hero().dwLevel = level;
  tap(hereButton);
  EXPECT_EQ(text(questionText), "[还魂草]道具不足,是否消耗20元宝购买?");
  // The question belongs to a death that is over. Left open, it would sell a rose to a living
  // hero.
  player->restore(1, 0);  // a friend has revived the hero
  pass(0.1f);
  EXPECT_FALSE(shows(questionText));
  die();
  tap(hereButton);
  tap(questionCancel);
  tap(hereButton);  // the button still works
  // Ticks the box that stops further questions, which the next death relies on.
  tap(questionBox);
  const std::int64_t ingots = hero().dwZhuGold;
  tap(questionOk);
  pass(0.2f);
  EXPECT_FALSE(isOpen("DieAndRelive"));
  EXPECT_TRUE(hero().alive());
  EXPECT_EQ(hero().dwZhuGold, ingots - 20);

  // The player isn't asked again until another player signs in.
  die();
  // One ingot less than the price of 20. Without the question, the tap must lead to the offer to
  // recharge, not to a purchase.
  hero().dwZhuGold = 19;
  tap(hereButton);
  EXPECT_TRUE(reads("您的元宝不足，是否前往充值？"));
  CloseUI_DieAndRelive();
  EXPECT_TRUE(G_HudLayer().visible());
}

TEST_F(Death, MapsHaveRulesOfTheirOwn) {
  struct Case {
    int map;
    const char *town, *here;
    std::vector<int> asked;  // the kinds of revival that each button requests
  };
  std::vector<int> kinds;
  // Records the kinds of revival that are requested and sends no answer, so the hero stays dead.
  player->on<fight::Revive>([&](const fight::Revive& wish) { kinds.push_back(wish.kind()); });
  // Map 51 asks for 50 ingots first and map 59 refuses, so on both the second button sends no
  // request and the list holds just the 1 of the first button.
  for (const Case& expected : {Case{2, "回城复活", "复活点复活", {1, 2}}, Case{51, "复活点复活", "原地复活", {1}},
                               Case{59, "复活点复活", "原地复活", {1}}, Case{1005, "回城复活", "原地复活", {1, 0}}}) {
    SCOPED_TRACE(expected.map);
    enterMap(expected.map, {1, 1});
    die();
    EXPECT_EQ(text(townCaption), expected.town);
    EXPECT_EQ(text(hereCaption), expected.here);
    tap(townButton);
    pass(0.1f);
    die();
    tap(hereButton);
    pass(0.1f);
    if (expected.map == 51) {
      EXPECT_EQ(text(questionText), "是否消耗50元宝原地复活？");
    }
    if (expected.map == 59) {
      EXPECT_TRUE(reads("当前地图无法原地复活"));
    }
    // Empties the list as well, so that the next map begins without the requests of this one.
    EXPECT_EQ(std::exchange(kinds, {}), expected.asked);
    CloseUI_DieAndRelive();
    endRequests();  // the test sends no answer
  }
}

// The hero was dead when the player left. After the login, the message about his death may come before the map, which may be an
// instance or a siege.
TEST_F(Death, TheChoiceFollowsHimToTheMapWhereHeLies) {
  die();
  const std::string usual = text(cost);
  showWorld();
  ASSERT_TRUE(isOpen("DieAndRelive"));
  // On the siege map the second button leads to a revival point, so the text about the rose must
  // change. In the instance it has to be the usual one again.
  for (const auto& [map, here] : {std::pair(2, "复活点复活"), std::pair(15002, "原地复活")}) {
    enterMap(map, {1, 1});
    pass(0.1f);
    EXPECT_EQ(text(hereCaption), here);
    EXPECT_EQ(text(cost) == usual, map != 2);
  }
}

TEST_F(Death, WhoHasFallenBeforeAGuildsBossDiesCanStillLiveAgain) {
  enterMap(1005, {17, 3});
  guild::GuildBossMapRecord here;
  here.set_bossid(boss);
  here.set_lefttime(600);
  player->reply(here);
  pass(0.1f);
  ASSERT_TRUE(isOpen("GuildBossInside"));
  die();
  // An empty record names no boss and closes the guild's window. This must not take the choice
  // about the revival with it.
  player->reply(guild::GuildBossMapRecord());
  pass(0.1f);
  EXPECT_FALSE(isOpen("GuildBossInside"));
  EXPECT_TRUE(shows(townButton));
}

TEST_F(Death, HeReadsTheResultOfHisLastFightWhicheverIsToldFirst) {
  // The result and the death are separate messages, so the client must cope with either order: the
  // result lies on top, and closing it uncovers the choice.
  for (const bool resultFirst : {true, false}) {
    events::KillingFieldsEnd over;
    over.set_rank(11);
    if (resultFirst) {
      player->reply(over);
      pass(0.1f);
    }
    die();
    if (!resultFirst) {
      player->reply(over);
      pass(0.1f);
    }
    EXPECT_TRUE(reads("很遗憾，你没能生存到最后！")) << resultFirst;
    tap("确定(");
    EXPECT_FALSE(isOpen("KillingFieldsVictory")) << resultFirst;
    EXPECT_TRUE(shows(townButton));
    CloseUI_DieAndRelive();
  }
}

TEST_F(Death, AdviceMayLeadToWhatHeHadOpen) {
  FunctionOpen.OpenPanelByFunctionId(features::enhancement);
  pass(0.6f);
  die();
  const Node* advice = withWords("强化", *findScreen("DieAndRelive")->root());
  ASSERT_TRUE(advice);
  tap(*advice);
  EXPECT_TRUE(isOpen("PositionPage"));
  EXPECT_TRUE(isOpen("DieAndRelive")) << "he has to live again";
}

TEST_F(Death, TheWayToABossLeavesHimTheChoice) {
  FunctionOpen.OpenPanelByFunctionId(features::bosses);
  pass(0.1f);
  die();
  FunctionOpen.OpenPanelByFunctionId(features::bosses);  // like the button of an item that bosses drop
  pass(0.1f);
  EXPECT_TRUE(findScreen("BossMain_Enter")->visible());
  findScreen("BossMain_Enter")->close();
  EXPECT_TRUE(shows(townButton));
}

TEST_F(Death, WhatHeHadAskedForOpensNoWindowOverTheChoice) {
  // Holds the reply that is due. The handlers refer to this variable, so it has to outlive the
  // last request.
  std::function<void()> answer;  // the server answers late
  // The request type can't be deduced from the reply, so it is passed along as a type_identity.
  // The reply is captured by value, because some arguments are temporaries that end with the call.
  const auto holdBack = [&]<class Request>(std::type_identity<Request>, const auto& reply) {
    player->on<Request>([&answer, reply](const auto&) { answer = player->later([reply] { player->reply(reply); }); });
  };
  logic::BossStates states;
  // Makes the empty submessage count as present, which for protobuf differs from leaving it out.
  states.mutable_asked();
  holdBack(std::type_identity<logic::BossRequest>(), states);
  holdBack(std::type_identity<logic::QueryDreamLandBosses>(), logic::DreamLandBosses());
  holdBack(std::type_identity<activities::stQueryRedenvelopeOpenLog>(), activities::RedPacketOpenLog());
  const struct {
    const char* screen;
    std::function<void()> ask;
  } windows[] = {{"BossMain_Enter", [] { FunctionOpen.OpenPanelByFunctionId(features::bosses); }},
                 {"DrunkDreamLand_Boss",
                  [] {
                    PushUI(findScreen("DrunkDreamLand_Inside")->openSample());
                    findScreen("DrunkDreamLand_Inside")->root()->find("bosses")->tap();
                  }},
                 {"RedPacketDetail", [] { send_msg_28_23(1); }}};
  // The round without a death proves that the answers do open these windows. Otherwise the second
  // round would pass even if nothing ever opened.
  for (const bool dies : {false, true})
    for (const auto& [screen, ask] : windows) {
      ask();
      pass(0.5f);
      // The death comes between the request and its answer, which is the order under test.
      if (dies) die();
      answer();
      pass(0.1f);
      EXPECT_EQ(isOpen(screen), !dies) << screen;
      findScreen(screen)->close();
      CloseUI_DieAndRelive();
    }
}

TEST_F(Death, TheCountdownEndsByItself) {
  // No seconds, no window: the result is null.
  EXPECT_FALSE(UI_ReliveDJS(0));
  heroRevivesSoon(3);
  EXPECT_EQ(text(Tag("seconds")), "3");
  pass(2.2f);
  EXPECT_EQ(text(Tag("seconds")), "1");
  pass(1);
  EXPECT_FALSE(isOpen("ReliveDJS"));

  heroRevivesSoon(60);
  // The window is checked before each change. Being dead must leave it open, so it is still there
  // in the second round, and standing up closes it long before the 60 s are over.
  for (const char* state : {"die", "stand"}) {
    EXPECT_TRUE(isOpen("ReliveDJS"));
    hero().state = state;
    heroChanged();
  }
  EXPECT_FALSE(isOpen("ReliveDJS")) << "somebody has revived him";
}

}  // namespace
