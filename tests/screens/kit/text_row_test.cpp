// Rows whose height depends on their texts.
#include "screens/kit/text_row.h"

#include "client.h"

namespace {

TEST_F(Client, ALongTextMakesItsRowHigher) {
  for (const char* layout : {"符印效果", "王者锻造3", "聊天1"}) {
    // The height for a single character is the measure for the nine lines below.
    const float least = textRow(layout, "短")->size().height;
    std::string lines = "第一行";
    for (int line = 0; line < 8; ++line) lines += "\n下一行";
    const Held<Node> row = textRow(layout, lines);
    const Ref<Label> words = row->find<Label>("words");
    EXPECT_GT(row->size().height, least) << layout;
    EXPECT_GE(words->size().height, words->textSize().height) << layout << ": nothing is cut off";
    // The position is the label's upper edge, counted from the row's bottom: it may not exceed the
    // row, and the lower edge may not fall below 0.
    EXPECT_LE(words->position().y, row->size().height) << layout;
    EXPECT_GE(words->position().y - words->size().height, 0) << layout;
  }
}

}  // namespace
