// Red packets: ingots that a player shares out. The first players to open one get a part each.
#pragma once
#include <cstdint>
#include <deque>
#include <optional>
#include <string>
#include <vector>

#include "base/event.h"
#include "base/request_end.h"
#include "state/per_sign_in.h"

struct PacketPlayer {
  std::string userName;
  int job = 0, sex = 0;
};
struct RedPacketNotice {
  std::int64_t onlyid = 0;
  PacketPlayer sender;
  double time = 0;  // run time at which it came
};
struct RedPacketOpenResult {
  std::int64_t onlyid = 0;
  PacketPlayer masterInfo;
  enum { won = 0, allGone = 2, hadBefore = 3 };
  int errorid = won;
  int value = 0;
};
struct RedPacketOpenLog {
  struct Claim {
    PacketPlayer ownerInfo;
    int value = 0;
  };
  PacketPlayer masterInfo;
  int value = 0, number = 0;  // ingots in all, and in how many parts
  std::vector<Claim> log;     // in the order in which they were taken
};

// The packets that the player can still open, the oldest first. Each of them waits for twenty seconds.
inline PerSignIn<std::deque<RedPacketNotice>> waitRedPacketList;
std::optional<RedPacketNotice> getTheFirstRedPacket();  // removes it from the list
void putBack(const RedPacketNotice&);                   // returns a packet to the list, if the player hasn't opened it
inline Event<> redPacketsChanged;

Sent Send_Msg_28_21(std::int64_t onlyid);  // opens a packet
inline Event<RedPacketOpenResult> redPacketOpened;
void send_msg_28_23(std::int64_t onlyid);  // asks which players got how much
inline Event<RedPacketOpenLog> redPacketLogTold;
