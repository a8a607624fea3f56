/*
 * Moves item icons from given positions to a target, above all screens. The public functions
 * differ in the movement and pass it to fly() as a function that builds the action for one icon.
 * All icons share one layer that is removed after a fixed time, so this time must cover the last
 * icon's whole movement.
 */
#include "base/screen_stack.h"
#include "engine/action.h"
#include "engine/stage.h"
#include "screens/bag.h"
#include "screens/kit/item_icon.h"

namespace {

// Lets the icons fly in a layer above all screens, which is removed after `seconds`.
template <class Flight>
void fly(const std::vector<FlyItemEntry>& items, bool blockTouch, float seconds, Flight flight) {
  // Without icons no layer is made, so touches aren't blocked for nothing.
  if (items.empty()) return;
  Node& layer = G_MsgLayer().addNew<Node>();
  layer.name = "flying items";
  layer.coverScreen();
  layer.setTouchable(blockTouch);
  for (std::size_t i = 0; i < items.size(); ++i) {
    const FlyItemEntry& item = items[i];
    CItemIcon& icon = layer.addNew<CItemIcon>();
    icon.setItemData(item.nID, item.nNum);
    icon.setTouchable(false);
    icon.setScale(item.fScale);
    icon.setPosition(layer.ownPoint({item.nPosX, item.nPosY}));
    icon.run(flight(static_cast<int>(i), item));
  }
  // The lambda refers to the node itself and not to a local variable, so it still works after this
  // function has returned.
  layer.run(sequence({wait(seconds), call([&layer] { layer.remove(); })}));
}

}  // namespace

void g_ItemFlyToBag(const std::vector<FlyItemEntry>& items, float seconds) {
  g_ItemFlyTarPos(items, {420, visibleArea().y}, seconds);
}
void g_ItemFlyTarPos(const std::vector<FlyItemEntry>& items, Vec2 target, float seconds, bool blockTouch) {
  fly(items, blockTouch, seconds, [=](int, const FlyItemEntry&) { return moveTo(seconds, target); });
}
float g_ItemFlyTarPosEx(const std::vector<FlyItemEntry>& items, Vec2 target, bool blockTouch) {
  constexpr float apart = 0.1f, flight = 0.1f, fade = 0.3f;
  // The last of n icons starts after 0.1 * (n - 1) seconds, flies for 0.1 and fades for 0.3. With
  // 5 icons that is 0.4 + 0.1 + 0.3 = 0.8 seconds, the same as 0.1 * 5 + 0.3.
  const float seconds = apart * static_cast<float>(items.size()) + fade;
  fly(items, blockTouch, seconds, [=](int index, const FlyItemEntry& item) {
    return sequence({wait(apart * static_cast<float>(index)),
                     together({moveTo(flight, target), scaleTo(flight, item.fScale / 2)}), fadeOut(fade)});
  });
  return seconds;
}
