// For buttons whose words say what a tap does. When the words change, a tap on its way still means the old ones.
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
  // Its first words are as new as the page that opens with them.
  (before.empty() ? comesIntoSight : restsAfterTap)(*page.widget(button));
}
