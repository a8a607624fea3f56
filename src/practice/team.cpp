// The hero's team in the practice world. Two passers-by are glad to join him.
#include "base/text.h"
#include "practice/people.h"
#include "practice/player.h"
#include "proto/team.pb.h"

namespace {

constexpr int teamId = 7;

class Companions {
 public:
  explicit Companions(Player& player) : player(player) {}

  void create() {
    members.clear();
    add(player.character.name, player.character.job, player.character.level, player.character.id);
    for (const Person* friendly : {&people[1], &people[2]})
      add(friendly->name, friendly->job, friendly->level, idOf(*friendly));
    leader = members[0].name();
    tell();
  }
  void end() {
    members.clear();
    tell();
  }
  void kick(const std::string& name) {
    if (name != leader) std::erase_if(members, [&](const team::Member& member) { return member.name() == name; });
    tell();
  }
  void lead(const std::string& name) {
    for (const team::Member& member : members)
      if (member.name() == name) leader = name;
    tell();
  }

 private:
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
    team::Team told;
    for (team::Member& member : members) {
      member.set_master(member.name() == leader);
      *told.add_members() = member;
    }
    logic::HeroRecord hero;
    hero.set_dwgroupid(members.empty() ? 0 : teamId);
    player.reply(hero);
    player.reply(told);
  }

  Player& player;
  std::vector<team::Member> members;
  std::string leader;
};

const Feature companions{[](Player& player) {
  const auto own = std::make_shared<Companions>(player);
  player.on<team::CreateTeam>([own](const team::CreateTeam&) { own->create(); });
  player.on<team::LeaveTeam>([own](const team::LeaveTeam&) { own->end(); });
  player.on<team::Disband>([own](const team::Disband&) { own->end(); });
  player.on<team::Kick>([own](const team::Kick& request) { own->kick(request.name()); });
  player.on<team::MakeLeader>([own](const team::MakeLeader& request) { own->lead(request.name()); });
}};

}  // namespace
