/*
 * Checks the role panel: its slots, attributes, side column, suit page, PK value and strip of
 * powers. RolePanel enters the practice world and opens the panel by taps; its tests then send
 * records as the server through change() and read the nodes by their tags. Rows of a list are
 * scrolled to before they are used, which tapRow and attribute take care of. The tests on Client
 * write a table first and enter the world afterwards, and those on InTheGame open the page with
 * PushUI.
 */
#include <regex>

#include "engine/files.h"
#include "engine/image.h"
#include "engine/list.h"
#include "game.h"
#include "proto/equipment.pb.h"
#include "screens/role.h"
#include "state/growing.h"
#include "state/wardrobe.h"

namespace {

using testing::StartsWith;

constexpr int roleButton = 897;
constexpr Tag weapon = "worn0", face = "worn13", column = "features", attributes = "attributes";
constexpr Tag clearPk = "clear pk", pkValue = "pk value", bonus = "bonus";

class RolePanel : public InTheGame {
 protected:
  RolePanel() { open(); }
  void open() {
    tap(roleButton);
    pass(0.5f);
    tap("角色");
  }
  // All the given functions fill the same record, so their changes arrive in one message.
  void change(auto... fields) {
    logic::HeroRecord changed;
    (fields(changed), ...);
    player->reply(changed);
    pass(0.1f);
  }
  void tapRow(int list, int row) {
    List& rows = dynamic_cast<List&>(*shown(list));
    rows.toRow(row);
    pass(0.1f);
    // The row itself may have no handler, so this goes down through the last child of each node
    // until one has. Some node on that way must have a handler, as the search has no other end.
    Node* button = &*rows.at(row);
    while (!button->hasHandler()) button = &*button->children().back();
    button->tap();
    pass(0.2f);
  }
  // Returns the value beside the name of an attribute, or "" if there is no such row.
  std::string attribute(std::string_view name) {
    List& rows = dynamic_cast<List&>(*shown(attributes));
    for (int i = 0; i < rows.count(); ++i) {
      // Each row is scrolled to before it is read. The list stays at the row that was found, or at
      // its end.
      rows.toRow(i);
      pass(0.05f);
      if (rows.at(i)->find<Label>("attribute")->text() == name) return rows.at(i)->find<Label>("value")->text();
    }
    return "";
  }
};

TEST_F(Client, NobodyIsOfferedWhatHeMayNotWearYet) {
  // The three pieces share position 13 and differ in the last two columns, the rebirths and the
  // peak level they ask for. The first asks for one rebirth, the second for two, the third for
  // peak level 9.
  writeTable("item_equip",
             "编号,装备部位|nEquipPos,坐骑装备部位,斗魂装备部位,是否四项装备,铸造装备位,需求职业|nJob,转生需求,需求巅峰等级\n"
             "1,13,-1,-1,-1,-1,3,1,0\n2,13,-1,-1,-1,-1,3,2,0\n3,13,-1,-1,-1,-1,3,0,9\n");
  enterPracticeWorld();
  // One short of what the third piece asks for.
  PlayerPool.getHero()->peaklevel = 8;
  equipment::Items bag;
  bag.set_all(true);
  for (const int kind : {1, 2, 3}) {
    equipment::Item& item = *bag.add_items();
    item.set_i64itemid(kind);
    item.set_dwbaseid(kind);
    item.set_dwcount(1);
    item.set_btlocation(static_cast<int>(LocationType::BAG));
  }
  player->reply(bag);
  pass(0.1f);
  const Items offered = EquipInfo.getCouldWearEquip(EQUIP_POS_FACE);
  ASSERT_EQ(offered.size(), 1u);
  EXPECT_EQ(offered[0].dwBaseID, 1) << "he has been reborn once";
}

TEST_F(RolePanel, AnEmptySlotPutsOnTheBestOfTheBag) {
  // Taken before the tap, while the best piece is still in the bag.
  const Items offered = EquipInfo.getCouldWearEquip(EQUIP_POS_FACE);
  ASSERT_GT(offered.size(), 0u);
  doubleTap(face);
  pass(0.2f);
  EXPECT_FALSE(isOpen("equipMain")) << "that tap was for the offer";
  const auto worn = EquipInfo.getWearedEquipByPos(EQUIP_POS_FACE);
  ASSERT_TRUE(worn);
  for (const ItemRecord& item : offered) EXPECT_GE(EquipInfo.getEquipAttack(*worn), EquipInfo.getEquipAttack(item));

  takeOff(worn->i64ItemID);
  pass(0.2f);
  EXPECT_TRUE(shows(face));
  equipment::Items gone;
  // Items sent with an id and no count are removed. The piece just taken off is among them, so
  // nothing is left to offer and the slot is empty.
  for (const ItemRecord& item : offered) gone.add_items()->set_i64itemid(item.i64ItemID);
  player->reply(gone);
  pass(0.2f);
  EXPECT_FALSE(shows(face));
}

TEST_F(RolePanel, AWornPieceBearsTheProgressOfItsPosition) {
  struct Case {
    int enhanced, refined, stars;
    const char *mark, *picture;
  };
  // The mark is the enhancement, or the refinement while the enhancement is 0: 0 and 3 give +3,
  // but 5 and 3 give +5. The star counts lie on both sides of a change of picture, 10 beside 11
  // and 30 beside 31.
  for (const Case& expected : {Case{0, 3, 10, "+3", "zixing"}, Case{5, 3, 11, "+5", "hongqiu"}, Case{5, 0, 30, "+5", "hongxing"},
                               Case{1, 0, 31, "+1", "xiaoxing"}}) {
    equipment::Positions told;
    equipment::Positions::Position& position = *told.add_positions();
    position.set_position(EQUIP_POS_WEAPON);
    position.set_intensify(expected.enhanced);
    position.set_starlev(expected.stars);
    player->reply(told);
    equipment::RefineLevels levels;
    (*levels.mutable_levels())[EQUIP_POS_WEAPON] = expected.refined;
    player->reply(levels);
    pass(0.1f);
    EXPECT_TRUE(reads(expected.mark, *shown(weapon)));
    const auto bears = [&](const auto& self, const Node& node) -> bool {
      const auto* image = dynamic_cast<const Image*>(&node);
      return (image && image->path().find(expected.picture) != std::string::npos) ||
             std::ranges::any_of(node.children(), [&](const auto& child) { return self(self, *child); });
    };
    EXPECT_TRUE(bears(bears, *shown(weapon))) << expected.picture;
  }
}

TEST_F(RolePanel, ThePanelTellsOfTheSuitOfWhichHeWearsMost) {
  constexpr Tag suitButton = "suit", count = "suit count";
  // The number on the panel is compared below with the one on the suit's page, out of eight
  // pieces.
  const int worn = std::stoi(text(count));
  EXPECT_GE(worn, 2);
  tap(suitButton);
  pass(0.5f);
  EXPECT_TRUE(reads("套装 (" + std::to_string(worn) + "/8)") || reads("(" + std::to_string(worn) + "/8)"));
  EXPECT_FALSE(shows(bonus)) << "only the way back is there";
  EXPECT_TRUE(reads("2件："));

  equipment::Items gone;
  // Taking everything away while the suit's page is open also removes the button that led there,
  // so the panel must return to the bonus page by itself.
  for (const ItemRecord& item : EquipInfo.getWearedEquipNoTreasure()) gone.add_items()->set_i64itemid(item.i64ItemID);
  player->reply(gone);
  pass(0.6f);
  EXPECT_FALSE(shows(suitButton));
  EXPECT_TRUE(shows(bonus)) << "the player isn't left on an empty page";
}

TEST_F(RolePanel, TheFirstSideButtonEnhancesTheWholeBody) {
  const std::int64_t gold = PlayerPool.getHero()->dwGold;
  // One level below the 12 at which the button opens. The tap must give the reason and cost
  // nothing.
  change([](auto& hero) { hero.set_dwlevel(11); });
  tapRow(column, 0);
  EXPECT_TRUE(floats("全身强化12级开启"));
  EXPECT_EQ(PlayerPool.getHero()->dwGold, gold);

  // Each tap adds one level, so the marks rise by one from case to case, however far apart the
  // hero's levels are.
  for (const auto& [level, mark] : {std::pair(12, "+31"), {55, "+32"}, {120, "+33"}}) {
    change([level](auto& hero) { hero.set_dwlevel(level); });
    tapRow(column, 0);
    EXPECT_TRUE(reads(mark, *shown(weapon))) << "one level, not all his gold, also at level " << level;
  }
}

TEST_F(RolePanel, AnOperatorMayLetTheFirstSideButtonRaiseBeginnersToTheTop) {
  // Replaces the number after the second comma-separated field of row 213, so that "213,name,5"
  // would become "213,name,60". The rest of the table stays as it is.
  write("tables/quanju.csv",
        std::regex_replace(readFile("tables/quanju.csv").value(), std::regex("(213,[^,]*),[0-9]+"), "$1,60"));
  addUpdates(folder);
  // One below the new limit of 60, so he still counts as a beginner.
  change([](auto& hero) { hero.set_dwlevel(59); });
  tapRow(column, 0);
  EXPECT_FALSE(reads("+31", *shown(weapon)));
  // The tap has opened this screen, which must be closed before the button below it is tapped
  // again.
  findScreen("EquipIntensifyAllBody")->close();
  tapRow(column, 0);
  // The raising ends at the highest level or when the gold is spent, and the second tap names
  // whichever it was.
  EXPECT_TRUE(floats(IsIntensifyAll() ? "全身装备部位强化等级达到上限，无法强化" : "金币不足，无法强化"));
}

TEST_F(RolePanel, TheSideColumnHoldsWhatIsOpen) {
  const auto entries = [this] { return dynamic_cast<List&>(*shown(column)).count(); };
  EXPECT_EQ(entries(), 14);
  change([](auto& hero) { hero.set_dwlevel(46); });
  EXPECT_EQ(entries(), 4);  // including two that aren't open yet
  EXPECT_FALSE(shown(column)->touchable());
  tapRow(column, 1);
  EXPECT_TRUE(isOpen("RoleAttr"));
}

TEST_F(RolePanel, TheSideColumnStaysWhereItIsFromPageToPage) {
  // Each page has a column of its own. The old node is kept to show that the new page has really
  // come, and its column must then stand at the same end as the one that was tapped.
  const NodeRef ofThePanel = shown(column);
  tapRow(column, dynamic_cast<List&>(*ofThePanel).count() - 1);
  EXPECT_FALSE(shown(column) == ofThePanel);
  EXPECT_TRUE(dynamic_cast<List&>(*shown(column)).atEnd());
}

TEST_F(RolePanel, AttributesAreThoseOfTheHerosClass) {
  // Hands over both the record and its attributes, so that one message can change the class and
  // the values together.
  const auto with = [this](auto set) { change([&](logic::HeroRecord& hero) { set(hero, *hero.mutable_attributes()); }); };
  with([](auto& hero, auto& attributes) {
    hero.set_job(1);
    hero.set_peaklevel(3);
    attributes.set_nminmagicatt(120);
    attributes.set_nmaxmagicatt(340);
    attributes.set_nmagicpenetratepercent(2.5);
    attributes.set_nlucky(-9);
    (*attributes.mutable_arrattr())[ATAT_RATIO] = 20;
  });
  EXPECT_EQ(text(Tag("level")), "巅峰3");
  // Minimum and maximum share a row. For this class the row of the physical attack is missing, so
  // attribute() returns "" for it.
  EXPECT_EQ(attribute("魔法攻击"), "120 - 340");
  EXPECT_EQ(attribute("物理攻击"), "");
  EXPECT_EQ(attribute("魔防穿透"), "2.50%");
  // The 20 counts hundredths of a percent, which makes 0.2%.
  EXPECT_EQ(attribute("爆率"), "0.2%");
  // Luck below zero is named a curse and shown without its sign. That takes a row more: there are
  // 52 at -9 and 51 at 10.
  EXPECT_EQ(attribute("诅咒"), "9");
  EXPECT_EQ(dynamic_cast<List&>(*shown(attributes)).count(), 52);
  with([](auto&, auto& attributes) { attributes.set_nlucky(10); });
  EXPECT_EQ(dynamic_cast<List&>(*shown(attributes)).count(), 51);
}

TEST_F(RolePanel, EveryAttributeIsExplained) {
  for (const int job : {0, 1, 2}) {
    change([&](auto& hero) { hero.set_job(job); });
    for (int row = 0; row < 52; ++row) {
      tapRow(attributes, row);
      EXPECT_TRUE(reads("获取途径：")) << job << " " << row;
      tapAt({5, 5});
      pass(0.05f);
      // Stops here, because a tip that stayed open would make the check of the next row succeed
      // whatever its tap did.
      ASSERT_FALSE(reads("获取途径：")) << job << " " << row;
    }
  }
}

TEST_F(RolePanel, ThePlayerBuysHisPkValueOff) {
  constexpr Tag ok = "yes", after = "value then", price = "price";
  // One point more than eight units of 100. Nine units at 20 each make 180.
  change([](auto& hero) { hero.set_pkvalue(801); });
  tap(clearPk);
  EXPECT_EQ(text(price), "180");  // nine units, of which the last is for a single point
  EXPECT_EQ(text(after), "0");
  tap(ok);
  // No time passes between the purchase and this tap, so the answer can't have come yet.
  shown(clearPk)->tap();
  EXPECT_FALSE(shows(price)) << "the purchase isn't answered yet";
  pass(0.2f);
  EXPECT_EQ(text(pkValue), "0");
  tap(clearPk);
  EXPECT_TRUE(floats("您当前PK值为0,不需要再降低了"));
}

TEST_F(RolePanel, TheHeroStandsThereAsHeLooksNow) {
  std::vector<std::string> pictures;
  const auto collect = [&](const auto& self, const Node& node) -> void {
    if (const auto* image = dynamic_cast<const Image*>(&node)) pictures.push_back(image->path());
    for (const Held<Node>& child : node.children()) self(self, *child);
  };
  collect(collect, *shown("figure"));
  // Leaves the list empty, so that the second round collects the new figure's pictures alone.
  const std::vector<std::string> before = std::exchange(pictures, {});
  change([](auto& hero) { (*hero.mutable_yigui())[YG_WHOLE] = 801; });
  collect(collect, *shown("figure"));
  EXPECT_NE(pictures, before);
}

TEST_F(RolePanel, WhoeverLooksAwayForLongIsToldOfAnAttributeOnce) {
  const auto wait = [](int seconds) {
    for (int second = 0; second < seconds; ++second) passFrame(1);
  };
  tap(bonus);
  // 99 seconds aren't enough, and the taps that follow start the wait again: after another 99
  // there is still no tip, although 198 have passed in all. Two more seconds bring it, 101 after
  // the last tap.
  wait(99);
  tap(bonus);
  tap(bonus);
  wait(99);
  EXPECT_FALSE(reads("获取途径："));
  wait(2);
  EXPECT_TRUE(reads("获取途径："));
  tap(bonus);  // a tap elsewhere closes the tip
  // Twice the time has gone by, but the tip came once and doesn't return.
  wait(200);
  EXPECT_FALSE(reads("获取途径："));
}

TEST_F(RolePanel, AnAttributeIsExplainedAtItsLeft) {
  const Node* row = rowOf("生命");
  ASSERT_TRUE(row);
  // The right edge of the tip must lie left of this, so that the row stays readable.
  const float left = row->screenPoint({0, 0}).x;
  tap(*row);
  const Node* words = withWords("获取途径：", stage());
  ASSERT_TRUE(words);
  EXPECT_LT(words->screenPoint({words->size().width, 0}).x, left);
}

TEST_F(InTheGame, ALevelThatTheTableLacksIsNamedAsItsHighest) {
  // Far above the levels in the table, so the strip has to fall back on the name of the highest
  // one.
  levelsOf(features::mounts)[0] = 999;
  PushUI(UI_RoleAttr());
  tap(Tag("power toggle"));
  pass(1);
  tap(*dynamic_cast<List&>(*shown(Tag("power systems"))).at(0)->find("system"));
  EXPECT_TRUE(reads("碧翎麒麟"));
}

TEST_F(InTheGame, WhatAFeatureGivesIsToldUntilTheStripCloses) {
  PushUI(UI_RoleAttr());
  tap(Tag("power toggle"));
  pass(1);
  // Looks the row up anew on each call, so that it also works after the list has been scrolled.
  const auto system = [this](int place) { return dynamic_cast<List&>(*shown(Tag("power systems"))).at(place); };
  tap(*system(0)->find("system"));
  pass(0.5f);
  // A tap beside the tip doesn't close it: the tip belongs to the strip and changes with the
  // chosen system.
  tapAt({640, 30});  // beside the tip
  pass(0.5f);
  EXPECT_TRUE(reads("战斗力 ："));
  EXPECT_TRUE(system(0)->find("chosen")->visible());
  tap(*system(1)->find("system"));
  EXPECT_FALSE(system(0)->find("chosen")->visible());
  EXPECT_TRUE(system(1)->find("chosen")->visible());
  // Scrolling moves the chosen row away from under the tip, so the tip has to go.
  dynamic_cast<List&>(*shown(Tag("power systems"))).toEnd();
  pass(0.1f);
  EXPECT_FALSE(reads("战斗力 ：")) << "it would point at another feature";
  tap(*system(7)->find("system"));
  EXPECT_TRUE(reads("兵魂属性"));
  tap(Tag("power toggle"));
  EXPECT_FALSE(reads("兵魂属性"));
}

TEST_F(Client, AFeatureThatANobleOpensShowsItsPower) {
  // Both features open at level 1, but feature 60 asks for VIP level 13 as well. The strip
  // therefore counts one system at first and two once the hero has that level.
  writeTable("functionopen", "编号,开启等级|dwOpenLevel,VIP开启等级,开服天数\n17,1,0,0\n60,1,13,0\n");
  enterPracticeWorld();
  PushUI(UI_RoleAttr());
  pass(0.5f);
  // The strip hasn't been opened in this test, so its list is looked up from the root of the
  // screen.
  const auto systems = [] { return dynamic_cast<List&>(*findScreen("RoleAttr")->root()->find("power systems")).count(); };
  EXPECT_EQ(systems(), 1);
  logic::HeroRecord noble;
  noble.set_viplevel(13);
  player->reply(noble);
  pass(0.1f);
  EXPECT_EQ(systems(), 2);
}

}  // namespace
