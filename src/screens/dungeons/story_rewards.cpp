// Further rewards of the story: those for spirits, and the result of a sweep.
#include <algorithm>

#include "base/screen.h"
#include "screens/dungeons.h"
#include "screens/kit/asker.h"
#include "screens/kit/reward_row.h"
#include "screens/kit/slots.h"
#include "state/dungeons.h"
#include "state/known_items.h"

namespace {

// Shows one reward of a sub-chapter and lets the player claim it. Whether the threshold is reached
// is settled when the page opens; whether the reward is claimed is read again at each
// stagesChanged.
class FB_LingQiReward : public Page {
 public:
  FB_LingQiReward(int subId, int place, int spirits, int threshold)
      : Page("奖励领取"), subId(subId), place(place), reached(spirits >= threshold) {
    // The place counts from 1, so 0 or a place past the end would read outside the rewards.
    // UI_FB_LingQiReward() checks the range before it opens the page.
    const TableRow reward = Instances::spiritRewards(subId)[place - 1];
    write("condition", markup(22, COLOR_RICH::PaleGold, "达到" + reward["所需灵气"]) +
                           "</Tres/UIEditor/Ostrel/FB/hongqiu.png,0,-17T/>" + markup(22, COLOR_RICH::PaleGold, "可领取"));
    g_InitItemCell(*this, {.slots = inRow("slot", 5), .names = inRow("name", 5)}, readRewards(reward["奖励"]));
    onTap("close", Sound::close, [this] { close(); });
    onTap("claim", Sound::close, [=, this] {
      const Asker::Answer answered(asker);
      SendMsg_2_98(subId, place);
      close();
    });
    listen(stagesChanged, [this] { update(); });
    update();
  }

  void update() override {
    const bool claimed = InstanceInfo->getLingqiPrizeByID(subId, place);
    write("claim text", claimed ? "已领取" : "领取");
    grey("claim", claimed || !reached);
  }

 private:
  Asker asker{*this};
  const int subId, place;
  const bool reached;
};

// The result of a sweep. It shows the runs one after the other, and their items one by one.
class FBSweep : public Page {
 public:
  FBSweep(std::vector<StageGains> given, int code) : Page("奖励掉落"), runs(std::move(given)), code(code) {
    // The runs are shown in the order of the vector, so they are sorted by their number first.
    std::ranges::sort(runs, {}, &StageGains::subindex);
    list("runs")->setGap(12);
    list("runs")->showBar(false);
    onTap("close", Sound::close, [this] { close(); });
    // Stays grey until showNext() has shown the last run.
    grey("close");
    every(0.1, [this](float seconds) { return showNext(seconds); });
  }

 private:
  // Called about ten times a second; true asks for another call. untilNext starts at 0, so the
  // first call shows a run at once. Each run then sets the pause before the next one.
  bool showNext(float seconds) {
    untilNext -= seconds;
    if (untilNext > 0) return true;
    constexpr int bagFull = 6, messages = 40000;
    // Reached only after the pause of the last run, so its items have had their time. With no runs
    // at all this happens at the first call.
    if (shown == runs.size()) {
      grey("close", false);
      // A full bag, code 6, brings message 40006.
      if (code == bagFull) PushMsg(messages + code);
      return false;
    }
    const StageGains& run = runs[shown++];
    // The pause grows with the items: three take 0.45 seconds, matching the steps of 0.15 in
    // append(), while one or none takes 0.2.
    untilNext = run.items.size() > 1 ? 0.15f * static_cast<float>(run.items.size()) : 0.2f;
    append(run);
    return true;
  }

  void append(const StageGains& run) {
    const Widgets row("奖励掉落1");
    const auto amount = [&](Tag tag, const char* name, std::int64_t count) {
      row.write(tag, markup(20, COLOR_RICH::Green, name + std::to_string(count)));
    };
    row.write("run", "第" + std::to_string(run.subindex) + "次");
    amount("gold", "金币+", run.gold);
    amount("experience", "经验+", run.exp);
    amount("souls", "魂魄+", run.soul);
    row.showIf(run.items.empty(), "nothing");
    std::vector<Reward> items;
    // The row has five slots, so further items aren't shown.
    for (const Drop& drop : run.items)
      if (items.size() < 5) items.push_back({drop.itemid, static_cast<double>(drop.itemcount)});
    const std::vector slots = inRow("slot", 5);
    g_InitItemCell(row, {.slots = slots, .names = inRow("name", 5), .scale = 0.9f, .nameSize = 18}, items);
    // The items start one after the other, at 0, 0.15, 0.3 seconds and so on.
    for (std::size_t i = 0; i < items.size(); ++i) popIn(*row.widget(slots[i]), 0.15f * static_cast<float>(i));
    list("runs")->append(Held<Node>(&row.root()));
    list("runs")->toEnd();
  }

  // Lets an item drop into its place, large at first. It is transparent before, not hidden, because hidden nodes get no place in
  // the row.
  static void popIn(Node& slot, float delay) {
    slot.setOpacity(0);
    slot.run(sequence({wait(delay), call([&slot] {
                         slot.setOpacity(255);
                         // The slot jumps up by 100 and sinks back by the same amount, so it ends
                         // where it was laid out. The fall takes 0.3 seconds, just as long as the
                         // two scalings that follow in the sequence.
                         slot.moveBy(0, 100);
                         slot.setScale(1.5f);
                         slot.run(moveBy(0.3f, {0, -100}));
                       }),
                       scaleTo(0.1f, 2), scaleTo(0.2f, 1)}));
  }

  std::vector<StageGains> runs;
  const int code;
  std::size_t shown = 0;
  float untilNext = 0;
};

// With 12 spirits and a threshold of 8 the reward counts as reached, so only an earlier claim
// would make the button grey.
Slot<FB_LingQiReward> reward{[] { return UI_FB_LingQiReward(101, 2, 12, 8); }};
Slot<FBSweep> sweep{[] {
  return sweep.open(
      std::vector<StageGains>{{1, 23500, 360000, 135, {{items::roughStone, 3}, {items::largePotion, 2}, {items::brokenJade, 1}}},
                              {2, 23500, 360000, 135, {}},
                              {3, 23500, 360000, 135, {{901003, 1}, {items::skillPage, 2}}}},
      0);
}};

const Listening swept = stageSwept.listen([](const std::vector<StageGains>& runs, int code) { PushUI(sweep.open(runs, code)); });

}  // namespace

NodeRef UI_FB_LingQiReward(int subId, int place, int spirits, int threshold) {
  const int places = static_cast<int>(Instances::spiritRewards(subId).size());
  // A place outside the sub-chapter's rewards opens nothing and gives an empty reference, which
  // callers must expect.
  return place >= 1 && place <= places ? reward.open(subId, place, spirits, threshold) : NodeRef();
}
