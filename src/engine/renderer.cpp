#include "engine/renderer.h"

#include <EGL/egl.h>
#include <EGL/eglext.h>
#include <GLES3/gl3.h>
#include <SDL_image.h>

#include <algorithm>
#include <cstddef>

#include "engine/atlas.h"
#include "engine/log.h"
#include "engine/timer.h"

namespace {

constexpr const char* vertexShader = R"(#version 300 es
layout(location = 0) in vec2 place;
layout(location = 1) in vec2 pixel;
layout(location = 2) in vec4 tint;
layout(location = 3) in uvec2 kind;  // layer of the texture, look
layout(location = 4) in vec2 spot;   // within the node that wears the look
uniform vec4 area;                   // of the design area on the screen, -1 to 1
out vec2 at;
out vec4 colour;
out vec2 within;
flat out uvec2 what;
void main() {
  gl_Position = vec4(area.xy + place * area.zw, 0.0, 1.0);
  at = pixel;
  colour = tint;
  within = spot;
  what = kind;
}
)";

constexpr const char* fragmentShader = R"(#version 300 es
precision highp float;
precision mediump sampler2DArray;
uniform sampler2DArray atlas;
uniform float time;
uniform float leastAlpha;
in vec2 at;
in vec4 colour;
in vec2 within;
flat in uvec2 what;
out vec4 shown;

// A band of light that crosses the widget from time to time.
float band(float pause) {
  float middle = fract(time / pause) * pause * 2.0 - 0.3;
  return smoothstep(0.16, 0.0, abs(within.x + within.y * 0.25 - middle));
}

// Of a picture drawn at less than half its size a pixel of the screen takes four samples, or fine lines would break.
vec4 sampled() {
  vec2 across = dFdx(at) * 0.25, up = dFdy(at) * 0.25;
  float layer = float(what.x);
  if (max(length(across), length(up)) * float(textureSize(atlas, 0).x) < 0.51) return texture(atlas, vec3(at, layer));
  return (texture(atlas, vec3(at - across - up, layer)) + texture(atlas, vec3(at + across - up, layer)) +
          texture(atlas, vec3(at - across + up, layer)) + texture(atlas, vec3(at + across + up, layer))) * 0.25;
}

void main() {
  vec4 texel = sampled();
  // Of a letter, red is the letter itself, and alpha the letter with its dark rim.
  vec4 result = what.y >= 128u ? vec4(colour.rgb * texel.r, colour.a * texel.a) : texel * colour;
  uint look = what.y & 127u;
  if (look != 0u) {
    float light = dot(result.rgb, vec3(0.3, 0.55, 0.15));
    if (look == 1u) result.rgb = vec3(light * 0.8);                                                   // grey
    else if (look == 2u) result.rgb *= 1.25 + 0.35 * sin(time * 4.0);                               // glow
    else if (look == 3u) result.rgb += result.a * vec3(1.0, 0.95, 0.8) * 0.55 * band(3.0);           // sweep
    else if (look == 4u) result.rgb *= 1.35;                                                           // bright
    else if (look == 5u) result.rgb *= 1.0 + 0.9 * exp(-3.0 * fract(time / 2.0) * 2.0);               // fading shine
    else if (look == 6u) result.rgb = mix(result.rgb, light * vec3(1.7, 1.3, 0.55), 0.75) +
                                      result.a * vec3(0.9, 0.7, 0.3) * 0.6 * band(2.0);                 // gold
    result.rgb = min(result.rgb, vec3(max(result.a, colour.a == 0.0 ? 1.0 : 0.0)));
  }
  if (result.a < leastAlpha) discard;
  shown = result;
}
)";

unsigned compile(unsigned kind, const char* source) {
  const unsigned shader = glCreateShader(kind);
  glShaderSource(shader, 1, &source, nullptr);
  glCompileShader(shader);
  int compiled = 0;
  glGetShaderiv(shader, GL_COMPILE_STATUS, &compiled);
  if (!compiled) {
    char message[1000] = {};
    glGetShaderInfoLog(shader, sizeof message, nullptr, message);
    reportProblem("a shader doesn't compile: ", message);
  }
  return shader;
}

void makeTexture(unsigned texture, int layers) {
  glBindTexture(GL_TEXTURE_2D_ARRAY, texture);
  glTexStorage3D(GL_TEXTURE_2D_ARRAY, 1, GL_RGBA8, atlasSide, atlasSide, layers);
  glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
  glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
  glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
}

void clearPart(unsigned texture, const AtlasUpload& part) {
  int before = 0;
  unsigned frame = 0;
  glGetIntegerv(GL_DRAW_FRAMEBUFFER_BINDING, &before);
  glGenFramebuffers(1, &frame);
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, frame);
  glFramebufferTextureLayer(GL_DRAW_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, texture, 0, part.layer);
  glEnable(GL_SCISSOR_TEST);
  glScissor(part.x, part.y, part.width, part.height);
  glClearColor(0, 0, 0, 0);
  glClear(GL_COLOR_BUFFER_BIT);
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, static_cast<unsigned>(before));
  glDeleteFramebuffers(1, &frame);
}

const void* offset(std::size_t bytes) { return reinterpret_cast<const void*>(bytes); }

}  // namespace

Fit::Fit(int width, int height)
    : zoom(std::min(static_cast<float>(width) / designSize.width,
                    static_cast<float>(height) / designSize.height)),
      left(std::floor((static_cast<float>(width) - designSize.width * zoom) / 2)),
      bottom(std::floor((static_cast<float>(height) - designSize.height * zoom) / 2)) {}

Renderer::Renderer() {
  emptyAtlas();  // this card has nothing of it
  program = glCreateProgram();
  const unsigned shaders[] = {compile(GL_VERTEX_SHADER, vertexShader),
                              compile(GL_FRAGMENT_SHADER, fragmentShader)};
  for (const unsigned shader : shaders) glAttachShader(program, shader);
  glLinkProgram(program);
  for (const unsigned shader : shaders) glDeleteShader(shader);
  timeUniform = glGetUniformLocation(program, "time");
  leastAlphaUniform = glGetUniformLocation(program, "leastAlpha");
  areaUniform = glGetUniformLocation(program, "area");

  glGenTextures(1, &texture);
  glGenBuffers(1, &vertices);
  glGenBuffers(1, &indices);
  glGenVertexArrays(1, &array);
  glBindVertexArray(array);
  glBindBuffer(GL_ARRAY_BUFFER, vertices);
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indices);
  for (unsigned attribute = 0; attribute < 5; ++attribute) glEnableVertexAttribArray(attribute);
  constexpr int stride = sizeof(Vertex);
  glVertexAttribPointer(0, 2, GL_FLOAT, false, stride, offset(offsetof(Vertex, x)));
  glVertexAttribPointer(1, 2, GL_FLOAT, false, stride, offset(offsetof(Vertex, u)));
  glVertexAttribPointer(2, 4, GL_UNSIGNED_BYTE, true, stride, offset(offsetof(Vertex, colour)));
  glVertexAttribIPointer(3, 2, GL_UNSIGNED_BYTE, stride, offset(offsetof(Vertex, layer)));
  glVertexAttribPointer(4, 2, GL_UNSIGNED_BYTE, true, stride, offset(offsetof(Vertex, across)));
}

Renderer::~Renderer() {
  glDeleteTextures(1, &texture);
  glDeleteBuffers(1, &vertices);
  glDeleteBuffers(1, &indices);
  glDeleteVertexArrays(1, &array);
  glDeleteProgram(program);
}

void Renderer::setPixels(int newWidth, int newHeight) {
  width = newWidth;
  height = newHeight;
}

void Renderer::uploadPictures() {
  const std::vector<AtlasUpload> uploads = takeAtlasUploads();
  if (uploads.empty()) return;
  if (atlasLayers() > layers) {
    // Layers are added by moving all of them into a larger texture, on the card.
    const int enough = atlasLayers() + (layers > 0);  // each takes 16 MB, so one to spare only once they grow
    unsigned larger = 0, frame = 0;
    glGenTextures(1, &larger);
    makeTexture(larger, enough);
    int before = 0;
    glGetIntegerv(GL_READ_FRAMEBUFFER_BINDING, &before);
    glGenFramebuffers(1, &frame);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, frame);
    for (int layer = 0; layer < layers; ++layer) {
      glFramebufferTextureLayer(GL_READ_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, texture, 0, layer);
      glCopyTexSubImage3D(GL_TEXTURE_2D_ARRAY, 0, 0, 0, layer, 0, 0, atlasSide, atlasSide);
    }
    glBindFramebuffer(GL_READ_FRAMEBUFFER, static_cast<unsigned>(before));
    glDeleteFramebuffers(1, &frame);
    glDeleteTextures(1, &texture);
    texture = larger;
    layers = enough;
  }
  glBindTexture(GL_TEXTURE_2D_ARRAY, texture);
  for (const AtlasUpload& part : uploads)
    if (part.rgba.empty()) clearPart(texture, part);
    else
      glTexSubImage3D(GL_TEXTURE_2D_ARRAY, 0, part.x, part.y, part.layer, part.width, part.height, 1, GL_RGBA,
                      GL_UNSIGNED_BYTE, part.rgba.data());
}

void Renderer::uploadList() {
  glBindBuffer(GL_ARRAY_BUFFER, vertices);
  glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(list.vertices.size() * sizeof(Vertex)),
               list.vertices.data(), GL_DYNAMIC_DRAW);
  if (const std::size_t wanted = list.vertices.size() / 4; wanted > quads) {
    quads = std::max<std::size_t>(wanted, 2 * quads);
    std::vector<std::uint32_t> corners;
    corners.reserve(quads * 6);
    for (std::uint32_t first = 0; first < quads * 4; first += 4)
      for (const std::uint32_t corner : {0u, 1u, 2u, 0u, 2u, 3u}) corners.push_back(first + corner);
    glBindVertexArray(array);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(corners.size() * sizeof(std::uint32_t)),
                 corners.data(), GL_STATIC_DRAW);
  }
}

void Renderer::draw(Node& root) {
  if (root.isStale() || list.edition != atlasEdition()) {
    collect(root, list);
    uploadList();
  }
  uploadPictures();  // some come later than what shows them

  const auto [zoom, left, bottom] = Fit(width, height);
  const auto cut = [&](const Rect& design) {
    const int x = static_cast<int>(std::lround(left + design.x * zoom));
    const int y = static_cast<int>(std::lround(bottom + design.y * zoom));
    glScissor(x, y, static_cast<int>(std::lround(left + design.right() * zoom)) - x,
              static_cast<int>(std::lround(bottom + design.top() * zoom)) - y);
  };

  glViewport(0, 0, width, height);
  glDisable(GL_SCISSOR_TEST);
  glClearColor(0, 0, 0, 1);
  glClear(GL_COLOR_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);
  glEnable(GL_SCISSOR_TEST);
  glEnable(GL_BLEND);
  glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
  glUseProgram(program);
  glUniform1f(timeUniform, static_cast<float>(std::fmod(runTime(), 600.0)));
  glUniform4f(areaUniform, 2 * left / static_cast<float>(width) - 1,
              2 * bottom / static_cast<float>(height) - 1, 2 * zoom / static_cast<float>(width),
              2 * zoom / static_cast<float>(height));
  glBindTexture(GL_TEXTURE_2D_ARRAY, texture);
  glBindVertexArray(array);

  constexpr Rect everything{0, 0, designSize.width, designSize.height};
  for (const Batch& batch : list.batches) {
    const bool seen = batch.kind == Batch::picture;
    if (seen && batch.depth == 0)
      glDisable(GL_STENCIL_TEST);
    else
      glEnable(GL_STENCIL_TEST);
    glStencilFunc(batch.kind == Batch::mask ? GL_EQUAL : GL_LEQUAL, batch.depth, 0xff);
    glStencilOp(GL_KEEP, GL_KEEP, seen ? GL_KEEP : batch.kind == Batch::mask ? GL_INCR : GL_REPLACE);
    glColorMask(seen, seen, seen, seen);
    glUniform1f(leastAlphaUniform, batch.kind == Batch::mask ? 0.05f : 0);
    cut(batch.clip.value_or(everything));
    glDrawElements(GL_TRIANGLES, static_cast<int>(batch.count * 6), GL_UNSIGNED_INT,
                   offset(batch.first * 6 * sizeof(std::uint32_t)));
  }
  glColorMask(true, true, true, true);
}

// --- Without a display

std::unique_ptr<Canvas> Canvas::create(int width, int height) {
  const auto displayOf =
      reinterpret_cast<PFNEGLGETPLATFORMDISPLAYEXTPROC>(eglGetProcAddress("eglGetPlatformDisplayEXT"));
  const EGLDisplay display =
      displayOf ? displayOf(EGL_PLATFORM_SURFACELESS_MESA, EGL_DEFAULT_DISPLAY, nullptr) : EGL_NO_DISPLAY;
  constexpr EGLint wanted[] = {EGL_SURFACE_TYPE, 0, EGL_RENDERABLE_TYPE, EGL_OPENGL_ES3_BIT, EGL_NONE};
  constexpr EGLint version[] = {EGL_CONTEXT_MAJOR_VERSION, 3, EGL_NONE};
  EGLConfig config = nullptr;
  EGLint count = 0;
  EGLContext context = EGL_NO_CONTEXT;
  if (display && eglInitialize(display, nullptr, nullptr) && eglBindAPI(EGL_OPENGL_ES_API) &&
      eglChooseConfig(display, wanted, &config, 1, &count) && count > 0)
    context = eglCreateContext(display, config, EGL_NO_CONTEXT, version);
  if (!context || !eglMakeCurrent(display, EGL_NO_SURFACE, EGL_NO_SURFACE, context)) {
    reportProblem(
        "this machine can't draw without a display: OpenGL ES 3 for EGL's surfaceless platform is missing");
    return nullptr;
  }
  return std::unique_ptr<Canvas>(new Canvas(width, height, display, context));
}

Canvas::Canvas(int width, int height, void* display, void* context)
    : width(width), height(height), display(display), context(context) {
  glGenFramebuffers(1, &frame);
  glBindFramebuffer(GL_FRAMEBUFFER, frame);
  attach(GL_COLOR_ATTACHMENT0, GL_RGBA8, smoothness);
  attach(GL_STENCIL_ATTACHMENT, GL_STENCIL_INDEX8, smoothness);
  renderer = std::make_unique<Renderer>();
  renderer->setPixels(width, height);
  setDrawingZoom(renderer->zoom());
}

Canvas::~Canvas() {
  renderer.reset();
  eglMakeCurrent(display, EGL_NO_SURFACE, EGL_NO_SURFACE, EGL_NO_CONTEXT);
  eglDestroyContext(display, context);
}

unsigned Canvas::attach(unsigned place, unsigned format, int samples) const {
  unsigned buffer = 0;
  glGenRenderbuffers(1, &buffer);
  glBindRenderbuffer(GL_RENDERBUFFER, buffer);
  glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, format, width, height);
  glFramebufferRenderbuffer(GL_FRAMEBUFFER, place, GL_RENDERBUFFER, buffer);
  return buffer;
}

void Canvas::finish() { glFinish(); }

bool Canvas::save(const std::string& png) const {
  SDL_Surface* const surface = SDL_CreateRGBSurfaceWithFormat(0, width, height, 32, SDL_PIXELFORMAT_RGBA32);
  auto* const pixels = static_cast<std::uint32_t*>(surface->pixels);
  unsigned plain = 0;  // with one sample for each pixel
  glGenFramebuffers(1, &plain);
  glBindFramebuffer(GL_FRAMEBUFFER, plain);
  const unsigned plainPixels = attach(GL_COLOR_ATTACHMENT0, GL_RGBA8, 0);
  glBindFramebuffer(GL_READ_FRAMEBUFFER, frame);
  glDisable(GL_SCISSOR_TEST);
  glBlitFramebuffer(0, 0, width, height, 0, 0, width, height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
  glBindFramebuffer(GL_READ_FRAMEBUFFER, plain);
  glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, pixels);
  glBindFramebuffer(GL_FRAMEBUFFER, frame);
  glDeleteFramebuffers(1, &plain);
  glDeleteRenderbuffers(1, &plainPixels);
  for (int y = 0; y < height / 2; ++y)  // the card's rows begin at the bottom
    std::swap_ranges(pixels + y * width, pixels + (y + 1) * width, pixels + (height - 1 - y) * width);
  const bool saved = IMG_SavePNG(surface, png.c_str()) == 0;
  if (!saved) reportProblem(png, ": the picture can't be written: ", IMG_GetError());
  SDL_FreeSurface(surface);
  return saved;
}
