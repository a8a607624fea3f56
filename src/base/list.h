// Lists of rows that all look alike. A row class says how one entry is drawn; only rows in view are built.
#pragma once
#include <memory>
#include <string_view>
#include <vector>

#include "engine/list.h"
#include "engine/stage.h"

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
    auto shared = std::make_shared<std::vector<Entry>>(std::move(entries));
    const int count = static_cast<int>(shared->size());
    auto build = [=] { return std::make_unique<Built<RowClass, Entry>>(shared, arguments...); };
    list->show({count, Source<RowClass, Entry>{shared, std::move(build)}, options.perLine, options.gap});
  }
  // The same list with new data: the rows stay, so the player keeps his place and his finger the button.
  template <class RowClass, class Entry, class... Arguments>
  void renew(std::vector<Entry> entries, ListOptions options = {}, Arguments... arguments) {
    const auto* source = list->rows().build.template target<Source<RowClass, Entry>>();
    const Rows& now = list->rows();
    if (!source || now.gap != options.gap || now.perLine != options.perLine)
      return show<RowClass>(std::move(entries), options, arguments...);
    source->entries->swap(entries);
    const int count = static_cast<int>(source->entries->size());
    keepForNow(std::make_shared<std::vector<Entry>>(std::move(entries)));  // a row's handler may be at work on one
    list->refresh(count);
  }
  void write(std::string_view markup);  // one long text to scroll through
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
    void fill(int index) override { row.showEntry(index, (*entries)[index]); }
    std::shared_ptr<const std::vector<Entry>> entries;
    RowClass row;
  };

  template <class RowClass, class Entry>
  struct Source {
    std::unique_ptr<RowView> operator()() const { return build(); }
    std::shared_ptr<std::vector<Entry>> entries;
    std::function<std::unique_ptr<RowView>()> build;
  };

  Ref<List> list;
};
