/*
 * Keeps one line of UTF-8 text with a caret, and draws both. A tap sets the caret and takes the
 * focus; then typed(), composing() and pressed() change the text, until focusLost() takes in an
 * unfinished word and calls the handler. Places in the text are bytes at the start of a character,
 * while the greatest length counts characters. A change of the text or the caret has to be
 * followed by edited(), which scrolls the caret into view and has the field drawn again.
 */
#include "engine/edit.h"

#include <algorithm>
#include <utility>

#include "engine/font.h"
#include "engine/painter.h"
#include "engine/utf8.h"

namespace {

constexpr float margin = 14;

// Move a place in the text by a character.
std::size_t before(std::string_view text, std::size_t place) {
  // Later bytes of a UTF-8 character look like 10xxxxxx: from place 2 in the bytes C3 A9, A9 is
  // passed over and C3 ends the search at 0.
  while (place > 0 && (text[--place] & 0xC0) == 0x80) {
  }
  return place;
}
std::size_t after(std::string_view text, std::size_t place) {
  if (place >= text.size()) return text.size();
  std::string_view rest = text.substr(place);
  takeCharacter(rest);
  return text.size() - rest.size();
}

int lengthOf(std::string_view text) {
  int characters = 0;
  for (; !text.empty(); takeCharacter(text)) ++characters;
  return characters;
}

float widthOf(std::string_view text, const TextLook& style) {
  Font& font = Font::of(style.font, style.size);
  float width = 0;
  while (!text.empty()) width += font.glyph(takeCharacter(text)).advance;
  return width;
}

bool isControl(char32_t c) { return c < ' ' || (c >= 0x7F && c < 0xA0) || c == 0x2028 || c == 0x2029; }

}  // namespace

Edit::Edit() {
  setPressZoom(0);
  onTouch([this](Node&, const Touch& touch) {
    if (touch.phase != Phase::ended) return;
    // The caret comes first, since the tap refers to the text as it is scrolled now; edited() may
    // scroll it.
    putCaret(ownPoint(touch.point).x);
    focus(this);
    blinking = every(0.5, [this] {
      if (!onScreen()) return focus(nullptr);
      caretShown = !caretShown;
      changed();
    });
    edited();
  });
}

Edit::~Edit() {
  // Otherwise focusLost() could call the handler while the field is being destroyed.
  ended = {};
  if (focused() == this) focus(nullptr);
}

void Edit::write(std::string_view text) {
  if (text == content) return;
  content.clear();
  unfinished.clear();
  cursor = 0;
  marked = false;
  insert(text);
}

// Holds for later insertions; text that is already longer stays.
void Edit::setMaxLength(int characters) { maxLength = characters; }

void Edit::setHint(std::string_view text) {
  hint = text;
  changed();
}

void Edit::setStyle(const TextLook& look) {
  style = look;
  edited();
}

void Edit::setCentred(bool yes) {
  centred = yes;
  changed();
}

void Edit::onEnd(std::function<void()> handler) { ended = std::move(handler); }

void Edit::onEnter(std::function<void()> handler) { entered = std::move(handler); }

void Edit::insert(std::string_view text) {
  std::string added;
  for (int room = maxLength - lengthOf(content); room > 0 && !text.empty();) {
    const char32_t character = takeCharacter(text);
    // Takes no room: with space for two characters, "a", a line break and "bc" add "ab".
    if (isControl(character)) continue;
    addCharacter(added, character);
    --room;
  }
  content.insert(cursor, added);
  cursor += added.size();
  edited();
}

void Edit::makeRoom(std::string_view added) {
  // An empty text keeps the selection, since the exchange is then not reached.
  if (added.empty() || !std::exchange(marked, false)) return;
  content.clear();
  cursor = 0;
}

void Edit::typed(const std::string& text) {
  unfinished.clear();
  makeRoom(text);
  insert(text);
}

void Edit::composing(const std::string& word, int characters) {
  makeRoom(word);
  unfinished = word;
  // The count is in characters, the caret in bytes: in a word of the bytes 6E C3 A9, 2 characters
  // give 3.
  unfinishedCursor = 0;
  while (characters-- > 0) unfinishedCursor = after(unfinished, unfinishedCursor);
  edited();
}

void Edit::pressed(Key key) {
  if (!unfinished.empty()) return;  // the input method handles the keys itself
  const bool wasMarked = std::exchange(marked, false);
  switch (key) {
    case Key::all:
      marked = !content.empty();
      cursor = content.size();
      break;
    case Key::backspace:
    case Key::remove: {
      const std::size_t from = wasMarked ? 0 : key == Key::remove ? cursor : before(content, cursor);
      content.erase(from, wasMarked ? content.npos : after(content, from) - from);
      cursor = from;
      break;
    }
    case Key::left: cursor = wasMarked ? 0 : before(content, cursor); break;
    case Key::right: cursor = after(content, cursor); break;
    case Key::home: cursor = 0; break;
    case Key::end: cursor = content.size(); break;
    case Key::enter:
      // Runs from a copy and as the last step, since the handler may set another one or close the
      // field.
      if (const std::function<void()> handler = entered) return handler();
      [[fallthrough]];
    case Key::escape: return focus(nullptr);
  }
  edited();
}

void Edit::focusLost() {
  blinking.stop();
  marked = false;
  // The word is taken out before insert() runs, or shown() would contain it twice.
  insert(std::exchange(unfinished, {}));  // the player sees this word in the field, so it belongs to the text
  if (const std::function<void()> handler = ended) handler();  // it may replace itself, or close the page
}

std::string Edit::shown() const { return std::string(content).insert(cursor, unfinished); }

float Edit::left() const {
  const std::string text = shown();
  // In a centred field 200 wide, text of 100 leaves 72 free and begins at 14 + 36 = 50. Text that
  // is too long begins at the margin, less what is scrolled.
  const float free = size().width - 2 * margin - widthOf(text.empty() ? hint : text, style);
  return std::round(margin - scrolled + (centred ? std::max(free, 0.f) / 2 : 0));
}

float Edit::caretX() const {
  return widthOf(std::string_view(content).substr(0, cursor), style) +
         widthOf(std::string_view(unfinished).substr(0, unfinishedCursor), style);
}

// Scrolls a long text so that the caret stays in view. Without focus, its beginning is shown.
void Edit::edited() {
  const float room = size().width - 2 * margin, at = caretX();
  // In a field 228 wide, the room is 200. With 300 of text and the caret at its end, the inner
  // clamp lifts 0 to 100, which is also the most that can be hidden. The outer clamp leaves no gap
  // on the right after the text has become shorter.
  const float hidden = std::max(0.f, widthOf(shown(), style) - room);
  scrolled = focused() == this ? std::clamp(std::clamp(scrolled, at - std::max(room, 0.f), at), 0.f, hidden) : 0;
  caretShown = true;
  changed();
}

void Edit::putCaret(float x) {
  if (!unfinished.empty()) return;  // the input method goes on with its word
  marked = false;
  cursor = 0;
  // Stops before the first character whose middle lies to the right of the tap. If the text begins
  // at 14 with advances of 10, a tap at 27 is past the middle at 19 but not the one at 29, so the
  // caret goes after one character.
  for (float at = left(); cursor < content.size();) {
    const std::size_t next = after(content, cursor);
    const float width = widthOf(std::string_view(content).substr(cursor, next - cursor), style);
    if (x < at + width / 2) break;
    at += width;
    cursor = next;
  }
}

void Edit::draw(Painter& painter) const {
  const Size box = size();
  if (const Piece* frame = skinPiece("edit")) painter.nineSlice(*frame->picture, {0, 0, box.width, box.height}, frame->insets);
  const Painter::Saved before(painter);
  // The 2 more on either side show the caret at the end of a line that fills the room.
  painter.clip({margin - 2, 0, box.width - 2 * margin + 4, box.height});

  Font& font = Font::of(style.font, style.size);
  const float baseline = std::round(box.height / 2 + font.lineHeight() / 2 - font.ascent());
  const std::string text = shown();
  Colour colour = style.colour;
  if (text.empty()) colour.a = static_cast<std::uint8_t>(colour.a * 0.45f);
  float x = left();
  if (marked)
    painter.rectangle({x, baseline - style.size * 0.2f, widthOf(content, style), style.size * 1.16f}, {90, 130, 190, 150});
  for (std::string_view rest = text.empty() ? hint : text; !rest.empty();) {
    const Glyph& glyph = font.glyph(takeCharacter(rest));
    painter.glyph(glyph, {x, baseline}, colour);
    x += glyph.advance;
  }
  if (!unfinished.empty()) {
    const float start = left() + widthOf(std::string_view(content).substr(0, cursor), style);
    painter.rectangle({start, baseline - 5, widthOf(unfinished, style), 2}, colour);
  }
  if (caretShown && focused() == this)
    painter.rectangle({left() + caretX(), baseline - style.size * 0.2f, 2, style.size * 1.16f}, style.colour);
}

Rect Edit::caret() const {
  const Vec2 low = screenPoint({left() + caretX(), 0});
  const Vec2 high = screenPoint({left() + caretX() + 2, size().height});
  return {low.x, low.y, high.x - low.x, high.y - low.y};
}

Held<Node> Edit::clone() const {
  Held<Edit> copy = make<Edit>();
  copyTo(*copy);
  copy->maxLength = maxLength;
  copy->hint = hint;
  copy->style = style;
  copy->centred = centred;
  // Comes after the limit is set, since write() would cut the text at the 40 characters of a new
  // field.
  copy->write(content);
  return copy;
}
