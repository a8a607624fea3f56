// Hubs of activities, and the pages in them.
//
// A hub is one line of values, in src/screens/activities/hubs.cpp. Its tabs are the activities that run in
// its menu, and the answer to send_msg_28_17(menu) opens it:
//   ActivityHub merge{"Activity_Merge", {.menu = ActivityMenu::Merge, .title = "合服活动", .dot = 38438}};
//
// A page is a class and a line that says which page types ("nActivityType" of huodongzhu) it draws, in
// whatever hub they run. The hub shows the activity's name, description and remaining time above it, opens,
// hides and closes it, keeps the dots, and hands it each answer, also after a claim:
//   class GoldTortoise : public ActivityPage {
//    public:
//     GoldTortoise() : ActivityPage("合区活动3") { onTap("go", [this] { leave(UI_activityShow()); }); }
//     void draw(const ActivityDetailRecord&) override { list("rows").renew<RewardLine>(cells(), {.gap = 8}); }
//   };
//   HostedPage<GoldTortoise> tortoise{{PageType::tortoise}};
//
// Its layout is 1022 by 498. A main button or a short text may stand above that, on the right of the banner:
// see res/layouts/activities/reward_list.xml. Rows with rewards and a button are in activity_rows.h.
//
// In the practice world an activity is a row of res/tables/huodongzhu.csv with its rows of huodongzi.csv. The
// player has done half of it; what is sold or exchanged is told by the tables at the top of
// src/practice/activities.cpp.
// --picture GoldTortoise shows the page in its hub.
#pragma once
#include <functional>

#include "base/page.h"
#include "base/red_dots.h"
#include "state/activities.h"
#include "state/activity_types.h"

struct HubForm {
  ActivityMenu menu;
  const char* title;
  int dot;                          // of its icon in the top bar
  std::vector<int> withoutTab = {};  // page types that have none
  std::vector<int> oneTab = {};      // page types whose activities share the tab of the latest of them
  bool standsAlone = false;          // closes no other hub, and none closes it; it has no groups
  struct Corner {                    // a button beside its title
    const char* caption;
    std::function<void()> tapped;
    bool closesHub = false;
    std::function<bool()> shines = {};
  };
  std::optional<Corner> corner = {};
  std::function<bool(int pageType)> hides = {};  // those that have no tab for now
  std::function<bool(int mainId)> startsAt = {};  // opens with the first such activity; else with the first tab
  std::function<void()> opened = {};             // a moment after it has opened
  std::function<double()> secondsLeft = {};      // for all its activities; else each tells its own
  std::string titleArt = {};  // the operator's picture in place of the title
};

class ActivityHub : public SlotBase {
 public:
  ActivityHub(std::string name, HubForm);
  NodeRef open();
  NodeRef openSample() override { return open(); }
  void show(const ActivityDetailRecord&);  // while it is open
  void introduce(int mainId, int timed);   // the same

  const HubForm form;

 private:
  const IconDot dot;
};

// Opens the hub where the activities of such a page run, at its tab. False: none runs.
bool g_OpenActivityPanel(ActivityMenu, int pageType);

// A button that tells what is new about an activity, if anything is. It shines until the player has seen it.
void showNews(const Widgets&, Tag button, int mainId);

class ActivityPage : public Page {
 public:
  using Page::Page;
  // How far the hero has come: the activity of the tab, as soon as that is known.
  virtual void draw(const ActivityDetailRecord&) = 0;
  void update() override;

  void take(const ActivityDetailRecord&);  // the answer that it shows from now on
  virtual void returned() {}               // the player looks at it again after another page

 protected:
  const ActivityDetailRecord& record() const { return shown; }
  std::vector<ActivityCellRecord> cells() const;  // what it offers, with all activities of its group
  std::vector<ActivityCellRecord> cells(int pageType) const;  // those of one activity in it
  // In place of the activity that names the tab of its group. The time that is left may be that of another one.
  void introduce(int mainId, int timed = 0) const;
  void leave(NodeRef screen) const;               // for another screen, if it has opened: the hub closes
  void closeHub() const;

 private:
  ActivityDetailRecord shown;
};

// Stands for the types of all activities that belong to a group.
inline constexpr int everyGroup = -1;

// The operator's picture behind the name of an activity; "*" stands for "资源图片|strTitlePath" of its row.
using Banner = std::function<std::string(const ActivityDetailRecord&)>;
Banner bannerLike(std::string_view path);

std::string countDown(double seconds);        // "0" once it is over
std::string countDownToZero(double seconds);  // "0秒"

// What stands above a page: before the time that is left, and before the words about its activity; how it tells the time; and
// its picture.
struct Heading {
  std::string_view time = "剩余时间：", words = "活动介绍：";  // without the first it doesn't tell the time
  std::string (*left)(double seconds) = countDown;
  Banner banner = bannerLike("jingcaihuodong2/*.jpg");  // where most lie
};

class HostedSlot : public SlotBase {
 public:
  // A page may serve many activities: it begins anew for each tab.
  void show(const ActivityDetailRecord&, Node& area, int tab);
  bool draws(int mainId) const;
  NodeRef openSample() override;  // in its hub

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
  // With menus it draws them in those hubs alone, and goes before the page that draws them elsewhere.
  explicit HostedPage(std::vector<int> pageTypes, std::vector<ActivityMenu> onlyIn = {}, Heading heading = {})
      : HostedSlot(typeName<T>(), std::move(pageTypes), std::move(onlyIn), heading) {}

 private:
  std::shared_ptr<ActivityPage> make() const override { return std::make_shared<T>(); }
};
