// The hero's team in the practice world. Two passers-by are glad to join him.
#include <algorithm>

#include "base/text.h"
#include "practice/kept.h"
#include "practice/people.h"
#include "practice/player.h"
#include "practice/relations.h"
#include "proto/team.pb.h"
#include "state/team.h"

namespace {

constexpr int teamId = 7;

team::Member memberOf(const Person& person) {
  team::Member member;
  member.set_name(utf2asc(person.name));
  member.set_job(person.job);
  member.set_lev(person.level);
  member.set_onlyid(idOf(person));
  return member;
}

struct OwnTeam {
  std::vector<team::Member> members;
  std::string leader;
  team::TeamRequests requests;
};

class Companions {
 public:
  explicit Companions(Player& player) : player(player) {
    follow();
    player.reply(requests);
  }

  void create() {
    members.clear();
    add(player.character.name, player.character.job, player.character.level, player.character.id);
    for (const Person* friendly : {&people[1], &people[2]})
      add(friendly->name, friendly->job, friendly->level, idOf(*friendly));
    leader = members[0].name();
    tell();
    askedLater = after(5, [this] { wants(people[4]); });
  }
  void end() {
    members.clear();
    requests.Clear();
    tell();
    player.reply(requests);
    askedLater = after(5, [this] {
      if (members.empty()) *requests.add_invitedata() = memberOf(people[6]);
      player.reply(requests);
    });
  }
  void join(const std::string& name) {
    const Person* host = findPerson(asc2utf(name));
    if (!host || !members.empty()) return;
    for (const Person* each : {host, &people[9]}) add(each->name, each->job, each->level, idOf(*each));
    add(player.character.name, player.character.job, player.character.level, player.character.id);
    leader = name;
    tell();
  }
  void answer(const team::Answer& answer) {
    auto& waiting = answer.invitation() ? *requests.mutable_invitedata() : *requests.mutable_applylist();
    const auto found = std::ranges::find(waiting, answer.name(), [](const team::Member& member) { return member.name(); });
    if (found == waiting.end()) return;
    waiting.erase(found);
    player.reply(requests);
    if (!answer.agree()) return;
    if (answer.invitation()) return join(answer.name());
    const Person& friendly = *findPerson(asc2utf(answer.name()));
    if (members.size() < largestTeam) add(friendly.name, friendly.job, friendly.level, idOf(friendly));
    tell();
  }
  void kick(const std::string& name) {
    if (name != leader) std::erase_if(members, [&](const team::Member& member) { return member.name() == name; });
    tell();
  }
  void follow() {
    if (!members.empty()) tell();
  }
  void lead(const std::string& name) {
    for (const team::Member& member : members)
      if (member.name() == name) leader = name;
    requests.clear_applylist();  // who wants to join asks the new one
    player.reply(requests);
    tell();
  }

 private:
  void wants(const Person& person) {
    if (members.empty() || leader != utf2asc(player.character.name)) return;
    *requests.add_applylist() = memberOf(person);
    player.reply(requests);
  }
  void add(std::string_view name, int job, int level, std::int64_t id) {
    team::Member& member = members.emplace_back();
    member.set_name(utf2asc(name));
    member.set_job(job);
    member.set_lev(level);
    member.set_maxhp(level * 1000);
    member.set_nowhp(level * (1000 - 120 * static_cast<int>(members.size() - 1)));
    member.set_onlyid(id);
  }
  void tell() {
    if (!members.empty() && requests.invitedata_size() > 0) {  // nobody invites who has a team
      requests.clear_invitedata();
      player.reply(requests);
    }
    team::Team told;
    constexpr int apart = 4;  // they keep near him
    int place = 0;
    for (team::Member& member : members) {
      member.set_map(player.at.mapId);
      member.set_posx(player.at.cell.x + apart * place++);
      member.set_posy(player.at.cell.y + apart / 2);
    }
    for (team::Member& member : members) {
      member.set_master(member.name() == leader);
      *told.add_members() = member;
    }
    logic::HeroRecord hero;
    hero.set_dwgroupid(members.empty() ? 0 : teamId);
    player.alters(hero);
    player.reply(told);
  }

  Player& player;
  OwnTeam& own = remembered<OwnTeam>(player.character.id);
  std::vector<team::Member>& members = own.members;
  std::string& leader = own.leader;
  team::TeamRequests& requests = own.requests;
  Timer askedLater;
};

const Feature companions{[](Player& player) {
  const auto own = std::make_shared<Companions>(player);
  player.listen(player.entersMap, [own] { own->follow(); });
  player.on<team::CreateTeam>([own](const team::CreateTeam&) { own->create(); });
  player.on<team::LeaveTeam>([own](const team::LeaveTeam&) { own->end(); });
  player.on<team::Disband>([own](const team::Disband&) { own->end(); });
  player.on<team::QueryTeams>([&player](const team::QueryTeams&) {
    team::NearbyTeams told;
    for (const int leader : {3, 5, 7, 8}) {
      team::NearbyTeams::Entry& entry = *told.add_teams();
      *entry.mutable_leader() = memberOf(people[leader]);
      entry.set_members(leader == 7 ? largestTeam : 2);
    }
    player.reply(told);
  });
  player.on<team::Join>([own](const team::Join& request) { own->join(request.name()); });
  player.on<team::Answer>([own](const team::Answer& answer) { own->answer(answer); });
  player.on<team::Kick>([own](const team::Kick& request) { own->kick(request.name()); });
  player.on<team::MakeLeader>([own](const team::MakeLeader& request) { own->lead(request.name()); });
}};

}  // namespace

bool isTeammate(const Player& player, std::string_view name) {
  const std::string told = utf2asc(std::string(name));
  return std::ranges::count(remembered<OwnTeam>(player.character.id).members, told,
                            [](const team::Member& member) { return member.name(); }) > 0;
}
