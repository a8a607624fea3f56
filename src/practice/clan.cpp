// Other guilds of the practice world, wars between them and the hero's guild, and the warehouse of the hero's guild.
#include <algorithm>
#include <array>
#include <numeric>
#include <utility>

#include "base/server_clock.h"
#include "base/text.h"
#include "practice/belongings.h"
#include "practice/daily_tasks.h"
#include "practice/guild.h"
#include "practice/people.h"
#include "practice/player.h"
#include "practice/relations.h"
#include "practice/strength.h"
#include "practice/strikes.h"
#include "practice/today.h"
#include "proto/clan.pb.h"
#include "state/guild_warehouse.h"
#include "state/known_items.h"

namespace {

// These numbers are saved with the character and sent to the client, so their order must stay.
enum State { neutral, hostile, war };
constexpr int levelOfMembers = 60, perPage = 6, warSeconds = 7200, truceSeconds = 3600, warsPerDay = 3, levelForWar = 2;
// The ids from here on, one for each entry of storedAtFirst, mark what other members have put into
// the warehouse.
constexpr std::int64_t firstStored = 9'000'000'001;

// The relation between the hero's guild and another one. Times are server times in seconds.
struct Relation {
  // An end or a next war of 0 means that there is none.
  State state = neutral;
  std::int64_t warEnds = 0, nextWar = 0;
};
// The first relations of a veteran's guild, by the other guild's index. Times are seconds from the hero's first visit.
const std::map<int, Relation> atFirst{{0, {war, 4200, 0}}, {1, {hostile}}, {3, {hostile, 0, 900}}};

// The key of a saved relation. The next two keys hold the end of the war and the time from which the next one is possible.
constexpr int keptPlace(int index) { return 3 * index; }
// The tally has an entry of its own, so that a new war can clear it without losing the relations.
constexpr auto keptAs = "other guilds", tallyKeptAs = "guild war kills";
// What is counted in the present war: how often the hero has killed a foe and was killed by one, and for how many minutes other
// members of his guild have fought, all together.
enum Tally { won, lost, fought, minutesCounted };

// What the other members give. An entry without a number is a single piece.
constexpr Stack storedAtFirst[] = {
    {items::roughStone, 320}, {items::refiningStone, 45}, {items::dragonSteel, 6},     {items::warmJade, 18},
    {items::guardStone, 12},  {items::mountainAxe},       {items::chainMail},          {903103},
    {items::redSunRing},      {items::skillPage, 26},     {items::dragonVeinStone, 4}, {items::fightSoulPill, 30}};

// Keeps the relations in memory and, through keep(), in the saved character. Functions outside the
// class see only the saved ones, so each change of a relation must be followed by keep().
class OtherGuilds {
 public:
  explicit OtherGuilds(Player& player) : player(player) {
    // Found before the loop, because keep() fills `kept` and would make the hero look known from
    // the second guild on. Only a hero of the home guild with nothing saved gets the first
    // relations.
    const bool isNew = kept.empty() && guildOf(player).id == homeGuild;
    for (int i = 0; i < std::ssize(relations); ++i) {
      Relation& to = relations[i];
      if (const auto state = kept.find(keptPlace(i)); state != kept.end()) {
        to.state = static_cast<State>(state->second);
        // No war can end later than one begun now, in 7200 seconds, and no truce later than 3600
        // seconds after that. Saved times beyond these are cut down.
        const std::int64_t latest = server.time() + warSeconds;  // the device's clock may have been ahead
        to.warEnds = std::min<std::int64_t>(asMoment(kept[keptPlace(i) + 1]), latest);
        to.nextWar = std::min<std::int64_t>(asMoment(kept[keptPlace(i) + 2]), latest + truceSeconds);
      } else if (const auto first = atFirst.find(i); isNew && first != atFirst.end()) {
        to = first->second;
        // Turns a span into a moment; 0 stays 0. The first war has 4200 of its 7200 seconds left,
        // so it counts as begun 50 minutes ago.
        if (to.warEnds) to.warEnds += server.time();
        if (to.nextWar) to.nextWar += server.time();
        keep(i);
      }
    }
    tellFoes();
  }
  void beginDay() {
    tellWarsLeft();
    fillStore();
  }
  // The hero has joined or left a guild. The next guild has other relations, and its own warehouse.
  void change() {
    // Writing every relation back as neutral keeps `kept` from being empty, so the first relations
    // of a veteran aren't given again at the next visit.
    kept.clear();
    relations = {};
    for (int i = 0; i < std::ssize(relations); ++i) keep(i);
    // Emptied before fillStore, which adds nothing while items of the other members are left.
    player.character.guildStore.clear();
    fillStore();
    if (guildOf(player).id) {
      tellFoes();
      tellWarsLeft();
    }
  }

  // Tells a page of guilds, the strongest first. For a hero without a guild, those that would accept the hero come first.
  void tellPage(int page) {
    clan::Guilds told;
    told.set_page(page);
    // A guild founded by the hero is one more, with the index after the last of otherGuilds. This
    // needs foundedGuild to be firstGuild plus their number, or describe() would take it for
    // another guild and read past the table.
    told.set_total(static_cast<int>(relations.size()) + (guildOf(player).id == foundedGuild));
    std::vector<int> order(told.total());
    std::iota(order.begin(), order.end(), 0);
    // Stable, so that both the guilds that would accept the hero and the rest remain ordered by
    // strength. Without a guild of the hero's, each index is one of otherGuilds.
    if (!guildOf(player).id) std::ranges::stable_partition(order, [this](int index) { return takesHero(otherGuilds[index]); });
    // With six to a page, page 1 shows the places 6 to 11. A negative page or one past the end
    // yields an empty list, which is still sent.
    for (int i = page * perPage; i >= 0 && i < std::min<int>((page + 1) * perPage, told.total()); ++i)
      describe(order[i], *told.add_guilds());
    player.reply(told);
  }
  void tellFoes() {
    clan::Foes told;
    // Wars come before mere hostility, each in the order of the guilds.
    for (const State wanted : {war, hostile})
      for (int i = 0; i < std::ssize(relations); ++i)
        if (relations[i].state == wanted) describe(i, *told.add_guilds());
    player.reply(told);
  }
  // Without a war the message goes out empty.
  void tellWar() {
    clan::War told;
    for (int i = 0; i < std::ssize(relations); ++i) {
      if (relations[i].state != war) continue;
      const OtherGuild& guild = otherGuilds[i];
      const PracticeGuild& own = guildOf(player);
      told.set_dwtime(relations[i].warEnds);
      const auto side = [](clan::War::Side& side, const std::string& name, const std::string& master, std::int64_t power,
                           int members, int most, int kills) {
        side.set_sclanname(name);
        side.set_sclanmaster(master);
        side.set_dwcombat(power);
        side.set_nmember(members);
        side.set_ntotalmember(most);
        side.set_dwkill(kills);
      };
      // Brings the minutes up to date before kills are worked out from them.
      countFights(relations[i]);
      // The hero isn't among the members, hence the 1. Kills of the others are estimated from the
      // minutes fought: 30 members in 40 minutes make 1200, so 50 kills for the hero's guild and
      // 35 for the foe, plus those by and of the hero.
      side(*told.mutable_my(), player.hero.szclanname(), masterOf(own), powerOf(own), static_cast<int>(own.members.size()) + 1,
           roomOfGuild(levelOf(own)), tally[fought] / 24 + tally[won]);
      side(*told.mutable_other(), utf2asc(guild.name), utf2asc(guild.master), guild.members * usualPower(levelOfMembers),
           guild.members, roomOfGuild(guild.level), tally[fought] / 34 + tally[lost]);
    }
    player.reply(told);
  }

  void tellWarsLeft() {
    clan::WarsLeft told;
    told.set_count(warsPerDay - warsToday());
    player.reply(told);
  }

  // Returns why the leader of the hero's guild can't set a relation to another guild. There is one war at a time.
  Refusal reasonAgainst(int index, int wanted) {
    const PracticeGuild& own = guildOf(player);
    if (!own.id) return Refusal::withoutGuild;
    if (index < 0 || index >= std::ssize(relations) || firstGuild + index == own.id) return Refusal::notPossible;
    if (wanted == war && levelOf(own) < levelForWar) return Refusal::notPossible;
    const bool fights = std::ranges::count(relations, war, &Relation::state) > 0;
    // A war under way can't be changed to anything, not even to peace. A new one also has to wait
    // for any other war and for the truce with that guild.
    if (relations[index].state == war || (wanted == war && (fights || relations[index].nextWar > server.time())))
      return Refusal::stillUnderWay;
    return wanted == war && warsToday() >= warsPerDay ? Refusal::doneToday : Refusal::none;
  }
  Refusal change(const clan::SetRelation& request) {
    const int index = request.nclanid() - firstGuild;
    // Checked here and not in reasonAgainst, which goOn also asks on behalf of a leader who isn't
    // the hero. A hero without a guild passes, to be told that reason instead.
    if (guildOf(player).id && !heroIsLeader()) return Refusal::rankTooLow;
    const Refusal refusal = reasonAgainst(index, request.state());
    if (refusal == Refusal::none) set(index, static_cast<State>(std::clamp(request.state(), 0, 2)));
    return refusal;
  }
  // Sets the relation without asking whether it's allowed, so callers must ask reasonAgainst
  // first.
  void set(int index, State state) {
    clan::Relation told;
    Relation& to = relations[index];
    to.state = state;
    if (to.state == war) {
      // The truce follows the war: one begun now ends in 7200 seconds, and the next with this
      // guild is possible in 10,800.
      to.warEnds = server.time() + warSeconds;
      to.nextWar = to.warEnds + truceSeconds;
      ++warsToday();
      // Also clears the minutes already counted, so countFights starts from 0 for the new war.
      tally.clear();
      tellWarsLeft();
    }
    keep(index);
    told.set_clanid(firstGuild + index);
    told.set_type(to.state);
    told.set_ntimes(to.warEnds);
    player.reply(told);
  }
  // Ends wars in time. A leader other than the hero begins one each day.
  void goOn() {
    for (int i = 0; i < std::ssize(relations); ++i) {
      if (relations[i].state != war) continue;
      // Counted while the state is still war, since later calls pass this guild over.
      countFights(relations[i]);
      if (relations[i].warEnds > server.time()) continue;
      // The foe stays hostile, so it remains on the list of foes.
      relations[i].state = hostile;
      keep(i);
      tellFoes();
    }
    // The count of wars today keeps the leader to one a day, and a war that the hero began earlier
    // counts too.
    if (!guildOf(player).id || heroIsLeader() || warsToday() > 0) return;
    // Drawn anew each second, so a guild that can't be fought now only delays the war until
    // another is drawn.
    const int foe = randomNumber(0, std::ssize(relations) - 1);
    if (reasonAgainst(foe, war) == Refusal::none) set(foe, war);
  }

  void tellStore() {
    clan::Warehouse told;
    for (const ItemRecord& item : player.character.guildStore) *told.add_infos() = itemMessage(item);
    player.reply(told);
  }
  Refusal give(const clan::GiveItems& request) {
    std::vector<ItemRecord>& store = player.character.guildStore;
    if (!guildOf(player).id) return Refusal::withoutGuild;
    // Spares altering the character when nothing fits. The loop checks again, because each portion
    // may take the last place.
    if (std::ssize(store) >= GUILD_REPOSITORY_MAX_CAPACITY) return Refusal::warehouseFull;
    Refusal refusal = Refusal::none;
    alter(player, [&](PracticeCharacter& character) {
      for (const clan::Portion& portion : request.items()) {
        const auto item = character.items.find(portion.i64itemid());
        // Only what lies in the bag, isn't on the stall and suffices for the number can be given.
        // Other portions are skipped and the rest goes on.
        if (item == character.items.end() || item->second.btLocation != LocationType::BAG || item->second.onStall ||
            portion.num() < 1 || portion.num() > item->second.dwCount)
          continue;
        // Portions stored before this stay given: with one place left, the first of three is
        // stored and the second ends the loop.
        if (std::ssize(store) >= GUILD_REPOSITORY_MAX_CAPACITY) return void(refusal = Refusal::warehouseFull);
        ItemRecord given = item->second;
        given.dwCount = portion.num();
        // A part of a stack may remain in the bag under the old id, so the given part needs its
        // own.
        given.i64ItemID = character.id * 100'000 + ++character.lastItem;
        store.push_back(given);
        // A leader earns nothing for gifts, just as taking costs a leader nothing. The product is
        // worked out in 64 bits.
        if (!leads(guildOf(player))) gain(std::int64_t{contributionFor(given.dwBaseID)} * given.dwCount);
        item->second.dwCount -= portion.num();
        // Erased last, because `item` is used up to here.
        if (item->second.dwCount == 0) character.items.erase(item);
      }
    });
    doesTask(DailyTask::donation);
    tellStore();
    tellGuild(player);
    return refusal;
  }
  Refusal take(const clan::TakeItems& request) {
    if (!guildOf(player).id) return Refusal::withoutGuild;
    Refusal refusal = Refusal::none;
    std::vector<ItemRecord>& store = player.character.guildStore;
    for (const clan::Portion& portion : request.items()) {
      const auto item = std::ranges::find(store, portion.i64itemid(), &ItemRecord::i64ItemID);
      if (item == store.end() || portion.num() < 1 || portion.num() > item->dwCount) continue;
      ItemRecord taken = *item;
      taken.dwCount = portion.num();
      // The price is for the portion, not for the stack: 5 pieces at 20 each cost 100.
      const std::int64_t costs = leads(guildOf(player)) ? 0 : std::int64_t{contributionOf(taken.dwBaseID)} * taken.dwCount;
      // Ends the whole request, while portions taken before it stay taken and paid.
      if (player.character.contribution < costs) {
        refusal = Refusal::contributionShort;
        break;
      }
      const auto change = [&taken](PracticeCharacter& character) {
        givePiece(character, taken);
        return Refusal::none;
      };
      // Contribution and warehouse change only after the trade has succeeded, so a refusal leaves
      // both as they were.
      if (refusal = trade(player, change); refusal != Refusal::none) break;
      player.character.contribution -= costs;
      item->dwCount -= portion.num();
      if (item->dwCount == 0) store.erase(item);
    }
    tellStore();
    tellGuild(player);
    return refusal;
  }

 private:
  // Adds the time fought since the last call, so it may be called as often as one likes. The guild
  // must be at war.
  void countFights(const Relation& to) {
    // With 4200 seconds left, 3000 have passed, which is 50 minutes.
    const int minutes = static_cast<int>(warSeconds - (to.warEnds - server.time())) / 60;  // since the war began
    // The exchange leaves only new minutes: going from 50 to 51 with 30 members adds 30, and a
    // second call within the same minute adds 0.
    tally[fought] += (minutes - std::exchange(tally[minutesCounted], minutes)) * static_cast<int>(guildOf(player).members.size());
  }
  // One number can be spent, and take() lowers it; the other only grows here and holds the total.
  void gain(std::int64_t contribution) const {
    player.character.contribution += contribution;
    player.character.contributed += contribution;
  }
  bool takesHero(const OtherGuild& guild) const {
    return player.character.level >= levelWantedBy(guild) && guild.members < roomOfGuild(guild.level);
  }
  // Members whom findPerson doesn't know add nothing.
  std::int64_t powerOf(const PracticeGuild& own) const {  // with the hero's power
    std::int64_t power = fightPower(player.character);
    for (const PracticeGuild::Member& member : own.members)
      if (const Person* person = findPerson(member.id)) power += person->power();
    return power;
  }
  // If no member has the rank of leader, the hero's own name is told.
  std::string masterOf(const PracticeGuild& guild) const {
    const auto leader = std::ranges::find(guild.members, 3, &PracticeGuild::Member::rank);
    const Person* const person = leader == guild.members.end() ? nullptr : findPerson(leader->id);
    return person ? utf2asc(person->name) : player.hero.fullname();
  }
  void describe(int index, clan::Guild& told) const {
    const PracticeGuild& own = guildOf(player);
    // The hero's guild is described from its own record, as its level and members change, and not
    // from the table.
    const bool isOwn = firstGuild + index == own.id;
    const int level = isOwn ? levelOf(own) : otherGuilds[index].level;
    told.set_nclanid(firstGuild + index);
    told.set_sclanname(utf2asc(isOwn ? own.name : otherGuilds[index].name));
    told.set_nlev(level);
    told.set_nmember(isOwn ? static_cast<int>(own.members.size()) + 1 : otherGuilds[index].members);
    told.set_ntotalmember(roomOfGuild(level));
    // A guild has no relation to itself, and a founded one has no place in `relations`.
    if (isOwn) return;
    told.set_nstatus(relations[index].state);
    told.set_dwtime(relations[index].warEnds);
    told.set_dwnextwartime(relations[index].nextWar);
  }
  // The members of another guild fill its warehouse once all that they had given is gone. They do so only once a day, so that the
  // player can't empty the warehouses of all guilds.
  void fillStore() {
    std::vector<ItemRecord>& store = player.character.guildStore;
    // Goes by the id alone, so gifts of the hero don't keep the warehouse from being filled.
    const auto isTheirs = [](const ItemRecord& item) {
      return item.i64ItemID >= firstStored && item.i64ItemID < firstStored + std::ssize(storedAtFirst);
    };
    if (!findGuild(guildOf(player).id) || std::ranges::any_of(store, isTheirs)) return;
    // Asked last, because asking uses up the day's only filling. A warehouse that still holds
    // items of the others must not spend it.
    if (!isFirstCallToday(player.character, "guild warehouse")) return;
    for (std::int64_t id = firstStored; const Stack& stack : storedAtFirst)
      store.push_back({.i64ItemID = id++, .dwBaseID = stack.item, .dwCount = static_cast<int>(stack.count)});
  }
  bool heroIsLeader() const { return guildOf(player).rank == 3; }
  // A reference, so that set() can count through it.
  int& warsToday() { return doneToday(player.character, "guild wars")[0]; }

  // Writes all three values together; the constructor relies on finding the times wherever it
  // finds a state.
  void keep(int index) {
    const Relation& to = relations[index];
    kept[keptPlace(index)] = to.state;
    kept[keptPlace(index) + 1] = static_cast<int>(to.warEnds);
    kept[keptPlace(index) + 2] = static_cast<int>(to.nextWar);
  }

  Player& player;
  std::array<Relation, std::size(otherGuilds)> relations{};
  // Both refer to the saved character, so writing to them is already saving.
  std::map<int, int>&kept = player.character.grown[keptAs], &tally = player.character.grown[tallyKeptAs];
};

const Feature others{[](Player& player) {
  const auto guilds = std::make_shared<OtherGuilds>(player);
  eachDay(player, [guilds, isThere = false]() mutable {
    guilds->beginDay();
    // Skipped at the first call, when the client can't have opened the page yet.
    if (std::exchange(isThere, true)) guilds->tellStore();  // its page may be open
  });
  player.on<clan::QueryGuilds>([guilds](const clan::QueryGuilds& request) { guilds->tellPage(request.page()); });
  player.on<clan::QueryFoes>([guilds](const clan::QueryFoes&) { guilds->tellFoes(); });
  player.on<clan::QueryWar>([guilds](const clan::QueryWar&) { guilds->tellWar(); });
  player.on<clan::SetRelation>([guilds](const clan::SetRelation& request) { return guilds->change(request); });
  player.on<clan::QueryWarehouse>([guilds](const clan::QueryWarehouse&) { guilds->tellStore(); });
  player.on<clan::GiveItems>([guilds](const clan::GiveItems& request) { return guilds->give(request); });
  player.on<clan::TakeItems>([guilds](const clan::TakeItems& request) { return guilds->take(request); });
  player.listen(player.changesGuild, [guilds] { guilds->change(); });
  // Only kills of the present foe count, and they go straight into the tally that tellWar reads.
  player.listen(player.defeats, [&player](int guild) {
    if (isAtWarWith(player, guild)) ++player.character.grown[tallyKeptAs][won];
  });
  player.listen(heroSlain, [&player](std::string_view killer) {
    const Person* const person = findPerson(killer);
    if (person && isAtWarWith(player, guildIdOf(player, *person))) ++player.character.grown[tallyKeptAs][lost];
  });
  player.every(1, [guilds] { guilds->goOn(); });
}};

}  // namespace

// Ids follow the order of otherGuilds, and 0 stands for a name that isn't among them.
int guildIdOf(std::string_view name) {
  const auto found = std::ranges::find(otherGuilds, name, &OtherGuild::name);
  return found == std::end(otherGuilds) ? 0 : firstGuild + static_cast<int>(found - otherGuilds);
}
// Reads the saved relations, as it has no access to OtherGuilds. Nothing saved means no war.
int guildAtWarWith(const Player& player) {
  const std::map<int, int>& kept = player.character.grown[keptAs];
  for (int i = 0; i < std::ssize(otherGuilds); ++i)
    if (const auto state = kept.find(keptPlace(i)); state != kept.end() && state->second == war) return firstGuild + i;
  return 0;
}
// The test for 0 is needed: without a war guildAtWarWith returns 0, and somebody without a guild
// would count as a foe.
bool isAtWarWith(const Player& player, int guild) { return guild && guild == guildAtWarWith(player); }
