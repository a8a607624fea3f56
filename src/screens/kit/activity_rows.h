// Rows of what an activity offers: rewards, and a button that claims them.
//   list("rows").renew<RewardLine>(cells(), {.gap = 8});
// A page whose rows say more draws it on top:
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

// Three states: claimed shows a stamp in place of the button; what can be claimed has a live one with a dot, else
// it is grey.
struct ClaimButton {
  Tag button = "claim", stamp = "stamp", dot = "dot";
};
void showClaim(const Widgets&, const ClaimButton&, bool can, bool had);
void showClaim(const Widgets&, const ClaimButton&, const ActivityCellRecord&);

// Its layout has a "text", a button "claim" and, for showClaim, a "stamp" and a "dot".
class ClaimLine : public Row<ActivityCellRecord> {
 public:
  // The text of the row in huodongzi, and the state of its button.
  void draw(const ActivityCellRecord&) override;

 protected:
  explicit ClaimLine(std::string_view layout);
  void add(std::string_view markup);                             // behind the text
  void caption(std::string_view markup, std::string_view stamp);  // of the button, and what it says afterwards
  // For texts with "##", which marks where it says how far the hero has come.
  void writeProgress(const ActivityCellRecord&);
  // For rewards that come again with every so many ingots: how often is left, and how often at once.
  void tellSteps(const ActivityCellRecord&, std::string_view wordsColour, std::string_view countColour);
};

class RewardLine : public ClaimLine {
 public:
  explicit RewardLine(std::size_t places = 5) : ClaimLine("特惠活动10"), places(places) {}  // up to six
  void draw(const ActivityCellRecord&) override;

 private:
  const std::size_t places;
};

// A place of a ranking or the like, whose rewards the server sends by itself.
class PrizeLine : public Row<ActivityCellRecord> {
 public:
  PrizeLine() : Row("特惠活动5") {}
  void draw(const ActivityCellRecord&) override;
};

// Goods at a price, three cards beside each other:
//   list("rows").renew<OfferCard>(cells(), {.gap = 8, .perLine = 3});
class OfferCard : public ClaimLine {
 public:
  // The unit stands behind the player's own limit.
  explicit OfferCard(std::string_view layout = "特惠活动2", const char* unit = "个")
      : ClaimLine(layout), unit(unit) {}
  void draw(const ActivityCellRecord&) override;

 private:
  const char* const unit;
};

// Up to four things that it costs, and what the player gets for them.
class ExchangeLine : public ClaimLine {
 public:
  ExchangeLine();
  void draw(const ActivityCellRecord&) override;
};
