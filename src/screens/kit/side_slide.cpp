/*
 * Shifts a panel by its width plus the covered edge. Sliding in first jumps out and then eases
 * back, so the panel must already stand at its final place.
 */
#include "screens/kit/side_slide.h"

#include "engine/action.h"
#include "engine/stage.h"

namespace {

float way(const Node& panel) { return panel.size().width + coveredEnd; }
Action slide(float way) { return moveBy(0.6f, {way, 0}).ease(Ease::exponentialOut); }

}  // namespace

void slideInFromLeft(Node& panel) {
  panel.moveBy(-way(panel), 0);
  panel.run(slide(way(panel)));
}

void slideOutToLeft(Node& panel, std::function<void()> afterwards) {
  panel.run(sequence({slide(-way(panel)), call(std::move(afterwards))}));
}
