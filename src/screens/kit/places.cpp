/*
 * Builds one small widget tree per place inside a host widget and keeps track of which one is
 * chosen. A tap goes to the owner's function first, and only its consent moves the mark through
 * choose(). What a cell shows comes entirely from draw(), which sets or resets each part, so that
 * a cell can be drawn again with a different look.
 */
#include "screens/kit/places.h"

#include "base/looks.h"
#include "base/widgets.h"
#include "engine/picture.h"
#include "screens/kit/item_icon.h"
#include "screens/kit/part.h"

namespace {
// These names begin with "place", so that they differ from the names of the page around them.
constexpr Tag button = "place", slot = "place item", art = "place picture", name = "place name", level = "place level",
              belongs = "place belongs", redDot = "place dot", itsFrame = "place frame", lock = "place lock",
              chosenFrame = "place chosen", ground = "place ground";
}  // namespace

std::string pictureOfPosition(int position) {
  // The icons are numbered in another order than the positions: position 3 has icon_5. The index
  // isn't checked, so it has to be from 0 to 7.
  constexpr int numbers[] = {6, 7, 8, 5, 4, 3, 2, 1};
  return "res/UIEditor/Ostrel/wangzheshenzhuang/icon_" + std::to_string(numbers[position]) + ".png";
}

Places::Places(const Widgets& page, Tag hostTag, int count, std::function<bool(int)> chosen, std::function<void()> again)
    : tapped(std::move(chosen)), again(std::move(again)) {
  const NodeRef host = page.widget(hostTag);
  for (int place = 0; place < count; ++place) {
    const Widgets& cell = *cells.emplace_back(std::make_unique<Widgets>("成长部位"));
    // The handler keeps `this`, so the object has to stay at the address where it was built.
    cell.onTap(button, [this, place] {
      if (place == current) return this->again ? this->again() : void();
      if (tapped(place)) choose(place);
    });
    addPart(host, cell);
  }
  // The first place starts out chosen without a call of the owner's function.
  choose(0);
}

void Places::draw(int place, const PlaceLook& look) const {
  const Widgets& cell = *cells[place];
  cell.root().setVisible(!look.name.empty());
  CItemIcon& icon = iconIn(cell.widget(slot));
  icon.setVisible(look.item.has_value());
  icon.setTouchable(false);
  if (look.item) icon.setItemDataByCItem(*look.item);
  icon.setNumber();
  cell.showIf(!look.item, art);
  if (!look.item) cell.picture(art, look.picture);
  cell.write(name, look.name);
  cell.write(level, look.level);
  cell.showIf(!look.level.empty(), ground);
  // The hint at what belongs here is only for an empty place; an item replaces it.
  cell.write(belongs, look.item ? "" : look.belongs);
  cell.showIf(look.dot, redDot);
  cell.showIf(look.locked, lock);
  cell.showIf(!look.frame.empty(), itsFrame);
  cell.picture(itsFrame, look.frame);
  // The grey has to be taken off explicitly, or it would remain from an earlier look.
  if (look.grey) FUN_Shader_HD(cell.widget(button));
  else FUN_Shader_Close(cell.widget(button));
}

void Places::markWith(const std::string& picture) const {
  const std::string path = "res/UIEditor/Ostrel/" + picture + ".png";
  for (const auto& cell : cells) {
    // If the picture doesn't exist, the mark from the layout stays and blinks all the same.
    if (findPicture(path)) cell->picture(chosenFrame, path);
    g_CommonBlink(cell->widget(chosenFrame));
  }
}

Node& Places::cell(int place) const { return cells[place]->root(); }

void Places::put(int place, Vec2 middle) const {
  Node& cell = this->cell(place);
  // setCorner wants the lower left corner: a cell 80 wide with its middle at 100 starts at 60.
  cell.setCorner(middle.x - cell.size().width / 2, middle.y - cell.size().height / 2);
}

// With -1 no index matches, so all marks go out, and the next tap on any place counts as a new
// choice.
void Places::choose(int place) {
  current = place;
  for (int i = 0; i < static_cast<int>(cells.size()); ++i) cells[i]->showIf(i == place, chosenFrame);
}
