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
  std::string stateWords;  // the operator's text, if he has written one instead of a number
};

// Asks for the list of the signed-in account's area, unless it is there or on its way, and raises serverListChanged. An old list
// is renewed.
void GetServerList();
// Asks for the list again, since servers open and close while players wait. The old list stays until the new one has arrived.
void renewServerList();
inline Event<> serverListChanged;
inline Event<> serverListFailed;  // no list has come, after several attempts

const std::vector<ServerRecord>& getServerList();
extern const bool& HAS_GET_SERVER_LIST;  // false while the list is awaited
int getAssignServer();                   // the position that the operator gives to new players; -1 for none

// The servers that players have entered on this device are kept automatically, in the settings "ServerChoice" and
// "ServerListStr".
const ServerRecord* lastChosenServer();  // nullptr if the list lacks it
std::vector<ServerRecord> ownServers();  // the latest first
// The server that is chosen at first: the player's last one, else the operator's choice for new players, else the newest open
// one.
const ServerRecord* proposedServer();

// Why players can't enter a server, as a text; empty if they can. Testers always can.
std::string_view whyClosed(const ServerRecord&);

// Addresses below the account web API; "-1" is the area of iOS accounts.
std::string serverListOfArea(std::string_view area);
// For an account with characters in one area or in several: "3|5". Empty for anything else.
std::string serverListOfRoles(std::string_view areas);

// Reads an answer, which may be text or JSON. Broken records are left out.
std::vector<ServerRecord> readServerList(std::string_view answer);
