/*
 * Checks the lines that tell the player what his hero gains and spends, and where they have to
 * wait, stay away or give room. Most tests enter the practice world, change the hero's belongings
 * with reward() or spend() on the server's side, let time go by with pass() and then look for the
 * words with reads(). Lines take time to appear and to vanish, so the waits are part of what is
 * tested, and longer ones clear the view before the next step. The test based on TestServer writes
 * the server's answers itself, to decide how they arrive.
 */
#include "base/debug_switches.h"
#include "base/messages.h"
#include "base/notices.h"
#include "base/text.h"
#include "client.h"
#include "player.h"
#include "practice/belongings.h"
#include "practice/game_server.h"
#include "practice/strikes.h"
#include "proto/equipment.pb.h"
#include "proto/fight.pb.h"
#include "proto/logic.pb.h"
#include "proto/shop.pb.h"
#include "screens/companions.h"
#include "screens/settings.h"
#include "screens/shop.h"
#include "screens/start.h"
#include "state/chat.h"
#include "state/contests.h"
#include "test_server.h"
#include "world/roles.h"

namespace {

constexpr int gold = 701001, stone = 801001, page = 801031, godSuit = 803268;

TEST_F(Client, TellsWhatTheHeroGainsAndSpends) {
  enterPracticeWorld();
  EXPECT_FALSE(reads("获得:"));
  reward(*player, {{stone, 3}, {gold, 500}});
  spend(*player, {{page, 2}}, 20);
  pass(0.1f);
  for (const char* line : {"获得:粗炼石×3", "获得:金币×500", "消耗:技能残页×2", "消耗:金币×20"}) EXPECT_TRUE(reads(line)) << line;
  // Four lines are in view by now, two gains and two expenses. The ×4 takes the fifth place and
  // the ×5 has to wait until older lines have gone, which the check after 3.5 seconds confirms.
  reward(*player, {{stone, 4}});
  reward(*player, {{stone, 5}});
  pass(0.1f);
  EXPECT_TRUE(reads("粗炼石×4"));
  EXPECT_FALSE(reads("粗炼石×5")) << "there is room for five";
  pass(3.5f);
  EXPECT_FALSE(reads("粗炼石×3"));
  EXPECT_TRUE(reads("粗炼石×5"));
  pass(3.5f);
  EXPECT_FALSE(reads("获得:"));
  reward(*player, {{godSuit, 2}});
  pass(0.1f);
  EXPECT_TRUE(reads("获得:烈焰神装×2"));
  pass(4);
  // The same button switches the lines off in the first round and on again in the second, so the
  // setting ends as it began.
  for (const bool silent : {true, false}) {
    PushUI(UI_Seting_Main());
    tap(Tag("no gains"));
    tap(Tag("close"));
    reward(*player, {{stone, 3}});
    pass(0.3f);
    EXPECT_EQ(reads("获得:粗炼石×3"), !silent);
    pass(4);
  }
}

TEST_F(Client, AfterALongHuntHeReadsAtOnceWhatHeGets) {
  enterPracticeWorld();
  // This makes 120 gains within 1.2 seconds. Told one by one, five at a time for about 3.5
  // seconds, they would take well over a minute, and the pages that follow couldn't be read in
  // time. The amounts are left open in the check, since they depend on how the gains are put
  // together.
  for (int monsters = 0; monsters < 60; ++monsters) {
    reward(*player, {{gold, 10}, {stone, 1}});
    pass(0.02f);
  }
  EXPECT_TRUE(reads("获得:金币×") && reads("获得:粗炼石×"));
  reward(*player, {{page, 2}});
  pass(3.5f);
  EXPECT_TRUE(reads("获得:技能残页×2"));
}

TEST_F(Client, ExperienceOfSeveralLevelsIsToldInAll) {
  // Each row holds the experience that leads from its level to the next.
  writeTable("exp",
             "编号,等级|nLevel,职业,升级所需经验|i64NeedExp\n1,85,0,100\n2,86,0,1000\n3,87,0,10000\n4,88,0,"
             "100000\n");
  enterPracticeWorld();
  HeroRecord& hero = *PlayerPool.getHero();
  hero.dwLevel = 85;
  hero.i64NowExp = 40;
  heroChanged();
  // Whatever the first change brought into view is gone after this, so that the line below can
  // only come from the second one.
  pass(4);
  hero.dwLevel = 87;
  hero.i64NowExp = 5;
  heroChanged();
  pass(0.1f);
  // He lacked 60 of the 100 for level 85, then needed the 1000 of level 86, and has 5 in level 87:
  // 60 + 1000 + 5 = 1065.
  EXPECT_TRUE(reads("获得:经验×1065"));
}

TEST_F(Client, WhatAJourneyBringsIsToldAtItsEnd) {
  enterPracticeWorld();
  pass(4);
  player->takenTo(1005, {17, 24});
  // The reward comes when the journey has been ordered but the loading screen isn't open yet. Its
  // lines must be held back until that screen has closed, and not be lost behind it.
  reward(*player, {{stone, 3}, {gold, 100'000}});
  ASSERT_TRUE(soon(1, [] { return isOpen("Loading"); }));
  EXPECT_FALSE(reads("获得:"));
  ASSERT_TRUE(soon(3, [] { return !isOpen("Loading"); }));
  pass(0.3f);
  EXPECT_TRUE(reads("获得:粗炼石×3") && reads("获得:金币×100000"));
  // The words alone could stand elsewhere, so this looks for the lines in their own node of the
  // notice layer.
  const NodeRef rising = G_NoticeLayer().childNamed("gains");
  EXPECT_TRUE(rising && !rising->children().empty());

  pass(4);
  PushUI(UI_shopMain(mall));
  player->takenTo(1006, {31, 30});
  reward(*player, {{stone, 4}});
  EXPECT_TRUE(soon(2, [] { return reads("获得:粗炼石×4"); })) << "also above a page, since nothing else tells it";
}

TEST_F(Client, WhoHasFallenReadsWhatAnEventBringsHim) {
  enterPracticeWorld();
  // The health is set on the server's side first, then the message tells the client of the death.
  player->hero.set_nnowhp(0);
  player->reply(fight::HeroDies());
  pass(1);
  ASSERT_TRUE(isOpen("DieAndRelive"));
  reward(*player, {{stone, 3}});
  pass(0.3f);
  EXPECT_TRUE(reads("获得:粗炼石×3"));
}

TEST_F(Client, TheResultOfALostBoutTellsAloneWhatItBrings) {
  constexpr int arena = 1321;
  enterPracticeWorld();
  seekOpponents(soloMatch);
  // The search for an opponent ends when the client stands on the map of the arena, which may take
  // up to 20 seconds.
  ASSERT_TRUE(soon(20, [] { return Map_GetNowMapData().MapID == arena; }));
  pass(10);
  while (player->hero.nnowhp() > 0) strikeHero(*player, {heroAsFighter(*player), "对手"}, 1'000'000);
  // This window tells the reward itself, so the lines would only repeat it.
  ASSERT_TRUE(soon(5, [] { return isOpen("OneVOne_Reward"); }));
  pass(0.3f);
  EXPECT_FALSE(reads("获得:"));
}

TEST_F(Client, WhatIsBoughtOnAPageIsToldThere) {
  enterPracticeWorld();
  PushUI(UI_shopMain(mall));
  reward(*player, {{stone, 3}});
  pass(0.3f);
  EXPECT_FALSE(reads("获得:")) << "he hasn't asked for it";
  // Two purchases in a row show that the page stays ready to tell the next one. The stones arrive
  // together with each purchase and must not be taken for a part of it.
  for (const char* bought : {"大还丹", "凝神丹"}) {
    tap(bought);
    tap(Tag("take"));
    reward(*player, {{stone, 7}});  // the hero goes on fighting behind the page
    pass(0.3f);
    EXPECT_TRUE(reads(std::string("获得:") + bought + "×1"));
    EXPECT_FALSE(reads("粗炼石×7")) << "he hasn't asked for it";
  }
}

TEST_F(Client, OfWhatIsCalledOutEachMessageIsShown) {
  enterPracticeWorld();
  PushUI(UI_shopMain(mall));
  // This stands for the client's own answer to a tap. It is called out before the three pieces of
  // news arrive, and they must neither replace it nor each other.
  PushMsg("操作太过频繁");
  const std::vector<std::string> finds = {"青龙刀", "凌云剑", "碧血剑"};
  for (const std::string& find : finds) {
    logic::ChatMessage news;
    news.set_btchattype(chatTypes::midSys);
    // The text is converted as the client expects it in messages; the check below reads it again
    // in the encoding of this source.
    news.set_szchatmsg(utf2asc("恭喜张三获得" + find));
    player->reply(news);
  }
  pass(0.3f);
  EXPECT_TRUE(reads("操作太过频繁")) << "the answer to his own tap is read first";
  // The pieces of news follow one another, so each gets up to three seconds of its own to appear.
  for (const std::string& find : finds) EXPECT_TRUE(soon(3, [&find] { return reads("获得" + find); })) << find;
}

// With a slow connection, several answers may arrive at once.
TEST_F(TestServer, OfPurchasesThatAreAnsweredTogetherEachIsTold) {
  tellWorld(1006);
  PushUI(UI_Seting_Main());
  pass(0.2f);  // the player can't buy anything before he sees the page
  constexpr std::pair<int, const char*> goods[] = {{stone, "粗炼石×1"}, {page, "技能残页×1"}};
  int items = 0;
  // Fetches and drops what the client has sent so far, so that the next call returns just the two
  // purchases.
  arrivals();
  for (const auto& [kind, line] : goods) {
    shop::Buy buy;
    buy.set_dwbaseid(kind);
    send(buy);
  }
  const std::vector<Frame> asked = arrivals();
  ASSERT_EQ(asked.size(), std::size(goods));
  for (std::size_t i = 0; i < asked.size(); ++i) {
    // Each answer carries the request number of the purchase it belongs to, and the command number
    // follows from the type of the message. Without the request number nothing would tell the
    // client which of the two purchases is meant.
    const auto answer = [&]<class Message>(const Message& message) {
      client->send(frame(commandOf<Message>(Direction::toClient), message.SerializeAsString(), asked[i].request));
    };
    equipment::Items bought;
    equipment::Item& item = *bought.add_items();
    item.set_i64itemid(++items);
    item.set_dwbaseid(goods[i].first);
    item.set_dwcount(1);
    answer(bought);
    // Each purchase is answered by its item and then by this message, under the same number. No
    // time passes between the answers to the first and to the second, so the client meets all four
    // at once.
    answer(login::Done());
  }
  pass(0.3f);
  for (const auto& [kind, line] : goods) EXPECT_TRUE(reads(line));
}

// Words and numbers stay legible, and taps reach what lies below.
TEST_F(Client, LinesOnAPageLeaveItsWordsInView) {
  enterPracticeWorld();
  PushUI(UI_Mounts());
  tap("坐骑进阶");
  pass(0.3f);
  // Converts a rectangle from a node's own coordinates to those of the screen. Only the corner is
  // converted; width and height are taken over as they are.
  const auto placeOf = [](const Node& node, Rect own) {
    const Vec2 corner = node.screenPoint({own.x, own.y});
    return Rect{corner.x, corner.y, own.width, own.height};
  };
  const Node& lines = *G_MsgLayer().childNamed("tipsShowLayout");
  // It is a std::function because it calls itself for the children. A hidden node ends its branch,
  // so labels inside closed parts of a page don't count.
  const std::function<void(const Node&)> compare = [&](const Node& node) {
    if (!node.visible()) return;
    const auto* label = dynamic_cast<const Label*>(&node);
    if (label && !label->text().empty()) {
      const Rect place = placeOf(lines, {0, 0, lines.size().width, lines.size().height});
      EXPECT_FALSE(meet(place, placeOf(*label, label->textPlace()))) << label->text();
    }
    for (const Held<Node>& child : node.children()) compare(*child);
  };
  compare(G_UILayer());
  for (const char* window : {"EquipIntensifyAllBody", "shopMain", "BagAll"}) {
    SCOPED_TRACE(window);
    const NodeRef opened = findScreen(window)->openSample();
    PushUI(opened);
    passFrame(1 / 60.f);
    // Without lines in view the comparison would pass for nothing, so their presence is required
    // first. A single frame has to be enough for them to appear.
    ASSERT_TRUE(reads("消耗:", lines));
    compare(*opened);
  }
}

TEST_F(Client, WhoLeavesForAMatchBeforeHisPurchaseIsAnsweredLooksForIt) {
  enterPracticeWorld();
  // The first round leaves with no purchase open and expects no hint. The second leaves while one
  // is unanswered and must tell the player to look for the result.
  for (const bool buys : {false, true}) {
    if (buys) {
      PushUI(UI_shopMain(mall));
      tap("大还丹");
      // While this is set the purchase doesn't reach the server, so it stays unanswered. It is
      // taken back after the change of servers, or the client couldn't enter the next world.
      NO_SENDMSG = true;
      tap(Tag("take"));
    }
    g_SkipServer(buys ? practiceHost : matchHost, 7000);
    NO_SENDMSG = false;
    // Waits up to five seconds, in 50 steps of a tenth, until a map is there.
    for (int tenths = 0; tenths < 50 && !Map_GetNowMapData().MapID; ++tenths) pass(0.1f);
    pass(0.5f);
    EXPECT_EQ(reads("请先查看结果"), buys);
  }
}

TEST_F(Client, GainsHideNothingThatThePlayerHasOpened) {
  enterPracticeWorld();
  for (const char* menu : {"社交", "背包"}) {
    reward(*player, {{stone, 3}});
    pass(0.2f);
    EXPECT_TRUE(reads("获得:"));
    tap(menu);
    pass(0.2f);
    EXPECT_FALSE(reads("获得:")) << menu;
    // This gain comes while the menu is open. It has to stay out of view and appear after the menu
    // has closed.
    reward(*player, {{stone, 3}});
    pass(0.2f);
    EXPECT_FALSE(reads("获得:")) << menu;
    // Closes what has been opened on the page layer and leaves the HUD, whose screens hang
    // elsewhere.
    for (SlotBase* screen : screens())
      if (screen->root() && screen->root()->isBelow(G_UILayer())) screen->close();
    pass(0.2f);
    EXPECT_TRUE(reads("获得:")) << "the world is in view again";
    pass(4);
  }
}

}  // namespace
