// Mount, fight soul, fashion and partner: how they grow, what they wear, and the partner's skills.
#include "state/companions.h"
#include "player.h"

#include <algorithm>

#include "base/red_dots.h"
#include "base/server_clock.h"
#include "client.h"
#include "engine/files.h"
#include "engine/list.h"
#include "plain_picture.h"
#include "practice/belongings.h"
#include "practice/growing.h"
#include "proto/equipment.pb.h"
#include "screens/companions.h"
#include "screens/items.h"
#include "state/activities.h"
#include "state/activity_types.h"
#include "state/death.h"
#include "state/known_items.h"
#include "state/mounts.h"
#include "state/shop.h"
#include "world/roles.h"

namespace {

// The constructor enters the practice world, so a test built on this fixture starts with a player
// and a hero. Tests that must change a table first are built on Client instead and enter the world
// themselves after writing it.
class Companions : public Client {
 protected:
  Companions() { enterPracticeWorld(); }

  // Puts a feature into an exact state. The player's levels are replaced as a whole, so a place
  // left out of the list is gone: {{0, 31}} also drops an earlier brokenThrough or gathered. The
  // levels found by function alone are cleared before the message goes out, and the short pass
  // lets it take effect.
  void set(const Growing& feature, Levels levels) {
    levelsOf(*player, feature) = levels;
    levelsOf(feature.rules.function).clear();
    tellGrown(*player, feature);
    pass(0.1f);
  }
  void open(std::string_view screen) {
    PushUI(findScreen(screen)->openSample());
    pass(0.1f);
  }
  // The wait gives the answer to a tap time to arrive before the test looks. Tests that measure
  // time call tap() and choose their own pass().
  void tapWords(std::string_view words) {
    tap(words);
    pass(0.2f);
  }
};

TEST_F(Companions, TheColumnAtTheSideLeadsToAndFro) {
  open("Mounts");
  const auto go = [](std::string_view page) {
    const std::string picture = "res/UIEditor/Ostrel/property/" + std::string(page) + ".jpg";
    // A lambda can't call itself by name, so the depth-first search is held in a std::function.
    const std::function<const Node*(const Node&)> find = [&](const Node& node) -> const Node* {
      const auto* image = dynamic_cast<const Image*>(&node);
      if (image && image->path() == picture) return image;
      for (const Held<Node>& child : node.children())
        if (const Node* found = find(*child)) return found;
      return nullptr;
    };
    // The last child of the layer is the topmost page, so a button with the same picture on a page
    // beneath is not found.
    const Node* button = find(*G_UILayer().children().back());
    // A failed ASSERT here leaves the lambda and not the test, so the loop still tries the
    // remaining pages.
    ASSERT_TRUE(button) << page;
    tap(*button);
    pass(0.1f);
  };
  // The last step returns to the page the test began with. It must be on top again, and the two
  // visited on the way must be closed, not just covered.
  for (const char* page : {"neigong", "guanzhi", "zuoqi"}) go(page);
  EXPECT_EQ(findScreen("Mounts")->root(), G_UILayer().children().back());
  EXPECT_FALSE(isOpen("NeiGongMain"));
  EXPECT_FALSE(isOpen("Government"));
}

TEST_F(Companions, AnOrdinaryStepCostsGoldAndPills) {
  for (const auto& [feature, screen, pill, button] :
       {std::tuple(&mounts, "Mounts", 808001, "坐骑进阶"), {&fightSoul, "FightSoul", 809001, "斗魂进阶"}}) {
    SCOPED_TRACE(screen);
    open(screen);
    // Level, costs and stock are read before the tap, because a step changes the level and the
    // stock that the expectations compare with.
    const int level = feature->level();
    const std::vector<Cost> costs = feature->costs();
    // The costs may name several items, so the pill's entry is looked up by its id. It must be
    // there, since the result is dereferenced at once.
    const std::int64_t held = heldOf(pill), needed = std::ranges::find(costs, pill, &Cost::item)->needed;
    tapWords(button);
    EXPECT_EQ(feature->level(), level + 1);
    EXPECT_EQ(heldOf(pill), held - needed);
    findScreen(screen)->close();
  }
}

TEST_F(Companions, ABreakthroughComesBeforeTheFirstStarOfATier) {
  constexpr int token = 809811;
  set(mounts, {{0, 30}, {brokenThrough, 20}});
  open("Mounts");
  // Gold is noted as well as the tokens, to show that a breakthrough takes tokens and leaves the
  // gold alone.
  const std::int64_t held = heldOf(token), gold = heldOf(GRT_GOLD);
  tapWords("突破");
  EXPECT_EQ(mounts.level(), 30) << "it opens the way, and no more";
  EXPECT_LT(heldOf(token), held);
  EXPECT_EQ(heldOf(GRT_GOLD), gold);
  tapWords("坐骑进阶");
  EXPECT_EQ(mounts.level(), 31);
  // A tier has ten stars: level 31 gives (31 - 1) / 10 + 1 = tier 4 and (31 - 1) % 10 + 1 = star
  // 1.
  EXPECT_TRUE(reads("4阶1星"));
}

TEST_F(Companions, WhoRidesSitsOnWhatHisMountHasBecome) {
  set(mounts, {{0, 31}, {brokenThrough, 30}});
  g_AtcionUpDownHorse();
  pass(0.1f);
  ASSERT_EQ(PlayerPool.getHero()->rideid, 31);
  // The step is asked for directly, without a page, while the hero is riding. His rideid must
  // follow from 31 to 32 without mounting anew.
  g_sendMsgUpdateMounts();
  pass(0.2f);
  ASSERT_EQ(mounts.level(), 32);
  EXPECT_EQ(PlayerPool.getHero()->rideid, 32);
}

TEST_F(Companions, TrainingIsWorthADotUnlessABreakthroughWaits) {
  set(mounts, {{0, 30}, {brokenThrough, 30}});
  alter(*player, [](PracticeCharacter& character) { character.gold = 0; });
  pass(0.1f);
  EXPECT_TRUE(hasRedDot("g_MountsStatus")) << "fragments suffice for the training";
  set(mounts, {{0, 30}, {brokenThrough, 20}});
  // With level 30 broken through only to 20, a breakthrough is due, and without tokens it can't be
  // paid. The fragments that earned the dot above are still there, so its absence shows that they
  // don't count meanwhile.
  spend(*player, {{809811, static_cast<int>(heldOf(809811))}});
  pass(0.1f);
  EXPECT_FALSE(hasRedDot("g_MountsStatus"));
}

TEST_F(Companions, ANewGradesValuesRunUp) {
  set(mounts, {{0, 22}, {brokenThrough, 20}});
  open("Mounts");
  // Reads the number now displayed in the first row of the attributes, not the value in the state.
  // The label must start with digits, or std::stoi throws.
  const auto health = [this] {
    const auto* value = dynamic_cast<const Label*>(dynamic_cast<List&>(*shown("attributes")).at(0)->find("now").get());
    return std::stoi(value->text());
  };
  const int before = health();
  tap("坐骑进阶");
  pass(0.5f);
  // Half a second after the tap the number must be under way: above the old value and still below
  // the one read a second later.
  const int running = health();
  pass(1);
  EXPECT_LT(before, running);
  EXPECT_LT(running, health());
  // Comparing gains instead of totals keeps out whatever else adds to the displayed health. The
  // rise must be exactly what level 23 gives beyond level 22.
  EXPECT_EQ(health() - before, mounts.gives(0, 23)[ATAT_HP] - mounts.gives(0, 22)[ATAT_HP]);
}

TEST_F(Companions, WhoLacksGoldAndSoulPillsIsLedToThePills) {
  open("FightSoul");
  alter(*player, [](PracticeCharacter& character) { character.gold = 0; });
  // Gold and pills are now both lacking, so the test decides which of the two the page points to.
  spend(*player, {{809001, static_cast<int>(heldOf(809001))}});
  pass(0.1f);
  tapWords("斗魂进阶");
  EXPECT_TRUE(reads(itemName(809001)));
  EXPECT_FALSE(reads(itemName(GRT_GOLD)));
}

TEST_F(Companions, AFullConstellationShinesForAMoment) {
  set(fightSoul, {{0, 19}});
  open("FightSoul");
  // The shine is a child of the star's node, so the star shines as long as that node has children.
  const auto shines = [this] { return !shown("sky")->childNamed("star5")->children().empty(); };
  set(fightSoul, {{0, 20}});
  pass(0.2f);
  // An unrelated change of the hero's gold arrives during the shine and must not cut it short.
  alter(*player, [](PracticeCharacter& character) { ++character.gold; });
  pass(0.2f);
  EXPECT_TRUE(shines()) << "whatever he gets meanwhile";
  pass(2);
  EXPECT_FALSE(shines());
}

TEST_F(Companions, WithoutAMountItsPageSaysWhenThereWillBeOne) {
  set(mounts, {});
  // Without a level there is no page to give: the call returns nothing and a hint with the
  // required level appears instead.
  EXPECT_FALSE(UI_Mounts());
  pass(0.1f);
  EXPECT_TRUE(reads("提升等级到30级可获取坐骑"));
}

TEST_F(Companions, TrainingGoesOnWithoutFragmentsOnlyAtTheServersWord) {
  open("AttrTrain");
  const int level = training.level(ofMount);
  tapWords("升级");
  EXPECT_EQ(training.level(ofMount), level + 1);
  set(training, {{ofWings, 0}, {ofMount, training.highest(ofMount)}});
  EXPECT_TRUE(reads("当前已满级，敬请期待后续"));
  // The search is confined to this screen, so the same words elsewhere can't spoil the result.
  EXPECT_FALSE(reads("升级", *findScreen("AttrTrain")->root()));
}

TEST_F(Companions, AnEmptySlotWearsTheBestPieceOrLeadsToOne) {
  open("Mounts");
  // Places count from 0, so the fourth slot is position 3 both in its tag and in the lookup of
  // worn gear.
  constexpr Tag fourth = "slot3", fifth = "slot4", toggle = "toggle", slots = "gear";
  ASSERT_FALSE(EquipInfo.getWearedEquipByPos(3, LocationType::MOUNT));
  const NodeRef worn = shown(slots)->children().front();
  worn->find(fourth)->tap();
  pass(0.2f);
  // Kept as a copy, so that its item id can be compared after the second tap: that tap must show
  // the piece, not swap it.
  const std::optional<ItemRecord> piece = EquipInfo.getWearedEquipByPos(3, LocationType::MOUNT);
  ASSERT_TRUE(piece);
  worn->find(fourth)->tap();
  pass(0.2f);
  EXPECT_TRUE(isOpen("equipMain")) << "of what he wears he is told";
  EXPECT_EQ(EquipInfo.getWearedEquipByPos(3, LocationType::MOUNT)->i64ItemID, piece->i64ItemID);
  findScreen("equipMain")->close();
  const GearSuit suit = getCurBestSuitList(LocationType::MOUNT);
  EXPECT_EQ(suit.worn, 4);
  EXPECT_EQ(suit.pieces.size(), 6u);
  tap(toggle);
  pass(0.6f);
  // The same counts as in the suit above: four worn out of six pieces.
  EXPECT_TRUE(reads("3阶坐骑套装 (4/6)"));
  worn->find(fifth)->tap();
  pass(0.1f);
  EXPECT_TRUE(reads("青骢马铠")) << "the plainest piece for the place";
}

TEST_F(Companions, GearOfATierWaitsForAMountOfThatTier) {
  static constexpr int bridle = 906104;  // a piece of tier 4
  // Tries to wear the bridle and tells whether place 1 holds it afterwards. The piece must still
  // be in the bag, and the place must already have something on it, since both results are
  // dereferenced. The refused first try leaves it in the bag for the second.
  const auto wear = [] {
    const Items gear = PackageInfo.getBagMountEquipList();
    SendMsg_3_6(std::ranges::find(gear, bridle, &ItemRecord::dwBaseID)->i64ItemID, LocationType::MOUNT);
    pass(0.2f);
    return EquipInfo.getWearedEquipByPos(1, LocationType::MOUNT)->dwBaseID == bridle;
  };
  set(mounts, {{0, 30}, {brokenThrough, 30}});
  EXPECT_FALSE(wear());
  EXPECT_TRUE(reads("等级不足，无法使用"));
  PushUI(UI_baseEquipMain(bridle));
  EXPECT_TRUE(reads("阶数 4"));
  set(mounts, {{0, 31}, {brokenThrough, 30}});
  // Level 30 is the last star of tier 3 and level 31 the first of tier 4, so one level decides
  // whether the piece may be worn.
  EXPECT_TRUE(wear());
}

// An operator may have different gear for each class. The client only shows that for the hero's class.
TEST_F(Client, ASuitIsOfTheHerosClass) {
  std::ifstream shipped(RESOURCES "/tables/item_equip.csv");
  std::string table(std::istreambuf_iterator<char>(shipped), {});
  constexpr std::string_view ofAll = "906301,青骢蹄铁,20,3,-1,-1,3,", ofMages = "906301,青骢蹄铁,20,3,-1,-1,1,";
  // If the shipped row is ever changed, find() yields npos and replace() throws, so the test can't
  // pass on an unaltered table.
  table.replace(table.find(ofAll), ofAll.size(), ofMages);
  write("tables/item_equip.csv", table);
  enterPracticeWorld();
  // The altered row must belong to another class than the hero's, or the next expectation would
  // prove nothing.
  ASSERT_EQ(PlayerPool.getHero()->job, 0);
  EXPECT_NE(equipLowQuality(LocationType::MOUNT, 3), 906301);
  // The untouched row of the neighbouring place is still found, so the choice by class doesn't
  // drop everything.
  EXPECT_EQ(equipLowQuality(LocationType::MOUNT, 4), 906401);
}

TEST_F(Client, ASuitHasOnePieceForEachPlace) {
  std::ifstream shipped(RESOURCES "/tables/item_equip.csv");
  std::string table(std::istreambuf_iterator<char>(shipped), {});
  // The leading line break ties the match to the start of a row, so the number can't be found
  // within another one.
  constexpr std::string_view saddle = "\n906003,";
  const std::size_t row = table.find(saddle), rest = row + saddle.size();
  // Puts a twin of the saddle, equal but for its id, ahead of the original row. Two rows now
  // compete for place 0, yet the suit must keep six pieces.
  table.insert(row, "\n996003," + table.substr(rest, table.find('\n', rest) - rest));
  write("tables/item_equip.csv", table);
  enterPracticeWorld();
  const auto pieces = [] { return getCurBestSuitList(LocationType::MOUNT).pieces; };
  ASSERT_EQ(pieces().size(), 6u);
  for (const int worn : {996003, 906003}) {
    alter(*player, [worn](PracticeCharacter& character) {
      // Both ids are accepted because the second round finds the twin that the first round put on.
      // Whichever is worn must stand for place 0.
      for (auto& [id, item] : character.items)
        if (item.btLocation == LocationType::MOUNT && (item.dwBaseID == 906003 || item.dwBaseID == 996003)) item.dwBaseID = worn;
    });
    pass(0.1f);
    EXPECT_EQ(pieces().size(), 6u);
    EXPECT_EQ(pieces()[0], worn);
  }
}

TEST_F(Companions, GearIsHadForItsEssence) {
  open("MountExchange");
  ShopInfo->goodList.clear();  // the server only sends goods with a limit
  const auto own = [](int item) { return PackageInfo.getBagItemNumNotInBaiTan(item); };
  // The cheapest goods come first. They cost white essence, of which the hero has none.
  tapWords("兑 换");
  EXPECT_TRUE(reads("精魄不足"));
  alter(*player, [](PracticeCharacter& character) { character.resources[essenceOf(LocationType::MOUNT, 0)] = 11; });
  pass(0.1f);
  // Which of the six places has the first goods doesn't matter to the test, so it counts one piece
  // of each and expects the sum to grow by one.
  const int before = own(906001) + own(906101) + own(906201) + own(906301) + own(906401) + own(906501);
  tapWords("兑 换");
  EXPECT_EQ(own(906001) + own(906101) + own(906201) + own(906301) + own(906401) + own(906501), before + 1);
  // The price is 10: of the 11 granted above, 1 is left.
  EXPECT_EQ(heldMoney(priceInMountEssence), 1);
}

TEST_F(Companions, AttemptsGoOnByThemselvesUntilTheLevelIsReached) {
  struct Case {
    const Growing& feature;
    const char *screen, *start, *stop;
  };
  for (const auto& [feature, screen, start, stop] :
       {Case{fashion, "FashionMain", "自动进阶", "取消自动"}, Case{partner, "Partner_Main", "自动培养", "取消培养"}}) {
    SCOPED_TRACE(screen);
    const int level = 4;
    set(feature, {{0, level}, {gathered, 0}});
    open(screen);
    // The second tap follows at once and must not cancel what the first began, so the button has
    // to offer stopping afterwards.
    doubleTap("automatic");
    pass(0.5f);
    EXPECT_TRUE(reads(stop));
    // Attempts differ in number, so this waits in steps of 0.1 seconds for at most 200 * 0.1 = 20
    // seconds and ends as soon as the level rises.
    for (int tenths = 0; tenths < 200 && feature.level() == level; ++tenths) pass(0.1f);
    EXPECT_EQ(feature.level(), level + 1);
    pass(0.5f);
    tap(Tag("automatic"));  // this tap was meant to stop the automatic attempts, and must not start new ones
    pass(1);
    EXPECT_TRUE(reads(start));
    EXPECT_EQ(feature.level(gathered), 0) << "nothing more was spent";
    findScreen(screen)->close();
  }
}

TEST_F(Companions, ASeriesEndsWhereHeCantSeeItNorEndIt) {
  int asked = 0;
  // Takes the place of the usual answer: each request is counted and answered with unchanged
  // levels. The partner never grows, so the series can't end by reaching its goal.
  player->on<equipment::GrowPartner>([&](const auto&) {
    ++asked;
    tellGrown(*player, partner);
  });
  const std::function<void()> beneathAnotherPage = [this] { open("Mounts"); }, withHisLife = [] { heroDied({}, 0); };
  for (const auto& ends : {beneathAnotherPage, withHisLife}) {
    set(partner, {{0, 4}, {gathered, 0}});
    open("Partner_Main");
    asked = 0;
    tap("自动培养");
    pass(1);
    EXPECT_GT(asked, 1);
    ends();
    // The count starts again after the interruption. It must stay at 0 while the page is covered
    // or the hero dead, and also after the upper page is closed.
    asked = 0;
    pass(2);
    findScreen("Mounts")->close();
    pass(1);
    EXPECT_EQ(asked, 0) << "it begins anew at his word only";
    findScreen("Partner_Main")->close();
  }
}

TEST_F(Companions, ASeriesGoesOnWithALateAnswerAndEndsWithARefusal) {
  int asked = 0;
  std::function<void()> late;
  player->on<equipment::GrowPartner>([&](const auto&) {
    if (++asked == 2) return Refusal::goldShort;
    // The answer to the first request is held back and sent when the test calls it. The second
    // request is refused, and the test expects no third.
    late = player->later([] { tellGrown(*player, partner); });
    return Refusal::none;
  });
  set(partner, {{0, 4}, {gathered, 0}});
  open("Partner_Main");
  tap("自动培养");
  pass(12);
  EXPECT_EQ(asked, 1) << "it may still be answered";
  // The button doesn't offer a new start, so after 12 seconds without an answer the series still
  // counts as running.
  EXPECT_FALSE(reads("自动培养"));
  late();
  pass(1);
  EXPECT_EQ(asked, 2);
  // The late answer led to the second request, and its refusal ended the series: the button offers
  // to start again.
  EXPECT_TRUE(reads("自动培养"));
  pass(6);
  EXPECT_EQ(asked, 2);
}

// The same request adds stars and breaks through. A player who goes on tapping after the last star must not pay for the
// breakthrough.
TEST_F(Companions, TapsMeantForAStarDontBreakThrough) {
  struct Case {
    const Growing& feature;
    const char *screen, *button;
    int last, blessing, token;
  };
  // Each case stands one attempt before a breakthrough. The mount needs just its last star, while
  // fashion has one point less than the bar for level 11 holds, so a single attempt fills it.
  for (const auto& [feature, screen, button, last, blessing, token] :
       {Case{mounts, "Mounts", "坐骑进阶", 29, 0, 809811},
        Case{fashion, "FashionMain", "时装进阶", 10, int(fashion.rules.row(0, 11)["进度条总值"]) - 1, 809812}}) {
    SCOPED_TRACE(screen);
    set(feature, {{0, last}, {brokenThrough, last}, {gathered, blessing}});
    open(screen);
    const std::int64_t tokens = heldOf(token);
    // The node is fetched once, because its words change when the level is reached. The later taps
    // must hit the same button whatever it says.
    const Node& act = *withWords(button, G_UILayer());
    // The first tap brings the level. The other seven fall on the greyed button and must cost no
    // token.
    for (int taps = 0; taps < 8; ++taps) {
      tap(act);
      pass(0.2f);
    }
    EXPECT_EQ(feature.level(), last + 1);
    EXPECT_EQ(heldOf(token), tokens);
    EXPECT_EQ(shown("act")->look(), Look::grey) << "it looks as dead as it is";
    pass(2);
    EXPECT_EQ(shown("act")->look(), Look::plain);
    tapWords("突破");
    EXPECT_LT(heldOf(token), tokens);
    findScreen(screen)->close();
  }
}

TEST_F(Companions, BlessingMayRaiseFashionBeforeItsBarIsFull) {
  constexpr int level = 4, most = 150;
  // Two charms for each possible attempt, so that the stock doesn't end the trial before luck
  // does.
  reward(*player, {{items::fashionCharm, 2 * most}});
  set(fashion, {{0, level}});
  // The blessing is put back to 100 before each attempt, so it can't add up to a full bar. A rise
  // within 150 attempts must come from chance, and the loop stops at the first.
  for (int attempts = 0; attempts < most && fashion.level() == level; ++attempts) {
    set(fashion, {{0, level}, {gathered, 100}});
    send_msg_20_130();
    pass(0.1f);
  }
  EXPECT_EQ(fashion.level(), level + 1);
}

TEST_F(Companions, BlessingIsNotLostWithoutAWord) {
  constexpr Tag closeButton = "close";
  set(fashion, {{0, 14}, {brokenThrough, 14}, {gathered, 0}});
  open("FashionMain");
  tap(closeButton);
  EXPECT_FALSE(isOpen("FashionMain")) << "there was none to lose";
  set(fashion, {{0, 14}, {brokenThrough, 14}, {gathered, 30}});
  open("FashionMain");
  tap(closeButton);
  EXPECT_TRUE(reads("炫酷外观"));
  // Here confirming means staying to go on, and cancelling means leaving in spite of the loss.
  tap("确定");
  EXPECT_TRUE(isOpen("FashionMain"));
  tap(closeButton);
  tap("取消");
  EXPECT_FALSE(isOpen("FashionMain"));
}

TEST_F(Companions, MidnightTakesOnlyTheBlessingThatItsLevelSaysSoOf) {
  for (const Growing* feature : {&fashion, &partner})
    for (const auto& [level, isKept] : {std::pair(8, true), {14, false}}) {
      set(*feature, {{0, level}, {brokenThrough, level}, {gathered, 30}});
      // A whole day ahead crosses exactly one midnight, whatever the time is now. Each round
      // starts from the clock the previous one left.
      useTestClock(server.time() + 24 * 60 * 60);
      pass(1.2f);
      EXPECT_EQ(feature->level(gathered), isKept ? 30 : 0) << feature->rules.function << ", level " << level;
    }
}

TEST_F(Companions, TheTrialOfFashionEnds) {
  set(fashion, {{0, 1}, {trialEnd, static_cast<int>(server.time()) + 5}});
  EXPECT_TRUE(hasFashion());
  EXPECT_FALSE(fashion.total().empty());
  open("FashionMain");
  tapWords("激活");
  EXPECT_FALSE(isOpen("FashionMain")) << "it leads to the activity that offers more";
  EXPECT_EQ(fashion.level(), 1);
  // The trial ends 5 seconds after it was set, so this pass surely goes beyond it. Clothes,
  // attributes and dot must then all be gone.
  pass(6);
  EXPECT_FALSE(hasFashion());
  EXPECT_TRUE(fashion.total().empty());
  EXPECT_FALSE(hasRedDot("g_FashionStatus"));
}

TEST_F(Companions, TheTrialOfFashionLeadsToItsCharm) {
  set(fashion, {{0, 1}, {trialEnd, static_cast<int>(server.time()) + 100}});
  open("FashionMain");
  tapWords("激活");
  // Joins the reward texts of the recharge goals in that menu, so it is enough that one of them
  // names the lasting charm.
  std::string offers;
  for (const TableRow activity : mydb_huodongzhu_tbl)
    if (menuOf(activity.key()) == ActivityMenu::Operate2 && pageTypeOf(activity.key()) == PageType::rechargeGoals)
      for (const TableRow& offer : entriesOf(activity.key())) offers += offer["奖励物品|awardItem"].text();
  EXPECT_NE(offers.find(std::to_string(items::lastingFashionCharm)), offers.npos);
  // With the charm in his bag, the same button opens the window for using it instead of leading to
  // the offers.
  reward(*player, {{items::lastingFashionCharm}});
  open("FashionMain");
  tapWords("激活");
  EXPECT_TRUE(isOpen("BagItem_GainAll")) << "he need not pay for what he has";
}

// This is true for drawings of any size, even if the table of animations has no entry for them.
TEST_F(Companions, APartnerLooksAsTheOperatorHasDrawnHim) {
  const std::string drawing = "res/NewEffect/Role_Action/52301/stand/A0.png";
  write("NewEffect/Role_Action/52301/stand/A0.png", plainPicture(1000, 500));
  // The drawing has to be written before this call, and the page opened after it, for the page to
  // find the picture.
  addUpdates(folder);
  open("Partner_Main");
  const std::function<const Image*(const Node&)> find = [&](const Node& node) -> const Image* {
    const auto* image = dynamic_cast<const Image*>(&node);
    if (image && image->path() == drawing) return image;
    for (const Held<Node>& child : node.children())
      if (const Image* found = find(*child)) return found;
    return nullptr;
  };
  const Image* const shown = find(*findScreen("Partner_Main")->root());
  ASSERT_TRUE(shown);
  // Both sides shrink by the same factor: 1000 * 0.288 = 288 and 500 * 0.288 = 144, so the shape
  // is kept.
  EXPECT_EQ(shown->size(), (Size{288, 144}));
}

// The drawn stage is shown beside the drawn name. Clothes on trial have no stage.
TEST_F(Companions, NamesAreDrawnOnceTheirPicturesAreThere) {
  // A partner's picture is named in his table, a garment's is one behind its level: level 2 wears
  // look1. The highest level has a stage picture of its own instead of a number, and an empty
  // stage means that none is expected.
  const struct {
    const char* page;
    const Growing& feature;
    int level;
    std::string name, stage;
  } cases[] = {
      {"Partner_Main", partner, 1, "huoban/" + partner.rules.row(0, 1)["名称ID"], "zuoqi/1jie"},
      {"Partner_Main", partner, partner.highest(), "huoban/" + partner.rules.row(0, partner.highest())["名称ID"], "zuoqi/manjie"},
      {"FashionMain", fashion, 1, "shizhuang/look0", ""},
      {"FashionMain", fashion, 2, "shizhuang/look1", "zuoqi/1jie"}};
  for (const auto& one : cases)
    for (const std::string& picture : {one.name, one.stage}) write("UIEditor/Ostrel/" + picture + ".png", plainPicture(80, 40));
  addUpdates(folder);
  for (const auto& one : cases) {
    set(one.feature, {{0, one.level}});
    open(one.page);
    const NodeRef drawn = shown("name")->childNamed("drawn");
    ASSERT_TRUE(drawn) << one.page << one.level;
    std::vector<std::string> pictures;
    for (const Held<Node>& picture : drawn->children()) pictures.push_back(dynamic_cast<const Image&>(*picture).path());
    std::vector<std::string> wanted{"res/UIEditor/Ostrel/" + one.name + ".png"};
    if (!one.stage.empty()) wanted.push_back("res/UIEditor/Ostrel/" + one.stage + ".png");
    // The order counts too: first the name, then the stage.
    EXPECT_EQ(pictures, wanted);
    findScreen(one.page)->close();
  }
}

TEST_F(Client, ATrialOfClothesNeedsNoBreakthrough) {
  writeTable("shizhuang", "编号,突破消耗\n1,0\n2,809703-1\n3,809703-1\n");
  // No world is needed, since the levels are passed in and the table is written here. Level 1, the
  // trial, passes on freely although row 2 has a cost, while level 2 must break through.
  EXPECT_FALSE(fashion.breaksThrough({{0, 1}}));
  EXPECT_TRUE(fashion.breaksThrough({{0, 2}}));
}

TEST_F(Companions, APartnerLearnsRaisesAndForgets) {
  set(partner, {{0, 16}});
  open("Partner_Main");
  PushUI(UI_Partner_Skill(2));
  tapWords("护主");
  pass(0.4f);
  EXPECT_TRUE(reads("未领悟"));
  tapWords("领 悟");
  EXPECT_EQ(partnerSkillIn(2).skillid, 102);
  // Another skill is chosen while slot 2 holds 102. It must not be offered for learning until the
  // slot is free.
  tapWords("灵巧");
  EXPECT_FALSE(reads("领 悟")) << "the slot is taken";
  tapWords("护主");
  tapWords("升 级");
  EXPECT_EQ(partnerSkillIn(2).skilllv, 2);
  tapWords("遗 忘");
  EXPECT_TRUE(reads("灵犀玉*2"));
  tap("确 定");
  pass(0.2f);
  // An empty slot reports the skill id -1.
  EXPECT_EQ(partnerSkillIn(2).skillid, -1);
  EXPECT_FALSE(isOpen("Partner_Skill")) << "its slot is empty";
}

// Skills, pills and looks come in the same message as attempts. Only a successful attempt is celebrated.
TEST_F(Companions, WhatIsNoAttemptIsNotCelebrated) {
  set(partner, {{0, 16}, {gathered, 5}});
  open("Partner_Main");
  PushUI(UI_Partner_Skill(2));
  tapWords("护主");
  pass(0.4f);
  tapWords("领 悟");
  ASSERT_EQ(partnerSkillIn(2).skillid, 102);
  // The celebration is a node named success within the art, so its presence tells whether one was
  // started.
  const auto celebrates = [] { return bool(findScreen("Partner_Main")->root()->find(Tag("art"))->childNamed("success")); };
  EXPECT_FALSE(celebrates());
  findScreen("Partner_Skill")->close();
  tapWords("培 养");
  EXPECT_TRUE(celebrates());
  findScreen("Partner_Main")->close();

  set(fashion, {{0, 13}, {brokenThrough, 13}, {gathered, 30}});
  open("FashionMain");
  // Sends the levels again unchanged. Such a message brings no progress, so no gain may be
  // announced until a real attempt follows.
  tellGrown(*player, fashion);
  pass(0.1f);
  EXPECT_FALSE(reads("进度+"));
  tapWords("时装进阶");
  EXPECT_TRUE(reads("进度+"));
}

TEST_F(Companions, ThePreviewShowsEachTierWithItsFirstSkill) {
  open("Partner_SkillPreview");
  pass(0.4f);
  EXPECT_TRUE(reads("满级效果："));
  tapWords("高级技能");
  EXPECT_TRUE(reads("狐火"));
  EXPECT_TRUE(reads("灼烧敌人"));
  EXPECT_FALSE(reads("领 悟"));
}

TEST_F(Client, ATierWithoutSkillsShowsNone) {
  const std::string table = *readFile("tables/huobanskill.csv");
  // Keeps the heading and a single skill, so the higher tier is left with nothing to show.
  writeTable("huobanskill", table.substr(0, table.find('\n')) + "\n" + "1,101,1\n");
  enterPracticeWorld();
  PushUI(UI_Partner_SkillPreview());
  tap("高级技能");  // while the panel of the first skill is still sliding in
  pass(0.5f);
  EXPECT_FALSE(reads("技能效果"));
}

TEST_F(Companions, TheWayBackFromTheirSkillsEndsAtThePartner) {
  open("Partner_Main");
  PushUI(UI_Partner_Skill(3));
  ASSERT_EQ(partnerSkillIn(3).skillid, -1);
  tap(Tag("skill"));
  pass(0.5f);
  // Two quick taps must go back one step only, from the single skill to the list. Another tap then
  // closes the list and leaves the partner's page.
  doubleTap("back");
  pass(0.5f);
  EXPECT_TRUE(isOpen("Partner_Skill")) << "the list of all";
  tap(Tag("back"));
  EXPECT_FALSE(isOpen("Partner_Skill"));
  EXPECT_TRUE(isOpen("Partner_Main"));
}

TEST_F(Companions, ASkillThatIsNewerThanTheClientHoldsItsSlot) {
  set(partner, {{0, 30}, {skillPlace, 9'999}, {skillLevelPlace, 3}});
  open("Partner_Main");
  PushUI(UI_Partner_Skill(0));
  EXPECT_TRUE(reads("未知技能"));
  // The client has no entry for skill 9999, so it can't know the highest level and must not claim
  // it is reached. Nor does it offer to forget the skill.
  EXPECT_FALSE(reads("已满级", *findScreen("Partner_Skill")->root()));
  EXPECT_FALSE(reads("遗 忘"));
}

}  // namespace
