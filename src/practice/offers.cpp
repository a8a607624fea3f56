// Packs of the day, the treasure bowl and the contests between servers.
#include <algorithm>
#include <bit>

#include "base/server_clock.h"
#include "practice/editions.h"
#include "practice/mail.h"
#include "practice/money.h"
#include "practice/player.h"
#include "practice/recharges.h"
#include "practice/reward_lists.h"
#include "practice/standings.h"
#include "practice/statistics.h"
#include "practice/today.h"
#include "practice/treasure_bowl.h"
#include "practice/web.h"
#include "proto/activities.pb.h"
#include "state/activity_types.h"
#include "state/day_packs.h"
#include "state/shop.h"
#include "state/treasure_bowl.h"

namespace {

// Sells packs that are paid for and then claimed, runs a bowl whose options cost ingots and jade
// and give a reward for each day, and serves rankings over the web. The packs and the bowl keep
// their counts in maps of the character, change them on a payment or request, and then tell the
// client the whole state again. Jade has no saved balance: it is worked out from the recharges,
// less what the bowl's map says was taken. The table of contests feeds the web rankings as well as
// placeInContest(), so both count a hero's ingots alike.
constexpr int prizes = 1;
// The days of the table take turns.
int offerOfToday(PracticeCharacter& character) {
  // Starting from 1 keeps the cycle at least one day long, even if the table is empty.
  int days = 1;
  for (const TableRow pack : mydb_xianshizhigou_tbl) days = std::max<int>(days, pack["时间"]);
  return editionOf(character, days, 0).present();
}
std::vector<TableRow> packsOfToday(PracticeCharacter& character) {
  std::vector<TableRow> packs;
  for (const int offer = offerOfToday(character); const TableRow pack : mydb_xianshizhigou_tbl)
    if (pack["时间"] == offer && pack["奖励类型"] == prizes) packs.push_back(pack);
  return packs;
}

const Feature dayPacks{[](Player& player) {
  // A pack in row 7 has its payments under 7 and its claims under 107, so row keys have to stay
  // below 100 or the two would mix.
  constexpr int claims = 100;  // added to a pack's row, this is the key of its claims
  // On a new day, other packs are for sale. Those that were paid but not claimed come by letter.
  const auto kept = [&player]() -> std::map<int, int>& {
    constexpr int date = -1;
    std::map<int, int>& counts = player.character.grown["day packs"];
    if (counts[date] != today()) {
      // The whole table is searched, as the packs of the old day may no longer be among
      // packsOfToday(). Three payments and one claim leave two letters to send.
      for (const TableRow pack : mydb_xianshizhigou_tbl)
        for (int waiting = counts[pack.key()] - counts[pack.key() + claims]; waiting > 0; --waiting)
          sendDayPack(player, pack.key());
      // Replacing the map last drops the old counts and sets the date, so the letters go out once.
      counts = {{date, today()}};
    }
    return counts;
  };
  const auto tell = [&player, kept] {
    activities::DayPacks told;
    told.set_dayindex(offerOfToday(player.character));
    told.set_prizetype(prizes);
    for (const TableRow& pack : packsOfToday(player.character)) {
      activities::DayPacks::Tier& tier = *told.add_infos();
      tier.set_rank(pack["档位"]);
      tier.set_buynum(kept()[pack.key()]);
      tier.set_gotnum(kept()[pack.key() + claims]);
    }
    player.reply(told);
  };
  eachDay(player, tell);
  player.on<activities::DayPackClaim>([&player, kept, tell](const activities::DayPackClaim& request) {
    for (const TableRow& pack : packsOfToday(player.character)) {
      if (pack["档位"] != request.rank()) continue;
      // Each claim uses up one payment, so a pack paid twice takes two requests. Going through
      // kept() settles a change of day before the counts are compared.
      if (kept()[pack.key() + claims] >= kept()[pack.key()]) return Refusal::alreadyHad;
      ++kept()[pack.key() + claims];
      reward(player, stacksOf(pack["每日宝藏奖励"]));
    }
    tell();
    return Refusal::none;
  });
  player.listen(player.pays, [&player, kept, tell](const Payment& payment) {
    for (const TableRow& pack : packsOfToday(player.character))
      if (pack["关联编号"] == payment.payId && pack["充值类型"] == payment.kind) ++kept()[pack.key()];
    tell();
  });
}};

// The keys of what is saved of the treasure bowl, beside the numbers of its options.
constexpr int since = 0, jadeTaken = -1;
// Under an option's number is a set of bits: bit 0 marks the option as active, and bit n says that
// day n was claimed.
std::map<int, int>& bowlOf(Player& player) { return player.character.grown["treasure bowl"]; }

void tellBowl(Player& player) {
  activities::TreasureBowl told;
  told.set_actbegintime(asMoment(bowlOf(player)[since]));
  told.set_curgoldjade(jadeOf(player));
  told.set_totalgoldjade(jadeEverGained(player));
  for (const auto& [option, days] : bowlOf(player)) {
    if (option <= since) continue;
    activities::TreasureBowl::Option& active = *told.add_awardinfos();
    active.set_acttype(option);
    // With days 1 and 3 claimed, 11 is saved (1 + 2 + 8) and 10 is told.
    active.set_awrardgot(days & ~1);
  }
  player.reply(told);
}

// Begins another bowl a week after the last one, once everything active has been claimed. At the player's first visit, the bowl
// has begun the day before. What is left of the jade stays.
void renewBowl(std::map<int, int>& bowl) {
  constexpr int day = 24 * 60 * 60, lasting = 7;
  // Bit 0 is left out of the count, or an option would seem finished one day early.
  const auto isEmpty = [](const auto& entry) {
    const auto& [option, days] = entry;
    return option <= since || std::popcount(static_cast<unsigned>(days & ~1)) >= std::ssize(bowlDays(option));
  };
  const int yesterday = static_cast<int>(Edition{today() - 1}.beginsAt());
  if (asMoment(bowl[since]) > server.time()) bowl[since] = yesterday;  // the device's clock was ahead
  if (server.time() - asMoment(bowl[since]) < lasting * day || !std::ranges::all_of(bowl, isEmpty)) return;
  // Keys above 0 go; the taken jade under -1 has to remain, or jadeOf() would give it back.
  bowl.erase(bowl.upper_bound(since), bowl.end());
  bowl[since] = yesterday;
}

const Feature treasureBowl{[](Player& player) {
  const auto kept = [&player]() -> std::map<int, int>& { return bowlOf(player); };
  const auto tell = [&player] { tellBowl(player); };
  eachDay(player, [kept, tell] {
    renewBowl(kept());
    tell();
  });
  player.listen(player.pays, [tell](const Payment&) { tell(); });  // the player has gained jade
  player.on<activities::ActivateBowl>([&player, kept, tell](const activities::ActivateBowl& request) {
    const std::vector<TableRow>& days = bowlDays(request.acttype());
    if (days.empty() || kept().contains(request.acttype())) return Refusal::notPossible;
    const logic::HeroRecord& hero = player.hero;
    if (!admits(days[0], hero.viplevel(), hero.monthcardleftdays() > 0, hero.gotevercard()) ||
        jadeOf(player) < days[0]["激活消耗金玉"])
      return Refusal::notPossible;
    // Charging comes after all other checks, because it takes the ingots; if it refuses, nothing
    // has been saved yet.
    if (const Refusal refusal = charge(player, {{ingots, days[0]["激活消耗元宝"]}}); refusal != Refusal::none) return refusal;
    kept()[request.acttype()] = 1;
    kept()[jadeTaken] += days[0]["激活消耗金玉"];
    tell();
    return Refusal::none;
  });
  player.on<activities::BowlClaim>([&player, kept, tell](const activities::BowlClaim& request) {
    const std::vector<TableRow>& days = bowlDays(request.acttype());
    const auto active = kept().find(request.acttype());
    // The range has to be checked before the day is used as a shift and, less one, as an index.
    if (active == kept().end() || request.day() < 1 || request.day() > std::ssize(days)) return Refusal::notPossible;
    if (active->second >> request.day() & 1) return Refusal::alreadyHad;
    active->second |= 1 << request.day();
    reward(player, stacksOf(days[request.day() - 1]["奖励"]));
    tell();
    return Refusal::none;
  });
}};

// The contests between the players of all servers.
struct Contest {
  int pageType;
  const char* service;
  RankingFields fields;
  std::vector<StatisticsEntry> others;
  int ofAVeteran;  // the ingots that count for a veteran from the start
  int (*ingotsSince)(int day, PracticeCharacter&);

  int ingotsOf(PracticeCharacter& hero, int since) const { return fromBefore(hero, ofAVeteran) + ingotsSince(since, hero); }
};
// The table is built on the first call, which the initialiser of rankings below makes at startup.
// It doesn't change afterwards, so the services can hold references to its entries.
const std::vector<Contest>& contests() {
  static const std::vector<StatisticsEntry> rivals{{"醉卧长安", 18800}, {"沐晚晴", 9600}, {"青丘月", 3280}};
  constexpr RankingFields fields{"rank", "RoleName", "SumYB"}, withOwnPlace{"rank", "RoleName", "SumYB", nullptr, true};
  static const std::vector<Contest> contests{
      {PageType::crossServerRecharge, "GetInfo/AllServerRet.php", fields, rivals, 6480, rechargedSince},
      {PageType::crossServerSpending, "GetInfo/AllConsumeRet.php", fields, rivals, 6480, spentSince},
      {PageType::dragonRanking,
       "GetInfo/AllDragonRet.php",
       withOwnPlace,
       {{"[S3]醉卧长安", 128800},
        {"[S7]沐晚晴", 96480},
        {"[S2]独孤-问天", 64800},
        {"[S5]青丘月", 30000},
        {"[S3]云中鹤影", 12880},
        {"[S9]顾长风", 9880},
        {"[S6]一剑霜寒", 6480}},
       3280,
       rechargedSince}};
  return contests;
}
const std::vector<Service> rankings = [] {
  std::vector<Service> rankings;
  for (const Contest& contest : contests())
    rankings.emplace_back(contest.service, [&contest](const HttpRequest&) {
      return rankingWith(contest.others, contest.fields, [&contest](PracticeCharacter& hero) {
        return StatisticsEntry{.amount = contest.ingotsOf(hero, editionOf(hero).begins)};
      });
    });
  return rankings;
}();

}  // namespace

// An unknown page type gives an empty result. A hero without ingots gets place 0 instead of the
// last one.
PlaceInContest placeInContest(PracticeCharacter& hero, int pageType, int since) {
  const auto contest = std::ranges::find(contests(), pageType, &Contest::pageType);
  if (contest == contests().end()) return {};
  const int ingots = contest->ingotsOf(hero, since);
  return {ingots > 0 ? placeAmong(contest->others, ingots) : 0, ingots};
}

// Dividing the sum of all recharges loses no remainder between payments: 95 ingots give 9 jade,
// and 5 more make it 10.
int jadeEverGained(Player& player) {
  constexpr int ofAVeteran = 260, ingotsForJade = 10;  // as the descriptions of both activities say
  return fromBefore(player.character, ofAVeteran) + rechargedSince(0, player.character) / ingotsForJade;
}

// Where fromBefore() grants both amounts, 1000 recharged ingots give 260 + 100 - 200 = 160 jade,
// less what was taken since.
int jadeOf(Player& player) {
  constexpr int takenBefore = 200;
  return jadeEverGained(player) - fromBefore(player.character, takenBefore) - bowlOf(player)[jadeTaken];
}

// Nothing is checked here, so the caller has to compare the amount with jadeOf() first.
void takeJade(Player& player, int jade) {
  bowlOf(player)[jadeTaken] += jade;
  tellBowl(player);
}
