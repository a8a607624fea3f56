// The relations of the hero's guild to other guilds.
#pragma once
#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "base/event.h"
#include "base/per_login.h"

enum class GuildRelation { NORMAL, AGAINST, FIGHT };

struct ClanDiplomacyEntry {
  int nClanID = 0;
  std::string sClanName;  // for display
  int nLev = 0, nMember = 0, nTotalMember = 0;
  GuildRelation nStatus = GuildRelation::NORMAL;
  std::int64_t dwTime = 0, dwNextWarTime = 0;  // server times: the war's end, and the earliest start of the next one
};

struct GuildWar {
  struct Side {
    std::string sClanName, sClanMaster;  // for display
    std::int64_t dwCombat = 0;
    int nMember = 0, nTotalMember = 0, dwKill = 0;
  };
  std::int64_t dwTime = 0;  // when the war ends; 0: there is none
  Side my, other;
};

struct Diplomacy {
  static constexpr int guildsOnPage = 6;
  std::map<int, std::vector<ClanDiplomacyEntry>> pages;  // the list of all guilds: pages that were asked for, counted from 0
  int total = 0;                                         // number of guilds
  bool areFoesKnown = false;
  std::vector<ClanDiplomacyEntry> info;  // hostile guilds, and the one that is at war with the hero's
  std::optional<int> warsLeft;           // wars that can still be declared today
  std::optional<GuildWar> war;           // the last answer to send_msg_6_97()
  bool isAtWar() const;
};
inline PerLogin<Diplomacy> ClanDiplomacyInfo;
inline Event<> diplomacyChanged;

void send_msg_6_98(int page);                    // asks for a page of the list of all guilds
void send_msg_6_102();                           // asks for the hostile guilds
void send_msg_6_97();                            // asks for the present war
void send_msg_6_94(int guildId, GuildRelation);  // changes the relation to a guild
