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
  std::string szMasterName;  // as shown, like all names here
  std::vector<std::string> szSecondMasterNames;
  std::int64_t dwNowExp64 = 0;  // the guild's funds
  int dwLevel = 1;
  int btClanPower = guildPower::member;   // the hero's rank
  std::int64_t contribution = 0;          // that the hero can still spend
  std::int64_t gathered = 0, wanted = 0;  // gold given by all members so far, and needed for the next level; 0: highest level
  int room = 0;                           // the most members that the guild can have; 0: not told
  bool isLedBy(const std::string& fullname) const;  // whether this player is the master or a vice master
};
inline PerLogin<GuildDetail> guildDetail;
inline const GuildDetail& guildHall_getGuildDetail() { return *guildDetail; }
inline std::int64_t getContributionValue() { return guildDetail->contribution; }
inline Event<> guildChanged;
inline Event<> guildLeft;    // the hero isn't in a guild any more, and the guild's pages close
inline Event<> guildParted;  // the hero has left a guild, perhaps for another one: what its members said doesn't concern him now

struct GuildMember {
  std::string name;  // as shown
  int btClanPower = guildPower::member, dwLevel = 0;
  std::int64_t nFighting = 0, contribution = 0;
  bool online = false;
  int job = 0, sex = 0, nPeakLevel = 0;
  std::int64_t onlyid = 0;
};
inline PerLogin<std::vector<GuildMember>> guildMembers;  // as the server told them last
Sent askForGuildMembers();                               // the answer raises guildChanged

void appointGuildMember(const std::string& name, guildPower::Rank);  // a new leader replaces the hero
void expelGuildMember(const std::string& name);
Sent leaveGuild();     // the master can't leave
Sent dissolveGuild();  // only the master can
inline constexpr int goldPerDonation = 10'000, contributionPerDonation = 10;
void donateToGuild(std::int64_t gold);  // a multiple of goldPerDonation
