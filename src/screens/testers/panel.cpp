// The testers' panel: speed, memory, and a line that runs one of the actions that data tables may call, or opens a
// screen by its name.
#include "base/local_data.h"
#include "base/screen.h"
#include "base/settings.h"
#include "base/world.h"
#include "engine/atlas.h"
#include "engine/window.h"
#include "screens/start.h"
#include "screens/testers.h"
#include "screens/text_actions.h"
#include "state/client_update.h"

namespace {

void run(std::string_view command) {
  if (command.empty()) return;
  SlotBase* const screen = command.starts_with("UI_") ? findScreen(command.substr(3)) : nullptr;
  if (!screen) return runTextAction(command);
  if (!*screen) PushUI(screen->openSample());
}

class GMTEST : public Page {
 public:
  GMTEST() : Page("GM控制面板") {
    onTap(1, [this] { close(); });
    onTap(29922, [this] { read(widget<Edit>(16319)->text(), widget<Edit>(13514)->text()); });
    onTap(21085, [this] { showIf(!widget(more)->visible(), more); });
    onTap(7854, [] { setFrameRate(30); });
    onTap(3568, [] { setFrameRate(60); });
    onTap(11621, [] { NO_BLOOD = false; });
    onTap(49017, [] {
      emptyAtlas();
      PushMsg("清理所有纹理完成！");
    });
  }

 private:
  static constexpr int more = 61797;

  static void read(const std::string& word, const std::string& command) {
    const std::string& code = UtiltityTool.gmAccessCode;
    if (!code.empty() && word == code) run(command);
    if (word == "update") {
      Save_Local_Data(0, "cheatMode", "1");
      offerUpdate(UpdatesFor::testers, [](bool) { endClient(); });
    }
    if (word == "normal") Save_Local_Data(0, "cheatMode", "0");
  }
};

Slot<GMTEST> page;

}  // namespace

NodeRef UI_GMTEST() { return page.open(); }
void CloseUI_GMTEST() { page.close(); }
