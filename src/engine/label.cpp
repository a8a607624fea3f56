#include "engine/label.h"

#include <algorithm>

#include "engine/font.h"
#include "engine/painter.h"
#include "engine/utf8.h"

namespace {

constexpr bool isWide(char32_t c) { return c >= 0x2E80 && !(c >= 0xFF61 && c < 0xFFE0); }

// Chinese text can break anywhere, except before closing and after opening punctuation. Other words aren't broken.
bool breaksBetween(char32_t before, char32_t after) {
  constexpr std::u32string_view closing = U"!%),.:;?]}·’”…—、。〉》」』】〕〗！％），．：；？］｝～℃";
  constexpr std::u32string_view opening = U"([{‘“〈《「『【〔〖（［｛";
  return (isWide(before) || isWide(after)) && closing.find(after) == closing.npos && opening.find(before) == opening.npos;
}

// The column after a tab, in characters. Names of attributes have two to four characters and a colon; with one or two tabs after
// them, the values line up.
float columnAfter(float x) {
  constexpr float columns[] = {2, 5.25f, 6}, gap = 0.24f;
  for (const float column : columns)
    if (column >= x + gap) return column;
  return 2 * std::ceil((x + gap) / 2);
}

float shareOf(Align align) { return static_cast<float>(align) / 2; }

LinkHandler followEverywhere;

}  // namespace

Align alignOf(std::string_view word) {
  for (const std::string_view centre : {"center", "centre", "middle", "居中"})
    if (word == centre) return Align::centre;
  for (const std::string_view right : {"right", "bottom", "右对齐", "居右"})
    if (word == right) return Align::right;
  return Align::left;
}

void followLinks(LinkHandler handler) { followEverywhere = std::move(handler); }

// The text divided into lines, independent of its alignment.
struct Label::Layout {
  struct Shown : Run {
    const Picture* picture = nullptr;
    Size size;  // of the picture
    Font* font = nullptr;
  };
  struct Item {  // a character, or the run's picture if `glyph` is null
    const Glyph* glyph;
    float x, width;
    std::uint32_t run;
  };
  struct Line {
    std::uint32_t end;  // index after the line's last item
    float width;
    float baseline;  // distance from the top of the text
  };
  struct Link {  // the part of a link that stands in one line
    std::uint32_t run, line;
    float x, width;
  };
  std::vector<Shown> runs;
  std::vector<Item> items;
  std::vector<Line> lines;
  std::vector<Link> links;
  Size size, box;
  Size wanted;  // the size before the text shrinks further because it is higher than the box
  float scale = 1;
  bool read = false, fitted = false;
  bool natural = false;  // the text fits without wrapping or shrinking, so a wider box changes nothing
  bool torn = false;     // a word or a number had to be broken

  void readRuns(std::string_view markup, const TextLook& style) {
    runs.clear();
    MarkupReader reader(markup, style);
    while (reader.next(runs.emplace_back()))
      if (runs.back().kind == Run::Kind::image) findPicture(runs.back());
    runs.pop_back();
    read = true;
    fitted = false;
  }

  // Uses our own picture, as high as the text, if the operator's is missing.
  static void findPicture(Shown& run) {
    run.picture = ::findPicture(run.text);
    if (run.picture) {
      // In its own size, but never so high that it would cover other lines.
      const float highest = 2 * run.look.size, height = run.picture->size.height;
      const float share = std::min(1.f, highest / height);
      run.size = {run.picture->size.width * share, height * share};
    } else if (const StandIn* ours = standInFor(run.text)) {
      run.picture = ours->piece ? ours->piece->picture : ours->picture;
      if (!run.picture || run.picture->size.height <= 0) return;
      const float height = run.look.size * 1.3f;
      run.size = {height * run.picture->size.width / run.picture->size.height, height};
      run.offset = {0, run.look.size * 0.38f - height / 2};
    }
  }

  void fit(Size into, bool shrinks) {
    constexpr float smallest = 0.7f;  // below that, letters are hard to read
    box = into;
    fitted = true;
    fitWidth(shrinks, smallest);
    wanted = size;
    // Shrinks further if the text is still higher than the box, since it would cover the widgets below.
    constexpr float step = 0.1f, air = 1.1f;  // air: the lines contain some free space, so a slight excess doesn't show
    if (!shrinks || lines.size() < 2 || box.height <= 0) return;
    while (size.height > box.height * air && scale > smallest) set(std::max(scale - step, smallest), box.width);
  }

  void fitWidth(bool shrinks, float smallest) {
    set(1, 0);
    natural = box.width <= 0 || size.width <= box.width;
    if (natural) return;
    const float smaller = box.width / size.width;
    if (shrinks && lines.size() == 1 && box.height > 0 && box.height < 2 * size.height) {
      if (smaller >= smallest) return set(smaller, 0);
      set(smallest, box.width);
      constexpr float smallestWhole = 0.5f;  // small is better than broken: a price in two lines looks like two prices
      if (torn && smaller >= smallestWhole) return set(smaller, 0);
      if (size.height <= box.height) return;
    }
    set(1, box.width);
  }

  void set(float to, float wrap) {
    scale = to;
    torn = false;
    items.clear();
    lines.clear();
    links.clear();
    size = {};
    Setter setter{*this, wrap};
    for (std::uint32_t run = 0; run < runs.size(); ++run) setter.add(run);
    setter.finish();
  }

  // Sets character after character, and begins a new line when there is no more room.
  struct Setter {
    Layout& text;
    float wrap;
    float x = 0;
    std::uint32_t start = 0;    // the line's first item
    std::uint32_t breakAt = 0;  // the last item before which the line can be broken
    char32_t before = U' ';
    const Font* font = nullptr;

    void add(std::uint32_t number) {
      Shown& run = text.runs[number];
      // A shrunk size is rounded down, so that the text certainly fits.
      run.font = &Font::of(run.look.font, text.scale < 1 ? run.look.size * text.scale - 0.25f : run.look.size);
      font = run.font;
      if (run.kind == Run::Kind::image) {
        if (run.picture) put(U'图', nullptr, run.size.width * text.scale, number);
        return;
      }
      for (std::string_view rest = run.text; !rest.empty();) {
        const char32_t character = takeReadCharacter(rest);
        if (character == U'\n') {
          endLine(end(), x);
          before = character;
        } else if (character == U'\t') {
          // At the beginning of a line a tab is half a character wide: four of them indent a paragraph by two characters.
          x = end() == start ? x + font->size() / 2 : font->size() * columnAfter(x / font->size());
          before = U' ';
        } else {
          const Glyph& glyph = run.font->glyph(character);
          if (character == U' ' || character == U'　') {
            x += glyph.advance;
            before = U' ';
          } else if (glyph.advance > 0) {
            put(character, &glyph, glyph.advance, number);
          }
        }
      }
    }

    void put(char32_t character, const Glyph* glyph, float width, std::uint32_t run) {
      if (wrap > 0) {
        if (before == U' ' || breaksBetween(before, character)) breakAt = end();
        while (x + width > wrap && end() > start) {
          const std::uint32_t next = breakAt > start ? breakAt : end();
          text.torn |= next != breakAt;
          endLine(next, text.items[next - 1].x + text.items[next - 1].width);
        }
      }
      before = character;
      text.items.push_back({glyph, x, width, run});
      x += width;
    }

    // The items from `next` on go to the next line.
    void endLine(std::uint32_t next, float width) {
      float ascent = 0, descent = 0;
      const auto makeRoom = [&](float above, float below) {
        ascent = std::max(ascent, above);
        descent = std::max(descent, below);
      };
      if (start == next) makeRoom(font->ascent(), font->lineHeight() - font->ascent());
      for (std::uint32_t item = start; item < next; ++item) {
        const auto& [glyph, left, wide, number] = text.items[item];
        const Shown& run = text.runs[number];
        const bool first = item == start || number != text.items[item - 1].run;
        if (run.kind == Run::Kind::link) {
          if (first) text.links.push_back({number, static_cast<std::uint32_t>(text.lines.size()), left, 0});
          text.links.back().width = left + wide - text.links.back().x;
        }
        if (!first) continue;
        makeRoom(run.font->ascent(), run.font->lineHeight() - run.font->ascent());
        if (!run.picture) continue;
        // An icon may be a little higher than the line without increasing the line's height.
        const float free = run.font->size() * 0.3f, bottom = run.offset.y * text.scale;
        makeRoom(bottom + run.size.height * text.scale - free, -bottom - free);
      }
      text.lines.push_back({next, width, text.size.height + ascent});
      text.size.height += ascent + descent;
      text.size.width = std::max(text.size.width, width);
      const float moved = next < end() ? text.items[next].x : x;
      for (std::uint32_t item = next; item < end(); ++item) text.items[item].x -= moved;
      x -= moved;
      start = next;
    }

    void finish() {
      if (font && before != U'\n') endLine(end(), x);
    }
    std::uint32_t end() const { return static_cast<std::uint32_t>(text.items.size()); }
  };
};

Label::Label() : laidOut(std::make_unique<Layout>()) { setAnchor({0, 1}); }
Label::~Label() = default;

void Label::write(std::string_view markup) {
  if (markup == content) return;
  content = markup;
  renew();
}

void Label::setStyle(const TextLook& look) {
  style = look;
  renew();
}

void Label::renew() {
  laidOut->read = false;
  changed();
  placeLinks();
}

void Label::setAlign(Align wanted) {
  if (wanted == align) return;
  align = wanted;
  changed();
  placeLinks();
}

void Label::setVertical(Align wanted) {
  if (wanted == vertical) return;
  vertical = wanted;
  changed();
  placeLinks();
}

void Label::setShrinkToFit(bool wanted) {
  if (wanted == shrinks) return;
  shrinks = wanted;
  laidOut->fitted = false;
  changed();
  placeLinks();
}

void Label::sizeChanged() { placeLinks(); }

Label::Layout& Label::layout() const {
  Layout& text = *laidOut;
  if (!text.read) text.readRuns(content, style);
  const Size box = size();
  const bool wide = text.natural && (box.width <= 0 || box.width >= text.size.width);
  const bool same = box == text.box || (wide && text.lines.size() < 2);
  if (!text.fitted || !same) text.fit(box, shrinks);
  return text;
}

Size Label::textSize() const { return layout().wanted; }

Rect Label::textPlace() const {
  const Size text = layout().size, box = size();
  return {shareOf(align) * (box.width - text.width), (1 - shareOf(vertical)) * (box.height - text.height), text.width,
          text.height};
}

std::string Label::text() const {
  std::string result;
  for (const Layout::Shown& run : layout().runs) {
    if (run.kind == Run::Kind::image) continue;
    for (std::string_view rest = run.text; !rest.empty();) addCharacter(result, takeReadCharacter(rest));
  }
  return result;
}

// The position of the line's first character.
Vec2 Label::startOf(std::size_t line) const {
  const auto& [end, width, baseline] = laidOut->lines[line];
  const Size box = size();
  return {std::round(shareOf(align) * (box.width - width)),
          std::round(box.height - shareOf(vertical) * (box.height - laidOut->size.height) - baseline)};
}

void Label::draw(Painter& painter) const {
  const Layout& text = layout();
  const auto colourOf = [](const Layout::Shown& run) { return run.kind == Run::Kind::image ? Colour() : run.look.colour; };
  std::uint32_t item = 0;
  for (std::size_t line = 0; line < text.lines.size(); ++line) {
    const Vec2 start = startOf(line);
    for (; item < text.lines[line].end; ++item) {
      const auto& [glyph, x, width, number] = text.items[item];
      const Layout::Shown& run = text.runs[number];
      if (glyph) {
        painter.glyph(*glyph, {start.x + x, start.y}, colourOf(run));
      } else {
        const Vec2 corner = start + Vec2{x, 0} + run.offset * text.scale;
        painter.picture(*run.picture, {corner.x, corner.y, width, run.size.height * text.scale});
      }
    }
  }
  for (const Layout::Link& link : text.links) {
    const Vec2 start = startOf(link.line);
    painter.rectangle({start.x + link.x, start.y - 4, link.width, 1.5f}, colourOf(text.runs[link.run]));
  }
}

// Links are nodes above the text, large enough for a thumb. They are reused when the text changes, so that a countdown beside a
// link doesn't interrupt a tap.
void Label::placeLinks() {
  if (links.empty() && content.find("</S") == content.npos) return;
  const Layout& text = layout();
  while (links.size() > text.links.size()) {
    links.back()->remove();
    links.pop_back();
  }
  while (links.size() < text.links.size()) links.push_back(addNew<Node>());
  for (std::size_t i = 0; i < links.size(); ++i) {
    constexpr float thumb = 40;
    const Layout::Link& link = text.links[i];
    const Layout::Shown& run = text.runs[link.run];
    Node& area = *links[i];
    area.name = run.text;
    area.setSize({std::max(link.width, thumb), std::max(run.font->lineHeight(), thumb)});
    area.setPosition(startOf(link.line) + Vec2{link.x + link.width / 2, run.font->size() * 0.38f});
    area.onTap([label = Ref<Label>(this), action = std::string(run.action), words = std::string(run.text),
                parameter = std::string(run.parameter)] {
      const LinkHandler handler = label->follow ? label->follow : followEverywhere;  // a copy: it may replace itself
      if (handler) handler(action, words, parameter);
    });
  }
}

void Label::onLink(LinkHandler handler) { follow = std::move(handler); }

Held<Node> Label::clone() const {
  Held<Label> copy = make<Label>();
  copyTo(*copy);
  for (std::size_t i = 0; i < children().size(); ++i)
    if (std::find(links.begin(), links.end(), NodeRef(children()[i])) != links.end()) copy->links.push_back(copy->children()[i]);
  copy->align = align;
  copy->vertical = vertical;
  copy->shrinks = shrinks;
  copy->style = style;
  copy->write(content);
  return copy;
}

void DigitLabel::write(std::string_view text) {
  digits = text;
  setSize({glyph.width * static_cast<float>(digits.size()), glyph.height});
  changed();
}

void DigitLabel::draw(Painter& painter) const {
  const Picture* const picture = findPicture(strip);
  Rect place{0, 0, glyph.width, glyph.height};
  for (const char digit : digits) {
    if (picture) {
      painter.picture(*picture, place, {(digit - '0') * glyph.width, 0, glyph.width, glyph.height});
    } else {
      constexpr Colour gold{255, 214, 120, 255};
      constexpr std::string_view afterNine = "+-%.";
      const std::size_t sign = static_cast<std::size_t>(digit - ':');
      const char32_t character = sign < afterNine.size() ? afterNine[sign] : digit;
      const float height = glyph.height * 1.15f;
      const Glyph* shown = &Font::of(Font::title, height).glyph(character);
      if (shown->advance > glyph.width) shown = &Font::of(Font::title, height * glyph.width / shown->advance).glyph(character);
      painter.glyph(*shown, {place.x + (glyph.width - shown->advance) / 2, glyph.height * 0.14f}, gold);
    }
    place.x += glyph.width;
  }
}

Held<Node> DigitLabel::clone() const {
  Held<DigitLabel> copy = make<DigitLabel>(strip, glyph);
  copyTo(*copy);
  copy->digits = digits;
  return copy;
}
