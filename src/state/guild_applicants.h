// Players who want to join the hero's guild. Its leaders and elders decide about them.
#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "base/event.h"
#include "base/per_login.h"

struct GuildApplicant {
  std::int64_t onlyid = 0;
  std::string name;  // as shown
  int job = 0, dwLevel = 0;
  std::int64_t nFighting = 0;
};
inline PerLogin<std::vector<GuildApplicant>> guildApplicants;  // the oldest first
inline Event<> guildApplicantsChanged;

void answerGuildApplicant(std::int64_t onlyid, bool agree);
