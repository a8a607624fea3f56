// For buttons whose words say what a tap does. After a change, taps are ignored for a moment, since the player may have read the
// old words.
#pragma once
#include <string>
#include <string_view>

#include "base/widgets.h"
#include "engine/label.h"
#include "engine/sight.h"

inline void writeOnButton(const Widgets& page, Tag button, Tag words, std::string_view markup) {
  const Ref<Label> label = page.widget<Label>(words);
  const std::string before = label->text();
  label->write(markup);
  if (label->text() == before) return;
  // The first words appear together with the page.
  (before.empty() ? comesIntoSight : restsAfterTap)(*page.widget(button));
}
