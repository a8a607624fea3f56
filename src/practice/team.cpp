// The hero's team in the practice world. Two people join at once when the hero founds a team. Others invite the hero, want to
// join, or answer the hero's requests.
#include <algorithm>
#include <map>
#include <ranges>

#include "base/text.h"
#include "engine/change.h"
#include "practice/kept.h"
#include "practice/people.h"
#include "practice/player.h"
#include "practice/relations.h"
#include "practice/strikes.h"
#include "proto/team.pb.h"
#include "state/team.h"

namespace {

// The group id that tell() gives the hero while he is in a team; without one it is 0.
constexpr int teamId = 7;
constexpr double thinking = 2, invitesAfter = 90;  // seconds

// A team nearby: its leader's place in `people`, and the number of its members.
struct Led {
  int leader, members;
};
// The third team is full, so ask() refuses it with teamFull.
constexpr Led nearby[] = {{3, 2}, {5, 2}, {7, largestTeam}, {8, 2}};
// Compares addresses, not names: the person must be the entry in `people` itself, as a copy would
// never be found.
const Led* ledBy(const Person& person) {
  const auto found = std::ranges::find_if(nearby, [&](const Led& team) { return &people[team.leader] == &person; });
  return found == std::end(nearby) ? nullptr : found;
}

bool isGlad(const Person& person) { return person.level >= 60; }  // others always decline

// Names are converted for the client here. Names in requests can therefore be compared directly
// with those of members, but need asc2utf() before findPerson(). Life and position are left for
// tell() to fill in.
team::Member memberOf(const Person& person) {
  team::Member member;
  member.set_name(utf2asc(person.name));
  member.set_job(person.job);
  member.set_lev(person.level);
  member.set_onlyid(idOf(person));
  return member;
}

// The unique ids of the team's members, the leader first; 0: the hero.
std::map<int, int>& keptTeam(const Player& player) { return player.character.grown["team"]; }

// Holds the hero's team and whoever waits for his answer. `members` is what counts: methods change
// it and then call tell(), which saves the team, drops outdated requests and informs the client.
// People answer after a delay, so whatever was checked when a request came is checked again when
// its timer fires.
class Companions {
 public:
  explicit Companions(Player& player) : player(player) {
    // The keys are places, so the saved order returns and the leader is first again. An id of 0
    // brings back the hero, and an id that belongs to nobody is passed over.
    for (const auto& [place, id] : std::map(keptTeam(player)))
      if (const Person* const person = findPerson(std::int64_t{id})) add(*person);
      else if (!id) addHero();
    follow();
    player.reply(requests);
    if (members.empty()) askedLater = after(invitesAfter, [this] { isInvited(people[6]); });
  }

  // Replaces whatever team there was. The hero is added first, which makes him its leader.
  void create() {
    members.clear();
    addHero();
    for (const Person* friendly : {&people[1], &people[2]}) add(*friendly);
    tell();
    // wants() checks when the time comes whether the hero still leads and has room.
    askedLater = after(5, [this] { wants(people[4]); });
  }
  void end() {
    members.clear();
    requests.Clear();
    tell();
    // tell() sends the requests only if it removes some itself. They were emptied before it ran,
    // so they are sent here.
    player.reply(requests);
    askedLater = after(5, [this] { isInvited(people[6]); });
  }

  // The hero may invite while he leads a team or has none.
  Refusal invite(const std::string& name) {
    const Person* person = findPerson(asc2utf(name));
    const Refusal refusal = whyNot(person);
    if (refusal != Refusal::none) return refusal;
    return asks(*person, [this, person] {
      if (whyNot(person) != Refusal::none) return;  // the team has changed meanwhile
      says(*person, isGlad(*person), true);
      if (!isGlad(*person)) return;
      // The first person to accept founds the team, with the hero ahead of him as the leader.
      if (members.empty()) addHero();
      add(*person);
      tell();
    });
  }
  Refusal ask(const std::string& name) {
    const Person* person = findPerson(asc2utf(name));
    if (!members.empty()) return Refusal::notPossible;
    if (!person || isAway(*person)) return Refusal::notOnline;
    const Led* led = ledBy(*person);
    if (!led) return Refusal::hasNoTeam;
    if (led->members >= largestTeam) return Refusal::teamFull;
    return asks(*person, [this, person] {
      // While the person was thinking, the hero may have founded or joined a team.
      if (!members.empty()) return;
      says(*person, isGlad(*person), false);
      if (isGlad(*person)) join(*person);
    });
  }
  Refusal answer(const team::Answer& answer) {
    auto& waiting = answer.invitation() ? *requests.mutable_invitedata() : *requests.mutable_applylist();
    const auto found = std::ranges::find(waiting, answer.name(), [](const team::Member& member) { return member.name(); });
    if (found == waiting.end()) return Refusal::notThere;
    // Checked before the request is removed, so that it stays in the list and can be accepted once
    // there is room.
    if (answer.agree() && !answer.invitation() && members.size() >= largestTeam) return Refusal::teamFull;
    waiting.erase(found);
    player.reply(requests);
    if (!answer.agree()) return Refusal::none;
    const Person& friendly = *findPerson(asc2utf(answer.name()));
    // tell() clears the invitations as soon as there is a team, so join() starts with no members.
    if (answer.invitation()) {
      join(friendly);
    } else {
      add(friendly);
      tell();
    }
    return Refusal::none;
  }
  // Only the leader can do this, and not to himself. An unknown name changes nothing.
  void kick(const std::string& name) {
    if (leads() && name != members[0].name())
      std::erase_if(members, [&](const team::Member& member) { return member.name() == name; });
    tell();
  }
  // Runs every second, so that level, life and position stay current. tell() sends nothing if they
  // are the same as before.
  void follow() {
    if (!members.empty()) tell();
  }
  void lead(const std::string& name) {
    if (!leads()) return;
    const auto next = std::ranges::find(members, name, [](const team::Member& member) { return member.name(); });
    if (next == members.end()) return;
    // Moves the new leader to the front and keeps the order of the others: from A, B, C, D with C
    // chosen comes C, A, B, D.
    std::rotate(members.begin(), next, next + 1);
    requests.clear_applylist();  // these requests were for the previous leader
    player.reply(requests);
    tell();
  }

 private:
  bool leads() const { return !members.empty() && isHero(members[0]); }
  bool isHero(const team::Member& member) const { return member.onlyid() == player.character.id; }
  // The order decides who leads: the host comes first, and the hero is third.
  void join(const Person& host) {
    for (const Person* each : {&host, &people[9]}) add(*each);
    addHero();
    tell();
  }

  // Accepts null for a name that nobody has. isTeammate() reads the saved team, so the last check
  // relies on tell() having run after each change.
  Refusal whyNot(const Person* invited) const {
    if (!members.empty() && !leads()) return Refusal::notPossible;
    if (!invited || isAway(*invited)) return Refusal::notOnline;
    if (members.size() >= largestTeam) return Refusal::teamFull;
    return ledBy(*invited) || isTeammate(player, invited->name) ? Refusal::hasTeam : Refusal::none;
  }
  // There is one timer for each person, shared by invite() and ask(): until he has answered one
  // request, another to him is refused.
  Refusal asks(const Person& person, std::function<void()> decides) {
    Timer& answer = answers[idOf(person)];
    if (answer.running()) return Refusal::stillUnderWay;
    answer = after(thinking, std::move(decides));
    return Refusal::none;
  }
  void says(const Person& person, bool agrees, bool toInvitation) {
    team::Answered answered;
    answered.set_name(utf2asc(person.name));
    answered.set_agree(agrees);
    answered.set_invitation(toInvitation);
    player.reply(answered);
  }

  // The timer may fire after the hero has found a team; then the invitation is dropped.
  void isInvited(const Person& by) {
    if (members.empty()) waits(by, *requests.mutable_invitedata());
  }
  void wants(const Person& person) {
    if (leads() && members.size() < largestTeam && !isTeammate(player, person.name)) waits(person, *requests.mutable_applylist());
  }
  using Waiting = google::protobuf::RepeatedPtrField<team::Member>;
  void waits(const Person& person, Waiting& list) {
    if (std::ranges::count(list, idOf(person), &team::Member::onlyid)) return;  // the person is waiting for an answer already
    *list.Add() = memberOf(person);
    player.reply(requests);
  }
  void add(const Person& person) { add(person.name, person.job, person.level, idOf(person)); }
  void addHero() { add(player.character.name, player.character.job, player.character.level, player.character.id); }
  // Neither saves nor sends anything. Call tell() once all members of a change are added, so that
  // the client sees it as one.
  void add(std::string_view name, int job, int level, std::int64_t id) {
    team::Member& member = members.emplace_back();
    member.set_name(utf2asc(name));
    member.set_job(job);
    member.set_lev(level);
    member.set_onlyid(id);
  }
  // The last step of each change. The saved team is rewritten even if the client needs no message.
  void tell() {
    const int waited = requests.invitedata_size() + requests.applylist_size();
    if (!members.empty()) requests.clear_invitedata();  // invitations are only for heroes without a team
    Waiting& asking = *requests.mutable_applylist();
    // Someone may ask to join and then accept the hero's invitation. His request goes away here,
    // or accepting it would add him twice.
    const auto joined = std::ranges::remove_if(
        asking, [this](const team::Member& one) { return std::ranges::count(members, one.onlyid(), &team::Member::onlyid) > 0; });
    asking.erase(joined.begin(), joined.end());
    if (requests.invitedata_size() + requests.applylist_size() != waited) player.reply(requests);
    team::Team told;
    std::map<int, int>& kept = keptTeam(player);
    kept.clear();
    for (int place = 0; auto& member : members) {
      // A team of a host, a companion and the hero is saved as 0: the host's id, 1: the
      // companion's id, 2: 0.
      kept[place] = isHero(member) ? 0 : static_cast<int>(member.onlyid());
      if (isHero(member)) member.set_lev(player.character.level);
      const logic::HeroRecord& hero = player.hero;
      // The hero's values come from his own record, those of the others from what is near him.
      const Bystander seen = isHero(member) ? Bystander{hero.id(), player.at.cell, hero.nnowhp(), hero.dwmaxhp()}
                                            : bystander(player, asc2utf(member.name()));
      const bool isHere = seen.role != 0;  // a member who is elsewhere is unhurt
      member.set_nowhp(isHere ? seen.life : usualLife(member.lev()));
      member.set_maxhp(isHere ? seen.mostLife : usualLife(member.lev()));
      member.set_map(isHere ? player.at.mapId : 0);
      member.set_posx(seen.at.x);
      member.set_posy(seen.at.y);
      // Only the first place is the master. The increment comes last because the saved team above
      // needs the same place.
      member.set_master(place++ == 0);
      *told.add_members() = member;
    }
    // Compares the whole message with the last one, so a single changed coordinate is enough to
    // send it.
    if (std::string news = told.SerializeAsString(); !changeTo(lastTold, news)) return;
    // The hero's record is altered only when he enters or leaves a team, not each time a member
    // moves.
    if (const int group = members.empty() ? 0 : teamId; player.hero.dwgroupid() != group) {
      logic::HeroRecord hero;
      hero.set_dwgroupid(group);
      player.alters(hero);
    }
    player.reply(told);
  }

  Player& player;
  std::vector<team::Member> members;  // its leader first
  // The last team message as bytes, for the comparison in tell().
  std::string lastTold;
  // Lives outside this object under the character's id, which is why the constructor sends what is
  // still waiting.
  team::TeamRequests& requests = remembered<team::TeamRequests>(player.character.id);
  Timer askedLater;
  std::map<std::int64_t, Timer> answers;  // people who still have to answer the hero, by their unique ids
};

// The handlers and the timer share one Companions object and keep it alive between them. Leaving
// and disbanding have the same effect, whoever leads.
const Feature companions{[](Player& player) {
  const auto own = std::make_shared<Companions>(player);
  player.every(1, [own] { own->follow(); });
  player.on<team::CreateTeam>([own](const team::CreateTeam&) { own->create(); });
  player.on<team::LeaveTeam>([own](const team::LeaveTeam&) { own->end(); });
  player.on<team::Disband>([own](const team::Disband&) { own->end(); });
  player.on<team::QueryTeams>([&player](const team::QueryTeams&) {
    team::NearbyTeams told;
    for (const auto& [leader, members] : nearby) {
      team::NearbyTeams::Entry& entry = *told.add_teams();
      *entry.mutable_leader() = memberOf(people[leader]);
      entry.set_members(members);
    }
    player.reply(told);
  });
  player.on<team::Join>([own](const team::Join& request) { return own->ask(request.name()); });
  player.on<team::Invite>([own](const team::Invite& request) { return own->invite(request.name()); });
  player.on<team::Answer>([own](const team::Answer& answer) { return own->answer(answer); });
  player.on<team::Kick>([own](const team::Kick& request) { own->kick(request.name()); });
  player.on<team::MakeLeader>([own](const team::MakeLeader& request) { own->lead(request.name()); });
}};

}  // namespace

// Goes by the saved ids, so callers need no access to Companions. A name that nobody has gives
// false.
bool isTeammate(const Player& player, std::string_view name) {
  const Person* const person = findPerson(name);
  return person && std::ranges::count(keptTeam(player) | std::views::values, idOf(*person)) > 0;
}
