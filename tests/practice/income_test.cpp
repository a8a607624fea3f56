// Everything that is free and comes again is worth a while of hunting at the hero's level, but never many hours. So money means as
// much on the last evening as on the first. New sources belong into the list below.
#include <algorithm>
#include <functional>
#include <numeric>

#include "base/messages.h"
#include "base/text.h"
#include "beginner.h"
#include "hours.h"
#include "hunting.h"
#include "practice/bosses.h"
#include "practice/finds.h"
#include "practice/growing.h"
#include "practice/guild.h"
#include "practice/hang_up.h"
#include "practice/income.h"
#include "practice/prices.h"
#include "practice/reward_lists.h"
#include "practice/spoils.h"
#include "proto/activities.pb.h"
#include "proto/clan.pb.h"
#include "proto/dungeons.pb.h"
#include "proto/events.pb.h"
#include "proto/festivals.pb.h"
#include "proto/fight.pb.h"
#include "proto/quests.pb.h"
#include "proto/stalls.pb.h"
#include "proto/treasures.pb.h"
#include "state/activities.h"
#include "state/at_hand.h"
#include "state/boss_travel.h"
#include "state/cultivation.h"
#include "state/daily_missions.h"
#include "state/dungeons.h"
#include "state/fighting.h"
#include "state/function_gate.h"
#include "state/growing.h"
#include "state/known_items.h"
#include "state/known_maps.h"
#include "state/lucky_star.h"
#include "state/pavilion.h"
#include "state/skills.h"
#include "state/streak.h"
#include "state/welfare.h"
#include "state/wishing_tree.h"
#include "world/map.h"

namespace {

// The parameter is the hero's level.
class Income : public BeginnersClient, public testing::WithParamInterface<int> {
 protected:
  Income() { begin(0, GetParam()); }
  static PracticeCharacter& hero() { return player->character; }
  // The second key matches the first argument that the tests here give to `begin`, so rows and
  // hero belong together.
  static TableRow rowOf(int level) { return exp_table_index(level, 0); }

  // Gold counts twice, alone and as part of `worth`. A source that pays only in gold is therefore
  // compared with hunted gold as well as with everything hunting brings.
  struct Gains {
    double experience = 0, gold = 0, worth = 0;  // `worth`: of money and goods together, in gold
  };
  // Returns what shops ask, where an ingot is worth 1000 gold, or else a hundred times what they pay. Hunting leaves more equipment than
  // anybody can wear, so that is worth no more than they pay.
  static double priceOf(int item) {
    const double paid = mydb_item_base_tbl[item]["卖出价格|nSellPrice"].number();
    // Merit and equipment leave here with the bare selling price, so neither the factor of a
    // hundred nor an offer of the mall can raise it.
    if (item == GRT_MERIT || mydb_item_equip_tbl.has(item)) return paid;
    // This is the upper limit, and offers can only lower it. An item that shops buy for 5 gold
    // starts at 500; an offer of 300 gold makes it 300, while one of 1 ingot (1000 gold) leaves it
    // at 500.
    double least = 100 * paid;
    for (const TableRow& goods : ShopMall_tbl_index.all(item)) {
      const double price = goods["商品现价|nCurrCost"].number();
      const int money = moneyOf(goods["货币类型|btPriceType"]);
      // Offers in other currencies are passed over, because only gold and ingots have a rate here.
      if (money == gold || money == ingots) least = std::min(least, money == gold ? price : 1000 * price);
    }
    return least;
  }
  // Sums up what the hero owns at this moment. The result means little by itself; `gainsOf` takes
  // it twice and uses the difference.
  static Gains holdings() {
    Gains sum{double(hero().experience), double(hero().gold)};
    // Experience starts over with a new level, so the needs of the levels passed since the
    // parameter's level are added back. A hero who went from 30 to 32 and has 50 left counts the
    // needs of 30 and 31, plus 50.
    for (int level = GetParam(); level < hero().level; ++level)
      sum.experience += rowOf(level)["升级所需经验|i64NeedExp"].number();
    sum.worth = sum.gold + 1000 * double(hero().ingots + hero().stallIncome + hero().contribution);  // as guilds ask for it
    // Goods lie in `items` as stacks and in `resources` as plain counts. Both have to be added,
    // since rewards can end up in either.
    for (const auto& [id, item] : hero().items) sum.worth += item.dwCount * priceOf(item.dwBaseID);
    for (const auto& [item, count] : hero().resources) sum.worth += double(count) * priceOf(item);
    return sum;
  }
  // Runs one source and returns how much richer it made the hero. Level, experience and items are
  // reset first, so that earlier sources neither fill the bag nor raise the level on which rewards
  // depend. Money and resources stay, which does no harm because only differences count.
  static Gains gainsOf(const std::function<void()>& act) {
    alter(*player, [](PracticeCharacter& character) {
      character.level = GetParam();
      character.experience = 0;
      character.items.clear();
    });
    const Gains before = holdings();
    act();
    // Answers to what `act` has sent need a moment to arrive, and have to be in before the second
    // count.
    pass(0.1f);
    const Gains now = holdings();
    return {now.experience - before.experience, now.gold - before.gold, now.worth - before.worth};
  }
  // Returns what a minute of hunting brings. Its experience is that of a daily task.
  static Gains minuteOfHunting() {
    // A whole hour is simulated and then divided by 60, so that one lucky or unlucky find hardly
    // moves the average.
    constexpr int minutes = 60, kills = killsAMinute * minutes;
    // If `killsAMinute` were 10, the hour would have 600 kills and 240 finds.
    constexpr double findsOfAKill = 0.4;
    const int monster = Split(rowOf(GetParam())["推荐挂机点"], "|")[0];
    const Gains all = gainsOf([monster] {
      // `40LL` makes the whole product 64 bits wide.
      reward(*player, {{gold, 40LL * kills * levelOfIncome(mydb_monster_tbl[monster]["Level"])}});
      reward(*player, findsOf(Way::hunting, hero(), static_cast<int>(findsOfAKill * kills)));
    });
    // Experience comes straight from the table, whereas gold and worth are measured. `hunt` below
    // goes the other way and earns its experience kill by kill, which lets the test compare the
    // two.
    return {rowOf(GetParam())["每日任务经验奖励|DailyExp"].number(), all.gold / minutes, all.worth / minutes};
  }

  // Gives nothing but experience, kill by kill, so `experienceOf` sees the level that the hero has
  // reached by then. The `::` is needed because the class has a `give` of its own.
  static void hunt(int minutes) {
    const int monster = Split(rowOf(GetParam())["推荐挂机点"], "|")[0];
    for (int kill = 0; kill < killsAMinute * minutes; ++kill)
      ::give(hero(), {experience, experienceOf(*player, monster, mydb_monster_tbl[monster]["Level"])});
  }
  // The joiner depends on the table: lists from 奖励物品|awardItem are read with `:`, the others here
  // with `-`.
  static void give(std::string_view list, std::string_view joiner = "-") { reward(*player, stacksOf(list, joiner)); }
  template <class Request>
  static void ask(const Request& request) {
    send(request);
    pass(0.1f);
  }
  // Returns a function instead of sweeping at once, because the list of sources is built before
  // any of them runs. `dungeon` is captured by value for the same reason.
  static std::function<void()> sweep(int dungeon) {
    return [dungeon] {
      // Marks the dungeon as cleared, so the hero can sweep it without having fought there.
      hero().grown["cleared dungeons"][dungeon] = 1;
      for (int runs = 0; runs < 2; ++runs) send_msg_20_101(dungeon, true), pass(0.1f);
    };
  }

  static void finishTasks() {
    for (const TableRow task : mydb_dailyactivity_tbl) {
      // Tasks that open at a higher level are left out, as a hero of this level couldn't do them.
      if (task["活动开启等级|dwLevel"] > GetParam()) continue;
      // Sets the progress to exactly what the task demands; the message after it then claims the
      // reward.
      doneToday(hero(), "daily tasks")[task.key()] = task["活动目标数目|dwDoneVal"];
      send_msg_9_7(task.key());
      pass(0.1f);
    }
  }
  static std::function<void()> openBox(int box) {
    return [box] {
      // Ten finished tasks are enough even for the third chest, so the same preparation serves all
      // three boxes.
      for (int task = 1; task <= 10; ++task) doneToday(hero(), "daily rewards")[task] = 1;
      quest::ClaimDailyBox claim;
      claim.set_box(box);
      ask(claim);
    };
  }
  template <class Ring, int rings>
  static void finishRings() {
    // Each ring gets two of these orders beforehand, so it can't fail for want of them.
    constexpr int order = 802401;
    for (int ring = 0; ring < rings; ++ring) {
      ::give(hero(), {order, 2});
      const std::int64_t before = held(hero(), order);
      ask(Ring());
      // If the request used no order, both are taken back. Otherwise they would pile up in the bag
      // and count as income of the ring.
      if (held(hero(), order) >= before) take(hero(), {order, 2});
    }
  }
  // Keeps the last fitting row of the table, which is the highest stage as long as the rows are in
  // ascending order. That stage is entered for the hero and then swept in two requests of ten
  // runs.
  static void sweepStages() {
    int highest = 0;
    for (const TableRow stage : mydb_pinsinfo_tbl)
      if (stage["副本类型"] == 0 && stage["挑战等级"] <= GetParam()) highest = stage.key();
    hero().stages[highest] = 0;
    dungeons::Sweep sweep;
    sweep.set_onlyid(highest);
    sweep.set_times(10);
    for (int runs = 0; runs < 2; ++runs) ask(sweep);
  }
  // Pays out what ten waves drop without fighting them, so this measures the rewards and not the
  // hero's strength.
  static std::function<void()> defendPavilion(int difficulty) {
    return [difficulty] {
      for (int wave = 1; wave <= 10; ++wave)
        for (const Drop& gain : rewardsOfWave(difficulty, wave)) reward(*player, {{gain.itemid, gain.itemcount}});
    };
  }
  static void turnCards() {
    for (int card = 0; card < 20; ++card) {
      // There are eight places for cards, so twenty attempts go through 0 to 7 twice and then from
      // 0 to 3.
      send_msg_2_158(card % 8);
      pass(0.1f);
    }
  }
  // Three requests for ten draws each make the thirty draws that the limit in the list below
  // allows for.
  static void pray() {
    for (int tens = 0; tens < 3; ++tens) {
      send_msg_2_182(true);
      pass(0.1f);
    }
  }
  // Hands out a day's amount of each bundle directly. The row with key 0 is left out.
  static void claimBundles() {
    for (const TableRow bundle : Table("juhuasuan"))
      if (bundle.key()) reward(*player, {{bundle["物品"], bundle["每日领取数量"]}});
  }
  static void catchPigs() {
    constexpr int pig = 32212, pigs = 12;
    // The clock has to be within the activity before the kills are announced.
    useHourOf(OA_GoldPig);
    pass(6);
    // `slays` is the signal that a kill raises, so calling it earns what listeners give for a pig,
    // without a fight.
    for (int caught = 0; caught < pigs; ++caught) player->slays(pig);
  }
  // Sweeps the personal bosses that this level allows as often as their rest permits within an
  // hour. With a rest of 1200 seconds that is three times, at 0, 1200 and 2400. A rest of 0 would
  // never end the loop.
  static void sweepBosses() {
    for (const TableRow boss : mydb_boss_tbl)
      if (bossKind(boss.key()) == personalBoss && boss["职业区分"] == 0 && boss["扫荡需要等级"] <= GetParam())
        for (int seconds = 0; seconds < 3600; seconds += restOf(boss.key())) {
          // Forgets when the boss returns. The clock doesn't really move on by the length of the
          // rest, so the next sweep would come too early.
          player->bossesComeAt.erase(boss.key());
          send_msg_2_41(boss.key(), 2);
          pass(0.1f);
        }
  }
  static void emptyGenerators() {
    constexpr int level = 15, hour = 3600;  // the highest level without VIP
    const int since = static_cast<int>(server.time()) - hour;
    // Places 0 and 1 hold the levels of the two generators, places 2 and 3 the times since which
    // they have been filling. Both are set to one hour ago, so the claims below bring exactly an
    // hour's yield.
    hero().grown["generators"] = {{0, level}, {1, level}, {2, since}, {3, since}};
    for (const bool wall : {true, false}) {
      dungeons::stQueryPrizeNineWall claim;
      claim.set_iswall(wall);
      ask(claim);
    }
  }
  // Always offers a good thing at the stall, and opens every red packet.
  static void liveOnOthers() {
    constexpr int earring = 903105, buyers = 60;
    // Sixty buyers at 45 seconds each take 45 minutes.
    constexpr float secondsPerBuyer = 45;
    for (int packet = 1; packet <= buyers; ++packet) {
      reward(*player, {{earring}});
      stalls::stQueryAllTrade offer;
      // Takes the last entry of `items` for the earring just given, which relies on new items
      // being sorted behind older ones.
      const ItemRecord& latest = std::prev(hero().items.end())->second;
      offer.add_item64id(latest.i64ItemID);
      // Asks the price that stalls pay for one earring, so the offer is neither too dear nor given
      // away.
      offer.add_itemyb(static_cast<int>(paidAtStalls(earring, 1)));
      send(offer);
      activities::OpenRedPacket open;
      open.set_onlyid(packet);
      send(open);
      passFrame(secondsPerBuyer);
    }
    // What wasn't sold is no income. With stall and bag emptied, what counts is money, including
    // `stallIncome`.
    hero().stall.clear();
    hero().items.clear();
  }
  // A hero who leads his guild can call one boss of each kind every day. These have been raised to their highest level.
  static void slayGuildBosses() {
    // The level used is the lower one of hero and boss, so a weak hero isn't paid for the full
    // level of the boss.
    for (const int boss : {30413, 30423, 30433, 30443})
      reward(*player, leavingsOf(*player, boss, std::min<int>(GetParam(), mydb_monster_tbl[boss]["Level"])));
  }
  // Stays on a floor of the dream land, or with a king of the demon hall, and slays what comes there.
  static std::function<void()> stayOn(int map) {
    // Goes through the monsters placed on this map and pays each as often as its rest fits into an
    // hour, as `sweepBosses` does, but with the leavings of a kill instead of a sweep. Here too
    // the rest must be above 0.
    return [map] {
      for (const TableRow boss : mydb_monster_tbl)
        if (boss["MapID"] == map)
          for (int seconds = 0; seconds < 3600; seconds += restOf(boss.key()))
            reward(*player, leavingsOf(*player, boss.key(), boss["Level"]));
    };
  }
  static void searchTomb() {
    constexpr int robber = 22002;
    useHourOf(OA_TombTreasure);
    // The hour is set first and the hero enters afterwards, so that he is there while the activity
    // runs. `leaveForTown` ends the visit, because the next source uses the same hero.
    player->takenTo(maps::oldTomb, entranceOf(maps::oldTomb));
    for (int kill = 0; kill < 60 * killsAMinute; ++kill) player->slays(robber);
    leaveForTown();
  }
  static void helpEnvoy() {
    constexpr int stormer = 31101, waves = 10, pack = 6;
    useHourOf(tEquipEnvoy);
    events::EnterEvent enter;
    enter.set_kind(tEquipEnvoy);
    ask(enter);
    for (int wave = 0; wave < waves; ++wave) {
      for (int kill = 0; kill < pack; ++kill) player->slays(stormer);
      // Sixty kills in all, in ten packs of six. The pause keeps the packs apart, so they don't
      // all fall into one wave.
      pass(5.1f);
    }
    leaveForTown();
  }
  static void leaveForTown() {
    // `restore` adds to what he has. Adding the maximum fills life and mana from any value, even
    // if he has died.
    player->restore(player->hero.dwmaxhp(), player->hero.dwmaxmp());
    player->takenTo(maps::mainCity, entranceOf(maps::mainCity));
  }
  static void winBouts() {
    constexpr int boutsADay = 10;
    const Table tiers("kuafujingji");
    // Keys of this table count from 1, so its size is also the key of the last tier.
    for (int bout = 0; bout < boutsADay; ++bout) reward(*player, stacksOf(tiers[tiers.size()]["获胜双倍奖励"]));
  }
  static void runStreaks() {
    constexpr int longest = 480;
    // Enters and leaves once, just to learn how long he has to wait: the first place of "streak"
    // then holds the time of the next entry, and subtracting the present time gives the rest.
    ask(dungeons::StreakDungeon());
    ask(fight::LeaveInstance());
    const int rest = hero().grown["streak"][0] - static_cast<int>(systemTime());
    // Pays the souls of a streak of 480 once per rest, without running any. A rest that isn't
    // positive would keep the loop from ending.
    for (int seconds = 0; seconds < 3600; seconds += rest) reward(*player, {{soul, soulsFor(longest)}});
  }
  // Holds the first place in everything that doesn't count payments, once a week.
  static void leadRankings() {
    constexpr int recharges[] = {15, 23};  // rankings (ActivityRankRequest)
    for (const TableRow activity : mydb_huodongzhu_tbl) {
      const int ranking = activity["排行榜结算类型|RankkprizeType"];
      // Activities without a ranking, those that rank payments and those without entries are
      // skipped. The last check also protects the access to entry 0, the first place.
      if (ranking > 0 && !std::ranges::count(recharges, ranking) && !entriesOf(activity.key()).empty())
        give(entriesOf(activity.key())[0]["奖励物品|awardItem"], ":");
    }
  }
  static void emptyGuildWarehouse() {
    guildOf(*player).id = firstGuild;
    // Tells listeners that he belongs to another guild now, so the store has to be filled before
    // the loop reads it.
    player->changesGuild();
    clan::TakeItems all;
    for (const ItemRecord& item : hero().guildStore) {
      clan::Portion& portion = *all.add_items();
      portion.set_i64itemid(item.i64ItemID);
      portion.set_num(item.dwCount);
    }
    // Taking goods costs contribution, so he is lent enough for all of them. Once the loan is
    // returned, only the cost remains: 300 spent leave him 300 lower, which `holdings` counts as
    // 300,000 gold less.
    hero().contribution += 10'000;
    ask(all);
    hero().contribution -= 10'000;
  }
};

// Compares sources one after another with a minute of hunting. They share one hero and run in the
// order of the list, so whatever `gainsOf` doesn't reset is carried on to the next.
TEST_P(Income, NoSourceBeatsTheHuntOrIsWorthless) {
  // `most`: in minutes of hunting a day, or an hour for what comes without end.
  const struct {
    const char* name;
    // The level from which the source is tried; below it the loop skips the entry.
    int from;
    std::function<void()> brings;
    double most = 60;
  } sources[] = {
      {"an hour of hunting", 100, [] { hunt(60); }, 61},  // daily tasks would otherwise leave no reason to hunt
      {"daily tasks", 30, finishTasks, 100},
      {"chest of 3 tasks", 30, openBox(1)},
      {"chest of 6 tasks", 30, openBox(2)},
      {"chest of 10 tasks", 30, openBox(3)},
      {"rings", 10, finishRings<quest::FinishRing, 14>, 100},
      {"rings of the ridge", 70, finishRings<quest::FinishRidgeRing, 5>},
      {"stages", 30, sweepStages},
      {"experience dungeon", 40, sweep(DTT_EXP), 100},
      {"inner power dungeon", 62, sweep(DTT_NEIGONG)},
      {"fight soul dungeon", 72, sweep(DTT_SOUL)},
      {"wing dungeon", 70, sweep(DTT_WING)},
      {"gem dungeon", 54, sweep(DTT_GEM)},
      {"true qi dungeon", 44, sweep(DTT_GOLD)},
      {"partner dungeon", 94, sweep(DTT_COMPANY)},
      {"pavilion", 54, defendPavilion(NORMAL)},
      {"hard pavilion", 54, defendPavilion(HARD)},
      {"pavilion of hell", 54, defendPavilion(HELL)},
      {"golden pigs", 44, catchPigs},
      {"escort", 30, [] { give(Table("yunbiao")[3]["奖励"]); }},
      {"arena", 35, [] { give(Table("jinjichang")[1]["每日奖励"]); }},
      {"salary", 45, [] { levelsOf(*player, officialRank)[0] = 9, ask(activities::DailySalary()); }},
      {"gift for the login", 10, [] { give(entriesOf(1601)[0]["奖励物品|awardItem"], ":"); }},
      {"lucky star", 10, turnCards},
      {"wishing tree", 10, pray, 130},  // thirty draws may be lucky
      {"gifts of bought bundles", 10, claimBundles},
      {"guild's warehouse", 30, emptyGuildWarehouse},
      {"a week at the top of all rankings", 100, leadRankings, 7 * 60},
      {"ingots of others", 50, liveOnOthers},
      {"an hour of bosses", 60, sweepBosses},
      {"an hour of generators", 60, emptyGenerators},
      {"guild bosses", 25, slayGuildBosses},
      {"an hour on a floor of the dream land", 80, stayOn(1234)},
      {"an hour with a king of the demon hall", 80, stayOn(16104)},
      {"an hour in the tomb", 74, searchTomb},
      {"the envoy", 48, helpEnvoy},
      {"contests between servers", 70, winBouts},
      {"an hour of long streaks", 42, runStreaks},
      {"an hour away", 10, [] { hero().grown["hang-up"][1] = 3600, claimHangUp(*player); }},
  };
  const Gains hunt = minuteOfHunting();
  for (const auto& source : sources) {
    if (GetParam() < source.from) continue;
    const Gains gains = gainsOf(source.brings);
    // The largest of the three ratios decides. Gains worth 5 minutes of experience, 20 of gold and
    // 12 of worth count as 20 minutes. So no kind of income may exceed the limit, while a single
    // useful one is enough not to be worthless.
    const double minutes = std::max({gains.experience / hunt.experience, gains.gold / hunt.gold, gains.worth / hunt.worth});
    EXPECT_GT(minutes, 1) << source.name;
    EXPECT_LT(minutes, source.most) << source.name;
  }
}
// Gifts that nobody has to earn can be claimed at level 1. They mustn't buy everything up to level 20.
TEST_F(BeginnersClient, ReceivesNoFortuneOnHisFirstDay) {
  begin(0);
  const std::int64_t before = player->character.gold;
  // Claims are sent for all entries of the table without asking which are due to him, so a gift
  // that is open by mistake would show up in his gold.
  for (const TableRow entry : mydb_huodongzi_tbl) {
    activities::ActivityClaim claim;
    claim.set_mainid(entry["主条目|mainId"]);
    claim.set_subid(entry["子条目|subId"]);
    send(claim);
  }
  activities::WelfareClaim login;
  login.set_kind(static_cast<int>(welfareType::login));
  login.set_index(1);
  send(login);
  pass(1);
  EXPECT_GT(player->character.gold, before);
  // Twenty minutes of the gold that a hero of level 10 hunts are the limit. Goods among the gifts
  // aren't counted.
  EXPECT_LT(player->character.gold - before, 20 * goldOfAMinute(10));
}

// Returns the gold for everything that a hero of this level can buy to become stronger, step by step. Steps that also need other
// things only count with what is for sale.
std::vector<double> stepsForGold(int level) {
  std::vector<double> steps;
  const auto add = [&steps](const std::vector<Cost>& costs) {
    double price = 0;
    for (const auto& [item, count, others] : costs) {
      constexpr double goldForEssence = 100;  // in boxes
      // Essence gets a fixed price: 500 gold and 3 essences make a step of 800.
      if (item == gold || item == GRT_GEMRES) price += double(count) * (item == gold ? 1 : goldForEssence);
      for (const TableRow& goods : ShopMall_tbl_index.all(item))
        if (moneyOf(goods["货币类型|btPriceType"]) == gold) price += double(count) * goods["商品现价|nCurrCost"].number();
    }
    // Steps without a price in gold are dropped, since they would look free to the test below.
    if (price > 0) steps.push_back(price);
  };
  constexpr int positions = 8;
  // The eight positions are enhanced separately, so each level adds its price eight times. At
  // level 30 that makes 240 steps.
  if (FunctionOpen.GetFunctionOpenLevel(features::enhancement) <= level)
    for (int next = 1; next <= level; ++next) steps.insert(steps.end(), positions, double(intensifyPrice(next)));
  // Prices start with the step to skill level 2. The loop ends at the first missing row or at the
  // first that demands a higher level.
  for (const int skill : skillsOf(0))
    for (int next = 2; skill_table_index(skill, next) && skill_table_index(skill, next)["需求等级"] <= level; ++next)
      add({{items::skillPage, skill_table_index(skill, next)["消耗残页"]}, {gold, skill_table_index(skill, next)["消耗金币"]}});
  for (const TableRow vein : mydb_dragun_tbl)
    if (vein["job"] == 0 && vein["需求等级"] <= level)
      add({{items::dragonVeinStone, vein["消耗龙脉石"]}, {gold, vein["消耗金币"]}});
  for (const Growing* feature : everyGrowing()) {
    constexpr int most = 100;  // places; cards have no end of them, and none is for sale
    const GrowthRules& rules = feature->rules;
    // `costs` may be unset, so it is tested before anything calls it.
    if (!rules.costs || rules.places > most || FunctionOpen.GetFunctionOpenLevel(rules.function) > level) continue;
    for (int place = 0; place < rules.places; ++place)
      for (int next = 1; const TableRow row = rules.row(place, next); ++next) {
        // Breaks instead of skipping, which takes for granted that the demanded level doesn't fall
        // from one row to the next.
        if (rules.heroLevel && rules.heroLevel(row) > level) break;
        add(rules.costs(row));
      }
  }
  // The test below buys from the front and relies on the cheapest step being there.
  std::ranges::sort(steps);
  return steps;
}

// Even if he has only hunted, and has bought everything else that was cheaper.
TEST_F(BeginnersClient, AlwaysHasSomethingToWantForHisGold) {
  begin(0);
  // Gold from hunting on all levels so far. It is never reduced by purchases; each check buys
  // everything again from the full sum.
  double hunted = 0;
  for (int level = 1; level <= 250; ++level) {
    // Checks levels 1 to 20, 40, 60 and the multiples of 50. The gold is added up on the levels
    // between them as well.
    if (level <= 20 || level % 50 == 0 || level == 40 || level == 60) {
      constexpr int seesAhead = 5;  // levels, at which he can save for something
      double left = hunted;
      std::vector<double> wanted;
      for (const double price : stepsForGold(level + seesAhead)) {
        // Buys in order of price until something is too dear; from there on everything stays
        // wanted. With 100 gold and prices of 30, 40 and 50 he buys the first two, keeps 30 and
        // lacks 20 for the third.
        if (wanted.empty() && price <= left) left -= price;
        else wanted.push_back(price);
      }
      // Has to stop the test, because `front()` of an empty vector is undefined.
      ASSERT_FALSE(wanted.empty()) << level;
      constexpr int soon = 100, later = 40;  // minutes
      // Two limits: the next purchase is less than 100 minutes away, and all that is wanted
      // together takes more than 40.
      EXPECT_LT((wanted.front() - left) / goldOfAMinute(level), soon) << level;
      EXPECT_GT(std::accumulate(wanted.begin(), wanted.end(), 0.) / goldOfAMinute(level), later) << level;
    }
    const TableRow row = exp_table_index(level, 0), monster = mydb_monster_tbl[Split(row["推荐挂机点"], "|")[0]];
    // Turns the needed experience into kills, then minutes, then gold. 12,000 experience at 100 a
    // monster and 10 kills a minute are 120 kills, or 12 minutes. It is added after the check, so
    // level 1 is checked with no gold at all.
    hunted += row["升级所需经验|i64NeedExp"].number() / monster["Experience"].number() / killsAMinute * goldOfAMinute(level);
  }
}

class Hunts : public BeginnersClient, public testing::WithParamInterface<int> {};
TEST_P(Hunts, BringAsManyMonstersAsTheTablesAssume) {
  begin(0);
  comeBackAt(GetParam());
  // Relies on the positions from weapon to shoes being consecutive numbers.
  for (int position = EQUIP_POS_WEAPON; position <= EQUIP_POS_SHOES; ++position) wearBest(position);
  const TableRow monster = mydb_monster_tbl[Split(exp_table_index(GetParam(), 0)["推荐挂机点"], "|")[0]];
  player->takenTo(monster["MapID"], {monster["PointX"], monster["PointY"]});
  pass(4);
  int kills = 0;
  // The variable keeps the subscription for the rest of the test and has to outlive the loop
  // below, although nothing reads it.
  const Listening counts = player->slays.listen([&kills](int) { ++kills; });
  setAutoFight(true);
  constexpr int minutes = 2;
  // 1200 frames of a tenth of a second make two minutes, in steps small enough for the automatic
  // fight to react.
  for (int tenths = 0; tenths < 600 * minutes; ++tenths) passFrame(0.1f);
  // A third more or less is accepted. If the tables assumed 30 kills a minute, 40 to 80 in two
  // minutes would pass.
  EXPECT_NEAR(kills, minutes * killsAMinute, minutes * killsAMinute / 3.);
}

INSTANTIATE_TEST_SUITE_P(AtLevel, Hunts, testing::Values(10, 30, 60, 100, 150, 250));
// A source is first tried at the next level in this list: one from 94 at 100, one from 62 also at
// 100, one from 42 at 60.
INSTANTIATE_TEST_SUITE_P(AtLevel, Income, testing::Values(10, 30, 60, 100, 150, 250));

}  // namespace
