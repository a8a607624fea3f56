// The testers' panel. It has switches for parts of the client that cost time or get in the way, and a command line that runs an
// action of the data tables, sets a switch, or opens or closes a screen by its name.
#include <algorithm>

#include "base/debug_switches.h"
#include "base/local_data.h"
#include "base/screen.h"
#include "base/settings.h"
#include "engine/atlas.h"
#include "engine/memory.h"
#include "engine/window.h"
#include "screens/start.h"
#include "screens/testers.h"
#include "screens/text_actions.h"
#include "state/client_update.h"

namespace {

// A button that sets a flag to a fixed value. It doesn't toggle, so a second tap changes nothing,
// and switching both ways takes two buttons, like "send nothing" and "send".
struct Switch {
  Tag button;
  bool* flag;
  bool value;
};
// Some flags have buttons for one direction only. NO_CD can just be set to true here, and going
// back takes the command "NO_CD=false".
constexpr Switch switches[] = {
    {"no cool-down", &NO_CD, true},      {"always ready", &NO_CD, true}, {"animations", &NO_ANI, false},
    {"players", &NO_PU, false},          {"damage", &NO_BLOOD, false},   {"no fights", &NO_DMGMSG, true},
    {"fights", &NO_DMGMSG, false},       {"messages", &NO_REMSG, false}, {"receive", &NO_GETMSG, false},
    {"send nothing", &NO_SENDMSG, true}, {"send", &NO_SENDMSG, false}};

constexpr std::pair<std::string_view, bool*> flags[] = {
    {"NO_CD", &NO_CD},         {"NO_ANI", &NO_ANI},         {"NO_PU", &NO_PU},
    {"NO_BLOOD", &NO_BLOOD},   {"NO_DMGMSG", &NO_DMGMSG},   {"NO_REMSG", &NO_REMSG},
    {"NO_GETMSG", &NO_GETMSG}, {"NO_SENDMSG", &NO_SENDMSG}, {"CC_ABLE_WEATHER", &CC_ABLE_WEATHER}};

// Runs a command like "NO_ANI=true". Returns false if it is another kind of command.
bool setFlag(std::string_view command) {
  // For "NO_ANI=true" this is 6, and the name is the six characters before it. Without "=" the
  // whole command is taken as the name, and the next test turns it away.
  const std::size_t at = command.find('=');
  const auto flag = std::ranges::find(flags, command.substr(0, at), &std::pair<std::string_view, bool*>::first);
  // Has to come before the flag is written, since an unknown name leaves `flag` at the end of the
  // table. After "=", anything other than "true" means false, even "1".
  if (at == command.npos || flag == std::end(flags)) return false;
  *flag->second = command.substr(at + 1) == "true";
  return true;
}

// Tries a flag first, then a screen, then the actions of the data tables. A screen that is open
// already isn't opened again.
void run(std::string_view command) {
  if (command.empty() || setFlag(command)) return;
  const bool closes = command.starts_with("CloseUI_");
  // Cuts after the first underscore, so "UI_GMTEST" and "CloseUI_GMTEST" both look for "GMTEST".
  SlotBase* const screen = closes || command.starts_with("UI_") ? findScreen(command.substr(command.find('_') + 1)) : nullptr;
  if (!screen) return runTextAction(command);
  if (closes) screen->close();
  else if (!*screen) PushUI(screen->openSample());
}

// Drops the fraction: 3.9 MB reads 3.
std::string megabytes(std::size_t bytes) { return std::to_string(bytes >> 20); }

class GMTEST : public Page {
 public:
  GMTEST() : Page("GM控制面板") {
    onTap("close", [this] { close(); });
    onTap("run", [this] { read(widget<Edit>("word")->text(), widget<Edit>("command")->text()); });
    onTap("more", [this] { showIf(!widget("switches")->visible(), "switches"); });
    onTap("slow", [] { setFrameRate(30); });
    onTap("fast", [] { setFrameRate(60); });
    onTap("weather", [] { CC_ABLE_WEATHER = !CC_ABLE_WEATHER; });
    // `each` refers to an element of the constant table, not to a copy in the loop, so the
    // handlers may keep the reference.
    for (const Switch& each : switches)
      onTap(each.button, [&each] {
        *each.flag = each.value;
        if (each.button == savingMemory) PushMsg("清理完成！" + std::to_string(releaseMemory() >> 10) + "KB");
      });
    onTap("empty pictures", [] {
      emptyAtlas();
      PushMsg("清理所有纹理完成！");
    });
    onTap("tidy pictures", [] {
      emptyAtlas();  // pictures in use are loaded again for the next frame
      // Counts a moment later, when the pictures in use are back in the atlas. Counted at once,
      // they would be missing from the total.
      keeping = ::after(0.1, [] {
        // Four bytes a pixel. With a side of 2048, say, a layer takes 16 MB and three layers 48
        // MB.
        constexpr std::size_t layer = 4ull * atlasSide * atlasSide;
        PushMsg("清理完成！纹理缓存中总数=" + std::to_string(atlasLayers()) + " 占用内存" + megabytes(atlasLayers() * layer) +
                "MB");
      });
    });
  }

 private:
  static constexpr Tag savingMemory = "send nothing";
  // Static, so that the delayed message doesn't depend on the panel staying open.
  inline static Timer keeping;

  // An empty access code turns commands off, even if the word is empty too. "update" and "normal"
  // are words of their own: the first stores cheatMode 1 and offers the testers' update, after
  // which the client ends whatever the result, and the second stores 0.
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
