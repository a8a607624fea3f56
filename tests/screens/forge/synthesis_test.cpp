/*
 * Plays the synthesis window, where several items or pieces become a better one, and the chains
 * that run several such steps at once. The window opens at a recipe for the item it is given, puts
 * fitting pieces into the slots by itself and lets the player change them. Tests alter the
 * practice character, wait for the client to hear of it, tap and compare what is held. Where the
 * timing matters, answerAfter replaces the server's handler and delays its answer. The chains are
 * also checked without the window, through recipeChains and chainTimes.
 */
#include "state/synthesis.h"
#include "player.h"

#include <set>

#include "base/text.h"
#include "belongings.h"
#include "practice/belongings.h"
#include "proto/equipment.pb.h"
#include "proto/logic.pb.h"
#include "screens/dialogs.h"
#include "screens/forge.h"
#include "state/god_weapons.h"
#include "state/mail.h"

namespace {

constexpr int shard = 801021, jade = 801022, axe = 901004, blade = 901005;
constexpr Tag productName = "product name", make = "make", limitNote = "limit", firstSlot = "slot0";
constexpr Tag lines = "lines", line = "line";

struct Synthesis : Belongings {
  // The button stays in place when pieces are missing, so its look tells whether the recipe can be
  // made.
  bool isReady() { return shown(make)->look() == Look::plain; }
  bool celebrates() { return bool(shown("product")->childNamed("success")); }
  // Sent as a message, so open windows hear of it. Writing to hero() directly tells nobody.
  static void getsMonthCard() {
    logic::HeroRecord hero;
    hero.set_monthcardleftdays(30);
    player->alters(hero);
    pass(0.1f);
  }
};

TEST_F(Synthesis, MaterialsBecomeSomethingBetter) {
  const int shards = held(shard), jades = held(jade);
  ASSERT_EQ(shards, 14);
  PushUI(UI_ComposeNewItem(shard));
  EXPECT_EQ(text(productName), "温玉") << "it opens where the item is of use";
  EXPECT_TRUE(reads("14/5"));
  // Each jade takes five shards: 14, 9, 4. The third attempt finds too few and changes nothing.
  for (int i = 0; i < 3; ++i) {
    tap(make);
    pass(1);
  }
  EXPECT_EQ(held(shard), shards - 10);
  EXPECT_EQ(held(jade), jades + 2) << "the third time there are too few";
  EXPECT_TRUE(reads("所需材料不足"));

  CloseUI_ComposeNewItem();
  PushUI(UI_ComposeNewItem(702002));
  EXPECT_EQ(text(productName), "九转金丹");
  EXPECT_EQ(text(limitNote), "本物品只能合成5次,剩余5次");
  tap(make);
  pass(1);
  EXPECT_EQ(text(limitNote), "本物品只能合成5次,剩余4次");
}

TEST_F(Synthesis, ThePlayerSaysWhichPiecesGoIntoIt) {
  ASSERT_EQ(held(axe), 3);
  PushUI(UI_ComposeNewItem(axe));
  EXPECT_EQ(text(productName), "龙牙战刀");
  EXPECT_TRUE(isReady()) << "the pieces are there by themselves";
  // Three axes lie in the three slots, so there is no other one to swap in.
  tap(firstSlot);
  EXPECT_TRUE(reads("抱歉，您没有其他合适的合成材料"));

  SendMsg_3_6(one(axe).i64ItemID, LocationType::WAREHOUSE);
  pass(0.2f);
  const int before = held(blade);
  tap(make);
  pass(0.5f);
  EXPECT_EQ(held(blade), before) << "two are too few";
  // takeOff also brings pieces back from the warehouse, and with them the third axe.
  for (const ItemRecord& kept : PackageInfo.getWareHouseList()) takeOff(kept.i64ItemID);
  pass(0.2f);
  tap(make);
  pass(0.5f);
  EXPECT_EQ(held(axe), 0);
  EXPECT_EQ(held(blade), before + 1);
}

TEST_F(Synthesis, PiecesMakeRoomForTheirProductEvenInAnOverfullBag) {
  // Ten pieces more than the bag has room for. The three axes leave and one blade comes, but the
  // bag is still overfull afterwards, so a plain check for a free place would forbid this.
  const int free = PackageInfo.getOpenGridNum(PackageType::Bag) - PackageInfo.getBagUsedGridNum(), more = 10;
  reward(*player, {{axe, free + more}});  // a full bag takes what the hero has earned
  pass(0.1f);
  const int axes = held(axe);
  PushUI(UI_ComposeNewItem(axe));
  tap(make);
  pass(0.5f);
  EXPECT_EQ(held(axe), axes - 3);
  EXPECT_EQ(held(blade), 1);
}

TEST_F(Synthesis, AProductOfTwoPiecesDoesntGlow) {
  constexpr int ring = 904802, otherRing = 904803;
  // This recipe needs one of each ring, while the axe's recipe takes three equal pieces.
  reward(*player, {{ring}, {otherRing}});
  pass(0.2f);
  for (const auto& [piece, glows] : {std::pair(axe, true), {ring, false}}) {
    PushUI(UI_ComposeNewItem(piece));
    EXPECT_TRUE(isReady());
    EXPECT_EQ(shows("glow4"), glows);
    CloseUI_ComposeNewItem();
  }
}

TEST_F(Synthesis, APieceIsChangedForAnotherOfItsKind) {
  constexpr Tag slotName = "material0";
  PushUI(UI_ComposeNewItem(axe));
  // The first tap opens the group, the second one chooses the recipe in it.
  tapIn(row(lines, "紫色武器"), line);
  tapIn(row(lines, "裂山斧"), line);
  tap(firstSlot);
  EXPECT_TRUE(reads("抱歉，您没有合适的合成材料"));
  tapIn(row(lines, "橙色武器"), line);
  tapIn(row(lines, "龙牙战刀"), line);
  ASSERT_EQ(text(slotName), "裂山斧");

  const ItemRecord fourth = one(axe);
  // A worn piece doesn't count as held and leaves its slot. Once it is taken off, it returns there
  // by itself, so again nothing is left to swap.
  SendMsg_3_6(fourth.i64ItemID, LocationType::EQUIP);
  pass(0.2f);
  EXPECT_EQ(held(axe), 2);
  takeOff(fourth.i64ItemID);
  pass(0.2f);
  tap(firstSlot);
  EXPECT_TRUE(reads("抱歉，您没有其他合适的合成材料")) << "it is back in the free slot";
}

TEST_F(Synthesis, EachRecipeComesWithItsPieces) {
  alter(*player, [](PracticeCharacter& character) { give(character, {903304, 3}); });
  pass(0.2f);
  PushUI(UI_ComposeNewItem(axe));
  ASSERT_TRUE(isReady());
  // With three axes for three slots there is nothing to choose, so the picker doesn't open. The
  // fourth one makes it useful.
  tap(firstSlot);
  EXPECT_FALSE(isOpen("PiecePicker")) << "all that there are lie there";
  alter(*player, [](PracticeCharacter& character) { give(character, {axe, 1}); });
  pass(0.2f);
  tap(firstSlot);
  ASSERT_TRUE(isOpen("PiecePicker"));
  EXPECT_TRUE(reads("已选装备：3/3"));
  // The first piece is already chosen, so the tap takes it out and two of three remain.
  tapIn(dynamic_cast<List&>(*shown("pieces")).at(0), Tag("piece"));
  tap(Tag("ok"));
  pass(0.1f);
  EXPECT_FALSE(isReady()) << "he has taken one out";

  // The other recipe gets its own pieces, and the one taken out before has no effect on it.
  tap(Tag("page3"));
  EXPECT_EQ(text(productName), itemName(903305)) << "the only one there that he can make";
  EXPECT_TRUE(isReady());
}

// Lets the server answer after a number of seconds. It only takes the pieces then.
std::vector<std::int64_t> asked;
void answerAfter(double seconds) {
  // Remembers the ids that were asked for, so that a test can look at a request before it is
  // answered.
  player->on<equipment::Synthesise>([seconds](const equipment::Synthesise& request) {
    asked = {request.i64itemid().begin(), request.i64itemid().end()};
    // The ids are copied into the answer, because a second request may overwrite the shared list
    // before the first is answered.
    const auto answer = player->later([given = asked] {
      alter(*player, [&](PracticeCharacter& character) {
        for (const std::int64_t piece : given) character.items.erase(piece);
      });
      equipment::Synthesised made;
      made.set_code(1);
      player->reply(made);
    });
    // The comma calls the answer and then returns false, which ends the repetition after one run.
    player->every(seconds, [answer] { return answer(), false; });
  });
}

// Meanwhile, the player looks at another recipe, or chooses the pieces for the next one.
TEST_F(Synthesis, ALateAnswerSpoilsNothing) {
  answerAfter(1);
  PushUI(UI_ComposeNewItem(shard));
  tap(make);
  tap(Tag("category1"));
  pass(1.2f);
  EXPECT_FALSE(celebrates());

  // With six axes, three go into the first product and three are left for the next.
  reward(*player, {{axe, 3}});
  CloseUI_ComposeNewItem();
  PushUI(UI_ComposeNewItem(axe));
  tap(make);
  // Opens the picker while the first three axes are still under way. The answer then takes them
  // from under the choice.
  tap(firstSlot);
  pass(1.2f);
  EXPECT_TRUE(celebrates());
  pass(2);
  tapIn(dynamic_cast<List&>(*shown("pieces")).at(1), Tag("piece"));
  tap(Tag("ok"));
  tap(make);
  pass(0.1f);
  // A set drops duplicates, so three entries mean that three different pieces were sent.
  EXPECT_EQ(std::set(asked.begin(), asked.end()).size(), 3u) << "one piece lies in two slots";
}

TEST_F(Synthesis, NothingFliesOverTheChains) {
  hero().monthcardleftdays = 30;
  answerAfter(1);
  PushUI(UI_ComposeNewItem(shard));
  // Kept from before the change of page, because the page with the chains doesn't show this node.
  const NodeRef product = shown("product");
  tap(make);
  tap(Tag("category4"));
  pass(1.2f);
  ASSERT_TRUE(shows(Tag("run chain")));
  EXPECT_FALSE(product->childNamed("success"));
}

TEST_F(Synthesis, OnlyWhatIsMadeIsCelebrated) {
  answerAfter(7);
  PushUI(UI_ComposeNewItem(shard));
  tap(make);
  // The window allows another attempt by now, although the first answer comes only after 7
  // seconds.
  pass(5.2f);
  tap(Tag("category1"));
  ASSERT_TRUE(isReady());
  tap(make);
  // Now 7.2 seconds after the first tap: its answer has come, but the window shows the second
  // recipe. That one is answered 7 seconds after its own tap, within the next wait.
  pass(2);
  EXPECT_FALSE(celebrates()) << "the other one is made";
  pass(5.2f);
  EXPECT_TRUE(celebrates());
}

// The same ring can be made of three other rings, or of its fragments.
TEST_F(Synthesis, OnlyTheRecipeThatHeLooksAtIsPaidFor) {
  constexpr int fragment = 909006, lesserRing = 903303;
  alter(*player, [](PracticeCharacter& character) {
    // Without the lesser rings, only the recipe of fragments could be made. The window shows the
    // other one and must not switch silently.
    std::erase_if(character.items, [](const auto& entry) { return entry.second.dwBaseID == lesserRing; });
    give(character, {fragment, 45});
  });
  pass(0.2f);
  const int fragments = held(fragment);
  PushUI(UI_ComposeNewItem(lesserRing));
  tap(make);
  pass(1);
  EXPECT_TRUE(reads("所需材料不足"));
  EXPECT_EQ(held(fragment), fragments);
}

TEST_F(Synthesis, APieceThatHasExpiredGoesIntoNothing) {
  alter(*player, [](PracticeCharacter& character) {
    for (auto& [id, item] : character.items)
      if (item.dwBaseID == axe) item.dwLuaData[1] = 1;
  });
  pass(0.2f);
  PushUI(UI_ComposeNewItem(axe));
  EXPECT_FALSE(isReady());
  tap(firstSlot);
  EXPECT_TRUE(reads("抱歉，您没有合适的合成材料"));
}

TEST_F(Synthesis, APieceThatIsGoneIsToldOf) {
  // A fourth axe, without which the tap on the slot wouldn't open the picker.
  reward(*player, {{axe}});
  PushUI(UI_ComposeNewItem(axe));
  tap(firstSlot);
  // The pieces vanish while the picker still lists them, so it has to check them again on "ok".
  alter(*player, [](PracticeCharacter& character) {
    std::erase_if(character.items, [](const auto& entry) { return entry.second.dwBaseID == axe; });
  });
  pass(0.1f);
  tap(Tag("ok"));
  EXPECT_TRUE(reads("道具已不存在！"));
}

TEST_F(Synthesis, WhatHeCantWearYetIsMadeOnlyIfHeSaysSo) {
  constexpr std::string_view question = "级才可穿戴，是否继续合成？";
  hero().dwLevel = 60;
  // The missing pieces are noticed before the level, so here the question doesn't come.
  PushUI(UI_ComposeNewItem(blade));
  tap(make);
  pass(0.2f);
  EXPECT_FALSE(reads(question)) << "there is nothing to make it of";
  CloseUI_ComposeNewItem();
  PushUI(UI_ComposeNewItem(axe));
  tap(make);
  pass(0.2f);
  EXPECT_TRUE(reads(question));
  // Nothing is taken while the question is open.
  EXPECT_EQ(held(axe), 3);
}

TEST_F(Synthesis, TabsLeadToWhatCanBeMade) {
  alter(*player, [](PracticeCharacter& character) {
    std::erase_if(character.items, [](const auto& entry) {
      // Ids from 900000 to 999999 go, such as 903303 / 100'000 = 9, but only from the bag. The
      // shards, with an 8 in front, stay.
      return entry.second.btLocation == LocationType::BAG && entry.second.dwBaseID / 100'000 == 9;
    });
    give(character, {903303, 3});
  });
  pass(0.2f);
  PushUI(UI_ComposeNewItem(shard));
  tap(Tag("category1"));
  EXPECT_EQ(text(productName), itemName(903304));
  EXPECT_TRUE(isReady());
  tap(Tag("page1"));
  EXPECT_FALSE(isReady());
  tap(Tag("page3"));
  EXPECT_TRUE(isReady());
}

TEST_F(Synthesis, AMonthCardRunsAWholeChain) {
  constexpr Tag chains = "category4", run = "run chain", ok = 37140;
  PushUI(UI_ComposeNewItem());
  hero().monthcardleftdays = 0;
  tap(chains);
  EXPECT_TRUE(reads("开通月卡可使用"));
  EXPECT_FALSE(shows(run));

  getsMonthCard();
  EXPECT_EQ(shown(chains)->look(), Look::plain);
  tap(chains);
  ASSERT_EQ(held(axe), 3);
  EXPECT_TRUE(reads("材料将消失"));
  const int before = held(blade);
  tap(run);
  EXPECT_TRUE(reads("合成可获得"));
  EXPECT_TRUE(reads("龙牙战刀"));
  tap(ok);
  pass(0.5f);
  EXPECT_EQ(held(axe), 0);
  EXPECT_EQ(held(blade), before + 1);

  // This write tells nobody, so heroChanged has to follow for the open window to notice it.
  hero().monthcardleftdays = 0;
  heroChanged();
  EXPECT_FALSE(shows(run));
}

TEST_F(Synthesis, AChainTakesThePiecesThatNobodyMisses) {
  constexpr int pendant = 903102, extreme = 500'030;
  alter(*player, [](PracticeCharacter& character) {
    std::erase_if(character.items, [](const auto& item) { return item.second.dwBaseID == pendant; });
    // Four pendants for a step that takes three: the one with the extreme attribute has to be left
    // over.
    givePiece(character, {.dwBaseID = pendant, ._suit = extreme});
    for (int plain = 0; plain < 3; ++plain) givePiece(character, {.dwBaseID = pendant});
  });
  getsMonthCard();
  ASSERT_EQ(held(pendant), 4);
  // Asks the server directly, without the window, so the choice of the pieces isn't the player's.
  send_msg_stItemSynthesiseQuery(903103);
  pass(0.2f);
  ASSERT_EQ(held(pendant), 1);
  EXPECT_EQ(one(pendant)._suit, extreme);
}

TEST_F(Synthesis, AChainMakesWhatTheQuestionTells) {
  hero().monthcardleftdays = 30;
  PushUI(UI_ComposeNewItem());
  tap(Tag("category4"));
  tap(Tag("run chain"));
  const auto tells = [](std::string_view item) { return withWords(item, *g_GetCommonTipsBox_MainNode()) != nullptr; };
  EXPECT_TRUE(tells("龙牙战刀"));
  EXPECT_FALSE(tells("破军神刀"));
  // Nine axes are enough for a second step: three blades, and from these the weapon that the
  // question didn't name before.
  reward(*player, {{axe, 6}});  // the hero finds more while the question is open
  // A little over a second, in which the open question brings itself up to date. It closes in the
  // same way once the card has run out.
  pass(1.1f);
  EXPECT_TRUE(tells("破军神刀"));
  hero().monthcardleftdays = 0;
  pass(1.1f);
  EXPECT_FALSE(g_GetCommonTipsBox_MainNode());
}

// Each step of this chain takes three pieces, so some pieces are left.
TEST_F(Synthesis, AChainTellsWhatItLeaves) {
  const std::vector<RecipeChain> all = recipeChains();
  const auto rings = std::ranges::find(all, "戒指", &RecipeChain::name);
  ASSERT_NE(rings, all.end());
  struct Case {
    int first, second;
    std::vector<int> left;
  };
  // Left are products of a step that the next one can't use up. From 9 and 1 come 3 + 1 = 4 of
  // 903303, three of which make one 903304, so one of each is left. With 10, the odd 903302 isn't
  // told, since the chain didn't make it.
  for (const auto& [first, second, left] :
       {Case{2, 0, {}}, Case{3, 0, {903303}}, Case{9, 0, {903304}}, Case{10, 0, {903304}}, Case{9, 1, {903303, 903304}}}) {
    alter(*player, [&](PracticeCharacter& character) {
      std::erase_if(character.items, [](const auto& entry) {
        // Clears the rings from 903300 to 903399 out of the bag, so that no case inherits from the
        // one before.
        return entry.second.btLocation == LocationType::BAG && entry.second.dwBaseID / 100 == 9033;
      });
      if (first) give(character, {903302, first});
      if (second) give(character, {903303, second});
    });
    pass(0.2f);
    EXPECT_EQ(rings->left(), left) << first << ", " << second;
  }
}

TEST_F(Synthesis, AStepWithoutAPriceIsntGone) {
  // Builds the chains anew at each call, so that the second one sees the changed table. Seven
  // pieces at three each make 7 / 3 = 2.
  const auto timesWithSeven = [] {
    const std::vector<RecipeChain> all = recipeChains();
    return chainTimes(std::ranges::find(all, "戒指", &RecipeChain::name)->steps[0], 7,
                      [](const Cost& extra) { return heldOf(extra); });
  };
  EXPECT_EQ(timesWithSeven(), 2);
  // Leaves the step without a material. It must then count as 0 times, and must neither vanish
  // from the chain nor divide by zero.
  write("tables/hecheng.csv", StringReplace(*readFile("tables/hecheng.csv"), "903302-3", "0"));
  addUpdates(folder);
  EXPECT_EQ(timesWithSeven(), 0);
}

TEST_F(Synthesis, RecipesAreForTheHerosClass) {
  for (const Recipe& recipe : allRecipes()) {
    // Class 3 passes whatever the hero's own class is.
    const int job = recipe.row["职业分类"];
    EXPECT_TRUE(job == 3 || job == hero().job) << recipe.id();
    EXPECT_FALSE(itemName(recipe.product()).empty()) << recipe.id();
    EXPECT_FALSE(recipe.materials().empty()) << recipe.id();
  }
  PushUI(UI_ComposeNewItem(4711));
  EXPECT_TRUE(isOpen("ComposeNewItem")) << "nothing uses that, and yet there is something to see";
}

TEST_F(Synthesis, TheSteelOfGoldWeaponsComesBackByLetter) {
  alter(*player, [](PracticeCharacter& character) {
    // The comparison gives 1 for the axes and 0 for the other items, so only the axes have steel
    // in them.
    for (auto& [id, item] : character.items) item.EatLevel = item.dwBaseID == axe;
  });
  pass(0.1f);
  const int before = held(dragonSteel);
  PushUI(UI_ComposeNewItem(axe));
  ASSERT_TRUE(reads("将通过邮件返还发放"));
  tap(make);
  pass(0.5f);
  ASSERT_EQ(held(axe), 0);
  // The newest letter has the highest id.
  takeAttachments(std::ranges::max(MailInfo->mailList, {}, &MailRecord::id).id);
  pass(0.2f);
  EXPECT_EQ(held(dragonSteel), before + 3 * int(mydb_goldweapon_tbl[axe]["数量"]));
}

}  // namespace
