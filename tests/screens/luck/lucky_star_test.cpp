/*
 * Follows deals of eight cards on the Lucky Star page from the open faces through the shuffle to
 * the turned cards, and checks the rewards for many flips and the names of the winners. A new deal
 * is shown, shuffled and laid face down, which takes about four seconds; until then a tap only
 * brings a notice. After that a tap asks, and the confirmed flip goes to the server. Tests hand
 * over deals of their own to interrupt this course at chosen moments.
 */
#include "state/lucky_star.h"
#include "base/calendar.h"
#include "draws.h"
#include "engine/http.h"
#include "proto/draws.pb.h"
#include "slow_line.h"

namespace {

struct LuckyStar : Draws {
  LuckyStar() : Draws(ActivityMenu::LuckyStar) {}
  static constexpr Tag name = "name", prize = "item", flipAll = "flip all", claiming = "claim", condition = "condition",
                       flips = "flips left";
  // Places count from 0, while the cards in a message have an index from 1: card(7) is the one
  // with index 8 in a deal made below.
  NodeRef card(int place) { return findScreen("Activity_LuckyStar")->root()->find("cards")->children()[place]; }
  bool faceUp(int place) { return card(place)->find(prize)->onScreen(); }
  // All eight cards hold the same item, so another item makes another deal. The first ones, as
  // many as turned says, have status 2: deal(702003, 3) leaves five to turn.
  static draws::LuckyStar deal(int item, int turned = 0) {
    draws::LuckyStar told;
    for (int index = 1; index <= 8; ++index) {
      auto& card = *told.add_info();
      card.set_index(index);
      card.set_itemid(item);
      card.set_count(1);
      card.set_status(index <= turned ? 2 : 1);
    }
    told.set_lefttimes(20);
    return told;
  }
};

TEST_F(LuckyStar, ADealIsShuffledTurnedAndFollowedByTheNext) {
  EXPECT_TRUE(faceUp(0)) << "he sees what is in the deal";
  tap(*card(3)->find(name));
  EXPECT_TRUE(reads("洗牌中，稍后开始翻牌"));
  pass(4);
  EXPECT_FALSE(faceUp(3));
  tap(*card(3)->find(name));
  tap("确 定");
  pass(1.5f);
  EXPECT_TRUE(faceUp(3));
  EXPECT_FALSE(faceUp(4));
  EXPECT_EQ(text(flips), "可翻牌次数：19");
  tap(*card(3)->find(name));
  EXPECT_TRUE(reads("这张牌已经被翻过了，请重新选择其他牌"));
  // A copy is needed, because the last flip brings the next deal into luckyStar->info while the
  // page still shows the old prizes.
  const LuckyStarRecord::Deal before = luckyStar->info;
  tap(flipAll);
  EXPECT_TRUE(reads("当前还有7张牌面未翻，是否全部翻牌？"));
  tap("确 定");
  pass(1.5f);
  for (int place = 0; place < 8; ++place) {
    EXPECT_TRUE(faceUp(place)) << place;
    EXPECT_TRUE(reads(itemName(before[place].itemid), *card(place))) << "though the next deal has come";
  }
  EXPECT_FALSE(reads("重新洗牌"));
  // The old deal stays in view for a while before the next shuffle is announced: not yet after 1.5
  // seconds, but by 3.8.
  pass(2.3f);
  EXPECT_TRUE(reads("重新洗牌"));
  pass(4);
  EXPECT_FALSE(faceUp(0));
}

TEST_F(LuckyStar, ACardTurnsAboutItsMiddle) {
  const auto middle = [this] { return card(0)->screenPoint(card(0)->centre()); };
  const float before = middle().x;
  pass(1.4f);
  // A narrower outer width shows that the card is in the middle of its turn. Were it turned about
  // an edge, its middle would wander by more than the one unit allowed below.
  ASSERT_LT(card(0)->outerSize().width, card(0)->size().width) << "it turns";
  EXPECT_NEAR(middle().x, before, 1);
}

TEST_F(LuckyStar, CardsComeHomeThoughTheNextDealInterruptsThem) {
  // Home is noted before the second deal arrives. A shuffle that took a card's place of the moment
  // for its home would leave it elsewhere.
  const float home = card(0)->position().x;
  tell(deal(702003));
  pass(3.3f);
  ASSERT_NE(card(0)->position().x, home) << "it is on its way";
  pass(5);
  EXPECT_FLOAT_EQ(card(0)->position().x, home);
}

// The server doesn't reveal the places of the prizes.
TEST_F(LuckyStar, TheSamePrizesInAnotherOrderAreTheSameDeal) {
  pass(4);
  draws::LuckyStar told;
  for (int place = 0; place < 8; ++place) {
    auto& card = *told.add_info();
    // The order is turned round: the prize at place 0 gets index 8, that at place 7 gets index 1.
    card.set_index(8 - place);
    card.set_itemid(luckyStar->info[place].itemid);
    card.set_count(luckyStar->info[place].count);
    card.set_status(1);
  }
  told.set_lefttimes(20);
  tell(told);
  // No time passes before this tap, so a question can only open if the page didn't start another
  // shuffle.
  tap(*card(3)->find(name));
  EXPECT_TRUE(isOpen("CommonTipBox4"));
}

TEST_F(LuckyStar, ManyCardsBringRewards) {
  EXPECT_EQ(text(condition), "连续翻牌4次可领取：");
  EXPECT_FALSE(able(shown(claiming)));
  pass(4);
  tap(flipAll);
  tap("确 定");
  pass(0.2f);
  tap(claiming);
  pass(0.2f);
  EXPECT_EQ(text(condition), "连续翻牌8次可领取：");
  draws::LuckyStar all;
  // As many rewards are taken as the table has rows, so there is no next one: the button gives way
  // to another sign and the condition falls to 0.
  all.set_gettimes(static_cast<int>(mydb_luckstartimes_tbl.size()));
  tell(all);
  EXPECT_FALSE(shows(claiming));
  EXPECT_TRUE(shows(Tag("all had")));
  EXPECT_EQ(text(condition), "连续翻牌0次可领取：");
}

TEST_F(LuckyStar, FlipsForAllThatAreLeftOrNone) {
  pass(4);
  draws::LuckyStar told = deal(702003, 3);
  // Three cards are turned and five are left, so four flips are too few and five are just enough.
  told.set_lefttimes(4);
  tell(told);
  tap(flipAll);
  EXPECT_TRUE(reads("剩余翻牌次数不足"));
  EXPECT_FALSE(reads("是否全部翻牌"));
  told.set_lefttimes(5);
  tell(told);
  tap(flipAll);
  EXPECT_TRUE(reads("当前还有5张牌面未翻，是否全部翻牌？"));
  // The change arrives while the question is open. The question stays, as the deal is the same,
  // but card 8 must be left out when the flips are sent, one request for each card.
  told.mutable_info(7)->set_status(2);  // a card that was already being turned
  tell(told);
  std::vector<int> turned;
  player->on<draws::FlipLuckyCard>([&turned](const auto& flip) { turned.push_back(flip.index()); });
  tap("确 定");
  pass(0.2f);
  EXPECT_THAT(turned, testing::ElementsAre(4, 5, 6, 7));
}

// For example, the player has tapped again before the last card was turned.
TEST_F(LuckyStar, AQuestionEndsWithItsDeal) {
  pass(4);
  int item = 702003;
  // Both ways to ask are tried, with one card left: a single flip and all at once. The next deal
  // closes the question, and after its shuffle no card may lie open.
  for (const bool all : {false, true}) {
    tell(deal(item, 7));
    all ? tap(flipAll) : tap(*card(7)->find(name));
    ASSERT_TRUE(isOpen("CommonTipBox4")) << all;
    tell(deal(++item));
    EXPECT_FALSE(isOpen("CommonTipBox4")) << all;
    pass(8);
    for (int place = 0; place < 8; ++place) EXPECT_FALSE(faceUp(place)) << place;
  }
}

TEST_F(LuckyStar, ADealThatHasBegunLiesThereAsItIs) {
  tell(deal(702003, 8));
  tell(deal(702004));  // before the cards were shuffled
  // The same deal now has two turned cards, so it isn't shuffled again: these two lie open, the
  // others are face down and can be tapped at once.
  tell(deal(702004, 2));
  pass(2);
  for (int place = 0; place < 8; ++place) EXPECT_EQ(faceUp(place), place < 2) << place;
  EXPECT_TRUE(reads(itemName(702004), *card(0)));
  tap(*card(5)->find(name));
  EXPECT_TRUE(isOpen("CommonTipBox4"));
}

// Bases are built in this order, so OnSlowLine is set up before the constructor of LuckyStar runs.
struct SlowLuckyStar : OnSlowLine, LuckyStar {};

TEST_F(SlowLuckyStar, NobodyTurnsACardOfADealThatHeHasntSeen) {
  findScreen("Activity_LuckyStar")->close();
  SlowLine::seconds = 0.6;
  send_msg_28_17(ActivityMenu::LuckyStar);
  pass(0.9f);
  ASSERT_TRUE(isOpen("Activity_LuckyStar"));
  tap(*card(3)->find(name));
  EXPECT_FALSE(isOpen("CommonTipBox4"));
}

TEST_F(LuckyStar, LuckyPlayersStandInTheirPlaces) {
  player->character.grown["lucky star draw"][today() - 1] = 2;  // the hero was among them
  findScreen("Activity_LuckyStar")->close();
  open();
  EXPECT_EQ(text("winner1"), PlayerPool.getHero()->fullname);
  EXPECT_NE(text("winner2"), "虚位以待");
  findScreen("Activity_LuckyStar")->close();
  answerLocally("GetInfo/AllLuckyRet.php", [](const HttpRequest&) {
    // Key 2 is the second place, which the page calls winner1; key 7 has no place and is passed
    // over. The mark inside the name must be shown as plain characters, with a wide bracket, and
    // not take effect.
    return R"([{"key": 2, "value": "青丘月</F01,20,1-1-1-1,noneF/>"}, {"key": 7, "value": "无名"}])";
  });
  open();
  EXPECT_EQ(text("winner0"), "虚位以待");
  EXPECT_TRUE(text("winner1").starts_with("青丘月＜/F01")) << text("winner1");
  EXPECT_EQ(text("winner2"), "虚位以待");
}

TEST_F(LuckyStar, WhoWaitsForTheDrawReadsWhoHasWon) {
  // Midnight of the operator's time zone less 109 minutes is 22:11. The page is open two seconds
  // earlier, and the winner is only served from then on, so the page has to ask again by itself
  // after the draw.
  constexpr double midnight = 1'800'028'800, drawn = midnight - 109 * 60;
  useTestClock(drawn - 2);
  pass(0.6f);
  EXPECT_TRUE(reads("正在抽取幸运玩家"));
  answerLocally("GetInfo/AllLuckyRet.php", [](const HttpRequest&) { return R"([{"key": 1, "value": "顾长风"}])"; });
  pass(3);
  EXPECT_EQ(text("winner0"), "顾长风");
}

}  // namespace
