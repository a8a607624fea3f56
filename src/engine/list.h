// Rows below or beside each other. Either all rows are equal, and only those in view exist; or they are added
// by hand, of any size.
#pragma once
#include <memory>
#include <vector>

#include "engine/scroll.h"

// One built row. While the list scrolls it is used again for other entries.
struct RowView {
  virtual ~RowView() = default;
  virtual void fill(int index) = 0;  // may change the list, or close the page that it is on
  Held<Node> node;
};

struct Rows {
  int count = 0;
  std::function<std::unique_ptr<RowView>()> build;
  int perLine = 1;  // beside each other; they share the width
  float gap = 0;
};

class List : public Scroll {
 public:
  List();
  ~List() override;

  // --- Equal rows
  void show(Rows);          // from the first one on
  void refresh(int count);  // new data for the same rows; the player keeps his place
  const Rows& rows() const { return equal; }
  RowView* row(int index) const;  // only while it is in view

  // --- Rows of any size, added by hand
  void append(Held<Node>);
  void insert(Held<Node>, int index);  // what the player looks at stays where it is
  void removeAt(int index);
  NodeRef at(int index) const;
  void arrange();  // after a row has been shown, hidden or resized

  // --- Both
  int count() const;
  void clear();
  void setGap(float);
  void toRow(int index, float seconds = 0);  // into the middle, as far as the ends allow
  Held<Node> clone() const override;

 protected:
  void moved() override;
  virtual float lengthOf(const Node& row) const;

 private:
  struct Built;
  struct Free;
  Rows equal;
  std::vector<Built> built;
  std::vector<Free> free;
  Node* sheet;  // rows hang below its origin
};
