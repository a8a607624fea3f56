// Lists of rows that all look alike. A row class says how one entry is drawn; only rows in view are built.
#pragma once
#include <memory>
#include <vector>

#include "engine/list.h"

template <class Entry>
class Row;  // base/row.h

struct ListOptions {
  float gap = 0;
  int perLine = 1;
};

// A list widget as pages use it.
class ListView {
 public:
  explicit ListView(Ref<List> list) : list(std::move(list)) {}

  // Fills the list from its start. What comes after the options goes to each row's constructor.
  template <class RowClass, class Entry, class... Arguments>
  void show(std::vector<Entry> entries, ListOptions options = {}, Arguments... arguments) {
    fill<RowClass>(std::move(entries), options, false, arguments...);
  }
  // The same list with new data: the player keeps his place in it.
  template <class RowClass, class Entry, class... Arguments>
  void renew(std::vector<Entry> entries, ListOptions options = {}, Arguments... arguments) {
    fill<RowClass>(std::move(entries), options, true, arguments...);
  }
  void clear() { list->clear(); }
  List* operator->() const { return &*list; }

 private:
  template <class RowClass, class Entry>
  struct Built : RowView {
    template <class... Arguments>
    explicit Built(std::shared_ptr<const std::vector<Entry>> entries, const Arguments&... arguments)
        : entries(std::move(entries)), row(arguments...) {
      node = Held<Node>(&row.root());
    }
    void fill(int index) override { row.show(index, (*entries)[index]); }
    std::shared_ptr<const std::vector<Entry>> entries;
    RowClass row;
  };

  template <class RowClass, class Entry, class... Arguments>
  void fill(std::vector<Entry> entries, ListOptions options, bool keepPlace, Arguments... arguments) {
    auto shared = std::make_shared<const std::vector<Entry>>(std::move(entries));
    const float place = list->offset();
    list->show({.count = static_cast<int>(shared->size()),
                .build = [=]() -> std::unique_ptr<RowView> {
                  return std::make_unique<Built<RowClass, Entry>>(shared, arguments...);
                },
                .perLine = options.perLine,
                .gap = options.gap});
    if (keepPlace) list->setOffset(place);
  }

  Ref<List> list;
};
