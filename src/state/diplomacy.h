// How the hero's guild stands to the others.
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
  std::string sClanName;  // as shown
  int nLev = 0, nMember = 0, nTotalMember = 0;
  GuildRelation nStatus = GuildRelation::NORMAL;
  std::int64_t dwTime = 0, dwNextWarTime = 0;  // in server time: the war's end, and the next one's earliest start
};

struct GuildWar {
  struct Side {
    std::string sClanName, sClanMaster;  // as shown
    std::int64_t dwCombat = 0;
    int nMember = 0, nTotalMember = 0, dwKill = 0;
  };
  std::int64_t dwTime = 0;  // when it ends; 0: there is none
  Side my, other;
};

struct Diplomacy {
  static constexpr int guildsOnPage = 6;
  std::map<int, std::vector<ClanDiplomacyEntry>> pages;  // of all guilds, by page from 0; those that were asked for
  int total = 0;                                         // of guilds
  bool areFoesKnown = false;
  std::vector<ClanDiplomacyEntry> info;                  // hostile ones, and the one at war with the hero's
  std::optional<int> warsLeft;                           // that can be declared today
  std::optional<GuildWar> war;                           // the answer to the last question
  bool isAtWar() const;
};
inline PerLogin<Diplomacy> ClanDiplomacyInfo;
inline Event<> diplomacyChanged;

void send_msg_6_98(int page);  // asks for a page of all guilds
void send_msg_6_102();         // for the hostile ones
void send_msg_6_97();          // for the war
void send_msg_6_94(int guildId, GuildRelation);  // changes how the hero's guild stands to one
