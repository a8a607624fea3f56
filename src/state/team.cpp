/*
 * Keeps TeamInfo in step with the server and sends the hero's requests about teams. Messages about
 * the team and its requests replace whole lists, which read() converts, and then raise
 * teamChanged; nearby teams are only passed on through teamsTold. The requests change nothing here
 * themselves: the lists change when the server tells so. Names are converted on the way in and
 * converted back on the way out.
 */
#include "state/team.h"

#include <algorithm>

#include "base/messages.h"
#include "base/screen_stack.h"
#include "base/text.h"
#include "engine/change.h"
#include "proto/team.pb.h"
#include "world/roles.h"

namespace {

// Some servers send all places of a team. Free ones have no name, or this one.
constexpr std::string_view freePlace = "stSingleMemberInfo";

template <class Members>
std::vector<TeamMember> read(const Members& told) {
  // Names are compared before conversion, as the server sent them. Jobs outside 0 to 2 are forced
  // into that range, so 5 becomes 2.
  std::vector<TeamMember> members;
  for (const team::Member& member : told)
    if (!member.name().empty() && member.name() != freePlace)
      members.push_back({asc2utf(member.name()),
                         member.nowhp(),
                         member.maxhp(),
                         member.master(),
                         std::clamp(member.job(), 0, 2),
                         member.lev(),
                         member.onlyid(),
                         member.map(),
                         {member.posx(), member.posy()}});
  return members;
}

const On<team::Team> teamTold{[](const team::Team& told) {
  std::vector<TeamMember>& members = TeamInfo->data.members = read(told.members());
  const auto leader = std::ranges::find(members, 1, &TeamMember::master);
  // Without a leader the name is empty, so it can't keep that of an earlier team.
  TeamInfo->name = leader == members.end() ? "" : leader->name;
  if (members.empty()) TeamInfo->applyList.clear();  // there is no team to join any more
  teamChanged();
}};

const On<team::TeamRequests> requestsTold{[](const team::TeamRequests& told) {
  TeamInfo->applyList = read(told.applylist());
  TeamInfo->inviteData = read(told.invitedata());
  teamChanged();
}};

const On<team::NearbyTeams> nearbyTold{[](const team::NearbyTeams& told) {
  // Each leader goes through read() as a list of one. If it is a free place, the list comes back
  // empty and the team is left out.
  std::vector<NearbyTeam> teams;
  for (const team::NearbyTeams::Entry& entry : told.teams())
    for (const TeamMember& leader : read(std::vector{entry.leader()})) teams.push_back({leader, entry.members()});
  teamsTold(teams);
}};

const On<team::Answered> answerTold{[](const team::Answered& told) {
  PushMsg(plainText(asc2utf(told.name())) + (told.agree() ? "同意了您的" : "拒绝了您的") +
          (told.invitation() ? "组队邀请" : "入队申请"));
}};

// The hero's record also tells his team: before the team's own message, after it, or instead of it.
PerLogin<int> group;
const Listening groupTold = heroChanged.listen([] {
  const int now = PlayerPool.getHero()->dwGroupId;
  if (!changeTo(*group, now)) return;
  // Without a group, the members, the leader's name and the applicants are dropped; otherwise
  // isInTeam() would still find members. Invitations are kept, since they don't depend on having a
  // team.
  if (!now) *TeamInfo = {.inviteData = TeamInfo->inviteData};
  teamChanged();
});

void answer(std::string_view name, bool agree, bool invitation) {
  team::Answer answer;
  answer.set_name(utf2asc(name));
  answer.set_agree(agree);
  answer.set_invitation(invitation);
  send(answer);
}

}  // namespace

// The pointer leads into the member list, so it must not be kept beyond the next message that
// replaces the list. It is null if nobody has this name.
const TeamMember* TeamRecord::nowMemberData(std::string_view name) const {
  const auto member = std::ranges::find(data.members, name, &TeamMember::name);
  return member == data.members.end() ? nullptr : &*member;
}

// Either source is enough, as the group number and the member list may arrive at different times.
bool isInTeam() { return PlayerPool.getHero()->dwGroupId || !TeamInfo->data.members.empty(); }

namespace {
template <class Request>
Sent askAbout(std::string_view member) {
  Request request;
  request.set_name(utf2asc(member));
  return send(request);
}
// Confirms that the request was sent, since the other player's answer may take a while.
template <class Request>
void ask(std::string_view name, const char* what) {
  // The text is built now and owned by the callback, because `name` is only a view and may be gone
  // when the answer comes.
  askAbout<Request>(name).whenEnded([said = "已向" + plainText(name) + "发出" + what](bool answered) {
    if (answered) PushMsg(said);
  });
}
}  // namespace

void askForTeams() { send(team::QueryTeams()); }
void askToJoin(std::string_view member) { ask<team::Join>(member, "入队申请"); }
bool mayInvite(std::string_view name) {
  // A leader with 4 members listed may invite a fifth; with 5 the team is full.
  return !isInTeam() || (TeamInfo->name == PlayerPool.getHero()->fullname && TeamInfo->data.members.size() < largestTeam &&
                         !TeamInfo->nowMemberData(name));
}
void inviteToTeam(std::string_view name) { ask<team::Invite>(name, "组队邀请"); }
void answerApplicant(std::string_view name, bool agree) { answer(name, agree, false); }
void answerInvitation(std::string_view leader, bool agree) { answer(leader, agree, true); }
void g_sendMsg_CreateTeam_5_1() { send(team::CreateTeam()); }
void send_msg_5_4() { send(team::LeaveTeam()); }
// Uses askAbout() and not ask(), so no message confirms the request.
void send_msg_5_14(std::string_view member) { askAbout<team::Kick>(member); }
void send_msg_5_16(std::string_view member) { askAbout<team::MakeLeader>(member); }
void send_msg_5_21() { send(team::Disband()); }
