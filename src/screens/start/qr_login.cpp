#include "screens/start/qr_login.h"

#include "base/bridge.h"
#include "base/record.h"
#include "base/screen.h"
#include "base/settings.h"
#include "engine/http.h"
#include "screens/dialogs.h"
#include "state/session.h"

namespace {

// Whether an address from a code belongs to the account web API. The address has placeholders for the account, which no other
// host may learn.
bool isOurs(const std::string& address) {
  const std::string& service = UtiltityTool.accountWebApi;
  if (address.find("://") == address.npos) return true;  // below the account web API
  const std::size_t host = service.find("://");
  return host != service.npos && address.starts_with(service.substr(0, service.find('/', host + 3) + 1));
}

void confirm(const Record& answer, const LoginInfo& account) {
  if (answer["status"] == "-100") PushMsg(plainText(answer["errorMsg"]));
  if (answer["status"] != "200") return;
  // The proof of who asks is no part of the address, since services keep addresses in their logs.
  httpPost(UtiltityTool.accountAddress("VAppleApi/QRcode/SendCode.php?" +
                                       formBody({{"loginuid", answer["loginuid"]}, {"authinfo", answer["authinfo"]}})),
           formBody({{"openid", account.name}, {"token", account.token}, {"sign", account.sign}}), [](const std::string&) {});
}

struct Scanned {
  std::string address, appId, channel;
  bool ios;
};

void signInElsewhere(const Scanned& code) {
  if (LOGIN_DATA.AreaID.empty()) LOGIN_DATA.AreaID = UtiltityTool.sdk == "6083" ? "6" : "1";
  const LoginInfo account = g_GetLoginInfo();
  std::string address = code.address;
  const std::pair<std::string_view, std::string> places[] = {{"{openid}", account.name},
                                                             {"{appid}", code.appId},
                                                             {"{cpid}", code.channel},
                                                             {"{areaid}", LOGIN_DATA.AreaID},
                                                             {"{plat}", code.ios ? "2" : "1"}};
  for (const auto& [place, value] : places) address = StringReplace(address, place, formEncode(value));
  httpGet(UtiltityTool.accountAddress(address), [account](const std::string& answer) { confirm(readRecord(answer), account); });
}

// Somebody may have lured the player into scanning the code of a device that isn't his own.
void answerCode(const Scanned& code) {
  if (!isOurs(code.address)) return PushMsg("这不是本游戏的登录二维码");
  const auto yes = [code] { signInElsewhere(code); };
  PushUI(UI_CommonTipBox("是否在显示该二维码的设备上登录您的账号？", {.onOk = yes, .align = Align::centre}), 1001);
}

const Listening scannedOnAndroid = Callback_QRScan.listen([](const std::string& address, bool ios) {
  answerCode({address, UtiltityTool.sdkAppIdAndroid, std::to_string(UtiltityTool.cid), ios});
});

}  // namespace

void scanQrCode() {
  if (UtiltityTool.targetPlatform == Platform::android) return bridge().jump2QRScan();
  bridge().SCANQR([](const std::string& scanned) {
    const Record code = readRecord(scanned);
    answerCode({code["info"], code["AppID"], code["cpid"], true});
  });
}
