/*
 * Lays rows out along a scrolling view in one of two ways, chosen by whether equal.build is set.
 * Equal rows are built in small numbers and refilled as the view moves, while rows added by hand
 * sit in cells that are shown and hidden. Both ways end their placing in extend(), which sets the
 * content's size, and moved() then brings the rows in view up to date. Starts and ways are
 * distances from the content's start.
 */
#include "engine/list.h"

#include <algorithm>

#include "engine/log.h"
#include "engine/sight.h"
#include "engine/stage.h"

struct List::Built {
  std::unique_ptr<RowView> view;
  int index = -1;  // of the entry that the row shows
};

// Holds a row that was added by hand, and hides it while it is out of view.
struct List::Cell : Node {
  explicit Cell(List& list) : list(list) {}
  // A row that changes its size reports here, and the list places its rows again later. While
  // insert() fills a new cell, the cell has no parent yet and asks for nothing.
  void contentChanged() override {
    if (parent()) list.arrangeSoon();
  }
  List& list;
};

struct List::Placed {
  Held<Node> cell;
  float start = 0, length = 0;
  float end() const { return start + length; }
  Node* row() const { return cell->children().empty() ? nullptr : cell->children().front().get(); }
};

List::List() { newSheet(); }
List::~List() { dropBuilt(); }

void List::newSheet() {
  content().removeChildren();
  sheet = &content().addNew<Node>();
  sheet->setAnchor({0, 0});
}

int List::count() const { return equal.build ? equal.count : static_cast<int>(placed.size()); }

void List::clear() {
  dropBuilt();
  // The gap outlasts the rows, so setGap() may come before the first row.
  equal = {.build = nullptr, .gap = equal.gap};
  placed.clear();
  shown = {};
  sheet->removeChildren();
  extend(0);
}

// y grows upwards but rows are counted downwards from the sheet's origin: a row 40 high at start
// 100 gets its lower corner at -140.
void List::put(Node& node, float start, float side) const {
  const float height = node.outerSize().height;
  if (vertical()) node.setCorner(side, -start - height);
  else node.setCorner(start, -side - height);
}

void List::extend(float length) {
  if (const NodeRef hint = childNamed("hint")) {  // the layout's text for an empty list
    hint->setVisible(count() == 0);
    hint->setSize(size());
    hint->setPosition(0, size().height);
  }
  // Without rows, a gap of 5 arrives here as a length of -5.
  length = std::max(0.f, length);
  sheet->setPosition(0, vertical() ? length : size().height);
  setContentSize(vertical() ? Size{size().width, length} : Size{length, size().height});
}

void List::moved() {
  if (!equal.build) return showPlaced();
  if (std::exchange(filling, true)) return;  // a row has changed the list while it was filled; the loop below sees the change
  // A row's fill() may close the page, and with it this list.
  const Held<List> alive(this);
  // The search starts anew after each fill, since fill() may have changed the count or dropped the
  // rows. The row isn't used after its fill() for the same reason.
  for (int fills = 0; const Built* row = nextMissing(); ++fills) {
    if (fills > 10000) {
      reportProblem("a list is never ready, because its rows change it whenever they are filled");
      break;
    }
    row->view->fill(row->index);
  }
  filling = false;
}

// The number of built rows depends on the view's length, so equal rows are built anew, while rows
// added by hand are only placed again.
void List::sizeChanged() {
  if (equal.build) {
    dropBuilt();
    measure();
  } else {
    placeFrom(0);
  }
  Scroll::sizeChanged();  // a longer view may now reach beyond the content's end
}

int List::rowAt(float way) const {
  if (equal.build) return static_cast<int>(way / pitch()) * equal.perLine;
  // Finds the first row that ends beyond the way, which needs ends that don't decrease along the
  // list.
  const auto found = std::partition_point(placed.begin(), placed.end(), [way](const Placed& row) { return row.end() <= way; });
  return static_cast<int>(found - placed.begin());
}

List::Range List::inView() const {
  const int line = equal.build ? equal.perLine : 1;
  const int last = rowAt(std::nextafter(way() + viewLength(), 0.f));  // a row that begins exactly at the edge isn't in view
  // With 2 rows in a line, a pitch of 50, a view of 100 and 3 entries, the last line in view
  // begins at row 2, and the end is min(3, 2 + 2) = 3. If the view is past the last row, first may
  // exceed end, and the loops over the range do nothing.
  return {std::max(0, rowAt(way())), std::min(count(), last + line)};
}

void List::toRow(int index, float seconds) {
  if (index < 0 || index >= count()) return;
  const float middle =
      equal.build ? index / equal.perLine * pitch() + along(rowSize) / 2 : placed[index].start + placed[index].length / 2;
  moveTo(middle - viewLength() / 2, seconds);
}

NodeRef List::at(int index) const {
  if (const RowView* built = row(index)) return built->node;
  return !equal.build && index >= 0 && index < count() ? placed[index].row() : nullptr;
}

// --- Equal rows

void List::show(Rows rows) {
  clear();
  equal = std::move(rows);
  // measure() divides by this.
  equal.perLine = std::max(1, equal.perLine);
  measure();
}

void List::refresh(int count) {
  // If entries have been removed, the others have moved up. A tap that was already on its way was meant for the old row.
  if (std::exchange(equal.count, count) > count) comesIntoSight(*this);
  // Index -1 marks a row as unfilled. The views are kept, and nextMissing() hands out again those
  // that are in view.
  for (Built& row : built) {
    row.index = -1;
    if (row.view) row.view->node->setVisible(false);
  }
  measure();  // places the content anew, which also fills the rows in view: moved()
}

RowView* List::row(int index) const {
  if (index < 0 || built.empty()) return nullptr;
  // With 8 built rows, entry 11 belongs in slot 3, but the slot may still show entry 3 or 19.
  const Built& row = built[index % built.size()];
  return row.index == index ? row.view.get() : nullptr;
}

void List::dropBuilt() {
  for (Built& row : built) {
    if (!row.view) continue;
    row.view->node->remove();
    // The caller may be a function of this very row, such as its fill().
    keepForNow(std::move(row.view));
  }
  built.clear();
}

// The lower limit keeps rowAt() from dividing by zero when a negative gap uses up the row's size.
float List::pitch() const { return std::max(8.f, along(rowSize) + equal.gap); }

// All rows have the size of the first one.
void List::measure() {
  // Without entries or a view length nothing is built yet; refresh() and sizeChanged() come back
  // here.
  if (built.empty() && equal.count > 0 && viewLength() > 0) {
    Built first{equal.build()};
    rowSize = first.view->node->outerSize();
    first.view->node->isRow = true;
    sheet->add(first.view->node);
    // The extra line is for a view that begins within a line. At a pitch of 40, a view from 39 to
    // 139 touches 4 lines: ceil(2.5) + 1. With fewer, two rows in view would share a slot.
    const int lines = static_cast<int>(std::ceil(viewLength() / pitch())) + 1;
    built.resize(lines * equal.perLine);
    built.front() = std::move(first);
  }
  // Rounds up: 7 rows in lines of 3 need 3 lines. No gap follows the last line.
  const int lines = (equal.count + equal.perLine - 1) / equal.perLine;
  extend(lines * pitch() - equal.gap);
}

// Prepares a row in view that hasn't been filled yet, if there is one.
List::Built* List::nextMissing() {
  if (built.empty()) return nullptr;
  const Range range = inView();
  for (int index = range.first; index < range.end; ++index) {
    Built& row = built[index % built.size()];
    if (row.index == index) continue;
    if (!row.view) {
      row.view = equal.build();
      row.view->node->isRow = true;
      sheet->add(row.view->node);
    }
    // Set before the row is filled, so that the next search passes over it.
    row.index = index;
    Node& node = *row.view->node;
    const float share = (across(size()) + equal.gap) / equal.perLine;
    // For a width of 310, a gap of 10 and 2 rows of 100 in a line, the share is 160 and the rows
    // begin at 25 and 185.
    const float side = index % equal.perLine * share + (share - equal.gap - across(rowSize)) / 2;
    put(node, index / equal.perLine * pitch(), side);
    node.setZ(index);
    node.setVisible(true);
    return &row;
  }
  return nullptr;
}

// --- Rows added by hand

void List::append(Held<Node> row) { insert(std::move(row), count()); }

void List::insert(Held<Node> row, int index) {
  if (equal.build) clear();
  index = std::clamp(index, 0, count());
  const Held<Node> cell = make<Cell>(*this);
  cell->setAnchor({0, 0});
  cell->setVisible(false);
  cell->add(std::move(row));
  sheet->add(cell);
  placed.insert(placed.begin() + index, Placed{cell});
  // Rows behind the new one have moved up by one. The wider range still includes all that were
  // visible, so showPlaced() can hide them.
  ++shown.end;
  placeFrom(index);
}

void List::removeAt(int index) {
  if (equal.build || index < 0 || index >= count()) return;
  placed[index].cell->remove();
  placed.erase(placed.begin() + index);
  if (index < shown.first) --shown.first;
  placeFrom(index);
}

void List::arrange() {
  if (!equal.build) placeFrom(0);
}

void List::setGap(float gap) {
  equal.gap = gap;
  sizeChanged();
}

void List::placeFrom(int index) {
  // A hidden row takes neither length nor gap. Rows of 30 and 20 with a hidden one between them
  // and a gap of 5 start at 0, 35 and 35.
  const auto next = [this](const Placed& row) { return row.length > 0 ? row.end() + equal.gap : row.start; };
  float start = index > 0 ? next(placed[index - 1]) : 0;
  for (; index < count(); ++index) {
    Placed& row = placed[index];
    Node* const node = row.row();
    row.start = start;
    row.length = node && node->visible() ? lengthOf(*node) : 0;
    if (node) {
      row.cell->setSize(node->outerSize());
      node->setCorner(0, 0);
      put(*row.cell, start, 0);
    }
    start = next(row);
  }
  extend(start - equal.gap);
}

void List::showPlaced() {
  // Only rows of the former range can be visible, so only those need hiding.
  const Range before = std::exchange(shown, inView());
  for (int index = before.first; index < std::min(before.end, count()); ++index)
    placed[index].cell->setVisible(index >= shown.first && index < shown.end);
  for (int index = shown.first; index < shown.end; ++index) placed[index].cell->setVisible(true);
}

// --- Copies

Held<Node> List::clone() const {
  Held<List> copy = make<List>();
  copyTo(*copy);
  return copy;
}

void List::copyTo(List& copy) const {
  Scroll::copyTo(copy);
  copy.newSheet();
  if (equal.build) copy.show(equal);
  // show() has set the gap already, but rows added by hand need it before they are placed.
  copy.equal.gap = equal.gap;
  for (const Placed& row : placed)
    if (row.row()) copy.append(row.row()->clone());
  // Comes last, when the content has its full length again.
  copy.moveTo(way());
}
