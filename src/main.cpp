// client                           opens the game in a window
// client --picture FILE.png NAME   writes what a player would see of a screen, without a display
#include <cstdio>
#include <filesystem>
#include <optional>
#include <random>
#include <string>

#include "base/client.h"
#include "base/settings.h"
#include "engine/files.h"
#include "engine/window.h"

namespace {

// A picture is the same every time, whatever has been played here, and whoever takes another one.
struct OwnFolder {
  const std::filesystem::path path =
      std::filesystem::temp_directory_path() / ("harrowmark-" + std::to_string(std::random_device()()));
  ~OwnFolder() {
    std::error_code ignored;
    std::filesystem::remove_all(path, ignored);
  }
};

}  // namespace

int main(int count, char** arguments) {
  const bool pictures = count > 1 && std::string(arguments[1]) == "--picture";
  std::optional<OwnFolder> folder;
  if (pictures) setWritableFolder(folder.emplace().path);
  startClient({RESOURCES, BUILT_RESOURCES});
  if (count == 1) return runWindow(UtiltityTool.appName);
  if (pictures && (count == 3 || count == 4))
    return writePicture(arguments[2], count == 4 ? arguments[3] : "") ? 0 : 1;
  std::fprintf(stderr, "client [--picture FILE.png [NAME]]\n");
  return 2;
}
