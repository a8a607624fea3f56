/*
 * Lays out a grid of tappable pictures inside a frame that grows with the number of entries.
 * InitBtn works out rows and columns and lets buildFrame settle tile, corner and the panel's size
 * before it places a button, because the buttons' positions are computed from these. Badges and
 * the hint for inscriptions are added to each button last, once it has its size.
 */
#include "screens/kit/menu_view.h"

#include <algorithm>

#include "engine/image.h"
#include "engine/picture.h"
#include "screens/kit/inscription_hint.h"

namespace {

// The nine pictures of the operator's frame, from the lower left corner on.
constexpr const char* framePictures[3][3] = {
    {"zuoxia", "xia", "youxia"}, {"zuo", "center", "you"}, {"zuoshang", "shang", "youshang"}};
std::string framePicture(int row, int column) {
  return std::string("res/UIEditor/baserule/") + framePictures[row][column] + ".png";
}

// The badge is centred on the button's upper right corner, so the button must have its size
// already. A badge other than redDot gets a second picture on top of it.
void addBadge(Node& button, const std::string& path) {
  Image& badge = button.addNew<Image>();
  badge.wear("dot");
  badge.show(path);
  badge.fitPicture();
  badge.setAnchor({1, 1});
  badge.setPosition(button.size().width, button.size().height);
  if (path == redDot) return;
  Image& full = badge.addNew<Image>();
  full.show("res/UIEditor/Ostrel/beibao/shuziman.png");
  full.fitPicture();
  full.setPosition(15, 15);
}

}  // namespace

// An empty list leaves the panel as it is. perRow must be at least 1, since it is a divisor.
void MenuView::InitBtn(const std::vector<MenuEntry>& entries, int perRow) {
  if (entries.empty()) return;
  const int count = static_cast<int>(entries.size());
  // Rounds up: 7 entries with 5 per row give (7 + 4) / 5 = 2 rows.
  const int rows = (count + perRow - 1) / perRow;
  buildFrame(rows, std::min(count, perRow));
  for (int i = 0; i < count; ++i) {
    const MenuEntry& entry = entries[i];
    Image& button = addNew<Image>();
    button.setSize({tile.width - 16, tile.height - 16});
    button.show(entry.resPath);
    button.tag = entry.tag;
    // Heights count from the lower edge, so the row is subtracted to put the first entries on top.
    // With 7 entries, 5 per row and the default sizes, entry 6 lands at x = 16 + 1.5 * 96 = 160
    // and y = 16 + 0.5 * 96 = 64.
    button.setPosition(corner.width + (i % perRow + 0.5f) * tile.width, corner.height + (rows - i / perRow - 0.5f) * tile.height);
    button.onTap(entry.clickFunc);
    if (!entry.tips.empty()) addBadge(button, entry.tips);
    if (entry.function == features::inscriptions) showInscriptionHint(button);
  }
}

void MenuView::buildFrame(int rows, int columns) {
  const Picture* const middle = findPicture(framePicture(1, 1));
  if (middle) tile = middle->size;
  if (const Picture* own = findPicture(framePicture(0, 0))) corner = own->size;
  setSize({columns * tile.width + 2 * corner.width, rows * tile.height + 2 * corner.height});
  const auto add = [this](Rect place) -> Image& {
    Image& piece = addNew<Image>();
    piece.setSize({place.width, place.height});
    piece.setAnchor({0, 0});
    piece.setPosition(place.x, place.y);
    return piece;
  };
  // Without the middle picture nothing can be tiled, so a single piece with a style of its own
  // covers the whole panel.
  if (!middle) return add({0, 0, size().width, size().height}).wear("panel");

  // Corners and edges keep their thickness. Between them, there is a tile below every button.
  const auto third = [](int index, int count) { return index == 0 ? 0 : index > count ? 2 : 1; };
  // Indices 0 and rows + 1 are the edges, and those between are tiles: for two rows, 0 to 3 become
  // bottom, middle, middle, top.
  for (int row = 0; row <= rows + 1; ++row)
    for (int column = 0; column <= columns + 1; ++column) {
      const int high = third(row, rows), wide = third(column, columns);
      add({wide == 0 ? 0 : corner.width + (column - 1) * tile.width, high == 0 ? 0 : corner.height + (row - 1) * tile.height,
           wide == 1 ? tile.width : corner.width, high == 1 ? tile.height : corner.height})
          .show(framePicture(high, wide));
    }
}
