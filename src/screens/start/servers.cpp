#include "base/screen.h"
#include "engine/http.h"
#include "engine/window.h"
#include "screens/dialogs.h"
#include "screens/start.h"
#include "state/server_list.h"
#include "state/session.h"

namespace {

// The player can't go on without the list. The notice about it replaces any other one, such as why he has been signed out.
const Listening failed = serverListFailed.listen([] {
  CloseUI_CommonTipBox3();
  PushUI(UI_CommonTipBox3("服务器列表获取失败，请检查" + std::string(whatToCheck()) + "！", {.onClose = endClient}), 1001);
});

}  // namespace

std::string_view serverLamp(const ServerRecord& server) {
  if (server.state == 1) return "res/UIEditor/Ostrel/chuangjue/liuchang.png";
  if (server.state == 2) return "res/UIEditor/Ostrel/chuangjue/baoman.png";
  return "res/UIEditor/Ostrel/chuangjue/tingji.png";
}

bool enterServer(NodeRef screen, const ServerRecord& server) {
  const std::string account = g_GetLoginInfo().name;
  if (account.empty()) {
    PushMsg(220001);
    return false;
  }
  if (const std::string_view reason = whyClosed(server); !reason.empty()) {
    tempPushMsg(screen, markup(22, COLOR_RICH::PaleGold, plainText(reason)), Align::centre);
    renewServerList();  // the server may have opened by now
    return false;
  }
  LOGIN_DATA.address = server.ip;
  LOGIN_DATA.port = server.port;
  LOGIN_DATA.serverName = server.name;
  DoLoginGame(account, server.id);
  return true;
}
