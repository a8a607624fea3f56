// The hero's team, as the server keeps it.
#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "base/event.h"
#include "base/path.h"
#include "base/per_login.h"

struct TeamMember {
  std::string name;  // as shown
  int nowhp = 0, maxhp = 0;
  int master = 0;  // 1: the leader
  int job = 0, lev = 0;
  std::int64_t onlyid = 0;
  int map = 0;  // where he is
  MapCell at;
};

struct TeamRecord {
  std::string name;  // the leader's
  struct {
    std::vector<TeamMember> members;  // the hero included, in the server's order
  } data;
  std::vector<TeamMember> applyList;   // who asks to join
  std::vector<TeamMember> inviteData;  // who has invited the hero

  const TeamMember* nowMemberData(std::string_view name) const;
};
inline PerLogin<TeamRecord> TeamInfo;
inline Event<> teamChanged;

struct NearbyTeam {
  TeamMember leader;
  int members = 0;
};
inline Event<std::vector<NearbyTeam>> teamsTold;
inline constexpr int largestTeam = 5;

bool isInTeam();
void askForTeams();
void askToJoin(std::string_view member);  // his team
// The hero leads a team that has room and not him in it, or has none yet.
bool mayInvite(std::string_view name);
void inviteToTeam(std::string_view name);
void answerApplicant(std::string_view name, bool agree);
void answerInvitation(std::string_view leader, bool agree);
void g_sendMsg_CreateTeam_5_1();
void send_msg_5_4();  // leaves it
// The leader's; members by their shown names.
void send_msg_5_14(std::string_view member);  // sends him away
void send_msg_5_16(std::string_view member);  // hands him the lead
void send_msg_5_21();                         // there is no team any more
