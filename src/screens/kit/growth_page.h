// A page on which one feature grows: what is particular to it on the left, the growth panel beside it, and at
// the right edge the way to the other features. Its places are chosen by the page; most features have but
// one.
#pragma once
#include <cstdint>
#include <map>

#include "base/page.h"
#include "screens/kit/growth.h"
#include "state/growing.h"

struct GrowthForm {
  const char* layout;
  Tag close, panel;  // close 0: another page hosts it
  Tag art = 0;       // what has grown, see celebrate()
  Tag column = 0;  // the side buttons
  GrowthPanel::Words words;
  bool lockColumn = false;  // while it is short it can't be dragged
};

// A progress bar that glides to its value. Towards another total it starts anew.
class GlidingBar {
 public:
  GlidingBar(const Widgets& page, Tag fill) : page(page), fill(fill) {}
  void show(int value, int most);
  void jump() { total = 0; }  // the next value is another thing's: it stands there at once

 private:
  void draw() const;
  const Widgets& page;
  const Tag fill;
  int total = 0;
  float shown = 0, wanted = 0;
  Timer gliding;
};

class GrowthPage : public Page {
 protected:
  GrowthPage(const Growing&, const GrowthForm&, std::function<void()> raise);

  void update() override;  // called by the constructor of the page itself
  virtual void drawArt() {}
  // What the panel tells of the chosen place; at first its levels, attributes and costs.
  virtual GrowthStep step() const;
  virtual void celebrate();  // what has grown: stars fly around the art
  virtual bool shows(int other) const { return other == place; }  // whether its growth can be seen there
  virtual void stepTaken(bool /*grown*/) {}  // whether it has brought a level
  virtual void refused() {}  // the server has refused a step: a series of them ends
  void ask(const std::function<void()>& send);  // for a step
  void addPills(GrowthStep&) const;  // each gives more as the feature grows
  void tellPills(Tag line, Tag button, std::string_view name);  // what aptitude pills do, and how many he has used

  // For a moment its buttons are dead, so that a tap meant for the last step doesn't pay for one of another kind.
  void rest(double seconds = 2);
  virtual void letRest(bool resting) { panel.grey("act", resting); }

  void choose(int chosen) {
    place = chosen;
    update();
  }

  const Growing& feature;
  bool mayFail = false;  // then he sees what a step has brought before he pays for the next
  int place = 0;
  int raised = 0;  // the place that is celebrated: he may look at another one by now
  GrowthPanel panel;

 private:
  std::map<int, std::int64_t> reached() const;  // at each place, breakthroughs counted with the levels
  const Tag celebrated;
  std::map<int, std::int64_t> before;
  int progress;
};

// Where a level takes several attempts: each fills a bar further, and the player may let them go on by
// themselves.
struct AttemptForm {
  Tag bar, progress, automatic, caption;
  const char *start, *stop;
  bool pastTheLevel = false;  // they go on once it is reached
  bool endsQuietly = false;   // else, when something runs short on the way, it leads to more
};

class AttemptPage : public GrowthPage {
 protected:
  AttemptPage(const Growing&, const GrowthForm&, const AttemptForm&, std::function<void()> attempt);
  void drawArt() override;
  void celebrate() override;      // when a level is reached
  void floatGain(int times = 1);  // of the latest attempt

 private:
  void refused() override { goOn(false); }
  void letRest(bool resting) override;
  void goOn(bool);
  void tryAgain();
  const AttemptForm form;
  GlidingBar bar{*this, form.bar};
  const Tag grown;
  const std::function<void()> attempt;
  bool trying = false;
  int level;
};

// What an attempt has brought rises from the bar; some count several times over.
void floatProgress(Node& bar, int gain, int times = 1);
