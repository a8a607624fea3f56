// Tabs with a part of the page for each. A part is built whenever its tab is chosen.
//   TabParts parts{*this, tabRow, place, {{"行会列表", [] { return std::make_unique<GuildList>(); }}}};
#pragma once
#include <functional>
#include <memory>
#include <string_view>
#include <vector>

#include "screens/kit/tabs.h"

class TabPart : public Widgets {
 public:
  using Widgets::Widgets;
  virtual void update() = 0;
};

class TabParts {
 public:
  struct Tab {
    std::string_view name;
    std::function<std::unique_ptr<TabPart>()> build;
  };
  // `changed` is called after every change of tab.
  TabParts(const Widgets& page, Tag row, Tag place, const std::vector<Tab>&, int first = 0, std::function<void()> changed = {});

  void update() { part->update(); }
  int chosen() const { return tabs.chosen(); }
  void dot(int tab, bool shown) const { tabs.dot(tab, shown); }

 private:
  void show(int tab);

  NodeRef place;
  std::vector<std::function<std::unique_ptr<TabPart>()>> builders;
  std::unique_ptr<TabPart> part;
  Tabs tabs;
};
