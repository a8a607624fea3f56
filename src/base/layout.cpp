#include "base/layout.h"

#include <map>

#include "engine/clip.h"
#include "engine/edit.h"
#include "engine/files.h"
#include "engine/flow.h"
#include "engine/image.h"
#include "engine/label.h"
#include "engine/list.h"
#include "engine/log.h"
#include "engine/pages.h"
#include "engine/xml.h"

namespace {

struct File {
  std::string path;
  pugi::xml_document document;
};

struct Layouts {
  std::vector<std::unique_ptr<File>> files;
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
      if (!byName.try_emplace(name, layout, file.get()).second)
        reportProblem(xmlPlace(path, layout), ": a second layout \"", name, "\"");
    }
    files.push_back(std::move(file));
  }
};

const Layouts& layouts() {
  static const Layouts read;
  return read;
}

// Where a widget stands, as its element says it. What isn't said stays unset.
struct Places {
  static constexpr float unset = -1e9f;
  float x = unset, y = unset, left = unset, right = unset, top = unset, bottom = unset;
  float width = unset, height = unset;
};
bool said(float value) { return value != Places::unset; }


// The usual sizes of the frames, and what they keep free around their content.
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
constexpr int maskTag = 99999;

class Builder {
 public:
  explicit Builder(const File& file) : file(file) {}

  // `space` is what the parent offers; `flowing` children get their place from it.
  Held<Node> build(const pugi::xml_node& element, Size space, bool flowing = false) {
    const Places places = readPlaces(element, space);
    Size size{said(places.width)                          ? places.width
              : said(places.left) && said(places.right) ? space.width - places.left - places.right
                                                          : 0,
              said(places.height)                         ? places.height
              : said(places.top) && said(places.bottom) ? space.height - places.top - places.bottom
                                                          : 0};
    const Held<Node> node = create(element, size, space);
    readCommon(element, *node);
    if (!flowing) place(*node, places, space);
    return node;
  }

 private:
  void complain(const pugi::xml_node& element, std::string_view what) {
    reportProblem(xmlPlace(file.path, element), ": ", what);
  }

  Places readPlaces(const pugi::xml_node& element, Size space) {
    const auto measure = [](const pugi::xml_attribute& attribute, float whole) {
      const std::string_view text = attribute.value();
      if (text == "fill") return whole;
      const float number = attribute.as_float();
      return text.ends_with('%') ? whole * number / 100 : number;
    };
    Places places;
    for (const pugi::xml_attribute& attribute : element.attributes()) {
      const std::string_view name = attribute.name();
      if (name == "x") places.x = measure(attribute, space.width);
      else if (name == "y") places.y = measure(attribute, space.height);
      else if (name == "w") places.width = measure(attribute, space.width);
      else if (name == "h") places.height = measure(attribute, space.height);
      else if (name == "left") places.left = attribute.as_float();
      else if (name == "right") places.right = attribute.as_float();
      else if (name == "top") places.top = attribute.as_float();
      else if (name == "bottom") places.bottom = attribute.as_float();
    }
    return places;
  }

  // A position counts for the anchor, an edge for the node's box; without either it stands in the middle.
  void place(Node& node, const Places& places, Size space) {
    const Size size = node.size();
    const Vec2 anchor = node.anchor();
    const auto along = [](float position, float low, float high, float length, float whole, float anchor) {
      if (said(position)) return position;
      if (said(low)) return low + anchor * length;
      if (said(high)) return whole - high - (1 - anchor) * length;
      return std::round((whole - length) / 2) + anchor * length;
    };
    node.setPosition(along(places.x, places.left, places.right, size.width, space.width, anchor.x),
                     along(places.y, places.bottom, places.top, size.height, space.height, anchor.y));
  }

  void readCommon(const pugi::xml_node& element, Node& node) {
    for (const pugi::xml_attribute& attribute : element.attributes()) {
      const std::string_view name = attribute.name(), value = attribute.value();
      if (name == "tag") node.tag = attribute.as_int();
      else if (name == "name") node.name = value;
      else if (name == "hidden") node.setVisible(!attribute.as_bool());
      else if (name == "opacity") node.setOpacity(attribute.as_int());
      else if (name == "rotate") node.setRotation(attribute.as_float());
      else if (name == "tint") node.setTint(parseColour(value));
      else if (name == "scale") {
        float x = 1, y = Places::unset;
        parseNumbers(attribute.value(), {&x, &y});
        node.setScale(x, said(y) ? y : x);
      } else if (name == "anchor") {
        Vec2 anchor = node.anchor();
        parseNumbers(attribute.value(), {&anchor.x, &anchor.y});
        node.setAnchor(anchor);
      } else if (name == "touch") {
        node.setTouchable(value != "no");
        node.setPassing(value == "pass");
      }
    }
  }

  void addChildren(const pugi::xml_node& element, Node& node, Size space, bool flowing = false) {
    for (const pugi::xml_node& child : element.children())
      if (child.type() == pugi::node_element) node.add(build(child, space, flowing), child.attribute("z").as_int());
  }

  template <class T>
  Held<Node> container(const pugi::xml_node& element, Size size, Size otherwise) {
    Held<T> node = make<T>();
    node->setSize(orElse(size, otherwise));
    addChildren(element, *node, node->size());
    return node;
  }

  // What stands in it becomes its rows or pages.
  Held<Node> list(const Held<List>& list, const pugi::xml_node& element, Size size) {
    list->setSize(size);
    const std::string_view direction = element.attribute("direction").value();
    if (!direction.empty())
      list->setDirection(direction == "row" ? Scroll::Direction::horizontal : Scroll::Direction::vertical);
    list->setGap(element.attribute("gap").as_float());
    for (const pugi::xml_node& child : element.children())
      if (child.type() == pugi::node_element) list->append(build(child, size, true));
    return list;
  }

  static Size orElse(Size size, Size otherwise) {
    return {size.width > 0 ? size.width : otherwise.width, size.height > 0 ? size.height : otherwise.height};
  }

  Held<Node> create(const pugi::xml_node& element, Size size, Size space) {
    const std::string_view kind = element.name();
    if (kind == "text") return text(element, size, space);
    if (kind == "button") return image(element, size, buttonSize, "button", true);
    if (kind == "image") return image(element, size, {}, "", false);
    if (kind == "slot") return image(element, size, slotSize, "slot", true);
    if (kind == "check") return image(element, size, checkSize, "check.off", true);
    if (kind == "bar") return bar(element, size);
    if (kind == "row" || kind == "column" || kind == "grid") return flow(element, size, space);
    if (kind == "page") return frame(element, size, pageFrame);
    if (kind == "dialog") return frame(element, size, dialogFrame);
    if (kind == "panel") return frame(element, size, panelFrame);
    if (kind == "list" || kind == "scroll") return list(make<List>(), element, orElse(size, space));
    if (kind == "pages") return list(make<Pages>(), element, orElse(size, space));
    if (kind == "clip") return container<ClipNode>(element, size, space);
    if (kind == "edit") return edit(element, size);
    if (kind == "mask") return mask(element, space);
    if (kind != "node") complain(element, "unknown element \"" + std::string(kind) + "\"");
    return container<Node>(element, size, space);
  }

  Held<Node> text(const pugi::xml_node& element, Size size, Size space) {
    const Held<Label> label = make<Label>();
    TextLook look = textLook(element.attribute("look").as_string("body"));
    look.size = element.attribute("size").as_float(look.size);
    if (element.attribute("colour")) look.colour = parseColour(element.attribute("colour").value());
    label->setStyle(look);
    label->setAlign(alignOf(element.attribute("align").as_string("left")));
    label->setVertical(alignOf(element.attribute("valign").as_string("left")));
    const char* const words = element.child_value();
    const std::string_view parent = element.parent().name();
    if (size.width == 0 && !(parent == "row" && *words))
      size.width = space.width - (parent == "button" ? 2 * captionMargin : 0);
    label->setSize(size);
    label->write(words);
    label->setSize(orElse(size, {std::ceil(label->textSize().width), std::ceil(look.size * 1.4f)}));
    return label;
  }

  Held<Node> image(const pugi::xml_node& element, Size size, Size usual, const char* piece, bool button) {
    const Held<Image> image = make<Image>();
    image->wear(element.attribute("piece").as_string(piece));
    image->setSize(size);
    if (const pugi::xml_attribute picture = element.attribute("picture")) image->show(picture.value());
    if (size.width == 0 || size.height == 0) {
      if (usual == Size{}) image->fitPicture();
      image->setSize(orElse(size, usual == Size{} ? image->size() : usual));
    }
    image->setTouchable(button);
    if (const pugi::xml_attribute words = element.attribute("text")) {
      Label& caption = image->addNew<Label>();
      caption.setStyle(textLook(element.attribute("look").as_string("caption")));
      caption.setAlign(Align::centre);
      caption.setVertical(Align::centre);
      caption.setSize({image->size().width - 2 * captionMargin, image->size().height});
      caption.setPosition(captionMargin, image->size().height);
      caption.write(words.value());
    }
    addChildren(element, *image, image->size());
    return image;
  }

  // The trough is the parent of what fills it; the tag is the fill's, for that is what screens change.
  Held<Node> bar(const pugi::xml_node& element, Size size) {
    const Held<Image> trough = make<Image>();
    trough->wear("bar");
    trough->setSize(orElse(size, barSize));
    Image& fill = trough->addNew<Image>();
    fill.wear(element.attribute("fill").as_string("bar.fill"));
    fill.setSize({trough->size().width - 8, trough->size().height - 8});
    fill.setAnchor({0, 0});
    fill.setPosition(4, 4);
    fill.tag = element.attribute("fill-tag").as_int(-1);
    addChildren(element, *trough, trough->size());
    return trough;
  }

  Held<Node> flow(const pugi::xml_node& element, Size size, Size space) {
    const Held<Flow> flow = make<Flow>();
    const std::string_view kind = element.name();
    flow->direction = kind == "row" ? Flow::Direction::row : Flow::Direction::column;
    flow->columns = kind == "grid" ? element.attribute("columns").as_int(4) : 0;
    flow->gap = element.attribute("gap").as_float(16);
    const auto placeOf = [&](const char* attribute, Flow::Place otherwise) {
      const std::string_view value = element.attribute(attribute).value();
      if (value.empty()) return otherwise;
      if (value == "left" || value == "top") return Flow::Place::start;
      if (value == "right" || value == "bottom") return Flow::Place::end;
      return value == "spread" ? Flow::Place::spread : Flow::Place::middle;
    };
    const bool row = kind == "row";
    flow->along = placeOf(row ? "align" : "valign", row ? Flow::Place::middle : Flow::Place::start);
    flow->across = placeOf(row ? "valign" : "align", Flow::Place::middle);
    flow->fitsWidth = size.width == 0;
    flow->fitsHeight = size.height == 0;
    flow->setSize(size);
    addChildren(element, *flow, orElse(size, space), true);
    flow->arrange();
    return flow;
  }

  Held<Node> frame(const pugi::xml_node& element, Size size, const Frame& frame) {
    const Held<Image> box = make<Image>();
    box->wear(element.attribute("piece").as_string(frame.piece));
    box->setSize(orElse(size, frame.size));
    box->setTouchable(true);  // a tap on it is no tap on what lies beneath
    const Size whole = box->size();
    if (element.attribute("title") || element.attribute("title-tag")) {
      Label& title = box->addNew<Label>();
      title.setStyle(textLook("title"));
      title.setAlign(Align::centre);
      title.setVertical(Align::centre);
      title.setSize({whole.width - 160, frame.titleBar});
      title.setPosition(80, whole.height);
      title.tag = element.attribute("title-tag").as_int(-1);
      title.write(element.attribute("title").value());
    }
    if (const pugi::xml_attribute close = element.attribute("close")) {
      Image& button = box->addNew<Image>();
      button.wear("button.close");
      button.setSize({64, 64});
      button.setPosition(whole.width - 36, whole.height - frame.titleBar / 2);
      button.setTouchable(true);
      button.tag = close.as_int();
    }
    Node& content = box->addNew<Node>();
    const float margin = element.attribute("margin").as_float(frame.margin);
    content.setSize({whole.width - 2 * margin, whole.height - frame.titleBar - 2 * margin});
    content.setAnchor({0, 0});
    content.setPosition(margin, margin);
    addChildren(element, content, content.size());
    return box;
  }

  Held<Node> edit(const pugi::xml_node& element, Size size) {
    const Held<Edit> edit = make<Edit>();
    edit->setSize(orElse(size, editSize));
    edit->setStyle(textLook(element.attribute("look").as_string("body")));
    edit->setHint(element.attribute("hint").value());
    edit->setMaxLength(element.attribute("max").as_int(40));
    return edit;
  }

  Held<Node> mask(const pugi::xml_node& element, Size space) {
    const Held<Fill> fill = make<Fill>(Colour{8, 5, 4, 255});
    fill->setOpacity(element.attribute("opacity").as_int(170));
    fill->setSize(space);
    fill->setTouchable(true);
    fill->setPressZoom(0);
    fill->tag = maskTag;
    return fill;
  }

  const File& file;
};

}  // namespace

Held<Node> LoadUI(std::string_view name) {
  const auto found = layouts().byName.find(name);
  if (found == layouts().byName.end()) {
    reportProblem("there is no layout \"", name, "\"");
    return make<Node>();
  }
  const auto& [element, file] = found->second;
  const Held<Node> root = make<Node>();
  const auto length = [&](const char* attribute, float otherwise) {
    return element.attribute(attribute).as_float(otherwise);
  };
  root->name = name;
  root->setSize({length("w", designSize.width), length("h", designSize.height)});
  root->setAnchor({0, 0});
  Builder builder(*file);
  for (const pugi::xml_node& child : element.children())
    if (child.type() == pugi::node_element)
      root->add(builder.build(child, root->size()), child.attribute("z").as_int());
  return root;
}

bool hasLayout(std::string_view name) { return layouts().byName.contains(name); }
