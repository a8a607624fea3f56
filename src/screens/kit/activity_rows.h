// Rows for the entries of an activity: rewards, and a button that claims them.
//   list("rows").renew<RewardLine>(cells(), {.gap = 8});
// If the rows of a page say more, derive a class and add to the text:
//   struct Progress : RewardLine {
//     void draw(const ActivityCellRecord& cell) override {
//       RewardLine::draw(cell);
//       add(markup(20, COLOR_RICH::Green, "（12/20）"));
//     }
//   };
#pragma once
#include "base/row.h"
#include "screens/kit/reward_row.h"
#include "state/activities.h"

std::vector<Reward> rewardsOf(const ActivityCellRecord&);

std::string timeLeftOf(const ActivityDetailRecord&, std::string_view caption = "剩余时间：");

// A button with three states: a stamp replaces it when the reward has been claimed; it has a dot while the reward can be claimed;
// else it is grey.
struct ClaimButton {
  Tag button = "claim", stamp = "stamp", dot = "dot";
};
void showClaim(const Widgets&, const ClaimButton&, bool can, bool had);
void showClaim(const Widgets&, const ClaimButton&, const ActivityCellRecord&);

// The layout needs a "text", a button "claim" and, for showClaim, a "stamp" and a "dot".
class ClaimLine : public Row<ActivityCellRecord> {
 public:
  // Writes the text from the entry's row in huodongzi, and shows the state of the button.
  void draw(const ActivityCellRecord&) override;

 protected:
  explicit ClaimLine(std::string_view layout);
  void add(std::string_view markup);                              // appends to the text
  void caption(std::string_view markup, std::string_view stamp);  // sets the words of the button and of the stamp
  // Writes a text in which "##" marks the place for the hero's progress, such as "(75/60)".
  void writeProgress(const ActivityCellRecord&, std::int64_t reached);
  // For rewards that can be earned several times by spending or recharging: writes how often that is still possible, and how many
  // rewards can be claimed now.
  void tellSteps(const ActivityCellRecord&, std::string_view wordsColour, std::string_view countColour);
};

class RewardLine : public ClaimLine {
 public:
  // The layout has room for six rewards.
  explicit RewardLine(std::size_t places = 5, std::string_view layout = "特惠活动10") : ClaimLine(layout), places(places) {}
  void draw(const ActivityCellRecord&) override;

 private:
  const std::size_t places;
};

// A row without a button, for rewards that the server sends by itself, such as those of a ranking. A "note" on the right says so.
class PrizeLine : public Row<ActivityCellRecord> {
 public:
  PrizeLine() : Row("特惠活动5") {}
  void draw(const ActivityCellRecord&) override;
};

// An exchange of up to four things for a reward.
class ExchangeLine : public ClaimLine {
 public:
  ExchangeLine();
  void draw(const ActivityCellRecord&) override;
};
