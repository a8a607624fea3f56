// From the sign-in into the world: who plays, on which server, with which character.
#pragma once
#include <cstdint>
#include <functional>
#include <string>

#include "base/event.h"
#include "base/server_clock.h"

// What the sign-in gave. Token and sign are secrets: they go to the game server and into no log.
struct LoginInfo {
  std::string name;  // the account; "" before any sign-in
  std::string token, sign;
};
const LoginInfo& g_GetLoginInfo();
void signIn(LoginInfo);
// An account that was typed in has no publisher behind it. Its token is a secret that this device keeps for
// it: the server binds the account to it at the first login, and asks for it ever after.
LoginInfo typedAccount(const std::string& name);

// The chosen server. It outlives a logout, for a login to the same one.
struct LoginRecord {
  std::string address;
  int port = 0;
  int server = 0;  // its id in the server list; also the zone of a new character
  std::string serverName;
  std::string AreaID;      // platform area of the account
  int pc_cachezoneid = 3;  // typed in the test build
  std::string szName;      // of the character; ends with the login
};
inline LoginRecord LOGIN_DATA;

// All of them end an earlier connection, and log in with what the sign-in gave.
void DoLoginGame(const std::string& account, int server);  // to the server in LOGIN_DATA
void DoLoginGame();                                        // again to the server in LOGIN_DATA
struct GameServer {
  std::string address;
  int port;
};
void DoLoginGame(const GameServer&);  // to another one; LOGIN_DATA keeps the way back
const GameServer& lastGameServer();   // of the last login
// Whether it answers again, without a login.
void reachGameServer(std::function<void()> reached, std::function<void()> silent);

// How the login goes on. A refusal is a row of the system-message table, for PushMsg.
inline Event<int> loginRefused;
inline constexpr int unreachable = 10599;  // the server hasn't refused, it can't be reached
inline Event<> characterWanted;  // there is none yet: SendMsg_1_9
inline Event<int> characterRefused;
inline Event<> worldOpen;  // the character is there: enterWorld() once the loading screen is through
inline Event<> worldEntered;  // the hero stands on his map: the HUD opens

// name in the server's code page; sex 0 female, 1 male; job 0 warrior, 1 mage, 2 taoist
void SendMsg_1_9(const std::string& name, int sex, int zone, int job);
void enterWorld();
void leaveGame();  // in the middle of a login as well

// How it ends. The connection is gone by then.
inline Event<> connectionLost;  // after the login had gone through
inline Event<> serverChanges;   // he is sent to another one, as for a match, or home again
inline Event<> signInBegins;    // the player has left the game: what was kept for his return from either is dropped
inline Event<> loggedInElsewhere;
inline Event<int, int> accountBanned;  // type (1 for good, else for a time), seconds left
