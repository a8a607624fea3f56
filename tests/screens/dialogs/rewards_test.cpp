/*
 * Checks the window in which a reward is claimed under a condition, and the pop-ups that lay
 * rewards out in one row or two. Tests look at which of the fixed slot tags are shown and collect
 * function calls in events, so they can compare the layout as well as the moment of a call. The
 * claim window holds on to its reward while the condition fails; pop-ups may lie on each other
 * until the login ends.
 */
#include "base/per_login.h"
#include "client.h"
#include "screens/dialogs.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

constexpr int gold = 701001, ingots = 701002;

class RewardDialogs : public Client {
 protected:
  std::vector<std::string> events;
  std::function<void()> note(const char* event) {
    return [this, event] { events.push_back(event); };
  }
  std::vector<int> shownOf(std::initializer_list<int> tags) {
    std::vector<int> result;
    // copy_if keeps the order of the tags, so a test sees which slots are filled and not merely
    // how many.
    std::ranges::copy_if(tags, std::back_inserter(result), [this](int tag) { return shows(tag); });
    return result;
  }
};

TEST_F(RewardDialogs, AClaimShowsUpToFiveRewards) {
  constexpr int claim = 15882, cross = 8219;
  const auto slots = [this] { return shownOf({24139, 64132, 49393, 60453, 53007}); };
  // Each reward is an item and a number, divided by a colon. 701001 comes twice and fills two
  // slots, so equal items aren't added up. Names count from 0, which makes "reward name1" that of
  // 701002.
  PushUI(UI_Common_GetRewardTips("达到500点", "701001:500|701002:3|701001:1", [] { return true; }, note("claimed")));
  EXPECT_THAT(slots(), ElementsAre(24139, 64132, 49393));
  EXPECT_EQ(text(Tag("reward name1")), "元宝");
  tap(claim);
  EXPECT_THAT(events, ElementsAre("claimed"));
  EXPECT_FALSE(shows(claim));

  bool reached = true;
  const auto offer = [&] {
    // reached is captured by reference, so the condition can change while the window is open.
    // Seven rewards are given, of which five find a slot.
    PushUI(UI_Common_GetRewardTips(
        "", "701001:1|701001:2|701001:3|701001:4|701001:5|701001:6|701001:7", [&reached] { return reached; }, note("claimed")));
  };
  offer();
  EXPECT_EQ(slots().size(), 5u);
  reached = false;  // for example, because the day has ended
  pass(0.1);
  // While the condition fails, a tap neither claims nor closes. The same window works again as
  // soon as the condition holds.
  tap(claim);
  EXPECT_TRUE(shows(claim));
  reached = true;
  pass(0.1);
  tap(claim);
  EXPECT_FALSE(shows(claim));
  EXPECT_EQ(events.size(), 2u);

  offer();
  tap(cross);
  EXPECT_FALSE(shows(claim));
  EXPECT_EQ(events.size(), 2u);
}

class RewardPopUps : public RewardDialogs {
 protected:
  static constexpr Tag mask = "mask";
  static constexpr int cross = 33859, claim = 8787454;
  std::vector<int> firstRow() { return shownOf({45750, 19672, 61411, 53532, 8976745, 44508}); }
  std::vector<int> secondRow() { return shownOf({457502, 196722, 614112, 535322, 89767452, 89767462}); }
};

TEST_F(RewardPopUps, StandInOneRowOrTwo) {
  PushUI_RewardCommonTips({});
  EXPECT_FALSE(shows(claim));
  // Up to five rewards stand in one row. From six on they are halved, with the odd one below: 7
  // gives 3 and 4. Each row ends at six, so 14 still shows 6 and 6.
  const struct {
    std::size_t items, first, second;
  } cases[] = {{1, 1, 0}, {5, 5, 0}, {6, 3, 3}, {7, 3, 4}, {11, 5, 6}, {12, 6, 6}, {14, 6, 6}};
  for (const auto& [items, first, second] : cases) {
    PushUI_RewardCommonTips(std::vector<RewardItem>(items, {.itemID = gold, .itemNum = 5}));
    EXPECT_EQ(firstRow().size(), first) << items;
    EXPECT_EQ(secondRow().size(), second) << items;
    tap(cross);
  }
}

TEST_F(RewardPopUps, MarkWhatIsSpecial) {
  // The third value picks the badge. Left out, it shows none, whereas 0 has a picture of its own.
  PushUI_RewardCommonTips({{gold, 5}, {gold, 5, 2}, {gold, 5, 3}, {gold, 5, 0}});
  EXPECT_FALSE(shows(Tag("badge0")));
  const auto picture = [this](int tag) { return shown(tag)->find<Image>(tag)->path(); };
  EXPECT_THAT(picture(31286), testing::HasSubstr("xingyun"));
  EXPECT_THAT(picture(29555), testing::HasSubstr("super"));
  EXPECT_THAT(picture(58847), testing::HasSubstr("ewai1"));
}

TEST_F(RewardPopUps, RunTheirFunctionOnceAtItsTime) {
  // Notes whether the dialog was still there when the function ran: claimed means before closing,
  // closed means after it.
  const auto claimed = [this] { events.push_back(shows(claim) ? "claimed" : "closed"); };
  const struct {
    bool canClaim, onlyOnClose;
    int button;
    std::vector<std::string> told;
  } cases[] = {{true, false, claim, {"claimed"}}, {true, false, mask, {}},         {true, false, cross, {}},
               {true, true, claim, {"closed"}},   {false, true, mask, {"closed"}}, {false, true, cross, {"closed"}}};
  for (const auto& [canClaim, onlyOnClose, button, told] : cases) {
    PushUI_RewardCommonTips({{gold, 5}}, {.fn = claimed, .canClaim = canClaim, .onlyOnClose = onlyOnClose});
    if (button == mask) {  // the middle of the mask is covered by the dialog
      tapAt({20, 20});
    } else {
      tap(button);
    }
    EXPECT_EQ(std::exchange(events, {}), told);
    EXPECT_FALSE(shows(claim));
  }
}

TEST_F(RewardPopUps, LieOnEachOtherUntilTheLoginEnds) {
  PushUI_RewardCommonTips({{gold, 5}}, {.title = "first"});
  PushUI_RewardCommonTips({{ingots, 5}}, {.title = "second"});
  // Both pop-ups carry the same tags, and the tap must reach the newer one and close that one
  // alone.
  tap(claim);
  EXPECT_TRUE(reads("first") && !reads("second"));
  endLogin();
  EXPECT_FALSE(shows(claim));
}

}  // namespace
