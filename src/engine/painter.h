// Collects what the nodes draw into lists for the renderer. Nothing here needs a graphics card.
#pragma once
#include <functional>
#include <optional>
#include <string_view>
#include <vector>

#include "engine/geometry.h"
#include "engine/node.h"

struct AtlasPlace;  // engine/atlas.h
struct Picture;     // engine/picture.h
struct Glyph;       // engine/font.h

// Four vertices make a quad. All pictures and glyphs lie in the layers of one texture, so most screens need only a single draw
// call.
struct Vertex {
  float x, y, u, v;
  Colour colour;       // premultiplied by alpha; alpha 0 with a colour adds light
  std::uint8_t layer;  // of the texture
  std::uint8_t look;   // a Look, plus letterFlag for letters
  // The position within the node that has the look, 0 to 255, for looks that move across the node.
  std::uint8_t across, up;
  bool operator==(const Vertex&) const = default;
};
inline constexpr std::uint8_t letterFlag = 128;

// Masks can be nested. The stencil buffer counts for each pixel how many masks let it through: a mask first resets the counts
// above its own depth to that depth, and then adds one where it has alpha.
struct Batch {
  enum Kind : std::uint8_t { picture, unmask, mask };
  Kind kind = picture;
  std::uint8_t depth = 0;              // drawn only where this many masks let it through
  bool hidesRest = false;              // begins with a picture that covers everything behind it
  std::optional<Rect> clip;            // on the screen
  std::uint32_t first = 0, count = 0;  // quads
  bool operator==(const Batch&) const = default;
};

struct DrawList {
  std::vector<Vertex> vertices;
  std::vector<Batch> batches;
  std::uint32_t edition = 0;  // the edition of the atlas that the list was made for; 0 if a picture was missing
  void clear();
};

// Collects what a subtree draws.
void collect(const Node& root, DrawList&);

// Sets how many pixels of the screen a design pixel takes, so that letters are drawn sharply.
void setDrawingZoom(float);

class Painter {
  struct State {
    Transform toScreen;
    float fade = 1;
    std::optional<Rect> clip;
    Batch::Kind kind = Batch::picture;
    std::uint8_t depth = 0;  // of masks
    Look look = Look::plain;
    Rect wearer;     // the screen area of the node that has the look
    int region = 0;  // quads of different regions can't share a batch
  };

 public:
  explicit Painter(DrawList& list) : list(&list) {}

  // All in the coordinates of the node that draws.
  void picture(const Picture&, Rect where);
  void picture(const Picture&, Rect where, Rect part);  // part: of the picture, from its lower left
  // The tints of the corners blend into each other: anticlockwise, from the lower left one.
  void picture(const Picture&, Rect where, const Colour (&corners)[4]);
  // Keeps the size of the corners and stretches the middle.
  struct Insets {
    float left = 0, top = 0, right = 0, bottom = 0;
  };
  void nineSlice(const Picture&, Rect where, Insets);
  void rectangle(Rect, Colour);
  void dot(Vec2 centre, float radius, Colour);
  // Fills the sector of a rectangle between two directions: 0 is the top, 1 a full turn clockwise.
  void sector(Rect, float from, float to, Colour);
  void glyph(const Glyph&, Vec2 baseline, Colour);

  // Restores the painter's state when it is destroyed.
  class Saved {
   public:
    explicit Saved(Painter& painter) : painter(painter), state(painter.state) {}
    ~Saved() { painter.state = state; }

   private:
    Painter& painter;
    const State state;
  };
  void enter(const Node&);  // applies the node's transform, opacity and look, which hold for its subtree
  void dress(const Node&);  // applies the node's tint and blending, which hold for the node itself
  void tint(Colour);        // replaces the node's tint for what it draws next
  void addLight();          // what the node draws next is added to what is below it
  void clip(Rect own);      // until the state is restored
  // Until the state is restored, only the pixels that `drawShape` draws are visible.
  template <class DrawShape>
  void mask(DrawShape drawShape) {
    const State outside = state;
    beginMask();
    drawShape();
    state = outside;
    ++state.depth;
    newRegion();
  }
  const Transform& transform() const { return state.toScreen; }

  // Appends another list unchanged.
  void append(const DrawList&);

  // Shows what `draw` draws only if all its pictures are there. Returns whether they are.
  bool together(const std::function<void()>& draw);

 private:
  void newRegion() { state.region = ++regions; }
  void beginMask();
  const AtlasPlace& placeOf(const Picture&);
  void hideRest(const Picture&, Rect where);
  Vertex* addQuads(int count);
  void fill(Vertex*, const Vec2 (&corners)[4], Vec2 from, Vec2 to, std::uint8_t layer, std::uint8_t flags) const;
  void box(Rect where, const AtlasPlace&, Rect part, std::uint8_t flags = 0);
  void plain(const Vec2 (&corners)[4]);
  void use(Colour);  // sets the colour of the next quads, combined with the node's tint and opacity

  DrawList* list;
  State state;
  int regions = 0, openRegion = -1;
  Colour tinted;
  bool adds = false;
  Colour shown;     // the result of the last call of use()...
  Colour shownFor;  // ...and its argument
  bool fresh = false;
  bool lacksPicture = false;  // one of those that were drawn is still being read
};
