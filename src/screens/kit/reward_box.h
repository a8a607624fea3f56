// The window of a reward box: its content, and a button to claim it.
//   struct Jinyu_Reward : RewardBox {
//     explicit Jinyu_Reward(const ActivityCellRecord& cell) : RewardBox(cell, {.text = "...", .rewards = "..."}) {}
//   };
#pragma once
#include <functional>
#include <string>
#include <string_view>

#include "base/page.h"
#include "screens/kit/asker.h"
#include "state/activities.h"

class RewardBox : public Page {
 protected:
  struct Content {
    std::string text;
    std::string_view rewards;       // "701002:500|702003:3"
    std::string_view joiner = ":";  // between an item and its count
    bool claimable = true;          // false: the window only shows the content
  };
  RewardBox(const Content&, std::function<void()> claim);  // the derived page greys "claim" while the player can't
  RewardBox(const ActivityCellRecord&, const Content&);    // of an activity

 private:
  Asker asker{*this};
};
