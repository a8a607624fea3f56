/*
 * Keeps a number within limits while two buttons and a slider change it. The upper limit starts at
 * 0, so nothing can be chosen before the first offer. Touches end in choose and placeKnob, and the
 * handler is called only for a number that differs from the last. Dialog and form are held by
 * reference and must outlive the chooser.
 */
#include "screens/kit/count_chooser.h"

#include <algorithm>
#include <cmath>

CountChooser::CountChooser(const Widgets& dialog, const CountForm& form, std::function<void(int)> changed)
    : dialog(dialog), form(form), changed(std::move(changed)) {
  dialog.widget(form.fill)->setAnchorInPlace({0, 0.5f});
  dialog.widget(form.knob)->onTouch([this](Node&, const Touch& touch) { drag(touch); });
  for (const auto& [button, direction] : {std::pair(form.minus, -1), std::pair(form.plus, 1)})
    dialog.widget(button)->onTouch([this, direction](Node&, const Touch& touch) { press(direction, touch.phase); });
}

void CountChooser::offer(int available, int count) {
  most = std::max(available, 0);
  // least() sinks to 0 together with the limit, so the bounds can't cross.
  choose(std::clamp(count, least(), most));
  placeKnob(most > 0 ? static_cast<float>(chosen) / most : 0);
}

void CountChooser::choose(int count) {
  chosen = count;
  dialog.grey(form.minus, chosen <= form.least);
  dialog.grey(form.plus, chosen >= most);
}

void CountChooser::placeKnob(float share) {
  const Size track = dialog.widget(form.track)->size();
  dialog.widget(form.knob)->setPosition(track.width * share, track.height / 2);
  const Ref<Image> fill = dialog.widget<Image>(form.fill);
  if (form.cutFill) fill->showLeft(fill->size().width * share);
  else fill->setScale(share, 1);
}

void CountChooser::drag(const Touch& touch) {
  if (touch.phase != Phase::moved || most < 1) return;
  const Ref<Node> track = dialog.widget(form.track);
  const float share = track->ownPoint(touch.point).x / track->size().width;
  if (form.onTrackOnly && (share < 0 || share > 1)) return;
  const float reached = std::clamp(share, 0.f, 1.f);
  // With a limit of 10 and the finger at 0.37 this gives 3, or 4 with `nearest`.
  const int count = std::max(least(), static_cast<int>(std::floor(reached * most + (form.nearest ? 0.5f : 0))));
  placeKnob(form.snaps ? static_cast<float>(count) / most : reached);
  if (count == chosen) return;
  choose(count);
  changed(count);
}

void CountChooser::press(int direction, Phase phase) {
  constexpr double beforeRepeating = 0.6, betweenSteps = 0.1;
  constexpr int stepHeld = 10;
  if (phase == Phase::moved) return;
  // Lifting the finger drops the timer and so ends the counting.
  held = {};
  if (phase == Phase::ended) step(direction);
  if (phase == Phase::began)
    held = after(beforeRepeating,
                 [this, direction] { held = every(betweenSteps, [this, direction] { return step(direction * stepHeld); }); });
}

// Returns false at the end of the range.
bool CountChooser::step(int change) {
  // From 95 of 99, a held plus reaches 99; the next step returns false, which ends the repetition.
  const int count = std::clamp(chosen + change, least(), most);
  if (count == chosen) return false;
  offer(most, count);
  changed(count);
  return true;
}
