#include "state/achievements.h"

#include <algorithm>

#include "base/function_gate.h"
#include "base/red_dots.h"
#include "base/roles.h"
#include "base/screen.h"
#include "engine/image.h"
#include "screens/kit/reward_row.h"

namespace {

using namespace COLOR_RICH;

enum State { claimable, incomplete, claimed };
struct Entry {
  TableRow row;
  State state;
};
enum Filter { all, open, complete };

constexpr int everyTab = 0;
bool isAchievement(const TableRow& row) { return row["类型"] < achievementPoints; }

std::vector<Entry> entriesOf(int tab, Filter filter) {
  std::vector<Entry> entries;
  for (const TableRow row : mydb_chengjiu_tbl) {
    if (!isAchievement(row) || (tab != everyTab && row["页签"] != tab)) continue;
    const bool met = achievements->isMet(row), had = achievements->isClaimed(row);
    if (filter == complete ? !met && !had : !met && row["隐藏成就"] != 0) continue;
    if (filter == open && met) continue;
    entries.push_back({row, had && (met || filter == complete) ? claimed : met ? claimable : incomplete});
  }
  if (filter != open) std::ranges::stable_sort(entries, {}, &Entry::state);
  return entries;
}

bool holdsClaim(int tab) {
  for (const TableRow row : mydb_chengjiu_tbl)
    if (isAchievement(row) && (tab == everyTab || row["页签"] == tab) && achievements->canClaim(row)) return true;
  return false;
}
bool holdsStepToClaim() {
  for (const TableRow row : mydb_chengjiu_tbl)
    if (!isAchievement(row) && achievements->canClaim(row)) return true;
  return false;
}

struct ClaimMarks {
  int button, caption, ready, had;
};
void showState(const Widgets& on, const ClaimMarks& marks, State state) {
  on.showIf(state != claimed, marks.button);
  on.showIf(state == claimed, marks.had);
  on.showIf(state == claimable, marks.ready);
  on.grey(marks.button, state != claimable);
  on.write(marks.caption, state == claimable ? "领取奖励" : "未完成");
}

void claim(const TableRow& row) { send_msg_3_111(row["类型"], row["子类型|Index"]); }

std::string share(std::int64_t value, const Cell& wanted) {
  return markup(22, Green, "（" + std::to_string(value) + "/" + wanted + "）");
}

class AchievementRow : public Row<Entry> {
 public:
  AchievementRow() : Row("成就系统3") {
    onTap(26486, [this] { claim(entry().row); });
  }
  void draw(const Entry& entry) override {
    const int kind = entry.row["类型"];
    write(27105, markup(22, PaleGold, entry.row["成就内容"]));
    g_InitItemCell(*this, {.slots = {23001, 47774, 37747, 28626, 64083, 39325}, .scale = 0.7f},
                   readRewards(entry.row["前端展示"]));
    showState(*this, {26486, 31566, 52107, 17148}, entry.state);
    const bool counts = !isConditionKind(kind) && entry.row["显示数量"] == 1;
    write(7136, counts ? share(achievements->count(kind), entry.row["需求值"]) : "");
  }
};

struct Tab {
  int number;
  std::string name;
};

class Achievement_Main;

class TabRow : public Row<Tab> {
 public:
  explicit TabRow(Achievement_Main* page) : Row("成就系统4"), page(page) {
    onTap(20159, [this] { choose(); });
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
    onTap(30121, [this] { close(); });
    onTap(53322, [] {
      if (achievements->hasIcon()) return send_msg_3_112();
      PushMsg("未激活成就图标");
    });
    onTap(23527, [] { openSteps(); });
    write(30168, "成就小图标");
    for (const auto& [button, caption, words, wanted] : filters) {
      write(caption, words);
      onTap(button, [this, wanted = wanted] { select(tab, wanted); });
    }
    listen(achievementsChanged, [this] { update(); });
    send_msg_3_110();
    update();
  }

  void update() override {
    picture(53322, achievements->showsIcon() ? "res/UIEditor/Ostrel/zhuangbei/gouxuan2.png"
                                             : "res/UIEditor/Ostrel/zhuangbei/gouxuan1.png");
    std::vector<Tab> tabs{{everyTab, "总览"}};
    for (const TableRow row : mydb_chengjiu_tbl)
      if (isAchievement(row) && row["页签"] == std::ssize(tabs)) tabs.push_back({row["页签"], row["类型名称"]});
    list(59803).renew<TabRow>(tabs, {.gap = 6}, this);
    for (const auto& [button, caption, words, wanted] : filters)
      widget<Image>(button)->wear(wanted == filter ? "tab.on" : "tab.off");
    list(2962).renew<AchievementRow>(entriesOf(tab, filter), {.gap = 6});
    showIf(holdsStepToClaim(), 30035);
    showPoints();
  }

  void select(int wantedTab, Filter wanted) {
    if (tab == wantedTab && filter == wanted) return;
    tab = wantedTab;
    filter = wanted;
    list(2962).clear();  // from the start again
    update();
  }
  int chosen() const { return tab; }

 private:
  static void openSteps();

  void showPoints() const {
    const int points = achievements->points();
    TableRow step;
    for (const TableRow row : mydb_chengjiu_tbl) {
      if (row["类型"] != achievementPoints) continue;
      step = row;
      if (row["需求值"] >= points) break;
    }
    const float wanted = step["需求值"];
    const Ref<Image> bar = widget<Image>(37378);
    bar->showLeft(bar->size().width * (wanted > 0 ? std::min(static_cast<float>(points) / wanted, 1.f) : 0));
    write(59978, std::to_string(points));
    write(2963, step["成就内容"] + std::string("可领取奖励"));
    write(64081, std::to_string(points) + "/" + step["需求值"]);
  }

  struct FilterButton {
    int button, caption;
    const char* words;
    Filter filter;
  };
  static constexpr FilterButton filters[] = {
      {27970, 63835, "全部", all}, {16485, 41538, "未完成", open}, {65525, 39502, "已完成", complete}};
  int tab = everyTab;
  Filter filter = all;
};

void TabRow::draw(const Tab& tab) {
  widget<Image>(20159)->wear(tab.number == page->chosen() ? "tab.side.on" : "tab.side.off");
  write(61217, tab.name);
  write(27475, "（" + std::to_string(entriesOf(tab.number, complete).size()) + "/" +
                   std::to_string(entriesOf(tab.number, all).size()) + "）");
  showIf(holdsClaim(tab.number), 3568);
}
void TabRow::choose() const {
  if (entry().number != page->chosen()) page->select(entry().number, all);
}

Slot<Achievement_Main> page;

// --- What the points give

class StepRow : public Row<Entry> {
 public:
  StepRow() : Row("成就系统2") {
    onTap(63621, [this] { claim(entry().row); });
  }
  void draw(const Entry& entry) override {
    write(12746, entry.row["成就内容"]);
    picture(28023, "res/UIEditor/Ostrel/wudoudahui/" + entry.row["成就图标"] + ".png");
    g_InitItemCell(*this, {.slots = {42246, 35714, 21088, 19661}, .scale = 0.7f},
                   readRewards(entry.row["前端展示"]));
    showState(*this, {63621, 48441, 33910, 24793}, entry.state);
    write(1869, share(achievements->points(), entry.row["需求值"]));
  }
};

class Achievement_Reward : public Page {
 public:
  Achievement_Reward() : Page("成就系统1") {
    onTap(29992, [this] { close(); });
    listen(achievementsChanged, [this] { update(); });
    update();
  }
  void update() override {
    std::vector<Entry> steps;
    for (const TableRow row : mydb_chengjiu_tbl)
      if (row["类型"] == achievementPoints)
        steps.push_back({row, !achievements->isMet(row)      ? incomplete
                              : achievements->isClaimed(row) ? claimed
                                                             : claimable});
    std::ranges::stable_sort(steps, {}, &Entry::state);
    list(26010).renew<StepRow>(std::move(steps), {.gap = 6});
  }
};

Slot<Achievement_Reward> rewards;
void Achievement_Main::openSteps() { PushUI(rewards.open()); }

const FunctionOpener opener{107, [] { return page.open(); }};
const RedDot dot{"g_Achievement_MainRedState", [] { return holdsClaim(everyTab) || holdsStepToClaim(); }};

}  // namespace
