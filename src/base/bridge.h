// What surrounds the client on a player's device: the publisher's SDK, the camera that reads QR codes.
// Whoever brings the client to a platform writes a Bridge. Everything here happens on the client's thread.
#pragma once
#include <functional>
#include <memory>
#include <string>

#include "base/event.h"

class Bridge {
 public:
  using Told = std::function<void(const std::string& record)>;  // JSON
  virtual ~Bridge() = default;

  virtual void GetTgtInfo(Told) {}  // {"battery": per cent, "-1" when it can't be known}
  virtual int GetWifiState() { return 1; }  // 0: what is downloaded costs the player money
  virtual int GetKeloGameCenterState() { return 0; }  // 1: started from the handset maker's game centre

  // --- The Android activity, which answers by the events below.
  enum { starting = 0, ready = 1 };  // any other value: the SDK has failed
  virtual int SDKINITMODE() { return -1; }
  virtual void LOGINGAME() {}                 // opens the SDK's sign-in
  virtual int ISHADSWITCHACC() { return 0; }  // 0: the SDK can't switch accounts
  virtual void GAMETESTCHANGE() {}            // the player switches accounts
  virtual void jump2QRScan() {}
  virtual void MARK_POINT(int /*step*/) {}  // how far the player has come on his way into the game
  struct AndroidPayment {
    int product, yuan;
    std::string role, name, server, custom;
    std::string payId;  // "": the package doesn't know of it yet
  };
  virtual void Pay(const AndroidPayment&) {}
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
  virtual void gameUpdate(const std::string& /*record*/) {}  // tells of the character

  // --- The publisher's SDK on Windows
  virtual bool TolvekSDKinit(const std::string& /*record*/) { return false; }
  virtual bool TV_SDKShowLogin(const std::string& /*request*/) {
    return false;
  }                                                         // returns once the window is done
  virtual std::string TV_GetShowLoginData() { return ""; }  // {"openid", "areaid", "token", "sign"}
  virtual void TV_SDKPay(const std::string& /*record*/) {}
  virtual void TV_SDKCollectionData(const std::string& /*record*/) {}  // tells of the character
};

// The device's own; in the practice world without one, a stand-in that signs the player in at once.
Bridge& bridge();
bool hasBridge();  // else nobody signs players in or takes their money
void setBridge(std::unique_ptr<Bridge>);

// --- What the Android activity tells.
inline Event<> doInitSDK;                               // the SDK is ready
inline Event<std::string> SDK_ANDROID_TOLVEK_LOGIN;     // "<open id>_<channel>_<area>_<token>_<sign>"
inline Event<std::string> SDK_ANDROID_TOLVEK_LOGINOUT;  // the player has logged out in the SDK
inline Event<std::string, bool> Callback_QRScan;        // what the code says; true for an iOS account
inline Event<> payBack;  // the player has left the payment screen, on every platform: until then he can't pay again
