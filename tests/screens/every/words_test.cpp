// All texts on screens are readable: they don't overlap, even if an operator's names are twice as long as ours.
#include "operators_tables.h"
#include "places.h"
#include "screens/kit/item_icon.h"
#include "tour.h"

namespace {

constexpr int shares = 4;  // parts that run in parallel

struct Line {
  std::string text;
  Rect place;
  const Node* icon;  // the icon on which they are written, if any
};

struct WithTables {
  explicit WithTables(Tables kind) : tables(kind) {}
  const OperatorsTables tables;
};

class EveryWord : WithTables, public Tour, public testing::WithParamInterface<std::tuple<Tables, int>> {
 protected:
  EveryWord() : WithTables(std::get<Tables>(GetParam())) {}

  static void collect(const Node& node, Rect frame, const Node* icon, std::vector<Line>& found) {
    constexpr int seeThrough = 100;
    if (!node.visible() || node.opacity() < seeThrough) return;
    if (dynamic_cast<const CItemIcon*>(&node)) icon = &node;
    const Rect own = common(placeOf(node), frame);
    if (dynamic_cast<const Image*>(&node))  // the image covers what was drawn before, for example if something is locked
      std::erase_if(found, [&](const Line& words) { return common(words.place, own) == words.place; });
    if (const auto* label = dynamic_cast<const Label*>(&node);
        label && label->text().find_first_not_of(" \n") != std::string::npos)
      found.push_back({label->text(), common(placeOf(node, label->textPlace()), frame), icon});
    frame = frameBelow(node, frame);
    for (const Held<Node>& child : node.children()) collect(*child, frame, icon, found);
  }

  static std::string faults(const Node& screen) {
    constexpr float touching = 5;  // letters have some space around them
    std::vector<Line> all;
    collect(screen, {0, 0, designSize.width, designSize.height}, nullptr, all);
    std::string report;
    for (std::size_t i = 0; i < all.size(); ++i)
      for (std::size_t j = 0; j < i; ++j) {
        const Rect both = common(all[i].place, all[j].place);
        const bool isOneIcon = all[i].icon && all[i].icon == all[j].icon;
        if (both.width > touching && both.height > touching && !isOneIcon)
          report += all[i].text + " lies on " + all[j].text + "\n";
      }
    return report;
  }
};

TEST_P(EveryWord, CanBeRead) {
  const auto& all = screens();
  for (std::size_t number = std::get<int>(GetParam()); number < all.size(); number += shares) {
    SlotBase* const screen = all[number];
    backIntoTheGame();
    PushUI(screen->openSample());
    pass(1);
    if (*screen && !faults(*screen->root()).empty()) pass(3);  // something may still be moving
    EXPECT_EQ(*screen ? faults(*screen->root()) : "", "") << screen->name();
    problems.clear();
  }
}
INSTANTIATE_TEST_SUITE_P(Share, EveryWord,
                         testing::Combine(testing::Values(Tables::shipped, Tables::wordy), testing::Range(0, shares)));

}  // namespace
