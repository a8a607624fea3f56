#include "screens/kit/level_beads.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "base/colours.h"
#include "engine/action.h"
#include "engine/label.h"
#include "screens/kit/glow.h"

namespace {

// As many beads as are wanted. They stay from one look to the next, with what plays on them.
NodeRef beadsIn(NodeRef place, int count) {
  NodeRef beads = place->childNamed("beads");
  if (beads && std::cmp_equal(beads->children().size(), count)) return beads;
  if (beads) beads->remove();
  beads = place->addNew<Node>();
  beads->name = "beads";
  for (int i = 0; i < count; ++i) beads->addNew<Image>();
  return beads;
}

// Beads of which some shine; the next one beckons.
void showBeadsAt(NodeRef place, int count, int reached, const std::function<Vec2(int)>& where, float side,
                 Colour shine, const OfBead& clip, const OfBead& number = {}) {
  constexpr int most = 60;  // whatever a table says: more have no room anywhere
  count = std::min(count, most);
  beadsIn(place, count);
  for (int i = 0; i < count; ++i) {
    Image& bead = *beadOf(place, i);
    bead.stopActions();
    bead.setScale(1);
    bead.setOpacity(255);
    bead.wear(i < reached ? "bead.on" : "bead.off");
    bead.setTint(i < reached ? shine : Colour{255, 255, 255, 255});
    bead.setSize({side, side});
    bead.setPosition(where(i));
    if (number) {
      Ref<Label> label(dynamic_cast<Label*>(bead.childNamed("number").get()));
      if (!label) label = bead.addNew<Label>();
      label->name = "number";
      label->setSize(bead.size());
      label->setAlign(Align::centre);
      label->setVertical(Align::centre);
      label->setPosition({0, side});
      constexpr std::string_view onLight = "60-26-8-255";
      label->write(markup(20, i < reached ? onLight : COLOR_RICH::White, std::to_string(number(i))));
    }
    constexpr float usual = 48;
    if (clip) showGlow(bead, clip(i), {.scale = side / usual});
    if (i == reached) bead.run(repeated(sequence({scaleTo(0.6f, 1.25f), scaleTo(0.6f, 1)}), forEver));
  }
}

}  // namespace

Ref<Image> beadOf(NodeRef place, int bead) {
  return dynamic_cast<Image*>(place->childNamed("beads")->childAt(bead).get());
}

void showBeadRow(NodeRef row, int count, int reached, Colour shine, const OfBead& clip) {
  const float room = row->size().width / static_cast<float>(count);
  showBeadsAt(
      row, count, reached,
      [=](int i) {
        return Vec2{room * (static_cast<float>(i) + 0.5f), row->centre().y};
      },
      row->size().height, shine, clip);
}

void showBeads(NodeRef around, int count, int reached, const OfBead& number, const OfBead& clip) {
  const Vec2 middle = around->centre();
  showBeadsAt(
      around, count, reached,
      [=](int i) {
        constexpr float room = 28;
        const float angle = 2 * std::numbers::pi_v<float> * static_cast<float>(i) / static_cast<float>(count);
        return middle + Vec2{std::sin(angle) * (middle.x - room), std::cos(angle) * (middle.y - room)};
      },
      48, {255, 255, 255, 255}, clip, number);
}
