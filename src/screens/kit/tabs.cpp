/*
 * Lays out tabs in a row, a column or a narrow column with upright words, measuring each text to
 * find the size of its tab. A tap marks the tab first and then calls `changed`, so that chosen()
 * is already right in there. If this sends a request that stays unanswered, the same tab can be
 * tapped again. The names are kept as views, so their text must outlive the tabs.
 */
#include "screens/kit/tabs.h"

#include <algorithm>

#include "base/colours.h"
#include "base/request_end.h"
#include "engine/label.h"
#include "screens/kit/part.h"

Tabs::Tabs(const Widgets& page, Tag rowTag, const std::vector<std::string_view>& names, std::function<void(int)> changed,
           int first)
    : names(names), row(page.widget<Flow>(rowTag)), changed(std::move(changed)) {
  const bool across = row->direction == Flow::Direction::row;
  constexpr float narrow = 80, character = 28;
  upright = !across && row->size().width < narrow;
  const auto count = static_cast<float>(names.size());
  row->removeChildren();
  // One flag for the whole row. The callbacks share its ownership, so an answer can still set it
  // after the tabs are gone.
  const auto lost = std::make_shared<bool>(false);  // no answer came for the chosen tab: it can be tapped again
  for (int i = 0; i < static_cast<int>(names.size()); ++i) {
    const Widgets& tab = *tabs.emplace_back(std::make_unique<Widgets>("页签"));
    Size size = tab.root().size();
    const Ref<Label> words = tab.widget<Label>("tab words");
    // The size in which the text is measured: the narrow one breaks the line after each character,
    // the wide one leaves room for a name on a single line.
    words->setSize({upright ? character : 600, size.height});
    tab.write("tab words", markup(22, COLOR_RICH::White, names[i]));
    const float above = upright ? 12 : 0;
    if (upright) size = {row->size().width, std::max(120.f, words->textSize().height + 2 * above)};
    else size.width = across ? std::max(size.width, words->textSize().width + 56) : row->size().width;
    // Four tabs in a row 620 wide with gaps of 20 get (620 + 20) / 4 - 20 = 140 each. One gap is
    // added because there is one fewer than there are tabs.
    const float room = ((across ? row->size().width : row->size().height) + row->gap) / count - row->gap;  // longer words shrink
    if (across) size.width = std::min(size.width, room);
    if (upright) size.height = std::min(size.height, room);
    const float margin = upright ? (size.width - character) / 2 : 10;
    tab.root().setSize(size);
    tab.widget("tab button")->setSize(size);
    words->setSize({size.width - 2 * margin, size.height - 2 * above});
    tab.widget("tab button")->setPosition(tab.root().centre());
    words->setPosition(margin, size.height - above);
    tab.widget("tab dot")->setPosition(size.width - 14, size.height - 14);
    tab.onTap("tab button", [this, i, lost] {
      if (i == current && !*lost) return;
      choose(i);
      turnElsewhere();
      *lost = false;
      // `this->` picks the member, as the parameter of the same name has been moved from. If
      // nothing was sent, the flag stays false and further taps on this tab are ignored.
      if (const Sent sent = sentBy([&] { this->changed(i); })) sent.whenEnded([lost](bool answered) { *lost = !answered; });
    });
    addPart(row, tab);
  }
  choose(first);
}

void Tabs::choose(int chosen) {
  // An index outside the row, such as -1, leaves no tab marked.
  current = chosen;
  for (int i = 0; i < static_cast<int>(tabs.size()); ++i) {
    const Ref<Image> button = tabs[i]->widget<Image>("tab button");
    // skin.xml lists the operator's pictures for these, page by page.
    if (row->direction == Flow::Direction::column) button->wear(i == current ? "tab.side.on" : "tab.side.off");
    else button->wear(i == current ? "tab.on" : "tab.off");
    tabs[i]->write("tab words", markup(22, i == current ? COLOR_RICH::Yellow : COLOR_RICH::White, names[i]));
  }
}

void Tabs::dot(int tab, bool shown) const { tabs[tab]->showIf(shown, "tab dot"); }
void Tabs::enable(int tab, bool enabled) const { tabs[tab]->grey("tab button", !enabled); }
void Tabs::show(int tab, bool shown) const { tabs[tab]->root().setVisible(shown); }
