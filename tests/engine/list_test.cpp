/*
 * Tests a List both with rows that it builds itself and with rows that are added by hand. For the
 * first kind, Entries supplies the rows and counts how often they are built, filled and tapped,
 * and entryAt() tells which entry a player would see at a point. Rows are reused for other entries
 * while the list scrolls, so several tests change the list in the middle of a touch or of filling
 * a row. Coordinates grow upwards, so the first row of a vertical list lies just below
 * place.top().
 */
#include "engine/list.h"

#include <gtest/gtest.h>

#include <set>

#include "engine/log.h"
#include "scene.h"

namespace {

constexpr Rect place{100, 100, 300, 500};  // of the list
constexpr Vec2 middle{250, 350};

// Rows that record what they show. The button of a row is as large as the row.
struct Entries {
  std::vector<int> taps;
  int built = 0, fills = 0;
  std::function<void(int)> whenFilled, whenTapped;

  struct Row : RowView {
    Row(Entries& entries, Size size) : entries(entries) {
      node = make<Node>();
      node->setSize(size);
      Node& button = node->addNew<Node>();
      button.setAnchor({0, 0});
      button.setSize(size);
      button.onTap([this] {
        // Needs "this", because the constructor's parameter of the same name hides the member and
        // isn't captured.
        if (this->entries.whenTapped) this->entries.whenTapped(shown);
        this->entries.taps.push_back(shown);  // the row still exists, whatever has happened to the list
      });
    }
    void fill(int index) override {
      shown = index;
      // Counted before the callback, which may refresh the list, fill further rows and look at
      // this number.
      ++entries.fills;
      if (entries.whenFilled) entries.whenFilled(index);
    }
    Entries& entries;
    int shown = -1;
  };

  // The rows keep a reference to these Entries, which therefore have to outlive the list's use of
  // them.
  Rows rows(int count, int perLine = 1, float gap = 0, Size size = {100, 50}) {
    return {count, [=, this] { return ++built, std::make_unique<Row>(*this, size); }, perLine, gap};
  }
};

// Returns the entry that a player sees at a point, measured from the top (or the left) of the list.
int entryAt(const List& list, Vec2 point) {
  // An entry may have no row at the moment, and a row that exists may be cut off by the frame. The
  // cast further down holds only for lists that show Entries.
  for (int index = 0; index < list.count(); ++index)
    if (const NodeRef row = list.at(index); row && row->onScreen() && !list.clipsTouch(point) && row->covers(point))
      return static_cast<Entries::Row*>(list.row(index))->shown;
  return -1;
}

TEST(List, BuildsOnlyRowsInViewAndUsesThemAgain) {
  Entries entries;
  List& list = addView<List>(stage(), place);
  list.show(entries.rows(1000, 1, 10));
  // With 60 from one row to the next, a frame of 500 can touch at most 10 rows.
  EXPECT_LE(entries.built, 10);
  EXPECT_LE(entries.fills, 10);
  std::set<int> seen;
  // The offset is greatest at the top and 0 at the end. The way of 59490 in 200 steps makes about
  // 297 a step, less than the frame, so no entry is passed over.
  const float top = list.offset();
  for (int step = 0; step <= 200; ++step) {
    list.setOffset(top * static_cast<float>(200 - step) / 200);
    for (float y = place.y + 1; y < place.top(); y += 25)
      if (const int entry = entryAt(list, {middle.x, y}); entry >= 0) seen.insert(entry);
  }
  EXPECT_EQ(seen.size(), 1000u);
  EXPECT_LE(entries.built, 10);
  tapAt({middle.x, place.y + 1});
  tapAt({middle.x, place.y + 50 + 5});  // the gap
  tapAt({middle.x, place.y + 50 + 11});
  EXPECT_EQ(entries.taps, (std::vector{999, 998}));
}

TEST(List, AFingerThatRestsTapsNoRowThatAnotherOneBringsThere) {
  Entries entries;
  List& list = addView<List>(stage(), place);
  list.show(entries.rows(1000));
  // This finger rests while another one scrolls by 550, which is 11 rows. Neither the entry that
  // it touched nor the one that has come below it may be tapped.
  touchBegan(middle, 1);
  pull({middle.x, place.y}, {0, 550});  // the row's widgets now show another entry at the same place
  pass(0.5f);
  touchEnded({middle.x, place.y + 550});
  touchEnded(middle, 1);
  EXPECT_TRUE(entries.taps.empty());
}

TEST(List, AGreyButtonInARowKeepsTheTapButLetsTheFingerScroll) {
  Entries entries;
  List& list = addView<List>(stage(), place);
  list.show(entries.rows(1000));
  int taps = 0;
  Node& button = list.at(0)->addNew<Node>();  // it lies on the row's own button
  button.setAnchor({0, 0});
  button.setSize({100, 50});
  button.onTap([&] { ++taps; });
  const Vec2 at = button.screenPoint(button.centre());
  for (const bool works : {false, true}) {
    button.setTouchable(works);
    button.setLook(works ? Look::plain : Look::grey);
    tapAt(at);
    // The grey button takes the tap without acting on it, so the count is 0 in the first round and
    // 1 in the second.
    EXPECT_EQ(taps, works);
    EXPECT_TRUE(entries.taps.empty()) << "the row is tapped beside its button";
    pass(0.5f);
  }
  button.setTouchable(false);
  button.setLook(Look::grey);
  const float before = list.offset();
  pull(at, {0, 100});
  EXPECT_NE(list.offset(), before);
}

TEST(List, RowsBesideEachOtherShareTheWidth) {
  struct Case {
    Scroll::Direction direction;
    int entry;
    Vec2 corner;  // measured from the upper left corner of the list
  };
  constexpr auto down = Scroll::Direction::vertical, right = Scroll::Direction::horizontal;
  // Two rows share the width of 300: less the gap of 20, each has 140, and a row of 100 in the
  // middle of it begins at 20 or 180. Sideways they share the height of 500: 240 each, so a row of
  // 50 begins at 95 or 355. The third entry opens the next line, after 50 + 20 or 100 + 20.
  for (const Case& wanted : {Case{down, 0, {20, 0}}, Case{down, 1, {180, 0}}, Case{down, 2, {20, 70}}, Case{right, 0, {0, 95}},
                             Case{right, 1, {0, 355}}, Case{right, 2, {120, 95}}}) {
    Entries entries;
    List& list = addView<List>(stage(), place);
    list.setDirection(wanted.direction);
    list.show(entries.rows(20, 2, 20));
    // The rows are 50 high, so this is their upper left corner. Below the top of the list y is
    // negative, which is why its sign is turned for the comparison.
    const Vec2 corner = list.at(wanted.entry)->screenPoint({0, 50}) - Vec2{place.x, place.top()};
    EXPECT_EQ(corner.x, wanted.corner.x) << wanted.entry;
    EXPECT_EQ(-corner.y, wanted.corner.y) << wanted.entry;
    list.remove();
  }
}

TEST(List, NewDataKeepRowsAndPlace) {
  Entries entries;
  List& list = addView<List>(stage(), place);
  list.show(entries.rows(100));
  list.toRow(50);
  ASSERT_EQ(entryAt(list, middle), 50);
  const RowView* const before = list.row(50);
  // From here on only the refresh counts, which has to fill at least the 10 rows in view again.
  entries.fills = 0;
  touchBegan(list.at(50)->screenPoint({1, 1}));
  list.refresh(200);
  touchEnded(list.at(50)->screenPoint({1, 1}));
  EXPECT_EQ(entries.taps, std::vector{50});  // the finger still belongs to the button that it has touched
  EXPECT_EQ(entryAt(list, middle), 50);
  EXPECT_EQ(list.row(50), before);
  EXPECT_GE(entries.fills, 10);
  list.refresh(20);  // the list moves to its new end
  EXPECT_EQ(entryAt(list, {middle.x, place.y + 1}), 19);
  list.refresh(3);  // a list that fits into its frame begins at the top
  EXPECT_EQ(entryAt(list, {middle.x, place.top() - 1}), 0);
  // Three rows of 50 end 150 below the top, so nothing is left at 151.
  EXPECT_EQ(entryAt(list, {middle.x, place.top() - 151}), -1);
  list.refresh(0);
  EXPECT_EQ(entryAt(list, {middle.x, place.top() - 1}), -1);
  list.refresh(1);
  EXPECT_EQ(entryAt(list, {middle.x, place.top() - 1}), 0);
}

TEST(List, AViewThatGrowsShowsNothingPastTheEnd) {
  Entries entries;
  // One list works out its length from equal rows, the other from the rows that were appended.
  // Both have to move when their frame grows at the end.
  List& equal = addView<List>(stage(), place);
  equal.show(entries.rows(20));
  List& placed = addView<List>(stage(), place);
  for (int row = 0; row < 20; ++row) placed.append(entries.rows(1).build()->node);
  for (List* list : {&equal, &placed}) {
    list->toEnd();
    list->setSize({place.width, place.height + 100});
    EXPECT_TRUE(list->atEnd());
    EXPECT_EQ(list->offset(), 0);
  }
}

TEST(List, FillingARowMayChangeTheListOrCloseIt) {
  Entries entries, others;
  NodeRef page = stage().addNew<Node>();
  Ref<List> list = addView<List>(*page, place);

  entries.whenFilled = [&](int index) {
    // Runs while the list is still filling its rows. The limit on the fills ends the cycle, since
    // the refresh fills row 3 again.
    if (index == 3 && entries.fills < 10) list->refresh(5);  // fewer rows than before
  };
  list->show(entries.rows(100));
  EXPECT_EQ(list->count(), 5);
  for (int index = 0; index < 5; ++index) EXPECT_TRUE(list->row(index)) << index;

  // Replaces the rows by those of other Entries during the refresh, which then mustn't go on with
  // the old ones.
  entries.whenFilled = [&](int) { list->show(others.rows(7)); };
  list->refresh(100);
  EXPECT_EQ(list->count(), 7);
  EXPECT_EQ(others.fills, 7);

  // Removes the page and the list with it while show() is still running.
  entries.whenFilled = [&](int) { page->remove(); };
  list->show(entries.rows(100));
  EXPECT_FALSE(list);
}

TEST(List, RowsThatAlwaysChangeTheListAreReportedAndDontHang) {
  std::string problems;
  watchLog([&](Severity, const std::string& line) { problems += line; });
  Entries entries;
  List& list = addView<List>(stage(), place);
  // Each fill asks for another refresh, which fills again. That show() returns at all is half of
  // the test.
  entries.whenFilled = [&](int) { list.refresh(100); };
  list.show(entries.rows(100));
  EXPECT_NE(problems, "");
}

TEST(List, TappedRowOutlivesTheListThatItRebuilds) {
  Entries entries;
  Ref<List> list = addView<List>(stage(), place);
  // The first tap replaces the rows and the second removes the list, both from inside the handler
  // of a row that still has to note its tap.
  entries.whenTapped = [&](int index) {
    if (index == 0) list->show(entries.rows(5));
    else list->remove();
  };
  list->show(entries.rows(10));
  tapAt({middle.x, place.top() - 1});
  tapAt({middle.x, place.top() - 51});
  EXPECT_EQ(entries.taps, (std::vector{0, 1}));
  EXPECT_FALSE(list);
  pass(0.1f);
}

// --- Rows added by hand

Held<Node> box(float height, int tag = 0) {
  Held<Node> node = make<Node>();
  node->setSize({200, height});
  node->tag = tag;
  return node;
}

// Measures downwards from the top of the frame to the upper edge of the row.
float topOf(const List& list, int index) {
  const Node& row = *list.at(index);
  return place.top() - row.screenPoint({0, row.size().height}).y;
}

TEST(List, RowsOfAnySizeHangBelowEachOther) {
  List& list = addView<List>(stage(), place);
  list.setGap(5);
  for (int index = 0; index < 4; ++index) list.append(box(20 + 10 * index, index));
  list.insert(box(100, 9), 1);
  EXPECT_EQ(list.at(1)->tag, 9);
  EXPECT_EQ(topOf(list, 1), 25);
  // The heights are now 20, 100, 30, 40 and 50. The last row begins after the first four and their
  // gaps of 5.
  EXPECT_EQ(topOf(list, 4), 25 + 105 + 35 + 45);
  list.at(1)->setVisible(false);
  list.at(2)->setSize({200, 60});
  // Even a frame that takes no time puts the rows in order again. The hidden row loses its room
  // and its gap, but keeps its index.
  passFrame(0);
  EXPECT_EQ(topOf(list, 4), 25 + 65 + 45);
  list.removeAt(0);
  EXPECT_EQ(topOf(list, 3), 65 + 45);
  // There is no gap after the last row.
  EXPECT_EQ(list.content().size().height, 65 + 45 + 50);
  list.clear();
  EXPECT_EQ(list.count(), 0);
}

TEST(List, OnlyRowsInViewAreDrawnAndTouched) {
  List& list = addView<List>(stage(), place);
  int taps = 0;
  for (int index = 0; index < 1000; ++index) {
    const Held<Node> row = box(50, index);
    row->onTap([&] { ++taps; });
    list.append(row);
    list.toEnd();  // the list knows its length at once
    EXPECT_TRUE(row->onScreen());
  }
  const auto drawn = [&] {
    int count = 0;
    for (int index = 0; index < 1000; ++index) count += list.at(index)->onScreen();
    return count;
  };
  // Ten rows fill the frame, and the limit leaves a little room for those at its edges.
  EXPECT_LE(drawn(), 12);
  EXPECT_TRUE(list.find(0)) << "a row out of view is still there";
  list.toStart();
  EXPECT_LE(drawn(), 12);
  EXPECT_TRUE(list.at(0)->onScreen());
  // This tap is the one that counts. The next one falls below the frame and must not reach a row
  // there.
  list.at(1)->tap();
  tapAt({place.x + 10, place.y - 10});  // where the eleventh row would be, below the frame
  EXPECT_EQ(taps, 1);
}

TEST(List, CopyShowsTheSame) {
  Entries entries;
  List& list = addView<List>(stage(), place);
  list.show(entries.rows(100));
  list.toRow(50);
  // The copy has to take over the place in the list as well as the source of its rows.
  Node& copy = stage().add(list.clone());
  EXPECT_EQ(entryAt(dynamic_cast<List&>(copy), middle), 50);
  list.clear();
  list.append(box(20, 7));
  // Rows that were appended are copied too, and are found by their tags.
  EXPECT_TRUE(list.clone()->find(7));
}

}  // namespace
