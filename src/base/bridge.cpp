#include "base/bridge.h"

#include "base/settings.h"

namespace {

class PracticeBridge : public Bridge {
 public:
  int SDKINITMODE() override { return ready; }
  void LOGINGAME() override { SDK_ANDROID_TOLVEK_LOGIN("practice_0_0_token_sign"); }
  int ISHADSWITCHACC() override { return 1; }
  void Pay(const AndroidPayment&) override { payBack(); }

  // The parameter hides the enumerator ready, which SDKINITMODE returns.
  void gameInit(std::function<void()> ready) override { ready(); }
  void gameLogin(Told signedIn) override { signedIn(account); }
  bool RunCMAPI() override { return true; }

  bool TolvekSDKinit(const std::string&) override { return true; }
  bool TV_SDKShowLogin(const std::string&) override { return true; }
  std::string TV_GetShowLoginData() override { return account; }

 private:
  const std::string account = R"({"account": "practice", "openid": "practice", "areaid": "0", "token": "token", "sign": "sign"})";
};

std::unique_ptr<Bridge> device;

}  // namespace

Bridge& bridge() {
  static Bridge none;
  static PracticeBridge practice;
  if (device) return *device;
  return UtiltityTool.practiceWorld() ? practice : none;
}

bool hasBridge() { return device || UtiltityTool.practiceWorld(); }
// This destroys the former bridge, so references to it must not be kept.
void setBridge(std::unique_ptr<Bridge> own) { device = std::move(own); }
