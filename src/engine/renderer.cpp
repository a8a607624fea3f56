/*
 * Turns a tree of nodes into textured quads and draws them batch by batch with one shader program
 * and one array texture. Renderer::renew() collects the tree into a list, sends vertices and
 * pictures to the graphics card when they have changed, and says whether a new frame is needed;
 * draw() then shows that list and clears the mark. setPixels() has to come before the first
 * draw(), which divides by the size. A Canvas runs the same two steps in a hidden window, into a
 * multisampled frame buffer that save() reduces to one sample per pixel and writes as a PNG.
 */
#include "engine/renderer.h"

#include <SDL_image.h>

#include <algorithm>
#include <cstddef>

#include "engine/atlas.h"
#include "engine/log.h"
#include "engine/stage.h"
#include "engine/timer.h"

namespace {

// The locations are the attribute numbers that the constructor of Renderer sets up, so both must
// change together. The output "what" is flat because whole numbers can't be interpolated between
// corners.
constexpr const char* vertexShader = R"(
layout(location = 0) in vec2 place;
layout(location = 1) in vec2 pixel;
layout(location = 2) in vec4 tint;
layout(location = 3) in uvec2 kind;  // layer of the texture, look
layout(location = 4) in vec2 spot;   // position within the node that has the look
uniform vec4 area;                   // where the design area lies on the screen, -1 to 1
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

// Colours are premultiplied with alpha, so a look that brightens them must limit them to alpha
// again; a tint with alpha 0 lifts that limit, and such a quad only adds light. The middle of a
// band starts at -0.3 and moves by 2 each second: with a pause of 3 it has left the node after
// about 0.9 seconds and stays away for the rest. Four samples are taken once a pixel spans more
// than about two texels: at a third of the size, 3 * 0.25 = 0.75 is above 0.51.
constexpr const char* fragmentShader = R"(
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
  return 1.0 - smoothstep(0.0, 0.16, abs(within.x + within.y * 0.25 - middle));
}

// For a picture that is drawn at less than half its size, each pixel averages four samples, so that thin lines don't break.
vec4 sampled() {
  vec2 across = dFdx(at) * 0.25, up = dFdy(at) * 0.25;
  float layer = float(what.x);
  if (max(length(across), length(up)) * float(textureSize(atlas, 0).x) < 0.51) return texture(atlas, vec3(at, layer));
  return (texture(atlas, vec3(at - across - up, layer)) + texture(atlas, vec3(at + across - up, layer)) +
          texture(atlas, vec3(at - across + up, layer)) + texture(atlas, vec3(at + across + up, layer))) * 0.25;
}

void main() {
  vec4 texel = sampled();
  // In the texture of a letter, red is the letter itself, and alpha the letter with its dark outline.
  vec4 result = what.y >= 128u ? vec4(colour.rgb * texel.r, colour.a * texel.a) : texel * colour;
  uint look = what.y & 127u;
  if (look != 0u) {
    float light = dot(result.rgb, vec3(0.3, 0.55, 0.15));
    if (look == 1u) result.rgb = vec3(light * 0.8);                                                   // grey
    else if (look == 2u) result.rgb *= 1.25 + 0.35 * sin(time * 4.0);                               // glow
    else if (look == 3u) result.rgb += result.a * vec3(1.0, 0.95, 0.8) * 0.55 * band(3.0);           // sweep
    else if (look == 4u) result.rgb = mix(result.rgb, light * vec3(1.7, 1.3, 0.55), 0.75) +
                                      result.a * vec3(0.9, 0.7, 0.3) * 0.6 * band(2.0);                 // gold
    result.rgb = min(result.rgb, vec3(max(result.a, colour.a == 0.0 ? 1.0 : 0.0)));
  }
  if (result.a < leastAlpha) discard;
  shown = result;
}
)";

unsigned compile(unsigned kind, const char* source) {
  const unsigned shader = gl::CreateShader(kind);
  // The common beginning goes in front of either source. As no lengths are passed, OpenGL reads
  // both texts up to their terminating zero.
  const char* const lines[] = {gl::shaderBeginning(), source};
  gl::ShaderSource(shader, 2, lines, nullptr);
  gl::CompileShader(shader);
  int compiled = 0;
  gl::GetShaderiv(shader, GL_COMPILE_STATUS, &compiled);
  if (!compiled) {
    char message[1000] = {};
    gl::GetShaderInfoLog(shader, sizeof message, nullptr, message);
    reportProblem("a shader doesn't compile: ", message);
  }
  return shader;
}

// Leaves the new texture bound, which the copying in uploadPictures() relies on.
void makeTexture(unsigned texture, int layers) {
  gl::BindTexture(GL_TEXTURE_2D_ARRAY, texture);
  // The texture has a single level. OpenGL's default filter for reduced pictures expects smaller
  // levels too and would treat the texture as incomplete, hence this limit and the linear filter.
  gl::TexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MAX_LEVEL, 0);
  gl::TexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
  gl::TexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
  gl::TexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
  // Called after the parameters are set: some drivers then reserve memory for this one size only.
  gl::TexImage3D(GL_TEXTURE_2D_ARRAY, 0, GL_RGBA8, atlasSide, atlasSide, layers, 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
}

// Makes a part of one layer transparent without sending pixels: the layer becomes the target of a
// temporary frame buffer, and the scissor limits the clearing to the part. The previous target is
// bound again afterwards, since a Canvas draws into a frame buffer of its own. The scissor test
// stays on; draw() sets it anew.
void clearPart(unsigned texture, const AtlasUpload& part) {
  int before = 0;
  unsigned frame = 0;
  gl::GetIntegerv(GL_DRAW_FRAMEBUFFER_BINDING, &before);
  gl::GenFramebuffers(1, &frame);
  gl::BindFramebuffer(GL_DRAW_FRAMEBUFFER, frame);
  gl::FramebufferTextureLayer(GL_DRAW_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, texture, 0, part.layer);
  gl::Enable(GL_SCISSOR_TEST);
  gl::Scissor(part.x, part.y, part.width, part.height);
  gl::ClearColor(0, 0, 0, 0);
  gl::Clear(GL_COLOR_BUFFER_BIT);
  gl::BindFramebuffer(GL_DRAW_FRAMEBUFFER, static_cast<unsigned>(before));
  gl::DeleteFramebuffers(1, &frame);
}

// Decides whether frames must go on although the scene stays the same: these looks depend on the
// shader's time, while grey doesn't. The flag for letters is removed first, so that glowing text
// counts as well.
bool movesByItself(const Vertex& vertex) {
  const auto look = static_cast<Look>(vertex.look & ~letterFlag);
  return look == Look::glow || look == Look::sweep || look == Look::gold;
}

// With a buffer bound, OpenGL takes a position in bytes within it, but in the form of a pointer.
const void* offset(std::size_t bytes) { return reinterpret_cast<const void*>(bytes); }

}  // namespace

// The smaller ratio makes the whole design area fit, and what the other direction has left is
// split between both sides. If the design area were 1000 by 500, a window of 1200 by 500 would
// give a zoom of 1, left 100 and bottom 0. zoom has to stay declared before left and bottom, which
// are computed from it.
Fit::Fit(int width, int height)
    : zoom(std::min(static_cast<float>(width) / designSize.width, static_cast<float>(height) / designSize.height)),
      left(std::floor((static_cast<float>(width) - designSize.width * zoom) / 2)),
      bottom(std::floor((static_cast<float>(height) - designSize.height * zoom) / 2)) {}

Vec2 Fit::beside() const {
  constexpr float widest = 250, highest = 126;  // of windows of 22:9 and of 4:3; others have black borders
  // Converts a border from pixels to design units, rounded up. The extra pixel is for the opposite
  // side, which gets the larger half: of 201 spare pixels, left takes 100 and the right side 101,
  // which at a zoom of 2 makes ceil(101 / 2) = 51 units.
  const auto fits = [this](float pixels) { return pixels > 0 ? std::ceil((pixels + 1) / zoom) : 0; };
  return {std::min(fits(left), widest), std::min(fits(bottom), highest)};
}

Renderer::Renderer() {
  emptyAtlas();  // a new context has no textures yet
  program = gl::CreateProgram();
  const unsigned shaders[] = {compile(GL_VERTEX_SHADER, vertexShader), compile(GL_FRAGMENT_SHADER, fragmentShader)};
  for (const unsigned shader : shaders) gl::AttachShader(program, shader);
  gl::LinkProgram(program);
  // Attached shaders are only marked here; OpenGL keeps them until the program itself is deleted.
  for (const unsigned shader : shaders) gl::DeleteShader(shader);
  timeUniform = gl::GetUniformLocation(program, "time");
  leastAlphaUniform = gl::GetUniformLocation(program, "leastAlpha");
  areaUniform = gl::GetUniformLocation(program, "area");

  gl::GenTextures(1, &texture);
  gl::GenBuffers(1, &vertices);
  gl::GenBuffers(1, &indices);
  gl::GenVertexArrays(1, &array);
  // The vertex array records the attributes and the index buffer that are set while it is bound,
  // so draw() needs to bind nothing but the array.
  gl::BindVertexArray(array);
  gl::BindBuffer(GL_ARRAY_BUFFER, vertices);
  gl::BindBuffer(GL_ELEMENT_ARRAY_BUFFER, indices);
  for (unsigned attribute = 0; attribute < 5; ++attribute) gl::EnableVertexAttribArray(attribute);
  constexpr int stride = sizeof(Vertex);
  // Each call reads its values side by side from the given member on, so the members of Vertex
  // that follow x, u, layer and across must keep their places. Colours and the position within the
  // node arrive as bytes and are scaled to 0 to 1; layer and look go through the variant for
  // integers and stay whole numbers, which limits a layer to 255.
  gl::VertexAttribPointer(0, 2, GL_FLOAT, false, stride, offset(offsetof(Vertex, x)));
  gl::VertexAttribPointer(1, 2, GL_FLOAT, false, stride, offset(offsetof(Vertex, u)));
  gl::VertexAttribPointer(2, 4, GL_UNSIGNED_BYTE, true, stride, offset(offsetof(Vertex, colour)));
  gl::VertexAttribIPointer(3, 2, GL_UNSIGNED_BYTE, stride, offset(offsetof(Vertex, layer)));
  gl::VertexAttribPointer(4, 2, GL_UNSIGNED_BYTE, true, stride, offset(offsetof(Vertex, across)));
}

Renderer::~Renderer() {
  gl::DeleteTextures(1, &texture);
  gl::DeleteBuffers(1, &vertices);
  gl::DeleteBuffers(1, &indices);
  gl::DeleteVertexArrays(1, &array);
  gl::DeleteProgram(program);
}

// Marks the frame as new even if the scene hasn't changed, because the same quads now land on
// other pixels.
void Renderer::setPixels(int newWidth, int newHeight) {
  width = newWidth;
  height = newHeight;
  isNew = true;
  showBeside(Fit(width, height).beside());
}

// Returns whether the texture has changed, which makes renew() ask for a new frame even if all
// quads are the same.
bool Renderer::uploadPictures() {
  const std::vector<AtlasUpload> uploads = takeAtlasUploads();
  if (uploads.empty()) return false;
  if (atlasLayers() > layers) {
    // To add layers, all of them are copied into a larger texture on the graphics card.
    const int enough = atlasLayers() + (layers > 0);  // one spare layer, but not at first, since each takes 16 MB
    // With one layer in the texture and two needed, three are reserved, so the next one needs no
    // copying. At first there are no layers, and the loop below copies nothing.
    unsigned larger = 0, frame = 0;
    gl::GenTextures(1, &larger);
    makeTexture(larger, enough);
    int before = 0;
    gl::GetIntegerv(GL_READ_FRAMEBUFFER_BINDING, &before);
    gl::GenFramebuffers(1, &frame);
    gl::BindFramebuffer(GL_READ_FRAMEBUFFER, frame);
    for (int layer = 0; layer < layers; ++layer) {
      gl::FramebufferTextureLayer(GL_READ_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, texture, 0, layer);
      // Reads from the old texture through the frame buffer and writes into the larger one, which
      // makeTexture() has left bound.
      gl::CopyTexSubImage3D(GL_TEXTURE_2D_ARRAY, 0, 0, 0, layer, 0, 0, atlasSide, atlasSide);
    }
    gl::BindFramebuffer(GL_READ_FRAMEBUFFER, static_cast<unsigned>(before));
    gl::DeleteFramebuffers(1, &frame);
    gl::DeleteTextures(1, &texture);
    texture = larger;
    layers = enough;
  }
  gl::BindTexture(GL_TEXTURE_2D_ARRAY, texture);
  // The parts are applied in the order in which they were taken, and only after the texture has
  // grown, since they may lie in one of the new layers.
  for (const AtlasUpload& part : uploads)
    if (part.rgba.empty()) clearPart(texture, part);
    else
      gl::TexSubImage3D(GL_TEXTURE_2D_ARRAY, 0, part.x, part.y, part.layer, part.width, part.height, 1, GL_RGBA, GL_UNSIGNED_BYTE,
                        part.rgba.data());
  return true;
}

void Renderer::uploadList() {
  gl::BindBuffer(GL_ARRAY_BUFFER, vertices);
  gl::BufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(list.vertices.size() * sizeof(Vertex)), list.vertices.data(),
                 GL_DYNAMIC_DRAW);
  // The indices depend only on the number of quads, so they are rewritten only when a list is
  // longer than any before, and at least doubled: from 100 quads, a list of 101 leads to 200. Each
  // quad has four vertices and two triangles; the second quad gives 4, 5, 6 and 4, 6, 7.
  if (const std::size_t wanted = list.vertices.size() / 4; wanted > quads) {
    quads = std::max<std::size_t>(wanted, 2 * quads);
    std::vector<std::uint32_t> corners;
    corners.reserve(quads * 6);
    for (std::uint32_t first = 0; first < quads * 4; first += 4)
      for (const std::uint32_t corner : {0u, 1u, 2u, 0u, 2u, 3u}) corners.push_back(first + corner);
    // The index buffer belongs to the bound vertex array, so without this line the data could go
    // to another array's buffer.
    gl::BindVertexArray(array);
    gl::BufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(corners.size() * sizeof(std::uint32_t)), corners.data(),
                   GL_STATIC_DRAW);
  }
}

// After the swap, next holds the previous list, so a tree that was collected again with the same
// result costs neither an upload nor a frame. A new edition of the atlas also requires collecting.
// isNew adds up over several calls until draw() clears it.
bool Renderer::renew(const Node& root) {
  if (root.isStale() || list.edition != atlasEdition()) {
    collect(root, next);
    std::swap(list, next);
    if (list.vertices != next.vertices || list.batches != next.batches) {
      uploadList();
      moves = std::ranges::any_of(list.vertices, movesByItself);
      isNew = true;
    }
  }
  isNew |= uploadPictures();  // also those that have been loaded since their quads were collected
  return isNew || moves;
}

void Renderer::draw() {
  isNew = false;
  const auto [zoom, left, bottom] = Fit(width, height);
  // Rounds both edges instead of the size, so that areas that touch in the design neither overlap
  // nor leave a gap on the screen.
  const auto cut = [&](const Rect& design) {
    const int x = static_cast<int>(std::lround(left + design.x * zoom));
    const int y = static_cast<int>(std::lround(bottom + design.y * zoom));
    gl::Scissor(x, y, static_cast<int>(std::lround(left + design.right() * zoom)) - x,
                static_cast<int>(std::lround(bottom + design.top() * zoom)) - y);
  };

  gl::Viewport(0, 0, width, height);
  // Clearing obeys the scissor, which is still set from the last batch or from clearPart(); the
  // borders outside the design area must be cleared too.
  gl::Disable(GL_SCISSOR_TEST);
  gl::ClearColor(0, 0, 0, 1);
  gl::Clear(GL_COLOR_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);
  gl::Enable(GL_SCISSOR_TEST);
  gl::Enable(GL_BLEND);
  gl::BlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
  gl::UseProgram(program);
  // Starting again after 600 seconds keeps the float precise, and 600 is a multiple of both pauses
  // of the bands, so these don't jump.
  gl::Uniform1f(timeUniform, static_cast<float>(std::fmod(runTime(), 600.0)));
  // The screen is 2 units wide for OpenGL, from -1 to 1. With a width of 1200, left 100 and a zoom
  // of 1, the design area begins at 200 / 1200 - 1 = -0.83.
  gl::Uniform4f(areaUniform, 2 * left / static_cast<float>(width) - 1, 2 * bottom / static_cast<float>(height) - 1,
                2 * zoom / static_cast<float>(width), 2 * zoom / static_cast<float>(height));
  gl::BindTexture(GL_TEXTURE_2D_ARRAY, texture);
  gl::BindVertexArray(array);

  const Rect everything = visibleArea();
  for (const Batch& batch : list.batches) {
    const bool seen = batch.kind == Batch::picture;
    if (seen && batch.depth == 0) gl::Disable(GL_STENCIL_TEST);
    else gl::Enable(GL_STENCIL_TEST);
    // The stencil counts how many nested masks contain a pixel. A mask of depth 0 raises its
    // pixels from 0 to 1, and pictures of depth 1 then appear only where the count is at least 1.
    // The remaining kind of batch sets higher counts back to its own depth and so ends a mask.
    // Neither of these two kinds writes colours.
    gl::StencilFunc(batch.kind == Batch::mask ? GL_EQUAL : GL_LEQUAL, batch.depth, 0xff);
    gl::StencilOp(GL_KEEP, GL_KEEP, seen ? GL_KEEP : batch.kind == Batch::mask ? GL_INCR : GL_REPLACE);
    gl::ColorMask(seen, seen, seen, seen);
    // Discarded pixels don't change the stencil, so a mask has the outline of its picture and not
    // of its quad.
    gl::Uniform1f(leastAlphaUniform, batch.kind == Batch::mask ? 0.05f : 0);
    cut(batch.clip.value_or(everything));
    gl::DrawElements(GL_TRIANGLES, static_cast<int>(batch.count * 6), GL_UNSIGNED_INT,
                     offset(batch.first * 6 * sizeof(std::uint32_t)));
  }
  // Clearing obeys the colour mask as well: after a last batch that writes no colours, the next
  // frame and clearPart() would otherwise clear nothing.
  gl::ColorMask(true, true, true, true);
}

// Reads the frame buffer that is bound for reading, which must have one sample per pixel;
// Canvas::save() prepares one for this. Swapping half of the rows turns the picture over: with a
// height of 5, rows 0 and 1 change places with 4 and 3, and row 2 stays.
bool writePixels(const std::string& png, int width, int height) {
  SDL_Surface* const surface = SDL_CreateRGBSurfaceWithFormat(0, width, height, 32, SDL_PIXELFORMAT_RGBA32);
  auto* const pixels = static_cast<std::uint32_t*>(surface->pixels);
  gl::ReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, pixels);
  for (int y = 0; y < height / 2; ++y)  // OpenGL's rows begin at the bottom
    std::swap_ranges(pixels + y * width, pixels + (y + 1) * width, pixels + (height - 1 - y) * width);
  const bool saved = IMG_SavePNG(surface, png.c_str()) == 0;
  if (!saved) reportProblem(png, ": the picture can't be written: ", IMG_GetError());
  SDL_FreeSurface(surface);
  return saved;
}

// --- Without a display

std::unique_ptr<Canvas> Canvas::create(int width, int height, OpenGl kind) {
  auto window = std::make_unique<HiddenWindow>(kind);
  if (*window) return std::unique_ptr<Canvas>(new Canvas(width, height, std::move(window)));
  reportProblem("this machine can't draw without a display: ", SDL_GetError());
  return nullptr;
}

// Leaves its frame buffer bound, and Renderer::draw() draws into whatever is bound.
Canvas::Canvas(int width, int height, std::unique_ptr<HiddenWindow> window)
    : width(width), height(height), window(std::move(window)) {
  gl::GenFramebuffers(1, &frame);
  gl::BindFramebuffer(GL_FRAMEBUFFER, frame);
  attach(GL_COLOR_ATTACHMENT0, GL_RGBA8, smoothness);
  attach(GL_STENCIL_ATTACHMENT, GL_STENCIL_INDEX8, smoothness);
  if (gl::CheckFramebufferStatus(GL_FRAMEBUFFER) != GL_FRAMEBUFFER_COMPLETE)  // some cards need depth for a stencil
    attach(GL_DEPTH_STENCIL_ATTACHMENT, GL_DEPTH24_STENCIL8, smoothness);
  renderer = std::make_unique<Renderer>();
  renderer->setPixels(width, height);
  setDrawingZoom(renderer->zoom());
}

// Members are destroyed in reverse order, so the renderer deletes its OpenGL objects while the
// window still exists. Keep window declared before renderer.
Canvas::~Canvas() = default;

unsigned Canvas::attach(unsigned place, unsigned format, int samples) const {
  unsigned buffer = 0;
  gl::GenRenderbuffers(1, &buffer);
  gl::BindRenderbuffer(GL_RENDERBUFFER, buffer);
  gl::RenderbufferStorageMultisample(GL_RENDERBUFFER, samples, format, width, height);
  gl::FramebufferRenderbuffer(GL_FRAMEBUFFER, place, GL_RENDERBUFFER, buffer);
  return buffer;
}

void Canvas::finish() { gl::Finish(); }

bool Canvas::save(const std::string& png) const {
  unsigned plain = 0;  // a frame buffer with one sample per pixel, for reading
  gl::GenFramebuffers(1, &plain);
  gl::BindFramebuffer(GL_FRAMEBUFFER, plain);
  const unsigned plainPixels = attach(GL_COLOR_ATTACHMENT0, GL_RGBA8, 0);
  gl::BindFramebuffer(GL_READ_FRAMEBUFFER, frame);
  // The copy obeys the scissor too, and draw() leaves it at the area of its last batch.
  gl::Disable(GL_SCISSOR_TEST);
  // Averages the samples of each pixel; both areas must have the same size for this.
  gl::BlitFramebuffer(0, 0, width, height, 0, 0, width, height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
  gl::BindFramebuffer(GL_READ_FRAMEBUFFER, plain);
  const bool saved = writePixels(png, width, height);
  // Later frames must go into the multisampled buffer again.
  gl::BindFramebuffer(GL_FRAMEBUFFER, frame);
  gl::DeleteFramebuffers(1, &plain);
  gl::DeleteRenderbuffers(1, &plainPixels);
  return saved;
}
