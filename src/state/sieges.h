// The royal city, and wars between servers.
#pragma once
#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "base/event.h"
#include "base/per_login.h"
#include "base/request_end.h"

struct RoyalCityRecord {
  struct Holder {
    std::string Name;  // as shown
    int Sex = 1, Job = 0;
  };
  std::string ClanName;                        // as shown; empty: nobody rules the city
  std::int64_t OwnTime = 0;                    // for how many seconds
  std::int64_t NextOpenTime = 0;               // by the server's clock; -1: a siege is on
  bool first = false;                          // it is the server's first siege
  bool paid = false;                           // the hero has had his salary
  bool salaryWaits = false;                    // the hero can claim it; if neither this nor `paid` is set, only the server knows
  std::array<std::optional<Holder>, 6> seats;  // the lord's first
};
inline PerLogin<std::optional<RoyalCityRecord>> royalCity;  // empty until the server has told it
inline Event<> royalCityChanged;
Sent askForRoyalCity();
bool isWhereSiegesAre();  // whether the hero is in the castle or its palace, or in those of sieges between servers
bool isBetweenServers();  // whether he is in the latter
void claimSiegeSalary();

struct Siege {
  std::string ClanName;  // the guild that holds the castle, as shown; empty: none
  int GuardNum = 0;
  // In seconds, as they were at `toldAt`. Screens count on from there.
  double OwnTime = 0, WinTime = 0, EndTime = 0, StayTime = 0;
  double toldAt = 0;  // in run time
};
struct Killers {
  struct Killer {
    std::string Name;  // as shown
    int KillNum = 0;
  };
  std::vector<Killer> infos;
  int myrank = 0, mykill = 0;
};
inline PerLogin<Siege> siege;
inline PerLogin<Killers> siegeKillers;
inline Event<> siegeChanged;
void send_msg_7_25(int type);  // leaves the siege: 0 that of the royal city, 1 the one between servers

struct Scorer {
  std::string szName;  // as shown
  int point = 0;
};
struct NightSiege {
  bool inside = false;              // whether the hero is there
  bool gathers = false;             // the players wait for it to begin
  double beginsAt = 0, endsAt = 0;  // in run time; 0: not told
  int players = 0;                  // players that wait for it
  std::vector<Scorer> infos;
  int mypoint = 0;
};
inline PerLogin<NightSiege> nightSiege;
inline Event<> nightSiegeChanged;
inline Event<std::string, int> killStreak;  // the player's name, and his kills in a row

struct MineWar {
  bool inside = false;
  double endsAt = 0;  // in run time
  struct Ranking {
    std::vector<Scorer> infos;
    int mypoint = 0;
  } guilds, players;
};
inline PerLogin<MineWar> mineWar;
inline Event<> mineWarChanged;
