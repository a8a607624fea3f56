// The base class of pages on which a feature grows: on the left what is particular to the feature, beside it the growth panel,
// and at the right edge buttons for other features. A feature has one or several places that grow separately, such as positions
// of equipment; the page chooses one.
#pragma once
#include <cstdint>
#include <map>

#include "base/page.h"
#include "screens/kit/growth.h"
#include "state/growing.h"

struct GrowthForm {
  const char* layout;
  Tag close, panel;  // no `close`: the page is part of another one
  Tag art = 0;       // the picture of what grows, for celebrate()
  Tag column = 0;    // the side buttons
  GrowthPanel::Words words;
  Sound closing = Sound::none;
  bool lockColumn = false;  // the column doesn't scroll while all its buttons fit
};

// A progress bar that moves smoothly to its value. With another total it starts again from 0.
class GlidingBar {
 public:
  GlidingBar(const Widgets& page, Tag fill) : page(page), fill(fill) {}
  void show(int value, int most);
  void jump() { total = 0; }  // the next value belongs to something else, and is shown at once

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

  void update() override;  // the constructor of the derived page has to call it
  virtual void drawArt() {}
  // What the panel shows for the chosen place. This version fills in levels, attributes and costs.
  virtual GrowthStep step() const;
  virtual void celebrate();                                       // lets stars fly around the art
  virtual bool shows(int other) const { return other == place; }  // whether the growth of this place is visible at the moment
  virtual void stepTaken(bool /*grown*/) {}                       // a step has been taken; grown: it has brought a level
  virtual void refused() {}                     // the server has refused a step, so a series of steps has to end
  void ask(const std::function<void()>& send);  // sends the request for a step
  // What steps of the chosen place cost, whether or not the next one is a breakthrough. At the highest level, that of the last.
  std::vector<Cost> usualCosts() const;
  void addPills(GrowthStep&) const;  // adds what aptitude pills give, which depends on the feature's level
  void tellPills(Tag line, Tag button, std::string_view name);  // shows what aptitude pills do, and how many have been used

  // Disables the buttons for a moment, so that a tap that was meant for the last step doesn't pay for a step of another kind.
  void rest(double seconds = 2);
  virtual void letRest(bool resting) { panel.grey("act", resting); }

  void choose(int chosen) {
    place = chosen;
    update();
  }

  const Growing& feature;
  bool mayFail = false;  // steps can fail, so the player has to see each result before he can pay for the next step
  int place = 0;
  int raised = 0;  // the place that has grown; the player may look at another one by now
  GrowthPanel panel;

 private:
  std::map<int, std::int64_t> reached() const;  // the level of each place, breakthroughs included
  const Tag celebrated;
  std::map<int, std::int64_t> before;
  int progress;
};

// For features whose levels take several attempts. Each attempt fills a bar further, and the player can let them go on
// automatically.
struct AttemptForm {
  Tag bar, progress, automatic, caption;
  const char *start, *stop;
  bool pastTheLevel = false;  // automatic attempts continue after a level has been reached
  bool endsQuietly = false;   // false: if something runs out, the page shows where to get more
};

class AttemptPage : public GrowthPage {
 protected:
  AttemptPage(const Growing&, const GrowthForm&, const AttemptForm&, std::function<void()> attempt);
  void drawArt() override;
  void celebrate() override;      // for a level that has been reached
  void floatGain(int times = 1);  // shows the progress of the latest attempt above the bar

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

// Shows a gain that rises from the bar. `times`: the attempt has counted this many times.
void floatProgress(Node& bar, int gain, int times = 1);
