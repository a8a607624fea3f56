// Rewards of the practice world are worth the effort at any level, and agree with what the pages show.
#include <algorithm>
#include <functional>

#include "base/globals.h"
#include "base/messages.h"
#include "base/tables.h"
#include "base/text.h"
#include "beginner.h"
#include "hunting.h"
#include "practice/bosses.h"
#include "practice/finds.h"
#include "practice/reward_lists.h"
#include "practice/spoils.h"
#include "practice/today.h"
#include "proto/dungeons.pb.h"
#include "proto/quests.pb.h"
#include "state/activities.h"
#include "state/activity_types.h"
#include "state/boss_travel.h"
#include "state/break_sky.h"
#include "state/daily_dungeons.h"
#include "state/daily_missions.h"
#include "state/dungeons.h"
#include "state/gains.h"
#include "state/goals.h"
#include "state/items.h"
#include "state/known_items.h"
#include "state/pavilion.h"
#include "state/quests.h"
#include "state/recharge_maps.h"
#include "state/shop.h"

namespace {

// Puts the hero of the practice world at chosen levels, lets him finish tasks, sweeps, quests,
// chests and bosses, and measures what he gets. Some tests only compare tables with one another;
// the others change player->character, send the message that a player's click would send, call
// pass so that the answer can arrive, and then read the character again. risen expresses gains in
// levels, so one bound can serve beginners and veterans alike. The character is shared by all
// steps of a test, so loops restore what they measure, mostly through comeTo, before the next
// round.
class Rewards : public BeginnersClient {
 protected:
  Rewards() { begin(0); }

  // Experience starts from zero so that risen(level) counts only what comes afterwards. Items,
  // stamina and the daily records stay as they were; a test that repeats a day has to reset them
  // itself.
  static void comeTo(int level) {
    alter(*player, [level](PracticeCharacter& character) {
      character.level = level;
      character.experience = 0;
      for (const TableRow page : Table("mingwen")) character.grown["inscriptions"][page.key()] = 1;  // some levels depend on it
    });
  }
  // Returns how many levels the hero has gained, including the part of the next one.
  static double risen(int from) {
    const PracticeCharacter& character = player->character;
    // The experience left over is divided by what the present level wants, not the starting one. A
    // hero who began at 12 and stands at 14 with a quarter of the next level has risen 14 - 12 +
    // 0.25 = 2.25.
    return character.level - from + double(character.experience) / double(experienceWanted(character));
  }
  static void finishTasks() {
    for (const TableRow task : mydb_dailyactivity_tbl) {
      // The level is read anew for each task, so a reward that lifts the hero can open a task
      // further down the table in the same walk.
      if (task["活动开启等级|dwLevel"] > player->character.level) continue;
      // Writes the wanted count straight into today's record instead of doing the activity; the
      // message after it then asks for the reward.
      doneToday(player->character, "daily tasks")[task.key()] = task["活动目标数目|dwDoneVal"];
      send_msg_9_7(task.key());
      pass(0.1f);
    }
  }
  static void sweepStages() {
    constexpr int first = 1011;
    // The stage has to be among the hero's stages before the sweep names it. Twice ten times makes
    // 20 runs for a day.
    player->character.stages[first] = 0;
    for (int runs = 0; runs < 2; ++runs) {
      dungeons::Sweep sweep;
      sweep.set_onlyid(first);
      sweep.set_times(10);
      send(sweep);
      pass(0.1f);
    }
  }
  static void sweepExperience() {
    // Marks the dungeon as cleared once, since the hero of these tests has never fought in it.
    player->character.grown["cleared dungeons"][DTT_EXP] = 1;
    for (int runs = 0; runs < 2; ++runs) {
      send_msg_20_101(DTT_EXP, true);
      pass(0.1f);
    }
  }
};

// Compares what the tables promise for a single time, in levels. The levels of beginners are short.
TEST_F(Rewards, NoSourceIsTooMuchOrNothingAtAnyLevel) {
  const Table rings("huanshirenwu"), ridgeRings("kuafu_huanshirenwu"), dungeons("ball"), hours("lixianguaji");
  // Integer division picks the rows: level 12 reads ring row 12 / 5 + 1 = 3, level 70 reads ridge
  // row 0 / 10 + 1 = 1 and level 250 ridge row 180 / 10 + 1 = 19. 720 gains in an hour mean one
  // every five seconds.
  constexpr int levelsPerRing = 5, levelsPerRidgeRing = 10, firstOfRidge = 70, unitsOfDungeon = 380'000, gainsInAnHour = 720;
  constexpr double highestBonus = 1.84;
  const auto ofLevel = [](int level, const char* column) { return exp_table_index(level, 0)[column].number(); };
  // brings returns plain experience, while least and most are shares of a level. Both bounds are
  // exclusive, so a least of 0 still demands that the source brings something. Only the ridge
  // starts later than level 12, because its row number would be wrong below 70.
  const struct {
    const char* name;
    std::function<double(int level)> brings;
    double least, most;
    int from = 12;
  } sources[] = {
      {"daily task", [&](int level) { return ofLevel(level, "每日任务经验奖励|DailyExp"); }, 0.024, 0.101},
      {"story stage", [&](int level) { return ofLevel(level, "剧情副本经验"); }, 0.018, 0.076},
      {"ring", [&](int level) { return rings[level / levelsPerRing + 1]["经验奖励"].number(); }, 0.024, 0.21},
      {"ring of the ridge",
       [&](int level) { return ridgeRings[(level - firstOfRidge) / levelsPerRidgeRing + 1]["经验奖励"].number(); }, 0.024, 0.21,
       firstOfRidge},
      {"experience dungeon", [&](int level) { return unitsOfDungeon * dungeons[level]["每日副本额外数值"].number(); }, 0.14,
       0.61},
      {"full bead", [&](int level) { return dungeons[level]["经验上限"].number(); }, 0, 0.21},
      {"hour of standing", [&](int level) { return gainsInAnHour * ofLevel(level, "泡点经验"); }, 0, 0.11},
      {"hour away",
       [&](int level) {
         // A row with 100 experience every 60 seconds would give 3600 / 60 * 100 * 1.84 = 11040 an
         // hour. The highest bonus is included so that the upper bound holds for the luckiest hero
         // too.
         return 3600 / hours[level]["获取经验间隔时间"].number() * hours[level]["获取经验"].number() * highestBonus;
       },
       0, 0.101},
  };
  for (const auto& source : sources)
    for (int level = source.from; level <= 250; ++level) {
      // Turns experience into a share of the level: 5 where the level needs 100 is 0.05, which a
      // daily task may bring, since it lies between 0.024 and 0.101.
      const double levels = source.brings(level) / ofLevel(level, "升级所需经验|i64NeedExp");
      EXPECT_GT(levels, source.least) << source.name << " at " << level;
      EXPECT_LT(levels, source.most) << source.name << " at " << level;
    }
}

// In minutes of hunting. At high levels, a quest takes hours.
TEST_F(Rewards, GoldKeepsUpWithTheHunt) {
  // Gold is measured by what hunting yields at the same level: 600 gold where a minute brings 200
  // are worth three minutes.
  const auto minutes = [](int level, double gold) { return gold / goldOfAMinute(level); };
  for (const TableRow floor : Table("zhenyaota")) {
    const double worth = minutes(floor["进入等级"], floor["金币奖励"].number());
    EXPECT_TRUE(worth > 0.2 && worth < 3) << "floor " << floor.key() << ": " << worth;
  }
  for (const TableRow away : Table("lixianguaji")) {
    const double worth = minutes(away.key(), 3600 / away["获取金币间隔时间"].number() * away["获取金币"].number());
    // Rows below level 12 are exempt. From there on, an hour away must be worth more than one
    // minute of hunting and less than three.
    EXPECT_TRUE(away.key() < 12 || (worth > 1 && worth < 3)) << "an hour away at " << away.key() << ": " << worth;
  }
  for (const TableRow quest : mydb_questinfo_tbl) {
    const int level = quest["任务所需等级|dwLvNeed"];
    // A quest may want level 0, for which the gold of level 1 is taken. There is only an upper
    // limit, 30 minutes below level 150 and 240 from there on, so quests without gold pass.
    EXPECT_LT(minutes(std::max(level, 1), quest["任务奖励金钱数量|ngoldnum"].number()), level < 150 ? 30 : 240)
        << "quest " << quest.key();
  }
}

TEST_F(Rewards, ADaysRoundIsWorthALevel) {
  for (const int level : {30, 45, 70, 90, 105, 150, 250}) {
    comeTo(level);
    // comeTo leaves stamina alone, so each level begins with that of a new character instead of
    // what the previous round has left.
    player->character.stamina = PracticeCharacter().stamina;
    // Daily records are recognised by the end of their name. Only their contents are cleared, not
    // the entries themselves, so the loop over the map stays valid.
    for (auto& [name, done] : player->character.grown)
      if (name.ends_with(" today")) done.clear();
    finishTasks();
    sweepStages();
    // Of the levels listed, only 30 has to reach a whole level without the experience dungeon.
    if (level >= 40) sweepExperience();
    EXPECT_GE(risen(level), 1) << level;
  }
}

TEST_F(Rewards, NoneTakesABeginnerOutOfHisStory) {
  constexpr int level = 12, monsters = 101;
  comeTo(level);
  // These kills fill the count for the goal. The second comeTo then discards the experience they
  // brought, so that the check below sees the goal's reward alone.
  for (int slain = 0; slain < 300; ++slain) player->slays(30001);
  comeTo(level);
  claimGoal(monsters);
  pass(0.1f);
  EXPECT_LT(risen(level), 1);
  // The hero isn't set back between rings. Each one is compared with his state just before it, so
  // a ring that takes him from 2.3 to 3.2 passes, though he has crossed a level.
  for (int rings = 0; rings < 14; ++rings) {
    const double before = risen(level);
    give(player->character, {802401, 1});
    send(quest::FinishRing());
    pass(0.1f);
    EXPECT_LT(risen(level), before + 1);
  }
}

TEST_F(Rewards, ARingIsThatOfHisLevelAlsoAfterHeHasRisen) {
  constexpr int level = 27, order = 802401;
  comeTo(level);
  pass(1.1f);
  give(player->character, {order, 1});
  send(quest::FinishRing());
  pass(0.1f);
  // By the formula of the first test, level 27 belongs to ring row 27 / 5 + 1 = 6. The bound is
  // about twice the least share, 0.024, that the first test asks of any ring.
  EXPECT_GT(risen(level), 0.05);
}

TEST_F(Rewards, EachQuestOfTheStoryBringsTheHeroOn) {
  std::vector<TableRow> story;
  for (const TableRow quest : mydb_questinfo_tbl)
    if (questType(quest.key()) == QuestType_MAINLINE) story.push_back(quest);
  const auto wants = [](const TableRow& quest) { return static_cast<int>(quest["任务所需等级|dwLvNeed"]); };
  // A stable sort keeps quests that want the same level in the order of the table.
  std::ranges::stable_sort(story, {}, wants);
  PracticeCharacter hero;  // as he is when the story comes to a quest, if he only follows it
  hero.level = 1;
  hero.experience = 0;
  // Captures the hero by reference, so each call tells the need of the level that he has at that
  // moment. The loop at the end relies on this.
  const auto needed = [&hero] { return exp_table_index(hero.level, 0)["升级所需经验|i64NeedExp"].integer(); };
  for (const TableRow& quest : story) {
    // If the story asks for more than its own rewards have given, the hero is lifted to that level
    // with nothing towards the next. He is never lowered.
    if (wants(quest) > hero.level) {
      hero.level = wants(quest);
      hero.experience = 0;
    }
    // A need of zero or less marks the end of the levels. Leaving here also keeps the division
    // below from having such a divisor.
    if (needed() <= 0) break;  // the highest level
    const std::int64_t promised = quest["任务奖励经验值|nexpnum"].integer();
    EXPECT_GT(double(promised) / double(needed()), 0.04) << "quest " << quest.key() << " at " << hero.level;
    // The need is subtracted before the level goes up. With needs of 100 and 150, a promise of 270
    // leaves 170 after the first level and 20 after the second. Without the test for a positive
    // need, the loop wouldn't end at the highest level.
    for (hero.experience += promised; needed() > 0 && hero.experience >= needed(); ++hero.level) hero.experience -= needed();
  }
}

TEST_F(Rewards, AQuestPaysWhatItPromises) {
  constexpr int level = 121, quest = 459;  // its experience needs more than 32 bits
  comeTo(level);
  const std::int64_t promised = mydb_questinfo_tbl[quest]["任务奖励经验值|nexpnum"].integer();
  // Finishes the main quests with lower numbers, so that this one is next in the story.
  for (const TableRow row : mydb_questinfo_tbl)
    if (questType(row.key()) == QuestType_MAINLINE && row.key() < quest) player->character.quests[row.key()] = QUESTFINISH;
  player->character.quests[quest] = QUESTDOING;
  // Sets the count of slain foes directly, in place of the hunt that the quest may ask for.
  player->character.hunted[quest] = 1000;
  quest::QuestOperation operation;
  operation.set_questid(quest);
  operation.set_action(QT_FINISH);
  send(operation);
  pass(0.2f);
  // Adds the whole need of each level passed to the experience left over. A hero who ends at 123
  // with 40 has gained the needs of 121 and 122 plus 40. This works because comeTo started him at
  // zero.
  std::int64_t gained = player->character.experience;
  for (int each = level; each < player->character.level; ++each)
    gained += exp_table_index(each, 0)["升级所需经验|i64NeedExp"].integer();
  EXPECT_EQ(gained, promised);
}

TEST_F(Rewards, AChestHoldsEquipmentOfTheColourThatItNames) {
  constexpr std::pair<const char*, int> colours[] = {{"紫色装备", 3}, {"橙色装备", 4}};
  for (const int level : {23, 60, 90})
    for (const TableRow chest : mydb_item_base_tbl)
      for (const auto& [words, quality] : colours) {
        // The description decides which chests are tested. One that names both colours is opened
        // once for each.
        if (chest["文字描述|szDescption"].find(words) == std::string_view::npos) continue;
        comeTo(level);
        const auto pieces = [quality] {
          return std::ranges::count_if(player->character.items, [quality](const auto& held) {
            const int item = held.second.dwBaseID;
            // The equipment table is asked first, so that other things of the same quality don't
            // count as pieces.
            return mydb_item_equip_tbl.has(item) && mydb_item_base_tbl[item]["道具阶数|nQuality"] == quality;
          });
        };
        // Pieces from earlier chests stay with the hero, so only the difference counts: exactly
        // one more.
        const auto before = pieces();
        reward(*player, {{chest.key(), 1}});
        pass(0.1f);
        // The list is kept in a variable because the iterator that find returns points into it.
        // useItem wants the id of the thing held, not the number of its kind.
        const Items goods = PackageInfo.getBagGoodsList();
        PackageInfo.useItem(std::ranges::find(goods, chest.key(), &ItemRecord::dwBaseID)->i64ItemID);
        pass(0.1f);
        EXPECT_EQ(pieces(), before + 1) << itemName(chest.key()) << " at " << level;
      }
}

TEST_F(Rewards, ABoxHoldsWhatItsPageShows) {
  std::set<int> inside;
  // Losses are ignored. The boxes themselves are noted as gains as well, which does no harm, as
  // the test only asks whether the items shown are among them.
  const Listening gains = itemCountChanged.listen([&inside](int item, std::int64_t change) {
    if (change > 0) inside.insert(item);
  });
  using namespace PageType;
  for (const TableRow activity : mydb_huodongzhu_tbl) {
    constexpr int types[] = {treasureBoxSold, treasureBoxGiven, chaosBox}, tens = 20;
    if (!std::ranges::count(types, pageTypeOf(activity.key()))) continue;
    const TableRow offer = entriesOf(activity.key())[0];
    const int box = stacksOf(offer["奖励物品|awardItem"], ":")[0].item;
    for (int i = 0; i < tens; ++i) {
      // Empties the hero's things so that the boxes are the first entry of the bag when they are
      // used. In all, 20 * 10 = 200 boxes are opened for each activity.
      alter(*player, [](PracticeCharacter& character) { character.items.clear(); });
      reward(*player, {{box, 10}});
      pass(0.1f);
      PackageInfo.useItem(PackageInfo.getBagGoodsList()[0].i64ItemID, 10);
      pass(0.1f);
    }
    // The text has one part for each class, separated by dashes, and the hero's job is the index
    // of his.
    for (const Stack& shown : stacksOf(Split(offer["文字1|text1"], "-")[player->character.job], ":"))
      EXPECT_TRUE(inside.contains(shown.item)) << itemName(shown.item) << ", " << activity["活动名称"];
    // Otherwise the contents of one box would vouch for the next.
    inside.clear();
  }
}

TEST_F(Rewards, ThePavilionsWavesBringWhatItsLobbyShows) {
  constexpr int waves = 10;
  for (const int difficulty : {NORMAL, HARD, HELL}) {
    std::map<int, std::int64_t> shown, brought;
    for (const Drop& award : DefendSwordInfo->difficulties[difficulty].awards) shown[award.itemid] = award.itemcount;
    // Sums over the waves: two of an item in wave 3 and two in wave 7 make four, which has to be
    // the number in the lobby.
    for (int wave = 1; wave <= waves; ++wave)
      for (const Drop& gain : rewardsOfWave(difficulty, wave)) brought[gain.itemid] += gain.itemcount;
    // The lobby's awards don't name the gold. As whole maps are compared, anything missing, extra
    // or miscounted would fail the test.
    brought.erase(GRT_GOLD);
    EXPECT_EQ(shown, brought) << difficulty;
    EXPECT_TRUE(shown.contains(items::dragonSteel)) << "the window of this item leads here";
  }
}

TEST_F(Rewards, AStageSendsTheBossWhomItNames) {
  std::vector<int> foes;
  const Listening coming = player->monsterAppears.listen([&foes](int monster, MapCell, double) { foes.push_back(monster); });
  // Waits up to 50 * 0.5 = 25 seconds for a foe with this name.
  const auto comes = [&foes](std::string_view boss) {
    bool there = false;
    for (int moments = 0; moments < 50 && !there; ++moments) {
      pass(0.5f);
      // Takes the foes out of the list before handling them, as slaying some may bring others
      // while the loop runs. The batch is finished even when the boss has been found, so none of
      // it is left for the next stage.
      for (const int foe : std::exchange(foes, {})) {
        there = there || boss == shownName(mydb_monster_tbl[foe]["MonsterName"]);
        player->monstersLeave(foe);
        // Ordinary foes are slain to make way for those that follow; a boss has only to appear.
        if (!isBoss(foe)) player->slays(foe);
      }
    }
    return there;
  };
  comeTo(100);
  for (const TableRow stage : mydb_pinsinfo_tbl) player->character.stages[stage.key()] = 0;
  for (const TableRow stage : mydb_pinsinfo_tbl) {
    constexpr std::string_view beat = "击败";
    const std::string goal(Split(stage["显示内容"], "|")[1]);
    // Goals of other kinds name no boss. The substring below then removes the leading words by
    // their length in bytes, not in characters.
    if (stage["副本类型"] != storyLine || !goal.starts_with(beat)) continue;
    player->character.stamina = 100;
    logic::ChallengeStage challenge;
    challenge.set_onlyid(stage.key());
    send(challenge);
    EXPECT_TRUE(comes(goal.substr(beat.size()))) << goal;
  }
  // These fights cost things instead of stamina, so the hero is given what the row demands before
  // he asks for each.
  for (const TableRow stage : mydb_chuangtianguan_tbl) {
    give(player->character, {stage["物品"], stage["数量"]});
    send_msg_2_139(stage.key());
    const std::string boss(bossOfBreakSky(stage)["BOSS名称|BossName"]);
    EXPECT_TRUE(comes(boss)) << boss;
  }
}

TEST_F(Rewards, BossesWhomOneRechargesToMeetLeaveWhatTheirListNames) {
  constexpr int boss = 36101, level = 88;
  for (const TableRow place : mydb_chongzhimap_tbl) {
    // The same boss number is used on all these maps, so the hero has to stand on the right one
    // for its list to be compared.
    player->takenTo(place["地图"], entranceOf(place["地图"]));
    std::set<std::string> left;
    for (const Stack& stack : leavingsOf(*player, boss, level)) left.insert(std::string(itemName(stack.item)));
    constexpr std::string_view leave = "首领掉落";
    const std::string_view words = place["奖励文字"].text();
    // The names follow the heading and are separated by an enumeration comma: after it, \"甲、乙\"
    // gives 甲 and 乙.
    for (const Cell name : Split(words.substr(words.find(leave) + leave.size()), "、"))
      EXPECT_TRUE(left.contains(std::string(name))) << name << " on map " << int(place["地图"]);
  }
}

TEST_F(Rewards, AGuildBossLeavesEquipmentAlsoToHeroesForWhomItHasBeenRaisedTooFar) {
  comeTo(60);
  std::set<int> shown;
  for (const int boss : {30431, 30432, 30433}) {
    for (const Cell item : Split(mydb_boss_tbl[boss]["战士物品奖励"], "-")) shown.insert(item);
    const std::vector<Stack> left = leavingsOf(*player, boss, 60);
    // One piece from the lists is enough, as the rest of what a boss leaves may be other goods.
    EXPECT_TRUE(std::ranges::any_of(left, [&](const Stack& stack) { return shown.contains(stack.item); })) << boss;
  }
}

// The panel beside a boss shows them.
TEST_F(Rewards, BossesCanLeaveTheirSpecialThings) {
  comeTo(85);
  const std::vector<int> everywhere = goodsOf(Way::bosses, player->character);
  for (const TableRow boss : mydb_boss_tbl) {
    if (const int kind = bossKind(boss.key()); kind == guildBoss || kind == demonHallBoss) continue;  // theirs doesn't
    const Pieces own = Split(boss["战士物品奖励"], "-");
    // A special thing passes if bosses in general can leave it at this level or if the boss's own
    // list has it.
    for (const Cell item : Split(boss["特殊掉落|SpecialDrop"], "-"))
      EXPECT_TRUE(std::ranges::count(everywhere, int(item)) || std::ranges::count(own, item.text()))
          << itemName(item) << ", boss " << boss.key();
  }
}

// The role panel tells where to find what its last four slots take.
TEST_F(Rewards, FragmentsForTheLastSlotsLieWhereTheRolePanelSays) {
  // The bosses of an inner list belong to one place and are judged together.
  const std::vector<int> places[] = {{30359, 30360}, {30361, 30362}, {30373, 30374}, {32021, 32022, 32023, 32024}};
  std::set<int> positions;
  for (const std::vector<int>& bosses : places) {
    std::set<int> left;
    // What a boss leaves can differ from kill to kill, so each is slain 80 times; a pair thus gets
    // 160 tries.
    for (const int boss : bosses)
      for (int kills = 0; kills < 80; ++kills)
        for (const Stack& stack : leavingsOf(*player, boss, 95)) left.insert(stack.item);
    for (const TableRow row : Table("hecheng")) {
      const int piece = Split(row["获得道具"], "-")[0], fragment = Split(row["合成材料1"], "-")[0];
      const std::optional<WearPlace> place = placeOf(piece);
      // Leaves out what can't be worn, what is worn elsewhere than as equipment, and the slots up
      // to the face. For the rest, each of the four places must yield the fragment.
      if (!place || place->location != LocationType::EQUIP || place->position <= EQUIP_POS_FACE) continue;
      positions.insert(place->position);
      EXPECT_TRUE(left.contains(fragment)) << itemName(fragment) << ", boss " << bosses[0];
    }
  }
  // Shows that the loop has met all four slots; without this, a table with no matching rows would
  // pass unnoticed.
  EXPECT_EQ(positions, (std::set<int>{EQUIP_POS_AMULET, EQUIP_POS_CHEST, EQUIP_POS_SHOULDER, EQUIP_POS_KNEE}));
}

TEST_F(Rewards, EveryClassMeetsTheBossesThatItWakesAndFindsWhatTheirPagesName) {
  comeTo(85);
  for (const TableRow& entry : entriesOf(globalValue(Global::bossAwakeningActivity))) {
    const int boss = entry["关键字2|key2"];
    EXPECT_NE(bossKind(boss), personalBoss) << boss;
    for (const int job : {0, 1, 2}) {
      player->character.job = job;
      // Starts empty for each class, so that none passes by what another has found.
      std::set<int> left;
      for (int times = 0; times < 300; ++times)
        for (const Stack& stack : leavingsOf(*player, boss, mydb_monster_tbl[boss]["Level"])) left.insert(stack.item);
      for (const Cell item : Split(entry["文字2|text2"], "|"))
        EXPECT_TRUE(left.contains(item)) << itemName(item) << " of " << boss << " for class " << job;
    }
  }
}

// An ingot is worth 1000 gold.
TEST_F(Rewards, AnOfferAtADiscountIsCheaperThanTheMall) {
  // Prices are kept in ingots. Goods for 5000 gold are entered as 5000 * 0.001 = 5, and those sold
  // for other money are left out.
  std::map<int, double> mall{{GRT_GOLD, 0.001}, {GRT_YB, 1}};
  for (const TableRow goods : mydb_shopmall_tbl)
    if (const int money = moneyOf(goods["货币类型|btPriceType"]); money == GRT_GOLD || money == GRT_YB)
      mall[goods["物品ID|nItemID"]] = goods["商品现价|nCurrCost"] * mall[money];
  using namespace PageType;
  // Pages keep their prices in different columns. The defaults suit most of them; gift shop, one
  // yuan and presale name their own.
  constexpr struct {
    int type;
    const char *price = "关键字2|key2", *before = "关键字1|key1";
  } discounts[] = {{sevenDayPurchase},
                   {discountList},
                   {discountShop},
                   {groupOffers},
                   {vipShop},
                   {giftShop, "关键字2|key2", "文字1|text1"},
                   {mergedDiscountShop},
                   {oneYuan, "关键字2|key2", "关键字3|key3"},
                   {presaleShop, "关键字1|key1", "关键字3|key3"}};
  for (const TableRow offer : mydb_huodongzi_tbl) {
    const int type = pageTypeOf(offer["主条目|mainId"]);
    const auto* const discount = std::ranges::find(discounts, type, [](const auto& known) { return known.type; });
    if (discount == std::end(discounts)) continue;
    const double price = offer[discount->price].number();
    EXPECT_LT(price, offer[discount->before].number()) << "offer " << offer.key();
    double worth = 0;
    // Three items at 25 in the mall are worth 75, so a price of 60 passes. Something that the mall
    // doesn't sell counts as one more than the price, which settles the comparison by itself.
    for (const Stack& stack : stacksOf(offer["奖励物品|awardItem"], ":"))
      worth += mall.contains(stack.item) ? mall[stack.item] * double(stack.count) : price + 1;  // it is only for sale here
    EXPECT_LT(price, worth) << "offer " << offer.key();
  }
}

// Whoever has outgrown his own boss can't fight it any longer, so a sweep has to bring as much.
TEST_F(Rewards, ASweptBossBringsWhatItsSlayerGets) {
  constexpr int boss = 30327, sweep = 2;
  comeTo(120);
  // A reference, so the checks below see the character after the sweep, whereas gold and things
  // are copies from before it.
  const PracticeCharacter& character = player->character;
  const std::int64_t gold = character.gold;
  const std::size_t things = character.items.size();
  send_msg_2_41(boss, sweep);
  pass(0.1f);
  // Equality holds because comeTo set the experience to zero and one such reward doesn't fill a
  // level at 120.
  EXPECT_EQ(character.experience, mydb_monster_tbl[boss]["Experience"].integer());
  EXPECT_GT(character.gold, gold);
  EXPECT_GT(character.items.size(), things);
}

}  // namespace
