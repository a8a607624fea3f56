// Checks the pixels that players see.
#include <SDL_image.h>
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "driver_leaks.h"
#include "engine/atlas_layers.h"
#include "engine/clip.h"
#include "engine/font.h"
#include "engine/image.h"
#include "engine/painter.h"
#include "engine/renderer.h"
#include "engine/stage.h"
#include "engine/whole_frame.h"
#include "own_files.h"
#include "plain_picture.h"

// Stands outside the unnamed namespace, because GoogleTest finds it through the namespace of
// Colour. The casts matter: a channel is a byte, which a stream would print as a character.
void PrintTo(const Colour& colour, std::ostream* out) {
  *out << int(colour.r) << ' ' << int(colour.g) << ' ' << int(colour.b) << ' ' << int(colour.a);
}

namespace {

using testing::Each;
using testing::ElementsAre;
using testing::IsEmpty;

// White has no values here, because it relies on the defaults of Colour.
constexpr Colour black{0, 0, 0, 255}, white, red{255, 0, 0, 255}, green{0, 255, 0, 255}, blue{0, 0, 255, 255},
    yellow{255, 255, 0, 255};

using Surface = std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)>;

// Allows for rounding when colours are blended, and for the losses of JPEG. Alpha isn't compared,
// so the wanted colours may leave it out.
MATCHER_P(Near, wanted, "") {
  return std::abs(arg.r - wanted.r) <= 3 && std::abs(arg.g - wanted.g) <= 3 && std::abs(arg.b - wanted.b) <= 3;
}

// A test writes pictures into its folder, puts nodes on the stage and asks look for the colours
// that result. The canvas is kept from one look to the next, so a test sees what changes between
// frames. Resetting it makes the next look start with another one.
class Drawing : public testing::Test, protected OwnFiles {
 protected:
  Drawing() { write("skin/skin.xml", "<skin/>"); }

  // The pixels are given row by row, from the top.
  void writePicture(const std::string& name, int width, int height, const std::vector<Colour>& pixels) {
    // RGBA32 means the byte order red, green, blue, alpha on every machine, which is what lets
    // whole Colours be copied into the surface.
    const Surface surface(SDL_CreateRGBSurfaceWithFormat(0, width, height, 32, SDL_PIXELFORMAT_RGBA32), SDL_FreeSurface);
    // Goes row by row because SDL may pad the rows: the pitch can be more than four bytes for each
    // pixel.
    for (int y = 0; y < height; ++y)
      std::copy_n(&pixels[y * width], width,
                  reinterpret_cast<Colour*>(static_cast<std::uint8_t*>(surface->pixels) + y * surface->pitch));
    // Names such as "skin/paintings/frame.png" need their folders first, as saving doesn't create
    // them.
    std::filesystem::create_directories(std::filesystem::path(folder + "/" + name).parent_path());
    // A failed ASSERT leaves only this function; the test itself goes on.
    ASSERT_EQ(IMG_SavePNG(surface.get(), (folder + "/" + name).c_str()), 0);
  }

  // With the anchor at {0, 0}, the place gives the lower left corner, counted from that of the
  // parent. The size is that of the place and not of the picture, unless the test calls fitPicture
  // afterwards.
  Image& addImage(Node& parent, const std::string& picture, Rect place) {
    Image& image = parent.addNew<Image>();
    image.setAnchor({0, 0});
    image.setPosition(place.x, place.y);
    image.setSize({place.width, place.height});
    image.show(picture);
    return image;
  }
  // T may also be a plain Node, which groups its children, or a ClipNode, which cuts them off at
  // the place.
  template <class T = Fill>
  T& addArea(Node& parent, Rect place, Colour colour = white) {
    T& area = parent.addNew<T>();
    area.setAnchor({0, 0});
    area.setPosition(place.x, place.y);
    area.setSize({place.width, place.height});
    area.setTint(colour);
    return area;
  }

  // Draws a frame, and returns the colours at these points of the screen.
  std::vector<Colour> look(const std::vector<Vec2>& points) {
    // Width and height count only when a canvas is created, so a test that changes them must reset
    // the canvas first.
    if (!canvas) canvas = Canvas::create(width, height);
    canvas->draw(stage());
    const std::string file = folder + "/drawn.png";
    EXPECT_TRUE(canvas->save(file));
    // The format of a loaded PNG depends on its content, so it is converted before its bytes are
    // read as Colours.
    const Surface loaded(IMG_Load(file.c_str()), SDL_FreeSurface);
    const Surface drawn(SDL_ConvertSurfaceFormat(loaded.get(), SDL_PIXELFORMAT_RGBA32, 0), SDL_FreeSurface);
    std::vector<Colour> colours;
    // Points count from the bottom, but the rows of the file from the top: with a height of 750, y
    // = 105 is row 644. Points outside the canvas would read beyond the pixels, as nothing checks
    // them.
    for (const Vec2 point : points)
      colours.push_back(*reinterpret_cast<const Colour*>(static_cast<std::uint8_t*>(drawn->pixels) +
                                                         (height - 1 - int(point.y)) * drawn->pitch + int(point.x) * 4));
    return colours;
  }
  Colour look(float x, float y) { return look({{x, y}}).front(); }

  // At this size one pixel is one unit of the stage, so tests can use the same numbers for places
  // and for points. At other sizes the points are still pixels.
  int width = 1334, height = 750;
  std::unique_ptr<Canvas> canvas;
};

TEST_F(Drawing, PicturesStandUprightAndTurnClockwise) {
  writePicture("quarters.png", 2, 2, {red, green, blue, yellow});
  Image& image = addImage(stage(), "quarters.png", {100, 100, 40, 40});
  // Upper left, upper right, lower left, lower right: the order in which writePicture takes the
  // four pixels.
  const std::vector<Vec2> corners = {{105, 135}, {135, 135}, {105, 105}, {135, 105}};
  EXPECT_THAT(look(corners), ElementsAre(red, green, blue, yellow));
  // The picture now turns and flips about its middle, so it still covers the same four points.
  image.setAnchorInPlace({0.5f, 0.5f});
  image.setRotation(90);
  EXPECT_THAT(look(corners), ElementsAre(blue, red, yellow, green));
  image.setRotation(0);
  image.setScale(-1, 1);
  EXPECT_THAT(look(corners), ElementsAre(green, red, yellow, blue));
}

TEST_F(Drawing, OpacityTintAndLight) {
  struct Case {
    const char* what;
    std::function<void(Node& parent, Node& area)> change;
    Colour seen;
  };
  const Colour grey{100, 100, 100, 255};
  // Half opacity gives 100 + (200 - 100) * 128 / 255, about 150, for red. Light is added to the
  // grey instead: 100 + 200 is capped at 255, and 100 + 100 gives 200. The last case draws a frame
  // while the parent is hidden, so that the change back must be noticed too.
  const Case cases[] = {
      {"plain", [](Node&, Node&) {}, {200, 100, 0}},
      {"its own opacity", [](Node&, Node& area) { area.setOpacity(128); }, {150, 100, 50}},
      {"the parent's tint stays there", [](Node& parent, Node&) { parent.setTint({255, 255, 255, 0}); }, {200, 100, 0}},
      {"the parent's opacity", [](Node& parent, Node&) { parent.setOpacity(128); }, {150, 100, 50}},
      {"faded out", [](Node& parent, Node&) { parent.setOpacity(0); }, grey},
      {"adds light", [](Node&, Node& area) { area.setAdditive(true); }, {255, 200, 100}},
      {"adds half the light", [](Node&, Node& area) { area.setAdditive(true), area.setOpacity(128); }, {200, 150, 100}},
      {"hidden", [](Node& parent, Node&) { parent.setVisible(false); }, grey},
      {"shown again",
       [this](Node& parent, Node&) { parent.setVisible(false), look(0, 0), parent.setVisible(true); },
       {200, 100, 0}},
  };
  for (const auto& [what, change, seen] : cases) {
    stage().removeChildren();
    addArea(stage(), {0, 0, 500, 500}, grey);
    Node& parent = addArea<Node>(stage(), {50, 50, 100, 100});
    // The area fills its parent, which covers 50 to 150 both ways, so the point at 100 is in the
    // middle.
    change(parent, addArea(parent, {0, 0, 100, 100}, {200, 100, 0}));
    EXPECT_THAT(look(100, 100), Near(seen)) << what;
  }
}

TEST_F(Drawing, ClipsLieWithinClips) {
  // The inner clip spans 150 to 250 on the screen, but the outer one ends at 200, so red remains
  // only from 150 to 200. The blue area is drawn last and outside both, which shows that clipping
  // ends with the node.
  ClipNode& outer = addArea<ClipNode>(stage(), {100, 100, 100, 100});
  ClipNode& inner = addArea<ClipNode>(outer, {50, 50, 100, 100});
  addArea(inner, {-500, -500, 2000, 2000}, red);
  addArea(outer, {-500, 0, 2000, 20}, green);
  addArea(stage(), {300, 100, 10, 10}, blue);
  EXPECT_THAT(look({{110, 160}, {160, 160}, {210, 160}, {160, 110}, {210, 110}, {305, 105}}),
              ElementsAre(black, red, black, green, black, blue));
}

TEST_F(Drawing, MasksLieWithinMasks) {
  // Gives a clip that shows its children only where the hole is. The hole is counted from the
  // corner of the clip.
  const auto mask = [&](Node& parent, Rect place, Rect hole) -> Node& {
    ClipNode& clip = addArea<ClipNode>(parent, place);
    Held<Fill> shape = make<Fill>();
    shape->setAnchor({0, 0});
    shape->setPosition(hole.x, hole.y);
    shape->setSize({hole.width, hole.height});
    clip.through(shape);
    return clip;
  };
  // The outer hole spans 100 to 200 both ways. The first inner one spans 50 to 150 by 150 to 250,
  // so both let through only 100 to 150 by 150 to 200: {110, 190} is red, and {60, 190} stays
  // black.
  Node& outer = mask(stage(), {0, 0, 300, 300}, {100, 100, 100, 100});
  Node& first = mask(outer, {0, 0, 300, 300}, {50, 150, 100, 100});
  addArea(first, {0, 0, 300, 300}, red);
  Node& second = mask(outer, {0, 0, 300, 300}, {150, 50, 100, 100});
  addArea(second, {0, 0, 300, 300}, green);
  // An empty hole lets nothing through, so yellow must appear nowhere.
  Node& closed = mask(outer, {0, 0, 300, 300}, {});
  addArea(closed, {0, 0, 300, 300}, yellow);
  addArea(outer, {0, 120, 300, 10}, blue);  // after the inner masks, the outer one still counts
  EXPECT_THAT(look({{110, 190}, {60, 190}, {190, 110}, {190, 60}, {110, 110}, {190, 190}, {110, 125}, {60, 125}}),
              ElementsAre(red, black, green, black, black, black, blue, black));
}

TEST_F(Drawing, OnlyTheOpaquePartsOfAPictureLetThrough) {
  // An alpha of 10 blocks and one of 20 lets through, so the limit lies between them. The second
  // pixel is black, as the colour of a mask doesn't matter.
  writePicture("hole.png", 2, 1, {{255, 255, 255, 10}, {0, 0, 0, 20}});
  ClipNode& clip = addArea<ClipNode>(stage(), {0, 0, 20, 10});
  Held<Image> shape = make<Image>();
  shape->setAnchor({0, 0});
  shape->setSize({20, 10});
  shape->show("hole.png");
  clip.through(shape);
  addArea(clip, {0, 0, 20, 10}, red);
  EXPECT_THAT(look({{2, 5}, {17, 5}}), ElementsAre(black, red));
}

TEST_F(Drawing, NeighboursInTheAtlasNeverShow) {
  for (const auto& [name, colour] : {std::pair{"red.png", red}, {"green.png", green}, {"blue.png", blue}})
    writePicture(name, 64, 64, std::vector<Colour>(64 * 64, colour));
  // Puts the three pictures edge to edge and looks at the first and last pixel of each, where a
  // neighbour's colour would show first.
  const auto edges = [&](float side) {
    stage().removeChildren();
    std::vector<Vec2> points;
    float x = 100;
    for (const char* name : {"red.png", "green.png", "blue.png"}) {
      addImage(stage(), name, {x, 100, side, side});
      for (const float edge : {0.f, side - 1}) points.push_back({x + edge, 100 + edge});
      x += side;
    }
    return look(points);
  };
  // Enlarged, at their own 64 pixels, and reduced, because scaling blends pixels near the edge in
  // different ways.
  for (const float side : {300.f, 64.f, 16.f}) EXPECT_THAT(edges(side), ElementsAre(red, red, green, green, blue, blue));
}

TEST_F(Drawing, StretchedPiecesKeepTheirCorners) {
  std::vector<Colour> pixels(30 * 30, white);
  for (int i = 0; i < 30; ++i)
    for (const int at : {i, i + 29 * 30, i * 30, i * 30 + 29}) pixels[at] = red;  // an edge of one pixel
  writePicture("skin/paintings/frame.png", 30, 30, pixels);
  struct Frame : Node {
    // Had the whole picture been stretched from 30 to 500 pixels, its red edge would be about 17
    // pixels wide, and the point at 101 would be red instead of white.
    void draw(Painter& painter) const override {
      painter.nineSlice(*findPicture("skin/paintings/frame.png"), {0, 0, size().width, size().height}, {5, 5, 5, 5});
    }
  };
  addArea<Frame>(stage(), {100, 100, 500, 300});
  EXPECT_THAT(look({{100, 250}, {101, 250}, {598, 250}, {599, 250}, {350, 100}, {350, 101}, {350, 398}, {350, 399}}),
              ElementsAre(red, white, white, red, red, white, white, red));
}

TEST_F(Drawing, PiecesSmallerThanTheirEdgesAreTold) {
  writePicture("skin/small.png", 16, 16, std::vector<Colour>(16 * 16, red));  // 8 by 8 on the screen
  // Insets of 4 and 4 just fit into 8, but 5 and 5 need 10. The line breaks put the bad piece on
  // the third line, which the message must name.
  write("skin/skin.xml",
        "<skin>\n<piece name=\"good\" picture=\"small\" inset=\"4 4 4 4\"/>\n"
        "<piece name=\"bad\" picture=\"small\" inset=\"5 0 5 0\"/></skin>");
  // Even the bad piece can still be used; it is only reported.
  EXPECT_TRUE(skinPiece("good") && skinPiece("bad"));
  EXPECT_THAT(problems, ElementsAre(testing::AllOf(testing::HasSubstr("skin.xml:3"), testing::HasSubstr("small.png"),
                                                   testing::Not(testing::HasSubstr(folder)))));
}

TEST_F(Drawing, TheOperatorsArtTakesThePlaceOfAPieceWhereItIsMeantTo) {
  for (const auto& [path, colour] : {std::pair("skin/ours.png", green), {"bag.png", red}, {"any.png", blue}})
    writePicture(path, 16, 16, std::vector<Colour>(16 * 16, colour));
  // In "bag" the first entry has no file, so the second counts. "mail" isn't in any list, which
  // leaves the entry without one.
  write("skin/skin.xml",
        R"(<skin><piece name="tab" picture="ours"/>
           <art piece="tab" path="missing.png" in="bag"/><art piece="tab" path="bag.png" in="shop bag"/>
           <art piece="tab" path="any.png"/></skin>)");
  // The image lies in a node within the page, so the name of the layout has to be found further up
  // than its parent.
  const auto wears = [this](const char* layout, Rect place) {
    Node& page = stage().addNew<Node>();
    page.name = layout;
    addImage(page.addNew<Node>(), "", place).wear("tab");
  };
  wears("bag", {100, 100, 50, 50});
  wears("mail", {200, 100, 50, 50});
  EXPECT_THAT(look({{110, 110}, {210, 110}}), ElementsAre(red, blue));
}

// The two pieces share a drawing, but not the art.
TEST_F(Drawing, AnOperatorsLightMayHaveABlackGround) {
  for (const auto& [path, colour] : {std::pair("skin/ours.png", green), {"black.png", black}})
    writePicture(path, 16, 16, std::vector<Colour>(16 * 16, colour));
  write("skin/skin.xml",
        R"(<skin><piece name="tab" picture="ours"/><piece name="chosen" picture="ours"/>
           <art piece="chosen" path="black.png" light="yes"/></skin>)");
  // Both lie at the same place, the light on top. Added black changes nothing, so the green shows;
  // drawn as an ordinary picture, it would cover it.
  addImage(stage(), "", {100, 100, 50, 50}).wear("tab");
  addImage(stage(), "", {100, 100, 50, 50}).wear("chosen");
  EXPECT_THAT(look({{110, 110}}), ElementsAre(green));
}

TEST_F(Drawing, PicturesOfNumbersHaveNoLast) {
  // The star stands for the number, which the text repeats: "vip18.png" becomes "V18". The exact
  // path wins for 1, and a name without a number matches neither.
  write("skin/skin.xml", R"(<skin><picture path="vip1.png" text="first"/><picture path="vip*" text="V*"/></skin>)");
  for (const auto& [path, text] : {std::pair("vip1.png", "first"), {"vip7.png", "V7"}, {"vip18.png", "V18"}, {"vip7.png", "V7"}})
    EXPECT_EQ(standInFor(path)->text, text) << path;
  EXPECT_FALSE(standInFor("vip.png"));
}

TEST_F(Drawing, OnlyOursAreDrawnAtTwiceTheirSize) {
  addSearchPath(folder + "/skin/client");  // the client may be installed anywhere
  // Both files lie below a folder called "skin", but only the path that is asked for decides:
  // "skin/ours.png" is halved, "img/theirs.png" isn't.
  for (const char* path : {"skin/client/skin/ours.png", "skin/client/img/theirs.png"})
    writePicture(path, 16, 16, std::vector<Colour>(16 * 16, red));
  EXPECT_EQ(findPicture("skin/ours.png")->size, (Size{8, 8}));
  EXPECT_EQ(findPicture("img/theirs.png")->size, (Size{16, 16}));
}

TEST_F(Drawing, BrokenPicturesAreToldOnceAndOursStandInForThem) {
  writePicture("broken.png", 40, 20, std::vector<Colour>(40 * 20, red));
  // The header of a PNG ends after 33 bytes, so the size can still be read from these 50, but the
  // pixels can't.
  std::filesystem::resize_file(folder + "/broken.png", 50);
  write("skin/skin.xml", R"(<skin><picture path="broken.png" file="ours"/></skin>)");
  writePicture("skin/ours.png", 40, 40, std::vector<Colour>(40 * 40, green));
  write("text.jpg", "no picture at all");
  addImage(stage(), "missing.png", {100, 100, 50, 50});
  addImage(stage(), "text.jpg", {100, 200, 50, 50});
  addImage(stage(), "broken.png", {100, 300, 50, 50}).fitPicture();
  writePicture("there.png", 1, 1, {red});
  addImage(stage(), "there.png", {100, 400, 50, 50}).show("missing.png");  // the picture that was shown before doesn't stay
  EXPECT_THAT(look({{110, 110}, {110, 210}, {110, 310}, {110, 410}}), ElementsAre(black, black, green, black));
  // Another frame meets the same files again, yet each broken one must be in the list only once.
  // The missing file isn't in it at all.
  look({});
  EXPECT_THAT(problems, testing::UnorderedElementsAre(testing::HasSubstr("text.jpg"), testing::HasSubstr("broken.png")));
}

TEST_F(Drawing, ASmallFileCantFillTheMemory) {
  std::string picture = plainPicture(8, 8);
  // Width and height are big-endian numbers from bytes 16 and 20 on. A 1 in the second byte of
  // each adds 65,536 to the 8.
  picture[17] = picture[21] = 1;  // now it claims to have 65,544 by 65,544 pixels
  write("huge.png", picture);
  EXPECT_FALSE(findPicture("huge.png"));
  EXPECT_THAT(std::exchange(problems, {}), ElementsAre(testing::HasSubstr("huge.png")));
}

TEST_F(Drawing, AnOperatorsFontShowsWhatItHas) {
  std::stringstream symbols;
  symbols << std::ifstream("/usr/share/fonts/truetype/ancient-scripts/Symbola_hint.ttf", std::ios::binary).rdbuf();
  write("游戏/fonts/text.ttf", symbols.str());  // the path of the client may contain Chinese characters
  write("游戏/fonts/bold.ttf", "no font at all");
  addSearchPath(folder + "/游戏");
  // Tells which font file a character comes from. Index 0 is the glyph for characters that a font
  // lacks, so it must not turn up.
  const auto fileOf = [](int font, char32_t character) {
    const Glyph& glyph = Font::of(font, 20).glyph(character);
    EXPECT_NE(glyph.index, 0u);
    return glyph.file;
  };
  // The operator's text font has the letter but not the Chinese character, which comes from
  // another file. The bold one can't be read, so both characters come from the same substitute.
  EXPECT_NE(fileOf(Font::text, U'A'), fileOf(Font::text, U'龙'));
  EXPECT_EQ(fileOf(Font::bold, U'A'), fileOf(Font::bold, U'龙'));
  EXPECT_THAT(problems, ElementsAre(testing::HasSubstr("bold.ttf")));
}

TEST_F(Drawing, VeryLargePicturesAreDrawnSmaller) {
  std::vector<Colour> pixels(5000 * 400, red);
  // Rows are stored from the top, so this makes the lower half green.
  std::fill_n(pixels.begin() + 5000 * 200, 5000 * 200, green);
  writePicture("wide.png", 5000, 400, pixels);
  const Image& image = addImage(stage(), "wide.png", {0, 0, 1250, 100});
  // The size stays that of the file, even if fewer pixels are kept.
  EXPECT_EQ(findPicture(image.path())->size, (Size{5000, 400}));
  EXPECT_THAT(look({{5, 95}, {1245, 95}, {5, 5}, {1245, 5}}), ElementsAre(red, red, green, green));
}

TEST_F(Drawing, AnOperatorsPictureKeepsItsShapeUnlessItIsAGround) {
  writePicture("title.png", 20, 10, std::vector<Colour>(20 * 10, red));
  // At its own shape the picture is 200 by 100 and stands in the middle, from 100 to 300. So 50
  // and 350 are empty until it becomes a ground, which fills the place.
  Image& image = addImage(stage(), "title.png", {0, 0, 400, 100});
  constexpr Colour nothing{0, 0, 0, 255};
  EXPECT_THAT(look({{50, 50}, {150, 50}, {250, 50}, {350, 50}}), ElementsAre(nothing, red, red, nothing));
  image.setGround();
  image.changed();
  EXPECT_THAT(look({{50, 50}, {350, 50}}), ElementsAre(red, red));
}

// Phones and Windows use different kinds of OpenGL.
TEST_F(Drawing, LooksTheSameWithEachOpenGl) {
  writePicture("quarters.png", 2, 2, {red, green, blue, yellow});
  addImage(stage(), "quarters.png", {100, 100, 400, 400}).setRotation(30);
  ClipNode& round = addArea<ClipNode>(stage(), {600, 100, 200, 200});
  round.round();
  addArea<Fill>(round, {-50, 50, 200, 200}, red);
  std::vector<Vec2> points;
  for (int x = 0; x < width; x += 7)
    for (int y = 0; y < height; y += 7) points.push_back({float(x), float(y)});
  std::vector<Colour> looks[2];
  for (const OpenGl kind : {OpenGl::es, OpenGl::core}) {
    canvas.reset();
    canvas = Canvas::create(width, height, kind);
    // Only the kind that the system itself doesn't use may be absent; otherwise the test fails.
    if (!canvas && kind != systemsOpenGl()) GTEST_SKIP() << "this machine has only one of them";
    ASSERT_TRUE(canvas);
    looks[kind == OpenGl::core] = look(points);
  }
  // Two empty screens would be equal as well, so something must have been drawn.
  EXPECT_THAT(looks[0], testing::Contains(green));
  EXPECT_TRUE(looks[0] == looks[1]);
}

// A full atlas removes the pictures that weren't visible for the longest time. They are loaded again when they are shown.
TEST_F(Drawing, WhatIsSeenStaysInAFullAtlas) {
  constexpr int side = longestInAtlas;
  writePicture("red.png", side, side, std::vector<Colour>(side * side, red));
  writePicture("green.png", side, side, std::vector<Colour>(side * side, green));
  Image& first = addImage(stage(), "red.png", {100, 100, 50, 50});
  addImage(stage(), "green.png", {200, 100, 50, 50});
  EXPECT_THAT(look({{110, 110}, {210, 110}}), ElementsAre(red, green));
  first.setVisible(false);
  // Fills the atlas with pictures of the largest size until the hidden red one has to go.
  const std::vector<std::uint32_t> others(side * side, ~0u);
  for (int count = 0; isInAtlas(findPicture("red.png")->place); ++count) {
    // Ends the test if red is never removed, instead of looping forever.
    ASSERT_LT(count, 100);
    // Each round draws the green picture, so it always counts as seen lately.
    EXPECT_EQ(look(210, 110), green);
    addToAtlas(side, side, others.data());
    takeAtlasUploads();
    stage().changed();
  }
  EXPECT_TRUE(isInAtlas(findPicture("green.png")->place));
  first.setVisible(true);
  EXPECT_THAT(look({{110, 110}, {210, 110}}), ElementsAre(red, green));
}

TEST_F(Drawing, AButtonDoesNotFlickerWhenItsAnswerComesFast) {
  Node& button = addArea(stage(), {100, 100, 50, 50}, red);
  button.setWaiting(true);
  // The button changes its look somewhere between 0.2 and 0.4 seconds of waiting. A new wait must
  // start from zero and not go on from the earlier one.
  passFrame(0.2f);
  EXPECT_EQ(look(110, 110), red);
  passFrame(0.2f);
  EXPECT_NE(look(110, 110), red);
  button.setWaiting(false);
  EXPECT_EQ(look(110, 110), red);
  button.setWaiting(true);
  EXPECT_EQ(look(110, 110), red) << "it waits anew";
}

// Only the place of a picture that was never shown stays empty until it is loaded.
TEST_F(Drawing, PicturesThatAreReadBesideTheFramesComeByThemselves) {
  readPicturesBesideFrames();
  writePicture("red.png", 8, 8, std::vector<Colour>(64, red));
  Image& image = addImage(stage(), "red.png", {100, 100, 50, 50});
  image.fitPicture();
  // The size is known at once, while the pixels are still being read.
  EXPECT_EQ(image.size(), (Size{8, 8}));
  EXPECT_EQ(look(104, 104), black);
  // Reading takes real time, so the number of frames isn't known; the limit only keeps a failure
  // from hanging.
  for (int frame = 0; frame < 500 && look(104, 104) != red; ++frame) passFrame(1 / 60.f);
  EXPECT_EQ(look(104, 104), red);
  // A picture that was shown before must be back in the very next frame, without a black one
  // between.
  emptyAtlas();
  EXPECT_EQ(look(104, 104), red);

  writePicture("green.png", 8, 8, std::vector<Colour>(64, green));
  nextFrameIsWhole();
  image.show("green.png");
  EXPECT_EQ(look(104, 104), green) << "what takes the place of a whole screen doesn't come in pieces";
}

// What a page covers isn't drawn at all, but many a picture only seems to cover everything.
TEST_F(Drawing, TheWorldShowsThroughWhateverDoesNotHideIt) {
  std::vector<Colour> pixels(100, green);
  writePicture("whole.png", 10, 10, pixels);
  pixels[99] = {0, 0, 0, 0};  // at the lower right
  writePicture("hole.png", 10, 10, pixels);
  // Puts the page into the clip instead of directly into the layer.
  const auto within = [](ClipNode& clip, Node& page) { clip.add(Held<Node>(&page)); };
  // The corner is the lower right pixel, where the hole lies, and where a page of 1333 units
  // leaves one column of red free. Half opacity mixes red and green evenly; light adds green to
  // red, which gives yellow.
  const struct {
    const char* what;
    const char* picture;
    std::function<void(Node& layer, Image& page)> change;
    Colour middle, corner;
  } cases[] = {
      {"whole", "whole.png", [](Node&, Image&) {}, green, green},
      {"with a hole", "hole.png", [](Node&, Image&) {}, green, red},
      {"still fading in", "whole.png", [](Node& layer, Image&) { layer.setOpacity(128); }, {127, 128, 0}, {127, 128, 0}},
      {"mere light", "whole.png", [](Node&, Image& page) { page.setAdditive(true); }, yellow, yellow},
      {"too small", "whole.png", [](Node&, Image& page) { page.setSize({1333, 750}); }, green, red},
      {"aslant", "whole.png", [](Node&, Image& page) { page.setRotation(-20); }, green, red},
      {"cut off", "whole.png", [&](Node& layer, Image& page) { within(addArea<ClipNode>(layer, {0, 0, 1000, 750}), page); },
       green, red},
      {"behind a mask", "whole.png",
       [&](Node& layer, Image& page) {
         ClipNode& round = addArea<ClipNode>(layer, {0, 0, 1334, 750});
         round.round();
         within(round, page);
       },
       green, red},
      {"hidden", "whole.png", [](Node&, Image& page) { page.setVisible(false); }, red, red},
  };
  Layer& world = stage().addNew<Layer>();
  addArea(world, {0, 0, 1334, 750}, red);
  for (const auto& [what, picture, change, middle, corner] : cases) {
    Layer& pages = stage().addNew<Layer>();
    Image& page = addImage(pages, picture, {0, 0, 1334, 750});
    // As a ground the square picture fills the whole screen; otherwise it would keep its shape and
    // leave the sides free.
    page.setGround();
    change(pages, page);
    EXPECT_THAT(look({{667, 375}, {1333, 0}}), ElementsAre(Near(middle), Near(corner))) << what;
    // The world stays for all cases. Once the page is gone, it must be drawn again, even if it was
    // left out before.
    pages.remove();
    EXPECT_EQ(look(667, 375), red) << what;
  }
}

// The picture of a hero consists of several, which are read one after the other.
TEST_F(Drawing, WhatBelongsTogetherDoesNotComeInPieces) {
  struct Hero : Node {
    void drawTree(Painter& painter) const override {
      painter.together([&] { Node::drawTree(painter); });
    }
  };
  constexpr int side = 1100;  // so large that each of them comes in another frame
  writePicture("cloak.png", side, side, std::vector<Colour>(side * side, red));
  writePicture("body.png", side, side, std::vector<Colour>(side * side, green));
  readPicturesBesideFrames();
  Node& hero = stage().addNew<Hero>();
  addImage(hero, "cloak.png", {100, 100, 50, 50});
  addImage(hero, "body.png", {200, 100, 50, 50});
  std::vector<Colour> seen;
  // Stops at the first frame that shows anything. If only one part had come by then, the other
  // point would still be black and the check below would fail.
  for (int frame = 0; frame < 500 && (seen = look({{110, 110}, {210, 110}})) == std::vector{black, black}; ++frame)
    passFrame(1 / 60.f);
  EXPECT_THAT(seen, ElementsAre(red, green));
}

TEST_F(Drawing, PhotographsTellTheirSizeBeforeTheyAreRead) {
  writePicture("red.png", 40, 24, std::vector<Colour>(40 * 24, red));
  const Surface photograph(IMG_Load((folder + "/red.png").c_str()), SDL_FreeSurface);
  ASSERT_EQ(IMG_SaveJPG(photograph.get(), (folder + "/red.jpg").c_str(), 90), 0);
  readPicturesBesideFrames();
  // No frame has passed yet, so this can't depend on the pixels.
  EXPECT_EQ(findPicture("red.jpg")->size, (Size{40, 24}));
  addImage(stage(), "red.jpg", {100, 100, 50, 50});
  for (int frame = 0; frame < 500 && look(110, 110) == black; ++frame) passFrame(1 / 60.f);
  EXPECT_THAT(look(110, 110), Near(red));
}

// All at half the size: the design area has 667 by 375 pixels.
TEST_F(Drawing, TheSceneFillsWindowsOfMostShapes) {
  // The scene widens or grows with the window up to a limit: of 1001 pixels it fills 1001 - 2 * 42
  // = 917, and of 601 in height 601 - 2 * 50 = 501.
  constexpr struct {
    int width, height, black;  // black: how many pixels stay black at each end
  } windows[] = {{667, 375, 0}, {700, 375, 0}, {833, 375, 0}, {667, 500, 0}, {1001, 375, 42}, {667, 601, 50}};
  Fill& ground = stage().addNew<Fill>(red);
  ground.coverScreen();
  ClipNode& list = addArea<ClipNode>(stage(), {-1000, 100, 5000, 100});  // a list that reaches beyond the screen
  addArea(list, {0, 0, 5000, 5000}, green);
  for (const auto& window : windows) {
    SCOPED_TRACE(std::to_string(window.width) + " by " + std::to_string(window.height));
    canvas.reset();
    width = window.width;
    height = window.height;
    // Compares the shapes without division: 700 * 375 is more than 375 * 667, so that window is
    // wider than the design area.
    const bool isWide = width * 375 > height * 667;
    // Gives a point so many pixels from one end of the longer direction; atOther counts from the
    // opposite end.
    const auto at = [&](int fromEnd) { return isWide ? Vec2{float(fromEnd), 2} : Vec2{2, float(fromEnd)}; };
    const auto atOther = [&](int fromEnd) { return isWide ? at(width - 1 - fromEnd) : at(height - 1 - fromEnd); };
    EXPECT_THAT(look({at(window.black), atOther(window.black)}), ElementsAre(red, red));
    if (window.black) EXPECT_THAT(look({at(window.black - 2), atOther(window.black - 2)}), ElementsAre(black, black));
    // At half the size the list spans 50 to 100 pixels in height. Its clip reaches beyond the
    // screen, but must still show up to the edge of the scene.
    if (isWide) EXPECT_EQ(look(window.black, 75), green);
  }
}

// Where cameras and round corners cover the picture.
TEST_F(Drawing, PanelsKeepOffTheEdgesOfVeryWidePhones) {
  constexpr float corner = 35;
  for (const int rows : {320, 750, 1170}) {
    // The canvas itself isn't needed: creating it sets the areas that are compared below. The
    // width is just over twice the height.
    Canvas::create(2 * rows + 1, rows);
    EXPECT_GE(safeArea().x - visibleArea().x, corner) << rows;
  }
}

TEST_F(Drawing, APictureMayArriveWhileTheClientRuns) {
  EXPECT_FALSE(findPicture("late.png"));
  writePicture("late.png", 8, 8, std::vector<Colour>(64, red));
  // The earlier search found nothing, and that answer must not outlast this call.
  filesHaveCome();
  EXPECT_TRUE(findPicture("late.png"));
}

// A second window, or one whose graphics card has lost its memory, has none of the earlier pictures.
TEST_F(Drawing, AnotherScreenGetsAllPicturesAnew) {
  writePicture("red.png", 8, 8, std::vector<Colour>(64, red));
  addImage(stage(), "red.png", {100, 100, 50, 50});
  EXPECT_EQ(look(110, 110), red);
  // The next look creates another canvas, to which the picture must be uploaded again.
  canvas.reset();
  EXPECT_EQ(look(110, 110), red);
}

}  // namespace
