/*
 * Turns layouts written in XML into trees of nodes. The files are read into an index by name;
 * LoadUI looks a layout up there, makes the root and lets a Builder walk the elements. For an
 * element the Builder collects the attributes, works out a size from what the parent offers,
 * creates the widget with its children, dresses it and then places it. Containers that arrange
 * their children themselves skip the placing. Unknown elements and attributes are reported with
 * their place, and building goes on.
 */
#include "base/layout.h"

#include <algorithm>
#include <cstdlib>
#include <map>

#include "engine/clip.h"
#include "engine/edit.h"
#include "engine/files.h"
#include "engine/flow.h"
#include "engine/from_files.h"
#include "engine/image.h"
#include "engine/label.h"
#include "engine/list.h"
#include "engine/log.h"
#include "engine/pages.h"
#include "engine/sight.h"
#include "engine/xml.h"

namespace {

struct File {
  std::string path;
  pugi::xml_document document;
};

struct Layouts {
  std::vector<std::unique_ptr<File>> files;
  // The nodes are handles into the document of their File, and the File pointer serves for
  // reports, so both hold only as long as files keeps its entries. The entries are pointers so
  // that a growing vector doesn't move the documents.
  std::map<std::string, std::pair<pugi::xml_node, const File*>, std::less<>> byName;

  Layouts() {
    for (const std::string& path : filesBelow("layouts", ".xml")) read(path);
  }
  void read(const std::string& path) {
    auto file = std::make_unique<File>();
    file->path = path;
    readXml(path, file->document);
    for (const pugi::xml_node& layout : file->document.document_element().children("layout")) {
      const std::string name = layout.attribute("name").value();
      // try_emplace leaves an existing entry alone, so of two layouts with one name the first that
      // was read stays in use.
      if (!byName.try_emplace(name, layout, file.get()).second)
        reportProblem(xmlPlace(path, layout), ": a second layout \"", name, "\"");
    }
    files.push_back(std::move(file));
  }
};

const Layouts& layouts() {
  static FromFiles<Layouts> read([] { return Layouts(); });
  return *read;
}

// Hashes element names, since comparing numbers is much faster than comparing texts.
constexpr std::uint32_t number(const char* name) {
  // This is 32-bit FNV-1a. Being constexpr, it also yields the case labels below, where two names
  // with the same hash in one switch wouldn't compile.
  std::uint32_t sum = 2166136261u;
  for (; *name; ++name) sum = (sum ^ static_cast<unsigned char>(*name)) * 16777619u;
  return sum;
}

// The attributes of an element; null where it has none.
struct Attributes {
  Attributes(const pugi::xml_node& element, auto complain);

  // The pointers lead into the XML document and own nothing. Null means that the attribute is
  // absent, which many callers tell apart from an empty value or 0.
  const char *tag{}, *name{}, *x{}, *y{}, *w{}, *h{}, *left{}, *right{}, *top{}, *bottom{}, *z{}, *hidden{}, *opacity{},
      *rotate{}, *tint{}, *scale{}, *anchor{}, *touch{}, *piece{}, *picture{}, *text{}, *textTag{}, *look{}, *size{}, *colour{},
      *align{}, *valign{}, *gap{}, *columns{}, *direction{}, *title{}, *titleTag{}, *close{}, *margin{}, *fill{}, *fillTag{},
      *hint{}, *max{};
};

enum class Says { words, number };  // a number, a list of numbers, or a share of the parent
struct Attribute {
  std::uint32_t name;
  const char* Attributes::* value;
  Says says;
  constexpr Attribute(const char* name, const char* Attributes::* value, Says says = Says::words)
      : name(number(name)), value(value), says(says) {}
};
// A new attribute needs a pointer in Attributes and a row here; without the row it is reported as
// unknown and its value is dropped. Only hashes are compared, so two names with equal hashes would
// both find the upper row.
constexpr Attribute known[] = {{"tag", &Attributes::tag},
                               {"name", &Attributes::name},
                               {"text", &Attributes::text},
                               {"x", &Attributes::x, Says::number},
                               {"y", &Attributes::y, Says::number},
                               {"w", &Attributes::w, Says::number},
                               {"h", &Attributes::h, Says::number},
                               {"left", &Attributes::left, Says::number},
                               {"right", &Attributes::right, Says::number},
                               {"top", &Attributes::top, Says::number},
                               {"bottom", &Attributes::bottom, Says::number},
                               {"z", &Attributes::z, Says::number},
                               {"size", &Attributes::size, Says::number},
                               {"scale", &Attributes::scale, Says::number},
                               {"rotate", &Attributes::rotate, Says::number},
                               {"anchor", &Attributes::anchor, Says::number},
                               {"opacity", &Attributes::opacity, Says::number},
                               {"gap", &Attributes::gap, Says::number},
                               {"columns", &Attributes::columns, Says::number},
                               {"margin", &Attributes::margin, Says::number},
                               {"max", &Attributes::max, Says::number},
                               {"piece", &Attributes::piece},
                               {"picture", &Attributes::picture},
                               {"look", &Attributes::look},
                               {"colour", &Attributes::colour},
                               {"tint", &Attributes::tint},
                               {"align", &Attributes::align},
                               {"valign", &Attributes::valign},
                               {"direction", &Attributes::direction},
                               {"hidden", &Attributes::hidden},
                               {"touch", &Attributes::touch},
                               {"title", &Attributes::title},
                               {"close", &Attributes::close},
                               {"fill", &Attributes::fill},
                               {"hint", &Attributes::hint},
                               {"text-tag", &Attributes::textTag},
                               {"title-tag", &Attributes::titleTag},
                               {"fill-tag", &Attributes::fillTag}};

bool isNumber(std::string_view value) {
  // Only the characters are checked, not their order: "1-2" passes, "12px" and an empty value
  // don't.
  return value == "fill" || (!value.empty() && value.find_first_not_of("0123456789.-,% ") == value.npos);
}

Attributes::Attributes(const pugi::xml_node& element, auto complain) {
  for (const pugi::xml_attribute& attribute : element.attributes()) {
    const auto* const found = std::ranges::find(known, number(attribute.name()), &Attribute::name);
    if (found == std::end(known)) {
      complain("unknown attribute", attribute);
      continue;
    }
    this->*found->value = attribute.value();
    if (found->says == Says::number && !isNumber(attribute.value())) complain("no number", attribute);
  }
}

float numberIn(const char* text, float otherwise = 0) {
  // The default is itself the target of the parsing, so it comes back unchanged if there is no
  // text.
  if (text) parseNumbers(text, {&otherwise});
  return otherwise;
}

void call(Node& node, const char* wordOrNumber) {
  if (!wordOrNumber) return;
  // The first character decides: "12" sets the tag, "close" sets the word, and so does "-1". The
  // other of the two stays as it was, so a node can have both.
  if (*wordOrNumber >= '0' && *wordOrNumber <= '9') node.tag = std::atoi(wordOrNumber);
  else node.word = Tag::numberOf(wordOrNumber);
}

// Names a part of a widget that has no element of its own, such as a button's caption: "buy text" for the button "buy", unless
// the layout gives it a name or number.
void callPart(Node& part, const char* whole, const char* what, const char* wordOrNumber) {
  // The derived name goes first so that the layout's own can replace it. A number sets only the
  // tag, and the part can still be found as "buy text".
  if (whole) part.word = Tag::numberOf(std::string(whole) + " " + what);
  call(part, wordOrNumber);
}
std::string_view wordsIn(const char* text, std::string_view otherwise = "") { return text ? text : otherwise; }

// A length in pixels, or a share of the parent: "50%", "fill". 0 if the attribute is missing.
float lengthIn(const char* text, float whole) {
  if (!text) return 0;
  if (std::string_view(text) == "fill") return whole;
  const float length = numberIn(text);
  // With a parent of 640 pixels, "50%" gives 640 * 50 / 100 = 320, and "50" gives 50.
  return std::string_view(text).ends_with('%') ? whole * length / 100 : length;
}

// The usual sizes of frames, and the margins around their content.
struct Frame {
  const char* piece;
  Size size;
  float titleBar, margin;
};
constexpr Frame pageFrame{"page", designSize, 64, 24};
constexpr Frame dialogFrame{"dialog", {560, 360}, 56, 24};
constexpr Frame panelFrame{"panel", {320, 480}, 0, 16};
constexpr Size buttonSize{176, 60}, editSize{320, 52}, slotSize{80, 80}, barSize{320, 20}, checkSize{48, 48};
constexpr float captionMargin = 12;  // between a button's edge and its text
constexpr float longest = 10'000;    // pixels; limits widgets in broken layouts, since a list builds rows for its whole length

// Ornaments on both sides of a title. They are hidden if the title needs their room.
struct Wings : Image {
  explicit Wings(Ref<Label> title) : title(title) {}
  void draw(Painter& painter) const override {
    constexpr float between = 220;
    if (title->textSize().width < between) Image::draw(painter);
  }
  const Ref<Label> title;
};
constexpr int maskTag = 99999;

class Builder {
 public:
  // Only a root of the design size counts as a screen, so its size must be set before the Builder
  // is made. For other layouts screen is null, and build ties nothing to the window's edges.
  Builder(const File& file, const Node& root) : file(file), screen(root.size() == designSize ? &root : nullptr) {}

  void addChildren(const pugi::xml_node& element, Node& node, Size space, bool flowing = false) {
    for (pugi::xml_node child = element.first_child(); child; child = child.next_sibling())
      if (child.type() == pugi::node_element) build(child, node, space, flowing);
  }

 private:
  void complain(const pugi::xml_node& element, const std::string& what) {
    reportProblem(xmlPlace(file.path, element), ": ", what);
  }
  Attributes attributesOf(const pugi::xml_node& element) {
    return Attributes(element, [&](const char* what, const pugi::xml_attribute& attribute) {
      complain(element, std::string(what) + ": " + attribute.name() + "=\"" + attribute.value() + '"');
    });
  }

  // `space` is the size that the parent offers. The positions of `flowing` children are set by their parent.
  void build(const pugi::xml_node& element, Node& parent, Size space, bool flowing) {
    const Attributes said = attributesOf(element);
    // Taken before the new node is added, so it is the last sibling so far. It is used only if
    // that sibling came from a check element.
    const NodeRef before = parent.childAt(parent.children().size() - 1);
    Node& added = parent.add(widget(element, said, space, flowing), said.z ? std::atoi(said.z) : 0);
    const auto are = [](const pugi::xml_node& element, const char* kind) { return std::string_view(element.name()) == kind; };
    if (&parent == screen) keepToEdges(added, said);
    if (!flowing || !(are(element, "text") || are(element, "column")) || !are(element.previous_sibling(), "check")) return;
    // A tap on the text beside a check box ticks it as well, since the box alone is small for a thumb.
    added.onTap([before, words = NodeRef(added)] {
      if (!before->enabled()) return;
      before->tap();
      if (words) restsAfterTap(*words);  // like the box itself
    });
    added.setPressZoom(0);
  }

  Held<Node> widget(const pugi::xml_node& element, const Attributes& said, Size space, bool flowing) {
    // 0 stands for a size that isn't given. An explicit w or h wins; otherwise two opposite edges
    // span the space: 800 wide with left 20 and right 30 makes 750. Edges are plain pixels,
    // without shares.
    Size size{lengthIn(said.w, space.width), lengthIn(said.h, space.height)};
    if (!said.w && said.left && said.right) size.width = space.width - numberIn(said.left) - numberIn(said.right);
    if (!said.h && said.top && said.bottom) size.height = space.height - numberIn(said.top) - numberIn(said.bottom);
    size = {std::min(size.width, longest), std::min(size.height, longest)};
    Held<Node> node = create(element, said, size, space);
    // Placing reads the node's size and anchor, so it must come after create and dress.
    dress(*node, said);
    if (!flowing) place(*node, said, space);
    return node;
  }

  // A position places the node's anchor, an edge the node's box. Without either, the node stands in the middle.
  void place(Node& node, const Attributes& said, Size space) {
    const Size size = node.size();
    const Vec2 anchor = node.anchor();
    // For a node 200 long with its anchor at 0.5 in a space of 600: low 20 gives 20 + 100 = 120,
    // high 20 gives 600 - 20 - 100 = 480, and nothing gives 200 + 100 = 300. A position wins over
    // both edges, and the low edge over the high one. Heights count from the bottom, so there
    // bottom is low and top is high.
    const auto along = [](const char* position, const char* low, const char* high, float length, float whole, float anchor) {
      if (position) return lengthIn(position, whole);
      if (low) return numberIn(low) + anchor * length;
      if (high) return whole - numberIn(high) - (1 - anchor) * length;
      return std::round((whole - length) / 2) + anchor * length;
    };
    node.setPosition(along(said.x, said.left, said.right, size.width, space.width, anchor.x),
                     along(said.y, said.bottom, said.top, size.height, space.height, anchor.y));
  }

  // What stands at an edge of the screen, or reaches from one to the other, does so in windows of every shape.
  static void keepToEdges(Node& node, const Attributes& said) {
    using Edge = Node::Edge;
    const auto edge = [](const char* position, const char* low, const char* high, bool reaches) {
      // A node as wide or high as the design stretches with the window even if it has a position.
      // Otherwise a position, which sets no distance from an edge, ties it to none.
      return reaches ? Edge::both : position ? Edge::none : low ? Edge::low : high ? Edge::high : Edge::none;
    };
    node.keepTo(edge(said.x, said.left, said.right, node.size().width == designSize.width),
                edge(said.y, said.bottom, said.top, node.size().height == designSize.height));
  }

  void dress(Node& node, const Attributes& said) {
    // The tag comes first, so a name replaces a word given there, while a number given there stays
    // beside the name.
    call(node, said.tag);
    if (said.name) {
      node.name = said.name;
      node.word = Tag::numberOf(said.name);
    }
    if (said.hidden) node.setVisible(wordsIn(said.hidden) != "yes");
    if (said.opacity) node.setOpacity(std::atoi(said.opacity));
    if (said.rotate) node.setRotation(numberIn(said.rotate));
    if (said.tint) node.setTint(parseColour(said.tint));
    if (said.scale) {
      const float both = numberIn(said.scale, 1);
      Vec2 scale{both, both};
      // One number sets both directions beforehand, so "1.5" scales evenly and "1.5,1" only in
      // width.
      parseNumbers(said.scale, {&scale.x, &scale.y});
      node.setScale(scale.x, scale.y);
    }
    if (said.anchor) {
      Vec2 anchor = node.anchor();
      parseNumbers(said.anchor, {&anchor.x, &anchor.y});
      node.setAnchor(anchor);
    }
    if (said.touch) {
      // This runs after create, so a layout can overrule what the widget chose, such as a button
      // that takes taps by default. "pass" keeps the node touchable and sets it passing as well.
      node.setTouchable(wordsIn(said.touch) != "no");
      node.setPassing(wordsIn(said.touch) == "pass");
    }
  }

  // Each side is decided alone: {100, 0} with the usual {176, 60} becomes {100, 60}.
  static Size orElse(Size size, Size otherwise) {
    return {size.width > 0 ? size.width : otherwise.width, size.height > 0 ? size.height : otherwise.height};
  }

  Held<Node> create(const pugi::xml_node& element, const Attributes& said, Size size, Size space) {
    switch (number(element.name())) {
      case number("text"): return text(element, said, size, space);
      case number("button"): return image(element, said, size, buttonSize, "button", true);
      case number("image"): return image(element, said, size, {}, "", false);
      case number("slot"): return image(element, said, size, slotSize, "slot", true);
      case number("check"): return image(element, said, size, checkSize, "check.off", true);
      case number("bar"): return bar(element, said, size);
      case number("row"):
      case number("column"):
      case number("grid"): return flow(element, said, size, space);
      case number("page"): return frame(element, said, size, pageFrame);
      case number("dialog"): return frame(element, said, size, dialogFrame);
      case number("panel"): return frame(element, said, size, panelFrame);
      case number("list"):
      case number("scroll"): return list(make<List>(), element, said, orElse(size, space));
      case number("pages"): return list(make<Pages>(), element, said, orElse(size, space));
      case number("clip"): return container<ClipNode>(element, orElse(size, space));
      case number("edit"): return edit(said, size);
      case number("mask"): return mask(said, space);
      // An unknown element falls through to a plain node, so that its children are still built and
      // shown.
      default: complain(element, std::string("unknown element \"") + element.name() + '"'); [[fallthrough]];
      case number("node"): return container<Node>(element, orElse(size, space));
    }
  }

  template <class T>
  Held<Node> container(const pugi::xml_node& element, Size size) {
    Held<T> node = make<T>();
    node->setSize(size);
    addChildren(element, *node, size);
    return node;
  }

  // The element's children become the rows or pages of the list.
  Held<Node> list(const Held<List>& list, const pugi::xml_node& element, const Attributes& said, Size size) {
    list->setSize(size);
    if (said.direction)
      list->setDirection(wordsIn(said.direction) == "row" ? Scroll::Direction::horizontal : Scroll::Direction::vertical);
    list->setGap(numberIn(said.gap));
    if (said.hint) {
      // Added as a child and not appended, so the hint doesn't become a row.
      Label& hint = list->addNew<Label>();
      hint.name = "hint";
      caption(hint, said, "hint");
      hint.write(said.hint);
      hint.setVisible(false);  // until the list is known to be empty
    }
    // The rows go through widget and not build, so a text right after a check box doesn't pass its
    // taps on here, and their z is not read.
    for (const pugi::xml_node& child : element.children())
      if (child.type() == pugi::node_element) list->append(widget(child, attributesOf(child), size, true));
    return list;
  }

  // Whether the element is the background of a window, which takes the taps on it. Below a full-screen mask that isn't needed.
  static bool isGround(const pugi::xml_node& element, std::string_view piece) {
    constexpr std::string_view frames[] = {"panel", "hud.row", "hud.plate"};
    if (!std::ranges::count(frames, piece)) return false;
    // Climbs through plain nodes that leave touch alone. The frame counts as ground only if this
    // ends at a layout without a width of its own and without a mask as direct child; a node with
    // touch, or another element around it, ends the climb early and the answer is no.
    pugi::xml_node around = element.parent();
    while (number(around.name()) == number("node") && !around.attribute("touch")) around = around.parent();
    return number(around.name()) == number("layout") && !around.attribute("w") && !around.child("mask");
  }

  // Whether something else than a caption stands on the element.
  static bool carriesMore(const pugi::xml_node& element) {
    return static_cast<bool>(element.find_child([](const pugi::xml_node& child) {
      return child.type() == pugi::node_element && number(child.name()) != number("text");
    }));
  }

  static void caption(Label& label, const Attributes& said, const char* look) {
    label.setStyle(textLook(wordsIn(said.look, look)));
    label.setAlign(Align::centre);
    label.setVertical(Align::centre);
  }

  Held<Node> text(const pugi::xml_node& element, const Attributes& said, Size size, Size space) {
    const Held<Label> label = make<Label>();
    TextLook look = textLook(wordsIn(said.look, "body"));
    look.size = numberIn(said.size, look.size);
    if (said.colour) look.colour = parseColour(said.colour);
    label->setStyle(look);
    if (said.align) label->setAlign(alignOf(said.align));
    if (said.valign) label->setVertical(alignOf(said.valign));
    const char* const words = element.child_value();
    // A text without a width takes the parent's, less both margins inside a button: 176 - 24 =
    // 152. Only in a row does a text with words keep 0, to be measured below. An empty one there
    // has nothing to measure and takes the offered width, so that words written later have room.
    if (size.width == 0) {
      const std::uint32_t parent = number(element.parent().name());
      if (parent != number("row") || !*words) size.width = space.width - (parent == number("button") ? 2 * captionMargin : 0);
    }
    label->setSize(size);
    label->write(words);
    // Measuring must wait until style, width and words are set, since they decide the extent of
    // the text. A given side is kept; a missing height is 1.4 times the type size, so 20 gives 28.
    if (size.width == 0 || size.height == 0)
      label->setSize(orElse(size, {std::ceil(label->textSize().width), std::ceil(look.size * 1.4f)}));
    return label;
  }

  Held<Node> image(const pugi::xml_node& element, const Attributes& said, Size size, Size usual, const char* piece, bool button) {
    const Held<Image> image = make<Image>();
    image->wear(wordsIn(said.piece, piece));
    image->setSize(size);
    if (!button && (wordsIn(said.w) == "fill" || carriesMore(element))) image->setGround();
    if (said.picture) image->show(said.picture);
    if (size.width == 0 || size.height == 0) {
      // Without a usual size the picture sets it, and the line after puts a given side back: w of
      // 100 with a picture of 64 by 64 ends as 100 by 64. The proportions aren't kept.
      if (usual == Size{}) image->fitPicture();
      image->setSize(orElse(size, usual == Size{} ? image->size() : usual));
    }
    image->setTouchable(button || isGround(element, wordsIn(said.piece)));
    if (said.text || said.textTag) {
      Label& words = image->addNew<Label>();
      caption(words, said, "caption");
      words.setSize({image->size().width - 2 * captionMargin, image->size().height});
      words.setPosition(captionMargin, image->size().height);
      callPart(words, said.name, "text", said.textTag);
      if (!findPicture(wordsIn(said.picture))) words.write(wordsIn(said.text));  // the text is part of the operator's picture
    }
    addChildren(element, *image, image->size());
    return image;
  }

  // The element becomes the trough, and the fill is its child. Screens change the fill: they find it by the attribute `fill-tag`,
  // or by the bar's name, such as "life fill" for the bar "life".
  Held<Node> bar(const pugi::xml_node& element, const Attributes& said, Size size) {
    const Held<Image> trough = make<Image>();
    trough->wear("bar");
    trough->setSize(orElse(size, barSize));
    Image& fill = trough->addNew<Image>();
    fill.wear(wordsIn(said.fill, "bar.fill"));
    // Leaves 4 pixels of the trough free all round: 320 by 20 gives a fill of 312 by 12. With its
    // anchor at the lower left corner the fill keeps its left end when its width changes.
    fill.setSize({trough->size().width - 8, trough->size().height - 8});
    fill.setAnchor({0, 0});
    fill.setPosition(4, 4);
    callPart(fill, said.name, "fill", said.fillTag);
    addChildren(element, *trough, trough->size());
    return trough;
  }

  static Flow::Place placeIn(const char* word, Flow::Place otherwise) {
    // A missing word gives the default of the caller, an unknown one the middle.
    if (!word) return otherwise;
    switch (number(word)) {
      case number("left"):
      case number("top"): return Flow::Place::start;
      case number("right"):
      case number("bottom"): return Flow::Place::end;
      case number("spread"): return Flow::Place::spread;
      default: return Flow::Place::middle;
    }
  }

  Held<Node> flow(const pugi::xml_node& element, const Attributes& said, Size size, Size space) {
    const Held<Flow> flow = make<Flow>();
    const std::string_view kind = element.name();
    const bool row = kind == "row";
    flow->direction = row ? Flow::Direction::row : Flow::Direction::column;
    if (kind == "grid") flow->columns = static_cast<int>(numberIn(said.columns, 4));
    flow->gap = numberIn(said.gap, 16);
    // along is the direction in which children follow each other, so a row takes it from align and
    // a column or grid from valign; across takes the other.
    flow->along = placeIn(row ? said.align : said.valign, row ? Flow::Place::middle : Flow::Place::start);
    flow->across = placeIn(row ? said.valign : said.align, Flow::Place::middle);
    flow->fitsWidth = size.width == 0;
    flow->fitsHeight = size.height == 0;
    flow->setSize(size);
    // A side that fits its content is still 0 here, so the children get the parent's space to
    // reckon shares from. They must all exist before arrange, which positions them.
    addChildren(element, *flow, orElse(size, space), true);
    flow->arrange();
    return flow;
  }

  Held<Node> frame(const pugi::xml_node& element, const Attributes& said, Size size, const Frame& frame) {
    const Held<Image> box = make<Image>();
    box->wear(wordsIn(said.piece, frame.piece));
    box->setSize(orElse(size, frame.size));
    box->setTouchable(true);  // takes the taps, so that they don't reach the widgets below
    const Size whole = box->size();
    // The size decides and not the element, so a dialog of the design size is tied to the window's
    // edges as well.
    const bool isPage = whole == designSize;
    if (said.title || said.titleTag) {
      Label& title = box->addNew<Label>();
      caption(title, said, "title");
      title.setSize({whole.width - 160, frame.titleBar});
      title.setPosition(80, whole.height);
      if (isPage) title.keepTo(Node::Edge::none, Node::Edge::high);
      title.word = Tag("title");
      call(title, said.titleTag);
      title.write(wordsIn(said.title));
      if (whole.width >= dialogFrame.size.width) {
        Image& wings = box->addNew<Wings>(title);
        wings.wear("title.wings");
        wings.fitPicture();
        wings.setPosition(whole.width / 2, whole.height - frame.titleBar / 2);
        if (isPage) wings.keepTo(Node::Edge::none, Node::Edge::high);
      }
    }
    // The value names the button: close="7" sets its tag to 7 and leaves the word "close".
    if (said.close) {
      Image& button = box->addNew<Image>();
      button.wear("button.close");
      button.setSize({64, 64});
      button.setPosition(whole.width - 36, whole.height - frame.titleBar / 2);
      if (isPage) button.keepTo(Node::Edge::high, Node::Edge::high);
      button.setTouchable(true);
      button.word = Tag("close");
      call(button, said.close);
    }
    Node& content = box->addNew<Node>();
    const float margin = numberIn(said.margin, frame.margin);
    // The room for the title bar is taken off even without a title. A dialog of 560 by 360 has 512
    // by 256 left: 560 - 48, and 360 - 56 - 48.
    content.setSize({whole.width - 2 * margin, whole.height - frame.titleBar - 2 * margin});
    content.setAnchor({0, 0});
    content.setPosition(margin, margin);
    addChildren(element, content, content.size());
    // Children's positions start at the content's corner, so the title bar begins at its height
    // plus one margin. A child whose upper edge lies above that gets tied to the top.
    if (isPage)  // what stands in the title bar follows it
      for (const Held<Node>& child : content.children())
        if (child->toParent()({0, child->size().height}).y > content.size().height + margin)
          child->keepTo(Node::Edge::none, Node::Edge::high);
    return box;
  }

  Held<Node> edit(const Attributes& said, Size size) {
    const Held<Edit> edit = make<Edit>();
    edit->setSize(orElse(size, editSize));
    edit->setStyle(textLook(wordsIn(said.look, "body")));
    edit->setHint(wordsIn(said.hint));
    edit->setCentred(alignOf(wordsIn(said.align)) == Align::centre);
    edit->setMaxLength(static_cast<int>(numberIn(said.max, 40)));
    return edit;
  }

  Held<Node> mask(const Attributes& said, Size space) {
    const Held<Fill> fill = make<Fill>(Colour{8, 5, 4, 255});
    fill->setOpacity(said.opacity ? std::atoi(said.opacity) : 170);
    // w and h are ignored: a mask covers the whole space of its parent and takes the taps there.
    fill->setSize(space);
    fill->setTouchable(true);
    fill->setPressZoom(0);
    fill->tag = maskTag;
    fill->word = Tag::numberOf("mask");
    return fill;
  }

  // Builder only borrows both, so it must not outlive the layouts or the root.
  const File& file;
  const Node* const screen;  // the root of a layout for the whole screen
};

}  // namespace

Held<Node> LoadUI(std::string_view name) {
  const auto found = layouts().byName.find(name);
  if (found == layouts().byName.end()) {
    reportProblem("there is no layout \"", name, "\"");
    // An empty node instead of null lets the caller go on; its size isn't set and it has no
    // children.
    return make<Node>();
  }
  const pugi::xml_node element = found->second.first;
  const Held<Node> root = make<Node>();
  const auto length = [&](const char* attribute, float otherwise) {
    return std::min(numberIn(element.attribute(attribute).value(), otherwise), longest);
  };
  root->name = name;
  root->setSize({length("w", designSize.width), length("h", designSize.height)});
  root->setAnchor({0, 0});
  if (root->size() == designSize) root->coverScreen();
  Builder(*found->second.second, *root).addChildren(element, *root, root->size());
  return root;
}

bool hasLayout(std::string_view name) { return layouts().byName.contains(name); }
