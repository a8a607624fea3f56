#include "base/screen.h"
#include "engine/window.h"
#include "screens/kit/choice.h"
#include "screens/start.h"
#include "state/server_list.h"
#include "state/session.h"

namespace {

// The question whether to try again when the server list can't be loaded. It replaces any other question, since the player can't
// go on without the list.
constexpr ChoiceForm usual{.layout = "通用提示框", .sound = Sound::close, .closesFirst = true};
struct NoServerList : ChoicePage {
  NoServerList()
      : ChoicePage(usual, "服务器列表获取失败，请检查网络！", Align::centre,
                   {.onRight = [](bool) { GetServerList(); },
                    .onLeft = [](bool) { endClient(); },
                    .onClose = endClient,
                    .leftText = "退出",
                    .rightText = "重试"}) {}
};
Slot<NoServerList> question;
const Listening failed = serverListFailed.listen([] { PushUI(question.open(), 1001); });

}  // namespace

std::string_view serverLamp(const ServerRecord& server) {
  if (server.state == 1) return "res/UIEditor/Ostrel/chuangjue/liuchang.png";
  if (server.state == 2) return "res/UIEditor/Ostrel/chuangjue/baoman.png";
  return "res/UIEditor/Ostrel/chuangjue/tingji.png";
}

bool enterServer(NodeRef screen, const ServerRecord& server) {
  const std::string account = g_GetLoginInfo().name;
  if (account.empty()) return PushMsg(220001), false;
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
