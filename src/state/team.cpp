#include "state/team.h"

#include <algorithm>

#include "base/messages.h"
#include "base/roles.h"
#include "base/text.h"
#include "proto/team.pb.h"

namespace {

// Some servers send a full set of places; the free ones have no name, or this one.
constexpr std::string_view freePlace = "stSingleMemberInfo";

template <class Members>
std::vector<TeamMember> read(const Members& told) {
  std::vector<TeamMember> members;
  for (const team::Member& member : told)
    if (!member.name().empty() && member.name() != freePlace)
      members.push_back({asc2utf(member.name()), member.nowhp(), member.maxhp(), member.master(),
                         std::clamp(member.job(), 0, 2), member.lev(), member.onlyid()});
  return members;
}

const On<team::Team> teamTold{[](const team::Team& told) {
  std::vector<TeamMember>& members = TeamInfo->data.members = read(told.members());
  const auto leader = std::ranges::find(members, 1, &TeamMember::master);
  TeamInfo->name = leader == members.end() ? "" : leader->name;
  teamChanged();
}};

const On<team::TeamRequests> requestsTold{[](const team::TeamRequests& told) {
  TeamInfo->applyList = read(told.applylist());
  TeamInfo->inviteData = read(told.invitedata());
  teamChanged();
}};

}  // namespace

const TeamMember* TeamRecord::nowMemberData(std::string_view name) const {
  const auto member = std::ranges::find(data.members, name, &TeamMember::name);
  return member == data.members.end() ? nullptr : &*member;
}

bool isInTeam() {
  constexpr int free = 3;  // another word for none
  const int team = PlayerPool.getHero()->dwGroupId;
  return team != 0 && team != free;
}

namespace {
template <class Request>
void askAbout(std::string_view member) {
  Request request;
  request.set_name(utf2asc(member));
  send(request);
}
}  // namespace

void g_sendMsg_CreateTeam_5_1() { send(team::CreateTeam()); }
void send_msg_5_4() { send(team::LeaveTeam()); }
void send_msg_5_14(std::string_view member) { askAbout<team::Kick>(member); }
void send_msg_5_16(std::string_view member) { askAbout<team::MakeLeader>(member); }
void send_msg_5_21() { send(team::Disband()); }
