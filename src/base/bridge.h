// The platform around the client: the publisher's SDK, the battery, the camera that reads QR codes. To port the client, derive a
// Bridge for the platform. All calls and events happen on the client's thread.
#pragma once
#include <functional>
#include <memory>
#include <string>

#include "base/event.h"

class Bridge {
 public:
  using Told = std::function<void(const std::string& record)>;  // JSON
  virtual ~Bridge() = default;

  virtual void GetTgtInfo(Told) {}                    // {"battery": percent, "-1" if unknown}
  virtual int GetWifiState() { return 1; }            // 0: downloads use mobile data
  virtual int GetKeloGameCenterState() { return 0; }  // 1: started from the handset maker's game centre

  // --- The Android activity. It answers by the events at the end of this file.
  enum { starting = 0, ready = 1 };  // any other value: the SDK has failed
  virtual int SDKINITMODE() { return -1; }
  virtual void LOGINGAME() {}                 // opens the SDK's sign-in
  virtual int ISHADSWITCHACC() { return 0; }  // 0: the SDK can't switch accounts
  virtual void GAMETESTCHANGE() {}            // the player switches accounts
  virtual void jump2QRScan() {}
  virtual void MARK_POINT(int /*step*/) {}  // reports the steps from the start of the app to the first picture of the game
  struct AndroidPayment {
    int product, yuan;
    std::string role, name, server, custom;
    std::string payId;  // "" for packages that don't support it
  };
  virtual void Pay(const AndroidPayment&) {}
  // The activity takes these values in this order, and after them the text "login".
  struct AndroidRole {
    int report;  // 1 login, 3 a level gained
    std::string server, serverName, roleId, role;
    int level;
  };
  virtual void collectGameInfo(const AndroidRole&) {}

  // --- The iOS application controller
  virtual void gameInit(std::function<void()> /*ready*/) {}
  virtual void gameLogin(Told) {}  // {"account", "token", "sign"}
  virtual void gameOut(std::function<void()> /*loggedOut*/) {}
  virtual void SCANQR(Told) {}               // {"info": what the code says, "AppID", "cpid"}
  virtual bool RunCMAPI() { return false; }  // true in the channel build
  virtual void gamePay(const std::string& /*record*/) {}
  virtual void gameUpdate(const std::string& /*record*/) {}  // reports the character

  // --- The publisher's SDK on Windows
  virtual bool TolvekSDKinit(const std::string& /*record*/) { return false; }
  virtual bool TV_SDKShowLogin(const std::string& /*request*/) { return false; }  // returns when its window has closed
  virtual std::string TV_GetShowLoginData() { return ""; }                        // {"openid", "areaid", "token", "sign"}
  virtual void TV_SDKPay(const std::string& /*record*/) {}
  virtual void TV_SDKCollectionData(const std::string& /*record*/) {}  // reports the character
};

// The platform's bridge. If there is none, the practice world uses a stand-in, which signs the player in at once.
Bridge& bridge();
bool hasBridge();  // false: players can neither sign in by an SDK nor pay
void setBridge(std::unique_ptr<Bridge>);

// --- Events of the Android activity
inline Event<> doInitSDK;                               // the SDK is ready
inline Event<std::string> SDK_ANDROID_TOLVEK_LOGIN;     // "<open id>_<channel>_<area>_<token>_<sign>"
inline Event<std::string> SDK_ANDROID_TOLVEK_LOGINOUT;  // the player has logged out in the SDK
inline Event<std::string, bool> Callback_QRScan;        // what the code says; true for an iOS account
inline Event<> payBack;  // the player has left the payment screen, on any platform. Until then no other payment can begin
