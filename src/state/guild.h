// The hero's guild.
#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "base/event.h"
#include "base/per_login.h"

struct GuildDetail {
  std::string szMasterName;  // like the others, as shown
  std::vector<std::string> szSecondMasterNames;
  std::int64_t dwNowExp64 = 0;  // its funds
  bool isLedBy(const std::string& fullname) const;  // as master or vice master
};
inline PerLogin<GuildDetail> guildDetail;
inline const GuildDetail& guildHall_getGuildDetail() { return *guildDetail; }
inline Event<> guildChanged;
