// The player's friends, enemies and blocked players.
#pragma once
#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "base/event.h"
#include "base/per_login.h"
#include "base/request_end.h"

enum Relation : int { friendsList = 0, blackList = 1, recentList = 3 };

struct FriendRecord {
  std::string szName;
  std::int64_t dwOnlyId = 0;
  int dwLevel = 0, vipLevel = 0;
  int btState = 0;  // 1: online
  int dwJob = 0, btSex = 0;
  std::int64_t dwCombatScore = 0;
  int nPeakLevel = 0;
};
using FriendRecords = std::vector<FriendRecord>;

struct Friends {
  std::map<int, FriendRecords> lists;  // by relation, in the server's order
  FriendRecords FriendAddMsg;          // friend requests that wait for the player's answer
  bool isIn(Relation, std::string_view name) const;
};
inline PerLogin<Friends> FriendInfo;
inline PerLogin<std::map<int, FriendRecord>> statues;  // the players whom statues show, by row of the NPC table
inline Event<> friendsChanged, friendRequestsChanged;
inline Event<FriendRecords> playersFound, friendsRecommended;

// Requests; the answers raise events.
void g_sendMsgGetFriends(Relation);
void g_sendMsgAddFriend(Relation, std::string_view name, std::int64_t onlyId);
void g_sendMsgDeleteFriend(Relation, const FriendRecord&);
Sent g_sendMsgAllFriendAdd(const FriendRecords& requests, bool agree);
void g_sendMsgSearchFriend(std::string_view name);
void Send_Msg_10_28();  // asks for recommended players
