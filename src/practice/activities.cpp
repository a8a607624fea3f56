// Activities of the practice world. Each is a row of huodongzhu, with its entries in huodongzi; new ones need no code.
#include "state/activities.h"

#include <algorithm>
#include <ranges>

#include "base/globals.h"
#include "base/text.h"
#include "engine/from_files.h"
#include "practice/badges.h"
#include "practice/belongings.h"
#include "practice/boss_awakening.h"
#include "practice/bosses.h"
#include "practice/changes.h"
#include "practice/daily_draws.h"
#include "practice/deeds.h"
#include "practice/editions.h"
#include "practice/guild.h"
#include "practice/money.h"
#include "practice/people.h"
#include "practice/player.h"
#include "practice/recharges.h"
#include "practice/reward_lists.h"
#include "practice/standings.h"
#include "practice/treasure_bowl.h"
#include "practice/wars.h"
#include "proto/activities.pb.h"
#include "proto/games.pb.h"
#include "state/activity_types.h"
#include "state/known_items.h"

namespace {

using namespace PageType;

constexpr int exchanges[] = {collectedWords, carnationExchanges, appraisal,     animalChessExchange,
                             bossCrystals,   jadeShop,           chaosExchange, dragonTigerExchange};
// Page types that sell something, with the column of the price and its currency.
struct Shop {
  int type;
  const char* price;
  int currency = ingots;
};
constexpr Shop shops[] = {{sevenDayPurchase, "关键字2|key2"},
                          {groupOffers, "关键字2|key2"},
                          {discountList, "关键字2|key2"},
                          {discountShop, "关键字2|key2"},
                          {treasureBoxSold, "关键字1|key1"},
                          {valuePacks, "关键字1|key1"},
                          {oneYuan, "关键字2|key2"},
                          {breakSky, "关键字2|key2"},
                          {mergedDiscountShop, "关键字2|key2"},
                          {giftShop, "关键字2|key2"},
                          {vipShop, "关键字2|key2"},
                          {signInShop, "关键字1|key1", items::signInPoints},
                          {presaleShop, "关键字1|key1"},
                          {anniversaryGift, "关键字1|key1"},
                          {skyWealth, "关键字2|key2"},
                          {kingBreakExchange, "关键字1|key1", items::stagePoints}};
// Page types without claims: rankings pay by themselves, news bring nothing, and some pages belong to another feature.
constexpr int unclaimed[] = {levelRanking,
                             veinRanking,
                             mountRanking,
                             powerRanking,
                             bossRanking,
                             rechargeRanking,
                             vipGoods,
                             groupRanking,
                             spendRanking,
                             spendContest,
                             rechargeContest,
                             crossServerRecharge,
                             mergedSpendRanking,
                             treasureHuntRanking,
                             huntPhase1,
                             huntPhase2,
                             huntPhase3,
                             openingSpendRanking,
                             mergedRechargeRanking,
                             powerClimb,
                             dragonRanking,
                             rechargeRankingAlone,
                             animalChess,
                             signInDaily,
                             signInFinalDays,
                             dayPacks,
                             callBoss,
                             treasureBowl,
                             crossServerSpending,
                             doubleRecharge,
                             dungeonsOfAll};
// Page types whose rewards can be claimed again for every so many ingots.
constexpr int stepwise[] = {carnationClaims, openingRecharged, skyWealth, chaosBox, limitRebate, spentDaily};
constexpr int rebates[] = {ingotRebate, goldRebate};
constexpr int countRecharges[] = {
    cumulativeRecharge, recharged,   rechargeGoals,   firstRechargeDaily, dailyRecharge, firstRecharge, carnationClaims,
    openingRecharged,   oneYuan,     skyWealth,       giftShop,           presaleShop,   dragonGoals,   treasureBoxGiven,
    chaosBox,           limitRebate, channelRecharge, dailyWealth,        serverWealth,  sharedRecharge};
constexpr int ofAllPlayers[] = {firstRecharge, serverWealth, sharedRecharge, towerClimb, bossesKilled, giftsForAll, jadeHall};
// Only players who have recharged get these rewards.
constexpr int forWhoeverRecharged[] = {firstRecharge, serverWealth, bossAwakening};
constexpr int countSpending[] = {spent, openingSpent, spentDaily};
constexpr int contestOfDay[] = {89, 185}, contestInAll[] = {166, 186};  // contests between servers: recharging, spending
constexpr int countDays[] = {daysLoggedIn, loginRewards, loginGift,       severalDaysRecharge, everyDayRecharge,
                             ingotRebate,  goldRebate,   contestOfDay[0], contestOfDay[1]};
// Page types that count deeds (practice/deeds.h). The texts of their entries name the deeds.
constexpr int countDeeds[] = {carnivalDay,      groupGoals,      mountPills,      innerPowerPills, fightSoulPills,
                              mountTiers,       fightSoulTiers,  innerPowerTiers, wingTiers,       gemTiers,
                              meridianTiers,    dungeonGoals,    dailyGoals,      treasureHunts,   doubleExperience,
                              doubleInnerPower, doubleFightSoul, daysLoggedIn,    loginRewards,    severalDaysRecharge};
constexpr int ofTodaysDungeons[] = {doubleExperience, doubleInnerPower, doubleFightSoul};
constexpr int lastAsLongAsTheirEntries[] = {everyDayRecharge, ingotRebate, goldRebate, skyWealth};
constexpr int beginAnewEachDay[] = {spentDaily, firstRechargeDaily, loginGift, channelLogin};
constexpr int haveLimitsOfADay[] = {giftShop, vipShop, jadeShop, kingBreakExchange};
// Goods that are offered even if the player can't pay: a tap on their button tells him so, or leads to recharging.
constexpr int offeredToAll[] = {groupOffers, discountList, discountShop,       treasureBoxSold,
                                valuePacks,  oneYuan,      mergedDiscountShop, presaleShop};

FromFiles entriesForDeeds(+[] {
  std::vector<TableRow> entries;
  for (const TableRow entry : mydb_huodongzi_tbl)
    if (std::ranges::count(countDeeds, pageTypeOf(entry["主条目|mainId"]))) entries.push_back(entry);
  return entries;
});

// How often the player has paid each number of ingots since the activities began.
std::map<int, int>& singlePayments(PracticeCharacter& character) {
  return doneIn(editionOf(character), character.grown["single payments"]);
}

class Operator {
 public:
  explicit Operator(Player& player) : player(player) { lookedAt = 0; }

  void list(int menu) {
    activities::ActivityList list;
    list.set_menu(menu);
    for (const TableRow activity : mydb_huodongzhu_tbl)
      if (activity["活动类型|ntype"] == menu) add(*list.add_rows(), activity.key());
    player.reply(list);
  }

  void tell(int mainId) {
    lookedAt = mainId;
    if (mydb_huodongzhu_tbl.has(mainId)) player.reply(detail(mainId));
  }
  // A ranking opens above the page of its activity, and says the same about the hero.
  void tellRanking(int kind) {
    player.reply(rankingOf(lookedAt) == kind ? standingsIn(player, lookedAt, edition(lookedAt).begins)
                                             : standingsOf(player, kind));
  }
  // Tells what the hero and his guildmates have claimed for their guild: one of them for each entry.
  void tellDonations(int mainId) const {
    games::Donations donations;
    donations.set_mainid(mainId);
    const auto add = [&donations](std::string_view name, int place) {
      auto& record = *donations.add_records();
      record.set_name(utf2asc(name));
      record.set_type(place);
    };
    const std::vector<TableRow>& entries = entriesOf(mainId);
    for (int place = 0; place < std::ssize(entries); ++place)
      for (int times = timesHad(entries[place]); times > 0; --times) add(player.character.name, place);
    for (int place = 0; const auto& member : guildOf(player).members | std::views::take(std::ssize(entries)))
      if (const Person* person = findPerson(member.id)) add(person->name, place++);
    player.reply(donations);
  }
  // Returns how many rewards for deeds the player has reached. Deeds of veterans aren't counted.
  int offered() const {
    if (player.character.veteran) return 0;
    return static_cast<int>(std::ranges::count_if(
        *entriesForDeeds, [this](const TableRow& entry) { return progress(entry) >= entry["关键字1|key1"]; }));
  }
  void tellRunning() {
    activities::RunningActivities all;
    for (const TableRow activity : mydb_huodongzhu_tbl) add(*all.add_rows(), activity.key());
    player.reply(all);
  }
  // Tells the client what a payment or a new day can change: all dots, and the page that the player has looked at last.
  void tellChanges() {
    tellRunning();
    const int group = groupOf(lookedAt);
    for (const TableRow activity : mydb_huodongzhu_tbl)
      if (activity.key() == lookedAt || (group && groupOf(activity.key()) == group)) player.reply(detail(activity.key()));
  }

  Refusal claim(int mainId, int subId) {
    Refusal refusal = Refusal::notPossible;
    for (const TableRow entry : entriesOf(mainId)) {
      if (entry["子条目|subId"] != subId || !mayHave(entry)) continue;
      // Only goods need room in the bag. What the player has earned may be gone tomorrow.
      refusal = charge(player, priceOf(entry), 0, isSold(entry) ? stacksOf(giftOf(entry), ":") : std::vector<Stack>());
      if (refusal == Refusal::none && badgesFor(entry)) refusal = chargeBadges(player, badgesFor(entry));
      if (refusal != Refusal::none) continue;
      const int times = ++claims()[entry.key()];
      if (pageTypeOf(mainId) == jadeHall) takeJade(player, entry["关键字2|key2"]);
      if (pageTypeOf(mainId) == jadeShop) blackJadeSpent() += int(entry["关键字3|key3"]);
      reward(player, stacksOf(giftOf(entry), ":"));
      if (pageTypeOf(mainId) == chaosBox && ++boxesToday() <= extraBoxes(mainId))
        reward(player, {{globalValue(Global::chaosBoxExtraItem), globalValue(Global::chaosBoxExtraCount)}});
      if (pageTypeOf(mainId) == skyWealth) skyWealthDraw.join(player.character);
      if (pageTypeOf(mainId) == skyWealth && (times == 1 || times == 5)) reward(player, stacksOf(entry["文字2|text2"], ":"));
    }
    tell(mainId);
    return refusal;
  }

 private:
  // Returns the reward of an entry. Some packs hold something else for each class.
  std::string giftOf(const TableRow& entry) const {
    const Pieces lists = Split(entry["文字2|text2"], "-");
    const int type = pageTypeOf(entry["主条目|mainId"]);
    if (type == valuePacks && lists.size() >= 3) return lists[player.character.job];
    if (std::ranges::count(rebates, type)) return rebateOf(entry);
    return entry["奖励物品|awardItem"];
  }

  // Returns how many boxes a day contain more than the others.
  static int extraBoxes(int mainId) {
    const bool carnival = menuOf(mainId) == ActivityMenu::Carnival_Open;
    return globalValue(carnival ? Global::chaosBoxExtrasInCarnival : Global::chaosBoxExtras);
  }

  int& boxesToday() const { return doneToday(player.character, "chaos boxes")[0]; }

  int spentForRebates(int mainId) const {
    const auto spent = pageTypeOf(mainId) == ingotRebate ? spentSince : goldSpentSince;
    return fromBefore(player.character, 12'800) + spent(edition(mainId).begins, player.character);
  }
  // Returns the rebate of an entry. Only the last day pays one. Its share grows with each day that has been claimed.
  std::string rebateOf(const TableRow& entry) const {
    const std::vector<TableRow>& days = entriesOf(entry["主条目|mainId"]);
    if (entry.key() != days.back().key()) return "";
    std::int64_t share = 0;
    for (const TableRow& day : days)
      if (timesHad(day)) share += day["关键字2|key2"].integer();
    const bool inIngots = pageTypeOf(entry["主条目|mainId"]) == ingotRebate;
    return std::to_string(inIngots ? ingots : gold) + ":" +
           std::to_string(spentForRebates(entry["主条目|mainId"]) * share / 10'000);
  }

  static int rankingOf(int mainId) { return mydb_huodongzhu_tbl[mainId]["排行榜结算类型|RankkprizeType"]; }

  Edition edition(int mainId) const {
    const int type = pageTypeOf(mainId), entries = static_cast<int>(entriesOf(mainId).size());
    if (menuOf(mainId) == ActivityMenu::KingSign) return signInEdition(player.character);
    if (type == cumulativeRecharge) return editionOf(player.character, 14);
    if (type == carnivalDay) return editionOf(player.character, 10);
    if (type == channelRecharge && menuOf(mainId) == ActivityMenu::KELOWelfare) return thisMonth();
    const bool byEntries = entries && std::ranges::count(lastAsLongAsTheirEntries, type);
    return byEntries ? editionOf(player.character, entries) : editionOf(player.character);
  }
  int& blackJadeSpent() const { return doneIn(editionOf(player.character), player.character.grown["black jade spent"])[0]; }
  static bool isDaily(int mainId) {
    const int type = pageTypeOf(mainId);
    return std::ranges::count(beginAnewEachDay, type) || (type == dailyRecharge && menuOf(mainId) == ActivityMenu::Operate);
  }
  static bool isForADay(const TableRow& entry) {
    const int mainId = entry["主条目|mainId"];
    constexpr int whole = 2;
    return isDaily(mainId) || (std::ranges::count(haveLimitsOfADay, pageTypeOf(mainId)) && entry["关键字4|key4"] != whole);
  }
  // The only day on which an entry can be claimed; 0: any day.
  static int dayOf(const TableRow& entry) {
    const int type = pageTypeOf(entry["主条目|mainId"]);
    if (type == skyWealth || std::ranges::count(contestOfDay, type)) return entry["子条目|subId"];
    return type == dailyWealth ? entry["关键字4|key4"] : 0;
  }

  // How often each entry has been claimed. Claims of daily entries are forgotten on the next day, others in the next edition.
  std::map<int, int>& claims() const {
    constexpr int date = -1;
    std::map<int, int>& had = player.character.activityClaims;
    if (const int before = std::exchange(had[date], today()); before != today())
      std::erase_if(had, [&](const auto& claim) {
        const TableRow entry = mydb_huodongzi_tbl[claim.first];
        return claim.first != date && (isForADay(entry) || before < edition(entry["主条目|mainId"]).begins);
      });
    return had;
  }

  // Of a shared offer, all players together can buy a limited number. In the practice world, only the hero buys it.
  static bool isSharedOffer(const TableRow& entry) { return entry["序号|OAIndex"] > 0; }
  int limitOf(const TableRow& entry) const {
    constexpr int forAllPlayers = 200;
    const int limit = entry["次数限制|limitNum"];
    return isSharedOffer(entry) ? forAllPlayers : limit > 0 ? limit : isSold(entry) ? 1'000'000 : 1;
  }
  int timesHad(const TableRow& entry) const {
    const auto had = claims().find(entry.key());
    return had == claims().end() ? 0 : had->second;
  }
  // At an anniversary, only free packs are worth a dot.
  bool canHave(const TableRow& entry) const {
    const int type = pageTypeOf(entry["主条目|mainId"]);
    return mayHave(entry) && badgesFor(entry) <= player.character.badges &&
           (type == anniversaryGift ? !isSold(entry) : std::ranges::count(offeredToAll, type) || canPay(priceOf(entry)));
  }
  bool mayHave(const TableRow& entry) const {  // whether only the price can still prevent it
    const int mainId = entry["主条目|mainId"];
    const int type = pageTypeOf(mainId);
    const bool daily = type == dailyRecharge && menuOf(mainId) == ActivityMenu::Operate;
    if ((std::ranges::count(unclaimed, type) && !daily) || !entry["奖励物品|awardItem"]) return false;
    const std::int64_t goal = entry["关键字1|key1"], reached = progress(entry);
    if (std::ranges::count(stepwise, type) && goal && timesHad(entry) >= reached / goal) return false;
    if (type == treasureBoxGiven && usedForBoxes(mainId) + goal > reached) return false;
    if (std::ranges::count(forWhoeverRecharged, type) && !recharged(mainId)) return false;
    if (countsDeeds(type) && !reached) return false;
    if (!player.character.veteran && std::ranges::count(contestOfDay, type) && !hasPaidToday(entry["文字1|text1"])) return false;
    if (type == everyDayRecharge && !hasPaidOn(edition(mainId).begins + int(entry["子条目|subId"]) - 1)) return false;
    if (type == giftShop && goal > reached) return false;
    if (type == jadeHall && entry["关键字2|key2"] > jadeOf(player)) return false;
    if (type == jadeHall && jadeEverGained(player) < globalValue(Global::jadeToEnterJadeHall)) return false;
    if (type == presaleShop && entry["关键字2|key2"] > reached) return false;
    if ((type == sevenDayPurchase || type == vipShop) && entry["关键字3|key3"] > player.character.vip) return false;
    if (dayOf(entry) && dayOf(entry) != edition(mainId).present()) return false;
    if (type == skyWealth && skyWealthDraw.latest() == today()) return false;
    if (type == siegeRewards && !hasWon(entry["子条目|subId"])) return false;
    const bool open = isSold(entry) || type == anniversaryGift ? true
                      : type == rechargedOnce                  ? timesHad(entry) < paymentsFor(entry)
                      : type == siegeRanking ? rulesCity(player) && goal == std::min(3 - guildOf(player).rank, 2)
                      : type == signInTotals ? entry["关键字2|key2"] <= player.character.grown["kingSign"][static_cast<int>(goal)]
                                             : goal <= reached;
    return open && timesHad(entry) < limitOf(entry);
  }

  // Only the masters of the guilds that have won a siege claim its rewards.
  bool hasWon(int tier) const {
    const std::vector<std::string> winners = siegeWinners(player);
    return tier >= 1 && tier <= std::ssize(winners) && guildOf(player).rank == 3 && guildOf(player).name == winners[tier - 1];
  }

  // The ticket of the last stage costs recharge badges. Returns 0 for everything else.
  static int badgesFor(const TableRow& entry) {
    return pageTypeOf(entry["主条目|mainId"]) == breakSky && !entry["关键字2|key2"] ? entry["关键字1|key1"] : 0;
  }
  bool isSold(const TableRow& entry) const { return badgesFor(entry) || !priceOf(entry).empty(); }

  bool canPay(const std::vector<Stack>& price) const {
    return std::ranges::all_of(price, [this](const Stack& stack) { return held(player.character, stack.item) >= stack.count; });
  }

  // Deeds of veterans aren't counted. They are assumed to have done some of everything.
  bool countsDeeds(int type) const { return !player.character.veteran && std::ranges::count(countDeeds, type); }
  std::int64_t progress(const TableRow& entry) const {
    const int mainId = entry["主条目|mainId"], type = pageTypeOf(mainId);
    if (!countsDeeds(type)) return progress(mainId);
    const std::string_view words = entry["文字1|text1"].text();
    if (words.find("橙色装备") != words.npos) return std::ranges::count_if(player.character.items, isWornInOrange);
    const bool ofToday = std::ranges::count(ofTodaysDungeons, type) > 0;
    return deedsSince(ofToday ? today() : edition(mainId).begins, player.character, words);
  }
  static bool isWornInOrange(const std::pair<const std::int64_t, ItemRecord>& held) {
    constexpr int orange = 4;
    return held.second.btLocation == LocationType::EQUIP &&
           mydb_item_base_tbl[held.second.dwBaseID]["道具阶数|nQuality"] >= orange;
  }
  // Reads texts like "今日充值400元宝".
  bool hasPaidToday(std::string_view words) const {
    for (const auto& [word, paid] : {std::pair(std::string_view("充值"), rechargedToday(player.character)),
                                     {std::string_view("消费"), spentToday(player.character)}})
      if (const std::size_t at = words.find(word); at != words.npos)
        return paid >= std::atoi(std::string(words.substr(at + word.size())).c_str());
    return true;
  }

  bool hasPaidOn(int day) const {
    return player.character.veteran || rechargedSince(day, player.character) > rechargedSince(day + 1, player.character);
  }
  // Returns how many days without a gap the player has recharged at most.
  int longestSeriesSince(int day) const {
    int longest = 0;
    for (int series = 0; day <= today(); ++day) longest = std::max(longest, series = hasPaidOn(day) ? series + 1 : 0);
    return longest;
  }
  // Returns how many single payments have reached the goal of an entry.
  int paymentsFor(const TableRow& entry) const {
    const int goal = entry["关键字1|key1"];
    const std::map<int, int>& payments = singlePayments(player.character);
    int count = player.character.veteran && goal <= progress(entry) ? limitOf(entry) : 0;
    for (auto each = payments.lower_bound(std::max(goal, 1)); each != payments.end(); ++each) count += each->second;
    return count;
  }

  // What the player has recharged since the activity began.
  int recharged(int mainId) const {
    return rechargedSince(edition(mainId).begins, player.character) + rechargedBefore(player.character);
  }

  // The recharged ingots for which the player has already got boxes, one at a time or ten.
  std::int64_t usedForBoxes(int mainId) const {
    std::int64_t used = 0;
    for (const TableRow& entry : entriesOf(mainId)) used += timesHad(entry) * entry["关键字1|key1"].integer();
    return used;
  }

  // Returns how far the player, or all players together, have come in an activity. Recharges are always counted. For all
  // players together, and for veterans, the rest follows from the day: half of the goals on the third day, and all after a week.
  std::int64_t progress(int mainId) const {
    const std::vector<TableRow>& entries = entriesOf(mainId);
    if (entries.empty()) return 0;
    const int type = pageTypeOf(mainId);
    const auto isOneOf = [type](const auto& types) { return std::ranges::count(types, type) > 0; };
    if (type == bossAwakening) return awakeningPoints(player.character);
    if (type == badgeExchange) return badgesEver(player.character);
    const Edition now = edition(mainId);
    if (isOneOf(countDays)) return now.present();
    if (type == daysRecharged) return longestSeriesSince(now.begins);
    const bool ofToday = isDaily(mainId) || type == skyWealth || type == dailyWealth;
    const int since = ofToday ? today() : now.begins;
    const int paid = isOneOf(countRecharges)  ? rechargedSince(since, player.character)
                     : isOneOf(countSpending) ? spentSince(since, player.character)
                                              : 0;
    if (type == skyWealth) return fromBefore(player.character, 3 * entries[0]["关键字1|key1"].integer()) + paid;
    if (isOneOf(countRecharges) && !isOneOf(ofAllPlayers))
      return paid + (ofToday ? earlierToday(player.character) : rechargedBefore(player.character));
    if (!player.character.veteran) {
      if (isOneOf(countSpending) || type == contestInAll[1]) return spentSince(since, player.character);
      if (type == contestInAll[0]) return rechargedSince(since, player.character);
      if (!isOneOf(ofAllPlayers)) return 0;
    }
    const std::size_t eighths = ofToday ? 4 : std::min(now.present() + 1, 8);
    std::int64_t reached = 0;  // the highest goal so far, because those of a day's quests aren't in order
    for (const TableRow& entry : entries | std::views::take((entries.size() - 1) * eighths / 8 + 1))
      reached = std::max(reached, entry["关键字1|key1"].integer());
    return reached + (type == firstRecharge ? paid > 0 : paid);  // `firstRecharge` counts players, others count ingots
  }

  std::vector<Stack> priceOf(const TableRow& entry) const {
    const int mainId = entry["主条目|mainId"], type = pageTypeOf(mainId);
    if (type == anniversaryGift &&
        entry["子条目|subId"] >= anniversaryOf(mainId, player.hero.rolecreatetime()).value_or(latestAnniversary))
      return {};
    std::vector<Stack> price;
    if (std::ranges::count(exchanges, type))
      for (const auto& [item, count] : exchangeCosts(entry)) price.push_back({item, static_cast<int>(count)});
    for (const auto& [shop, column, currency] : shops)
      if (shop == type && entry[column]) price.push_back({currency, entry[column]});
    return price;
  }

  activities::ActivityDetail detail(int mainId) const {
    activities::ActivityDetail detail;
    detail.set_subid(mainId);
    const Edition now = edition(mainId);
    detail.set_begintime(now.beginsAt());
    // The page of the battle pass keeps the last day for claims. Here, points count and the pass is sold until it begins anew.
    detail.set_duretime(now.days + (menuOf(mainId) == ActivityMenu::DragonWarfare));
    const int type = pageTypeOf(mainId);
    const std::int64_t reached = type == kingBreak || type == kingBreakExchange ? held(player.character, items::stagePoints)
                                 : type == bossCrystals                         ? held(player.character, items::bossCrystal)
                                 : type == jadeShop          ? held(player.character, items::blackJade) + blackJadeSpent()
                                 : entriesOf(mainId).empty() ? 0
                                                             : progress(entriesOf(mainId).back());
    detail.set_dbindexvalue(type == serverWealth ? recharged(mainId) : reached);
    detail.set_dayyb(earlierToday(player.character) + rechargedToday(player.character));
    if (rankingOf(mainId) >= 0) {
      const ranking::ActivityRank standings = standingsIn(player, mainId, now.begins);
      detail.set_rank(standings.myrank());
      detail.set_rankvalue(standings.own().dwcombatscore());
    }
    std::uint32_t can = 0, had = 0;
    constexpr int bySubIds[] = {jadeHall, cumulativeRecharge, sharedRecharge};
    const bool bySubId = menuOf(mainId) == ActivityMenu::Open || std::ranges::count(bySubIds, type);
    int place = 0;
    for (const TableRow entry : entriesOf(mainId)) {
      const int bit = bySubId ? int(entry["子条目|subId"]) - 1 : place++;
      if (bit < 0 || bit >= 32) continue;
      can |= std::uint32_t(canHave(entry)) << bit;
      had |= std::uint32_t(timesHad(entry) >= limitOf(entry)) << bit;
      while (detail.infos_size() <= bit) detail.add_infos();
      activities::ActivityDetail::Entry& info = *detail.mutable_infos(bit);
      info.set_subid(entry["子条目|subId"]);
      info.set_nawardedtime(type == chaosBox ? boxesToday() : timesHad(entry));
      info.set_value(std::ranges::count(rebates, type) ? spentForRebates(mainId)
                     : type == rechargedOnce ? canHave(entry) * (std::min(limitOf(entry), paymentsFor(entry)) - timesHad(entry))
                     : type == treasureHuntRanking ? recharged(mainId)
                     : countsDeeds(type)           ? progress(entry)
                                                   : reached);
      info.set_oavalue(type == animalChessExchange ? timesHad(entry)
                       : isSharedOffer(entry)      ? limitOf(entry) - timesHad(entry)
                                                   : reached);
    }
    detail.set_canawardbit(can);
    detail.set_awardedbit(had);
    return detail;
  }

  // Each day of the first week brings activities with offers and quests of its own.
  bool hasCome(int mainId) const {
    const std::vector<TableRow>& entries = entriesOf(mainId);
    const int type = pageTypeOf(mainId);
    if (entries.empty() || (type != sevenDayPurchase && type != carnivalDay)) return true;
    return entries[0][type == carnivalDay ? "关键字3|key3" : "文字2|text2"] <= edition(mainId).present();
  }

  void add(activities::ActivityRow& row, int mainId) const {
    row.set_subid(mainId);
    row.set_isopen(hasCome(mainId) && isItsTurn(pageTypeOf(mainId), player.character, edition(mainId).begins));
    const bool isRebate = std::ranges::count(rebates, pageTypeOf(mainId));  // its dot is only for days with a share
    row.set_hasdot(row.isopen() && std::ranges::any_of(entriesOf(mainId), [&](const TableRow& entry) {
                     return canHave(entry) && canPay(priceOf(entry)) && timesHad(entry) < limitOf(entry) &&
                            (!isRebate || entry["关键字2|key2"]);
                   }));
  }

  Player& player;
  int& lookedAt = player.character.grown["activity"][0];
};

const Feature activityOperator{[](Player& player) {
  const auto service = std::make_shared<Operator>(player);
  // Earlier versions have saved the largest payment of each day.
  for (const auto& [day, ingots] : std::exchange(player.character.grown["largest recharge"], {}))
    if (ingots && day >= editionOf(player.character).begins) ++singlePayments(player.character)[ingots];
  // What the player can claim depends on what other features give.
  player.listen(player.allHaveJoined, [&player, service] {
    eachDay(player, [&player, service] {
      if (isFirstCallToday(player.character, "logins")) doesDeed(player.character, "登录");
      service->tellChanges();
    });
  });
  player.listen(player.pays, [&player, service](const Payment& payment) {
    if (const int counted = countedFor(payment)) {
      if (counted == rechargedToday(player.character)) doesDeed(player.character, "充值");  // once a day
      ++singlePayments(player.character)[counted];
    }
    service->tellChanges();
  });
  player.listen(player.slays, [&player](int monster) {
    if (isBoss(monster)) doesDeed(player.character, "首领");
  });
  player.listen(player.spends, [service] { service->tellRunning(); });  // some rewards are for spending
  // Slain monsters and other deeds can make a reward available without any request for it.
  tellWhenever(
      player,
      [&player, service] {
        return std::tuple(awakeningPoints(player.character), service->offered(), skyWealthDraw.latest(), rulesCity(player));
      },
      [service] { service->tellChanges(); });
  player.on<activities::ActivityListRequest>([=](const auto& request) { service->list(request.menu()); });
  player.on<activities::ActivityDetailRequest>([=](const auto& request) { service->tell(request.mainid()); });
  player.on<ranking::ActivityRankRequest>([=](const auto& request) { service->tellRanking(request.kind()); });
  player.on<activities::ActivityClaim>([=](const auto& request) { return service->claim(request.mainid(), request.subid()); });
  player.on<games::DonationQuery>([=](const auto& query) { service->tellDonations(query.mainid()); });
}};

}  // namespace

bool isItsTurn(int pageType, PracticeCharacter& character, int begins) {
  static const std::vector<int> turns[] = {{huntPhase1, huntPhase2, huntPhase3},
                                           {fightSoulTiers, wingTiers, gemTiers, meridianTiers}};
  constexpr int week = 7;
  for (const std::vector<int>& types : turns)
    if (const auto turn = std::ranges::find(types, pageType); turn != types.end())
      return editionOf(character, week * static_cast<int>(types.size())).numberOf(begins) / week == turn - types.begin();
  return true;
}
