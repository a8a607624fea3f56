// Fights in the practice world have to follow what the pages promise.
#include <fstream>

#include "base/tables.h"
#include "base/text.h"
#include "beginner.h"
#include "hours.h"
#include "practice/growing.h"
#include "practice/money.h"
#include "practice/strikes.h"
#include "state/at_hand.h"
#include "state/attribute_kinds.h"
#include "state/bosses.h"
#include "state/cultivation.h"
#include "state/demon_hall.h"
#include "state/equipment_suits.h"
#include "state/fighting.h"
#include "state/items.h"
#include "state/quests.h"
#include "state/skills.h"
#include "state/timed_events.h"
#include "world/roles.h"
#include "world/world.h"

namespace {

constexpr int warrior = 0, level = 45;

struct Blows : BeginnersClient {
  // Single blows vary by chance, so the tests compare means of 20,000 of them, which are steady
  // enough for tolerances of a few percent.
  static double mean(const Fighter& by, const Fighter& at, double percent = 100) {
    constexpr int blows = 20'000;
    double sum = 0;
    for (int i = 0; i < blows; ++i) sum += strike(by, at, percent).damage;
    return sum / blows;
  }
  // Returns the mean damage of casts by the hero, against a monster that never hits back and never dies.
  static double meanCast(int skill, int before = 0, float rest = 1, int casts = 120) {
    constexpr int pig = 32212;
    std::int64_t sum = 0;
    const Listening wounds = player->wounds.listen([&sum](int, const Blow& blow) { sum += blow.damage; });
    player->monsterAppears(pig, player->at.cell, 10'000);
    pass(0.2f);
    const std::vector<RoleRef<Role>> all = PlayerPool.getAllMonsterInScreen();
    const auto target = std::ranges::find(all, pig, [](const RoleRef<Role>& role) { return role->crettypeid; });
    for (int i = 0; i < casts; ++i) {
      if (before) {
        castSkill(before, 0, player->at.cell);
        pass(0.1f);
      }
      // The hero is put on the monster's cell before each cast, so distance can't keep a blow from
      // landing.
      player->at.cell = (*target)->logicPos;
      castSkill(skill, (*target)->id, (*target)->logicPos);
      for (float passed = 0; passed < rest; passed += 0.1f) passFrame(0.1f);
    }
    player->monstersLeave(pig);
    return static_cast<double>(sum) / casts;
  }
  static void raiseToTheTop(int skill) {
    while (levelOf(skill) < 10) {
      // Each attempt must raise the level. If pages or gold run out, the assertion leaves the
      // function, where the loop would otherwise never end.
      const int before = levelOf(skill);
      learnSkill(skill);
      pass(0.2f);
      ASSERT_GT(levelOf(skill), before);
    }
  }
  static void wear(int piece, int position) {
    reward(*player, {{piece}});
    pass(0.2f);
    ASSERT_TRUE(wearBest(position));
    pass(0.2f);
  }

  // Returns what the hero gains by slaying a monster.
  static std::int64_t gain(int monster) {
    const auto standing = [&] {
      for (const RoleRef<Role>& role : PlayerPool.getAllMonsterInScreen())
        if (role->crettypeid == monster && role->alive()) return role->id;
      return 0;
    };
    const std::int64_t before = player->character.experience;
    for (const int foe = standing(); foe && standing() == foe;) {
      strikes(heroAsFighter(*player), foe, 1'000'000);
      pass(0.1f);
    }
    return player->character.experience - before;
  }
};

TEST_F(Blows, DoWhatEachFigureOfTheRolePagePromises) {
  begin(warrior, level);
  const Fighter hero = heroAsFighter(*player), foe = usualFighter(1, level, warrior);
  const double dealt = mean(hero, foe), taken = mean(foe, hero);
  // Changes a copy, so each expectation differs from the plain hero in one figure only.
  const auto with = [&](auto change) {
    Fighter changed = hero;
    change(changed);
    return changed;
  };
  EXPECT_NEAR(mean(hero, foe, 250), 2.5 * dealt, 0.1 * dealt);
  EXPECT_NEAR(mean(with([](Fighter& he) { he.attack = {2 * he.attack.least, 2 * he.attack.most}; }), foe), 2 * dealt,
              0.1 * dealt);
  EXPECT_NEAR(mean(with([](Fighter& he) { he.more = 20; }), foe), 1.2 * dealt, 0.04 * dealt);
  // A critical chance of 30 fits a factor of 1.3 if such blows deal double: 0.7 * 1 + 0.3 * 2. In
  // the same way, agility of 30 leaves 0.7 of the damage, as 30 of 100 blows miss.
  EXPECT_NEAR(mean(with([](Fighter& he) { he.critical = 30; }), foe), 1.3 * dealt, 0.04 * dealt);
  EXPECT_NEAR(mean(foe, with([](Fighter& he) { he.less = 20; })), 0.8 * taken, 0.04 * taken);
  EXPECT_NEAR(mean(foe, with([](Fighter& he) { he.agility = 30; })), 0.7 * taken, 0.04 * taken);
  EXPECT_LT(
      mean(foe, with([](Fighter& he) { he.defence[warrior] = {3 * he.defence[warrior].least, 3 * he.defence[warrior].most}; })),
      0.8 * taken);
}

TEST_F(Blows, OfAHeroWithTheFirePatternAreSometimesFuryStrikes) {
  constexpr int plainBlow = 101001, fire = 3, highest = 14;
  begin(warrior, level);
  // Returns the hardest of 2000 blows that aren't critical, since critical ones would hide the
  // fury strikes. The hero is read at each call, so the second call sees the pattern that has been
  // raised in between.
  const auto hardest = [foe = usualFighter(1, level, warrior)] {
    int damage = 0;
    for (int i = 0; i < 2000; ++i)
      if (const auto blow = blowOf(*player, {.skill = plainBlow, .target = foe.role}, foe, player->at.cell); !blow->critical)
        damage = std::max(damage, blow->damage);
    return damage;
  };
  const int usual = hardest();
  levelsOf(*player, battlePatterns)[fire] = highest;
  EXPECT_NEAR(hardest(), 2.5 * usual, 0.2 * usual);
}

// An operator's bosses may stand above the highest level of heroes.
TEST_F(Blows, ABossWhoseLevelNoHeroReachesBringsNoMoreThanOthers) {
  constexpr int highest = 90, archdemon = 30378;
  // Writes the table of experience without the levels above 90. This has to happen before `begin`,
  // so that the world starts with the shortened table.
  std::ifstream shipped(RESOURCES "/tables/exp.csv");
  std::string lines;
  for (std::string line; std::getline(shipped, line);)
    if (Split(line, ",")[1] <= highest) lines += line + "\n";
  writeTable("exp", lines);
  begin(warrior, level);
  ASSERT_GT(mydb_monster_tbl[archdemon]["Level"], highest);
  player->monsterAppears(archdemon, player->at.cell, 1);
  pass(0.2f);
  EXPECT_LT(gain(archdemon), experienceWanted(player->character));
  EXPECT_EQ(player->character.level, level);
}

TEST_F(Blows, GrowWithWhatThePlayerRaisesAndWears) {
  constexpr int plainBlow = 10100, page = 801031, sword = 901005;
  begin(warrior, 95);
  reward(*player, {{page, 1000}, {gold, 100'000'000}});
  const double atFirst = meanCast(plainBlow);
  ASSERT_GT(atFirst, 0);
  raiseToTheTop(plainBlow);
  const double raised = meanCast(plainBlow);
  // The ratio is about 1.83. Both means come from the same hero in the same clothes, so only the
  // skill's level can make the difference.
  EXPECT_NEAR(raised / atFirst, 198. / 108, 0.15) << "as the skill's words promise";

  const auto attack = [] { return PlayerPool.getHero()->nMaxPhyAtt; };
  const double before = attack();
  wear(sword, EQUIP_POS_WEAPON);
  ASSERT_GT(attack(), 1.5 * before);
  const double sharpness = 1.14;  // the sword's luck, accuracy and critical hits add to its attack
  // The blows have to grow as the attack does, times the sharpness: a sword that doubled the
  // attack should give 1.14 * 2 = 2.28.
  EXPECT_NEAR(meanCast(plainBlow) / raised, sharpness * attack() / before, 0.4);
}

TEST_F(Blows, GrowWithTheBonusForPositionsThatAreEnhancedAlike) {
  constexpr int taoist = 2, step = 10;
  begin(taoist, 33);
  pass(5);  // by then he has his first mount, which makes him stronger, too
  alter(*player, [](PracticeCharacter& character) {
    character.gold = 100'000;
    for (int position = EQUIP_POS_WEAPON; position <= EQUIP_POS_SHOES; ++position) character.enhanced[position] = step;
    // The weapon stays one step behind at 9 while the other positions are at 10. The single step
    // below then completes the set, and the bonus comes together with that step.
    --character.enhanced[EQUIP_POS_WEAPON];
  });
  pass(0.2f);
  // A reference to the live record, so its figures change with the step. Life, attack and power
  // are copied beforehand for the comparison.
  const HeroRecord& hero = *PlayerPool.getHero();
  const double life = hero.dwMaxHP, attack = hero.nMaxDaoAtt;
  const std::int64_t power = hero.nFighting;
  intensifyPosition(EQUIP_POS_WEAPON);
  pass(0.2f);
  // The gain has two parts, the bonus for the whole body and the weapon's own step. Life is
  // compared with the bonus alone, attack and fight power with both.
  Attributes bonus = bodyBonus(bodySteps(step).reached, taoist), ofWeapon = EquipInfo.getIntensifyAttrs(EQUIP_POS_WEAPON, 1);
  ASSERT_GT(bonus[ATAT_HP], 0);
  EXPECT_EQ(hero.dwMaxHP, life + bonus[ATAT_HP]);
  EXPECT_EQ(hero.nMaxDaoAtt, attack + bonus[ATAT_DAODC_MAX] + ofWeapon[ATAT_DAODC_MAX]);
  EXPECT_EQ(hero.nFighting, power + calculateAttackByAttrs(bonus) + calculateAttackByAttrs(ofWeapon));
}

TEST_F(Blows, HurtLessThroughARobeAndABlessing) {
  constexpr int goldenBell = 10900, page = 801031, robe = 902005;
  begin(warrior, 95);
  reward(*player, {{page, 1000}, {gold, 100'000'000}});
  const Fighter foe = usualFighter(1, 95, warrior);
  // Reads the hero anew at each call, so the same expression measures him bare, robed and blessed.
  const auto taken = [&] { return mean(foe, heroAsFighter(*player)); };
  const double bare = taken();
  wear(robe, EQUIP_POS_SUIT);
  const double robed = taken();
  EXPECT_LT(robed, 0.92 * bare);
  if (!levelOf(goldenBell)) {
    learnSkill(goldenBell);
    pass(0.2f);
  }
  raiseToTheTop(goldenBell);
  castSkill(goldenBell, 0, player->at.cell);
  pass(1);
  // The two reductions are added before they are applied: 70 of 100 are left instead of 98, and 70
  // / 98 is about 0.71.
  EXPECT_NEAR(taken() / robed, (100. - 2 - 28) / (100 - 2), 0.03) << "the robe takes 2 % of a blow, the skill promises 28 % more";
}

TEST_F(Blows, ABossIsAFightForAnEqualAndNoTrifleForTheMightiest) {
  constexpr int wolfKing = 30301, field = 1004;
  begin(warrior);
  player->takenTo(field, {11, 12});
  pass(0.1f);
  arrive();
  // Returns how long the hero needs to slay the boss, with the usual attributes of his level and
  // the upper end of his attack multiplied by `strength`. A fight that takes more than 90 seconds
  // fails.
  const auto lasts = [=](int level, int strength) {
    player->character.level = level;
    Attributes his = usualAttributes(level, warrior);
    his[ATAT_PHYDC_MAX] *= strength;
    player->restore(player->hero.dwmaxhp(), 0);
    player->monsterAppears(wolfKing, player->at.cell, 1);
    setAutoFight(true, wolfKing);
    const double begins = runTime();
    bool slain = false;
    const Listening slays = player->slays.listen([&](int monster) { slain |= monster == wolfKing; });
    // The attributes are set again at each check, because the world would otherwise replace them
    // with those of his real equipment.
    EXPECT_TRUE(soon(90, [&] {
      player->attributes = his;  // whatever he gets meanwhile
      return slain;
    })) << level;
    return runTime() - begins;
  };
  for (const int level : {20, 35}) {
    const double equal = lasts(level, 1), mighty = lasts(level, 8);
    // An equal needs 20 to 60 seconds. If he takes 40, the mighty one has to stay between 8 and
    // 30, although eight times the attack would by plain division end the fight after 5.
    EXPECT_NEAR(equal, 40, 20) << level;
    EXPECT_GT(mighty, 8) << level;
    EXPECT_LT(mighty, 0.75 * equal) << level;
  }
}

TEST_F(Blows, OutOfHidingAreStronger) {
  constexpr int taoist = 2, charm = 30100, hiding = 30700;
  begin(taoist, 60);
  if (!levelOf(hiding)) {
    reward(*player, {{801031, 10}, {gold, 1'000'000}});
    learnSkill(hiding);
    pass(0.2f);
  }
  // Each of the 60 measured charms follows a cast of the hiding skill and is followed by 16
  // seconds of rest. The plain charms use the defaults, 120 casts with one second each.
  EXPECT_NEAR(meanCast(charm, hiding, 16, 60) / meanCast(charm), 1.72, 0.25);
}

// Foes, other players and required fight powers all follow one curve. The hero has to keep up with it.
TEST_F(Blows, HeroesWhoFollowTheirQuestsAreAsStrongAsIsUsual) {
  begin(warrior);
  for (const int reached : {30, 50, 70, 85, 105}) {
    SCOPED_TRACE(reached);
    alter(*player, [reached](PracticeCharacter& character) {
      for (const TableRow quest : mydb_questinfo_tbl) {
        const int needs = quest["任务所需等级|dwLvNeed"];
        // Takes the quests from his present level up to just below the next one, so 30 is followed
        // by 30 to 49 and no reward is given twice. The level may only be raised after this loop,
        // which still compares with the old one.
        if (questType(quest.key()) != QuestType_MAINLINE || needs < character.level || needs >= reached) continue;
        for (const auto& [item, count] : questRewards(quest.key(), character.job))
          if (item != GRT_EXP) give(character, {item, count});
      }
      character.level = reached;
    });
    pass(0.3f);
    for (int position = EQUIP_POS_WEAPON; position <= EQUIP_POS_SHOES; ++position) {
      wearBest(position);
      pass(0.2f);
    }
    EXPECT_NEAR(double(PlayerPool.getHero()->nFighting) / double(usualPower(reached)), 1, 0.2);
  }
}

TEST_F(Blows, APlaceAsksForTheFightPowerThatItTakes) {
  // Allows 0.9 to 3.1 times the usual power of the level: where 1000 is usual, a place may ask for
  // more than 900 and less than 3100.
  const auto isFair = [](double asked, int level) {
    return asked > 0.9 * double(usualPower(level)) && asked < 3.1 * double(usualPower(level));
  };
  for (const TableRow floor : Table("zhenyaota")) EXPECT_TRUE(isFair(floor["推荐战力"], floor["进入等级"])) << floor.key();
  for (const TableRow room : Table("bosshuanjing"))
    EXPECT_TRUE(isFair(room["进入所需战力"], mydb_boss_tbl[room["BOSSid"]]["BOSS等级|BossLevel"])) << room.key();
  for (const int boss : demonBosses) {
    const TableRow row = mydb_boss_tbl[boss];
    EXPECT_TRUE(isFair(mydb_mapinfo_tbl[row["所在地图|boss_map_id"]]["进入战力"], row["BOSS等级|BossLevel"])) << boss;
  }
}

TEST_F(Blows, WhoeverAnEventSendsIsNoStrongerThanTheHero) {
  begin(warrior, level);
  // The clock has to be at the event's hour before the hero asks to take part.
  useHourOf(tEquipEnvoy);
  send_msg_21_1(tEquipEnvoy);
  pass(8);
  const std::vector<RoleRef<Role>> foes = PlayerPool.getAllMonsterInScreen();
  ASSERT_FALSE(foes.empty());
  for (const RoleRef<Role>& foe : foes) EXPECT_LE(foe->dwLevel, level) << foe->fullname;
}

TEST_F(Blows, ANoblesBlessingAndTheHoursOfTrainingBringWhatTheyPromise) {
  constexpr int pheasant = 10041, field = 1004;
  begin(warrior, level);
  player->takenTo(field, {11, 12});
  pass(1);
  const std::int64_t before = gain(pheasant);
  ASSERT_GT(before, 0);
  player->character.vip = 1;
  pass(1);
  // The calculation stays in whole numbers and rounds down, so 15 becomes 16.
  EXPECT_EQ(gain(pheasant), before * 110 / 100);
  useHourOf(OA_EXPDouble);
  // The two bonuses are added, not multiplied: 100 + 10 + 100 makes 210 percent, where doubling
  // the noble's 110 would give 220.
  EXPECT_EQ(gain(pheasant), before * 210 / 100);
}

}  // namespace
