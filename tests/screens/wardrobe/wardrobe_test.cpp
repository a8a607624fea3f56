/*
 * Wears, changes and collects looks on the hero's wardrobe screen. Taps go through tapIn to a row
 * of a list and need a moment for the practice world to answer. The result is then read from the
 * hero's Yigui, which holds one look per slot, or from the captions. Items come to the bag through
 * reward or alter and join the wardrobe when they are used.
 */
#include "screens/wardrobe.h"
#include "base/red_dots.h"
#include "client.h"
#include "engine/list.h"
#include "player.h"
#include "practice/belongings.h"
#include "state/items.h"
#include "state/wardrobe.h"
#include "world/roles.h"

namespace {

constexpr Tag looks = "looks", wear = "wear", suit = "suit", change = "change";
// The item and the look it gives have different numbers: bags and tiers go by the first, Yigui by
// the second.
constexpr int dragonRobe = 704001, dragonLook = 501;

class WardrobeTest : public Client {
 protected:
  WardrobeTest() {
    enterPracticeWorld();
    PushUI(UI_heroTitle());
    pass(0.1f);
  }
  void tapIn(Tag list, int row, Tag button) {
    // The cast to a reference throws if the tag belongs to something other than a list, so a wrong
    // tag ends the test at once.
    dynamic_cast<List&>(*shown(list)).at(row)->find(button)->tap();
    pass(0.2f);
  }
  std::string worn() {  // the caption of the first look's button
    return dynamic_cast<List&>(*shown(looks)).at(0)->find<Label>("wear text")->text();
  }
  static int shownLook(int slot) { return PlayerPool.getHero()->Yigui[slot]; }
};

TEST_F(WardrobeTest, WhatJoinsItIsNamed) {
  constexpr int robe = 704003;
  // Having the robe in the bag is not enough for the message. It comes when the robe is used.
  reward(*player, {{robe, 1}});
  pass(0.1f);
  EXPECT_FALSE(reads("已收入衣柜"));
  PackageInfo.useOneOf(robe);
  pass(0.2f);
  EXPECT_TRUE(reads("墨染青衣已收入衣柜"));
}

TEST_F(WardrobeTest, ALookIsShownTakenOffAndChanged) {
  // The same tag as that of the looks: once change has been tapped, it finds the list of looks to
  // change into.
  constexpr Tag targets = "looks";
  tapIn(looks, 0, wear);
  EXPECT_EQ(shownLook(YG_FASHION), dragonLook);
  tapIn(looks, 0, change);
  tapIn(targets, 1, "target");
  EXPECT_EQ(shownLook(YG_FASHION), 512);
  tap(52827);
  EXPECT_EQ(worn(), "卸下") << "he still wears it, whatever it looks like";
  tapIn(looks, 0, wear);
  EXPECT_EQ(shownLook(YG_FASHION), 0);
  EXPECT_EQ(worn(), "穿戴");
  tapIn(looks, 0, wear);
  // The chosen appearance belongs to the robe and outlasts taking it off, so 512 comes back and
  // not 501.
  EXPECT_EQ(shownLook(YG_FASHION), 512);
  tapIn(looks, 0, change);
  tap("恢复默认时装");
  pass(0.2f);
  EXPECT_EQ(shownLook(YG_FASHION), dragonLook);
  // The level is lowered on the practice world's side, which has to refuse the change. The hero
  // keeps the look he had.
  player->character.level = 30;
  tapIn(targets, 1, "target");
  EXPECT_EQ(shownLook(YG_FASHION), dragonLook) << "it is for higher levels";
}

TEST_F(WardrobeTest, ALookStaysOnAfterADoubleTap) {
  const NodeRef button = dynamic_cast<List&>(*shown(looks)).at(0)->find(wear);
  const Vec2 place = button->screenPoint(button->centre());
  tapAt(place);
  pass(0.2f);
  // By now the button would take the look off. The second touch of a double tap must not do that.
  touch(place);
  pass(0.2f);
  EXPECT_EQ(shownLook(YG_FASHION), dragonLook);
}

TEST_F(WardrobeTest, WhatHeWinsIsCollectedAndWorn) {
  constexpr int wings = 704102, wingsLook = 602;
  tap("光翼");
  EXPECT_TRUE(reads("未获得", *shown(looks)));
  alter(*player, [](PracticeCharacter& hero) { give(hero, {wings}); });
  pass(0.1f);
  const Items bag = PackageInfo.getBagList();
  // Using an item needs the number of the single piece in the bag, which is looked up by its kind.
  PackageInfo.useItem(std::ranges::find(bag, wings, &ItemRecord::dwBaseID)->i64ItemID);
  pass(0.2f);
  EXPECT_FALSE(reads("未获得", *shown(looks)));
  EXPECT_EQ(PackageInfo.getBagItemNumNotInBaiTan(wings), 0);
  tapIn(looks, 1, wear);
  EXPECT_EQ(shownLook(YG_WING), wingsLook);
}

TEST_F(WardrobeTest, ALookOfASuitLeadsToItsTab) {
  // Reads within the list alone, because the suit's window names looks as well.
  const auto listed = [this](std::string_view look) { return reads(look, *shown(looks)); };
  tapIn(looks, 0, suit);
  EXPECT_FALSE(listed("赤焰之翼"));
  tap("流光之翼(");
  pass(0.2f);
  EXPECT_FALSE(isOpen("HeroTitleTips"));
  EXPECT_TRUE(listed("流光之翼") && listed("赤焰之翼")) << "the wings";
}

TEST_F(WardrobeTest, TheLowestTierOfASuitCounts) {
  constexpr Tag twoPieces = "two pieces", fourPieces = "four pieces";
  // Sets the tiers before the window opens and closes it after reading, so each call sees a window
  // made for its own tiers.
  const auto titles = [&](std::map<int, int> tiers) {
    WardrobeInfo->tiers = std::move(tiers);
    tapIn(looks, 0, suit);
    const auto both = std::pair(text(twoPieces), text(fourPieces));
    findScreen("HeroTitleTips")->close();
    return both;
  };
  EXPECT_EQ(titles({{dragonRobe, 3}}),
            std::pair(std::string("青龙套装-2件套属性（未激活）："), std::string("青龙套装-4件套属性（未激活）：")));
  EXPECT_THAT(titles({{dragonRobe, 9}, {704101, 9}}).first, testing::HasSubstr("青龙套装-2件套属性（已激活3阶）"))
      << "the table knows no more";
  // With tiers 3, 2, 1 and 1, two pieces have reached at least tier 2, and four have reached tier
  // 1. The bonuses count at these tiers.
  EXPECT_EQ(titles({{dragonRobe, 3}, {704101, 2}, {704201, 1}, {704301, 1}}),
            std::pair(std::string("青龙套装-2件套属性（已激活2阶）："), std::string("青龙套装-4件套属性（已激活1阶）：")));
}

TEST_F(WardrobeTest, ADotTellsOfALookInTheBagUntilItCantRise) {
  constexpr int inkRobe = 704003;
  EXPECT_FALSE(hasRedDot("g_HeroTitleRedState"));
  alter(*player, [](PracticeCharacter& character) { give(character, {inkRobe, 2}); });
  pass(0.1f);
  EXPECT_TRUE(hasRedDot("g_HeroTitleRedState"));
  ASSERT_TRUE(PackageInfo.useOneOf(inkRobe));
  pass(0.2f);
  EXPECT_FALSE(hasRedDot("g_HeroTitleRedState")) << "it belongs to no suit";
  // The client still sends the request, but the look can't rise, so the second robe must not be
  // used up: of two, one remains.
  ASSERT_TRUE(PackageInfo.useOneOf(inkRobe));
  pass(0.2f);
  EXPECT_EQ(PackageInfo.getBagItemNumNotInBaiTan(inkRobe), 1);
}

}  // namespace
