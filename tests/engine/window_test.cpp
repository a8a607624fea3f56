// Tests the window itself, on a display that only exists in memory.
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
SDL_Rect told;                      // the place of the text field, as SDL was told last
std::optional<SDL_Rect> startedAt;  // that place when text input began
int starts = 0;                     // how often it has begun
SDL_Point corner;                   // where the window was put, which the display in memory may forget
std::optional<SDL_Event> composed;  // comes from an input method; not every version of SDL accepts it from a program
}  // namespace

// Replace SDL's functions, and behave as systems do.
extern "C" void SDL_SetTextInputRect(const SDL_Rect* place) { told = *place; }
extern "C" void SDL_SetWindowPosition(SDL_Window*, int x, int y) { corner = {x, y}; }
extern "C" int SDL_GetWindowBordersSize(SDL_Window*, int* top, int* left, int* bottom, int* right) {
  *top = *left = *bottom = *right = 0;  // Linux doesn't know them before the window is shown
  return 0;
}
extern "C" int SDL_PollEvent(SDL_Event* event) {
  if (!composed) return SDL_WaitEventTimeout(event, 0);
  *event = *std::exchange(composed, {});
  return 1;
}
extern "C" void SDL_StartTextInput() {
  const SDL_Rect before = std::exchange(told, {});  // Windows forgets the place when text input begins
  if (!startedAt) startedAt = before;
  ++starts;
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
  Window() {
    SDL_setenv("SDL_VIDEODRIVER", "offscreen", 1);
    leaveFree("0,0,1600,900");
  }
  // The part of the screen that is free for windows
  static void leaveFree(const char* place) { SDL_setenv(SDL_HINT_DISPLAY_USABLE_BOUNDS, place, 1); }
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

TEST_F(Window, FitsBetweenTheScreensEdgeAndItsTaskbars) {
  leaveFree("60,30,1306,698");
  SDL_Rect shown{};
  watchFrames([&] {
    shown = {corner.x, corner.y};
    SDL_GetWindowSize(SDL_GL_GetCurrentWindow(), &shown.w, &shown.h);
    endClient();
  });
  ASSERT_EQ(runWindow("test"), 0);
  EXPECT_TRUE(shown.x >= 60 && shown.y >= 30 && shown.x + shown.w <= 60 + 1306 && shown.y + shown.h <= 30 + 698);
  EXPECT_NEAR(shown.h, 698 - 40, 10);  // has room for its title bar
  EXPECT_NEAR(static_cast<float>(shown.w) / static_cast<float>(shown.h), designSize.width / designSize.height, 0.01);
}

// A phone or an old computer rests while its player reads.
TEST_F(Window, DrawsOnlyWhatLooksDifferent) {
  Fill& area = stage().addNew<Fill>(Colour{});
  area.setSize({200, 100});
  const auto happens = [](Uint8 event) {
    SDL_Event told{.type = SDL_WINDOWEVENT};
    told.window.event = event;
    SDL_PushEvent(&told);
  };
  const struct {
    const char* what;
    std::function<void()> happens;
    bool isDrawn;
  } cases[] = {
      {"the first frame", [] {}, true},
      {"nothing", [] {}, false},
      {"a widget is there and back", [&] { area.moveBy(5, 0), area.moveBy(-5, 0); }, false},
      {"a widget moves", [&] { area.moveBy(5, 0); }, true},
      {"the window was covered", [&] { happens(SDL_WINDOWEVENT_EXPOSED); }, true},
      {"a light begins to cross a widget", [&] { area.setLook(Look::sweep); }, true},
      {"it goes on", [] {}, true},
      {"it ends", [&] { area.setLook(Look::plain); }, true},
      {"nothing again", [] {}, false},
  };
  const auto* next = cases;
  watchFrames([&] {
    constexpr Colour untouched{255, 0, 255, 255};
    EXPECT_EQ(pixels().at(0) != untouched, next->isDrawn) << next->what;
    gl::Disable(GL_SCISSOR_TEST);
    gl::ClearColor(1, 0, 1, 1);
    gl::Clear(GL_COLOR_BUFFER_BIT);
    if (++next == std::end(cases)) return endClient();
    next->happens();
  });
  ASSERT_EQ(runWindow("test"), 0);
}

// A phone doesn't always tell that the fingers have lifted after a call has taken its player away.
TEST_F(Window, LetsGoOfAllFingersWhenItLosesTheFocus) {
  Fill& area = stage().addNew<Fill>(Colour{});
  area.setAnchor({0, 0});
  area.setSize(designSize);
  std::vector<Phase> phases;
  area.onTouch([&](Node&, const Touch& touch) { phases.push_back(touch.phase); });
  int frames = 0;
  watchFrames([&] {
    if (++frames == 2) return endClient();
    for (const int finger : {0, 1}) {
      SDL_Event touched{.type = SDL_FINGERDOWN};
      touched.tfinger.fingerId = finger;
      touched.tfinger.x = touched.tfinger.y = 0.5f;
      SDL_PushEvent(&touched);
    }
    SDL_Event told{.type = SDL_WINDOWEVENT};
    told.window.event = SDL_WINDOWEVENT_FOCUS_LOST;
    SDL_PushEvent(&told);
  });
  ASSERT_EQ(runWindow("test"), 0);
  EXPECT_EQ(phases, (std::vector{Phase::began, Phase::began, Phase::cancelled, Phase::cancelled}));
}

struct Writer : TextTarget {
  void typed(const std::string& text) override { word = text; }
  void composing(const std::string& unfinished, int) override { word = unfinished; }
  void pressed(Key key) override { word = key == Key::all ? "all" : "key"; }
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
    composed = event;
  });
  ASSERT_EQ(runWindow("test"), 0);
  focus(nullptr);
  EXPECT_EQ(writer.word, sentence);
  EXPECT_EQ(startedAt.value().x, 300);  // a phone needs the place to keep its keyboard away from the field
  EXPECT_EQ(told.x, 300);               // a desktop needs it to show candidates beside the field
}

// A tap on a touchpad begins and ends within a frame.
TEST_F(Window, AnInputMethodForgetsItsWordWhenAnotherFieldGetsTheFocus) {
  Writer first, second;
  focus(&first);
  watchFrames([&] {
    if (focused() == &second) return endClient();
    focus(&second);
  });
  ASSERT_EQ(runWindow("test"), 0);
  focus(nullptr);
  EXPECT_EQ(starts, 2);
}

// A program that simulates keys releases them before the client reads the events. Only the event itself says which keys were
// down.
TEST_F(Window, KeysCountAsTheyWerePressed) {
  constexpr struct {
    SDL_Keycode key;
    int with;
    const char* does;
  } cases[] = {{SDLK_v, KMOD_LCTRL, "剑侠"}, {SDLK_a, KMOD_LCTRL, "all"}, {SDLK_a, KMOD_LCTRL | KMOD_RALT, ""}, {SDLK_v, 0, ""}};
  Writer writer;
  focus(&writer);
  std::size_t next = 0;
  watchFrames([&] {
    SDL_SetClipboardText("剑侠");
    const std::string done = std::exchange(writer.word, "");
    EXPECT_EQ(done, next ? cases[next - 1].does : "") << next;
    if (next == std::size(cases)) return endClient();
    SDL_Event event{.type = SDL_KEYDOWN};
    event.key.keysym = {.sym = cases[next].key, .mod = static_cast<Uint16>(cases[next].with)};
    SDL_PushEvent(&event);
    ++next;
  });
  ASSERT_EQ(runWindow("test"), 0);
  focus(nullptr);
}

TEST_F(Window, AKeyboardThatThePlayerPutsAwayStaysAway) {
  Writer writer;
  focus(&writer);
  int frames = 0;
  watchFrames([&] {
    ++frames;
    EXPECT_EQ(focused(), frames > 2 ? nullptr : &writer);
    EXPECT_EQ(SDL_IsTextInputActive(), frames > 2 ? SDL_FALSE : SDL_TRUE);
    if (frames == 2) SDL_StopTextInput();  // like the back key of a phone
    if (frames == 4) endClient();
  });
  ASSERT_EQ(runWindow("test"), 0);
}

}  // namespace
