// Lists whose rows share one layout. A row class (base/row.h) draws an entry; only the rows in view are built.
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

// A list widget, for pages.
class ListView {
 public:
  explicit ListView(Ref<List> list) : list(std::move(list)) {}

  // Fills the list and scrolls to its start. Arguments after the options are passed to each row's constructor.
  template <class RowClass, class Entry, class... Arguments>
  void show(std::vector<Entry> entries, ListOptions options = {}, Arguments... arguments) {
    auto shared = std::make_shared<std::vector<Entry>>(std::move(entries));
    const int count = static_cast<int>(shared->size());
    auto build = [=] { return std::make_unique<Built<RowClass, Entry>>(shared, arguments...); };
    list->show({count, Source<RowClass, Entry>{shared, std::move(build)}, options.perLine, options.gap});
  }
  // Shows new data in the same rows: the scroll position stays, and so does the button under the player's finger.
  template <class RowClass, class Entry, class... Arguments>
  void renew(std::vector<Entry> entries, ListOptions options = {}, Arguments... arguments) {
    const auto* source = list->rows().build.template target<Source<RowClass, Entry>>();
    const Rows& now = list->rows();
    if (!source || now.gap != options.gap || now.perLine != options.perLine)
      return show<RowClass>(std::move(entries), options, arguments...);
    source->entries->swap(entries);
    const int count = static_cast<int>(source->entries->size());
    keepForNow(std::make_shared<std::vector<Entry>>(std::move(entries)));  // the calling row handler may still use an old entry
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
