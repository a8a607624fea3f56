// A row of a list: its layout, its buttons, and how it draws an entry. While the list scrolls, a row is reused for other entries;
// so its handlers call entry() instead of capturing one.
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
