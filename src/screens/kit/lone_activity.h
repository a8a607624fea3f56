// The base class of screens for a single activity outside of hubs. The screen asks the server for the hero's progress, again when
// a new day begins, and draws each answer. Until the first answer it tells the player that it is waiting.
//   class PresaleShop : public LoneActivity {
//    public:
//     PresaleShop() : LoneActivity("预售商店", {.pageType = PageType::presaleShop, .closing = 1, .timeLeft = 3}) {}
//     void draw(const ActivityDetailRecord&) override { ... }
//   };
//   Slot<PresaleShop> page;
//   const ActivityIcon icon{ActivityMenu::PresellShop, HudIcon::presaleShop, [] { return page.open(); }};
#pragma once
#include "base/request_end.h"
#include "screens/kit/activity_hub.h"
#include "screens/kit/means.h"
#include "screens/kit/waiting.h"

class LoneActivity : public ActivityPage {
 public:
  struct Form {
    int pageType = 0;  // 0: any in the given menu
    std::optional<ActivityMenu> menu = {};
    Tag closing;                 // the close button
    Sound sound = Sound::close;  // of that button
    Tag timeLeft = 0;            // the label of the remaining time
    std::string_view caption = "剩余时间：";
    Tag news = 0;                             // the button for news about the activity
    void (*ask)() = nullptr;                  // sends the question, for activities with a record of their own
    std::optional<Means::What> follows = {};  // the screen asks again when the hero's means of this kind have changed
  };
  void update() override;

 protected:
  LoneActivity(std::string_view layout, const Form&);
  void showKnown();            // draws the last answer until the next one arrives; for the end of a constructor
  void leave(NodeRef screen);  // shows another screen and closes this one, if `screen` isn't empty
  const int mainId;            // the activity: the first one that runs, 0 if none does

 private:
  void answered(const ActivityDetailRecord&);

  Waiting waiting{*this};
  std::optional<Means> means;
};

// The first activity of this page type and menu that runs, or 0.
int runningActivity(int pageType, std::optional<ActivityMenu> menu = {});

// The row with the values that hold for the whole activity: that of its first entry.
TableRow valuesOf(int mainId);

// Returns a timer that runs until the request has been answered, refused or left without an answer. While it runs, the page
// doesn't pay again, but tells the player why.
[[nodiscard]] Timer awaitAnswer(const Sent&);

// Registers an activity's icon in the top bar. The dot says that something waits there.
struct ActivityIcon {
  ActivityIcon(ActivityMenu, HudIcon::Icon, std::function<NodeRef()> open);

 private:
  const IconDot dot;
};
