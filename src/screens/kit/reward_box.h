// The window of a reward box in an activity: its content, and a button to claim it.
//   struct Jinyu_Reward : RewardBox {
//     explicit Jinyu_Reward(const ActivityCellRecord& cell) : RewardBox(cell, {.text = "...", .rewards = "..."}) {}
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
    bool claimable = true;     // false: the window only shows the content
  };
  RewardBox(const ActivityCellRecord&, const Content&);

 private:
  Asker asker{*this};
};
