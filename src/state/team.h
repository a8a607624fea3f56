// The hero's team, as the server keeps it.
#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "base/event.h"
#include "base/per_login.h"
#include "world/path.h"

struct TeamMember {
  std::string name;  // as shown
  int nowhp = 0, maxhp = 0;
  int master = 0;  // 1: the leader
  int job = 0, lev = 0;
  std::int64_t onlyid = 0;
  int map = 0;  // where the member is
  MapCell at;
};

struct TeamRecord {
  std::string name;  // the leader's
  struct {
    std::vector<TeamMember> members;  // the hero included, in the server's order
  } data;
  std::vector<TeamMember> applyList;   // players who ask to join
  std::vector<TeamMember> inviteData;  // players who have invited the hero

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
void askToJoin(std::string_view member);  // asks to join this player's team
// Whether the hero can invite this player: the hero has no team, or leads one that has room and doesn't include the player.
bool mayInvite(std::string_view name);
void inviteToTeam(std::string_view name);
void answerApplicant(std::string_view name, bool agree);
void answerInvitation(std::string_view leader, bool agree);
void g_sendMsg_CreateTeam_5_1();
void send_msg_5_4();  // leaves the team
// For the leader only. Members are named as shown.
void send_msg_5_14(std::string_view member);  // sends a member away
void send_msg_5_16(std::string_view member);  // makes a member the leader
void send_msg_5_21();                         // dissolves the team
