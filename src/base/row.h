// One row of a list: its layout, its buttons, and how an entry is drawn into it. Rows are used again for other
// entries while the list scrolls, so handlers ask entry() for the one that the row shows now.
#pragma once
#include "base/widgets.h"

template <class Entry>
class Row : public Widgets {
 public:
  using Widgets::Widgets;
  virtual void draw(const Entry&) = 0;

  const Entry& entry() const { return *shown; }
  int index() const { return place; }  // from 0

  void showEntry(int index, const Entry& entry) {
    place = index;
    shown = &entry;
    draw(entry);
  }

 private:
  const Entry* shown = nullptr;
  int place = 0;
};
