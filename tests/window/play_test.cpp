// The client as a player uses it: with a window on a display, and a mouse.
#include <SDL.h>

#include "client.h"
#include "driver_leaks.h"
#include "engine/renderer.h"
#include "engine/window.h"
#include "screens/start.h"

namespace {

class RealWindow : public Client {
 protected:
  // Clicks on these words, wherever they are in the window.
  static void click(std::string_view words) {
    const Node& label = *withWords(words, stage());
    const Vec2 place = label.screenPoint(label.centre());
    SDL_Window* const window = SDL_GL_GetCurrentWindow();
    int width = 0, height = 0;
    SDL_GetWindowSize(window, &width, &height);
    const Fit fit(width, height);
    for (const Uint32 type : {SDL_MOUSEBUTTONDOWN, SDL_MOUSEBUTTONUP}) {
      SDL_Event event{.type = type};
      event.button.windowID = SDL_GetWindowID(window);
      event.button.button = SDL_BUTTON_LEFT;
      event.button.x = static_cast<int>(fit.left + place.x * fit.zoom);
      event.button.y = height - static_cast<int>(fit.bottom + place.y * fit.zoom);
      SDL_PushEvent(&event);
    }
  }
};

// To keep a picture of the end, set PICTURE=FILE.png.
TEST_F(RealWindow, LeadsFromTheSignInIntoTheCity) {
  // Without a visible window
  if (SDL_GetPlatform() == std::string_view("Linux")) SDL_setenv("SDL_VIDEODRIVER", "offscreen", false);
  constexpr const char* way[] = {"开始游戏", "确认并同意", "点击换区", "一苇渡江", "创建角色", "点击继续",
                                 "点击继续", "点击继续",   "点击继续", "开始旅程", "接受任务"};
  const char* const file = SDL_getenv("PICTURE");
  const std::string picture = file ? file : folder + "/city.png";
  const char* const* next = way;
  int patience = 0;  // in seconds of the game, so that slow machines have enough time
  PushUI(UI_LoginPCTest());
  watchFrames([&] {
    if (!reads(*next) && ++patience < 600) return pass(1);
    if (patience < 600 && next + 1 != std::end(way)) {
      if (patience++ % 4 == 3) click(*next++);  // when he has had time to see it
      return pass(1);
    }
    int width = 0, height = 0;
    SDL_GL_GetDrawableSize(SDL_GL_GetCurrentWindow(), &width, &height);
    EXPECT_TRUE(writePixels(picture, width, height));
    endClient();
  });
  ASSERT_EQ(runWindow("test"), 0);
  EXPECT_STREQ(*next, std::end(way)[-1]);
  EXPECT_EQ(Map_GetNowMapData().MapName, "主城");
}

}  // namespace
