/*
 * Keeps one part of the page at a time: choosing a tab clears the place, builds the tab's part,
 * adds it and updates it. The first part is shown without calling `changed`.
 */
#include "screens/kit/tab_parts.h"

#include "screens/kit/part.h"

namespace {

std::vector<std::string_view> namesOf(const std::vector<TabParts::Tab>& tabs) {
  std::vector<std::string_view> names;
  for (const TabParts::Tab& tab : tabs) names.push_back(tab.name);
  return names;
}

}  // namespace

TabParts::TabParts(const Widgets& page, Tag row, Tag where, const std::vector<Tab>& all, int first, std::function<void()> changed)
    : place(page.widget(where)),
      tabs(
          page, row, namesOf(all),
          [this, changed = std::move(changed)](int tab) {
            show(tab);
            if (changed) changed();
          },
          first) {
  // Must be filled before show(), which picks a builder by index.
  for (const Tab& tab : all) builders.push_back(tab.build);
  show(first);
}

void TabParts::show(int tab) {
  place->removeChildren();
  // The assignment destroys the old part only after the new one has been built.
  part = builders[tab]();
  addPart(place, *part);
  part->update();
}
