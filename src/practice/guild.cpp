// The hero's guild in the practice world: how the hero joins one or leaves it, its members, and what they do.
#include "practice/guild.h"

#include <algorithm>

#include "base/globals.h"
#include "base/random.h"
#include "base/server_clock.h"
#include "base/text.h"
#include "practice/belongings.h"
#include "practice/daily_tasks.h"
#include "practice/people.h"
#include "practice/player.h"
#include "practice/relations.h"
#include "practice/strength.h"
#include "practice/today.h"
#include "proto/clan.pb.h"
#include "proto/guild.pb.h"
#include "state/chat.h"
#include "state/chat_text.h"
#include "state/instance_maps.h"
#include "state/known_maps.h"

namespace {

using Member = PracticeGuild::Member;

// The order counts: ranks are compared as numbers, leads() in guild.h begins at 2, and the same
// numbers go to and come from the client.
enum Rank { plain, elder, viceMaster, master };
enum Decision { takenIn = 1, turnedDown };
constexpr int topLevel = 10;
constexpr std::int64_t goldPerPortion = 10'000, contributionPerPortion = 10, fundsADay = 70'000;  // `fundsADay`: for each member
// The applicants' times are counted in runTime(), the hero's own wait for an answer in server
// time. `mostComers` limits how many applicants wait at once.
constexpr int answerSeconds = 6, firstComerAfter = 12, comersEvery = 90, mostComers = 3;

// The gold that must have been gathered in total to be at a level: 0 for level 1, 1'000'000 for 2,
// 3'000'000 for 3 and 45'000'000 for 10.
std::int64_t gatheredBy(int level) { return 500'000LL * level * (level - 1); }

// Returns the members of another guild: first its master, then people who are met everywhere, then all others.
std::vector<Member> membersOf(const OtherGuild& guild) {
  // The master of each guild in otherGuilds must be somebody whom findPerson knows, as this
  // pointer is used without a test.
  std::vector<const Person*> all{findPerson(guild.master)};
  for (const Person* person : everybody())
    if (person != all[0] && std::string_view(person->clan) == guild.name) all.push_back(person);
  // Sorting starts behind the master, who stays first. `false` sorts before `true`, so the
  // negation puts people met everywhere ahead; the id settles ties, so that the same people get
  // the same ranks each time.
  std::ranges::sort(all.begin() + 1, all.end(), {},
                    [](const Person* person) { return std::pair(!isMetEverywhere(*person), idOf(*person)); });
  std::vector<Member> members;
  for (const Person* person : all) {
    // Rank and contribution follow from the place alone: the master has 24'000, the next 12'000,
    // then 8'000 and 6'000 for the two elders; the fifth is a plain member with 4'800.
    constexpr int ranks[] = {master, viceMaster, elder, elder};
    const int place = static_cast<int>(members.size());
    members.push_back({idOf(*person), place < std::ssize(ranks) ? ranks[place] : plain, 24'000 / (place + 1)});
  }
  return members;
}

// Sets up the guild of a character who has none on record yet. The id becomes 0 first, which also
// ends the negative state that makes guildOf call this.
void begin(PracticeCharacter& character) {
  character.guild = {.id = 0};
  if (!character.veteran) return;
  character.guild = asMember(homeGuild);
  character.guild.rank = master;
  // membersOf puts the master first, so this is the one who makes way for the hero. Without it the
  // guild would have two masters.
  character.guild.members[0].rank = viceMaster;
  character.guild.comers = mostComers;
  for (const int comer : {6, 7, 9}) character.guild.applicants.push_back(idOf(people[comer]));
  character.contribution = character.contributed = 36'800;
}

// Returns the person who is the next to apply to the hero's guild, or nothing. Nobody wants a master who is much weaker.
const Person* comer(const PracticeCharacter& hero) {
  // A hero of level 30 gets applicants up to level 40.
  constexpr int above = 10;  // levels
  const PracticeGuild& guild = hero.guild;
  std::vector<const Person*> free;
  for (const Person* person : everybody()) {
    const std::int64_t id = idOf(*person);
    if (!*person->clan && person->level <= hero.level + above && !std::ranges::count(guild.applicants, id) &&
        !std::ranges::count(guild.members, id, &Member::id))
      free.push_back(person);
  }
  // The running count of comers picks the person, so successive calls go round the list: with 5
  // free people and a count of 7, it's the one at index 2. The empty list must be caught first, as
  // the remainder by 0 is undefined.
  return free.empty() ? nullptr : free[guild.comers % std::ssize(free)];
}

// Shows the hero a chat message as if this member had sent it. A member whom findPerson doesn't
// know stays silent.
void says(Player& player, const Member& member, const std::string& words, int channel = chatTypes::guild) {
  const Person* const person = findPerson(member.id);
  if (!person) return;
  logic::ChatMessage told;
  told.set_btchattype(channel);
  told.set_szname(utf2asc(person->name));
  told.set_dwsrconlyid(member.id);
  told.set_nlev(person->level);
  told.set_szchatmsg(utf2asc(words));
  player.reply(told);
}

// Handles the hero's requests about guilds and, through goOn, what others do in the meantime. The
// state that lasts is in the character; this class only changes it and then tells the client.
// Changes of guild go through belongTo. The hero isn't in guild.members: the hero's rank is
// guild.rank, and counts of members need one more.
class Guildhall {
 public:
  explicit Guildhall(Player& player) : player(player) {
    eachDay(player, [this] { beginDay(); });
    if (guild.id) tellGuild(player);
    tellApplicants();
    tellAsked();
  }

  // --- Into a guild, and out of it

  Refusal found(const std::string& name) {
    if (guild.id) return Refusal::inGuildAlready;
    if (!isNameAllowed(name)) return Refusal::nameNotAllowed;
    if (guildIdOf(name)) return Refusal::nameTaken;
    // Paying comes after all other checks, so a refused name costs nothing.
    if (const Refusal refusal = charge(player, {}, globalValue(Global::goldToFoundGuild)); refusal != Refusal::none)
      return refusal;
    belongTo({.id = foundedGuild, .name = name, .rank = master});
    return Refusal::none;
  }
  // Applies to a guild, or takes the application back. The answer comes later, from answerHero.
  Refusal apply(int id, bool withdrawn) {
    if (guild.id) return Refusal::inGuildAlready;
    const OtherGuild* const asked = findGuild(id);
    if (!asked) return Refusal::notPossible;
    if (withdrawn) character.guildsAsked.erase(id);
    else if (asked->members >= roomOfGuild(asked->level)) return Refusal::guildFull;
    else character.guildsAsked.try_emplace(id, server.time() + answerSeconds);
    tellAsked();
    return Refusal::none;
  }
  // Answers at most one application per call, the first that is due; others wait for the next
  // call.
  void answerHero() {
    const auto due = std::ranges::find_if(character.guildsAsked, [](const auto& asked) {
      const std::int64_t left = asked.second - server.time();
      return left <= 0 || left > answerSeconds;  // too much is left if the device's clock was ahead
    });
    if (due == character.guildsAsked.end()) return;
    // The id is copied because erasing the entry below invalidates `due`.
    const int id = due->first;
    const OtherGuild* const asked = findGuild(id);
    character.guildsAsked.erase(due);
    if (!asked) return tellAsked();  // only a later version knows this guild
    const int wanted = levelWantedBy(*asked);
    const bool agrees = character.level >= wanted;
    guild::MembershipDecided told;
    told.set_decision(agrees ? takenIn : turnedDown);
    told.set_szclanname(utf2asc(asked->name));
    // belongTo also drops the other applications and tells the client so; only a refusal has to
    // send the remaining ones here.
    if (agrees) belongTo(asMember(id));
    else tellAsked();
    player.reply(told);
    if (!agrees) tellWhy(*asked, wanted);
    saveAccountsSoon();
  }
  Refusal leave() {
    if (!guild.id) return Refusal::withoutGuild;
    // A master has to appoint another one first, or dissolve the guild.
    if (guild.rank == master) return Refusal::mastersStay;
    belongTo({.id = 0});
    return Refusal::none;
  }
  Refusal dissolve() {
    if (guild.rank != master) return Refusal::rankTooLow;
    belongTo({.id = 0});
    return Refusal::none;
  }

  // --- Its members

  void tellMembers() {
    guild::Members told;
    // An empty list is sent even without a guild, so the client still gets an answer.
    if (!guild.id) return player.reply(told);
    const auto add = [&](const Member& is, const std::string& name, int job, int sex, int level, std::int64_t power) {
      auto& member = *told.add_members();
      member.set_szname(utf2asc(name));
      member.set_job(job);
      member.set_sex(sex);
      member.set_btclanpower(is.rank);
      member.set_dwlevel(level);
      member.set_nfighting(power);
      member.set_contribution(is.contribution);
      const Person* const person = findPerson(is.id);  // nullptr for the hero
      member.set_online(!person || !isAway(*person));
      member.set_onlyid(is.id);
    };
    // The hero is put together as a member for this message only. The contribution shown is that
    // to this guild, not the balance which tellGuild sends.
    add({character.id, guild.rank, character.contributed}, character.name, character.job, character.sex, character.level,
        fightPower(character));
    for (const Member& member : guild.members)
      if (const Person* person = findPerson(member.id))
        add(member, person->name, person->job, person->sex, person->level, person->power());
    player.reply(told);
  }
  // Gives a member another rank. Masters may give any rank, their own included; a vice master only
  // those below vice master.
  Refusal appoint(const std::string& name, int rank) {
    Member* const member = find(name);
    if (!member || rank < plain || rank > master) return Refusal::notThere;
    if (!isAbove(*member) || (guild.rank != master && rank >= guild.rank)) return Refusal::rankTooLow;
    member->rank = rank;
    // The hero hands over the lead, so that there is still just one master. This is also why the
    // applicants are sent again below: a plain member gets an empty list.
    if (rank == master) guild.rank = plain;
    tellGuild(player);
    tellMembers();
    tellApplicants();
    return Refusal::none;
  }
  Refusal expel(const std::string& name) {
    Member* const member = find(name);
    if (!member) return Refusal::notThere;
    if (!isAbove(*member)) return Refusal::rankTooLow;
    // The difference of the pointers is the member's index. `member` mustn't be used after the
    // erasure, as the vector closes the gap.
    guild.members.erase(guild.members.begin() + (member - guild.members.data()));
    tellGuild(player);
    tellMembers();
    return Refusal::none;
  }

  void tellApplicants() {
    guild::Applicants told;
    // Applicants stay saved when the hero's rank is too low to see them; the client just gets
    // none.
    for (const std::int64_t id : guild.rank >= elder ? guild.applicants : std::vector<std::int64_t>()) {
      const Person* const person = findPerson(id);
      if (!person) continue;
      auto& applicant = *told.add_applicants();
      applicant.set_onlyid(id);
      applicant.set_szname(utf2asc(person->name));
      applicant.set_job(person->job);
      applicant.set_dwlevel(person->level);
      applicant.set_nfighting(person->power());
    }
    player.reply(told);
  }
  Refusal answer(const guild::AnswerApplicant& answer) {
    if (guild.rank < elder) return Refusal::rankTooLow;
    const auto applicant = std::ranges::find(guild.applicants, answer.onlyid());
    // Somebody who no longer waits, for instance because the answer came twice, is passed over
    // without a message.
    if (applicant == guild.applicants.end()) return Refusal::none;
    // Only taking somebody in needs room; turning down works in a full guild too.
    if (answer.agree() && isFull()) return Refusal::guildFull;
    if (answer.agree()) guild.members.push_back({.id = answer.onlyid()});
    guild.applicants.erase(applicant);
    // The next applicant comes no sooner than 90 after this answer, even if the earlier time was
    // about to run out.
    nextComer = std::max(nextComer, runTime() + comersEvery);
    tellApplicants();
    tellMembers();
    return Refusal::none;
  }

  // Takes whole portions only: 50'000 gold is 5 portions and brings 50 contribution, while 15'000
  // is refused.
  Refusal donate(std::int64_t gold) {
    if (!guild.id) return Refusal::withoutGuild;
    if (gold <= 0 || gold % goldPerPortion) return Refusal::notPossible;
    if (const Refusal refusal = charge(player, {}, gold); refusal != Refusal::none) return refusal;
    guild.funds += gold;
    // `funds` can be spent, for instance on bosses. `gathered` isn't reduced by spending and
    // decides the guild's level.
    guild.gathered += gold;
    const std::int64_t brings = gold / goldPerPortion * contributionPerPortion;
    character.contribution += brings;
    character.contributed += brings;
    doesTask(DailyTask::donation);
    tellGuild(player);
    return Refusal::none;
  }

  // --- What members and applicants do by themselves

  void goOn() {
    // This comes first because it may bring the hero into a guild, for which the rest then applies
    // at once.
    answerHero();
    if (!guild.id) return;
    if (guild.rank >= elder && runTime() >= nextComer && std::ssize(guild.applicants) < mostComers && !isFull()) {
      // The time is set and the comer counted even if nobody suitable is found, so the search
      // isn't repeated at every call.
      nextComer = runTime() + comersEvery;
      if (const Person* const person = comer(character)) guild.applicants.push_back(idOf(*person));
      ++guild.comers;
      tellApplicants();
      saveAccountsSoon();
    }
    if (runTime() < nextCall || guild.members.empty()) return;
    // Set before the chances below are tried: if the chosen member is away or the draw isn't 0,
    // the next try is 45 later. The test for an empty guild above keeps anyOf from having nothing
    // to choose from.
    nextCall = runTime() + 45;
    const Member& member = anyOf(guild.members);
    const Person* const person = findPerson(member.id);
    if (!person || isAway(*person) || randomNumber(0, 5)) return;
    constexpr MapCell place{17, 14};
    says(player, member, "我在" + format4Loc(maps::trainingField, place) + "吹响了行会召集令，快来帮忙！");
    player.isCalled(*person, maps::trainingField, place);
  }

 private:
  // The first member who is signed in tells the hero why the guild has refused.
  void tellWhy(const OtherGuild& guild, int wanted) {
    // `guild` is the other guild here and hides the hero's. If all its members are away, the hero
    // gets no reason.
    for (const Member& member : membersOf(guild))
      if (!isAway(*findPerson(member.id)))
        return says(player, member, "我们行会只收" + std::to_string(wanted) + "级以上的侠客，练好了再来吧", chatTypes::whispered);
  }
  // The 1 is the hero. A guild of level 1 has room for 40, so it is full with 39 others.
  bool isFull() const { return std::ssize(guild.members) + 1 >= roomOfGuild(levelOf(guild)); }
  // Points into guild.members, so it holds only until that vector changes. An unknown name is
  // looked up as id 0, which no member may have.
  Member* find(const std::string& name) {
    const Person* const person = findPerson(name);
    const auto member = std::ranges::find(guild.members, person ? idOf(*person) : 0, &Member::id);
    return member == guild.members.end() ? nullptr : &*member;
  }
  // Needs a strictly lower rank: vice masters can't appoint or expel each other, nor the master.
  bool isAbove(const Member& member) const { return leads(guild) && member.rank < guild.rank; }

  // The one way into and out of a guild after the start; id 0 means out. The new guild replaces
  // the saved one in place, so references from guildOf stay valid. `contributed` counts for one
  // guild and starts again, while the balance in `contribution` stays.
  void belongTo(PracticeGuild next) {
    guild = std::move(next);
    character.contributed = 0;
    character.guildsAsked.clear();
    nextComer = runTime() + firstComerAfter;
    logic::HeroRecord hero;
    hero.set_clanid(guild.id);
    hero.set_szclanname(utf2asc(guild.name));
    player.alters(hero);
    if (guild.id) tellGuild(player);
    tellApplicants();
    tellAsked();
    // Comes last, since the listeners read the new guild, as the guild bosses do.
    player.changesGuild();
  }
  void tellAsked() {
    guild::Applied told;
    for (const auto& [id, answersAt] : character.guildsAsked) told.add_clans(id);
    player.reply(told);
  }
  // Members refill the guild's funds every day.
  void beginDay() {
    // The guild is tested first, so that a day begun without one doesn't use up its first call.
    if (!guild.id || !isFirstCallToday(character, "guild funds")) return;
    // Fills up to a floor instead of adding: with 20 others, 900'000 become 1'400'000, but
    // 2'000'000 stay as they are.
    guild.funds = std::max<std::int64_t>(guild.funds, fundsADay * std::ssize(guild.members));
    tellGuild(player);
  }

  Player& player;
  PracticeCharacter& character = player.character;
  // guildOf sets the guild up if necessary, so it is ready before the constructor's body runs.
  // `player` must be declared before the fields that are made from it.
  PracticeGuild& guild = guildOf(player);
  double nextComer = runTime() + firstComerAfter, nextCall = runTime() + 45;
};

// Each handler holds a share of the hall, which keeps it alive as long as one of them exists.
const Feature guildhall{[](Player& player) {
  const auto hall = std::make_shared<Guildhall>(player);
  player.on<clan::QueryMembers>([hall](const clan::QueryMembers&) { hall->tellMembers(); });
  player.on<guild::Found>([hall](const guild::Found& request) { return hall->found(asc2utf(request.szclanname())); });
  player.on<guild::Apply>([hall](const guild::Apply& request) { return hall->apply(request.nclanid(), request.withdrawn()); });
  player.on<guild::Leave>([hall](const guild::Leave&) { return hall->leave(); });
  player.on<guild::Dissolve>([hall](const guild::Dissolve&) { return hall->dissolve(); });
  player.on<guild::Appoint>(
      [hall](const guild::Appoint& request) { return hall->appoint(asc2utf(request.szname()), request.btclanpower()); });
  player.on<guild::Expel>([hall](const guild::Expel& request) { return hall->expel(asc2utf(request.szname())); });
  player.on<guild::AnswerApplicant>([hall](const guild::AnswerApplicant& answer) { return hall->answer(answer); });
  player.on<guild::Donate>([hall](const guild::Donate& request) { return hall->donate(request.gold()); });
  player.every(1, [hall] { hall->goOn(); });
}};

}  // namespace

// Knows ids 101 to 115, which are places 0 to 14 in the table. For 0 and for the guild that the
// hero founded it returns nullptr.
const OtherGuild* findGuild(int id) { return id >= firstGuild && id <= homeGuild ? &otherGuilds[id - firstGuild] : nullptr; }

// The level isn't saved but follows from the gold gathered: 2'999'999 is still level 2, 3'000'000
// is level 3. It stops at topLevel.
int levelOf(const PracticeGuild& guild) {
  int level = 1;
  while (level < topLevel && guild.gathered >= gatheredBy(level + 1)) ++level;
  return level;
}

// `id` must be one that findGuild knows. The gold gathered is a quarter of the way to the next
// level: for level 5, between 10 and 15 million, it is 11'250'000, from which levelOf gets 5
// again.
PracticeGuild asMember(int id) {
  const OtherGuild& guild = *findGuild(id);
  return {.id = id,
          .name = guild.name,
          .funds = fundsADay * guild.members,
          .gathered = (3 * gatheredBy(guild.level) + gatheredBy(guild.level + 1)) / 4,
          .members = membersOf(guild)};
}

PracticeGuild& guildOf(const Player& player) {
  // A negative id means that the guild was never set up; 0 is a hero who has none. That is why
  // other code should come here first instead of reading character.guild.
  if (player.character.guild.id < 0) begin(player.character);
  return player.character.guild;
}

bool isGuildmate(const Player& player, std::string_view name) {
  const Person* const person = findPerson(name);
  return person && std::ranges::count(guildOf(player).members, idOf(*person), &Member::id) > 0;
}

void tellGuild(Player& player) {
  const PracticeGuild& guild = guildOf(player);
  guild::GuildDetail detail;
  const auto add = [&](const std::string& name, int rank) {
    if (rank == master) detail.set_szmastername(utf2asc(name));
    if (rank == viceMaster) detail.add_szsecondmasternames(utf2asc(name));
  };
  add(player.character.name, guild.rank);
  // The hero and the others go through the same `add`, so the master's name is right whoever
  // leads.
  for (const Member& member : guild.members) add(findPerson(member.id) ? findPerson(member.id)->name : "", member.rank);
  const int level = levelOf(guild);
  detail.set_dwnowexp64(guild.funds);
  detail.set_dwlevel(level);
  detail.set_btclanpower(guild.rank);
  detail.set_contribution(player.character.contribution);
  detail.set_gathered(guild.gathered);
  // 0 tells that there is no further level.
  detail.set_wanted(level < topLevel ? gatheredBy(level + 1) : 0);
  detail.set_room(roomOfGuild(level));
  player.reply(detail);
}

// Two members answer, and come to the hero.
Refusal callGuild(Player& player) {
  const PracticeGuild& guild = guildOf(player);
  if (!guild.id) return Refusal::withoutGuild;
  logic::ChatMessage told;
  told.set_btchattype(chatTypes::guild);
  told.set_szname(utf2asc(player.character.name));
  told.set_dwsrconlyid(player.character.id);
  told.set_nlev(player.character.level);
  told.set_btviplv(player.character.vip);
  told.set_szchatmsg(utf2asc("我在" + format4Loc(player.at.mapId, player.at.cell) + "吹响了行会召集令，快来帮忙！"));
  player.reply(told);
  constexpr const char* answers[] = {"马上到！", "等我，这就来"};
  for (int answered = 0; const Member& member : guild.members) {
    const Person* const person = findPerson(member.id);
    // Goes through the members in their order until both answers are given out; those who are away
    // don't use one up.
    if (!person || isAway(*person) || answered == std::ssize(answers)) continue;
    // The answers come after 2 and 4 seconds. Member and place are copied, since the guild may
    // change and the hero may move on by then: they come to where the call was made. In an
    // instance they only answer. Returning false ends the repetition.
    player.every(2 + 2 * answered,
                 [&player, member, person, words = answers[answered], to = player.at.mapId, cell = player.at.cell] {
                   says(player, member, words);
                   if (!isInstanceMap(to)) player.isCalled(*person, to, cell);
                   return false;
                 });
    ++answered;
  }
  return Refusal::none;
}
