// With answers that take a second, players still pay only once, and only what they have read.
#include "slow_line.h"

#include "base/request_end.h"
#include "belongings.h"
#include "player.h"
#include "practice/belongings.h"
#include "proto/equipment.pb.h"
#include "proto/games.pb.h"
#include "proto/logic.pb.h"
#include "screens/idle.h"
#include "screens/kit/activity_hub.h"
#include "screens/shop.h"
#include "state/animal_chess.h"
#include "state/beads.h"
#include "state/brewing.h"
#include "state/contests.h"
#include "state/dungeons.h"
#include "state/friends.h"
#include "state/function_gate.h"
#include "state/generators.h"
#include "state/golden_eggs.h"
#include "state/king_equipment.h"
#include "state/shop.h"
#include "state/stamina.h"
#include "state/treasure_hunt.h"
#include "state/wardrobe.h"

namespace {

// Each test sets how many seconds an answer takes, acts while it is still on its way, and then
// lets enough time pass for it to arrive. Tests that call begin() open their page first, so that
// the delay of one second applies to the requests that they are about.
class OverASlowLine : OnSlowLine, public Belongings {
 protected:
  void openActivity(ActivityMenu menu) {
    send_msg_28_17(menu);
    pass(3);
  }
  static void begin() { SlowLine::seconds = 1; }
};

TEST_F(OverASlowLine, NothingIsBoughtTwiceBeforeItHasComeNorLostInSilence) {
  constexpr int dew = 702021, goods = 1005;
  const int before = held(dew);
  begin();
  // The second tap comes about 0.6 seconds after the first, while the first answer is still due.
  // It must be turned down with a message, and only one piece may arrive.
  for (int time = 0; time < 2; ++time) {
    pass(0.3f);
    turnElsewhere();  // the player has tapped something else meanwhile
    PushUI(UI_QuickPurchase(goods));
    pass(0.3f);
    tap(Tag("take"));
    EXPECT_EQ(reads("操作太过频繁"), time > 0);
  }
  pass(2.5f);
  EXPECT_EQ(held(dew), before + 1);
}

TEST_F(OverASlowLine, NobodyIsAskedAgainBeforeHisAnswerHasCome) {
  openActivity(ActivityMenu::GiftPack);
  begin();
  tap(Tag("buy"));
  tap("确定");
  // The taps come about 0.5 and 2.7 seconds after the confirmation, so only the second finds the
  // answer there and may ask again.
  for (const float seconds : {0.5f, 2.f}) {  // the answer takes a second
    pass(seconds);
    tap(Tag("buy"));
    pass(0.2f);
    EXPECT_EQ(reads("购买此大礼包吗？"), seconds > 1);
  }
}

TEST_F(OverASlowLine, AnAnswerAfterTheSilenceSettlesTheNextQuestion) {
  openActivity(ActivityMenu::GiftPack);
  SlowLine::seconds = 6.5;
  tap(Tag("buy"));
  tap("确定");
  // The warning is there after 5.5 seconds, and the question opened then still stands at 6. The
  // answer to the first purchase comes at 6.5, so by 7 the question about the old price must be
  // gone.
  pass(5.5f);
  ASSERT_TRUE(reads("服务器没有回应"));
  tap(Tag("buy"));
  pass(0.5f);
  EXPECT_TRUE(reads("确定花费"));
  pass(1);
  EXPECT_FALSE(reads("确定花费")) << "the page has turned to the next pack, which costs more";
}

// The practice world sends some of these data at login, but other servers needn't.
TEST_F(OverASlowLine, APageSaysThatItsAnswerIsMissing) {
  *ArenaInfo = {};
  FriendInfo->lists.clear();
  struct Asks {
    const char* screen;
    std::string_view tab, untrue;  // the tab to open, and a text that isn't known to be true yet
  };
  // All seven visits together take about 44 seconds, so not even the first request is answered
  // before the last page is checked.
  SlowLine::seconds = 60;
  for (const auto& [screen, tab, untrue] : {Asks{"Friend_Main", "黑名单", "这里还没有人"},
                                            {"GuildRepository", "", "仓库容量"},
                                            {"ClanDiplomacy", "战事热点", "本行会当前没有战事"},
                                            {"RechargeMap_Boss", "", "这里没有BOSS"},
                                            {"arenaMain", "", "当前排名：0"},
                                            {"BaitanMain", "我的摊位", "摊位上还没有商品"},
                                            {"BaitanMain", "交易记录", "暂无出售记录"}}) {
    PushUI(findScreen(screen)->openSample());
    pass(0.3f);
    if (!tab.empty()) tap(tab);
    pass(2);
    EXPECT_TRUE(reads("正在加载…")) << screen;
    EXPECT_FALSE(reads(untrue)) << screen;
    // After two seconds a page still says that it is loading. After six it must offer to ask
    // again, and still not claim that there is nothing.
    pass(4);
    EXPECT_TRUE(shows("again")) << screen;
    EXPECT_FALSE(reads(untrue)) << screen;
    findScreen(screen)->close();
  }
}

TEST_F(OverASlowLine, AGeneratorIsRaisedForThePriceThatHeHasRead) {
  PushUI(UI_JiuLongBi(true));
  pass(0.3f);
  // Uses up the free raises first, since only those that cost ingots tell whether the price was
  // right.
  while (canRaiseFree(nineDragonWall)) {
    tap(Tag("raise"));
    tap("确认");
    pass(0.5f);
  }
  begin();
  std::int64_t paid = hero().dwZhuGold, read = 0;
  for (int tenths = 0; tenths < 80; ++tenths) {  // taps again and again
    tap(Tag("raise"));
    if (!reads("元宝升级")) continue;
    // Adds the price for the level known while the question is open. If a late answer raised the
    // level behind an open question, the sum paid would differ from this one.
    read += generatorRow(nineDragonWall, (*generators)[nineDragonWall].level)[9].integer();
    tap("确认");
    pass(0.1f);
  }
  pass(3);
  // `paid` held the ingots before the raises, and becomes what they have cost.
  paid -= hero().dwZhuGold;
  EXPECT_GT(read, 0);
  EXPECT_EQ(paid, read);
}

TEST_F(OverASlowLine, WhoAsksAgainAndAgainPaysOnce) {
  const NodeRef button(stage().addNew<Node>());
  button->onTap([] { send(logic::BuyStamina()); });
  const std::int64_t before = hero().dwZhuGold;
  // The taps come at 0, 5.5 and 11 seconds, all before the first answer is due at 18. The last
  // wait ends at 36.5, late enough for an answer to the third tap, too.
  SlowLine::seconds = 18;
  for (int time = 0; time < 3; ++time) {
    button->tap();
    pass(2);
    // Such a message answers nothing, so it mustn't keep the client from warning that its own
    // request is unanswered.
    player->reply(logic::DailyTimes());  // the server is connected and sends other messages
    pass(3.5f);
  }
  EXPECT_TRUE(reads("服务器没有回应"));
  pass(20);
  EXPECT_EQ(hero().dwZhuGold, before - staminaPrice(1));
}

TEST_F(OverASlowLine, WhatComesAfterTheWarningIsToldAllTheSame) {
  constexpr int goods = 1005;
  // The sweep below takes the first of these stages.
  ASSERT_FALSE(player->character.stages.empty());
  const auto gains = [] { return reads("获得"); };
  const struct {
    const char* what;
    std::function<void()> ask;
    std::function<bool()> isTold;
  } cases[] = {
      {"a purchase", [] { SendMsg_4_19(goods, 1); }, gains},
      {"a treasure hunt", [] { huntTreasures(10); }, gains},
      {"a sweep", [] { sweepStage(player->character.stages.begin()->first, 1, 2); }, [] { return isOpen("FBSweep"); }},
      {"the bosses", [] { FunctionOpen.OpenPanelByFunctionId(features::bosses); }, [] { return isOpen("BossMain_Enter"); }},
      {"a hub", [] { send_msg_28_17(ActivityMenu::Merge); }, [] { return isOpen("Activity_Merge"); }}};
  SlowLine::seconds = 6.5;
  PushUI(findScreen("BagAll")->openSample());  // on a page, only requests announce gains
  for (const auto& [what, ask, isTold] : cases) {
    const NodeRef button(stage().addNew<Node>());
    button->onTap(ask);
    button->tap();
    // The answer is due at 6.5 seconds, between the two checks at 6 and 7.
    pass(6);
    EXPECT_FALSE(isTold()) << what;
    pass(1);
    EXPECT_TRUE(isTold()) << what;
    // The text about the purchase has to be gone before the treasure hunt is checked, because both
    // look for the same words.
    pass(5);
  }
}

TEST_F(OverASlowLine, WhoTurnsBackToHisFirstChoiceEndsWithIt) {
  constexpr int first = 704001, second = 704002;
  SlowLine::seconds = 7;
  // The choices are made at about 0, 5.2 and 5.7 seconds. The answer to the second mustn't have
  // the last word.
  for (const int look : {first, second, first}) {
    const NodeRef button(stage().addNew<Node>());
    button->onTap([look] { showLook(look, true); });
    button->tap();
    pass(look == first ? 5.2f : 0.5f);  // long enough for the player to be told that there is no answer
  }
  pass(10);
  EXPECT_EQ(WardrobeInfo->worn[YG_FASHION], first);
}

TEST_F(OverASlowLine, WhatTheHeroDrinksByHimselfWarnsNobody) {
  SlowLine::seconds = 7;
  PlayerPool.getHero()->nNowHp = 1;
  pass(1);
  // Makes sure that a request is really open, because otherwise the missing warning below would
  // prove nothing.
  EXPECT_TRUE(isAwaited(commandOf<equipment::UseItem>(Direction::toServer)));
  pass(5);
  EXPECT_FALSE(reads("服务器没有回应"));
}

TEST_F(OverASlowLine, AWineIsBrewedForWhatThePageAsksFor) {
  PushUI(UI_MakeWine_Main());
  constexpr int millet = 802841;
  const int before = held(millet);
  const auto needed = static_cast<int>(brewing.costs(0)[0].needed);
  begin();
  // Taps about every tenth of a second for longer than three answers would take. The level must
  // stay at 0, and the millet may be paid only once.
  for (const double until = runTime() + 3.3; runTime() < until; pass(0.1f)) tap(Tag("brew"));
  EXPECT_EQ(brewing.level(0), 0);
  findScreen("MakeWine_Main")->close();  // closing the page ends the brewing that has begun
  pass(3);
  EXPECT_EQ(held(millet), before - needed);
}

TEST_F(OverASlowLine, ADayThatHeTurnsToStaysWhateverIsAnswered) {
  ASSERT_TRUE(g_OpenActivityPanel(ActivityMenu::Open, PageType::sevenDayPurchase));
  pass(0.5f);
  begin();
  tapIn("附魔晶石", "购买");
  tap(Tag("day1"));
  pass(1.5f);
  // Looks every tenth of a second, so that a page which turns back only for a moment is noticed as
  // well.
  for (int tenths = 0; tenths < 15; ++tenths, pass(0.1f)) EXPECT_TRUE(reads("精炼石")) << tenths;
}

TEST_F(OverASlowLine, WhoTurnsToAnotherDayBuysNothingThatHeHasntRead) {
  ASSERT_TRUE(g_OpenActivityPanel(ActivityMenu::Open, PageType::sevenDayPurchase));
  pass(0.5f);
  const Node& buying = *withWords("购买", *rowOf("附魔晶石"));
  // Remembers the place and not the button, because after the turn another day's goods may lie
  // under the same finger.
  const Vec2 place = buying.screenPoint(buying.centre());
  const std::int64_t ingots = hero().dwZhuGold;
  begin();
  tap(Tag("day1"));
  // Touches in every frame from before the answer until after it, so that the moment in which the
  // page changes is hit.
  for (const double until = runTime() + 1.2; runTime() < until; pass(1 / 60.f)) touch(place);
  ASSERT_TRUE(reads("精炼石"));
  pass(2);
  EXPECT_EQ(hero().dwZhuGold, ingots);
}

TEST_F(OverASlowLine, NoOtherBoardIsPaidForWhileTheLastPieceTurns) {
  openActivity(ActivityMenu::DouShou);
  games::Chess told;
  told.set_nticket(60);
  // Tells of every position but the first, so the piece tapped below is the last one left.
  for (int position = 2; position <= chessPieces; ++position) {
    auto& piece = *told.add_detailinfo();
    piece.set_npos(position);
    piece.set_nitemindex(1);
  }
  player->reply(told);
  pass(15);
  begin();
  tap(*findScreen("Activity_DouShou_Main")->root()->find("board")->children()[0]->find("piece"));
  tap("确 定");
  for (const Tag button : {Tag("buy board"), Tag("redraw")}) {
    pass(0.3f);
    tap(button);
    EXPECT_TRUE(reads("翻牌动画中，请稍后操作"));
    EXPECT_FALSE(reads("是否")) << button;
  }
}

TEST_F(OverASlowLine, APrizeIsSeenBeforeItIsGivenUpForAnother) {
  openActivity(ActivityMenu::LotteryEgg);
  pass(5);
  const int current = goldenEggs->current;
  ASSERT_GT(current, 1);
  List& tiers = *shown("tiers").get()->find<List>(Tag("tiers"));
  // The tiers are listed from the highest down. With 9 tiers and the current one 3, its index is
  // 6, and index 7 is the tier below. `current` must be above 1, or that index would lie beyond
  // the end.
  const int above = tiers.count() - current;
  tap(*tiers.at(above + 1)->find("ground"));  // a tier with a prize
  begin();
  tap(*tiers.at(above)->find("egg0"));
  pass(0.3f);
  // This tap comes before the answer about the egg, so the question whether to claim must not
  // appear yet.
  tap(Tag("claim"));
  EXPECT_FALSE(reads("是否领取"));
  pass(1.5f);
  EXPECT_TRUE(isOpen("LotteryEgg_Success"));
}

TEST_F(OverASlowLine, ASplitIsNoAwakening) {
  alter(*player, [](PracticeCharacter& character) {
    for (auto& [id, item] : character.items)
      if (kingGrade(item.dwBaseID)) item._Parm8 = 1;
  });
  pass(0.1f);
  PushUI(findScreen("KingWaking")->openSample());
  const auto choose = [this](int mode) { tap(*shown("modes")->children()[mode]->find("tab button")); };
  choose(1);
  dynamic_cast<List&>(*shown("pieces")).at(0)->find("item")->tap();
  begin();
  const std::size_t before = getCanSplitEquips().size();
  tap(Tag("awaken"));
  tap("确定");
  // Turns to the other mode while the split is still unanswered. The answer must take one piece
  // off the list, but not show a success on this page.
  choose(0);
  pass(2);
  EXPECT_EQ(getCanSplitEquips().size(), before - 1);
  EXPECT_FALSE(shown("source")->childNamed("success"));
}

TEST_F(OverASlowLine, AFullBeadIsClaimedOnceByItself) {
  *claimsByItself = 1;
  begin();
  constexpr int bandit = 30005;
  bool wasFull = false;
  // Ends when the bead has been full and then no longer is, which means that it was claimed. The
  // limit of 2000 rounds keeps the test from running forever if that never happens.
  for (int kills = 0; kills < 2000 && !(wasFull && !BeadsExpInfo->isFull()); ++kills) {
    for (int foes = 0; foes < 3; ++foes) player->slays(bandit);
    pass(0.1f);
    wasFull |= BeadsExpInfo->isFull();
    EXPECT_FALSE(reads("暂时无法进行"));
  }
  EXPECT_TRUE(wasFull);
  pass(2);
  EXPECT_FALSE(reads("暂时无法进行"));
}

}  // namespace
