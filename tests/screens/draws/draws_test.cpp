// Draws that have a screen of their own, as a player uses them, and what their server may say.
#include "state/draws.h"
#include "client.h"
#include "engine/http.h"
#include "engine/list.h"
#include "practice/belongings.h"
#include "practice/player.h"
#include "proto/draws.pb.h"
#include "state/activities.h"
#include "state/items.h"

namespace {

// Plays the draw screens against a practice server and checks how they respond to taps, passing
// time and server messages. Draws enters the world and asks for the menu its derived fixture
// names; a test then taps, lets time run with pass(), and compares the screen with client records
// such as kingBreak or luckyStar. tell() speaks as the server, which puts a screen into a state
// that play would reach slowly or not at all. It needs the player that the Feature callback has
// stored.
struct Draws : Client {
  explicit Draws(ActivityMenu menu) : menu(menu) {
    enterPracticeWorld();
    open();
  }
  void open() {
    send_msg_28_17(menu);
    pass(0.3f);
  }
  // Polls in steps of a tenth, for 20 seconds at most. The condition runs once more in the
  // assertion, so it must not change anything. A failed ASSERT leaves only this helper; the
  // calling test goes on.
  void until(const std::function<bool()>& condition) {
    for (int tenths = 0; tenths < 200 && !condition(); ++tenths) pass(0.1f);
    ASSERT_TRUE(condition());
  }
  template <class Message>
  void tell(const Message& message) {
    practice->reply(message);
    pass(0.1f);
  }
  // Takes a null node as "not able", so a lookup that finds nothing can be passed in directly.
  static bool able(NodeRef button) { return button && button->onScreen() && button->touchable(); }

  const ActivityMenu menu;
  // Static because the callback below captures nothing. The fixture doesn't own the player, and
  // each run of the callback replaces the pointer.
  static inline Player* practice = nullptr;
  static inline const Feature feature{[](Player& player) { practice = &player; }};
};

// --- King's breakthrough

struct KingBreak : Draws {
  KingBreak() : Draws(ActivityMenu::KingBreak) {}
  static constexpr int experience = 31, tryOnce = 38, tryTen = 39, skip = 40, claiming = 41, claimText = 42,
                       next = 7, back = 8, trade = 46, points = 45;
  // Builds a complete server message with 9 tickets, 2 claims and 70 points. An item of 0 means
  // that nothing is drawn, which also clears ncanget; the default of 2 leaves a reward to claim.
  static draws::KingBreak state(int level, int exp, int item = 2) {
    draws::KingBreak state;
    state.set_nticktnum(9);
    state.set_nawardtime(2);
    state.set_nlevel(level);
    state.set_nexp(exp);
    state.set_nitemindex(item);
    state.set_ncanget(item > 0);
    state.set_nscore(70);
    return state;
  }
};

TEST_F(KingBreak, AClimberTriesClaimsAndBeginsAnew) {
  EXPECT_EQ(text(experience), "当前闯关经验：60/150");
  tap(claiming);
  EXPECT_FALSE(reads("是否确认领取")) << "nothing is drawn yet";
  tap(tryOnce);
  EXPECT_TRUE(reads("是否花费1勇士之心和50元宝参数与闯关？"));
  tap("确 定");
  pass(0.2f);
  // The ticket is gone from the record at once, while the label keeps the old experience until the
  // wheel stops.
  EXPECT_EQ(kingBreak->nTicktNum, 35);
  tap(tryOnce);
  EXPECT_TRUE(reads("物品抽取中，请稍后处理"));
  EXPECT_EQ(text(experience), "当前闯关经验：60/150") << "the wheel still spins";
  until([] { return able(findScreen("Activity_KingBreak")->root()->find(claiming)); });
  pass(4);
  EXPECT_NE(text(experience), "当前闯关经验：60/150");
  tap(claiming);
  EXPECT_TRUE(reads("领取完毕活动会恢复至初始状态"));
  tap("确定");
  pass(0.2f);
  // Claiming resets the limit as well as the experience: 150 falls back to 100.
  EXPECT_EQ(text(experience), "当前闯关经验：0/100");
  EXPECT_EQ(text(claimText), "领取奖励(2)");
}

TEST_F(KingBreak, TenTriesAtOnceDontSpinAndAskForThemselves) {
  tap(tryTen);
  EXPECT_TRUE(reads("十连闯关自动跳过动画，中途不可中止！"));
  tap("勾选本次登陆不再提示");
  tap("确 定");
  pass(0.2f);
  // Ten tries cost ten tickets: 36 at the start, 26 now, and 16 after the second round.
  EXPECT_EQ(kingBreak->nTicktNum, 26);
  tap(tryTen);
  pass(0.2f);
  EXPECT_EQ(kingBreak->nTicktNum, 16) << "asks no more, and is ready at once";
  // The ticked box silences only the question for ten tries; a single try still asks.
  tap(tryOnce);
  EXPECT_TRUE(reads("元宝参数与闯关？"));
}

TEST_F(KingBreak, AStageInViewIsNotThePresentOne) {
  // With 500 at stage 3 the label gives MAX instead of a fraction. The default item also leaves a
  // reward drawn, so light 22 has a reason to be on when the present stage is in view.
  tell(state(3, 500));
  EXPECT_EQ(text(experience), "当前闯关经验：MAX");
  tap(next);
  pass(0.5f);
  EXPECT_FALSE(shows(tryOnce));
  EXPECT_FALSE(shows(claiming));
  EXPECT_FALSE(shows(22)) << "the light of the reward that is drawn";
  tap(back);
  pass(0.5f);
  EXPECT_TRUE(shows(tryOnce));
  EXPECT_TRUE(shows(22));
}

TEST_F(KingBreak, WithoutClaimsNothingCanBeDone) {
  // The state still holds a drawn item and nine tickets, so the missing claims alone must disable
  // all three buttons.
  draws::KingBreak told = state(2, 0);
  told.set_nawardtime(0);
  tell(told);
  for (const int button : {tryOnce, tryTen, claiming}) EXPECT_FALSE(able(shown(button))) << button;
  EXPECT_EQ(text(claimText), "领取奖励");
  EXPECT_FALSE(kingBreak->waits());
}

TEST_F(KingBreak, AnAnswerThatNeverComesLocksNothing) {
  // Replaces the practice server's handler with one that never replies, so the client stays
  // waiting after the first try. Ten seconds later a tap has to bring the question back instead of
  // the notice to wait.
  practice->on<draws::TryKingBreak>([](const auto&) {});
  tap(tryTen);
  tap("确 定");
  pass(0.2f);
  tap(tryTen);
  EXPECT_TRUE(reads("物品抽取中，请稍后处理"));
  pass(10);
  tap(tryTen);
  EXPECT_TRUE(reads("十连闯关自动跳过动画"));
}

TEST_F(KingBreak, PointsAreExchanged) {
  tap(tryTen);
  tap("确 定");
  pass(0.3f);
  tap(trade);
  pass(0.2f);
  EXPECT_TRUE(reads("当前积分:100"));
  EXPECT_TRUE(reads("今日限兑5次"));
  EXPECT_TRUE(reads("活动期限兑2次"));
  // Looks the button up anew on each call, so no node is kept across an exchange that may rebuild
  // the list. Rows count from 0.
  const auto offer = [this](int row) {
    return findScreen("Activity_KingBreak_Exchange")->root()->find<List>(64524)->at(row)->find(36846);
  };
  EXPECT_FALSE(able(offer(2))) << "he lacks the points";
  // The first offer costs 50 points, 100 - 50 = 50, and uses one of the five exchanges of the day.
  tap(*offer(0));
  pass(0.2f);
  EXPECT_TRUE(reads("今日限兑4次"));
  EXPECT_TRUE(reads("当前积分:50"));
}

// --- Lucky star

struct LuckyStar : Draws {
  LuckyStar() : Draws(ActivityMenu::LuckyStar) {}
  static constexpr int name = 2, prize = 3, flipAll = 52353, claiming = 45589, condition = 36911, flips = 180;
  NodeRef card(int place) { return findScreen("Activity_LuckyStar")->root()->find(1)->children()[place]; }
  bool faceUp(int place) { return card(place)->find(prize)->onScreen(); }
};

TEST_F(LuckyStar, ADealIsShuffledTurnedAndFollowedByTheNext) {
  EXPECT_TRUE(faceUp(0)) << "he sees what is in the deal";
  // The deal still lies open, so this tap only brings the notice. Cards can be turned once the
  // shuffle has ended, which the four seconds below allow for.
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
  // Turning all cards replaces luckyStar->info with the next deal while the old cards are still on
  // the table. The names below must therefore be compared with this copy.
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
  // The finished deal stays readable for a while: no notice of a new shuffle after 1.5 seconds,
  // but one after 3.8.
  pass(2.3f);
  EXPECT_TRUE(reads("重新洗牌"));
  pass(4);
  EXPECT_FALSE(faceUp(0));
}

TEST_F(LuckyStar, ManyCardsBringRewards) {
  EXPECT_EQ(text(condition), "连续翻牌4次可领取：");
  EXPECT_FALSE(able(shown(claiming)));
  pass(4);
  // Eight cards turned at once pass the first threshold of 4, so its reward can be claimed and the
  // next threshold, 8, is shown.
  tap(flipAll);
  tap("确 定");
  pass(0.2f);
  tap(claiming);
  pass(0.2f);
  EXPECT_EQ(text(condition), "连续翻牌8次可领取：");
  draws::LuckyStar all;
  // As many claims as the table has rows means that no reward is left, so the button gives way to
  // node 62400 and the threshold reads 0.
  all.set_gettimes(static_cast<int>(mydb_luckstartimes_tbl.size()));
  tell(all);
  EXPECT_FALSE(shows(claiming));
  EXPECT_TRUE(shows(62400));
  EXPECT_EQ(text(condition), "连续翻牌0次可领取：");
}

TEST_F(LuckyStar, FlipsForAllThatAreLeftOrNone) {
  pass(4);
  draws::LuckyStar told;
  for (int index = 1; index <= 8; ++index) {
    auto& card = *told.add_info();
    card.set_index(index);
    card.set_itemid(702003);
    card.set_count(1);
    // Status 2 marks a turned card and 1 a covered one. Three are turned and five left, so 4 flips
    // are refused below and 5 are just enough.
    card.set_status(index <= 3 ? 2 : 1);
  }
  told.set_lefttimes(4);
  tell(told);
  tap(flipAll);
  EXPECT_TRUE(reads("剩余翻牌次数不足"));
  EXPECT_FALSE(reads("是否全部翻牌"));
  told.set_lefttimes(5);
  tell(told);
  tap(flipAll);
  EXPECT_TRUE(reads("当前还有5张牌面未翻，是否全部翻牌？"));
}

TEST_F(LuckyStar, LuckyPlayersStandInTheirPlaces) {
  EXPECT_TRUE(reads("醉卧长安"));
  // The screen is opened afresh after the answer is replaced, so that it asks for the list again.
  findScreen("Activity_LuckyStar")->close();
  answerLocally("GetInfo/AllLuckyRet.php", [](const HttpRequest&) {
    // The key decides the place, not the order in the list: the first entry has key 2 and leaves
    // node 28289 vacant. The name carries markup, and its opening bracket must come out as a
    // full-width one so that it is shown as text.
    return R"([{"key": 2, "value": "青丘月</F01,20,1-1-1-1,noneF/>"}, {"key": 7, "value": "无名"}])";
  });
  open();
  EXPECT_EQ(text(28289), "虚位以待");
  EXPECT_TRUE(text(51947).starts_with("青丘月＜/F01")) << text(51947);
  EXPECT_EQ(text(31198), "虚位以待");
}

// --- The wishing tree

struct WishingTreePage : Draws {
  explicit WishingTreePage(ActivityMenu menu = ActivityMenu::PrayTree) : Draws(menu) {}
  static constexpr int once = 49256, tenTimes = 31502, growth = 505, level = 20395, breakthroughs = 2,
                       nextStage = 3, firstPacket = 101;
  static bool stands(int block) { return findScreen("Activity_PrayTree")->root()->find(block)->onScreen(); }
  void grow(int times, int points, int stage) {
    draws::WishingTree tree;
    tree.set_ntimes(times);
    tree.set_npoint(points);
    tree.set_nlev(stage);
    tell(tree);
  }
};
// TEST_F constructs its fixture without arguments, so the other menu needs a type of its own.
struct WishingTreeOfNewServers : WishingTreePage {
  WishingTreeOfNewServers() : WishingTreePage(ActivityMenu::PrayTree_Open) {}
};

TEST_F(WishingTreePage, APrayerIsRewardedAndCanBeRepeated) {
  tap(tenTimes);
  pass(0.2f);
  // Refused while the ten prayers run, so the count below is 26 and not 25.
  tap(once);
  EXPECT_TRUE(reads("正在祈愿中，请稍后"));
  until([this] { return reads("再来10次"); });
  EXPECT_EQ(wishingTree->nTimes, 26);
  tap("再来10次");
  pass(0.2f);
  EXPECT_EQ(wishingTree->nTimes, 16);
  until([this] { return reads("再来10次"); });
  findScreen("Activity_PrayTree")->close();
  // The result with its repeat button outlives the tree's screen, so the tap still lands but must
  // spend nothing.
  tap("再来10次");
  pass(0.2f);
  EXPECT_EQ(wishingTree->nTimes, 16) << "nobody prays to a tree out of sight";
}

TEST_F(WishingTreePage, ShowsItsStage) {
  // The rise from stage 1 to 2 brings the notice. Nine prayers are also one too few for the button
  // for ten.
  grow(9, 80, 2);
  EXPECT_TRUE(reads("恭喜你，神树成功从Lv1升阶至Lv2 ！"));
  EXPECT_EQ(text(growth), "80/200");
  EXPECT_TRUE(shows(firstPacket + 6));
  EXPECT_FALSE(shows(firstPacket + 7));
  tap(tenTimes);
  EXPECT_TRUE(reads("祈愿次数不足"));
  // At 200 of 200 the block for breakthroughs gives way to the one for the next stage.
  grow(0, 200, 2);
  EXPECT_EQ(text(growth), "已满值");
  EXPECT_FALSE(stands(breakthroughs));
  EXPECT_TRUE(stands(nextStage));
  // Stage 6 is shown as level 5 and counts as full even with 0 points.
  grow(0, 0, 6);
  EXPECT_EQ(text(level), "Lv.5") << "the last row only ends the table";
  EXPECT_EQ(text(growth), "已满值");
  EXPECT_FALSE(stands(nextStage));
}

TEST_F(WishingTreeOfNewServers, HasStagesOfItsOwn) { EXPECT_EQ(text(growth), "55/60"); }

// --- Golden eggs

struct GoldenEggsPage : Draws {
  GoldenEggsPage() : Draws(ActivityMenu::LotteryEgg) {}
  static constexpr int tiers = 39223, claiming = 63065, hammers = 21612, firstEgg = 21, ground = 53157;
  // The list runs from the top down: tier 6 is row 0 and tier 1 is row 5.
  NodeRef tier(int number) { return shown(tiers).get()->find<List>(tiers)->at(6 - number); }
};

TEST_F(GoldenEggsPage, AnEggIsSmashedForHammers) {
  pass(2.5f);
  EXPECT_EQ(text(hammers), "已拥有：20");
  EXPECT_FALSE(shows(claiming)) << "nothing is won in this tier yet";
  tap(*tier(3)->find(firstEgg + 1));
  // No time passes between the two taps, so this one meets a blow still under way. Only one blow
  // is paid: 20 - 3 = 17.
  tap(*tier(3)->find(firstEgg + 2));
  pass(0.2f);
  EXPECT_TRUE(isOpen("LotteryEgg_Success"));
  EXPECT_EQ(text(hammers), "已拥有：17") << "one blow at a time";
  EXPECT_EQ(goldenEggs->current, 4);
  until([] { return !isOpen("LotteryEgg_Success"); });
  pass(2.5f);
  EXPECT_FALSE(able(tier(3)->find(firstEgg)));
  EXPECT_TRUE(able(tier(4)->find(firstEgg)));
}

TEST_F(GoldenEggsPage, OnePrizeIsClaimedAndTheOthersAreGone) {
  pass(2.5f);
  // Selects a tier below the current one. Its prize is claimed, yet the prizes of all tiers are
  // cleared.
  tap(*tier(2)->find(ground));
  tap(claiming);
  EXPECT_TRUE(reads("是否领取第2层奖励?"));
  tap("确 定");
  pass(0.2f);
  for (const auto& [number, tier] : goldenEggs->tiers) EXPECT_EQ(tier.prize.itemid, 0) << number;
  EXPECT_EQ(goldenEggs->current, 3) << "the climb goes on";
}

TEST_F(GoldenEggsPage, WithoutHammersTheWayLeadsToTheShop) {
  draws::Eggs told;
  // Five tiers told put the current one at 6, whose egg is tapped below.
  for (int number = 1; number <= 5; ++number) told.add_tiers()->set_index(number);
  tell(told);
  ASSERT_EQ(goldenEggs->current, 6);
  findScreen("LotteryEgg")->close();
  open();
  pass(2.5f);
  // Takes the hammers from the practice character, so the client learns of the loss from the
  // server.
  alter(*practice, [](PracticeCharacter& hero) {
    std::erase_if(hero.items, [](const auto& item) { return item.second.dwBaseID == 804300; });
  });
  pass(0.2f);
  EXPECT_EQ(text(hammers), "已拥有：0");
  tap(*tier(6)->find(firstEgg));
  EXPECT_TRUE(reads("金锤不足，是否前往商城购买？"));
  tap("确定");
  pass(0.2f);
  EXPECT_FALSE(isOpen("LotteryEgg"));
}

}  // namespace
