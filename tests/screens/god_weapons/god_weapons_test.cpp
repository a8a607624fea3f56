// The pages in the hub of god weapons.
#include "screens/god_weapons.h"
#include "client.h"
#include "engine/sound.h"
#include "player.h"
#include "practice/belongings.h"
#include "practice/growing.h"
#include "practice/strength.h"
#include "proto/dungeons.pb.h"
#include "screens/bag.h"
#include "screens/forge.h"
#include "screens/start.h"
#include "screens/text_actions.h"
#include "state/cards.h"
#include "state/decomposition.h"
#include "state/god_weapons.h"
#include "state/session.h"
#include "world/roles.h"

namespace {

// Fixture whose constructor enters the practice world, so a test body starts with a hero who
// already has his bag, cards and weapons.
class GodWeapons : public Client {
 protected:
  GodWeapons() { enterPracticeWorld(); }

  // Opens the hub at one page and lets a second pass, so that a test doesn't tap into a page that
  // is still coming up.
  void open(GodWeaponTab tab) {
    PushUI(UI_MagicWeaponMain(tab));
    pass(1);
  }
  // Returns a copy of the first record with this base id. If there is none, the test is marked as
  // failed but goes on with an empty record, so later expectations may fail as well.
  static ItemRecord inBag(int item) {
    for (const ItemRecord& found : PackageInfo.getBagList())
      if (found.dwBaseID == item) return found;
    ADD_FAILURE() << "not in the bag: " << item;
    return {};
  }
};

TEST_F(GodWeapons, PagesStayAsTheyWereLeft) {
  open(GodWeaponTab::atlas);
  EXPECT_TRUE(isOpen("InsideMagicTresuer"));
  tap("神器");
  EXPECT_TRUE(reads("镇妖铃"));
  tap("宝物提炼");
  EXPECT_FALSE(reads("镇妖铃"));
  tap("宝物图鉴");
  EXPECT_TRUE(reads("镇妖铃"));
  // The link to where treasures come from closes the hub together with the page inside it.
  tap("获取途径");
  EXPECT_FALSE(isOpen("MagicWeaponMain"));
  EXPECT_FALSE(isOpen("InsideMagicTresuer"));
}

TEST_F(GodWeapons, ACardIsActivatedWithItsItemAndRaisedWithExperience) {
  constexpr int hero = 5;  // activating this card costs five items, and the hero has two
  EXPECT_EQ(cards.level(hero), 0);
  open(GodWeaponTab::cards);
  tap("蚩尤");
  EXPECT_TRUE(reads("激  活"));
  tap("激  活");
  pass(0.2f);
  EXPECT_EQ(cards.level(hero), 0) << "the item is short";
  // Two items are there already, so five more make seven and the price of five can be paid.
  reward(*player, {{803405, 5}});
  pass(0.2f);
  // The reward brings up a window of its own, which is closed before the card's button is tapped
  // again.
  findScreen("BagItem_GainAll")->close();
  // These values are read after the reward and before the activation, so that the differences
  // below come from the card alone.
  const int suit = suitOf(0).active;
  const std::int64_t power = codexPower(), strength = PlayerPool.getHero()->nFighting;
  tap("激  活");
  pass(0.2f);
  EXPECT_EQ(cards.level(hero), 1);
  EXPECT_EQ(suitOf(0).active, suit + 1);
  EXPECT_GT(codexPower(), power);
  // The hero's strength must rise by exactly what the codex gains. A card counted twice or not at
  // all would show here.
  EXPECT_EQ(PlayerPool.getHero()->nFighting - strength, codexPower() - power);
  const std::int64_t experience = heldOf(items::cardExperience);
  // The rise from level 1 to level 2 is paid with 200 experience, not with further items.
  tap("升  级");
  pass(0.2f);
  EXPECT_EQ(cards.level(hero), 2);
  EXPECT_EQ(heldOf(items::cardExperience), experience - 200);
}

// Another operator's cards have other ids, more types and longer suits, in any order.
struct OtherCards : Client {
  // Writes both tables before the practice world is entered, so that it starts with them. There
  // are seven card types with one card each, ids 7000 to 7006, and five stages for each type's
  // suit.
  OtherCards() {
    std::string cards = "编号,卡片ID,等级,卡片类型,卡片名称,激活道具,激活道具数量,升级经验,卡片属性战斗力\n";
    std::string suits = "编号,卡片类型,阶,激活数量,套装名称,战士属性,法师属性,道士属性\n";
    const std::string gives = ",4-3200|5-440|8-80|9-80|10-80|13-30";
    for (int type = 0; type < 7; ++type) {
      const std::string name = std::to_string(type);
      // For type 0 this gives row 10: card 7000 at level 1, activated with one item. The next line
      // gives row 20: the same card at level 2, for 50 experience.
      cards += "1" + name + ",700" + name + ",1," + name + ",卡" + name + ",803405,1,0,100\n";
      cards += "2" + name + ",700" + name + ",2," + name + ",卡" + name + ",803405,1,50,300\n";
      // Stages are written from 5 down to 1, and stage n needs n active cards. A client that
      // relied on the order of rows would take stage 5 for the first one. The attributes are
      // repeated for the three professions.
      for (int stage = 5; stage > 0; --stage)
        suits += name + std::to_string(stage) + "," + name + "," + std::to_string(stage) + "," + std::to_string(stage) + ",套" +
                 name + gives + gives + gives + "\n";
    }
    writeTable("tujian", cards);
    writeTable("tujiantaozhuang", suits);
    enterPracticeWorld();
    reward(*player, {{803405, 5}});
    PushUI(UI_MagicWeaponMain(GodWeaponTab::cards));
    pass(1);
  }
};

TEST_F(OtherCards, GrowLikeOurs) {
  tap("激  活");
  pass(0.3f);
  EXPECT_EQ(cards.level(7000), 1);
  EXPECT_TRUE(shown("art")->childNamed("success"));
  // The 50 is the price in the card's second row, set against the experience the hero holds.
  EXPECT_EQ(text("amount"), std::to_string(heldOf(items::cardExperience)) + "/50");
  // Stage 1 comes first although the table lists it last, so the stages have been sorted.
  EXPECT_EQ(suitOf(0).stages[0]["阶"], 1);
  // One active card is enough for stage 1, as that stage asks for one.
  EXPECT_EQ(text("stage"), "1阶");
}

TEST_F(OtherCards, FitTheScreen) {
  const NodeRef types = shown("types");
  // With seven types the content is taller than the list that shows it, which is what makes it
  // scroll.
  EXPECT_GT(dynamic_cast<List&>(*types).content().size().height, types->size().height) << "further types are scrolled to";
  tap("套装");
  pass(0.1f);
  const NodeRef frame = shown("frame");
  // The frame's edges are converted from its own coordinates to those of the screen. With suits of
  // five stages, neither may lie outside the design height.
  EXPECT_GE(frame->screenPoint({0, 0}).y, 0);
  EXPECT_LE(frame->screenPoint({0, frame->size().height}).y, designSize.height);
  tap("1阶  套装件数0/1");
  EXPECT_FALSE(isOpen("OstrelCardTips")) << "any tap closes it";
}

TEST_F(GodWeapons, SpareCardsBecomeExperience) {
  open(GodWeaponTab::cards);
  // The dot tells that there are spare cards. It has to be gone at the end, when they have been
  // taken apart.
  EXPECT_TRUE(shows("decompose dot"));
  tap("图鉴分解");
  EXPECT_FALSE(isOpen("MagicWeaponMain"));
  const std::int64_t experience = heldOf(items::cardExperience);
  tap("开始分解");
  pass(0.3f);
  ASSERT_TRUE(isOpen("DecomposeMain"));
  EXPECT_GT(heldOf(items::cardExperience), experience);
  // Nothing may be offered any more, or the dot on the cards page would have a reason to stay.
  EXPECT_TRUE(autoGetDecomposeEquip(DecomposeKind::card).empty());
  CloseUI_DecomposeMain();
  pass(0.2f);
  EXPECT_TRUE(isOpen("OstrelCard")) << "back where the player came from";
  EXPECT_FALSE(shows("decompose dot"));
}

TEST_F(GodWeapons, WhoLeavesTheGameFromTheDecompositionHearsNoHub) {
  open(GodWeaponTab::cards);
  tap("图鉴分解");
  ASSERT_TRUE(isOpen("DecomposeMain"));
  // Closing the decomposition normally leads back to the hub. On logout that must not happen even
  // for a moment, and a sound with this name in its path would give it away.
  watchSounds([](const std::string& path) { EXPECT_THAT(path, testing::Not(testing::HasSubstr("baowutujian"))); });
  g_LogOutGame();
  watchSounds({});
  EXPECT_FALSE(isOpen("MagicWeaponMain"));
}

TEST_F(GodWeapons, TheTiersOfABond) {
  // A bond's level and the number of its lit slots, with the lines that its page must show and
  // those it must not.
  struct Case {
    int level, lit;
    std::vector<const char*> lines, hidden;
  };
  open(GodWeaponTab::bonds);
  const auto tell = [](int level, int lit) {
    dungeons::TreasureBonds told;
    dungeons::TreasureBonds::Bond& bond = *told.add_bonds();
    bond.set_id(1);
    bond.set_level(level);
    // A lit slot carries the bond's level and the others one less: level 1 with three lit slots is
    // told as 1, 1, 1, 0, 0, 0.
    for (int slot = 1; slot <= 6; ++slot) bond.add_taken(slot <= lit ? level : level - 1);
    player->reply(told);
  };
  // Pieces are counted on across levels, six for each, so level 2 begins with the line for 7
  // pieces. With three lit at level 1, the tier for two is reached and the next one needs four. At
  // level 3 with six lit there is no further tier.
  const Case cases[] = {{1, 0, {"羁绊1件属性：生命 1.00%", "羁绊6件属性：生命 5.00%"}, {}},
                        {1, 3, {"羁绊2件属性：生命 2.00%", "羁绊4件属性：生命 3.00%"}, {"羁绊1件"}},
                        {2, 0, {"羁绊7件属性：生命 6.00%", "羁绊12件属性：生命 10.00%"}, {}},
                        {3, 6, {"羁绊18件属性：生命 15.00%", "已达到上限"}, {"羁绊17件"}}};
  for (const Case& expected : cases) {
    // Names the case in a failure: level 3 with six lit slots appears as 36.
    SCOPED_TRACE(expected.level * 10 + expected.lit);
    tell(expected.level, expected.lit);
    pass(0.1f);
    for (const char* line : expected.lines) EXPECT_TRUE(reads(line)) << line;
    for (const char* line : expected.hidden) EXPECT_FALSE(reads(line)) << line;
  }
  tap("九霄法阵");
  pass(1);
  EXPECT_TRUE(reads("后续版本开启"));
}

TEST_F(GodWeapons, ATreasureTakenApartLightsItsSlot) {
  constexpr int bond = 1, slot = 2;
  // If the slot were lit already, the check after the decomposition would prove nothing.
  ASSERT_TRUE(MagicWeapon.isWanted(bond, slot));
  decompose({inBag(904902)});
  pass(0.3f);
  EXPECT_TRUE(MagicWeapon.GetIsShine(bond, slot));
  EXPECT_FALSE(MagicWeapon.isWanted(bond, slot));
}

TEST_F(GodWeapons, OnlyAsManyTreasuresAreTakenApartAsABondWants) {
  constexpr int bond = 1, slot = 2, treasure = 904902;
  // The slot is one short of the bond's level, so a single treasure fills it. Two more of the same
  // must therefore leave the list of candidates as long as it was.
  ASSERT_EQ(MagicWeapon.GetLevel(bond) - MagicWeapon.GetNum(bond, slot), 1);
  const std::size_t before = MagicWeapon.GetCanFJEquip(bond).size();
  reward(*player, {{treasure}, {treasure}});
  pass(0.2f);
  EXPECT_EQ(MagicWeapon.GetCanFJEquip(bond).size(), before);
}

TEST_F(GodWeapons, ABondStaysChosenWhileItsTreasuresAreTakenApart) {
  open(GodWeaponTab::bonds);
  tap("昆仑法阵");
  pass(1);
  tap("前往分解");
  pass(0.2f);
  CloseUI_DecomposeMain();
  // The pause has to be short: the check on the slots' scale below only holds while they are still
  // flying in.
  pass(0.1f);
  EXPECT_TRUE(reads("昆仑法阵lv."));
  EXPECT_LT(shown("slots")->children()[0]->scale().x, 1) << "its slots fly in again";
}

TEST_F(GodWeapons, ALitBondRises) {
  levelsOf(*player, cards);
  std::map<int, int>& levels = player->character.grown["66"];
  // Key 10 holds the level of bond 1, and 11 to 16 hold its slots. Slot 2 alone is behind, at 1
  // instead of 2, so one treasure lights the last slot and the bond goes on to level 3.
  levels = {{10, 2}, {11, 2}, {12, 1}, {13, 2}, {14, 2}, {15, 2}, {16, 2}};
  decompose({inBag(904902)});
  pass(0.3f);
  EXPECT_EQ(MagicWeapon.GetLevel(1), 3);
  EXPECT_EQ(MagicWeapon.GetPlannedSpeed(1), 0);
}

TEST_F(GodWeapons, ABondGivesWhatItsPagePromises) {
  constexpr int bond = 3;  // each step adds 1% to a rate, the extra damage
  // Level, lit slots and expected percent. A full level is worth 5%, so level 2 with two lit gives
  // 5 + 2 = 7. Six slots make only five steps: the third adds nothing, and the fourth brings 3%.
  for (const auto& [level, lit, percent] :
       {std::tuple(1, 0, 0), {1, 1, 1}, {1, 3, 2}, {1, 4, 3}, {1, 5, 4}, {2, 0, 5}, {2, 2, 7}, {3, 0, 10}, {3, 6, 15}}) {
    // The assignment replaces the whole map, so that no slot of the case before stays lit.
    std::map<int, int>& kept = player->character.grown[treasureBonds] = {{bond * 10, level}};
    for (int slot = 1; slot <= lit; ++slot) kept[bond * 10 + slot] = level;
    // The attribute is kept in hundredths of a percent: 7% is 700.
    EXPECT_EQ(ofBonds(player->character)[ATAT_DAMAGEUP], percent * 100) << level << ", " << lit;
  }
  // Bond 1 at level 1 without a lit slot gives nothing, so the hero's life is read without any
  // share from it.
  player->character.grown[treasureBonds] = {{10, 1}};
  tellStrength(*player);
  pass(0.1f);
  // The record is held by reference and shows later changes, while life and power are copies from
  // before the treasure is taken apart.
  const HeroRecord& hero = *PlayerPool.getHero();
  const std::int64_t life = hero.dwMaxHP, power = hero.nFighting;
  decompose({inBag(904902)});
  pass(0.3f);
  EXPECT_GT(hero.nFighting, power);
  // The first slot that is lit adds 1% to life, hence the ratio of 1.01.
  EXPECT_NEAR(double(hero.dwMaxHP) / double(life), 1.01, 1e-4);
}

TEST_F(GodWeapons, TheLinkedWeaponIsGildedFirst) {
  const TableRow row = mydb_goldweapon_tbl[901004];  // this weapon has a bond with 901003
  EXPECT_EQ(weaponToGild(row)->dwBaseID, 901004);
  reward(*player, {{901003}});
  pass(0.2f);
  // As soon as the linked weapon is in the bag it goes first, although the row asked for is that
  // of 901004.
  EXPECT_EQ(weaponToGild(row)->dwBaseID, 901003);
  open(GodWeaponTab::gilding);
  tap("鎏金裂山斧");
  EXPECT_TRUE(reads("寒铁重剑")) << "what will be used up";
  // The promised value comes from the row of the weapon that is used up, 901003, not from the row
  // the player has tapped.
  const auto [attribute, value] = *getAttrsByStr(mydb_goldweapon_tbl[901003]["属性"]).begin();
  EXPECT_TRUE(reads("鎏金寒铁剑") && reads("+" + std::to_string(value))) << "what he gets";
  // The id is kept because weaponToGild names the next weapon once this one is gilded.
  const std::int64_t weapon = weaponToGild(row)->i64ItemID;
  tap("镀 金");
  pass(0.3f);
  EXPECT_TRUE(CheckISGodWeapon(*PackageInfo.getItemBy64id(weapon)));
  EXPECT_EQ(weaponToGild(row)->dwBaseID, 901004) << "the other one's turn";
}

TEST_F(GodWeapons, OnlyTheWeaponThatIsGildedIsCelebrated) {
  // Material for both rounds, so that neither fails for want of a weapon or of steel.
  reward(*player, {{901004, 2}, {dragonSteel, 30}});
  open(GodWeaponTab::gilding);
  const auto weapon = [this](int index) { return dynamic_cast<List&>(*shown("weapons")).at(index)->find("choose"); };
  // In the first round he taps another weapon before the answer comes, and no success may appear
  // on that one. In the second he stays and sees it.
  for (const bool turnsAway : {true, false}) {
    tap("鎏金裂山斧");
    tap("镀 金");
    if (turnsAway) weapon(0)->tap();
    pass(0.2f);
    EXPECT_EQ(!shown("weapon art")->childNamed("success"), turnsAway);
  }
}

// The server needs seven seconds for each request.
TEST_F(GodWeapons, AnotherWeaponIsCelebratedOnceItIsGilded) {
  reward(*player, {{901004, 2}, {dragonSteel, 30}});
  player->on<dungeons::GildWeapon>([](const auto&) {
    // The callback answers and then returns false, so that a request isn't answered again seven
    // seconds later.
    player->every(7, [answer = player->later([] { player->reply(dungeons::WeaponGilded()); })] { return answer(), false; });
  });
  open(GodWeaponTab::gilding);
  tap("镀 金");
  // The first request is answered after 7 seconds and the second, sent at 5.2, at 12.2. The checks
  // fall at about 7.2 and 12.4, so just one answer has come at the first check and both at the
  // second.
  pass(5.2f);
  tap("鎏金裂山斧");
  tap("镀 金");
  pass(2);
  EXPECT_FALSE(shown("weapon art")->childNamed("success")) << "the first one is gilded";
  pass(5.2f);
  EXPECT_TRUE(shown("weapon art")->childNamed("success"));
}

TEST_F(GodWeapons, NoExpiredWeaponIsGilded) {
  const TableRow row = mydb_goldweapon_tbl[901004];
  EXPECT_TRUE(canGild(row));
  alter(*player, [](PracticeCharacter& character) {
    // Both weapons are made to expire, since the row of 901004 could otherwise still offer the
    // linked 901003.
    for (auto& [id, item] : character.items)
      if (item.dwBaseID == 901004 || item.dwBaseID == 901003) item.dwLuaData[1] = 1;
  });
  pass(0.2f);
  EXPECT_FALSE(canGild(row)) << "neither a dot nor a button offers it";
}

TEST_F(GodWeapons, GildingTakesSteel) {
  const int steel = PackageInfo.getBagItemNumNotInBaiTan(dragonSteel);
  open(GodWeaponTab::gilding);
  tap("鎏金裂山斧");
  const std::int64_t weapon = weaponToGild(mydb_goldweapon_tbl[901004])->i64ItemID;
  tap("镀 金");
  pass(0.3f);
  EXPECT_TRUE(CheckISGodWeapon(*PackageInfo.getItemBy64id(weapon)));
  // One gilding costs three pieces of steel.
  EXPECT_EQ(PackageInfo.getBagItemNumNotInBaiTan(dragonSteel), steel - 3);
  // There must be steel left when the weapons run out, so that the 0/1 below speaks of weapons.
  // The loop ends after five rounds at the latest.
  reward(*player, {{dragonSteel, 30}});
  for (int time = 0; time < 5 && weaponToGild(mydb_goldweapon_tbl[901004]); ++time) {
    pass(0.3f);
    tap("镀 金");
    pass(0.3f);
  }
  EXPECT_TRUE(reads("0/1")) << "gilded weapons are no material";
}

TEST_F(GodWeapons, ACellHoldsAFurtherTreasureButNotTheSameOne) {
  open(GodWeaponTab::cells);
  const int stones = PackageInfo.getBagItemNumNotInBaiTan(803460);
  // The price is asked for before the cell is opened. Cells are numbered from 1 here, whereas the
  // list counts from 0, so cell 2 is at(1).
  const auto [item, price] = InsideMagicExtractInfo.price(EQUIP_POS_SPERING, 2);
  constexpr Tag wear = "wear";
  EXPECT_FALSE(shows("unlock")) << "the first cell is open";
  // The cell is looked up anew for each tap, so no node is kept across changes of the page.
  const auto second = [this] { return dynamic_cast<List&>(*shown("cells")).at(1)->find("choose"); };
  tap(*second());
  pass(0.1f);
  tap(Tag("unlock"));
  pass(0.2f);
  EXPECT_FALSE(shows("unlock"));
  EXPECT_TRUE(InsideMagicExtractInfo.isOpen(EQUIP_POS_SPERING, 2));
  EXPECT_EQ(PackageInfo.getBagItemNumNotInBaiTan(item), stones - price);

  const std::string worn = itemName(*EquipInfo.getWearedEquipByPos(EQUIP_POS_SPERING));
  reward(*player, {{904803}});
  pass(0.2f);
  PushUI(UI_ChangeEquipBag({LocationType::EQUIP, EQUIP_POS_SPERING}, 2));
  EXPECT_TRUE(reads("更换宝物"));
  pass(0.1f);
  EXPECT_FALSE(reads("定身戒", *findScreen("ChangeEquipBag")->root())) << "the same treasure as " << worn;
  tap(wear);
  pass(0.3f);
  // The new treasure has gone to cell 2 and the one worn in the main place has stayed there.
  const Items inCells = EquipInfo.getWearedTrearureEquip(EQUIP_POS_SPERING);
  ASSERT_EQ(inCells.size(), 1u);
  EXPECT_EQ(inCells[0].btIndex, 2);
  EXPECT_EQ(itemName(*EquipInfo.getWearedEquipByPos(EQUIP_POS_SPERING)), worn);

  findScreen("ChangeEquipBag")->close();
  tap(*second()->find("icon"));
  pass(0.3f);
  tap("卸下");
  pass(0.3f);
  EXPECT_TRUE(EquipInfo.getWearedTrearureEquip(EQUIP_POS_SPERING).empty());
}

TEST_F(GodWeapons, ABetterTreasureReplacesTheOneOfItsKind) {
  constexpr int hiding = 904823, travelling = 904825;
  // One treasure is put straight into cell 1 and another of the same kind into the bag, so the
  // page opens with something to replace.
  alter(*player, [](PracticeCharacter& character) {
    give(character, {travelling});
    for (auto& [id, item] : character.items)
      if (item.dwBaseID == hiding) {
        item.btLocation = LocationType::TREASURE_CELL;
        item.btIndex = 1;
      }
  });
  // Gives the base id of the first treasure in the cells, or 0 if they are empty.
  const auto inCell = [] {
    const Items worn = EquipInfo.getWearedTrearureEquip(EQUIP_POS_SPERING);
    return worn.empty() ? 0 : worn[0].dwBaseID;
  };
  open(GodWeaponTab::cells);
  tap(*dynamic_cast<List&>(*shown("cells")).at(0)->find("icon"));
  pass(0.3f);
  tap("更换");
  pass(0.3f);
  // A treasure of the same kind is still offered when it takes the place of the one in the cell.
  tap("传送戒");
  pass(0.3f);
  EXPECT_EQ(inCell(), travelling);

  // Now the first one is put on in the main place. As both are of one kind, the other has to leave
  // its cell.
  SendMsg_3_6(inBag(hiding).i64ItemID, LocationType::EQUIP);
  pass(0.2f);
  EXPECT_EQ(EquipInfo.getWearedEquipByPos(EQUIP_POS_SPERING)->dwBaseID, hiding);
  EXPECT_EQ(inCell(), 0) << "he wears only one of a kind";
}

TEST_F(GodWeapons, CellsThatAreGoneGiveBackWhatTheyHoldAndHaveCost) {
  constexpr int thunder = 904815;
  const auto stones = [] { return PackageInfo.getBagItemNumNotInBaiTan(803460); };
  const int before = stones();
  // Cell 4 is filled and cells 3 and 4 are marked as opened, in the way an older character may
  // have them.
  alter(*player, [](PracticeCharacter& character) {
    give(character, {thunder});
    for (auto& [id, item] : character.items)
      if (item.dwBaseID == thunder) {
        item.btLocation = LocationType::TREASURE_CELL;
        item.btIndex = 4;
      }
    for (const int cell : {803, 804}) character.grown["29"][cell] = 1;  // they cost 24 and 40 stones
  });
  // The first login pays back 24 + 40 = 64 stones and the treasure. After the second the sum must
  // be the same, so nothing is paid back twice.
  for (const char* login : {"first", "second"}) {
    leaveGame();
    endLogin();
    enterPracticeWorld();
    EXPECT_TRUE(soon(10, [&] { return stones() == before + 24 + 40; })) << login;
    EXPECT_EQ(inBag(thunder).dwCount, 1) << login;
    // A cell that still exists isn't closed along with the others.
    EXPECT_TRUE(InsideMagicExtractInfo.isOpen(EQUIP_POS_SPERING, 1)) << login;
  }
}

TEST_F(GodWeapons, AnUnknownPageIsTheAtlas) {
  // A number beyond the pages, zero and no argument at all. The hub is closed after each, so that
  // the next one opens it afresh.
  for (const char* page : {"7", "0", ""}) {
    runTextAction("PushUI(UI_MagicWeaponMain(" + std::string(page) + "))");
    EXPECT_TRUE(isOpen("InsideMagicTresuer")) << page;
    EXPECT_FALSE(isOpen("OstrelCard")) << page;
    CloseUI_MagicWeaponMain();
  }
}

TEST_F(GodWeapons, NobodyIsLedToAPageThatIsClosedForHim) {
  // At this level the page of cards is closed to the hero, so the request ends at the atlas.
  PlayerPool.getHero()->dwLevel = 20;
  heroChanged();
  runTextAction("PushUI(UI_MagicWeaponMain(" + std::to_string(static_cast<int>(GodWeaponTab::cards)) + "))");
  EXPECT_TRUE(isOpen("InsideMagicTresuer"));
  EXPECT_FALSE(isOpen("OstrelCard"));
}

TEST_F(GodWeapons, ALinkedWeaponIsGildedWhereTheTableTellsWhatItBecomes) {
  constexpr int listed = 901005, linked = 901004;
  // Builds a table with two rows: the listed weapon with its link, and a second weapon. Whether
  // that second row is the linked one's decides the test.
  const auto tell = [](int link, int row) {
    return "编号,职业,是否关联,数量\n" + std::to_string(listed) + ",0," + std::to_string(link) + ",1\n" + std::to_string(row) +
           ",0,0,1\n";
  };
  reward(*player, {{linked, 1}});
  pass(0.2f);
  // With a row for 901004 the linked weapon is chosen. With one for 901003 the table doesn't tell
  // what the linked weapon becomes, and it must be passed over.
  for (const int row : {linked, 901003}) {
    writeTable("goldweapon", tell(linked, row));
    addUpdates(folder);
    const std::optional<ItemRecord> weapon = weaponToGild(mydb_goldweapon_tbl[listed]);
    // No weapon at all and a different weapon both count as the linked one not being chosen.
    EXPECT_EQ(weapon && weapon->dwBaseID == linked, row == linked);
  }
}

}  // namespace
