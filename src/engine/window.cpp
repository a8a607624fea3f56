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
#include "engine/sound.h"
#include "engine/stage.h"
#include "engine/system.h"

namespace {

bool running = true;
int frameRate = 60;

std::function<void()> watcher;

// A clock in seconds that continues while the device sleeps.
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
  explicit WindowSize(SDL_Window* window, bool inPixels = false) {
    (inPixels ? SDL_GL_GetDrawableSize : SDL_GetWindowSize)(window, &width, &height);
  }
  int width = 0, height = 0;
};

// Converts between design pixels and the window's units, which run downwards and aren't pixels on high-resolution screens.
struct WindowFit : WindowSize, Fit {
  explicit WindowFit(SDL_Window* window, bool inPixels = false) : WindowSize(window, inPixels), Fit(width, height) {}
  Vec2 design(float x, float y) const { return {(x - left) / zoom, (static_cast<float>(height) - bottom - y) / zoom}; }
  SDL_Rect window(const Rect& rect) const {
    return {static_cast<int>(left + rect.x * zoom), static_cast<int>(static_cast<float>(height) - bottom - rect.top() * zoom),
            static_cast<int>(rect.width * zoom), static_cast<int>(rect.height * zoom)};
  }
};

void fitPixels(SDL_Window* window, Renderer& renderer) {
  int width = 0, height = 0;
  SDL_GL_GetDrawableSize(window, &width, &height);
  renderer.setPixels(width, height);
}

// Gives the window the size of the design area, or less if the screen has no room for it with its title bar above the taskbar.
void showOnScreen(SDL_Window* window) {
  SDL_Rect free;
  if (SDL_GetDisplayUsableBounds(SDL_GetWindowDisplayIndex(window), &free) == 0) {
    int top = 0, left = 0, bottom = 0, right = 0, pixels = 0;
    const bool hasBorders = SDL_GetWindowBordersSize(window, &top, &left, &bottom, &right) == 0;
    if (hasBorders && top == 0) free.h -= 40;  // Linux tells their size only when the window is shown
    SDL_GL_GetDrawableSize(window, &pixels, nullptr);
    const int units = WindowSize(window).width;
    for (int* const border : {&top, &left, &bottom, &right}) *border = *border * units / std::max(pixels, 1);  // given in pixels
    free = {free.x + left, free.y + top, free.w - left - right, free.h - top - bottom};
    const float zoom =
        std::min({1.f, static_cast<float>(free.w) / designSize.width, static_cast<float>(free.h) / designSize.height});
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
  const bool isCommand = key.mod & (KMOD_CTRL | KMOD_GUI) && !(key.mod & KMOD_ALT);  // Ctrl+Alt types letters on some keyboards
  switch (key.sym) {
    case SDLK_BACKSPACE: return field->pressed(Key::backspace);
    case SDLK_DELETE: return field->pressed(Key::remove);
    case SDLK_LEFT: return field->pressed(Key::left);
    case SDLK_RIGHT: return field->pressed(Key::right);
    case SDLK_HOME: return field->pressed(Key::home);
    case SDLK_END: return field->pressed(Key::end);
    case SDLK_RETURN:
    case SDLK_KP_ENTER: return field->pressed(Key::enter);
    case SDLK_ESCAPE: return field->pressed(Key::escape);
    case SDLK_a:
      if (isCommand) field->pressed(Key::all);
      return;
    case SDLK_v:
      if (isCommand) {
        const std::unique_ptr<char, decltype(&SDL_free)> pasted(SDL_GetClipboardText(), SDL_free);
        if (pasted) field->typed(pasted.get());
      }
      return;
    default: return;
  }
}

void handle(const SDL_Event& event, SDL_Window* window, std::optional<Renderer>& renderer) {
  const WindowFit fit(window);
  // Finger 0 is the mouse. Some systems use addresses as finger ids.
  const auto finger = [&] { return static_cast<int>(event.tfinger.fingerId + 1); };
  const auto touched = [&] {
    return fit.design(event.tfinger.x * static_cast<float>(fit.width), event.tfinger.y * static_cast<float>(fit.height));
  };
  const auto mouse = [&](int x, int y) { return fit.design(static_cast<float>(x), static_cast<float>(y)); };
  switch (event.type) {
    case SDL_QUIT: running = false; break;
    case SDL_WINDOWEVENT:
      fitPixels(window, *renderer);  // has the frame drawn again, since the window may have lost it
      if (event.window.event == SDL_WINDOWEVENT_SIZE_CHANGED) resizedAt = SDL_GetTicks64();
      if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST) touchesCancelled();
      // On Windows a new window has an input method, which can only be turned off while the window has the focus.
      if (event.window.event == SDL_WINDOWEVENT_FOCUS_GAINED && !focused()) SDL_StopTextInput();
      break;
    // Touches are also reported as mouse events; those are ignored.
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
    case SDL_MOUSEWHEEL: turnWheel(mouse(event.wheel.mouseX, event.wheel.mouseY), event.wheel.preciseY); break;
    case SDL_FINGERDOWN: touchBegan(touched(), finger()); break;
    case SDL_FINGERMOTION: touchMoved(touched(), finger()); break;
    case SDL_FINGERUP: touchEnded(touched(), finger()); break;
    case SDL_TEXTINPUT:
      if (focused()) focused()->typed(event.text.text);
      break;
    case SDL_TEXTEDITING:
      if (focused()) focused()->composing(event.edit.text, event.edit.start);
      break;
    case SDL_TEXTEDITING_EXT:  // for words that don't fit into SDL_TEXTEDITING
      if (focused()) focused()->composing(event.editExt.text, event.editExt.start);
      SDL_free(event.editExt.text);
      break;
    // A phone may destroy the context of a game in the background; all textures are then lost.
    case SDL_RENDER_DEVICE_RESET:
      renderer.emplace();
      fitPixels(window, *renderer);
      break;
    case SDL_KEYDOWN: press(event.key.keysym); break;
    case SDL_AUDIODEVICEADDED:
    case SDL_AUDIODEVICEREMOVED:  // names a device only if it was open
      if (!event.adevice.iscapture) soundDevicesChange(event.type == SDL_AUDIODEVICEREMOVED && event.adevice.which != 0);
      break;
    default: break;
  }
}

// Turns the input method on while a field has the focus, and tells it where the caret is.
void serveInputMethod(SDL_Window* window) {
  static const TextTarget* served = nullptr;               // the field that had the focus in the last frame
  if (served && !SDL_IsTextInputActive()) focus(nullptr);  // the player has closed a phone's keyboard
  // Also between two fields, or the second one would inherit the word that the input method hasn't finished.
  const bool isOther = std::exchange(served, focused()) != focused();
  if ((isOther || !focused()) && SDL_IsTextInputActive()) SDL_StopTextInput();
  if (!focused()) return;
  static SDL_Rect told;  // the caret's place that the input method knows; telling it is slow, since it often is another process
  static const bool inPixels = SDL_GetPlatform() == std::string_view("Windows");  // SDL passes the place on as it is
  const SDL_Rect caret = WindowFit(window, inPixels).window(focused()->caret());
  const bool begins = !SDL_IsTextInputActive();
  if (!begins && SDL_RectEquals(&caret, &told)) return;
  told = caret;
  SDL_SetTextInputRect(&told);
  if (!begins) return;
  // The place is set before and after: a phone scrolls its picture when the keyboard opens, Windows accepts it only afterwards.
  SDL_StartTextInput();
  SDL_SetTextInputRect(&told);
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
  SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");  // on phones, each click of a mouse would also be a touch
  SDL_SetHint(SDL_HINT_VIDEO_X11_NET_WM_BYPASS_COMPOSITOR, "0");
  // Without a display, SDL may choose one in memory that nobody can see. That is an error, unless it was asked for.
  if (SDL_Init(SDL_INIT_VIDEO) != 0 ||
      (std::string_view(SDL_GetCurrentVideoDriver()) == "offscreen" && !SDL_GetHint(SDL_HINT_VIDEODRIVER)))
    return cannotStart(title, "没有可以显示游戏的屏幕。", "There is no display to open a window on.");
  SDL_StopTextInput();
  std::optional<DrawingWindow> opened;
  for (const int samples : {smoothness, 0}) {  // some cards support only one sample per pixel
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
      // After a long pause the client continues where it was, instead of catching up.
      const double frame = std::min(seconds, 0.25);
      skipTime(seconds - frame);
      passFrame(static_cast<float>(frame));
      serveInputMethod(window);
      if (isHidden()) return;
      // While the player resizes the window, letters are only stretched; afterwards they are drawn anew.
      if (SDL_GetTicks64() > resizedAt + 200) setDrawingZoom(renderer->zoom());
      const bool isNew = renderer->renew(stage());
      if (isNew) renderer->draw();
      if (watcher) watcher();
      if (!isNew) return;          // the window still shows the last frame
      readPicturesBesideFrames();  // only after the first frame, which should be complete
      SDL_GL_SwapWindow(window);
    };
    const std::shared_ptr<void> goesOn = whileWindowIsHeld([&] {
      fitPixels(window, *renderer);  // the size event comes only when the player lets go of the window's edge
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
