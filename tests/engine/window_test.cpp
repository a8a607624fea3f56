// The window itself, on a display that exists in memory only.
#include "engine/window.h"

#include <SDL.h>
#include <gtest/gtest.h>

#include <functional>
#include <optional>
#include <utility>
#include <vector>

#include "engine/image.h"
#include "engine/opengl.h"
#include "engine/stage.h"

namespace {
SDL_Rect told;                      // where the player types
std::optional<SDL_Rect> startedAt;  // as it was told by then
}

// In place of SDL's own, as systems do it.
extern "C" void SDL_SetTextInputRect(const SDL_Rect* place) { told = *place; }
extern "C" void SDL_StartTextInput() {
  const SDL_Rect before = std::exchange(told, {});  // Windows forgets it
  if (!startedAt) startedAt = before;
  SDL_EventState(SDL_TEXTINPUT, SDL_ENABLE);
}

namespace {

std::vector<Colour> pixels() {
  int width = 0, height = 0;
  SDL_GL_GetDrawableSize(SDL_GL_GetCurrentWindow(), &width, &height);
  std::vector<Colour> shown(width * height);
  gl::ReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, shown.data());
  return shown;
}

struct Window : testing::Test {
  Window() { SDL_setenv("SDL_VIDEODRIVER", "offscreen", 1); }
};

TEST_F(Window, ShowsItsPictureAgainWhenThePhoneHasTakenTheCard) {
  Fill& area = stage().addNew<Fill>(Colour{});
  area.setAnchor({0, 0});
  area.setSize({200, 100});
  std::vector<Colour> before, afterwards;
  watchFrames([&] {
    if (!before.empty()) {
      afterwards = pixels();
      return endClient();
    }
    before = pixels();
    SDL_Window* const window = SDL_GL_GetCurrentWindow();
    SDL_GL_DeleteContext(SDL_GL_GetCurrentContext());
    SDL_GL_CreateContext(window);
    SDL_Event event{.type = SDL_RENDER_DEVICE_RESET};
    SDL_PushEvent(&event);
  });
  ASSERT_EQ(runWindow("test"), 0);
  EXPECT_EQ(before.at(0), Colour{});
  EXPECT_TRUE(before == afterwards);
}

struct Writer : TextTarget {
  void typed(const std::string&) override {}
  void composing(const std::string& unfinished, int) override { word = unfinished; }
  void pressed(Key) override {}
  Rect caret() const override { return {300, 20, 2, 40}; }
  void focusLost() override {}
  std::string word;
};

TEST_F(Window, TakesWholeSentencesOfAnInputMethod) {
  const std::string sentence = "wo men jin tian wan shang yi qi qu da guai";
  Writer writer;
  focus(&writer);
  watchFrames([&] {
    if (!writer.word.empty()) return endClient();
    SDL_Event event{.type = SDL_TEXTEDITING_EXT};
    event.editExt.text = SDL_strdup(sentence.c_str());
    SDL_PushEvent(&event);
  });
  ASSERT_EQ(runWindow("test"), 0);
  focus(nullptr);
  EXPECT_EQ(writer.word, sentence);
  EXPECT_EQ(startedAt.value().x, 300);  // the keyboard of a phone keeps clear of it
  EXPECT_EQ(told.x, 300);               // and the candidates of a desktop stand beside it
}

TEST_F(Window, AKeyboardThatThePlayerPutsAwayStaysAway) {
  Writer writer;
  focus(&writer);
  int frames = 0;
  watchFrames([&] {
    ++frames;
    EXPECT_EQ(focused(), frames > 2 ? nullptr : &writer);
    EXPECT_EQ(SDL_IsTextInputActive(), frames > 2 ? SDL_FALSE : SDL_TRUE);
    if (frames == 2) SDL_StopTextInput();  // as a phone's back key does
    if (frames == 4) endClient();
  });
  ASSERT_EQ(runWindow("test"), 0);
}

}  // namespace
