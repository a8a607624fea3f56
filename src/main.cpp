// client                           opens the game in a window
// client --picture FILE.png NAME   writes what a player would see of a screen, without a display
#include <SDL_filesystem.h>
#include <SDL_main.h>
#include <SDL_stdinc.h>

#include <cstdio>
#include <filesystem>
#include <memory>
#include <optional>
#include <random>
#include <string>
#include <vector>

#include "base/client.h"
#include "base/settings.h"
#include "engine/files.h"
#include "engine/log.h"
#include "engine/log_file.h"
#include "engine/system.h"
#include "engine/window.h"
#include "screens/start.h"

namespace {

// A picture is the same every time, whatever has been played here, and whoever takes another one. It shows the practice world, also
// where an operator's addresses stand in the settings.
struct OwnFolder {
  const std::filesystem::path path =
      std::filesystem::temp_directory_path() / ("client-" + std::to_string(std::random_device()()));
  OwnFolder() {
    const std::u8string name = path.u8string();
    setWritableFolder({name.begin(), name.end()});
    save("settings.json",
         R"({"accountWebApi": "", "statisticsService": "", "statisticsServiceForTests": "", "downloadHost": ""})");
  }
  ~OwnFolder() {
    std::error_code ignored;
    std::filesystem::remove_all(path, ignored);
  }
};

// Where the client has been installed its files lie beside it. Where it was built only our own pictures and sounds do, and the
// operator's go before them.
std::vector<std::string> resources() {
  const std::unique_ptr<char, decltype(&SDL_free)> folder(SDL_GetBasePath(), SDL_free);
  const std::string beside = folder ? std::string(folder.get()) + "res" : "res";
#ifdef RESOURCES
  if (beside == BUILT_RESOURCES) return {RESOURCES, BUILT_RESOURCES};
  return {beside, RESOURCES, BUILT_RESOURCES};
#else
  return {beside};
#endif
}

}  // namespace

int main(int count, char** arguments) {
  const bool pictures = count > 1 && std::string(arguments[1]) == "--picture";
  std::optional<OwnFolder> folder;
  if (pictures) folder.emplace();
  const std::shared_ptr<void> log = pictures ? nullptr : keepLog();
  startClient(resources());
  if (!fileExists("skin/skin.xml"))
    return cannotStart(UtiltityTool.appName, "游戏文件不完整。请解压整个压缩包后再启动，或重新安装。",
                       "The client's files are missing: the folder \"res\" belongs beside the program.");
  if (count == 1) {
    const auto end = [] {
      clientEnds();
      debugLog("the client ends");  // without this line, something else has ended it
    };
    const std::shared_ptr<void> saves = whenSystemEnds(end);
    const int result = runWindow(UtiltityTool.appName);
    end();
    return result;
  }
  if (pictures && (count == 3 || count == 4)) return writePicture(arguments[2], count == 4 ? arguments[3] : "") ? 0 : 1;
  std::fprintf(stderr, "client [--picture FILE.png [NAME]]\n");
  return 2;
}
