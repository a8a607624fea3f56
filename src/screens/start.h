// Everything before and after the game: signing in (account_login.cpp), choosing a server (login.cpp, server_choice.cpp),
// creating a character if the account has none there (create_hero.cpp), and loading (loading.cpp). Each screen listens to the
// events of state/session.h that lead to the next one. logout.cpp contains all ways back.
#pragma once
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/label.h"
#include "engine/ref.h"

struct ServerRecord;
enum class UpdatesFor;

// If several of the folders contain the same resource, the first one wins.
void startClient(const std::vector<std::string>& resources);
void openFirstScreen();  // offers an update if there is one, and then opens the sign-in

// Looks for newer files of the client, and downloads them if the player agrees; otherwise the client ends. `then` learns whether
// there are new files.
void offerUpdate(UpdatesFor, std::function<void(bool updated)> then);
NodeRef UI_HotUpdateShow();
NodeRef UI_HotUpdate_Confirm(std::function<void()> fetch, double kilobytes);
NodeRef UI_HotUpdateProgress();
void UpdateUI_HotUpdateProgress(float done, const std::string& words);  // `done` from 0 to 1

// The first screen of the client: signs the player in, by the publisher's SDK or with a typed account.
NodeRef UI_LoginPCTest();

// The login screen, with the server that the player will enter.
NodeRef UI_Login();
void g_setCheckState_Login(bool agreed);  // whether the player has agreed to the terms of service
// Lets the buttons slide out, closes the login screen and calls `next`. If the screen isn't open, `next` is called at once.
void CloseUI_Login(std::function<void()> next);

// The loading screen, whose bar fills in a second. Without `arrive`, the sign-in opens afterwards.
struct Journey {
  std::function<void()> arrive;                                  // called when the bar is full and the screen has closed
  enum { plain, withBurst, toOtherMap, arriving } kind = plain;  // arriving: waits for the world, without a bar
};
NodeRef UI_Loading(Journey);
bool GetVisibleUI_Loading();
int getLastLoadingTime();  // whole seconds that the last loading screen was open; 0 while one is open

NodeRef UI_SelectServer();
std::string_view serverLamp(const ServerRecord&);  // the picture for the server's state
// Logs in to a server. If the player can't enter it, this returns false and shows the reason on top of `screen`.
bool enterServer(NodeRef screen, const ServerRecord&);
// A notice with one button, laid over a screen; at most one at a time.
void tempPushMsg(NodeRef screen, std::string_view markup = "服务器维护中", Align = Align::left);

// Creates a character. It opens when the game server has accepted the player and he has no character there.
NodeRef UI_CreateHero();

// Texts of the operator. The last one returns nothing if there are no notices.
NodeRef UI_PrivacyPolicy();
NodeRef UI_AgeAppropTips();
NodeRef UI_ShowNotice();

// Offers optional resource packs, with a reward for downloading them. If there are none yet, it returns nothing and says why.
NodeRef UI_Download();

// Shown while the connection is lost: looks for the server and continues the game, or goes back to the sign-in after this time.
constexpr int reconnectPatience = 30;
NodeRef UI_CkeckAgain(int seconds = reconnectPatience);

// Ends the login at any time and goes back to the sign-in. Settings of the device stay.
void g_LogOutGame();
// Changes to another game server without a new sign-in. Without an address, it logs in again at the server that the player has
// chosen.
void g_SkipServer(const std::string& address = "", int port = 0);
bool isAwayFromHome();      // whether the hero is on another server for a match; LOGIN_DATA then still names his home server
void stopAwaitingServer();  // gives up a lost server: goes home after a match elsewhere, otherwise to the sign-in
