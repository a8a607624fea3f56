#include "engine/window.h"

#include <SDL.h>

#include <algorithm>
#include <chrono>
#include <ctime>
#include <memory>
#include <optional>
#include <string_view>
#include <utility>

#include "engine/log.h"
#include "engine/opengl.h"
#include "engine/pause.h"
#include "engine/picture.h"
#include "engine/renderer.h"
#include "engine/stage.h"
#include "engine/system.h"

namespace {

bool running = true;
int frameRate = 60;

std::function<void()> watcher;

// In seconds. Goes on while the device sleeps.
double deviceTime() {
#ifdef CLOCK_BOOTTIME
  std::timespec now{};
  clock_gettime(CLOCK_BOOTTIME, &now);
  return static_cast<double>(now.tv_sec) + 1e-9 * static_cast<double>(now.tv_nsec);
#else
  return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
#endif
}

Uint64 resizedAt = 0;

struct WindowSize {
  explicit WindowSize(SDL_Window* window) { SDL_GetWindowSize(window, &width, &height); }
  int width = 0, height = 0;
};

// Between design pixels and the window's own units, which differ from pixels on fine screens and run
// downwards.
struct WindowFit : WindowSize, Fit {
  explicit WindowFit(SDL_Window* window) : WindowSize(window), Fit(width, height) {}
  Vec2 design(float x, float y) const {
    return {(x - left) / zoom, (static_cast<float>(height) - bottom - y) / zoom};
  }
  SDL_Rect window(const Rect& rect) const {
    return {static_cast<int>(left + rect.x * zoom),
            static_cast<int>(static_cast<float>(height) - bottom - rect.top() * zoom),
            static_cast<int>(rect.width * zoom), static_cast<int>(rect.height * zoom)};
  }
};

void fitPixels(SDL_Window* window, Renderer& renderer) {
  int width = 0, height = 0;
  SDL_GL_GetDrawableSize(window, &width, &height);
  renderer.setPixels(width, height);
}

// As large as the design, or as the screen has room for: with its title bar between the upper edge and the taskbar.
void showOnScreen(SDL_Window* window) {
  SDL_Rect free;
  if (SDL_GetDisplayUsableBounds(SDL_GetWindowDisplayIndex(window), &free) == 0) {
    int top = 0, left = 0, bottom = 0, right = 0, pixels = 0;  // borders aren't known everywhere yet; window managers see to them
    SDL_GetWindowBordersSize(window, &top, &left, &bottom, &right);
    SDL_GL_GetDrawableSize(window, &pixels, nullptr);
    const int units = WindowSize(window).width;
    for (int* const border : {&top, &left, &bottom, &right}) *border = *border * units / std::max(pixels, 1);  // they are pixels
    free = {free.x + left, free.y + top, free.w - left - right, free.h - top - bottom};
    const float zoom = std::min({1.f, static_cast<float>(free.w) / designSize.width, static_cast<float>(free.h) / designSize.height});
    const int width = static_cast<int>(designSize.width * zoom), height = static_cast<int>(designSize.height * zoom);
    SDL_SetWindowSize(window, width, height);
    SDL_SetWindowPosition(window, free.x + (free.w - width) / 2, free.y + (free.h - height) / 2);
  }
  SDL_ShowWindow(window);
}

void press(const SDL_Keysym& key) {
  TextTarget* const field = focused();
  if (!field) return;
  using Key = TextTarget::Key;
  const bool isCommand = key.mod & (KMOD_CTRL | KMOD_GUI) && !(key.mod & KMOD_ALT);  // both together write letters on some keyboards
  switch (key.sym) {
    case SDLK_BACKSPACE:
      return field->pressed(Key::backspace);
    case SDLK_DELETE:
      return field->pressed(Key::remove);
    case SDLK_LEFT:
      return field->pressed(Key::left);
    case SDLK_RIGHT:
      return field->pressed(Key::right);
    case SDLK_HOME:
      return field->pressed(Key::home);
    case SDLK_END:
      return field->pressed(Key::end);
    case SDLK_RETURN:
    case SDLK_KP_ENTER:
      return field->pressed(Key::enter);
    case SDLK_ESCAPE:
      return field->pressed(Key::escape);
    case SDLK_a:
      if (isCommand) field->pressed(Key::all);
      return;
    case SDLK_v:
      if (isCommand) {
        const std::unique_ptr<char, decltype(&SDL_free)> pasted(SDL_GetClipboardText(), SDL_free);
        if (pasted) field->typed(pasted.get());
      }
      return;
    default:
      return;
  }
}

void handle(const SDL_Event& event, SDL_Window* window, std::optional<Renderer>& renderer) {
  const WindowFit fit(window);
  // Some systems number fingers by addresses; 0 is the mouse.
  const auto finger = [&] { return static_cast<int>(event.tfinger.fingerId + 1); };
  const auto touched = [&] {
    return fit.design(event.tfinger.x * static_cast<float>(fit.width),
                      event.tfinger.y * static_cast<float>(fit.height));
  };
  const auto mouse = [&](int x, int y) { return fit.design(static_cast<float>(x), static_cast<float>(y)); };
  switch (event.type) {
    case SDL_QUIT:
      running = false;
      break;
    case SDL_WINDOWEVENT:
      if (event.window.event == SDL_WINDOWEVENT_SIZE_CHANGED) {
        fitPixels(window, *renderer);
        resizedAt = SDL_GetTicks64();
      }
      if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST) touchCancelled();
      break;
    // Fingers also arrive as a mouse; they count once.
    case SDL_MOUSEBUTTONDOWN:
      if (event.button.which != SDL_TOUCH_MOUSEID && event.button.button == SDL_BUTTON_LEFT)
        touchBegan(mouse(event.button.x, event.button.y));
      break;
    case SDL_MOUSEMOTION:
      if (event.motion.which != SDL_TOUCH_MOUSEID) touchMoved(mouse(event.motion.x, event.motion.y));
      break;
    case SDL_MOUSEBUTTONUP:
      if (event.button.which != SDL_TOUCH_MOUSEID && event.button.button == SDL_BUTTON_LEFT)
        touchEnded(mouse(event.button.x, event.button.y));
      break;
    case SDL_MOUSEWHEEL:
      turnWheel(mouse(event.wheel.mouseX, event.wheel.mouseY), event.wheel.preciseY);
      break;
    case SDL_FINGERDOWN:
      touchBegan(touched(), finger());
      break;
    case SDL_FINGERMOTION:
      touchMoved(touched(), finger());
      break;
    case SDL_FINGERUP:
      touchEnded(touched(), finger());
      break;
    case SDL_TEXTINPUT:
      if (focused()) focused()->typed(event.text.text);
      break;
    case SDL_TEXTEDITING:
      if (focused()) focused()->composing(event.edit.text, event.edit.start);
      break;
    case SDL_TEXTEDITING_EXT:  // a word too long for the event itself
      if (focused()) focused()->composing(event.editExt.text, event.editExt.start);
      SDL_free(event.editExt.text);
      break;
    // A phone may take the card from a game in the background; what was on it is gone.
    case SDL_RENDER_DEVICE_RESET:
      renderer.emplace();
      fitPixels(window, *renderer);
      break;
    case SDL_KEYDOWN:
      press(event.key.keysym);
      break;
    default:
      break;
  }
}

// The input method works while a field has the focus; its candidates stand beside the caret.
void serveInputMethod(SDL_Window* window) {
  static bool listened = false;  // a frame ago
  if (listened && !SDL_IsTextInputActive()) focus(nullptr);  // the player has put a phone's keyboard away
  listened = focused();
  if (!focused()) {
    if (SDL_IsTextInputActive()) SDL_StopTextInput();
    return;
  }
  static SDL_Rect told;  // to the input method, which often is another program
  const SDL_Rect caret = WindowFit(window).window(focused()->caret());
  const bool begins = !SDL_IsTextInputActive();
  if (!begins && SDL_RectEquals(&caret, &told)) return;
  told = caret;
  SDL_SetTextInputRect(&told);
  if (!begins) return;
  // Then only: a phone moves its picture so that the keyboard leaves that place free.
  SDL_StartTextInput();
  SDL_SetTextInputRect(&told);  // Windows listens from now on
}

}  // namespace

void endClient() { running = false; }
void setFrameRate(int wanted) { frameRate = wanted; }
void watchFrames(std::function<void()> watch) { watcher = std::move(watch); }

int cannotStart(const std::string& title, const std::string& forPlayer, const std::string& forLog) {
  reportProblem(forLog);
  SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, title.c_str(), forPlayer.c_str(), nullptr);
  SDL_Quit();
  return 1;
}

int runWindow(const std::string& title) {
  SDL_SetHint(SDL_HINT_IME_SHOW_UI, "1");
  SDL_SetHint(SDL_HINT_IME_SUPPORT_EXTENDED_TEXT, "1");
  SDL_SetHint(SDL_HINT_WINDOWS_DPI_SCALING, "1");
  SDL_SetHint(SDL_HINT_VIDEO_X11_NET_WM_BYPASS_COMPOSITOR, "0");
  // Without a display some systems offer one that nobody can see; it serves whoever asks for it.
  if (SDL_Init(SDL_INIT_VIDEO) != 0 ||
      (std::string_view(SDL_GetCurrentVideoDriver()) == "offscreen" && !SDL_GetHint(SDL_HINT_VIDEODRIVER)))
    return cannotStart(title, "没有可以显示游戏的屏幕。", "There is no display to open a window on.");
  SDL_StopTextInput();
  std::optional<DrawingWindow> opened;
  for (const int samples : {smoothness, 0}) {  // some cards have one sample for each pixel only
    opened.emplace(title, static_cast<int>(designSize.width), static_cast<int>(designSize.height),
                   SDL_WINDOW_HIDDEN | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI, samples);
    if (*opened) break;
  }
  if (!*opened)
    return cannotStart(title, "显卡或其驱动程序不支持OpenGL 3，游戏无法启动。请更新显卡驱动程序后重试。",
                       std::string("This display has no OpenGL: ") + SDL_GetError());
  SDL_Window* const window = opened->window;
  showOnScreen(window);
  debugLog("drawn by ", gl::GetString(GL_RENDERER), ", ", gl::GetString(GL_VERSION));
  SDL_GL_SetSwapInterval(1);
  {
    std::optional<Renderer> renderer(std::in_place);
    fitPixels(window, *renderer);
    setDrawingZoom(renderer->zoom());

    double before = deviceTime();
    const auto isHidden = [&] { return SDL_GetWindowFlags(window) & (SDL_WINDOW_HIDDEN | SDL_WINDOW_MINIMIZED); };
    const auto showFrame = [&] {
      const double now = deviceTime(), seconds = now - std::exchange(before, now);
      // After a pause the client goes on where it was; it doesn't rush through what it missed.
      const double frame = std::min(seconds, 0.25);
      skipTime(seconds - frame);
      passFrame(static_cast<float>(frame));
      serveInputMethod(window);
      if (isHidden()) return;
      // While the player drags an edge of the window, letters are only stretched.
      if (SDL_GetTicks64() > resizedAt + 200) setDrawingZoom(renderer->zoom());
      renderer->draw(stage());
      if (watcher) watcher();
      readPicturesBesideFrames();  // the first frame is whole
      SDL_GL_SwapWindow(window);
    };
    const std::shared_ptr<void> goesOn = whileWindowIsHeld([&] {
      fitPixels(window, *renderer);  // its size is told only once he lets go
      resizedAt = SDL_GetTicks64();
      showFrame();
    });
    while (running) {
      SDL_Event event;
      while (SDL_PollEvent(&event)) handle(event, window, renderer);
      showFrame();
      const double rest = 1.0 / (isHidden() ? 10 : frameRate) - (deviceTime() - before);
      if (rest > 0.002) SDL_Delay(static_cast<Uint32>(rest * 1000));
    }
  }
  opened.reset();
  SDL_Quit();
  return 0;
}
