// Tells the player in the world if the client has another version than the published one. An older client then ends, once per
// version, so that its next start installs the update.
#include "base/local_data.h"
#include "base/screen.h"
#include "base/settings.h"
#include "engine/files.h"
#include "engine/log.h"
#include "engine/window.h"
#include "screens/dialogs.h"
#include "state/client_update.h"
#include "state/session.h"
#include "world/map.h"
#include "world/world.h"

namespace {

constexpr double untilItEnds = 9;
Timer checking, ending;

void compare(const std::string& published) {
  const std::string& own = UtiltityTool.currentVersion;
  if (published == own || published.empty()) return;  // empty: no answer
  constexpr int longest = 10;                         // a faulty server may answer with a whole page
  debugLog("this client has version ", own, ", but the operator has published ", g_LimitStrLength(published, longest));
  CloseUI_CommonTipBox();  // this message replaces any open question
  PushUI(UI_CommonTipBox(
      "客户端版本错误，或网络错误，请稍后尝试重启以更新（" + own + "/" + plainText(g_LimitStrLength(published, longest)) + "）",
      {.align = Align::centre}));
  if (Cell(published) <= Cell(own).number()) return;
  // If the last restart for this version has brought no update, another one won't, either.
  const std::string versions = own + "/" + published;
  if (Load_Local_Data(0, "endedForUpdate") == versions) return;
  Save_Local_Data(0, "endedForUpdate", versions);
  debugLog("ends by itself, so that the next start installs the update");
  ending = after(untilItEnds, endClient);
}

const Listening entered = worldEntered.listen([] {
  if (UtiltityTool.sdk != "NOSDK" && !UtiltityTool.testerMode()) checking = after(1, [] { askPublishedVersion(compare); });
});

// Tells the player if the client lacks the present map. The hero then stands on a bare meadow.
Timer telling;
const Listening travelled = mapEntered.listen([] {
  constexpr double untilTheMapIsSeen = 2;
  if (fileExists("maps/" + std::to_string(Map_GetNowMapData().MapID) + ".map")) return;
  telling = after(untilTheMapIsSeen, [] { PushMsg("客户端缺少当前地图的资源，请更新客户端！"); });
});

}  // namespace
