// A screen of its own for one activity: it asks how far the hero has come, also when another day begins,
// and draws each answer. Until the first one it says that it waits.
//   class PresaleShop : public LoneActivity {
//    public:
//     PresaleShop() : LoneActivity("预售商店", {.pageType = PageType::presaleShop, .closing = 1, .timeLeft = 3}) {}
//     void draw(const ActivityDetailRecord&) override { ... }
//   };
//   Slot<PresaleShop> page;
//   const ActivityIcon icon{ActivityMenu::PresellShop, 57877, [] { return page.open(); }};
#pragma once
#include "base/request_end.h"
#include "screens/kit/activity_hub.h"
#include "screens/kit/means.h"
#include "screens/kit/waiting.h"

class LoneActivity : public ActivityPage {
 public:
  struct Form {
    int pageType = 0;  // any, if a menu is given
    std::optional<ActivityMenu> menu = {};
    Tag closing;       // button
    Tag timeLeft = 0;  // label
    std::string_view caption = "剩余时间：";
    Tag news = 0;  // button that tells what is new about the activity, if anything is
    void (*ask)() = nullptr;  // for a record of its own
    std::optional<Means::What> follows = {};  // what its answer depends on: it asks again when that has changed
  };
  void update() override;

 protected:
  LoneActivity(std::string_view layout, const Form&);
  void showKnown();             // what the last answer said, until the next one; for the end of a constructor
  void leave(NodeRef screen);  // for another one, if it has opened
  const int mainId;            // the first that runs; 0: none does

 private:
  void answered(const ActivityDetailRecord&);

  Waiting waiting{*this};
  std::optional<Means> means;
};

// The first that runs; 0: none does.
int runningActivity(int pageType, std::optional<ActivityMenu> menu = {});

// An activity's own values stand in its first entry.
TableRow valuesOf(int mainId);

// Runs while the server may still answer. Nobody pays twice until then, and a lost answer or a refusal keeps
// nobody waiting.
[[nodiscard]] Timer awaitAnswer(const Sent&);

// The way to it from the top bar, where a dot tells that something waits.
struct ActivityIcon {
  ActivityIcon(ActivityMenu, int dot, std::function<NodeRef()> open);

 private:
  const IconDot dot;
};
