// The road into the game and back out of it: signing in (account_login.cpp), the choice of a server (login.cpp,
// server_choice.cpp), a new character where the server wants one (create_hero.cpp), loading (loading.cpp), the world. Each
// screen listens to the events of state/session.h that lead on from it; logout.cpp has all ways back.
#pragma once
#include <functional>
#include <string>
#include <string_view>

#include "engine/label.h"
#include "engine/ref.h"

struct ServerRecord;
enum class UpdatesFor;

// Newer files of the client. Looks for them, and fetches them if the player wants to play on; then tells whether they
// have come.
void offerUpdate(UpdatesFor, std::function<void(bool updated)> then);
NodeRef UI_HotUpdateShow();
NodeRef UI_HotUpdate_Confirm(std::function<void()> fetch, double kilobytes);
NodeRef UI_HotUpdateProgress();
void UpdateUI_HotUpdateProgress(float done, const std::string& words);  // 0 to 1

// The first screen of the client: signs the player in, by the publisher's SDK or with a typed account.
NodeRef UI_LoginPCTest();

// The login screen, with the server that the player will enter.
NodeRef UI_Login();
void g_setCheckState_Login(bool agreed);  // to the service agreement
// Its buttons slide out before it closes; then, or at once when it isn't open, `next` runs.
void CloseUI_Login(std::function<void()> next);

// The loading screen: its bar fills in a second. Without `arrive`, the road begins anew.
struct Journey {
  std::function<void()> arrive;  // when the bar is full and the screen closed
  enum { plain, withBurst, toOtherMap, arriving } kind = plain;  // arriving: no bar, but a wait for the world
};
NodeRef UI_Loading(Journey);
bool GetVisibleUI_Loading();
int getLastLoadingTime();  // whole seconds that the last one was open; 0 while one is

NodeRef UI_SelectServer();
std::string_view serverLamp(const ServerRecord&);  // the picture that shows its state
// Logs in to a server, or says on top of `screen` why the player can't enter it, and answers false.
bool enterServer(NodeRef screen, const ServerRecord&);
// A notice with one button, laid over a screen; at most one at a time.
void tempPushMsg(NodeRef screen, std::string_view markup = "服务器维护中", Align = Align::left);

// Opens once the game server knows the player and he has no character yet.
NodeRef UI_CreateHero();

// Notices of the operator. Nothing when there is none to show.
NodeRef UI_PrivacyPolicy();
NodeRef UI_AgeAppropTips();
NodeRef UI_ShowNotice();

// Optional resource packs to download, with a reward; or says why there are none yet.
NodeRef UI_Download();

// While the connection is gone: looks for the server and goes on, or leads back to the sign-in after so many seconds.
constexpr int reconnectPatience = 30;
NodeRef UI_CkeckAgain(int seconds = reconnectPatience);

// Ends the login, whatever is going on, and goes back to the sign-in. What belongs to the device stays.
void g_LogOutGame();
// Plays on at another game server, without the sign-in between; without an address, logs in again at the
// chosen one.
void g_SkipServer(const std::string& address = "", int port = 0);
bool isAwayFromHome();      // at the server of a match; LOGIN_DATA still names his own
void stopAwaitingServer();  // who was away for a match goes on at home, others sign in anew
