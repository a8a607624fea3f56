// The welfare centre: a tab for each kind of gift. The tabs' contents are pages of their own.
#include <algorithm>

#include "base/red_dots.h"
#include "base/request_end.h"
#include "base/screen.h"
#include "screens/kit/link_action.h"
#include "screens/kit/welfare_tab.h"
#include "screens/offers.h"
#include "state/function_gate.h"
#include "world/roles.h"

namespace {

// The tabs register themselves from other files before main, in an order that C++ leaves open. A
// static inside a function is created on the first call, so the list exists whichever tab comes
// first.
auto& tabs() {
  static std::vector<const WelfareTab*> tabs;
  return tabs;
}
int waitingAt(const WelfareTab* tab) { return WelfareInfo->waiting(tab->kind); }

struct TabEntry {
  const WelfareTab* tab;
  bool chosen;
};

class TabLine : public Row<TabEntry> {
 public:
  explicit TabLine(std::function<void(const WelfareTab&)> choose) : Row("福利页签") {
    onTap("choose", [this, choose] {
      turnElsewhere();
      choose(*entry().tab);
    });
  }
  void draw(const TabEntry& entry) override {
    widget<Image>("choose")->wear(entry.chosen ? "tab.side.on" : "tab.side.off");
    write("name", markup(24, entry.chosen ? COLOR_RICH::Yellow : COLOR_RICH::PaleGold, entry.tab->name));
    showIf(waitingAt(entry.tab) > 0, "dot");
  }
};

class welfareManager : public Page {
 public:
  explicit welfareManager(const WelfareTab& first) : Page("福利") {
    onTap("close", Sound::close, [this] { close(); });
    for (Event<>* event : {&welfareChanged, &heroChanged}) listen(*event, [this] { update(); });
    // Nothing is chosen yet, so this opens the first page and also draws the tabs.
    choose(first);
  }

  // Redraws the tabs and their dots alone; the page inside listens to the events for itself.
  void update() override {
    std::vector<TabEntry> entries;
    for (const WelfareTab* tab : tabs()) entries.push_back({tab, tab == chosen});
    list("tabs").renew<TabLine>(entries, {.gap = 8}, std::function([this](const WelfareTab& tab) { choose(tab); }));
  }

  // The old page is closed while chosen still points to it. The new tab must be set before
  // update(), which finds the highlighted line by comparing with chosen.
  void choose(const WelfareTab& tab) {
    // A tap on the current tab must not close and reopen its page.
    if (chosen == &tab) return;
    closed();
    chosen = &tab;
    if (const NodeRef page = tab.open()) widget("page")->add(Held<Node>(&*page));
    update();
  }

 private:
  // Closes the page of the current tab, both on a change of tab and as Page's own hook.
  void closed() override {
    if (chosen) chosen->page.close();
  }

  // Points to a registered tab, which this class doesn't own; null until the first choice.
  const WelfareTab* chosen = nullptr;
};

Slot<welfareManager> page{[] { return UI_welfareManager(); }};

const IconDot dot{HudIcon::welfare, [] { return std::ranges::any_of(tabs(), waitingAt); }, welfareChanged, heroChanged};

// A centre that is already open changes its tab through choose(); a new one gets the tab through
// its constructor.
NodeRef openAt(const WelfareTab& tab) {
  if (page) page->choose(tab);
  return page.open(tab);
}

const LinkAction link{"福利中心", [](auto&) { PushUI(UI_welfareManager(welfareType::monthCard)); }};

// The first two name no kind, so they land on the first tab with a waiting gift.
const FunctionOpener online{features::onlineGifts, [] { return UI_welfareManager(); }},
    signIn{features::signIn, [] { return UI_welfareManager(); }},
    days{features::loginGifts, [] { return UI_welfareManager(welfareType::login); }},
    levels{features::levelGifts, [] { return UI_welfareManager(welfareType::levelGifts); }};

}  // namespace

WelfareTab::WelfareTab(welfareType kind, const char* name, SlotBase& page, std::function<NodeRef()> open)
    : kind(kind), name(name), page(page), open(std::move(open)) {
  // Keeps the list sorted by kind whatever the order of registration, and puts equal kinds after
  // those already there. The list holds the plain address, so a tab must not be moved or destroyed
  // while it is in use.
  tabs().insert(std::ranges::upper_bound(tabs(), kind, {}, &WelfareTab::kind), this);
}

// Opens the first tab with something to claim, or else the first of all. At least one tab must be
// registered.
NodeRef UI_welfareManager() {
  const auto waiting = std::ranges::find_if(tabs(), waitingAt);
  return openAt(waiting == tabs().end() ? *tabs().front() : **waiting);
}
// The kind must have a registered tab, because the result of the search is dereferenced at once.
NodeRef UI_welfareManager(welfareType kind) { return openAt(**std::ranges::find(tabs(), kind, &WelfareTab::kind)); }
void CloseUI_welfareManager() { page.close(); }
