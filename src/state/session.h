// From the sign-in into the world: the account, the server and the character.
#pragma once
#include <cstdint>
#include <functional>
#include <string>

#include "base/event.h"
#include "base/server_clock.h"

// The result of the sign-in. Token and sign are secrets: they are sent to the game server, and never logged.
struct LoginInfo {
  std::string name;  // the account; "" before any sign-in
  std::string token, sign;
};
const LoginInfo& g_GetLoginInfo();
void signIn(LoginInfo);
// For an account that was typed in, without a publisher's sign-in. Its token is a secret that this device creates and keeps. The
// server binds the account to it at the first login, and asks for it at each later one.
LoginInfo typedAccount(const std::string& name);

// The chosen server. It is kept after a logout, so that the player can log in there again.
struct LoginRecord {
  std::string address;
  int port = 0;
  int server = 0;  // its id in the server list; also the zone of a new character
  std::string serverName;
  std::string AreaID;      // platform area of the account
  int pc_cachezoneid = 3;  // typed in the test build
  std::string szName;      // the character's name; cleared at logout
};
inline LoginRecord LOGIN_DATA;

// Each of these closes an earlier connection, and logs in with the result of the sign-in.
void DoLoginGame(const std::string& account, int server);  // to the server in LOGIN_DATA
void DoLoginGame();                                        // again to the server in LOGIN_DATA
struct GameServer {
  std::string address;
  int port;
};
void DoLoginGame(const GameServer&);  // to another server; LOGIN_DATA still holds the way back
const GameServer& lastGameServer();   // of the last login
// Finds out whether that server answers again, without a login.
void reachGameServer(std::function<void()> reached, std::function<void()> silent);

// Events of the login. A refusal is a row of the system-message table, for PushMsg.
inline Event<int> loginRefused;
inline constexpr int unreachable = 10599;  // a "refusal" by a server that can't be reached
inline Event<> characterWanted;            // the account has none yet; create one by SendMsg_1_9
inline Event<int> characterRefused;
inline Event<> worldOpen;     // the character is known; call enterWorld() after the loading screen
inline Event<> worldEntered;  // the hero stands on his map: the HUD opens

// name in the server's code page; sex 0 female, 1 male; job 0 warrior, 1 mage, 2 taoist
void SendMsg_1_9(const std::string& name, int sex, int zone, int job);
void enterWorld();
void leaveGame();  // also works during a login

// Events at the end. The connection is already closed.
inline Event<> connectionLost;  // after the login had gone through
inline Event<> serverChanges;   // the hero is sent to another server, such as for a match, or home again
inline Event<> signInBegins;    // the player has left the game; PerSignIn values are reset
inline Event<> loggedInElsewhere;
inline Event<int, int> accountBanned;  // type (1 for good, else for a time), seconds left
