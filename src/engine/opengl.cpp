/*
 * Opens windows with an OpenGL context of one of two kinds, and looks up the functions that are
 * called through the pointers in namespace gl. A DrawingWindow chooses the kind, creates window
 * and context, and then fills the pointers; a HiddenWindow wraps one for work without a display.
 * The kind and the pointers are global, so a window opened later replaces both.
 */
#include "engine/opengl.h"

#include <SDL.h>

#include <string_view>

namespace {

struct Kind {
  int profile, major, minor;
  const char* shaderBeginning;
};
// In the order of OpenGl, whose value is the index: es is 0, core is 1.
constexpr Kind kinds[] = {
    {SDL_GL_CONTEXT_PROFILE_ES, 3, 0, "#version 300 es\nprecision highp float;\nprecision mediump sampler2DArray;\n"},
    {SDL_GL_CONTEXT_PROFILE_CORE, 3, 3, "#version 330 core\n"}};
const Kind* kind = kinds;

template <class Function>
bool find(Function& function, const char* name) {
  return (function = reinterpret_cast<Function>(SDL_GL_GetProcAddress(name)));
}

bool findFunctions() {
  bool all = true;
// The lookup stands before "&& all", so that the others are still looked up after one is missing.
#define FIND(name) all = find(gl::name, "gl" #name) && all;
  EACH_GL_FUNCTION(FIND)
#undef FIND
  return all;
}

}  // namespace

namespace gl {
#define DEFINE(name) decltype(&gl##name) name = nullptr;
EACH_GL_FUNCTION(DEFINE)
#undef DEFINE

const char* shaderBeginning() { return kind->shaderBeginning; }
}  // namespace gl

// Few drivers on Windows support OpenGL ES.
OpenGl systemsOpenGl() {
  static const bool windows = SDL_GetPlatform() == std::string_view("Windows");
  return windows ? OpenGl::core : OpenGl::es;
}

DrawingWindow::DrawingWindow(const std::string& title, int width, int height, Uint32 flags, int samples, OpenGl wanted) {
  kind = &kinds[static_cast<int>(wanted)];
  // SDL reads the attributes when it creates the window and the context, so they have to be set
  // first.
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, kind->profile);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, kind->major);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, kind->minor);
  SDL_GL_SetAttribute(SDL_GL_STENCIL_SIZE, 8);
  SDL_GL_SetAttribute(SDL_GL_MULTISAMPLEBUFFERS, samples > 0);
  SDL_GL_SetAttribute(SDL_GL_MULTISAMPLESAMPLES, samples);
  window =
      SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height, SDL_WINDOW_OPENGL | flags);
  if (window) context = SDL_GL_CreateContext(window);
  if (!context || findFunctions()) return;
  // The window then tests as false, though `window` itself stays until the destructor.
  SDL_GL_DeleteContext(context);
  context = nullptr;
  SDL_SetError("some functions are missing");
}

DrawingWindow::~DrawingWindow() {
  if (context) SDL_GL_DeleteContext(SDL_GL_GetCurrentContext());  // the current one: the first may have been lost and replaced
  if (window) SDL_DestroyWindow(window);
}

HiddenWindow::HiddenWindow(OpenGl kind) {
  SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");  // without an event loop, a signal has to end the process directly
  // Uses SDL's display in memory. Where SDL has none, a hidden window on the usual display.
  for (const char* const display : {"offscreen", static_cast<const char*>(nullptr)}) {
    SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, display, SDL_HINT_OVERRIDE);
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) continue;
    window.emplace("", 16, 16, SDL_WINDOW_HIDDEN, 0, kind);
    if (*window) break;
    // The window has to go before the video system that it belongs to. Each successful start needs
    // its own end.
    window.reset();
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
  }
  SDL_ResetHint(SDL_HINT_VIDEODRIVER);
}

HiddenWindow::~HiddenWindow() {
  if (!window) return;
  window.reset();
  SDL_QuitSubSystem(SDL_INIT_VIDEO);
}
