/*
 * Loads a row's layout, writes the text into it and then sizes the row, its ground and the words
 * to the measured text.
 */
#include "screens/kit/text_row.h"

#include <algorithm>
#include <cmath>

#include "base/layout.h"
#include "engine/label.h"

Held<Node> textRow(const char* layout, std::string_view markup) {
  constexpr float margin = 10;
  const Held<Node> row = LoadUI(layout);
  const Ref<Label> words = row->find<Label>("words");
  words->setShrinkToFit(false);  // all rows have the same font size
  words->write(markup);
  const float text = std::ceil(words->textSize().height);
  const Size size{row->size().width, std::max(row->size().height, text + 2 * margin)};
  row->setSize(size);
  row->find("ground")->setSize(size);
  row->find("ground")->setPosition(row->centre());
  words->setSize({words->size().width, text});
  // In a row 60 high, text 30 high gets y 45 and hangs down to 15.
  words->setPosition(words->position().x, (size.height + text) / 2);
  return row;
}
