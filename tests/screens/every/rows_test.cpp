// A list uses its rows again for other entries while it scrolls.
#include "client.h"
#include "engine/list.h"

namespace {

// Gathers depth first the lists whose rows have a builder. filledWith() calls that builder, so a
// list without one can't be compared.
void collect(Node& node, std::vector<Ref<List>>& lists) {
  if (auto* list = dynamic_cast<List*>(&node); list && list->rows().build) lists.emplace_back(*list);
  for (const Held<Node>& child : node.children()) collect(*child, lists);
}

// Writes everything that the player can see of a node.
void tell(const Node& node, std::ostream& out) {
  // A hidden or fully transparent node is left out with all its children, so remains of an earlier
  // entry count only where the player could see them.
  if (!node.visible() || !node.opacity()) return;
  const Colour tint = node.tint();
  out << '\n'
      << node.tag << ' ' << node.word << ": " << node.size().width << 'x' << node.size().height << " at " << node.position().x
      << ',' << node.position().y << " look " << static_cast<int>(node.look()) << " tint " << int(tint.r) << ',' << int(tint.g)
      << ',' << int(tint.b) << (node.enabled() && node.touchable() ? " can be tapped " : " ");
  if (const auto* label = dynamic_cast<const Label*>(&node)) out << label->text();
  if (const auto* image = dynamic_cast<const Image*>(&node)) out << image->path();
  for (const Held<Node>& child : node.children()) tell(*child, out);
}
// Builds a new row, fills it with the entries in turn and describes what it shows after the last.
// So {1, 3} must give the same text as {3}.
std::string filledWith(const std::vector<int>& entries, const Rows& rows) {
  const std::unique_ptr<RowView> row = rows.build();
  for (const int entry : entries) row->fill(entry);
  std::ostringstream out;
  tell(*row->node, out);
  return out.str();
}

TEST_F(Client, ARowBearsNoTraceOfWhatItHasShownBefore) {
  constexpr int compared = 5;
  enterPracticeWorld();
  int rows = 0;
  for (SlotBase* screen : screens()) {
    if (screen->name() == "CkeckAgain") continue;  // it leads to another server
    PushUI(screen->openSample());
    pass(0.1f);
    std::vector<Ref<List>> lists;
    if (*screen) collect(*screen->root(), lists);
    for (const Ref<List>& list : lists) {
      const Rows all = list->rows();
      const int count = std::min(all.count, compared);
      for (int entry = 0; entry < count; ++entry) {
        const std::string alone = filledWith({entry}, all);
        // `before` also takes the value of `entry`, which checks that filling a row twice with the
        // same entry changes nothing. A list with five or more entries gives 25 comparisons.
        for (int before = 0; before < count; ++before, ++rows)
          EXPECT_EQ(filledWith({before, entry}, all), alone)
              << screen->name() << ", " << list->name << ": entry " << entry << " after " << before;
      }
    }
    for (SlotBase* open : screens())
      if (open->root()->parent() != &G_HudLayer()) open->close();
  }
  // Without this, the test would pass even if no list had any entries. It takes at least 41 lists
  // of five entries to get beyond 1000.
  EXPECT_GT(rows, 1000);
}

}  // namespace
