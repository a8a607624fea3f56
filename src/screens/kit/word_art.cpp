/*
 * Puts pictures or drawn digits into a place if the pictures can be found, and otherwise reports
 * that, so that words can be used instead. What it adds with showDrawn() and showDigits() is a
 * named child of the place, by which the next call finds and replaces it.
 */
#include "screens/kit/word_art.h"

#include <algorithm>
#include <vector>

#include "engine/action.h"
#include "engine/image.h"
#include "engine/label.h"
#include "engine/picture.h"

namespace {
// "neigong/a" becomes "res/UIEditor/Ostrel/neigong/a.png", while a path that starts with "res/" is
// used as it is.
std::string pathOf(const std::string& picture) {
  return picture.starts_with("res/") ? picture : "res/UIEditor/Ostrel/" + picture + ".png";
}
}  // namespace

void writeDrawn(const Widgets& page, Tag label, const std::string& words, std::initializer_list<std::string> pictures) {
  page.write(label, showDrawn(*page.widget(label), pictures) ? "" : words);
}

bool showDrawn(Node& place, std::initializer_list<std::string> pictures) {
  constexpr const char* name = "drawn";
  // The earlier pictures go before the new ones are looked up, so they don't remain beside the
  // words if one is missing.
  if (const NodeRef before = place.childNamed(name)) before->remove();
  std::vector<std::string> paths;
  for (const std::string& picture : pictures) paths.push_back(pathOf(picture));
  // An empty list passes this test as well: nothing is drawn and the result is true.
  if (!std::ranges::all_of(paths, [](const std::string& path) { return findPicture(path) != nullptr; })) return false;

  Node& row = place.addNew<Node>();
  row.name = name;
  // The height starts at 1, so the division for the scale below is never by 0.
  float width = 0, height = 1;
  for (const std::string& path : paths) {
    Image& image = row.addNew<Image>();
    image.show(path);
    image.fitPicture();
    image.setAnchor({0, 0.5f});
    image.setPosition(width, 0);
    width += image.size().width;
    height = std::max(height, image.size().height);
  }
  // Pictures of words may be higher than a line of text.
  const float room = dynamic_cast<const Label*>(&place) ? 1.5f : 1;
  // Pictures 300 wide and 40 high in a label of 200 by 30 get the least of 1, 0.67 and 1.5 * 30 /
  // 40 = 1.125, so they shrink to 0.67 and fill the width.
  const float share = std::min({1.f, place.size().width / width, room * place.size().height / height});
  row.setScale(share);
  row.setPosition(place.size().width / 2 - width * share / 2, place.size().height / 2);
  return true;
}

bool showDigits(Node& place, const std::string& picture, Size digit, std::int64_t number) {
  constexpr const char* name = "digits";
  if (const NodeRef before = place.childNamed(name)) before->remove();
  if (!findPicture(pathOf(picture))) return false;
  DigitLabel& digits = place.addNew<DigitLabel>(pathOf(picture), digit);
  digits.name = name;
  digits.write(std::to_string(number));
  // A place without a width sets no limit, and the digits keep their own size.
  if (const float room = place.size().width; room > 0) digits.setScale(std::min(1.f, room / digits.size().width));
  digits.setCorner(0, (place.size().height - digits.outerSize().height) / 2);
  return true;
}

// The cast drops the fraction for the digits, so 12.9 is drawn as 12, while `words` gets the full
// number.
std::function<std::string(double)> inDigits(NodeRef place, std::function<std::string(double)> words) {
  return [=](double number) {
    return showDigits(*place, "neigong/fqshuzi", {20, 27}, static_cast<std::int64_t>(number)) ? "" : words(number);
  };
}

std::string drawnWord(const std::string& picture, const std::string& word) {
  const std::string path = pathOf(picture);
  return findPicture(path) ? "</T" + path + ",0,-6,T/>" : word;
}

void flashWord(Node& page, const std::string& picture) {
  Image& word = page.addNew<Image>();
  word.setSize({360, 96});  // the size of the stand-in
  word.show(picture);
  word.fitPicture();
  word.setPosition(page.centre());
  word.setScale(2);
  word.run(sequence({scaleTo(0.1f, 1), wait(0.8f), call([gone = NodeRef(word)] { gone->remove(); })}));
}
