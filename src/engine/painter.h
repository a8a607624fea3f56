// Collects what the nodes draw. Nothing here touches the graphics card.
#pragma once
#include <optional>
#include <string_view>
#include <vector>

#include "engine/geometry.h"
#include "engine/node.h"

struct AtlasPlace;  // engine/atlas.h
struct Picture;     // engine/picture.h
struct Glyph;       // engine/font.h

// Four to a quad. All pictures and glyphs live in the layers of one texture, so that a whole screen is
// mostly a single draw call.
struct Vertex {
  float x, y, u, v;
  Colour colour;       // multiplied by its alpha; alpha 0 with colour adds light
  std::uint8_t layer;  // of the texture
  std::uint8_t look;   // and whether it is a letter
  std::uint8_t across,
      up;  // place within the node that wears the look, 0 to 255, for looks that move over it
};
inline constexpr std::uint8_t letterFlag = 128;

// Masks may lie within masks. Every pixel of the screen knows how many of them let it through: a mask first
// takes those above its own depth back to it, and then adds one where it has alpha.
struct Batch {
  enum Kind : std::uint8_t { picture, unmask, mask };
  Kind kind = picture;
  std::uint8_t depth = 0;              // shows only where as many masks let it through
  std::optional<Rect> clip;            // on the screen
  std::uint32_t first = 0, count = 0;  // quads
};

struct DrawList {
  std::vector<Vertex> vertices;
  std::vector<Batch> batches;
  std::uint32_t edition = 0;  // of the atlas that it is for; 0 when a picture was missing
  void clear();
};

// All that there is to see from this node on.
void collect(const Node& root, DrawList&);

// Letters are drawn for a screen with so many pixels to a design pixel.
void setDrawingZoom(float);

class Painter {
  struct State {
    Transform toScreen;
    float fade = 1;
    std::optional<Rect> clip;
    Batch::Kind kind = Batch::picture;
    std::uint8_t depth = 0;  // of masks
    Look look = Look::plain;
    Rect wearer;     // the node with that look, on the screen
    int region = 0;  // tells apart what can't share a batch
  };

 public:
  explicit Painter(DrawList& list) : list(&list) {}

  // All in the coordinates of the node that draws.
  void picture(const Picture&, Rect where);
  void picture(const Picture&, Rect where, Rect part);  // part: of the picture, from its lower left
  // The corners keep their size, the middle is stretched.
  struct Insets {
    float left = 0, top = 0, right = 0, bottom = 0;
  };
  void nineSlice(const Picture&, Rect where, Insets);
  void rectangle(Rect, Colour);
  void dot(Vec2 centre, float radius, Colour);
  // The share of a rectangle between two directions: 0 is the top, and a full turn clockwise is 1.
  void sector(Rect, float from, float to, Colour);
  void glyph(const Glyph&, Vec2 baseline, Colour);

  // Puts the painter's state back when it ends.
  class Saved {
   public:
    explicit Saved(Painter& painter) : painter(painter), state(painter.state) {}
    ~Saved() { painter.state = state; }

   private:
    Painter& painter;
    const State state;
  };
  void enter(const Node&);  // its transform, its opacity, and a look, which its subtree shares
  void dress(const Node&);  // its tint and blending, for what it draws now
  void tint(Colour);        // in place of the node's own tint, for what it draws next
  void clip(Rect own);      // everything until the state is put back
  // Until the state is put back, things show only where `drawShape` draws.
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

  // Puts another list behind what has been drawn, unchanged.
  void append(const DrawList&);

 private:
  void newRegion() { state.region = ++regions; }
  void beginMask();
  const AtlasPlace& placeOf(const Picture&);
  Vertex* addQuads(int count);
  void fill(Vertex*, const Vec2 (&corners)[4], Vec2 from, Vec2 to, std::uint8_t layer,
            std::uint8_t flags) const;
  void box(Rect where, const AtlasPlace&, Rect part, std::uint8_t flags = 0);
  void plain(const Vec2 (&corners)[4]);
  void use(Colour);  // for the next quads, with the node's tint and opacity

  DrawList* list;
  State state;
  int regions = 0, openRegion = -1;
  Colour tinted;
  bool adds = false;
  Colour shown;     // what `use` has come to
  Colour shownFor;  // for which colour
  bool fresh = false;
};
