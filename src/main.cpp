// client                           opens the game in a window
// client --picture FILE.png NAME   writes what a player would see of a screen, without a display
#include <cstdio>
#include <string>

#include "base/client.h"
#include "base/settings.h"
#include "engine/window.h"

int main(int count, char** arguments) {
  startClient({RESOURCES, BUILT_RESOURCES});
  if (count == 1) return runWindow(UtiltityTool.appName);
  if ((count == 3 || count == 4) && std::string(arguments[1]) == "--picture")
    return writePicture(arguments[2], count == 4 ? arguments[3] : "") ? 0 : 1;
  std::fprintf(stderr, "client [--picture FILE.png [NAME]]\n");
  return 2;
}
