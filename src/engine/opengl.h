// OpenGL: ES 3, on Windows 3.3 core. The client uses only what both have in common.
#pragma once
#include <GLES3/gl3.h>
#include <SDL_video.h>

#include <optional>
#include <string>

enum class OpenGl { es, core };
OpenGl systemsOpenGl();

// Samples per pixel, for smooth edges.
inline constexpr int smoothness = 4;

// A window with a current OpenGL context. Both are null if the system can't provide them; SDL_GetError() tells why.
struct DrawingWindow {
  DrawingWindow(const std::string& title, int width, int height, Uint32 flags, int samples, OpenGl = systemsOpenGl());
  ~DrawingWindow();
  DrawingWindow(const DrawingWindow&) = delete;
  DrawingWindow& operator=(const DrawingWindow&) = delete;
  explicit operator bool() const { return context; }

  SDL_Window* window = nullptr;
  SDL_GLContext context = nullptr;
};

// A context for drawing without a display.
class HiddenWindow {
 public:
  explicit HiddenWindow(OpenGl);
  ~HiddenWindow();
  explicit operator bool() const { return window.has_value(); }

 private:
  std::optional<DrawingWindow> window;
};

// The OpenGL functions, by their names without "gl". They are loaded when a window opens.
#define EACH_GL_FUNCTION(use)                                                                                                   \
  use(AttachShader) use(BindBuffer) use(BindFramebuffer) use(BindRenderbuffer) use(BindTexture) use(BindVertexArray)            \
      use(BlendFunc) use(BlitFramebuffer) use(BufferData) use(CheckFramebufferStatus) use(Clear) use(ClearColor) use(ColorMask) \
          use(CompileShader) use(CopyTexSubImage3D) use(CreateProgram) use(CreateShader) use(DeleteBuffers)                     \
              use(DeleteFramebuffers) use(DeleteProgram) use(DeleteRenderbuffers) use(DeleteShader) use(DeleteTextures)         \
                  use(DeleteVertexArrays) use(Disable) use(DrawElements) use(Enable) use(EnableVertexAttribArray) use(Finish)   \
                      use(FramebufferRenderbuffer) use(FramebufferTextureLayer) use(GenBuffers) use(GenFramebuffers)            \
                          use(GenRenderbuffers) use(GenTextures) use(GenVertexArrays) use(GetIntegerv) use(GetShaderInfoLog)    \
                              use(GetShaderiv) use(GetString) use(GetUniformLocation) use(LinkProgram) use(ReadPixels)          \
                                  use(RenderbufferStorageMultisample) use(Scissor) use(ShaderSource) use(StencilFunc)           \
                                      use(StencilOp) use(TexImage3D) use(TexParameteri) use(TexSubImage3D) use(Uniform1f)       \
                                          use(Uniform4f) use(UseProgram) use(VertexAttribIPointer) use(VertexAttribPointer)     \
                                              use(Viewport)

namespace gl {
#define DECLARE(name) extern decltype(&gl##name) name;
EACH_GL_FUNCTION(DECLARE)
#undef DECLARE

const char* shaderBeginning();  // the first lines of every shader: the version, and the precision for OpenGL ES
}  // namespace gl
