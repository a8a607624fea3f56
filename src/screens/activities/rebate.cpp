// Refunds a share of what the player spends. Stars that he lights day by day raise the share; it is paid on the last day.
#include <algorithm>
#include <optional>

#include "base/screen.h"
#include "screens/kit/activity_hub.h"
#include "screens/kit/tabs.h"

namespace {

struct Kind {
  int type;
  const char *tab, *currency, *background;
};
constexpr Kind kinds[] = {{PageType::ingotRebate, "元宝占星", "元宝", "res/UIEditor/Ostrel/jingcaihuodong2/zhanxingdi2.jpg"},
                          {PageType::goldRebate, "金币占星", "金币", "res/UIEditor/Ostrel/jingcaihuodong2/zhanxingdi1.jpg"}};
constexpr int starsShown = 7;

std::int64_t shareOf(const ActivityCellRecord& day) { return day.row()["关键字2|key2"]; }  // in hundredths of a percent
bool canLight(const ActivityCellRecord& day) { return day.can && !day.get && shareOf(day); }

class Rebate : public ActivityPage {
 public:
  Rebate() : ActivityPage("精彩活动26") {
    onTap("claim", [this] {
      if (claimable) claim(*claimable);
    });
  }

  void draw(const ActivityDetailRecord& record) override {
    if (!shown) {  // opens on the activity from which the group has its name
      const int label = pageTypeOf(record.row()["主标签"]);
      tabs.choose(label == kinds[1].type);
      shown = true;
    }
    const auto runs = [&](int tab) { return g_getOpenActivityByType(menuOf(record.subid), kinds[tab].type); };
    if (const int other = 1 - tabs.chosen(); !runs(tabs.chosen()) && runs(other)) tabs.choose(other);
    for (int i = 0; i < 2; ++i) {
      const std::vector<ActivityCellRecord> days = daysOf(i);
      tabs.enable(i, !days.empty());
      tabs.dot(i, std::ranges::any_of(days, canLight));
    }
    drawStars();
  }

 private:
  // Returns the days of a tab. If the table has none for its activity, they are those of the other one, with nothing reached yet.
  std::vector<ActivityCellRecord> daysOf(int tab) const {
    std::vector<ActivityCellRecord> days = cells(kinds[tab].type);
    for (const int mainId : ActivityInfo->openIn(menuOf(record().subid)))
      if (pageTypeOf(mainId) == kinds[tab].type && groupOf(mainId) == groupOf(record().subid) && entriesOf(mainId).empty())
        for (const ActivityCellRecord& day : cells(kinds[1 - tab].type)) days.push_back({.id = day.id, .mainid = mainId});
    return days;
  }

  void change() {
    drawStars();
    if (const auto days = daysOf(tabs.chosen()); !days.empty()) send_msg_28_59(menuOf(days[0].mainid), days[0].mainid);
  }

  // Returns the star to light, counted from 0: one that can be lit now, or else the next one that raises the share. If all are
  // lit, it is the last one.
  static int goalIn(const std::vector<ActivityCellRecord>& days) {
    if (const auto now = std::ranges::find_if(days, canLight); now != days.end()) return static_cast<int>(now - days.begin());
    int lit = 0;
    for (int i = 0; i < std::ssize(days); ++i) {
      if (shareOf(days[i]) && !days[i].get) return i;
      if (shareOf(days[i])) lit = i;
    }
    return lit;
  }

  // Tells what the player has spent, and what share of it comes back.
  void tellFigures(const std::vector<ActivityCellRecord>& days) {
    std::int64_t whole = 0, claimed = 0;
    for (const ActivityCellRecord& day : days) {
      whole += shareOf(day);
      if (day.get) claimed += shareOf(day);
    }
    const std::int64_t spent = days.back().value;
    const std::string currency = kinds[tabs.chosen()].currency;
    const auto tell = [this](Tag label, const std::string& words) { write(label, markup(22, COLOR_RICH::White, words)); };
    tell("spent", "当前已消费" + currency + "：" + std::to_string(spent));
    tell("share", "当前返回比例：" + numberText(static_cast<double>(claimed) / 100) + "%");
    tell("expected", "预计获得" + currency + "：" + std::to_string(spent * claimed / 10000));
    write("days in all", markup(30, COLOR_RICH::Yellow, static_cast<int>(days.size())));
    write("share in all", markup(30, COLOR_RICH::Yellow, std::to_string(whole / 100) + "%"));
  }

  void drawStars() {
    const std::vector<ActivityCellRecord> days = daysOf(tabs.chosen());
    picture("background", kinds[tabs.chosen()].background);
    if (!days.empty()) introduce(days[0].mainid);
    const int count = static_cast<int>(days.size());
    claimable.reset();
    show({"figures", "stars", "sums"}, count > 0);
    hide({"claim", "finished"});
    if (!count) return;
    tellFigures(days);

    // The last day has no star: it pays the refund.
    const int goal = goalIn(days), first = std::max(0, std::min(goal, count - 2)) / starsShown * starsShown;
    const int end = std::min(first + starsShown, count);
    if (goal < end && canLight(days[goal])) claimable = days[goal];
    const ActivityCellRecord& last = days.back();
    const bool over = last.get && !claimable;  // then all stars are lit
    for (int i = 0; i < starsShown; ++i) {
      const int index = first + i;
      const Tag star = nth("star", i);
      showIf(index < end || over, star);
      const ActivityCellRecord day = index < end ? days[index] : ActivityCellRecord();
      const bool big = shareOf(day) > 0, next = index == goal && big && !day.get && !over;
      const NodeRef node = widget(star);
      node->find<Image>("shape")->show(big ? "res/UIEditor/Ostrel/jingcaihuodong2/bigstar.png"
                                           : "res/UIEditor/Ostrel/jingcaihuodong2/xiaostar.png");
      node->find("shape")->setScale(big ? 1 : 0.6f);
      node->find("shape")->setLook(over || index < day.dbindexvalue ? Look::plain : Look::grey);
      node->find<Label>("caption")->write(big && !over ? markup(20, COLOR_RICH::White, "下一目标点") : "");
      node->find<Label>("day")->write(next ? "第" + day.row()["子条目|subId"] + "天" : "");
      node->find("arrow")->setVisible(next);
    }

    const bool payout = !claimable && last.can && !last.get;
    if (payout) claimable = last;
    showIf(claimable.has_value(), "claim");
    write("claim text", payout ? "领取奖励" : "领取返还比例");
    showIf(over, "finished");
    showIf(!over, "figures");
  }

  Tabs tabs{*this, "tabs", {kinds[0].tab, kinds[1].tab}, [this](int) { change(); }};
  bool shown = false;
  std::optional<ActivityCellRecord> claimable;
};

HostedPage<Rebate> page{{PageType::ingotRebate, PageType::goldRebate}};

}  // namespace
