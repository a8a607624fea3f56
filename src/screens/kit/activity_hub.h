// Hubs of activities, and the pages in them.
//
// A hub is declared by a line in src/screens/activities/hubs.cpp. Its tabs are the activities that run in its menu. The server's
// answer to send_msg_28_17(menu) opens it:
//   ActivityHub merge{"Activity_Merge", {.menu = ActivityMenu::Merge, .title = "合服活动", .icon = HudIcon::merge}};
//
// A page is a class, and a line that says which page types (the column "nActivityType" of huodongzhu) it draws in any hub. The
// hub shows the activity's name, description and remaining time above the page, opens, hides and closes it, keeps the dots, and
// calls draw() with each answer of the server, also after a claim:
//   class GoldTortoise : public ActivityPage {
//    public:
//     GoldTortoise() : ActivityPage("合区活动3") { onTap("go", [this] { leave(UI_activityShow()); }); }
//     void draw(const ActivityDetailRecord&) override { list("rows").renew<RewardLine>(cells(), {.gap = 8}); }
//   };
//   HostedPage<GoldTortoise> tortoise{{PageType::tortoise}};
//
// The layout of a page is 1022 by 498 pixels. A main button or a short text may stand above that, on the right of the banner: see
// res/layouts/activities/reward_list.xml. activity_rows.h has rows with rewards and a button.
//
// In the practice world, an activity is a row of res/tables/huodongzhu.csv with its rows of huodongzi.csv. The tables at the top
// of src/practice/activities.cpp say what is sold or exchanged. `./run --picture FILE.png GoldTortoise` draws the page in its
// hub.
#pragma once
#include <functional>

#include "base/page.h"
#include "base/red_dots.h"
#include "state/activities.h"
#include "state/activity_types.h"

struct HubForm {
  ActivityMenu menu;
  const char* title;
  HudIcon::Icon icon;                // opens the hub from the top bar
  Sound sound = Sound::none;         // of the close button
  std::vector<int> withoutTab = {};  // page types that have no tab
  std::vector<int> oneTab = {};      // page types whose activities share one tab, that of the latest activity
  // Opening this hub closes no other one, and others don't close it. Activities that belong to a group have no tab in it.
  bool standsAlone = false;
  struct Corner {  // a button beside the title
    const char* caption;
    std::function<void()> tapped;
    bool closesHub = false;
    std::function<bool()> shines = {};  // whether the button draws the player's eye
    bool fades = false;                 // it does so by fading in and out, instead of by a light and a dot
  };
  std::optional<Corner> corner = {};
  std::function<bool(int pageType)> hides = {};  // whether this page type has no tab at the moment
  // The hub opens with the first activity for which this is true, or else with the first tab.
  std::function<bool(int mainId)> startsAt = {};
  std::function<void()> opened = {};         // called a moment after the hub has opened
  std::function<double()> secondsLeft = {};  // one remaining time for all activities; without it, each has its own
  std::string titleArt = {};                 // the operator's picture that replaces the title
};

class ActivityHub : public SlotBase {
 public:
  ActivityHub(std::string name, HubForm);
  NodeRef open();
  NodeRef openSample() override { return open(); }
  void show(const ActivityDetailRecord&);  // has no effect while the hub is closed
  void introduce(int mainId, int timed);   // likewise

  const HubForm form;

 private:
  const IconDot dot;
};

// Opens the hub in which an activity of this page type runs, at its tab. Returns false if none runs.
bool g_OpenActivityPanel(ActivityMenu, int pageType);

// Shows a button for news about an activity, if there are any. It shines until the player has read them.
void showNews(const Widgets&, Tag button, int mainId);

class ActivityPage : public Page {
 public:
  using Page::Page;
  // Draws the activity of the chosen tab. Called as soon as the server has answered how far the hero has come, and after each
  // change.
  virtual void draw(const ActivityDetailRecord&) = 0;
  void update() override;

  void take(const ActivityDetailRecord&);  // sets the answer that the page shows
  virtual void returned() {}               // called when the player comes back from another page

 protected:
  const ActivityDetailRecord& record() const { return shown; }
  std::vector<ActivityCellRecord> cells() const;              // the entries of all activities in the tab's group
  std::vector<ActivityCellRecord> cells(int pageType) const;  // the entries of one activity in the group
  // Shows the name and description of another activity of the group above the page. `timed` is the one whose remaining time is
  // shown.
  void introduce(int mainId, int timed = 0) const;
  void leave(NodeRef screen) const;  // shows another screen and closes the hub, if `screen` isn't empty
  void closeHub() const;

 private:
  ActivityDetailRecord shown;
};

// A page type that stands for those of all activities that belong to a group.
inline constexpr int everyGroup = -1;

// Finds the operator's picture behind an activity's name. In a path, "*" stands for the column "资源图片|strTitlePath" of its row.
using Banner = std::function<std::string(const ActivityDetailRecord&)>;
Banner bannerLike(std::string_view path);

std::string countDown(double seconds);        // "0" at the end
std::string countDownToZero(double seconds);  // "0秒" at the end

// The heading above a page: the captions of the remaining time and of the description, the format of the time, and the picture.
struct Heading {
  std::string_view time = "剩余时间：", words = "活动介绍：";  // an empty `time` hides the remaining time
  std::string (*left)(double seconds) = countDown;
  Banner banner = bannerLike("jingcaihuodong2/*.jpg");  // the folder of most pictures
};

class HostedSlot : public SlotBase {
 public:
  // A page class may draw several activities. Each tab gets a new object.
  void show(const ActivityDetailRecord&, const NodeRef& area, int tab);
  bool draws(int mainId) const;
  NodeRef openSample() override;  // opens the page in its hub

  const Heading heading;

 protected:
  HostedSlot(std::string name, std::vector<int> pageTypes, std::vector<ActivityMenu> onlyIn, Heading);
  virtual std::shared_ptr<ActivityPage> make() const = 0;

 private:
  const std::vector<int> pageTypes;
  const std::vector<ActivityMenu> onlyIn;
  int tab = 0;
};

template <class T>
class HostedPage : public HostedSlot {
 public:
  // With `onlyIn`, the class draws these page types only in the hubs of those menus, where it is preferred to the general one.
  explicit HostedPage(std::vector<int> pageTypes, std::vector<ActivityMenu> onlyIn = {}, Heading heading = {})
      : HostedSlot(typeName<T>(), std::move(pageTypes), std::move(onlyIn), heading) {}

 private:
  std::shared_ptr<ActivityPage> make() const override { return std::make_shared<T>(); }
};
