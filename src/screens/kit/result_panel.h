// How a fight has ended: what it gave, buttons that lead on, and a countdown that leads on by itself. Where it leads
// belongs to the map of the fight: when the hero is taken away from there, the panel goes.
#pragma once
#include <functional>
#include <string>
#include <vector>

#include "base/page.h"
#include "screens/kit/reward_row.h"

class ResultPanel : public Page {
 protected:
  explicit ResultPanel(std::string_view layout);  // takes the place of a question that is open

  // Closes the panel, and then acts.
  void leadOn(Tag button, std::function<void()> act = {});
  // The same after some seconds, which stand before the words.
  void leadOnIn(Tag text, int seconds, const std::string& words, std::function<void()> act);
  // What takes the hero on to the next fight. If he is refused there, he leaves: here is nothing left for him to do.
  static std::function<void()> orLeave(std::function<void()> goOn);
  enum Icons { tellWhatTheyAre, ignoreTaps };
  void showGains(const RewardSlots&, const std::vector<Reward>&, Icons = tellWhatTheyAre) const;

 private:
  void belongHere();
  bool belongs = false;
  Timer untilEnd;
};
