// The king's equipment: fusion, awakening, casting and wearing.
#include "screens/king.h"
#include "base/globals.h"
#include "base/text.h"
#include "growing.h"
#include "practice/belongings.h"
#include "screens/items.h"
#include "screens/role.h"
#include "slow_line.h"
#include "state/growth_total.h"
#include "state/insurance.h"
#include "state/king_equipment.h"
#include "state/user_config.h"
#include "state/weapon_souls.h"

namespace {

constexpr Tag ok = "yes", dialogText = "question";

// The tests change the hero's record with alter or set, act through taps, and then let time pass.
// An answer comes in during pass, so a check placed directly after a tap still sees the state
// before it.
class King : public Grower {
 protected:
  void open(std::string_view screen) {
    PushUI(findScreen(screen)->openSample());
    pass(0.1f);
  }
  void choose(Tag list, int index) {
    // The cast to a reference throws when the node is no List, so a wrong tag fails the test here
    // instead of tapping something else.
    dynamic_cast<List&>(*shown(list)).at(index)->find("item")->tap();
    pass(0.1f);
  }
  void remove(int baseId) {
    alter(*player, [baseId](PracticeCharacter& character) {
      // Every stack with this base id goes, worn ones included, since the location is not looked
      // at.
      std::erase_if(character.items, [baseId](const auto& entry) { return entry.second.dwBaseID == baseId; });
    });
    pass(0.1f);
  }
};

TEST_F(King, FusionTakesTheSmallestStacksOfItsMaterial) {
  remove(fusionMaterial);
  alter(*player, [](PracticeCharacter& character) {
    // The ids are 900 plus the count, so a result tells which stacks were picked. Six pieces are
    // needed: 903 brings 3 and 905 brings 5, which is enough, so 920 stays untouched. The fusion
    // then takes 6 of the 28 and leaves 22.
    for (const int count : {5, 20, 3}) {
      const std::int64_t id = 900 + count;
      character.items[id] = {.i64ItemID = id, .dwBaseID = fusionMaterial, .dwCount = count};
    }
  });
  set(fusion, {{0, 8}});  // the ninth level costs six pieces
  ASSERT_EQ(fusion.costs(0).at(0).needed, 6);
  EXPECT_EQ(fusionItems(0), (std::vector<std::int64_t>{903, 905}));
  open("EquipFuse");
  grow();
  EXPECT_EQ(fusion.level(0), 9);
  EXPECT_EQ(held(fusionMaterial), 22);
}

TEST_F(King, EveryTenthLevelTakesPiecesAndThoseOfOtherClassesFirst) {
  constexpr int ofWarriors = 803220, ofMages = 803221;
  set(fusion, {{0, 0}});
  open("EquipFuse");
  grow();
  EXPECT_THAT(text(dialogText), testing::HasSubstr(itemName(ofMages))) << "he wears a piece there, so one question is enough";
  tap(ok);
  pass(0.2f);
  EXPECT_EQ(fusion.level(0), 1);
  EXPECT_EQ(held(ofMages), 0);
  // Both pieces fit this step from level 0 to 1, yet the one for mages is spent and this one is
  // kept.
  EXPECT_EQ(held(ofWarriors), 1);
}

TEST_F(King, ABetterPieceMakesMoreOfItsPosition) {
  set(fusion, {{0, 9}, {3, 9}});
  const Attributes plain = getAttrsByStr("5-1440");
  EXPECT_GT(fusionGives(0, 9).at(ATAT_PHYDC_MAX), plain.at(ATAT_PHYDC_MAX)) << "a holy weapon";
  EXPECT_EQ(activePositions(), 1) << "nothing is worn at the other one";
  Attributes alone = fusionGives(0, 9);
  // Position 3 stands at level 9 as well, but the total equals what position 0 gives by itself. A
  // level counts where a piece is worn and adds nothing elsewhere.
  EXPECT_EQ(fusionTotal(), alone);
}

TEST_F(King, AFusionMakesHimAsStrongAsItsPagePromises) {
  constexpr int holyWeapon = 803244, ring = 803229;
  remove(803220);
  alter(*player, [](PracticeCharacter& character) {
    for (int position = 0; position < 4; ++position) {
      give(character, {holyWeapon + position});
      // The entry with the greatest id is taken for the piece just given, which holds as long as
      // give hands out rising ids. Marking it KINGCAST puts the four pieces, 803244 to 803247,
      // into the king's slots.
      character.items.rbegin()->second.btLocation = LocationType::KINGCAST;
    }
    give(character, {fusionMaterial, 100});
    give(character, {ring});
  });
  set(fusion, {{0, 9}, {1, 9}, {2, 8}});
  tellStrength(*player);
  open("EquipFuse");
  // Position 2 goes from 8 to 9 and is paid with material. Position 3 has no level yet and goes to
  // 1, a step that may ask a question first, hence the check for the button below.
  for (const int position : {2, 3}) {  // the last position completes a chain
    tap(*shown("positions")->children()[position]->find("place"));
    const std::string power = dynamic_cast<Label&>(*inPanel("power")).text();
    // Reading starts at the plus sign, which std::stoll accepts, so "+120" becomes 120. Without a
    // plus sign find gives npos and substr throws, which fails the test. Both numbers must be read
    // before grow, as the panel then promises the next step.
    const std::int64_t fighting = hero().nFighting, promised = std::stoll(power.substr(power.find('+')));
    grow();
    if (shown(ok)) tap(ok);
    pass(0.2f);
    EXPECT_EQ(fusion.level(position), position == 2 ? 9 : 1);
    EXPECT_NEAR(hero().nFighting, fighting + promised, 1) << "both are rounded";
  }
}

TEST_F(King, ATapOnAPositionLeadsBackFromTheChains) {
  this->open("EquipFuse");
  const NodeRef positions = shown("positions");
  // The second 1 taps the position that is already chosen. It has to lead back from the chains as
  // well, although the choice itself does not change.
  for (const int position : {0, 1, 1}) {
    tap("连锁属性");
    EXPECT_TRUE(reads("4件激活"));
    tap(*positions->children()[position]->find("place"));
    EXPECT_FALSE(reads("4件激活")) << position;
  }
}

TEST_F(King, AwakeningIsPaidBackWhenAPieceIsSplit) {
  constexpr Tag yes = "yes";
  constexpr Tag pieces = "pieces", act = "awaken", modes = "modes", gain = "gain";
  open("KingWaking");
  const int force = held(awakeningForce), essence = held(awakeningEssence);
  choose(pieces, 0);
  // The piece is followed by its id and looked up anew for each check, because its level, kept in
  // _Parm8, changes with the answers.
  const std::int64_t id = getWakeBagEquips().at(0).i64ItemID;
  const Attributes before = player->attributes;
  for (int level = 1; level <= 2; ++level) {
    const std::int64_t fighting = hero().nFighting, promised = std::stoll(text(gain).substr(text(gain).find('+')));
    const std::int64_t ofPiece = EquipInfo.getEquipAttack(*PackageInfo.getItemBy64id(id));
    tap(act);
    tap(yes);
    pass(0.2f);
    EXPECT_EQ(PackageInfo.getItemBy64id(id)->_Parm8, level);
    EXPECT_EQ(hero().nFighting, fighting + promised) << "he wears it";
    EXPECT_EQ(EquipInfo.getEquipAttack(*PackageInfo.getItemBy64id(id)), ofPiece + promised) << "another one is compared with it";
  }
  EXPECT_NE(player->attributes, before) << "he strikes harder as well";
  EXPECT_LT(held(awakeningForce), force);
  EXPECT_LT(held(awakeningEssence), essence);

  shown(modes)->children()[1]->find("tab button")->tap();
  pass(0.1f);
  choose(pieces, 0);
  // Two awakenings have been paid by now. One split returns the force and essence of both, down to
  // the counts taken at the start, and sets the level to 0; what it costs is ingots.
  const std::int64_t ingots = hero().dwZhuGold;
  tap(act);
  tap(ok);
  pass(0.2f);
  EXPECT_EQ(PackageInfo.getItemBy64id(id)->_Parm8, 0);
  EXPECT_EQ(held(awakeningForce), force);
  EXPECT_EQ(held(awakeningEssence), essence);
  EXPECT_LT(hero().dwZhuGold, ingots);
}

TEST_F(King, ATickSilencesTheQuestionAlsoOfWhoCancels) {
  constexpr Tag box = "box", no = "no";
  open("KingWaking");
  choose(Tag("pieces"), 0);
  const std::int64_t id = getWakeBagEquips().at(0).i64ItemID;
  tap(Tag("awaken"));
  tap(box);
  // The tick is kept although the answer is no. The piece stays at level 0 here, and the next tap
  // awakens it to 1 without a question in between.
  tap(no);
  pass(0.2f);
  EXPECT_EQ(PackageInfo.getItemBy64id(id)->_Parm8, 0);
  tap(Tag("awaken"));
  pass(0.2f);
  EXPECT_EQ(PackageInfo.getItemBy64id(id)->_Parm8, 1);
}

TEST_F(King, AnAwakeningIsRefusedUntilThePositionIsFused) {
  open("KingWaking");
  set(fusion, {});
  choose(Tag("pieces"), 0);
  const std::int64_t id = getWakeBagEquips().at(0).i64ItemID;
  tap(Tag("awaken"));
  tap(ok);
  pass(0.2f);
  EXPECT_TRUE(reads("请先激活该部位的融合"));
  EXPECT_EQ(PackageInfo.getItemBy64id(id)->_Parm8, 0);
}

TEST_F(King, OnlyThePieceThatIsAwakenedIsCelebrated) {
  constexpr Tag yes = "yes";
  open("KingWaking");
  const auto choosePiece = [this](int index) { dynamic_cast<List&>(*shown("pieces")).at(index)->find("item")->tap(); };
  // Piece 1 is looked at first, so no celebration left over from an earlier round can be mistaken
  // for a new one. The other piece is chosen between the yes and the answer, which is when the
  // celebration must be withheld.
  for (const int lookedAt : {1, 0}) {
    choosePiece(0);
    tap(Tag("awaken"));
    tap(yes);
    choosePiece(lookedAt);
    pass(0.2f);
    EXPECT_EQ(static_cast<bool>(shown("source")->childNamed("success")), lookedAt == 0);
  }
}

TEST_F(King, TheLastAwakeningOfAPieceIsCelebratedToo) {
  constexpr Tag yes = "yes";
  reward(*player, {{awakeningEssence, 5000}});
  const std::int64_t id = getWakeBagEquips().at(0).i64ItemID;
  // One level below the highest, a single awakening finishes the piece and it drops out of the
  // list of those that can be awakened. The celebration must not depend on finding it there.
  alter(*player,
        [id](PracticeCharacter& character) { character.items.at(id)._Parm8 = globalValue(Global::highestAwakening) - 1; });
  pass(0.2f);
  open("KingWaking");
  choose(Tag("pieces"), 0);
  tap(Tag("awaken"));
  tap(yes);
  pass(0.2f);
  ASSERT_EQ(std::ranges::count(getWakeBagEquips(), id, &ItemRecord::i64ItemID), 0);
  EXPECT_TRUE(shown("source")->childNamed("success"));
  EXPECT_TRUE(reads("请选择觉醒装备")) << "another tap awakens no other piece";
}

TEST_F(King, WhoIsAskedAboutASplitReadsWhatItCostsNow) {
  constexpr Tag act = "awaken", modes = "modes";
  // Every king piece gets the level, so it does not matter which of them stands first in the list.
  const auto awakenTo = [](int level) {
    alter(*player, [level](PracticeCharacter& character) {
      for (auto& [id, item] : character.items)
        if (kingGrade(item.dwBaseID)) item._Parm8 = level;
    });
    pass(0.1f);
  };
  awakenTo(1);
  open("KingWaking");
  shown(modes)->children()[1]->find("tab button")->tap();
  pass(0.1f);
  choose("pieces", 0);
  tap(act);
  const std::string before = text(dialogText);
  // The split question is open while the level rises from 1 to 2. It stays open and is rewritten
  // with the cost of level 2, so the hero does not agree to an outdated price.
  awakenTo(2);  // a late answer to an earlier request
  EXPECT_NE(text(dialogText), before);
  const ItemRecord piece = getCanSplitEquips().at(0);
  EXPECT_THAT(text(dialogText), testing::HasSubstr(awakeningOf(piece, 2)["拆分消耗元宝"].text()));
}

TEST_F(King, HeAgreesToTheStepThatHeHasReadOf) {
  const auto awakenTo = [](int level) {
    alter(*player, [level](PracticeCharacter& character) {
      for (auto& [id, item] : character.items)
        if (kingGrade(item.dwBaseID)) item._Parm8 = level;
    });
    pass(0.1f);
  };
  // Without pieces to pay with, the step from level 0 would not reach its question.
  alter(*player, [](PracticeCharacter& character) { give(character, {803220, 4}); });
  set(fusion, {{0, 0}});
  open("EquipFuse");
  grow();
  ASSERT_TRUE(reads("进行融合？"));
  set(fusion, {{0, 1}});  // the answer to an earlier request
  EXPECT_FALSE(isOpen("CommonTipBox"));
  findScreen("EquipFuse")->close();

  awakenTo(1);
  open("KingWaking");
  EXPECT_FALSE(shows(Tag("awaken"))) << "no piece is chosen";
  choose("pieces", 0);
  tap(Tag("awaken"));
  ASSERT_TRUE(isOpen("CommonTipBox4"));
  // Unlike the split question, which follows a changed level with a new text, the question about
  // awakening closes, because it was about one particular step.
  awakenTo(2);
  EXPECT_FALSE(isOpen("CommonTipBox4"));
  shown("modes")->children()[1]->find("tab button")->tap();
  pass(0.1f);
  choose("pieces", 0);
  tap(Tag("awaken"));
  ASSERT_TRUE(isOpen("CommonTipBox"));
  // At level 0 there is nothing left to split, so here the split question closes too.
  awakenTo(0);
  EXPECT_FALSE(isOpen("CommonTipBox"));
}

TEST_F(King, ALookAtTheOtherTabKeepsWhatHeHasChosen) {
  open("EquipFuse");
  tap(*shown("positions")->children()[2]->find("place"));
  pass(0.1f);
  // The label of the chosen position stands for the choice. It is compared after two changes of
  // screen, with the chains opened and the split mode entered in between.
  const std::string chosen = dynamic_cast<Label&>(*inPanel("now")).text();
  tap("连锁属性");
  tap("觉醒");
  pass(0.2f);
  ASSERT_TRUE(isOpen("KingWaking"));
  tap("拆分");
  pass(0.2f);
  tap("融合");
  pass(0.2f);
  EXPECT_EQ(dynamic_cast<Label&>(*inPanel("now")).text(), chosen);
  EXPECT_TRUE(reads("4件激活"));
  tap("觉醒");
  pass(0.2f);
  // These are the words of the awakening mode. That none can be read shows that the window came
  // back in the split mode, as he left it.
  EXPECT_FALSE(reads("请选择觉醒装备") || reads("觉醒升级") || reads("觉醒激活"));
}

TEST_F(King, APieceStaysChosenUntilHeChoosesAnother) {
  alter(*player, [](PracticeCharacter& character) { give(character, {803220, 2}); });
  pass(0.1f);
  open("KingWaking");
  ASSERT_GT(getWakeBagEquips().size(), 2u);
  const auto isChosen = [this](int piece) { return dynamic_cast<List&>(*shown("pieces")).at(piece)->find("chosen")->visible(); };
  // Index 1 tells a kept choice from one that has fallen back to the top of the list.
  choose("pieces", 1);
  ASSERT_TRUE(isChosen(1));
  // Each pair names the tab to leave by and the strip to return on: first the modes within the
  // window, then the tabs between the screens. Both strips carry the word for awakening, so it is
  // searched for inside the one given.
  for (const auto& [other, tabs] : {std::pair("拆分", Tag("modes")), {"融合", Tag("tabs")}}) {
    tap(other);
    pass(0.2f);
    tap(*withWords("觉醒", *shown(tabs)));
    pass(0.2f);
    EXPECT_TRUE(isChosen(1)) << other;
  }
}

TEST_F(King, AfterASplitTheNextPieceIsChosen) {
  constexpr Tag act = "awaken", modes = "modes";
  alter(*player, [](PracticeCharacter& character) {
    for (auto& [id, item] : character.items)
      if (kingGrade(item.dwBaseID)) item._Parm8 = 1;
  });
  pass(0.1f);
  open("KingWaking");
  shown(modes)->children()[1]->find("tab button")->tap();
  pass(0.1f);
  ASSERT_GT(getCanSplitEquips().size(), 1u);
  // This is the single choice of the whole test. Each later round relies on the split before it
  // having chosen the next piece, and the count checked at its start shows that exactly one piece
  // was used up. With none left, the button is gone.
  choose("pieces", 0);
  for (std::size_t left = getCanSplitEquips().size(); left > 0; --left) {
    ASSERT_EQ(getCanSplitEquips().size(), left);
    tap(act);
    tap(ok);
    pass(0.2f);
  }
  EXPECT_FALSE(shown(act));
}

TEST_F(King, AnAwakenedPieceIsNoMaterial) {
  constexpr int ofMages = 803221;
  set(fusion, {{0, 0}});
  alter(*player, [](PracticeCharacter& character) {
    for (auto& [id, item] : character.items)
      if (item.dwBaseID == ofMages) item._Parm8 = 1;
  });
  pass(0.1f);
  EXPECT_THAT(fusionItems(0), testing::Not(testing::Contains(one(ofMages).i64ItemID)));
  // The piece is still owned, since one finds it by its base id, but heldOf leaves awakened pieces
  // out. What a cost shows as held thus agrees with what fusionItems offers.
  EXPECT_EQ(heldOf(ofMages), 0);
}

TEST_F(King, ASlotIsUnlockedStageByStageAndThenCast) {
  constexpr Tag stage = "stage";
  // kingCasting keeps three numbers for a slot: its level under the position itself, its unlocking
  // stage under castStages plus the position, and its progress under castProgress plus the
  // position. With the last stage full, one more step unlocks the slot.
  const int total = castingStep(3, ECKUPT_DONE - 1, 0)["总进度值"];
  set(kingCasting, {{castStages + 3, ECKUPT_DONE - 1}, {castProgress + 3, total}});
  PushUI(UI_RoleKingCast(3));
  pass(0.1f);
  EXPECT_EQ(text(stage), "解锁进度：4/4");
  EXPECT_TRUE(reads("升级部位"));
  grow();
  EXPECT_TRUE(isUnlocked(3));
  EXPECT_EQ(text(stage), "铸造等级：0");
  EXPECT_TRUE(reads("铸造进度"));
  grow();
  // The full progress of the unlocking does not carry over. The first casting starts from 0 and
  // leaves 1, while the level stays at 0.
  EXPECT_EQ(kingCasting.level(castProgress + 3), 1);
  EXPECT_EQ(kingCasting.level(3), 0);
}

TEST_F(King, ATapForTheLastCastingPaysForNoneOfAnotherKind) {
  // One point is missing, so a single tap completes this step, and the next one asks for another
  // material.
  const int total = castingStep(3, ECKUPT_DONE, 0)["总进度值"];
  set(kingCasting, {{castStages + 3, ECKUPT_DONE}, {castProgress + 3, total - 1}});
  PushUI(UI_RoleKingCast(3));
  pass(0.1f);
  const int usual = castingOf(3).costs[0].item;
  EXPECT_TRUE(inPanel("act")->touchable());
  grow();
  ASSERT_NE(castingOf(3).costs[0].item, usual);
  // The button is blocked for a moment after the material changes, so a further tap made in haste
  // does not spend the new kind. Two seconds later it works again.
  EXPECT_FALSE(inPanel("act")->touchable());
  pass(2);
  EXPECT_TRUE(inPanel("act")->touchable());
}

TEST_F(King, WhetherHisGoldSufficesForACastingTheServerJudges) {
  const auto leaveNothingOf = [](int item) {
    alter(*player, [item](PracticeCharacter& character) { take(character, {item, static_cast<int>(::held(character, item))}); });
    pass(0.1f);
  };
  const int material = castingOf(0).costs.at(0).item;
  // Gold goes first while the material stays, so the tap gets through and the refusal can be read.
  // Then the material goes too, and the same tap opens the window of that item instead.
  leaveNothingOf(GRT_GOLD);
  ASSERT_EQ(hero().dwGold, 0);
  PushUI(UI_RoleKingCast(0));
  pass(0.1f);
  grow();
  EXPECT_TRUE(reads("金币不足"));
  leaveNothingOf(material);
  grow();
  EXPECT_TRUE(reads(itemName(material))) << "the item's window, with the ways to it";
}

TEST_F(King, CastingBringsMoreOfThePieceInItsSlot) {
  const std::optional<ItemRecord> worn = kingPieceAt(EQUIP_POS_WEAPON);
  ASSERT_TRUE(worn);
  constexpr int before = 1, later = 2;
  const int total = castingStep(EQUIP_POS_WEAPON, ECKUPT_DONE, before)["总进度值"];
  set(kingCasting, {{EQUIP_POS_WEAPON, before}, {castStages + EQUIP_POS_WEAPON, ECKUPT_DONE}, {castProgress, total}});
  tellStrength(*player);
  PushUI(UI_RoleKingCast(EQUIP_POS_WEAPON));
  pass(0.1f);
  const std::string power = dynamic_cast<Label&>(*inPanel("power")).text();
  const std::int64_t fighting = hero().nFighting, promised = std::stoll(power.substr(power.find('+'))),
                     attack = player->attributes[ATAT_PHYDC_MAX];
  grow();
  EXPECT_EQ(kingCasting.level(EQUIP_POS_WEAPON), later);
  EXPECT_NEAR(hero().nFighting, fighting + promised, 2) << "rounded";
  // This is what the level gives by itself. The attack has to rise by more than that, because the
  // casting also strengthens the piece that lies in the slot.
  const std::int64_t ofLevel = kingCasting.gives(0, later).at(ATAT_PHYDC_MAX) - kingCasting.gives(0, before).at(ATAT_PHYDC_MAX);
  EXPECT_GT(player->attributes[ATAT_PHYDC_MAX] - attack, ofLevel) << "with which he strikes, and which the role panel shows";
}

TEST_F(King, AWornPieceThatTheTablesNoLongerHaveGivesNothing) {
  const std::int64_t id = kingPieceAt(EQUIP_POS_WEAPON).value().i64ItemID, fighting = hero().nFighting;
  // The base id is swapped in place, so the piece keeps its id and stays worn. The strength must
  // still be worked out, with this piece adding nothing.
  player->character.items[id].dwBaseID = 1;
  tellStrength(*player);
  pass(0.1f);
  EXPECT_LT(hero().nFighting, fighting);
}

TEST_F(King, TheCastingShowsWhatHeHoldsOfItsMaterialAndTheSlotThatHeChose) {
  constexpr Tag heldOfIt = "held", cast = "cast", king = "king", stage = "stage";
  constexpr Tag ringLock = "lock3";
  PushUI(UI_RoleAttr());
  tap(king);
  tap(ringLock);
  pass(0.1f);
  const std::string ofRing = text(stage);
  EXPECT_EQ(text(heldOfIt), FormatPayNum(static_cast<double>(heldOf(castingOf(EQUIP_POS_RING).costs.at(0).item))));
  findScreen("RoleKingCast")->close();
  // This button names no slot, so the window falls back on the last one chosen, the ring.
  tap(cast);
  pass(0.1f);
  EXPECT_EQ(text(stage), ofRing) << "still the ring";
  findScreen("RoleKingCast")->close();
  // The chosen slot is remembered as long as the role panel lives. After it is closed and opened
  // again, the casting begins at position 0.
  findScreen("RoleAttr")->close();
  PushUI(UI_RoleAttr());
  tap(king);
  tap(cast);
  pass(0.1f);
  EXPECT_EQ(text(stage), "铸造等级：" + std::to_string(kingCasting.level(0)));
}

TEST_F(King, ACastingIsWeighedBeforeItIsDone) {
  constexpr int charm = 804691;
  constexpr Tag items = "pieces", start = "start", chance = "chance", charmSlot = "charm";
  PushUI(UI_KingCastPreview());
  tap(start);
  EXPECT_TRUE(reads("请添加需要铸造的王者装备"));
  const Items offered = getCastingEquips();
  // The offered items stand in the same order as the rows, so an index in one serves for the
  // other. If no charm were offered, the index would lie one past the last row.
  const int charmAt = static_cast<int>(std::ranges::find(offered, charm, &ItemRecord::dwBaseID) - offered.begin());
  const auto take = [&](int index) {
    // The charm can stand far down, so the list is scrolled to its row before that row is tapped.
    dynamic_cast<List&>(*shown(items)).toRow(index);
    pass(0.1f);
    choose(items, index);
  };
  // A charm without a piece changes nothing: the hero is told to add a piece and the chance stays
  // at 30%. It is taken again after the piece and then adds 10, and a tap on its slot removes it
  // and those 10.
  take(charmAt);
  EXPECT_TRUE(reads("请添加需要铸造的装备"));
  EXPECT_EQ(text(chance), "成功率：30%");
  take(0);
  take(charmAt);
  EXPECT_EQ(text(chance), "成功率：40%");
  tap(charmSlot);
  EXPECT_EQ(text(chance), "成功率：30%");
  tap(start);
  EXPECT_TRUE(isOpen("RoleKingCast"));
}

TEST_F(King, UntilItsSlotIsUnlockedAPieceIsWornAmongTheOthers) {
  constexpr int necklace = 803245, wear = 4;
  alter(*player, [](PracticeCharacter& character) { give(character, {necklace}); });
  pass(0.1f);
  ASSERT_FALSE(isUnlocked(EQUIP_POS_NECK));
  const std::int64_t id = one(necklace).i64ItemID;
  // No piece reads as id 0, so an empty place fails the comparison instead of throwing.
  const auto wears = [](const std::optional<ItemRecord>& worn) { return worn ? worn->i64ItemID : 0; };
  set(fusion, {{EQUIP_POS_NECK, 9}});
  // The gain of the position is measured before the necklace is put on, since wearing a holy piece
  // raises it even outside the king's slot.
  const std::int64_t bare = calculateAttackByAttrs(fusionGives(EQUIP_POS_NECK, 9));
  PushUI(UI_equipMain(*PackageInfo.getItemBy64id(id)));
  tap(wear);
  pass(0.2f);
  EXPECT_EQ(wears(EquipInfo.getWearedEquipByPos(EQUIP_POS_NECK)), id);
  EXPECT_FALSE(kingPieceAt(EQUIP_POS_NECK));
  EXPECT_GT(calculateAttackByAttrs(fusionGives(EQUIP_POS_NECK, 9)), bare) << "a holy one";
  EXPECT_EQ(activePositions(), 1);
  const Items offered = getWakeBagEquips();
  EXPECT_TRUE(std::ranges::count(offered, id, &ItemRecord::i64ItemID));

  // When the slot is unlocked, the piece stays in its place. If it is taken off and put on again, it goes into the slot.
  set(kingCasting, {{castStages + EQUIP_POS_NECK, ECKUPT_DONE}});
  EXPECT_EQ(wears(wornKingPiece(EQUIP_POS_NECK)), id);
  PushUI(UI_equipMain(*PackageInfo.getItemBy64id(id)));
  EXPECT_TRUE(reads("卸下"));
  // The button that wears a piece also takes a worn one off. The window is then opened anew with
  // the current record, and the next tap puts the piece into the unlocked slot.
  tap(wear);
  pass(0.2f);
  PushUI(UI_equipMain(*PackageInfo.getItemBy64id(id)));
  tap(wear);
  pass(0.2f);
  EXPECT_EQ(wears(kingPieceAt(EQUIP_POS_NECK)), id);
}

TEST_F(King, TheRolePanelWearsAndInsuresItsPieces) {
  constexpr Tag kings = "king", helmetSlot = "king slot5", showsClothes = "show king clothes", insurance = "insure",
                ringLock = "lock3";
  PushUI(UI_RoleAttr());
  tap(kings);
  pass(0.1f);
  EXPECT_FALSE(kingPieceAt(EQUIP_POS_HEAD));
  tap(helmetSlot);
  pass(0.2f);
  EXPECT_TRUE(kingPieceAt(EQUIP_POS_HEAD));
  tap(insurance);
  shown(helmetSlot)->parent()->find(Tag("frame"))->tap();
  pass(0.1f);
  EXPECT_TRUE(reads("王者圣盔"));
  tap(ok);
  pass(0.2f);
  // King pieces share the set of insured positions with the other equipment, moved up by
  // kingPositions.
  EXPECT_TRUE(InsuredInfo->positions.contains(Insurance::kingPositions + EQUIP_POS_HEAD));
  tap(insurance);
  // The suit comes off first, because the message below is given when no king clothes are worn.
  takeOff(kingPieceAt(EQUIP_POS_SUIT)->i64ItemID);
  pass(0.2f);
  tap(showsClothes);
  EXPECT_TRUE(reads("还未穿戴王者衣服", G_MsgLayer()));
  tap(ringLock);
  EXPECT_TRUE(isOpen("RoleKingCast"));
}

TEST_F(King, BothLooksCanBeSwitchedBeforeTheServerAnswers) {
  for (const bool on : {false, true}) {
    // No time passes between the two switches, so the second is thrown while the first is
    // unanswered. If it were built on the last answered state, it would undo the first.
    for (const UserConfigIndex look : {USERCONFIG_KINGCASTWEAPON, USERCONFIG_KINGCASTCLOTH}) switchConfig(look, on);
    pass(0.2f);
    EXPECT_EQ(isSwitchedOn(USERCONFIG_KINGCASTWEAPON), on);
    EXPECT_EQ(isSwitchedOn(USERCONFIG_KINGCASTCLOTH), on);
  }
}

TEST_F(King, EveryWeaponSoulHasAPieceThatBringsItAliveAsAWhole) {
  constexpr int highest = 7 * levelsOfQuality;
  for (int place = 0; place < soulPlaces; ++place) {
    int alive = 0;
    // The best piece for the place is searched among all in the tables. A position without any
    // piece keeps alive at 0 and fails as well.
    for (const int piece : PackageInfo.getItemsFromDBEquip(static_cast<EquipPos>(soulPositions[place])))
      alive = std::max(alive, soulAlive(place, highest, {{.dwBaseID = piece, .btLocation = LocationType::EQUIP}}));
    EXPECT_EQ(alive, highest) << EquipPosString[soulPositions[place]];
  }
}

TEST_F(King, AWeaponSoulLivesAsFarAsWhatIsWornLetsIt) {
  constexpr Tag refine = "refine1", explanation = "explanation";
  constexpr int alive = 1838;
  const int open = getEuipSoulOpen(0);
  ASSERT_GT(open, 0);
  set(weaponSouls, {{0, open * levelsOfQuality + 3}, {soulPlaces, 0}});
  this->open("EquipSoul_Main");
  EXPECT_EQ(text(alive), "已激活属性：" + std::to_string(open) + "品10阶");
  EXPECT_TRUE(shows(explanation));
  const LevelsOf own = [](FunctionId function) -> const Levels& { return levelsOf(function); };
  EXPECT_EQ(totalOf(weaponSouls, own, 0, EquipInfo.getPlayerWearedEquip()), weaponSouls.gives(0, open * levelsOfQuality))
      << "no more counts";
  EXPECT_TRUE(totalOf(weaponSouls, own, 0, {}).empty());
  set(weaponSouls, {{0, 1}, {soulPlaces, 0}});
  EXPECT_EQ(text(alive), "已激活属性：1品1阶");
  const TableRow next = weaponSouls.next(0);
  const int crystals = held(813001);
  tap(refine);
  pass(0.2f);
  EXPECT_EQ(weaponSouls.level(soulPlaces), soulProgress(next, 1));
  EXPECT_EQ(held(813001), crystals - soulCost(next, 1).needed);
  EXPECT_TRUE(reads("进度+"));
  EXPECT_FALSE(reads("进阶成功"));
  pass(1);
  // The same numbers are told once more after the first message has had time to go. A report
  // without a gain must stay silent.
  tellGrown(*player, weaponSouls);
  pass(0.1f);
  EXPECT_FALSE(reads("进度+")) << "nothing has been gained since";
  set(weaponSouls, {{0, 2}, {soulPlaces, 0}});
  EXPECT_TRUE(reads("进阶成功"));
}

TEST_F(King, ExperienceOfGodSuitsBuysGoods) {
  constexpr Tag goods = "goods", exchange = "exchange";
  constexpr Tag buy = "take";
  PushUI(UI_GhostSuitExp_Exchange());
  const std::int64_t before = heldOf(GRT_SUITEXP);
  const int stones = held(fusionMaterial);
  dynamic_cast<List&>(*shown(goods)).at(0)->find(exchange)->tap();  // the cheapest goods
  pass(0.1f);
  tap(buy);
  pass(0.2f);
  EXPECT_EQ(heldOf(GRT_SUITEXP), before - 100);
  EXPECT_EQ(held(fusionMaterial), stones + 1);
}

struct SharedPieces : Client {
  SharedPieces() {
    // Position 6 has a single level that takes 3 pieces, and each class is given the same piece.
    // The table is written before the world is entered, so the world is built with it.
    writeTable("ronghe",
               "编号,部位,等级,融合属性战,融合属性法,融合属性道,融合消耗战,融合消耗法,融合消耗道,消耗数量\n"
               "1,6,1,5-160,6-160,7-160,803220|803220|803220,803220|803220|803220,803220|803220|803220,3\n");
    enterPracticeWorld();
  }
};

TEST_F(SharedPieces, APieceForEveryClassCountsOnce) {
  constexpr int belt = 6;
  levelsOf(fusion.rules.function) = {{belt, 0}};
  ASSERT_EQ(heldOf(803220), 1);
  // The cost names 803220 three times, once for each class. Counting each mention would turn the
  // one piece held into three and wrongly satisfy the cost.
  EXPECT_EQ(heldOf(fusion.costs(belt).at(0)), 1);
  EXPECT_FALSE(fusion.canGrow(belt)) << "it takes three";
}

// Bases are constructed in the order written, so the slow line is in place before the client of
// King starts.
class KingFarAway : OnSlowLine, public King {};

TEST_F(KingFarAway, EachRefiningTellsItsOwnGain) {
  set(weaponSouls, {{0, 1}, {soulPlaces, 0}});
  open("EquipSoul_Main");
  const TableRow next = weaponSouls.next(0);
  ASSERT_NE(soulProgress(next, 1), soulProgress(next, 2));
  // With one second of delay, taps at 0 and 0.6 are answered at about 1 and 1.6, so the second
  // leaves before the first answer. The messages are read at 1.2 and 1.8, each after its own
  // answer.
  SlowLine::seconds = 1;
  for (const int kind : {1, 2}) {
    tap(nth("refine", kind));
    pass(0.6f);
  }
  for (const int kind : {1, 2}) {
    EXPECT_TRUE(reads("进度+" + std::to_string(soulProgress(next, kind)))) << kind;
    pass(0.6f);
  }
}

struct OtherSouls : Client {
  OtherSouls() {
    // The single row covers quality 1 of place 0. The 250 in its attributes is in hundredths of a
    // percent, shown as 2.50%, and the bar in the last column separates the lines of the rules.
    writeTable("binghun",
               "编号,部位,品质,等级,兵魂名称,进度条总值,战士属性,法师属性,道士属性,部位激活说明\n"
               "1,0,1,1,甲,28,14-250,14-250,14-250,第一行|第二行\n");
    enterPracticeWorld();
  }
};

TEST_F(OtherSouls, MoreQualitiesPercentagesToTheirHundredthAndRulesOfSeveralLinesAreShown) {
  // Place 1 stands eight full qualities high and has no row in this table. The screen must open
  // all the same.
  levelsOf(weaponSouls.rules.function) = {{0, 1}, {1, 8 * levelsOfQuality}};
  PushUI(findScreen("EquipSoul_Main")->openSample());
  pass(0.1f);
  EXPECT_TRUE(reads("2.50%"));
  tap(Tag("rules"));
  EXPECT_TRUE(reads("第一行\n第二行"));
}

}  // namespace
