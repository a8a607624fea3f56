// Whatever the player raises, learns or wears has to be felt: each attribute by itself, and the words of each passive.
#include "practice/effects.h"

#include "base/messages.h"
#include "base/tables.h"
#include "base/text.h"
#include "beginner.h"
#include "engine/files.h"
#include "practice/growing.h"
#include "practice/skills.h"
#include "practice/spoils.h"
#include "practice/strikes.h"
#include "proto/dungeons.pb.h"
#include "proto/equipment.pb.h"
#include "proto/fight.pb.h"
#include "state/attribute_kinds.h"
#include "state/companions.h"
#include "state/king_forging.h"
#include "state/known_items.h"
#include "state/peak.h"
#include "state/potions.h"
#include "state/skills.h"
#include "world/roles.h"

namespace {

// Checks that whatever strengthens the hero is felt in his blows, his health, his finds or his
// learning. A map joins each attribute to a measure, a function whose number grows when the
// attribute helps; one test raises the attributes singly and compares the measure before and
// after. The same map tells which promises in the words of passives count as felt. Other tests
// compare his fighting power or exact sums. Changes to his items and levels reach his attributes
// through tellStrength, so it has to run before they are read.
constexpr int warrior = 0, level = 85, plainBlow = 10100;

struct Effects : BeginnersClient {
 protected:
  // One level below the hero, and a boss if he is a monster, so the same foe also shows what helps
  // against weaker ones and against bosses.
  static Fighter foe(int job, bool isMonster) {
    Fighter foe = usualFighter(1, level - 1, job);
    foe.isMonster = foe.isBoss = isMonster;
    return foe;
  }
  // Single blows vary by chance, and the average of 20,000 makes small gains visible. The fighters
  // are constant, so nobody is worn down meanwhile.
  static double mean(const Fighter& by, const Fighter& at) {
    constexpr int blows = 20'000;
    double sum = 0;
    for (int i = 0; i < blows; ++i) sum += strike(by, at, 100).damage;
    return sum / blows;
  }
  // Turns damage into a number that grows with protection: averages of 100, 150 and 250 add up to
  // 500 and give 2000, while a sum of 400 gives 2500. Foes of all three jobs strike, so a defence
  // against just one of them shows as well.
  static double spared(bool byMonsters) {
    double taken = 0;
    for (const int job : {0, 1, 2}) taken += mean(foe(job, byMonsters), heroAsFighter(*player));
    return 1e6 / taken;
  }
  static double heals(double left, float after) {
    // Restores the difference to the wanted health, which is negative if he has more: with 1000 of
    // 1000 and a share of 0.4, it is -600.
    player->restore(static_cast<int>(left * player->hero.dwmaxhp()) - player->hero.nnowhp(), 0);
    pass(after);
    const int before = player->hero.nnowhp();
    pass(4);
    return player->hero.nnowhp() - before;
  }

  // What gets better with each attribute. All are as high as possible for a strong hero.
  static double life() { return PlayerPool.getHero()->dwMaxHP; }
  static double mana() { return PlayerPool.getHero()->dwMaxMP; }
  static double hitsMonsters() { return mean(heroAsFighter(*player), foe(warrior, true)); }
  static double hitsPlayers() { return mean(heroAsFighter(*player), foe(warrior, false)); }
  static double sparedByMonsters() { return spared(true); }
  static double sparedByPlayers() { return spared(false); }
  // Strikes no blow, but reads the percentage of one skill as this player has it.
  static double rages() { return percentOf(*player, skill_table_index(11900, 1).key()); }
  // Chances are small, so the finds of 10,000 tries are added up.
  static double finds() {
    int things = 0;
    for (int i = 0; i < 10'000; ++i) things += thingsOf(*player, 1);
    return things;
  }
  static double findsGold() { return static_cast<double>(goldOf(*player, 1000)); }
  static double learns() { return experienceOf(*player, 10041, 20); }
  // Casts whenever the skill is ready during 600 frames of a tenth, a minute in all. With a
  // cool-down of about a second, that makes some 60 blows.
  static double strikesOften() {
    int blows = 0;
    for (int tenths = 0; tenths < 600; ++tenths) {
      if (knownSkill(plainBlow)->coolDown() == 0) {
        castSkill(plainBlow, 0, player->at.cell);
        ++blows;
      }
      passFrame(0.1f);
    }
    return blows;
  }
  // Waits 11 seconds at 40 % of his health before it counts. The measure below starts at 10 % and
  // counts at once, so each sees the healing it is meant for.
  static double recovers() { return heals(0.4, 11); }
  static double recoversInNeed() { return heals(0.1, 0); }
  // How many of a hundred deadly blows he survives.
  static double survives() {
    int lives = 0;
    for (int blows = 0; blows < 100; ++blows) {
      // Full health before each blow, so that every one of the hundred is a trial of its own.
      player->restore(player->hero.dwmaxhp(), 0);
      strikeHero(*player, {foe(warrior, true), "猛兽"}, 1'000'000);
      lives += player->hero.nnowhp() > 0;
    }
    // The last blow may have killed him, and the next measure needs him alive.
    player->restore(player->hero.dwmaxhp(), 0);
    // Lies between 1 and 101, so the value to compare with is never zero.
    return 1 + lives;
  }

  using Measure = double (*)();
  // An attribute that a passive may promise needs an entry here, or the test of the words fails.
  // Keys below the numbers of skills are attributes; skills themselves need none.
  static const std::map<int, Measure>& measures() {
    static const std::map<int, Measure> all{
        {ATAT_ATTACKSPEED, strikesOften},
        {ATAT_MP, mana},
        {ATAT_HP, life},
        {ATAT_PHYDC_MAX, hitsMonsters},
        {ATAT_PHYDEF_MAX, sparedByMonsters},
        {ATAT_MAGICDEF_MAX, sparedByMonsters},
        {ATAT_DAODEF_MAX, sparedByMonsters},
        {ATAT_NICE, hitsMonsters},
        {ATAT_JUCK, sparedByMonsters},
        {ATAT_BIGHIT, hitsMonsters},
        {ATAT_BIGHITDAMAGE, hitsMonsters},
        {ATAT_RENXING, sparedByMonsters},
        {ATAT_CRITICALWARD, sparedByMonsters},
        {ATAT_DAMAGEUPMONSTER, hitsMonsters},
        {ATAT_DAMAGEUP, hitsMonsters},
        {ATAT_DAMAGEDOWN, sparedByMonsters},
        {ATAT_REAL, hitsMonsters},
        {ATAT_ANGERDAMAGE, rages},
        {ATAT_LUCK, hitsMonsters},
        {ATAT_WARD, sparedByMonsters},
        {ATAT_PK_DAMAGEUP, hitsPlayers},
        {ATAT_EXPERIENCE, learns},
        {ATAT_GOLD, findsGold},
        {ATAT_LOOT, finds},
        {ATAT_PK_DAMAGEDOWN, sparedByPlayers},
        {ATAT_PVE_DAMAGEDOWN, sparedByMonsters},
        {ATAT_SHURAGUARD, sparedByMonsters},
        {ATAT_PHYPENETRATE, hitsMonsters},
        {ATAT_PHYPENETRATEPERCENT, hitsMonsters},
        {ATAT_HOLYWARD, sparedByMonsters},
        {ATAT_HOLYLUCK, hitsMonsters},
        {ATAT_PENETRATEDEF, sparedByMonsters},
        {ATAT_EPPAT_WEISHE, hitsMonsters},
        {ATAT_EPPAT_PHY_ATTACK_MAX, hitsMonsters},
        {ATAT_EPPAT_PHY_DEFENSE_MAX, sparedByMonsters},
        {ATAT_EPPAT_MAGIC_DEFENSE_MAX, sparedByMonsters},
        {ATAT_EPPAT_DAO_DEFENSE_MAX, sparedByMonsters},
        {ATAT_EPPAT_DAMAGEUP, hitsMonsters},
        {ATAT_EPPAT_REDUCEDAMAGE, sparedByMonsters},
        {ATAT_EPPAT_PVP_DAMAGEUP, hitsPlayers},
        {ATAT_EPPAT_PVP_REDUCEDAMAGE, sparedByPlayers},
        {ATAT_PHY_DAMAGEDOWN, sparedByMonsters},
        {ATAT_MAGIC_DAMAGEDOWN, sparedByMonsters},
        {ATAT_DAO_DAMAGEDOWN, sparedByMonsters},
        {ATAT_RATIO, finds},
        {ATAT_DAODAO_QIEGE, hitsMonsters},
        {shareOfLife, life},
        {shareOfDefence, sparedByMonsters},
        {piercing, hitsMonsters},
        {againstBosses, hitsMonsters},
        {againstWeaker, hitsMonsters},
        {recovery, recovers},
        {recoveryInNeed, recoversInNeed},
        {lastStand, survives},
    };
    return all;
  }
};

// Washing saves any attribute, so each can be raised by itself.
TEST_F(Effects, EachAttributeIsFeltInWhatItsWordsPromise) {
  begin(warrior, level);
  pass(5);
  for (const PotionKind kind : potionKinds) choosePotion(kind, 0);  // they would heal him as well
  // Replaces all that was washed before, so nothing of the previous attribute is left when the
  // next one is tried.
  const auto has = [](const std::map<int, int>& washed) {
    player->character.grown[washedPositions] = washed;
    tellStrength(*player);
    pass(0.2f);
  };
  const std::pair usual{1000 + ATAT_BIGHIT, 3000};  // without critical blows, nothing that strengthens them would show
  for (const auto& [attribute, measure] : measures()) {
    const bool isRate = attribute > 100 || needShowPercent(attribute),
               isRare = attribute == ATAT_HOLYWARD || attribute == ATAT_HOLYLUCK;
    // The first case that fits decides, so luck and ward get their 5 before the large amount for
    // plain numbers can apply. Rates are in hundredths of a percent: 2000 means 20 %, 300 means 3
    // % and 10,000 means 100 %.
    const int more = attribute == ATAT_LUCK || attribute == ATAT_WARD       ? 5
                     : isRare || attribute == lastStand || !isRate          ? 10'000
                     : attribute == recovery || attribute == recoveryInNeed ? 300
                                                                            : 2000;
    // Measured anew for each attribute, with the critical blows already there, so both sides
    // differ in one thing only.
    has({usual});
    const double before = measure();
    // The two keys start at 1000 and 2000, so the usual value and the added one stay apart even
    // when the attribute is the critical blow itself.
    has({usual, {2000 + attribute, more}});
    const double after = measure();
    // Asks for more than 0.4 % of gain, for instance above 1004 after 1000, so that a tiny wobble
    // of the averages doesn't pass for an effect.
    EXPECT_GT(after, 1.004 * before) << attribute << " " << AffixexToAttrTypeStr[attribute];
  }
}

// What the hero wears and learns may add up to more than 100 %.
TEST_F(Effects, NothingThatWouldDecideEachFightGetsCertain) {
  begin(warrior, level);
  constexpr int certain = 30'000;
  // Has to be counted before the attributes change, as it is what the raised speed is compared
  // with.
  const double casts = strikesOften();
  // 30,000 stands for 300 %. It is written straight into the attributes, so no gear or lesson has
  // to add up to it.
  player->attributes[lastStand] = player->attributes[ATAT_ATTACKSPEED] = player->attributes[ATAT_JUCK] = certain;
  // As the measure adds one, at most 93 of the hundred deadly blows may be survived.
  EXPECT_LT(survives(), 95);
  EXPECT_LT(strikesOften(), 3 * casts);
  int hits = 0;
  for (int blows = 0; blows < 100; ++blows) hits += strike(foe(warrior, true), heroAsFighter(*player), 100).damage > 0;
  EXPECT_GT(hits, 20);
}

TEST_F(Effects, WhatARequestChangesIsFeltAtOnce) {
  begin(warrior, level);
  // Time passes before the first look, so that preparations are settled and only the request lies
  // between the two readings. The test never calls tellStrength here: the answer to the request
  // has to raise the power by itself.
  const auto feels = [](const char* what, const auto& request) {
    pass(0.2f);
    const std::int64_t before = PlayerPool.getHero()->nFighting;
    send(request);
    pass(0.2f);
    EXPECT_GT(PlayerPool.getHero()->nFighting, before) << what;
  };
  // Puts the affix next to the place where it would count, and the request to save it has to make
  // it felt.
  levelsOf(*player, kingForging)[affixPlace(0, 0) + 1] = 1;
  equipment::KingForge affix;
  affix.set_opttype(EKDOT_SAVE);
  feels("an affix", affix);

  dungeons::SetPeakSeal seal;
  seal.set_skillid(sealsOf(warrior)[0]["技能ID"]);
  seal.set_sealid(sealsOf(warrior)[0]["符印ID"]);
  feels("a seal", seal);

  constexpr int speed = 101;
  levelsOf(*player, partner)[0] = 10;
  // The price is read from the table, so the reward below covers it even if the table changes.
  const Cost price = costOf(huobanskill_tbl_index(speed, 1)["升级消耗"]);
  reward(*player, {{price.item, price.needed}, {items::skillPage, 999}, {GRT_GOLD, 1'000'000'000}});
  equipment::PartnerSkill learning;
  learning.set_skillid(speed);
  feels("the partner's skill", learning);

  fight::LearnSkill skill;
  skill.set_nid(plainBlow);
  feels("a level of a skill", skill);
}

TEST_F(Effects, TheWordsOfEachPassiveNameSomethingThatIsFelt) {
  begin(warrior, level);
  // Each text has to yield exactly one promise. It must be positive and either concern a skill,
  // numbered from 10,000, or an attribute that has a measure above.
  const auto check = [](std::string_view words, std::string_view where) {
    const Attributes promised = promisedBy(words);
    EXPECT_EQ(promised.size(), 1u) << where << ": " << words;
    constexpr int firstSkill = 10'000;
    for (const auto& [attribute, value] : promised)
      EXPECT_TRUE(value > 0 && (attribute >= firstSkill || measures().contains(attribute))) << where << ": " << words;
  };
  for (const TableRow row : mydb_skill_tbl)  // passive skills don't cool down
    if (row["技能冷却时间|CoolDownTime"] < 1 && row["技能编号|nSkillID"] < 90'000) check(row["技能文字说明ID|DescID"], "skill");
  for (const TableRow row : mydb_huobanskill_tbl) check(row["技能描述"], "partner");
  for (const TableRow row : mydb_duanzaoskill_tbl) check(row["描述"], "affix");
  for (const int job : {0, 1, 2})
    for (const TableRow& seal : sealsOf(job)) check(seal["符印1描述"], "seal");
  for (const TableRow row : Table("tujian")) check(row["特殊属性描述"], "card");
  // Most tables are read whole, but here an empty cell is skipped, as an item needn't have special
  // words.
  for (const TableRow row : mydb_item_base_tbl)
    if (const Cell words = row["特殊效果描述|specialeffects"]) check(words, "treasure");
}

TEST_F(Effects, ASkillWithoutANameStandsInNoWords) {
  const std::string skills = readFile("tables/skill.csv").value();
  // Empties the name of one skill in a copy that is laid over the tables. An empty name is
  // contained in any text, so a plain search would find this skill in every sentence.
  write("tables/skill.csv", StringReplace(skills, ",穿心刺,", ",,"));
  addUpdates(folder);
  // 10 % becomes 1000, and nothing else may be in the result.
  EXPECT_EQ(promisedBy("受到的伤害降低10%"), (Attributes{{ATAT_DAMAGEDOWN, 1000}}));
}

TEST_F(Effects, ThePeaksDefenceWardsOffItsOwnSchool) {
  begin(warrior, level);
  for (const int job : {0, 1, 2}) {
    // Relies on the three defences following each other in the order of the jobs, so that adding
    // the job picks the right one.
    player->attributes[ATAT_EPPAT_PHY_DEFENSE_MAX + job] = 2000;
    // Taken while the defence is there. It is erased below, so the fighter built in the comparison
    // is the one without it.
    const Fighter hero = heroAsFighter(*player);
    player->attributes.erase(ATAT_EPPAT_PHY_DEFENSE_MAX + job);
    // Of the nine pairs, only the three with the same school may lower the damage by more than a
    // tenth.
    for (const int school : {0, 1, 2})
      EXPECT_EQ(mean(foe(school, true), hero) < 0.9 * mean(foe(school, true), heroAsFighter(*player)), school == job) << job;
  }
}

// "3件：生命+8100", "6件：全部防御+1080".
TEST_F(Effects, ASuitOfGearGivesWhatItSays) {
  begin(warrior, level);
  // Subtracts what he had and what the piece itself gives, so the rest is the suit's: from 50,000
  // to 60,100 with a piece of 2000 leaves 8100. Pieces stay on, so the order of the calls below
  // counts them up.
  const auto brings = [](int piece, int attribute) {
    const std::int64_t before = player->attributes[attribute];
    player->character.items[piece] = {.i64ItemID = piece, .dwBaseID = piece, .btLocation = LocationType::MOUNT};
    tellStrength(*player);
    return player->attributes[attribute] - before - EquipInfo.attributesOf(player->character.items[piece])[attribute];
  };
  EXPECT_EQ(brings(906003, ATAT_HP), 0);
  EXPECT_EQ(brings(906103, ATAT_HP), 0);
  // The third piece completes the first bonus, and the sixth the one for defence; those between
  // bring nothing beyond themselves.
  EXPECT_EQ(brings(906203, ATAT_HP), 8100);
  EXPECT_EQ(brings(906303, ATAT_DAODEF_MAX), 0);
  EXPECT_EQ(brings(906403, ATAT_DAODEF_MAX), 0);
  EXPECT_EQ(brings(906503, ATAT_DAODEF_MAX), 1080);
}

TEST_F(Effects, PassivesReachTheHeroFromWhereverTheyCome) {
  begin(warrior, level);
  // Returns the gain of one attribute and also requires more fighting power. The changes aren't
  // undone, so later ones build on them.
  const auto felt = [](int attribute, auto change) {
    const double before = player->has(attribute);
    const std::int64_t power = player->hero.nfighting();
    change();
    tellStrength(*player);
    EXPECT_GT(player->hero.nfighting(), power) << attribute;
    return player->has(attribute) - before;
  };
  EXPECT_DOUBLE_EQ(felt(ATAT_DAMAGEDOWN,
                        [] {
                          for (const int position : {0, 1}) levelsOf(*player, kingForging)[affixPlace(position, 0)] = 1;
                        }),
                   3)
      << "the same affix counts once";
  EXPECT_DOUBLE_EQ(felt(ATAT_BIGHITDAMAGE,
                        [] {
                          levelsOf(*player, partner)[skillPlace] = 112;
                          levelsOf(*player, partner)[skillLevelPlace] = 1;
                        }),
                   6);
  EXPECT_DOUBLE_EQ(felt(10800, [] { levelsOf(*player, peakAwakening)[0] = 4; }), 2);
  EXPECT_DOUBLE_EQ(felt(ATAT_HP, [] { player->character.grown["wardrobe"] = {{704001, 2}, {704101, 1}}; }), 1600);
  EXPECT_DOUBLE_EQ(felt(10500, [] { player->character.grown["seals"][10500] = 1; }), 15);
  // The seal set just above still holds and adds 15 %: a blow of 200 % in the table becomes one of
  // 230 %.
  EXPECT_DOUBLE_EQ(percentOf(*player, 105001), 1.15 * percentOf(105001));
}

}  // namespace
