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
  std::string ClanName;          // as shown; empty: nobody rules the city
  std::int64_t OwnTime = 0;      // seconds
  std::int64_t NextOpenTime = 0;  // in server time; -1: a siege is on
  bool first = false;             // it is the server's first
  bool paid = false;              // the hero has had his salary
  bool salaryWaits = false;       // it is sure that he can have it; else the server decides
  std::array<std::optional<Holder>, 6> seats;  // the lord's first
};
inline PerLogin<std::optional<RoyalCityRecord>> royalCity;  // nothing before the server has told
inline Event<> royalCityChanged;
Sent askForRoyalCity();
bool isWhereSiegesAre();  // in the castle or its palace, also those between servers
bool isBetweenServers();  // in the latter
void claimSiegeSalary();

struct Siege {
  std::string ClanName;  // who holds the castle, as shown; empty: nobody
  int GuardNum = 0;
  // Seconds, as they were told; whoever shows them counts on from there.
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
void send_msg_7_25(int type);  // leaves it: 0 the royal city's, 1 the one between servers

struct Scorer {
  std::string szName;  // as shown
  int point = 0;
};
struct NightSiege {
  bool inside = false;              // the server tells of it to whoever is there
  bool gathers = false;             // the players wait for it to begin
  double beginsAt = 0, endsAt = 0;  // in run time; 0: not told
  int players = 0;                  // that wait for it
  std::vector<Scorer> infos;
  int mypoint = 0;
};
inline PerLogin<NightSiege> nightSiege;
inline Event<> nightSiegeChanged;
inline Event<std::string, int> killStreak;  // whose, and how many by now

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
