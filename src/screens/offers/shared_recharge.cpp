// Rewards for the sum that all players of the server recharge. It has up to six stages, each with three rewards for every player.
#include <algorithm>

#include "base/red_dots.h"
#include "base/screen.h"
#include "screens/kit/activity_rows.h"
#include "screens/kit/dates.h"
#include "screens/kit/glow.h"
#include "screens/kit/lone_activity.h"
#include "screens/offers.h"
#include "screens/shop.h"
#include "state/per_sign_in.h"

namespace {

constexpr int stages = 6, rewardsPerStage = 3;

std::string minuteOf(std::int64_t seconds) { return dateText(seconds, "%m月%d日%H时%M分"); }

// The card has one item slot, so it shows just the first reward of its offer.
class RewardCard : public ClaimLine {
 public:
  RewardCard() : ClaimLine("竞猜活动同享1") {}
  void draw(const ActivityCellRecord& cell) override {
    ClaimLine::draw(cell);
    std::vector<Reward> rewards = rewardsOf(cell);
    if (rewards.size() > 1) rewards.resize(1);
    g_InitItemCell(*this, {.slots = {Tag("item")}, .names = {Tag("name")}, .nameSize = 24}, rewards);
  }
};

// Shows the stages as boxes along a bar, and the rewards of the chosen one below.
class Activity_Share_2 : public LoneActivity {
 public:
  Activity_Share_2()
      : LoneActivity("有福同享", {.pageType = PageType::sharedRecharge,
                                  .menu = ActivityMenu::Charge,
                                  .closing = Tag("close"),
                                  .sound = Sound::none,
                                  .follows = Means::ingots}) {
    onTap("recharge", [this] { leave(UI_payMain()); });
    list("description").write(markup(20, COLOR_RICH::White, "活动描述：" + mydb_huodongzhu_tbl[mainId]["活动内容描述|text1"]));
    // Until the first record arrives, the bar is empty, the marks and dots are hidden and the
    // boxes have the look of a stage that isn't reached.
    widget<Image>("progress fill")->showLeft(0);
    for (int stage = 0; stage < stages; ++stage) {
      hide({nth("mark1", stage), nth("dot1", stage)});
      FUN_Shader_HD(widget(nth("box1", stage)));
      onTap(nth("box1", stage), [this, stage] {
        if (!record().subid) return;  // the server hasn't told the activity yet
        *chosen = stage;
        update();
      });
    }
  }

  void draw(const ActivityDetailRecord& record) override {
    using namespace COLOR_RICH;
    write("time",
          markup(20, White, "活动时间：") + markup(20, Green, minuteOf(record.begintime) + " - " + minuteOf(record.endsAt())));
    std::vector<ActivityCellRecord> offers = cells();
    // The offers carry no stage number here: their position after this sort decides it, three to a
    // stage.
    std::ranges::stable_sort(offers, {}, [](const ActivityCellRecord& cell) { return int(cell.row()["子条目|subId"]); });
    // Start of a stage's offers, held within the list. With 7 offers, stage 2 covers just index 6,
    // and stage 3 starts and ends at 7, so it is empty.
    const auto rewardsFrom = [&offers](int stage) {
      return offers.begin() + std::min<std::ptrdiff_t>(stage * rewardsPerStage, std::ssize(offers));
    };

    // Without any info the total counts as 0, and the bar stays empty.
    const auto total = static_cast<double>(record.infos.empty() ? 0 : record.infos[0].oavalue);
    // Every stage gets an equal part of the bar, however far apart the thresholds are.
    const float step = widget("progress fill")->size().width / stages;
    float reached = 0;
    double below = 0;
    for (int stage = 0; stage < stages; ++stage) {
      const auto first = rewardsFrom(stage), end = rewardsFrom(stage + 1);
      showIf(first != end, nth("place", stage));
      if (first == end) continue;
      // The first offer speaks for its stage; the thresholds of the others aren't read.
      const double threshold = first->row()["关键字1|key1"].number();
      // Ten units of the threshold make one yuan: 1000 is shown as 100元.
      write(nth("amount1", stage), markup(20, BGold, numberText(threshold / 10) + "元"), Align::centre);
      // Adds the part of this stage that the total has covered. With thresholds 1000 and 3000 and
      // a total of 2000, the first stage adds a whole step and the second (2000 - 1000) / 2000,
      // half a step. Thresholds must rise from stage to stage, since their difference is the
      // divisor.
      reached += step * static_cast<float>(std::clamp((total - below) / (threshold - below), 0., 1.));
      below = threshold;
      const Ref<Image> box = widget<Image>(nth("box1", stage));
      // The box is drawn open once all of its rewards are taken. One reward that can still be
      // claimed is enough for the dot and the glow.
      const bool emptied = std::all_of(first, end, [](const ActivityCellRecord& cell) { return cell.get; });
      const bool waits = std::any_of(first, end, [](const ActivityCellRecord& cell) { return cell.can && !cell.get; });
      box->show(emptied ? "res/UIEditor/Ostrel/meiritask/kaiopen.png" : "res/UIEditor/Ostrel/meiritask/hegold.png");
      (first->can || first->get ? FUN_Shader_Close : FUN_Shader_HD)(box);
      showIf(waits, nth("dot1", stage));
      showGlow(box, waits ? 45066 : 0);
      showIf(stage == *chosen, nth("mark1", stage));
    }
    widget<Image>("progress fill")->showLeft(reached);
    // Copies the chosen stage's offers out of the sorted list; a stage without offers leaves the
    // list of cards empty.
    list("offers").renew<RewardCard>(std::vector(rewardsFrom(*chosen), rewardsFrom(*chosen + 1)), {.gap = 12, .perLine = 3});
  }

 private:
  // Static, so it outlives the page object.
  static inline PerSignIn<int> chosen;  // the chosen stage; kept while the page is closed
};

Slot<Activity_Share_2> page;
// Asks ActivityInfo and not the page, so the dot works while the page is closed.
const RedDot dot{"UI_Activity_Share_2",
                 [] { return ActivityInfo->hasDot(runningActivity(PageType::sharedRecharge, ActivityMenu::Charge)); }};

}  // namespace

NodeRef UI_Activity_Share_2() { return page.open(); }
