// The result of a fight: what it has brought, buttons to continue, and a countdown that continues by itself. The panel closes
// when the hero leaves the map of the fight.
#pragma once
#include <functional>
#include <string>
#include <vector>

#include "base/page.h"
#include "screens/kit/reward_row.h"

class ResultPanel : public Page {
 protected:
  explicit ResultPanel(std::string_view layout);  // closes an open question

  // Lets a button close the panel and then call `act`.
  void leadOn(Tag button, std::function<void()> act = {}, Sound = Sound::close);
  // Does the same after some seconds. The text shows the remaining ones before `words`.
  void leadOnIn(Tag text, int seconds, const std::string& words, std::function<void()> act);
  // Wraps a function that takes the hero to the next fight. If the server refuses that, he leaves, since nothing is left to do
  // here.
  static std::function<void()> orLeave(std::function<void()> goOn);
  enum Icons { tellWhatTheyAre, ignoreTaps };
  void showGains(const RewardSlots&, const std::vector<Reward>&, Icons = tellWhatTheyAre) const;

 private:
  void belongHere();
  bool belongs = false;
  Timer untilEnd;
};
