// A box among the things that an activity offers: what lies in it, and a button to claim it while it is
// there.
//   struct Jinyu_Reward : RewardBox {
//     explicit Jinyu_Reward(const ActivityCellRecord& cell) : RewardBox(cell, {.text = "...", .rewards =
//     ...}) {}
//   };
#pragma once
#include <string>
#include <string_view>

#include "base/page.h"
#include "screens/kit/asker.h"
#include "state/activities.h"

class RewardBox : public Page {
 protected:
  struct Content {
    std::string text;
    std::string_view rewards;  // "701002:500|702003:3"
    bool claimable = true;     // else it only shows them
  };
  RewardBox(const ActivityCellRecord&, const Content&);

 private:
  Asker asker{*this};
};
