// The hero's guild.
#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "base/event.h"
#include "base/per_login.h"
#include "base/request_end.h"

namespace guildPower {
enum Rank { member, elder, viceLeader, leader };
}
std::string_view getGuildPowerName(int rank);

struct GuildDetail {
  std::string szMasterName;  // like the others, as shown
  std::vector<std::string> szSecondMasterNames;
  std::int64_t dwNowExp64 = 0;  // its funds
  int dwLevel = 1;
  int btClanPower = guildPower::member;  // the hero's rank
  std::int64_t contribution = 0;         // that he can still spend
  std::int64_t gathered = 0, wanted = 0;  // what all have given, and for the next level; 0 at the highest
  int room = 0;                           // for members; 0: not told
  bool isLedBy(const std::string& fullname) const;  // as master or vice master
};
inline PerLogin<GuildDetail> guildDetail;
inline const GuildDetail& guildHall_getGuildDetail() { return *guildDetail; }
inline std::int64_t getContributionValue() { return guildDetail->contribution; }
inline Event<> guildChanged;
inline Event<> guildLeft;  // or he was thrown out; its pages close

struct GuildMember {
  std::string name;  // as shown
  int btClanPower = guildPower::member, dwLevel = 0;
  std::int64_t nFighting = 0, contribution = 0;
  bool online = false;
  int job = 0, sex = 0, nPeakLevel = 0;
  std::int64_t onlyid = 0;
};
inline PerLogin<std::vector<GuildMember>> guildMembers;  // as of the last question
Sent askForGuildMembers();                               // the answer comes as guildChanged

void appointGuildMember(const std::string& name, guildPower::Rank);  // as leader: he takes the hero's place
void expelGuildMember(const std::string& name);
Sent leaveGuild();     // the master can't
Sent dissolveGuild();  // he alone can
inline constexpr int goldPerDonation = 10'000, contributionPerDonation = 10;
void donateToGuild(std::int64_t gold);  // a multiple of it
