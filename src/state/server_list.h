// The game servers, as the operator's account web API lists them.
#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "base/event.h"

struct ServerRecord {
  int position = 0;  // in the operator's list, from 1
  int id = 0;
  std::string name, ip;
  int port = 0;
  int state = 0;           // 1 new, 2 full, 3 opening soon, 4 in maintenance
  std::string stateWords;  // where the operator writes words in its place
};

// Makes sure that the list of the signed-in account's area is there or on its way, and tells
// serverListChanged. A list that isn't fresh any more is renewed.
void GetServerList();
// Servers open and close while players wait for them. What is known holds until the news is there.
void renewServerList();
inline Event<> serverListChanged;
inline Event<> serverListFailed;  // asked for again and again, without a list to show for it

const std::vector<ServerRecord>& getServerList();
extern const bool& HAS_GET_SERVER_LIST;  // false while the list is awaited
int getAssignServer();                   // the position that the operator gives to new players; -1 for none

// The servers that have let players of this device in are kept by themselves ("ServerChoice",
// "ServerListStr").
const ServerRecord* lastChosenServer();  // nothing when the list lacks it
std::vector<ServerRecord> ownServers();  // the latest first
// The last one, else where the operator sends new players, else the newest that lets him in.
const ServerRecord* proposedServer();

// Why a player can't enter it, in words; "" when he can. Testers can always.
std::string_view whyClosed(const ServerRecord&);

// Addresses below the account web API; "-1" is the area of iOS accounts.
std::string serverListOfArea(std::string_view area);
// For an account with characters in one area, or in several: "3|5". Nothing for an answer that names none.
std::string serverListOfRoles(std::string_view areas);

// The records that an answer holds, in either of its forms; what is broken is left out.
std::vector<ServerRecord> readServerList(std::string_view answer);
