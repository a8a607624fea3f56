/*
 * Draws progress as beads in a row or a ring. Both forms only work out the positions and the
 * length of their line; showBeadsAt() then limits the number of beads, reuses or creates them and
 * sets their look. The beads are kept in a child node found by its name, which beadOf() uses too,
 * so beads must have been shown in a place before one is asked for.
 */
#include "screens/kit/level_beads.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "base/colours.h"
#include "engine/action.h"
#include "engine/label.h"
#include "screens/kit/glow.h"

namespace {

// Returns a node with this many beads. They are reused with each drawing, so that effects on them continue.
NodeRef beadsIn(NodeRef place, int count) {
  NodeRef beads = place->childNamed("beads");
  if (beads && std::cmp_equal(beads->children().size(), count)) return beads;
  if (beads) beads->remove();
  beads = place->addNew<Node>();
  beads->name = "beads";
  for (int i = 0; i < count; ++i) beads->addNew<Image>();
  return beads;
}

// How many beads fit. `side` is 0 if the layout lacks the bead.
int roomFor(float length, float side) { return side > 0 ? std::max(0, static_cast<int>(length / side)) : 0; }

// Shows beads on a line of this length. `where` returns the position for a share of the line.
int showBeadsAt(NodeRef place, int count, int reached, float length, const std::function<Vec2(float)>& where, float side,
                Colour shine, const OfBead& clip, float clipScale, const OfBead& number = {}) {
  if (const int room = roomFor(length, side); count > room) {
    // The share is rounded down, so the beads are all lit only when every level is reached: 12 of
    // 25 levels with room for 10 beads light 120 / 25 = 4. This must come before `count` changes.
    reached = reached * room / count;
    count = room;
  }
  beadsIn(place, count);
  for (int i = 0; i < count; ++i) {
    Image& bead = *beadOf(place, i);
    // A reused bead may have been stopped in the middle of its blinking, at a scale above 1.
    bead.stopActions();
    bead.setScale(1);
    bead.setOpacity(255);
    bead.wear(i < reached ? "bead.on" : "bead.off");
    bead.setTint(i < reached ? shine : Colour{255, 255, 255, 255});
    bead.setSize({side, side});
    // The share stays below 1, so in a ring the last bead doesn't land on the first.
    bead.setPosition(where(static_cast<float>(i) / static_cast<float>(count)));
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
    if (clip) showGlow(bead, clip(i), {.scale = clipScale});
    // With all levels reached, no bead blinks.
    if (i == reached) bead.run(repeated(sequence({scaleTo(0.6f, 1.25f), scaleTo(0.6f, 1)}), forEver));
  }
  return reached;
}

}  // namespace

Ref<Image> beadOf(NodeRef place, int bead) {
  const NodeRef beads = place->childNamed("beads");
  // The index counts beads, not levels. The number that showBeadRow() returns leads to the
  // blinking bead, or to the last one if all are lit.
  return dynamic_cast<Image*>(beads->childAt(std::min<std::size_t>(bead, beads->children().size() - 1)).get());
}

int showBeadRow(NodeRef row, int count, int reached, Colour shine, const OfBead& clip) {
  const float length = row->size().width, side = row->size().height;
  constexpr float widthOfClips = 84;
  // Half the distance between beads, which centres the row: 5 beads on a length of 400 stand at
  // 40, 120, 200, 280 and 360. The clamp uses the same limit as showBeadsAt() and avoids a
  // division by zero.
  const float half = length / static_cast<float>(std::clamp(count, 1, std::max(1, roomFor(length, side)))) / 2;
  return showBeadsAt(
      row, count, reached, length, [=](float share) { return Vec2{length * share + half, row->centre().y}; }, side, shine, clip,
      side / widthOfClips);
}

void showBeads(NodeRef around, int count, int reached, const OfBead& number, const OfBead& clip) {
  constexpr float round = 2 * std::numbers::pi_v<float>, margin = 28;
  const Vec2 middle = around->centre(), radius = middle - Vec2{margin, margin};
  showBeadsAt(
      around, count, reached, round * std::min(radius.x, radius.y),
      [=](float share) { return middle + Vec2{std::sin(round * share) * radius.x, std::cos(round * share) * radius.y}; }, 48,
      {255, 255, 255, 255}, clip, 1, number);
}
