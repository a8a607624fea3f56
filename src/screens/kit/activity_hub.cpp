/*
 * Shows the activities of a menu as tabs and puts the page that draws the chosen one below them.
 * select() asks the server for details; when the answer arrives, told() decides whether it
 * concerns the chosen tab, and showPage() hands the record to a matching HostedSlot. Hubs and
 * hosted pages enter themselves in two lists when they are constructed, and everything else finds
 * them there. wantedType carries a wish to the next hub that opens, and seenNews is shared by the
 * hubs and outlives their windows.
 */
#include "screens/kit/activity_hub.h"

#include <algorithm>
#include <set>

#include "base/globals.h"
#include "base/request_end.h"
#include "base/screen.h"
#include "engine/change.h"
#include "engine/picture.h"
#include "screens/dialogs.h"
#include "screens/kit/glow.h"
#include "screens/kit/means.h"
#include "screens/kit/waiting.h"
#include "screens/kit/word_art.h"

namespace {

// A static inside a function is made at the first call. Hubs and slots that are global objects in
// different files can thus register from their constructors, in whatever order those files are
// initialised.
auto& hubs() {
  static std::vector<ActivityHub*> hubs;
  return hubs;
}
auto& hostedPages() {
  static std::vector<HostedSlot*> pages;
  return pages;
}
// The first match wins, so the order of the list matters; see the constructor of HostedSlot.
HostedSlot* pageFor(int mainId) {
  const auto found = std::ranges::find_if(hostedPages(), [&](const HostedSlot* page) { return page->draws(mainId); });
  return found == hostedPages().end() ? nullptr : *found;
}

bool has(const std::vector<int>& types, int mainId) { return std::ranges::count(types, pageTypeOf(mainId)) > 0; }

// Whether an activity has no tab of its own. Boxes for sale appear in the tab of the boxes that are given away in the same group.
bool lacksTab(const HubForm& form, int mainId) {
  // In a hub that stands alone, no activity of a group has a tab; elsewhere this holds for the
  // boxes for sale. Activities without a group (0) are not affected.
  const bool hasOthers = groupOf(mainId) && (form.standsAlone || pageTypeOf(mainId) == PageType::treasureBoxSold);
  return has(form.withoutTab, mainId) || hasOthers;
}

struct Tab {
  int mainId = 0;            // the activity that gives the tab its name and its place
  std::vector<int> members;  // the activities that share the tab
  bool selected = false;

  bool hasDot() const {
    return std::ranges::any_of(members, [](int member) { return ActivityInfo->hasDot(member); });
  }
};

std::vector<Tab> tabsOf(const HubForm& form) {
  std::vector<Tab> tabs;
  for (const int mainId : ActivityInfo->openIn(form.menu)) {
    if (lacksTab(form, mainId) || (form.hides && form.hides(pageTypeOf(mainId)))) continue;
    const int group = groupOf(mainId);
    const bool shared = has(form.oneTab, mainId);
    // Looks for a tab to join. A group is recognised by a member and not by tab.mainId, which may
    // be a label from the table. Without a group, activities join by page type, and only for the
    // types listed in form.oneTab.
    const auto known = std::ranges::find_if(tabs, [&](const Tab& tab) {
      return group ? groupOf(tab.members[0]) == group
                   : shared && !groupOf(tab.mainId) && pageTypeOf(tab.mainId) == pageTypeOf(mainId);
    });
    if (known == tabs.end()) {
      // A group can name the activity that labels its tab, which need not be the one found first
      // or even be among the members; 0 falls back to the activity at hand.
      const int label = group ? int(mydb_huodongzhu_tbl[mainId]["主标签"]) : mainId;
      tabs.push_back({label ? label : mainId, {mainId}});
    } else {
      known->members.push_back(mainId);
      // For shared types the highest id names the tab: 120 followed by 135 gives 135.
      if (shared) known->mainId = std::max(known->mainId, mainId);
    }
  }
  std::ranges::stable_sort(tabs, {}, [](const Tab& tab) { return int(mydb_huodongzhu_tbl[tab.mainId]["排序条目|sortId"]); });
  return tabs;
}

int wantedType = 0;  // the page type that the next hub to open shows first

// Page types whose news the player has read since the client started.
std::set<int> seenNews;

class TabRow : public Row<Tab> {
 public:
  explicit TabRow(std::function<void(int)> select) : Row("竞猜活动4") {
    onTap("tab", [this, select] {
      turnElsewhere();
      select(entry().mainId);
    });
    widget("news")->setPassing(true);
  }

  void draw(const Tab& tab) override {
    const TableRow activity = mydb_huodongzhu_tbl[tab.mainId];
    showNews(*this, "news", tab.mainId);
    write("tab name", markup(24, tab.selected ? COLOR_RICH::Yellow : COLOR_RICH::PaleGold, activity["活动名称"]), Align::centre);
    widget<Image>("tab")->wear(tab.selected ? "tab.side.on" : "tab.side.off");
    showIf(tab.hasDot(), "dot");
  }
};

class HubPage : public Page {
 public:
  explicit HubPage(const HubForm& form) : Page("活动中心"), form(form) {
    writeDrawn(*this, "title", form.title, {form.titleArt});
    onTap("close", form.sound, [this] { close(); });
    widget<List>("tabs")->showBar(false);
    if (!form.standsAlone) {
      g_CloseOtherActivityPanel(form.menu);
      // Closes this hub when another one opens. Hubs that stand alone take no part in this.
      listen(activityHubOpens, [this](ActivityMenu) { close(); });
    }
    if (form.corner) {
      show({"corner"});
      for (const Tag beside : {Tag("corner"), Tag("corner mark")}) widget(beside)->keepTo(Node::Edge::high, Node::Edge::high);
      write("corner text", form.corner->caption);
      onTap("corner", [this] {
        this->form.corner->tapped();
        if (this->form.corner->closesHub) close();
        else update();
      });
    }
    hide({"header"});
    for (Event<>* change : {&activitiesChanged, &heroChanged}) listen(*change, [this] { update(); });
    listen(activityDetailTold, [this](int mainId) { told(mainId); });
    every(1, [this] {
      tellTime();
      // shown.subid is 0 until the first answer has come; before that there is nothing to ask
      // again.
      if (!means.changed() || !shown.subid) return;
      // Asks again, since other rewards may be available now. If the player has chosen another activity meanwhile, asks for that
      // one.
      const int lookedAt = ActivityInfo->lookedAt;
      ask(menuOf(lookedAt) == this->form.menu ? lookedAt : shown.subid);
    });
    // Must be filled before the selection below, which searches these tabs.
    tabs = tabsOf(form);
    if (form.opened) after(0.1, form.opened);
    const int wanted = std::exchange(wantedType, 0);
    // A successful selection has already called update() through select(). Otherwise update() runs
    // here and, as nothing is selected, takes the first tab.
    if (wanted ? !selectType(wanted) : !form.startsAt || !selectFirst(form.startsAt)) update();
  }

  void update() override {
    // Must be found out before the tabs are replaced. An activity that was opened without a tab is
    // never among them, so only one that had a tab and lost it counts as ended below.
    const bool hadTab = std::ranges::count(tabs, selected, &Tab::mainId) > 0;
    tabs = tabsOf(form);
    for (Tab& tab : tabs) {
      if (std::ranges::count(tab.members, selected)) selected = tab.mainId;  // on a new day, another activity may name the tab
      tab.selected = tab.mainId == selected;
    }
    if ((hadTab || !selected) && std::ranges::none_of(tabs, &Tab::selected)) {  // the selected activity has ended
      if (current) std::exchange(current, nullptr)->close();                    // also closes a question that the page has asked
      // select() calls update() again, this time with a valid selection, so the rest of this call
      // is left out.
      if (!tabs.empty()) return select(tabs[0].mainId);
      selected = 0;
      hide({"header"});
      waiting.end();
    }
    // The tabs are so high that the list ends in the middle of one, so that the player sees that more follow.
    list("tabs").renew<TabRow>(tabs, {.gap = tabGap}, std::function([this](int mainId) { select(mainId); }));
    if (!waiting) write("empty", tabs.empty() && !selected ? "暂无活动" : "");
    if (form.corner && form.corner->shines) drawEyeToCorner(form.corner->shines());
  }

  bool selectType(int pageType) {
    return selectFirst([=](int mainId) { return pageTypeOf(mainId) == pageType; }) || selectWithoutTab(pageType);
  }
  bool selectFirst(const std::function<bool(int mainId)>& wanted) {
    const auto tab = std::ranges::find_if(tabs, [&](const Tab& tab) { return std::ranges::any_of(tab.members, wanted); });
    if (tab == tabs.end()) return false;
    // select() leads to update(), which replaces `tabs` and makes the iterator invalid, so the
    // place is worked out first.
    const int place = static_cast<int>(tab - tabs.begin());
    select(tab->mainId);
    showTab(place);
    return true;
  }

  void select(int mainId) {
    if (selected == mainId) return;
    if (!selected) seenNews.insert(pageTypeOf(mainId));  // the player sees the first tab, so its news count as read
    // Set before the request and the update, since told() matches answers against it and update()
    // marks the tab by it.
    selected = mainId;
    waiting.ask([mainId] { ask(mainId); });
    update();
  }

  void showPage(const ActivityDetailRecord& record) {
    HostedSlot* const page = pageFor(record.subid);
    // The former page is only hidden, not closed. HostedSlot::show() can then bring it back for
    // the same tab and tell it that the player has returned.
    if (page != current && current) current->setVisible(false);
    // Must come before heading() is used below, which reads the current page.
    current = page;
    shown = record;
    waiting.end();
    ActivityDetailRecord named = record;
    if (groupOf(record.subid)) named.subid = selected;  // a group has the name of the selected tab, whichever member was told
    show({"header"});
    const std::string banner = heading().banner(named);
    picture("banner", banner);
    write("activity", findPicture(banner) ? "" : named.row()["活动名称"].text());  // the name is part of the operator's banner
    introduce(named.subid, record.subid);
    // Without a matching page the header alone is shown.
    if (page) page->show(record, widget("page"), selected);
  }

  // The words come from mainId and the time from `timed`, which can differ within a group. If
  // details of `timed` are known, they become `shown`, and the clock and the repeated request
  // follow them.
  void introduce(int mainId, int timed) {
    const Cell words = mydb_huodongzhu_tbl[mainId]["活动内容描述|text1"];
    list("description").write(words.empty() ? "" : markup(20, COLOR_RICH::White, heading().words + words));
    if (const ActivityDetailRecord* const known = ActivityInfo->detail(timed)) shown = *known;
    tellTime();
  }

 private:
  void drawEyeToCorner(bool shines) {
    const NodeRef corner = widget("corner");
    if (!form.corner->fades) {
      (shines ? FUN_Shader_Shine : FUN_Shader_Close)(corner);
      return showIf(shines, "corner mark");
    }
    if (!changeTo(cornerFades, shines)) return;  // else each update would begin the fade anew
    constexpr int fade = 1;
    corner->stopAction(fade);
    // The stopped action may have left the corner half faded, so it is made opaque again. The new
    // action then goes from 255 down to 101 and back, 1.2 seconds for a round.
    corner->setOpacity(255);
    if (shines) corner->run(repeated(sequence({fadeTo(0.6f, 101), fadeTo(0.6f, 255)}), forEver).tagged(fade));
  }

  static void ask(int mainId) {
    // For a group, each member in the table is asked for, with its own menu, since the hosted page
    // gathers its cells from the details of several members.
    const int group = groupOf(mainId);
    if (!group) send_msg_28_59(menuOf(mainId), mainId);
    for (const TableRow activity : mydb_huodongzhu_tbl)
      if (group && activity["关联组"] == group) send_msg_28_59(menuOf(activity.key()), activity.key());
  }

  // Scrolls a tab near to the middle, so that no tab is cut off.
  void showTab(int place) const {
    constexpr int before = 3;
    const Ref<List> all = widget<List>("tabs");
    // The content has no gap after its last tab, so one is added before the division: ten tabs of
    // 60 with gaps of 5 are 645 long, and 650 / 10 gives 65 for each. Place 5 then lies two steps,
    // 130, beyond the offset for place 3.
    const float length = all->content().size().height, pitch = (length + tabGap) / static_cast<float>(tabs.size());
    all->setOffset(pitch * static_cast<float>(place - before) + all->size().height - length);
  }

  // Shows the page of an activity that has no tab, for players who are sent there by a link.
  bool selectWithoutTab(int pageType) {
    for (const int mainId : ActivityInfo->openIn(form.menu))
      if (pageTypeOf(mainId) == pageType && lacksTab(form, mainId)) {
        select(mainId);
        return true;
      }
    return false;
  }

  // Shows an answer if it concerns the chosen tab: its activity belongs to that tab, or has no tab and is of the same page type.
  void told(int mainId) {
    // Activities of a shared type answer one by one, and only the one that the player looked at
    // last may change the page. Groups are excepted, since their members are asked for together.
    if (!groupOf(mainId) && isBesideLookedAt(mainId)) return;
    if (mainId == selected) return showPage(*ActivityInfo->detail(mainId));
    const auto chosen = std::ranges::find(tabs, selected, &Tab::mainId);
    // The selected activity has no tab, so only its own answer, handled above, counts.
    if (chosen == tabs.end()) return;
    const auto standsFor = [&](const Tab& tab) { return std::ranges::count(tab.members, mainId) > 0; };
    // An activity with a tab elsewhere is refused even if its page type fits. One without a tab
    // passes if both its menu and its page type match those chosen.
    const bool elsewhere = std::ranges::any_of(tabs, standsFor);
    const bool sameGroup = groupOf(mainId) && groupOf(mainId) == groupOf(chosen->members[0]);
    if (!standsFor(*chosen) && !sameGroup &&
        (elsewhere || menuOf(mainId) != form.menu || pageTypeOf(mainId) != pageTypeOf(selected)))
      return;
    const bool namesIt = sameGroup && std::ranges::count(chosen->members, selected);  // false: the selected activity has ended
    // Within a group the selected activity's own record is preferred, whichever member has just
    // answered. If it is not known yet, the answer at hand is shown.
    const ActivityDetailRecord* const own = namesIt ? ActivityInfo->detail(selected) : nullptr;
    showPage(own ? *own : *ActivityInfo->detail(mainId));
  }

  // Whether an activity shares its tab with the one that the player has asked for last.
  bool isBesideLookedAt(int mainId) const {
    const int lookedAt = ActivityInfo->lookedAt;
    return mainId != lookedAt && std::ranges::any_of(tabs, [=](const Tab& tab) {
             return std::ranges::count(tab.members, mainId) && std::ranges::count(tab.members, lookedAt);
           });
  }

  Heading heading() const { return current ? current->heading : Heading(); }

  void tellTime() const {
    using namespace COLOR_RICH;
    // A hub with a clock of its own overrides the time of the activity.
    const double left = form.secondsLeft ? form.secondsLeft() : shown.secondsLeft();
    write("time left", markup(20, White, heading().time) + markup(20, Green, heading().left(left)), Align::right);
    showIf(!heading().time.empty(), "time left");
  }

  void closed() override {
    // Hosted pages hang below the hub's root but belong to their own slots, so they are closed
    // here. The test of the root spares pages that hang in another hub.
    for (HostedSlot* page : hostedPages())
      if (page->root() && page->root()->isBelow(root())) page->close();
  }

  static constexpr float tabGap = 5;
  // Refers to the form inside the ActivityHub, which must outlive the window.
  const HubForm& form;
  std::vector<Tab> tabs;
  int selected = 0;
  Means means;
  Waiting waiting{*this, "shown"};
  HostedSlot* current = nullptr;
  ActivityDetailRecord shown;
  bool cornerFades = false;
};

}  // namespace

Banner bannerLike(std::string_view path) {
  return [path](const ActivityDetailRecord& record) {
    return "res/UIEditor/Ostrel/" + StringReplace(path, "*", record.row()["资源图片|strTitlePath"]);
  };
}

std::string countDown(double seconds) { return g_GetActivitFormatTime(seconds); }
std::string countDownToZero(double seconds) { return countDown(std::max(0., seconds)); }

ActivityHub::ActivityHub(std::string name, HubForm values)
    : SlotBase(std::move(name)),
      form(std::move(values)),
      dot(form.icon, [this] { return std::ranges::any_of(tabsOf(form), &Tab::hasDot); }, activitiesChanged) {
  // The list and the callbacks keep the address of this hub, so it must neither move nor end while
  // they are in use. The dot works from the table and the open activities, without a window.
  hubs().push_back(this);
  ActivityOpener(form.menu, [this] { return open(); });
}

NodeRef ActivityHub::open() {
  // A new page takes wantedType in its constructor. A hub that is already open must take it here,
  // and returns an empty reference because there is no new window to show.
  if (!*this) return hold(std::make_shared<HubPage>(form));
  uncover();  // the player may have tapped in a window above the hub
  if (const int wanted = std::exchange(wantedType, 0)) static_cast<HubPage&>(*page).selectType(wanted);
  return {};
}
// Needs an open hub. The cast holds because open() puts nothing but a HubPage into the slot.
void ActivityHub::show(const ActivityDetailRecord& record) { static_cast<HubPage&>(*page).showPage(record); }
void ActivityHub::introduce(int mainId, int timed) { static_cast<HubPage&>(*page).introduce(mainId, timed); }

void showNews(const Widgets& on, Tag button, int mainId) {
  const TableRow activity = mydb_huodongzhu_tbl[mainId];
  const int type = activity["nActivityType"];
  const NodeRef widget = on.widget(button);
  const bool isNew = activity["活动更新版本"].number() > globalValue(Global::seenActivityVersion).number();
  widget->setVisible(isNew);
  // The button stays for as long as the version is newer than the one the player has seen, but the
  // glow ends once he has read the news. That is noted by page type, so it also ends for other
  // activities of the same type.
  showGlow(widget, isNew && !seenNews.contains(type) ? 45122 : 0, {.fits = true});
  on.onTap(button, [widget, type, text = std::string(activity["更新内容"])] {
    PushUI(UI_ActivityPumpkin_Explain(text));
    seenNews.insert(type);
    showGlow(widget, 0);
  });
}

bool g_OpenActivityPanel(ActivityMenu menu, int pageType) {
  if (!g_getOpenActivityByType(menu, pageType)) return false;
  constexpr bool opens = false;
  send_msg_28_17(menu, opens).thenOpen([menu, pageType] {
    // Set only when the answer has come, directly before the hub opens. If it were set with the
    // request, another hub opened meanwhile would take the wish.
    wantedType = pageType;
    openActivities(menu);
  });
  return true;
}

void ActivityPage::take(const ActivityDetailRecord& record) {
  // Kept so that update() can draw again without a new answer.
  shown = record;
  draw(shown);
}

void ActivityPage::update() { draw(shown); }

std::vector<ActivityCellRecord> ActivityPage::cells(int pageType) const {
  std::vector<ActivityCellRecord> some = cells();
  std::erase_if(some, [=](const ActivityCellRecord& cell) { return pageTypeOf(cell.mainid) != pageType; });
  return some;
}

std::vector<ActivityCellRecord> ActivityPage::cells() const {
  const int group = groupOf(shown.subid);
  // Without a group the record that is shown holds all the cells.
  if (!group) return g_OprateCellData(shown);
  // Only activities that are open count, since the server may also tell an earlier edition of the same group.
  const std::vector<int> open = ActivityInfo->openIn(menuOf(shown.subid));
  std::vector<ActivityCellRecord> all;
  for (const auto& [mainId, record] : ActivityInfo->details)
    if (groupOf(mainId) == group && std::ranges::count(open, mainId))
      for (ActivityCellRecord& cell : g_OprateCellData(record)) all.push_back(std::move(cell));
  // Sorted by the member's place in the group and then by cell id: place 1 with id 9 comes before
  // place 2 with id 3.
  std::ranges::sort(all, {}, [](const ActivityCellRecord& cell) {
    return std::pair(int(mydb_huodongzhu_tbl[cell.mainid]["组位置"]), cell.id);
  });
  return all;
}

void ActivityPage::introduce(int mainId, int timed) const {
  // A page does not know its hub, so it looks for the one whose window contains it. If `timed` is
  // 0, the time is that of mainId itself.
  for (ActivityHub* hub : hubs())
    if (hub->root() && root().isBelow(*hub->root())) hub->introduce(mainId, timed ? timed : mainId);
}

void ActivityPage::leave(NodeRef screen) const {
  // With no screen to go to, the hub stays open.
  if (!screen) return;
  PushUI(screen);
  closeHub();
}

void ActivityPage::closeHub() const {
  for (ActivityHub* hub : hubs())
    if (hub->root() && root().isBelow(*hub->root())) return hub->close();
}

HostedSlot::HostedSlot(std::string name, std::vector<int> pageTypes, std::vector<ActivityMenu> onlyIn, Heading heading)
    : SlotBase(std::move(name)), heading(heading), pageTypes(std::move(pageTypes)), onlyIn(std::move(onlyIn)) {
  // Slots limited to certain menus go to the front, so pageFor() meets them before a general page
  // for the same type. The member is read through `this`, since the parameter of the same name has
  // been moved from.
  hostedPages().insert(this->onlyIn.empty() ? hostedPages().end() : hostedPages().begin(), this);
}

bool HostedSlot::draws(int mainId) const {
  if (!onlyIn.empty() && !std::ranges::count(onlyIn, menuOf(mainId))) return false;
  // everyGroup among the page types makes a page accept any activity that belongs to a group.
  return has(pageTypes, mainId) || (groupOf(mainId) && std::ranges::count(pageTypes, everyGroup));
}

void HostedSlot::show(const ActivityDetailRecord& record, const NodeRef& area, int forTab) {
  // A page is kept for one tab only. For another tab it is closed here and made afresh below, so
  // that nothing of the former activity remains.
  if (changeTo(tab, forTab)) close();
  // Must be read before setVisible(): an open but hidden page is one that the player comes back
  // to. A page that was closed just above counts as new.
  const bool returns = *this && !visible();
  if (!*this) {
    const NodeRef root = hold(make());
    area->add(Held<Node>(&*root));
  }
  setVisible(true);
  auto& shown = static_cast<ActivityPage&>(*page);
  // The page has the new record before returned() is called, so that function can rely on it.
  shown.take(record);
  if (returns) shown.returned();
}

NodeRef HostedSlot::openSample() {
  for (const bool withTab : {true, false})  // prefers an activity with a tab
    for (const TableRow activity : mydb_huodongzhu_tbl) {
      const int mainId = activity.key();
      const auto hub = std::ranges::find(hubs(), menuOf(mainId), [](const ActivityHub* hub) { return hub->form.menu; });
      // The first round skips activities without a tab, the second those with one. Those that this
      // slot does not draw, or whose menu has no hub, are skipped in both.
      if (!draws(mainId) || hub == hubs().end() || lacksTab((*hub)->form, mainId) == withTab) continue;
      (*hub)->close();
      // Set after the hub has been closed and before it opens, so that the new window's
      // constructor takes it.
      wantedType = pageTypeOf(mainId);
      const NodeRef opened = (*hub)->open();
      (*hub)->show({.subid = mainId});  // until the answer comes
      return opened;
    }
  return {};
}
