// The best of the practice world, and what there is to see of them.
#include "state/ranking.h"

#include <algorithm>

#include "base/classes.h"
#include "base/text.h"
#include "practice/belongings.h"
#include "practice/deeds.h"
#include "practice/growing.h"
#include "practice/people.h"
#include "practice/player.h"
#include "practice/recharges.h"
#include "practice/relations.h"
#include "practice/standings.h"
#include "practice/strength.h"
#include "practice/strikes.h"
#include "state/companions.h"
#include "state/cultivation.h"
#include "state/growing_messages.h"
#include "state/items.h"
#include "state/powers.h"
#include "world/roles.h"

namespace {

// Takes only the names from standingsOf(), so both pages show the same order. They are already in
// the client's encoding and must not be converted again.
void tellRechargeLeaders(Player& player) {
  ranking::RankRecord told;
  told.set__type(byRecharge);
  const ranking::ActivityRank all = standingsOf(player, byRecharge);
  for (const auto& place : all.info()) told.add_info()->set_szname(place.szname());
  player.reply(told);
}

void tellRanking(Player& player, int type) {
  constexpr int lastOfLevels = 7;
  if (type == byRecharge) return tellRechargeLeaders(player);
  if (type < 0 || type > lastOfLevels) return;
  // Types 0 to 3 rank by power and 4 to 7 by level, each for classes 0, 1, 2 and then all. Type 6
  // is class 2 (6 % 4) by level.
  const int job = type % 4;  // 3: all classes
  const bool byLevel = type >= 4;
  ranking::RankRecord told;
  told.set__type(type);
  const auto add = [&](std::int64_t id, const std::string& name, const std::string& clan, int ofJob, std::int64_t value) {
    constexpr int all = 3;
    if (job != all && job != ofJob) return;
    ranking::stHumanRankInfo& info = *told.add_info();
    info.set_dwonlyid(id);
    info.set_szname(utf2asc(name));
    info.set_szclanname(utf2asc(clan));
    info.set_job(ofJob);
    info.set_value(value);
  };
  for (const Person* champion : everybody())
    add(idOf(*champion), champion->name, guildNameOf(player, *champion), champion->job,
        byLevel ? champion->level : champion->power());
  const PracticeCharacter& own = player.character;
  // add() converts from UTF-8, so the guild's name from the hero's record has to be turned back
  // into it first.
  add(own.id, own.name, asc2utf(player.hero.szclanname()), own.job, byLevel ? own.level : fightPower(own));
  // The sort is stable and the hero was added last, so he stands behind others with the same
  // value.
  std::stable_sort(told.mutable_info()->begin(), told.mutable_info()->end(),
                   [](const auto& a, const auto& b) { return a.value() > b.value(); });
  constexpr int ranked = 100;
  // With 130 entries, more is 30, and those from index 100 on are dropped.
  if (const int more = told.info_size() - ranked; more > 0) told.mutable_info()->DeleteSubrange(ranked, more);
  player.reply(told);
}

constexpr int slain = 14, hunts = 24;  // rankings by bosses and by treasure hunts
bool isOfDeeds(int kind) { return kind == slain || kind == hunts; }

// Returns the hero's value for rankings that count what players have paid or done.
int scoreOf(PracticeCharacter& hero, int kind, int since) {
  constexpr int today = 16, spent[] = {21, 22, 25};
  // Kinds 14 and 24 count deeds, 16 what was paid today, 21, 22 and 25 what was spent, and the
  // rest what was recharged. `since` plays no part for 16.
  if (isOfDeeds(kind)) return fromBefore(hero, 26) + deedsSince(since, hero, kind == slain ? "首领" : "寻宝");
  if (kind == today) return earlierToday(hero) + rechargedToday(hero);
  return std::ranges::count(spent, kind) ? fromBefore(hero, 1688) + spentSince(since, hero)
                                         : rechargedBefore(hero) + rechargedSince(since, hero);
}

}  // namespace

// The values of other players follow from their levels.
ranking::ActivityRank standingsOf(Player& player, int kind, int since, int least) {
  ranking::ActivityRank told;
  told.set_kind(kind);
  // Stays -1 if the hero isn't in the list: his value is below `least`, or he was taken off the
  // end.
  told.set_myrank(-1);
  told.set_refresh(10);
  using Place = ranking::ActivityRank::Place;
  static constexpr int levels[] = {4, 5, 6, 7}, offices[] = {17, 20};
  constexpr int wings = 8, mount = 9, veins = 10, recharge = 15, fightSouls = 18, innerPowers = 19;
  // Picks the field by which this kind is ranked. Kinds without a field of their own use the
  // combat score, which is filled below with power, payments or deeds.
  const auto valueOf = [kind](const Place& place) -> std::int64_t {
    if (std::ranges::count(levels, kind)) return place.dwlevel();
    if (std::ranges::count(offices, kind)) return place.dwnowoffice();
    return kind == wings         ? place.dwwing()
           : kind == mount       ? place.dwride()
           : kind == veins       ? place.dwdragun()
           : kind == fightSouls  ? place.dwdouhun()
           : kind == innerPowers ? place.dwneigong()
                                 : place.dwcombatscore();
  };
  // 24 is above 20 too, so the deeds have to be excluded before a kind counts as paid. 15, 16 and
  // 22 are paid; 14 and 24 count deeds; 17 is neither.
  const bool counts = isOfDeeds(kind), paid = !counts && (kind == recharge || kind == recharge + 1 || kind > offices[1]);
  std::vector<Place> places;
  for (const Person& champion : people) {
    Place& place = places.emplace_back();
    place.set_szname(utf2asc(champion.name));
    // One field for three measures: the level stands for deeds, a tenth of the power for payments.
    // The hero's own field below must be filled by the same cases, or the two couldn't be
    // compared.
    place.set_dwcombatscore(counts ? champion.level : paid ? champion.power() / 10 : champion.power());
    place.set_dwlevel(champion.level);
    // Whole numbers, rounded down: level 95 makes wings 23, mount 31, veins 7, office 4, fight
    // soul 15 and inner powers 19.
    place.set_dwwing(champion.level / 4);
    place.set_dwride(champion.level / 3);
    place.set_dwdragun(champion.level / 12);
    place.set_dwnowoffice(champion.level / 20);
    place.set_dwdouhun(champion.level / 6);
    place.set_dwneigong(champion.level / 5);
  }
  PracticeCharacter& character = player.character;
  Place& own = *told.mutable_own();
  own.set_szname(utf2asc(character.name));
  own.set_dwcombatscore(paid || counts ? scoreOf(character, kind, since) : fightPower(character));
  own.set_dwlevel(character.level);
  // The levels of a power are kept under its function's number as text, with the level itself at
  // key 0.
  own.set_dwwing(character.grown[std::to_string(features::wings)][0]);
  own.set_dwride(levelIn(character, mounts));
  own.set_dwdragun(character.dragonVeins);
  own.set_dwnowoffice(levelIn(character, officialRank));
  own.set_dwdouhun(levelIn(character, fightSoul));
  own.set_dwneigong(levelIn(character, innerPower));
  // A hero who has caught up with somebody stands before him, so that something is always missing for the next place.
  if (valueOf(own) >= least) places.insert(places.begin(), own);
  std::ranges::stable_sort(places, std::greater(), valueOf);
  // Without a condition to meet, the hero isn't ranked behind all others.
  if (!least && places.back().szname() == own.szname()) places.pop_back();
  for (const Place& place : places) {
    *told.add_info() = place;
    // The place has just been added, so the size of the list is its rank, counted from 1.
    if (place.szname() == own.szname()) told.set_myrank(told.info_size());
  }
  return told;
}

namespace {

// If a person is on the hero's map, adds the role's id to the record, and tells the role's statuses.
void showStates(Player& player, const Person& person, logic::HeroRecord& hero) {
  const int role = bystander(player, person.name).role;
  if (!role) return;
  // The page and the statuses must name the same role, so show() calls this before it sends the
  // page.
  hero.set_id(role);
  logic::Buffs states;
  states.set_id(role);
  constexpr int halfAnHour = 1800;
  // The seconds to the next full half hour: at time 4000, 4000 % 1800 = 400 leaves 1400. On the
  // half hour itself it is 1800, never 0, so status 1002 always gets a remaining time below.
  const int left = static_cast<int>(halfAnHour - server.time() % halfAnHour);
  for (const auto& [status, seconds] : {std::pair(1001, 0), {1002, left}}) {
    logic::Buffs::Buff& buff = *states.add_buffs();
    buff.set_statusid(status);
    buff.set_lev(1);
    if (seconds) buff.set_residualtime(1000 * seconds);
  }
  player.reply(states);
}

// What role pages show of somebody.
struct Portrait {
  // Two messages that are filled together, and sent one after the other by show().
  logic::PlayerDetails details;
  ranking::PlayerFeatures strengths;

  void add(FunctionId function, const std::map<int, int>& levels) { *strengths.add_features() = grownMessage(function, levels); }
  void setPatterns(const std::map<int, int>& levels) {
    *details.mutable_patterns() = grownMessage(features::battlePatterns, levels).levels();
  }
};

Portrait portraitOfHero(Player& player) {
  Portrait portrait;
  *portrait.details.mutable_hero() = player.hero;
  // Features without any levels are left out.
  for (const Growing* feature : everyGrowing())
    if (const std::map<int, int>& levels = levelsOf(player, *feature); !levels.empty())
      portrait.add(feature->rules.function, levels);
  // Items in the bag stay in the same map, so the location tells which are worn. The page gets the
  // row of an item, not its own id.
  for (const auto& [itemId, item] : player.character.items)
    if (item.btLocation == LocationType::EQUIP) portrait.details.add_worn(item.dwBaseID);
  portrait.setPatterns(levelsOf(player, battlePatterns));
  return portrait;
}

// Other players wear the best equipment for their level.
Portrait portraitOf(const Person& person, Player& player) {
  Portrait portrait;
  std::map<int, int> best;
  for (const TableRow row : mydb_item_equip_tbl) {
    const int position = row["装备部位|nEquipPos"];
    // Each fitting row replaces the one before it at its position, so the last in the table is
    // worn. This relies on better equipment coming later there.
    if (position <= EQUIP_POS_KNEE && isFor(row["需求职业|nJob"], person.job) && row["需求等级|nNeedLev"] <= person.level)
      best[position] = row.key();
  }
  for (const auto& [position, item] : best) portrait.details.add_worn(item);
  logic::HeroRecord& hero = *portrait.details.mutable_hero();
  hero.set_strname(utf2asc(person.name));
  hero.set_szclanname(utf2asc(guildNameOf(player, person)));
  hero.set_job(person.job);
  hero.set_sex(person.sex);
  hero.set_dwlevel(person.level);
  hero.set_pkvalue(person.pkValue);
  hero.set_nfighting(person.power());
  hero.set_dwmaxhp(usualLife(person.level));
  // Level 95 has 24000 + 300 * 95 = 52500 mana.
  hero.set_dwmaxmp(24'000 + 300 * person.level);
  *hero.mutable_attributes() = shownOnRolePages(usualAttributes(person.level, person.job), person.level);
  // One level for all features: 95 makes 9.
  const int grown = person.level / 10;
  for (const FunctionId function : {features::mounts, features::innerPower, features::fightSoul, features::meridians})
    portrait.add(function, {{0, grown}});
  // Wings need a second entry for those that are shown, as the hero's own have.
  portrait.add(features::wings, {{0, grown}, {shownWings, grown}});
  portrait.setPatterns({{0, grown}, {1, grown}, {2, grown}});  // of each class
  return portrait;
}

// Shows the player the role page of the hero or of another player.
void show(Player& player, std::int64_t id) {
  // An id that belongs to no other player leads to the hero's own page.
  const Person* const other = findPerson(id);
  Portrait portrait = other ? portraitOf(*other, player) : portraitOfHero(player);
  if (other) showStates(player, *other, *portrait.details.mutable_hero());
  player.reply(portrait.details);
  player.reply(portrait.strengths);
}

const Feature rankings{[](Player& player) {
  player.on<ranking::RankRequest>([&player](const ranking::RankRequest& request) {
    // Flag 2 asks for the standings of an activity, and flag 1 is answered without a list, by the
    // type and the flag alone. Any other flag gets the usual ranking.
    if (request.flag() == 2) return player.reply(standingsOf(player, request.ranktype()));
    if (request.flag() != 1) return tellRanking(player, request.ranktype());
    ranking::RankRecord opens;
    opens.set__type(request.ranktype());
    opens.set_flag(1);
    player.reply(opens);
  });
  player.on<logic::ViewPlayer>([&player](const logic::ViewPlayer& request) { show(player, request.onlyid()); });
}};

}  // namespace
