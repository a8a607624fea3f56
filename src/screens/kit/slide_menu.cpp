/*
 * Shows the offered features as buttons on a sliding panel, and checks every second whether
 * buttons or red dots have changed. A change builds the whole panel anew and sets `way`, the
 * signed distance of the slide, which opening and closing both use. A tapped feature closes the
 * menu at once, whereas a tap beside the buttons slides it back first.
 */
#include "screens/kit/slide_menu.h"

#include <algorithm>

#include "base/red_dots.h"
#include "engine/action.h"
#include "engine/stage.h"
#include "screens/kit/menu_view.h"
#include "screens/sieges.h"
#include "state/dragon_ridge.h"
#include "state/function_gate.h"

namespace {

constexpr Tag arrow = "arrow";

Action slide(float way) { return moveBy(0.3f, {0, way}).ease(Ease::exponentialOut); }

}  // namespace

SlideMenu::SlideMenu(std::span<const MenuFeature> features, NodeRef opener, Place place)
    : Page("滑出菜单"), all(features), place(place) {
  // Has to come first, since it creates the panel and sets `way`. For a panel 200 high with its
  // anchor at the top, `way` is -200: the panel jumps up by 200 and then slides down.
  update();
  panel->moveBy(0, -way);
  panel->run(slide(way));
  every(1, [this] { update(); });  // not all changes of the features raise an event

  if (place.anchor.y == 0)
    for (const Tag part : {Tag("window"), arrow})
      widget(part)->keepTo(Node::Edge::none, Node::Edge::low);  // above the bottom bar
  widget(arrow)->setRotation(way < 0 ? 180 : 0);
  widget(arrow)->setPosition(opener->screenPoint(opener->centre()).x, place.arrow);
  onTap("elsewhere", [this] { slideBack(); });
  // The other phases clear the flag, so that update() may change the buttons again.
  watchTouches(root(), [this](const Touch& touch) { isTouched = touch.phase == Phase::began || touch.phase == Phase::moved; });
}

void SlideMenu::update() {
  std::vector<std::pair<const MenuFeature*, bool>> now;
  for (const MenuFeature& feature : all)
    if (isOffered(feature)) now.emplace_back(&feature, hasRedDot(feature.redDot));
  // The first call builds a panel even if nothing is offered, since the slide needs one. Later,
  // equal contents, a finger on the menu or a disabled root keep the old one.
  if ((panel && now == offered) || isTouched || !root().enabled()) return;
  offered = std::move(now);

  std::vector<MenuEntry> entries;
  for (const auto& [feature, waits] : offered)
    entries.push_back(
        {feature->picture, [this, feature] { tapped(*feature); }, waits ? redDot : "", feature->function, feature->tag});
  const Held<MenuView> menu = make<MenuView>();
  menu->InitBtn(entries);

  const Size size = menu->size();
  const Ref<Node> frame = widget("window");
  frame->setSize(size);
  frame->setAnchor(place.anchor);
  constexpr std::size_t whole = 5;  // buttons in a full row
  // Four buttons are moved by `aside`, five are not.
  frame->setPosition(place.at + Vec2{entries.size() < whole ? place.aside : 0, 0});
  menu->setAnchor({0, 0});
  way = place.anchor.y == 1 ? -size.height : size.height;
  if (panel) panel->remove();
  panel = frame->add(menu);
  panel->onTap([this] { slideBack(); });  // a tap on the panel beside the buttons
  panel->setPressZoom(0);
}

void SlideMenu::tapped(const MenuFeature& feature) {
  play(feature.sound);
  const InCamp inCamp = feature.refused == MenuFeature::inSiegeOutsideCamps ? InCamp::free : InCamp::locked;
  // A refused tap returns before close(), so the menu stays open.
  if (feature.refused != MenuFeature::never && siegeForbids(inCamp)) return;
  if (feature.refused == MenuFeature::inSiegeAndOnRidge && isOnDragonRidge()) return PushMsg("魔龙岭中无法进行该操作");
  close();
  if (feature.open) feature.open();
  else FunctionOpen.OpenPanelByFunctionId(feature.function);
}

void SlideMenu::slideBack() {
  // Also keeps update() from replacing the panel while it slides away.
  root().setEnabled(false);
  hide({arrow});
  panel->run(sequence({slide(-way), call([this] { close(); })}));
}

bool isOffered(const MenuFeature& feature) {
  return feature.isThere ? feature.isThere() : FunctionOpen.GetbOpenByFunctionId(feature.function);
}

bool hasRedDot(std::span<const MenuFeature> features) {
  // Features that aren't offered don't count, so a hidden button can't light the dot of the whole
  // menu.
  return std::ranges::any_of(features,
                             [](const MenuFeature& feature) { return isOffered(feature) && hasRedDot(feature.redDot); });
}
