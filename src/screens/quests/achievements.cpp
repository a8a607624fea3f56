/*
 * Builds two pages from one table: the achievements, by tab and filter, and the rewards for
 * points, which are rows of the same table with a type of their own. Each update reads the table
 * and the achievements state afresh and hands the lists entries that carry their display state.
 * Claims from both pages go through claim, which sends the request and after an answer may reset
 * the achievements page. The free functions around it reach that page through its slot, as they
 * are declared before its class.
 */
#include "state/achievements.h"

#include <algorithm>

#include "base/red_dots.h"
#include "base/request_end.h"
#include "base/screen.h"
#include "engine/image.h"
#include "screens/kit/means.h"
#include "screens/kit/reward_row.h"
#include "screens/kit/slots.h"
#include "state/function_gate.h"

namespace {

using namespace COLOR_RICH;

// The order is the sort order of the lists: what can be claimed comes first, what has been claimed
// last.
enum State { claimable, incomplete, claimed };
struct Entry {
  TableRow row;
  State state;
};
enum Filter { all, open, complete };

constexpr int everyTab = 0;
// Types below achievementPoints are achievements and that type itself marks a reward for points.
// Neither page shows rows of a higher type.
bool isAchievement(const TableRow& row) { return row["类型"] < achievementPoints; }

std::vector<Entry> entriesOf(int tab, Filter filter) {
  std::vector<Entry> entries;
  for (const TableRow row : mydb_chengjiu_tbl) {
    if (!isAchievement(row) || (tab != everyTab && row["页签"] != tab)) continue;
    const bool met = achievements->isMet(row), had = achievements->isClaimed(row);
    // The complete list keeps whatever is met or has been claimed. The other lists leave out a
    // hidden achievement until it is met.
    if (filter == complete ? !met && !had : !met && row["隐藏成就"] != 0) continue;
    if (filter == open && met) continue;
    // An achievement that was claimed but is no longer met counts as claimed in the complete list
    // only; elsewhere it is incomplete again.
    entries.push_back({row, had && (met || filter == complete) ? claimed : met ? claimable : incomplete});
  }
  // The open list holds nothing but incomplete entries, so sorting it would change nothing. The
  // stable sort keeps the table's order within a state.
  if (filter != open) std::ranges::stable_sort(entries, {}, &Entry::state);
  return entries;
}

// Leaves out rewards for points, which have a dot of their own through holdsStepToClaim.
bool holdsClaim(int tab) {
  for (const TableRow row : mydb_chengjiu_tbl)
    if (isAchievement(row) && (tab == everyTab || row["页签"] == tab) && achievements->canClaim(row)) return true;
  return false;
}
bool holdsStepToClaim() {
  for (const TableRow row : mydb_chengjiu_tbl)
    if (row["类型"] == achievementPoints && achievements->canClaim(row)) return true;
  return false;
}

// Serves the rows of both pages, so their layouts have to use the same widget names. The button
// stays visible but grey until the reward can be claimed, and then gives way to the claimed mark.
void showState(const Widgets& on, State state) {
  on.showIf(state != claimed, "claim");
  on.showIf(state == claimed, "claimed");
  on.showIf(state == claimable, "ready");
  on.grey("claim", state != claimable);
  on.write("claim text", state == claimable ? "领取奖励" : "未完成");
}

// Claims a reward. Its entry then moves down, so the page shows the start of the list again, in the tab where the player has last
// claimed an achievement. If he has chosen another tab or filter before the answer, the list stays as it is.
void rememberTab();
void showWholeTab();
std::pair<int, Filter> partInView();  // the chosen tab and filter
void claim(const TableRow& row) {
  if (isAchievement(row)) rememberTab();
  // The part in view is captured when the request goes out and compared when the answer comes. If
  // the player claims in tab 3 under the open filter and stays there, he ends up in tab 3 with the
  // filter at all.
  send_msg_3_111(row["类型"], row["子类型|Index"]).movesRows().whenEnded([before = partInView()](bool answered) {
    if (answered && partInView() == before) showWholeTab();
  });
}

std::string share(std::int64_t value, const Cell& wanted) {
  return markup(22, Green, "（" + std::to_string(value) + "/" + wanted + "）");
}

class AchievementRow : public Row<Entry> {
 public:
  AchievementRow() : Row("成就系统3") {
    onTap("claim", [this] { claim(entry().row); });
  }
  void draw(const Entry& entry) override {
    const int kind = entry.row["类型"];
    write("content", markup(22, PaleGold, entry.row["成就内容"]));
    g_InitItemCell(*this, {.slots = inRow("reward", 6), .scale = 0.7f}, readRewards(entry.row["前端展示"]));
    showState(*this, entry.state);
    // Progress is written only for a type that counts something, and only if the row asks for it.
    const bool counts = !isConditionKind(kind) && entry.row["显示数量"] == 1;
    write("share", counts ? share(achievements->count(kind), entry.row["需求值"]) : "");
  }
};

using Tab = std::pair<int, std::string>;  // the tab's number in the table, and its name

class Achievement_Main;

class TabRow : public Row<Tab> {
 public:
  explicit TabRow(Achievement_Main* page) : Row("成就系统4"), page(page) {
    onTap("tab", [this] { choose(); });
  }
  void draw(const Tab&) override;

 private:
  void choose() const;
  Achievement_Main* const page;
};

class Achievement_Main : public Page {
 public:
  Achievement_Main() : Page("成就系统") {
    hideHud();
    onTap("close", [this] { close(); });
    onTap("icon", [] {
      if (achievements->hasIcon()) return send_msg_3_112();
      PushMsg("未激活成就图标");
    });
    onTap("steps", [] { openSteps(); });
    write("icon name", "成就小图标");
    for (const auto& [button, caption, words, wanted] : filters) {
      write(caption, words);
      // The tab is read at the tap, not when the button is set up, so a filter applies to the tab
      // chosen at that moment.
      onTap(button, [this, wanted = wanted] { select(tab, wanted); });
    }
    listen(achievementsChanged, [this] { update(); });
    // Asks for the achievements again when the hero's means have changed, checking once a second
    // so that a burst of changes costs one request.
    every(1, [this] {
      if (means.changed()) send_msg_3_110();
    });
    send_msg_3_110();
    update();
  }

  void update() override {
    picture("icon", achievements->showsIcon() ? "res/UIEditor/Ostrel/zhuangbei/gouxuan2.png"
                                              : "res/UIEditor/Ostrel/zhuangbei/gouxuan1.png");
    // The map sorts the tabs by number, which puts everyTab, 0, before positive ones. try_emplace
    // keeps the name from the first row of each tab.
    std::map<int, std::string> tabs{{everyTab, "总览"}};
    for (const TableRow row : mydb_chengjiu_tbl)
      if (isAchievement(row)) tabs.try_emplace(row["页签"], row["类型名称"]);
    list("tabs").renew<TabRow>(std::vector<Tab>(tabs.begin(), tabs.end()), {.gap = 6}, this);
    for (const auto& [button, caption, words, wanted] : filters)
      widget<Image>(button)->wear(wanted == filter ? "tab.on" : "tab.off");
    list("entries").renew<AchievementRow>(entriesOf(tab, filter), {.gap = 6});
    showIf(holdsStepToClaim(), "steps dot");
    showPoints();
  }

  // Ignores a tap on what is already shown. showStart has no such test, because after a claim the
  // list must go back to its start even if tab and filter stay the same.
  void select(int wantedTab, Filter wanted) {
    if (part() != std::pair(wantedTab, wanted)) showStart(wantedTab, wanted);
  }
  void showStart(int wantedTab, Filter wanted) {
    tab = wantedTab;
    filter = wanted;
    list("entries").clear();  // so that it scrolls back to the start
    update();
  }
  int chosen() const { return tab; }
  std::pair<int, Filter> part() const { return {tab, filter}; }
  int tabOfClaim = everyTab;  // where the player has last claimed an achievement

 private:
  static void openSteps();

  // Takes the first step whose threshold isn't below the points, so the table has to list the
  // steps in rising order. With steps 100, 200 and 500, 150 points show 150/200 and a bar at 0.75;
  // 600 points stay at the last step with a full bar.
  void showPoints() const {
    const int points = achievements->points();
    TableRow step;
    for (const TableRow row : mydb_chengjiu_tbl) {
      if (row["类型"] != achievementPoints) continue;
      step = row;
      if (row["需求值"] >= points) break;
    }
    show({"way", "steps"}, static_cast<bool>(step));  // the table may have no rewards for points
    const float wanted = step["需求值"];
    const Ref<Image> bar = widget<Image>("progress fill");
    bar->showLeft(bar->size().width * (wanted > 0 ? std::min(static_cast<float>(points) / wanted, 1.f) : 0));
    write("points", std::to_string(points));
    write("next step", step["成就内容"] + std::string("可领取奖励"));
    write("share", std::to_string(points) + "/" + step["需求值"]);
  }

  struct FilterButton {
    Tag button, caption;
    const char* words;
    Filter filter;
  };
  static constexpr FilterButton filters[] = {
      {"all", "all text", "全部", all}, {"open", "open text", "未完成", open}, {"complete", "complete text", "已完成", complete}};
  int tab = everyTab;
  Filter filter = all;
  Means means;
};

void TabRow::draw(const Tab& tab) {
  const auto& [number, name] = tab;
  widget<Image>("tab")->wear(number == page->chosen() ? "tab.side.on" : "tab.side.off");
  write("tab name", name);
  // Shows completed against listed achievements. Hidden ones join the second number when they are
  // met, so the total can grow.
  write("count",
        "（" + std::to_string(entriesOf(number, complete).size()) + "/" + std::to_string(entriesOf(number, all).size()) + "）");
  showIf(holdsClaim(number), "dot");
}
void TabRow::choose() const {
  // Another tab starts with the filter at all, whatever was chosen before.
  if (entry().first != page->chosen()) page->select(entry().first, all);
}

Slot<Achievement_Main> page;
// Needs an open page, which holds when an achievement is claimed, as its row belongs to that page.
// The answer may come after the page has closed, so showWholeTab tests for it.
void rememberTab() { page->tabOfClaim = page->chosen(); }
void showWholeTab() {
  if (page) page->showStart(page->tabOfClaim, all);
}
// Without a page this is a fixed pair, which can equal the one captured before the page closed. An
// equal pair is therefore no proof that the page is still there.
std::pair<int, Filter> partInView() { return page ? page->part() : std::pair(everyTab, all); }

// --- Rewards for points

class StepRow : public Row<Entry> {
 public:
  StepRow() : Row("成就系统2") {
    onTap("claim", [this] { claim(entry().row); });
  }
  void draw(const Entry& entry) override {
    write("content", entry.row["成就内容"]);
    picture("emblem", "res/UIEditor/Ostrel/wudoudahui/" + entry.row["成就图标"] + ".png");
    g_InitItemCell(*this, {.slots = inRow("reward", 4), .scale = 0.7f}, readRewards(entry.row["前端展示"]));
    showState(*this, entry.state);
    write("share", share(achievements->points(), entry.row["需求值"]));
  }
};

class Achievement_Reward : public Page {
 public:
  Achievement_Reward() : Page("成就系统1") {
    onTap("close", [this] { close(); });
    listen(achievementsChanged, [this] { update(); });
    update();
  }
  void update() override {
    // Unlike in entriesOf, a step that isn't met is incomplete here even if it has been claimed.
    std::vector<Entry> steps;
    for (const TableRow row : mydb_chengjiu_tbl)
      if (row["类型"] == achievementPoints)
        steps.push_back({row, !achievements->isMet(row) ? incomplete : achievements->isClaimed(row) ? claimed : claimable});
    std::ranges::stable_sort(steps, {}, &Entry::state);
    list("steps").renew<StepRow>(std::move(steps), {.gap = 6});
  }
};

Slot<Achievement_Reward> rewards;
void Achievement_Main::openSteps() { PushUI(rewards.open()); }

const FunctionOpener opener{features::achievements, [] { return page.open(); }};
// Covers both pages: achievements in all tabs and the rewards for points.
const RedDot dot{"g_Achievement_MainRedState", [] { return holdsClaim(everyTab) || holdsStepToClaim(); }};

}  // namespace
