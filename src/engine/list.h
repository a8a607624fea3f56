// Rows below or beside each other, in one of two ways: all rows have the same size and only those in view are built, or rows of
// any size are added one by one.
#pragma once
#include <memory>
#include <vector>

#include "engine/scroll.h"

// A row that has been built. While the list scrolls, it is reused for other entries.
struct RowView {
  virtual ~RowView() = default;
  virtual void fill(int index) = 0;  // may change the list, or close the page that it is on
  Held<Node> node;
};

struct Rows {
  int count = 0;
  std::function<std::unique_ptr<RowView>()> build;
  int perLine = 1;  // rows beside each other, each in the middle of its share of the line
  float gap = 0;    // may be negative
};

class List : public Scroll {
 public:
  List();
  ~List() override;

  // --- Equal rows
  void show(Rows);          // and scrolls to the first one
  void refresh(int count);  // draws the rows anew for changed data; the scroll position stays
  const Rows& rows() const { return equal; }
  RowView* row(int index) const;  // while it is built

  // --- Rows of any size, added by hand
  void append(Held<Node>);
  void insert(Held<Node>, int index);
  void removeAt(int index);
  void setGap(float);

  // --- Both
  int count() const;
  NodeRef at(int index) const;  // an empty reference if the row isn't built
  void clear();
  void toRow(int index, float seconds = 0);  // scrolls the row into the middle of the view, as far as the list's ends allow
  Held<Node> clone() const override;

 protected:
  void moved() override;
  void sizeChanged() override;
  void arrange() override;
  int rowAt(float way) const;  // the row at this distance from the content's start
  virtual float lengthOf(const Node& row) const { return along(row.outerSize()); }
  void copyTo(List& copy) const;

 private:
  struct Built;
  struct Cell;
  struct Placed;
  struct Range {
    int first = 0, end = 0;  // without `end` itself
  };
  Range inView() const;
  void newSheet();
  void put(Node&, float start, float side) const;
  void extend(float length);
  // Equal rows
  float pitch() const;  // from one line to the next
  void dropBuilt();
  void measure();
  Built* nextMissing();
  // Rows added by hand
  void placeFrom(int index);
  void showPlaced();

  Node* sheet;  // the rows hang below its origin
  Rows equal;
  std::vector<Built> built;  // row i is in built[i % size]
  Size rowSize;
  bool filling = false;
  std::vector<Placed> placed;
  Range shown;  // the rows added by hand that are in view
};
