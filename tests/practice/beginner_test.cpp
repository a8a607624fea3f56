// A new character begins at level 1, and the main quest leads him to every feature that opens.
#include "beginner.h"
#include "base/server_clock.h"
#include "practice/growing.h"
#include "practice/quest_targets.h"
#include "practice/recharges.h"
#include "proto/logic.pb.h"
#include "state/achievements.h"
#include "state/activities.h"
#include "state/at_hand.h"
#include "state/battle_pass.h"
#include "state/bosses.h"
#include "state/companions.h"
#include "state/contests.h"
#include "state/cultivation.h"
#include "state/daily_dungeons.h"
#include "state/daily_times.h"
#include "state/dragon_veins.h"
#include "state/dungeons.h"
#include "state/fighting.h"
#include "state/function_gate.h"
#include "state/generators.h"
#include "state/growing.h"
#include "state/guild_bosses.h"
#include "state/quests.h"
#include "state/shop.h"
#include "state/skills.h"
#include "state/talents.h"
#include "state/vip.h"
#include "state/welfare.h"

namespace {

// The argument of `begin` is the hero's class, as in the tests that go through classes 0 to 2, and
// not his level.
struct Beginner : BeginnersClient {
  Beginner() { begin(1); }

  static void pays(int yuan) { paymentWanted({.payId = 2, .yuan = yuan}), pass(0.5f); }
  static void passDays(int days) { useTestClock(static_cast<double>(server.time()) + days * 24 * 60 * 60), pass(6); }
  // Asks for the activity's current state and returns a copy, so a later answer doesn't change
  // what a test holds. The detail is dereferenced unchecked: the activity must be one that the
  // server tells about.
  static ActivityDetailRecord told(int activity) {
    send_msg_28_59(menuOf(activity), activity);
    pass(0.2f);
    return *ActivityInfo->detail(activity);
  }
  // Returns which rewards of an activity he can claim now, and claims them.
  static unsigned claims(int activity) {
    const unsigned can = told(activity).canAwardBit;
    for (int entry = 0; entry < 32; ++entry)
      if (can >> entry & 1) {
        send_msg_28_18(activity, entry + 1);
        pass(0.2f);
      }
    return can;
  }
};

TEST_F(Beginner, BeginsEachFeatureWithWhatItsQuestGives) {
  for (const auto& [id, function, count] : questTargets) {
    const TableRow quest = mydb_questinfo_tbl[id];
    if (questTargetType(id) != reachLevel) continue;
    // He gets the gold and items of this quest on top of an empty purse, so a feature can't be
    // paid for with gold left over from earlier quests. Experience is set to half a level and the
    // quest's own is left out, which keeps him at the quest's level.
    alter(*player, [&](PracticeCharacter& character) {
      character.level = quest["任务所需等级|dwLvNeed"];
      character.gold = 0;
      character.experience = experienceWanted(character) / 2;
      for (const auto& [item, count] : questRewards(quest.key(), character.job))
        if (item != GRT_EXP) give(character, {item, static_cast<int>(count)});
    });
    pass(0.1f);
    EXPECT_TRUE(FunctionOpen.GetbOpenByFunctionId(FunctionId{function})) << quest["任务名称|questname"];
    // Only features that open with this quest's function are checked, and those without a cost are
    // skipped because no gift is needed for them.
    for (const Growing* feature : everyGrowing()) {
      if (feature->rules.function != function || feature->costs().empty()) continue;
      EXPECT_TRUE(feature->canGrow()) << quest["任务名称|questname"];
    }
  }
}

TEST_F(Beginner, OwnsWhatABeginnerHas) {
  EXPECT_EQ(player->character.items.size(), 3u) << "a weapon, clothes and potions";
  for (const PackageType kind : {PackageType::Bag, PackageType::WareHouse})
    EXPECT_EQ(PackageInfo.getNextExpansion(kind).ingots, 50) << "the first and cheapest";
  EXPECT_EQ(WelfareInfo->waiting(welfareType::login), 1) << "it is his first day";
  for (const TableRow row : mydb_chengjiu_tbl) EXPECT_FALSE(achievements->isMet(row)) << row["成就内容"];
  EXPECT_EQ(DragonWarfareInfo->curlevel, 0);
  EXPECT_LT(VipInfo->vipExp, 60) << "what the first VIP level takes";
  askForGenerators();
  pass(0.2f);
  for (const GeneratorRecord& generator : *generators) EXPECT_EQ(generator.level, 1);
}

TEST_F(Beginner, IsVipOnceHeHasGainedWhatItTakesAlsoBeforeAnUpdate) {
  PracticeCharacter& character = player->character;
  // The experience is set to just what the first VIP level takes while the sum of payments is
  // emptied. Coming back must derive the level from the experience alone.
  character.grown["vip experience"][0] = 60;  // earlier versions didn't add it to what had been paid
  character.grown["recharged in all"].clear();
  comeBackAt(1);
  EXPECT_EQ(PlayerPool.getHero()->VIPLevel, 1);
}

TEST_F(Beginner, GetsBackThePointsThatATalentCostBeforeAnUpdate) {
  comeBackAt(90);  // a quest has brought a point
  // The saved state has one point earned and none left, with the second talent at level 2. After
  // his return the earned points must have risen to 2, and one point must be free again.
  levelsOf(*player, godWeapon) = {{0, 10}, {1, 2}, {pointsEarned, 1}};
  player->character.resources[GRT_TALENTPOINT] = 0;
  comeBackAt(1);
  EXPECT_EQ(godWeapon.level(pointsEarned), 2);
  EXPECT_EQ(heldOf(GRT_TALENTPOINT), 1) << "the second level only costs books now";
}

TEST_F(Beginner, HasDoneWhatHeHasOnceDone) {
  constexpr int firsts = 15, gold = 10;
  // Looks an achievement up by its kind and subtype. A pair that isn't in the table counts as not
  // met, so a wrong number in the list below fails the test.
  const auto isMet = [](int kind, int subType) {
    for (const TableRow row : mydb_chengjiu_tbl)
      if (row["类型"] == kind && row["子类型|Index"] == subType) return achievements->isMet(row);
    return false;
  };
  alter(*player, [](PracticeCharacter& character) {
    character.gold += 1'000'000;
    character.guild.id = character.mount = 1;
  });
  pass(1.2f);
  // Everything that met the conditions is taken away again. The pause before this is what lets the
  // world notice them, and without it there would be nothing to remember.
  alter(*player, [](PracticeCharacter& character) { character.gold = character.guild.id = character.mount = 0; });
  pass(1.2f);
  for (const auto& [kind, subType] : {std::pair(firsts, 1), std::pair(firsts, 3), std::pair(gold, 1)})
    EXPECT_TRUE(isMet(kind, subType)) << kind << ": " << subType;
  // Subtype 2 is the counterpart: it shows that the achievements above weren't simply all marked
  // as met.
  EXPECT_FALSE(isMet(firsts, 2)) << "he has never worn a medal";
}

TEST_F(Beginner, IsRewardedByActivitiesForWhatHeHasDoneHimself) {
  const auto offers = [](int activity) {
    send_msg_28_59(menuOf(activity), activity);
    pass(0.2f);
    return std::ranges::any_of(g_OprateCellData(*ActivityInfo->detail(activity)), &ActivityCellRecord::can);
  };
  constexpr int wealthOfAll = 558, spentIngots = 403, usedPills = 405, firstDays = 160, pill = 808001, wildBoss = 30211;
  constexpr int activities[] = {wealthOfAll, spentIngots, usedPills, firstDays};
  // None of the four may offer anything beforehand, or the checks at the end would prove nothing
  // about what he does in between.
  for (const int activity : activities) EXPECT_FALSE(offers(activity)) << activity;
  rechargedToday(player->character) = 60;
  // He gets exactly what he spends next, so the expense succeeds only if both the ingots and the
  // pills are there.
  alter(*player, [](PracticeCharacter& character) { give(character, {GRT_YB, 200}), give(character, {pill, 10}); });
  EXPECT_TRUE(spend(*player, {{GRT_YB, 200}, {pill, 10}}));
  for (int boss = 0; boss < 3; ++boss) player->slays(wildBoss);
  pass(1.2f);
  // This has to come before `offers`, which asks the server itself. Here the dot must have come
  // from what the server sends unasked.
  EXPECT_TRUE(ActivityInfo->hasDot(usedPills)) << "he is told";
  for (const int activity : activities) EXPECT_TRUE(offers(activity)) << activity;
}

TEST_F(Beginner, IsRewardedForTheDaysAndTheMonthInWhichHeHasPaid) {
  constexpr int rebates = 602, month = 1602;  // on his first day, the third day of the rebates
  EXPECT_EQ(told(rebates).canAwardBit, 0b00000u);
  pays(30);
  // Bit 2 is the third day. A day without payment leaves the mask alone, and the next payment, on
  // the fourth day, adds bit 3, which gives 0b01100.
  EXPECT_EQ(told(rebates).canAwardBit, 0b00100u);
  passDays(1);
  EXPECT_EQ(told(rebates).canAwardBit, 0b00100u) << "it waits for him";
  pays(30);
  EXPECT_EQ(told(rebates).canAwardBit, 0b01100u);
  passDays(15);
  // The two payments of 30 make 60 yuan, which the month counts as 600. One day later the sum must
  // start from zero.
  EXPECT_EQ(told(month).dbindexvalue, 600) << "on its last day";
  passDays(1);
  EXPECT_EQ(told(month).dbindexvalue, 0);
}

TEST_F(Beginner, IsRewardedForDaysWithoutAGapInWhichHeHasPaid) {
  constexpr int series = 503;
  pays(30);
  // Two days on, a whole day lies between the payments. The first one no longer counts, so the
  // series starts again at 1 and only bit 0 is set. The payment on the very next day makes it 2.
  passDays(2);
  pays(30);
  EXPECT_EQ(told(series).canAwardBit, 0b00001u);
  passDays(1);
  pays(30);
  EXPECT_EQ(told(series).canAwardBit, 0b00011u);
  EXPECT_EQ(told(series).dbindexvalue, 2);
}

TEST_F(Beginner, IsRewardedAgainOnlyForAnotherPaymentOrExpense) {
  constexpr int payments = 506, expenses = 554;
  pays(50);
  // A payment of 50 reaches the first two entries, and asking again brings nothing. The further 10
  // must bring back the first entry only, although the sum is now 60: what has been rewarded isn't
  // counted again.
  EXPECT_EQ(claims(payments), 0b0011u);
  EXPECT_EQ(claims(payments), 0b0000u);
  pays(10);
  EXPECT_EQ(claims(payments), 0b0001u);

  // The reward covers both expenses of 5000. The first one earns all five entries, the second only
  // the fifth, so entries don't all return with each further expense.
  reward(*player, {{GRT_YB, 10'000}});
  EXPECT_TRUE(spend(*player, {{GRT_YB, 5000}}));
  EXPECT_EQ(claims(expenses), 0b11111u);
  EXPECT_EQ(claims(expenses), 0b00000u);
  EXPECT_TRUE(spend(*player, {{GRT_YB, 5000}}));
  EXPECT_EQ(claims(expenses), 0b10000u);
}

TEST_F(Beginner, GetsThePacksFromHisOwnAnniversaryOnForNothing) {
  constexpr int anniversary = 905;
  // The ingots are there so that a price would show: they must still be 1000 after both claims.
  reward(*player, {{GRT_YB, 1000}});
  EXPECT_EQ(claims(anniversary), 0b100000u) << "there is no pack for this year";
  logic::HeroRecord older;
  older.set_rolecreatetime(1'710'000'000);
  player->alters(older);
  // With the earlier date of creation, bit 4 is on offer instead of bit 5. Bit 5 was claimed above
  // and mustn't appear a second time.
  EXPECT_EQ(claims(anniversary), 0b010000u) << "he has had the last one";
  EXPECT_EQ(held(player->character, GRT_YB), 1000);
}

TEST_F(Beginner, IsRewardedForPillsThatHeTakesFromHisBag) {
  constexpr int usedPills = 406, pill = 809802, wanted = 10;
  reward(*player, {{pill, wanted}});
  pass(0.2f);
  const Items goods = PackageInfo.getBagGoodsList();
  // Using an item takes the number of the single piece in the bag, not its kind, so it is looked
  // up by kind first. The result of the search is dereferenced at once and relies on the pause
  // above, during which the reward reaches the client's bag.
  PackageInfo.useItem(std::ranges::find(goods, pill, &ItemRecord::dwBaseID)->i64ItemID, wanted);
  pass(1.2f);
  EXPECT_TRUE(ActivityInfo->hasDot(usedPills));
}

// For example, he gets no rewards of arenas and seasons in which he hasn't fought.
TEST_F(Beginner, FindsNothingTheNextDayThatHeHasntEarned) {
  constexpr int days = 8, everythingIsOpen = 100;
  // Level 100 opens the features first, and the pause lets whatever comes with that arrive. Only
  // then are the belongings noted, so that the comparison covers nothing but the days that pass.
  alter(*player, [](PracticeCharacter& character) { character.level = everythingIsOpen; });
  pass(1.2f);
  // The tuple holds copies, not references. Otherwise the belongings would be compared with
  // themselves.
  const auto belongings = [] {
    const PracticeCharacter& character = player->character;
    return std::tuple(character.items.size(), character.gold, character.ingots, character.experience, character.resources);
  };
  const auto before = belongings();
  useTestClock(static_cast<double>(server.time()) + days * 24 * 60 * 60);
  pass(3);
  EXPECT_EQ(belongings(), before);
  EXPECT_FALSE(OneVOneInfo->bPrize);
}

TEST_F(Beginner, IsCalledToNoMatchAndNoGuildBossBeforeHeMayTakePart) {
  // A reference to the client's live list, so the same name shows no invitation at level 1 and one
  // after he has reached the level for matches.
  const std::vector<ThreeVersusRecord::Invitation>& invitations = ThreeVersusInfo->allInviteTeams;
  pass(200);
  EXPECT_TRUE(invitations.empty());
  EXPECT_EQ(GuildBossInfo->openedBy, 0);
  alter(*player,
        [](PracticeCharacter& character) { character.level = FunctionOpen.GetFunctionOpenLevel(features::threeVersus); });
  pass(100);
  EXPECT_EQ(invitations.size(), 1u);
  EXPECT_NE(GuildBossInfo->openedBy, 0);
}

TEST_F(Beginner, IsLedOnByHisMainQuestWhateverItOpens) {
  EXPECT_EQ(PlayerPool.getHero()->dwLevel, 1);
  tap(Tag("automatic"));
  // He has up to 25 minutes of game time, checked once a minute, and the loop ends as soon as he
  // reaches level 12.
  for (int minute = 0; minute < 25 && PlayerPool.getHero()->dwLevel < 12; ++minute) pass(60);
  EXPECT_GE(PlayerPool.getHero()->dwLevel, 12);
}

// Completes one quest after the other. Returns the main quests in their order.
class Storyteller {
 public:
  explicit Storyteller(std::function<void()> answered) : answered(std::move(answered)) {}
  // Goes on as long as the first quest in the client's list is a main quest. The list is a
  // reference that changes with each quest handed in, which is why `answered` has to let enough
  // time pass for the next one to arrive. The bound on `told` ends the loop if a quest keeps
  // coming back.
  std::vector<int> tellAll() {
    std::vector<int> told;
    const std::vector<QuestRecord>& quests = MissionInfo->quests;
    while (!quests.empty() && questType(quests.front().nID) == QuestType_MAINLINE && told.size() <= mydb_questinfo_tbl.size()) {
      const int quest = told.emplace_back(quests.front().nID);
      checkIsPossible(quest);
      // The order matters: the quest is accepted, then its target is met, and only then is it
      // handed in.
      sendMsg_9_5(quest, QT_GET, Role());
      fulfil(quest);
      sendMsg_9_5(quest, QT_FINISH, Role());
      answered();
    }
    return told;
  }
  static int levelOf(int quest) { return mydb_questinfo_tbl[quest]["任务所需等级|dwLvNeed"]; }

 private:
  // The hero must already have the level of the quest and, if it sends him to a stage, that of the
  // stage: with a quest for level 10 and a stage for level 12 he needs 12. Quests whose target is
  // a level are exempt, since reaching it is the task itself.
  static void checkIsPossible(int quest) {
    const int level = player->character.level;
    const int stageLevel = questTargetType(quest) == clearStage ? mydb_pinsinfo_tbl[targetOf(quest).what]["挑战等级"] : 0;
    EXPECT_TRUE(questTargetType(quest) == reachLevel || std::max(levelOf(quest), stageLevel) <= level) << quest;
  }
  // Writes the result of a quest straight into the character instead of playing it. The wait comes
  // first so that the acceptance has been dealt with before the counts are set. The level is only
  // ever raised, which keeps a hero who starts above the quest's level as he is.
  void fulfil(int quest) {
    answered();
    PracticeCharacter& character = player->character;
    character.level = std::max(character.level, levelOf(quest));
    if (questTargetType(quest) == clearStage) character.stages[targetOf(quest).what] = 0;
    character.hunted[quest] = targetOf(quest).count;
  }
  std::function<void()> answered;
};

TEST_F(Beginner, IsToldEveryMainQuestOnceHeCanDoIt) {
  const std::vector<int> told = Storyteller([] { pass(0.2f); }).tellAll();
  for (const TableRow quest : mydb_questinfo_tbl)
    EXPECT_EQ(std::ranges::count(told, quest.key()), questType(quest.key()) == QuestType_MAINLINE) << quest.key();
  // Levels may stay equal from one quest to the next but not fall, or an easier quest would have
  // waited behind a harder one.
  for (std::size_t i = 1; i < told.size(); ++i)
    EXPECT_LE(Storyteller::levelOf(told[i - 1]), Storyteller::levelOf(told[i]))
        << told[i] << " is told too late: he wasn't up to it";
}

TEST_F(Client, WhoHasComeRichIsToldTheFirstTaleAndThenWhatIsAboveHisLevel) {
  enterPracticeWorld();
  // Noted before the quests are told, because the storyteller raises the character's level on the
  // way.
  const int level = player->character.level;
  const std::vector<int> told = Storyteller([] { pass(0.2f); }).tellAll();
  // Seven quests are split off below, so a shorter list has to end the test here.
  ASSERT_GT(told.size(), 7u);
  EXPECT_THAT(std::vector(told.begin(), told.begin() + 7), testing::ElementsAre(1, 2, 3, 4, 5, 6, 7));
  for (const int quest : std::vector(told.begin() + 7, told.end()))
    EXPECT_GT(mydb_questinfo_tbl[quest]["任务所需等级|dwLvNeed"], level) << quest;
}

TEST_F(Beginner, FindsABossOfHisLevelAsSoonAsTheirPageOpens) {
  const int level = FunctionOpen.GetFunctionOpenLevel(features::bosses);
  bool found = false;
  for (const TableRow boss : mydb_boss_tbl) found |= bossLevel(boss.key()) <= level;
  EXPECT_TRUE(found);
}

TEST_F(Beginner, ClimbsTheTowerAnewAsOftenAsItsPagePromises) {
  // Pairs of VIP level and resets. The steps are at 1, 6 and 11, and level 5 shows that nothing is
  // added just before a step.
  for (const auto& [vip, resets] : {std::pair(0, 0), std::pair(1, 1), std::pair(5, 1), std::pair(6, 2), std::pair(11, 3)}) {
    alter(*player, [vip](PracticeCharacter& character) { character.vip = vip; });
    pass(1.1f);
    EXPECT_EQ((*VIP_RightTimes)[VIP_RIGHT::VR_TTTCOPY6_TIME].nMaxTimes, resets) << "VIP" << vip;
  }
  // The VIP level goes back to 0, which brings no reset, so the one expected below can only come
  // from the month card.
  alter(*player, [](PracticeCharacter& character) { character.vip = 0; });
  player->hero.set_monthcardleftdays(30);
  pass(1.1f);
  EXPECT_EQ((*VIP_RightTimes)[VIP_RIGHT::VR_TTTCOPY6_TIME].nMaxTimes, 1) << "with a month card";
}

// For features that grow by what a dungeon brings each day.
TEST_F(Beginner, GrowsByAFewStepsForARunThroughADailyDungeon) {
  constexpr int fewest = 3, most = 8;
  for (const auto& [feature, prize] : {std::pair(&innerPower, 701015), {&fightSoul, 809001}}) {
    // First adds up what all waves of the dungeon bring of this prize, then spends it level by
    // level. A level counts only if its cost is fully covered: 100 pieces against costs of 30, 30
    // and 50 leave 70, 40 and -10, which makes two levels.
    std::int64_t left = 0;
    for (const TableRow wave : mydb_dayins_tbl)
      if (wave["奖励类型"] == prize) left += wave["奖励数值"].integer();
    Levels levels;
    // The bound on the level ends the loop for a feature whose cost doesn't include the prize. It
    // stops at 10, above `most`, so the test fails instead of running on.
    while (left >= 0 && levels[0] <= most + 1) {
      for (const Cost& cost : feature->costs(levels, 0))
        if (cost.item == prize) left -= cost.needed;
      if (left >= 0) ++levels[0];
    }
    EXPECT_GE(levels[0], fewest) << itemName(prize);
    EXPECT_LE(levels[0], most) << itemName(prize);
  }
}

TEST_F(Beginner, MeetsFoesOfTheLevelOfAStage) {
  for (const int stage : {1012, 2011}) {
    const int level = mydb_pinsinfo_tbl[stage]["挑战等级"];
    alter(*player, [&](PracticeCharacter& character) {
      // He is five levels above the stage, so foes that took their level from him instead of the
      // stage would be noticed. All stages with lower numbers are entered as cleared before he
      // asks for this one.
      character.level = level + 5;
      for (const TableRow before : mydb_pinsinfo_tbl)
        if (before.key() < stage) character.stages[before.key()] = 0;
    });
    SendMsg_2_91(stage);
    pass(6);
    ASSERT_EQ(player->instance, mydb_pinsinfo_tbl[stage]["挂接副本"]);
    const std::vector<RoleRef<Role>> foes = PlayerPool.getAllMonsterInScreen();
    ASSERT_FALSE(foes.empty()) << stage;
    for (const RoleRef<Role>& foe : foes) EXPECT_EQ(foe->dwLevel, level) << foe->fullname;
    send_msg_7_35();
    pass(2);
  }
}

// A hero with everything that his quests have given him up to a level.
struct Hunter : BeginnersClient {
 protected:
  // Gives the rewards of the main quests above his former level, up to and including the new one.
  // Growing to 5 and then to 35 therefore gives those of levels 6 to 35 the second time, and
  // nothing twice. Clothes, veins and skills come afterwards because they draw on these rewards.
  static void grow(int level) {
    alter(*player, [level](PracticeCharacter& character) {
      const int before = std::exchange(character.level, level);
      for (const TableRow quest : mydb_questinfo_tbl)
        if (const int needed = quest["任务所需等级|dwLvNeed"];
            questType(quest.key()) == QuestType_MAINLINE && needed > before && needed <= level)
          for (const auto& [item, count] : questRewards(quest.key(), character.job))
            if (item != GRT_EXP) give(character, {item, static_cast<int>(count)});
    });
    pass(0.2f);
    for (int position = EQUIP_POS_WEAPON; position <= EQUIP_POS_SHOES; ++position) {
      wearBest(position);
      pass(0.1f);
    }
    // Opens one vein after the other until an attempt changes nothing. Starting from -1 guarantees
    // a first attempt, and the pause in the loop's head lets the answer arrive before the count is
    // compared.
    for (int before = -1; before != player->character.dragonVeins; pass(0.1f)) {
      before = player->character.dragonVeins;
      openNextVein();
    }
    for (const int skill : skillsOf(player->character.job)) {
      learnSkill(skill);
      pass(0.1f);
    }
    // Comes last, when clothes, veins and skills have raised his highest life and mana.
    player->restore(player->hero.dwmaxhp(), player->hero.dwmaxmp());
  }
  // Hunts until the time is over, the hero is dead, or, with `untilItFalls`, one of these monsters has fallen.
  static void hunt(int monster, float seconds, bool untilItFalls = false) {
    int slain = 0;
    // Has to live until the hunt is over, because it does the counting. Other kinds of monsters
    // that fall meanwhile don't count.
    const Listening counting = player->slays.listen([&](int row) { slain += row == monster; });
    const TableRow row = mydb_monster_tbl[monster];
    player->takenTo(row["MapID"], {row["PointX"], row["PointY"]});
    pass(2);
    setAutoFight(true);
    for (float passed = 0; passed < seconds && lives() && !(untilItFalls && slain); passed += 0.5f) pass(0.5f);
    // Holds both ways: a hero who lives must have slain at least one of these monsters, and one
    // who has died must have slain none.
    EXPECT_EQ(slain > 0, lives()) << shownName(row["MonsterName"]);
  }
  static bool lives() { return player->hero.nnowhp() > 0; }
};

struct HunterOfEachClass : Hunter, testing::WithParamInterface<int> {};
INSTANTIATE_TEST_SUITE_P(Classes, HunterOfEachClass, testing::Values(0, 1, 2));

TEST_P(HunterOfEachClass, LivesAmongMonstersOfHisLevelAndBeatsTheirBoss) {
  // A boss of 0 means that there is none to fight at this level. The same hero goes through all
  // three grounds, so each `grow` builds on the one before.
  const struct {
    int level, monster, boss;
  } grounds[] = {{5, 10043, 0}, {35, 10082, 30211}, {98, 20801, 30201}};
  begin(GetParam());
  for (const auto& [level, monster, boss] : grounds) {
    grow(level);
    hunt(monster, 60);
    EXPECT_TRUE(lives()) << level;
    if (boss) hunt(boss, 90, true);
    EXPECT_TRUE(lives()) << level;
  }
}

TEST_F(Hunter, FallsWhereMonstersAreFarAboveHim) {
  constexpr int level = 5, ofLevelTwentyFive = 20103;
  begin(0);
  grow(level);
  // The check inside `hunt` applies here as well: he must fall without having slain a single one.
  hunt(ofLevelTwentyFive, 60);
  EXPECT_FALSE(lives());
}

}  // namespace
