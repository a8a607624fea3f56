// Activities: offers, contests and goals that the operator runs for a limited time.
#pragma once
#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "base/event.h"
#include "base/per_login.h"
#include "base/request_end.h"
#include "base/tables.h"
#include "engine/ref.h"

// The menus in which activities are shown: hubs, or single screens. The numbers are values of the column "活动类型|ntype".
enum class ActivityMenu {
  Open = 1,  // the server's first days
  Open2,
  Carnival_Open,
  Operate,
  Operate2,
  Perfect,
  Merge,  // servers have been merged
  Festval,
  NewYear,
  ScorchingSun,
  Tolvek6thAnn,
  AnniversaryRank,
  WorldCup,
  VipFeedback,
  KingSign,
  KELOWelfare,
  DragonWarfare,
  Charge,
  HeapCharge,
  ChargeRank,
  ChargeRank_Open,
  AcrossServerCharge,
  AcrossServerPay,
  GiftPack,
  LimitTreasure,
  LimitTreasure_Loop,
  PresellShop,
  PresellShop_Open,
  JetShop,
  AllLottery,
  LotteryEgg,
  LuckyStar,
  SkyMoney,
  Corona,
  HierarchTreasure,
  DragonTiger,
  DragonTiger_Open,
  HuntDragon,
  KingBreak,
  PrayTree,
  PrayTree_Open,
  Pumpkin,
  Pumpkin_Open,
  FightClimb,
  FightClimb_Open,
  BossAwaken,
  DouShou,
};

// An activity is a row of huodongzhu; its key is the main id. Its entries, such as goods or goals, are rows of huodongzi.
inline const Table mydb_huodongzi_tbl{"huodongzi"};
ActivityMenu menuOf(int mainId);
int pageTypeOf(int mainId);                          // the kind of its page (state/activity_types.h)
int groupOf(int mainId);                             // activities of one group share a page; 0: none
const std::vector<TableRow>& entriesOf(int mainId);  // its rows of huodongzi, in the order of their keys

// The hero's progress in an activity.
struct ActivityDetailRecord {
  struct Entry {
    int subid = 0;                        // "子条目|subId" of the entry; 0: the entries are in the order of the table
    int nAwardedTime = 0;                 // how often the reward was claimed
    std::int64_t value = 0, oavalue = 0;  // the progress of the hero and of the whole server
  };
  int subid = 0;  // main id
  std::vector<Entry> infos;
  std::uint32_t awardedBit = 0, canAwardBit = 0;
  std::int64_t dayYB = 0;         // ingots recharged today
  std::int64_t dbindexvalue = 0;  // the hero's total of what the activity counts: ingots, days, points
  std::int64_t begintime = 0;
  int duretime = 0;  // duration in days
  int rank = 0;      // 0 or less: not listed
  std::int64_t rankvalue = 0;

  TableRow row() const { return mydb_huodongzhu_tbl[subid]; }
  int pageType() const { return pageTypeOf(subid); }
  std::int64_t endsAt() const { return begintime + std::int64_t{duretime} * 24 * 60 * 60; }
  double secondsLeft() const;
};

// An entry of an activity with the hero's progress.
struct ActivityCellRecord {
  int id = 0;  // row of huodongzi
  int mainid = 0;
  bool can = false, get = false;  // whether the reward can be claimed, or has been claimed
  std::int64_t dayYB = 0, dbindexvalue = 0;
  std::string szName = "虚位以待";  // for a ranking: the player who holds the place
  int nAwardedTime = 0;
  std::int64_t value = 0, oavalue = 0;
  std::int64_t begintime = 0;

  TableRow row() const { return mydb_huodongzi_tbl[id]; }
  int timesLeft() const;  // never below 0, even if the operator has lowered the limit meanwhile
};
// All entries of an activity, with what the hero can claim or has claimed.
std::vector<ActivityCellRecord> g_OprateCellData(const ActivityDetailRecord&);
std::vector<ActivityCellRecord> g_OprateCellData_Empty(int mainId);  // the entries before the progress is known
std::string_view g_GetActivtySearchTitle();  // the column of huodongzi with the rewards for the hero's class

// The price of an exchange: an item, or ingots, gold and boss crystals, which are items, too.
struct ActivityCost {
  int item;
  std::int64_t count;
};
std::vector<ActivityCost> exchangeCosts(const TableRow& entry);

// The number of the anniversary in whose time a hero was created, if the activity has a pack for it; otherwise `latestAnniversary`
// counts. His packs are free from this number on.
std::optional<int> anniversaryOf(int mainId, std::int64_t created);
inline constexpr int latestAnniversary = 6;

struct Activities {
  struct Running {
    bool isopen = false, hasdot = false;
  };
  std::map<int, Running> running;               // by main id
  std::map<int, ActivityDetailRecord> details;  // by main id, as far as the server has told them
  int lookedAt = 0;                             // the activity that the player has opened last

  std::int64_t rechargedInOpening = 0, rechargedToday = 0;  // ingots; from the last answer about the server's first days

  const ActivityDetailRecord* detail(int mainId) const;
  const ActivityDetailRecord* latest(int mainId) const;  // nullptr if unknown, or if a newer list contradicts it
  std::vector<int> openIn(ActivityMenu) const;           // main ids, in the order of their tabs
  bool hasDot(int mainId) const;                         // whether something waits there for the player
  bool hasDot(ActivityMenu) const;
};
inline PerLogin<Activities> ActivityInfo;
inline Event<> activitiesChanged;      // an activity has begun or ended, or a dot has changed
inline Event<int> activityDetailTold;  // the server has told the progress of this activity

// Ingots recharged in the server's first days, and today.
inline std::pair<std::int64_t, std::int64_t> g_Activity_RankValue() {
  return {ActivityInfo->rechargedInOpening, ActivityInfo->rechargedToday};
}

bool g_getOpenActivityByType(ActivityMenu, int pageType);  // whether an activity with this page runs in the menu

Sent send_msg_28_59(ActivityMenu, int mainId);  // asks for the hero's progress when the player turns to the activity
void askAgain(int mainId);                      // asks once more, since something may have changed
void send_msg_28_18(int mainId, int subId);     // claims, buys or exchanges an entry
void claim(const ActivityCellRecord&);          // does the same for a record

// Registers a dot that doesn't follow from the masks in the activity's record:
//   const ActivityDot bowl{PageType::treasureBowl, [] { return CornucopiaInfo->waits(1); }};
// The function returns nothing as long as the server hasn't told enough; the masks then decide. Call activitiesChanged() when its
// result changes, unless it only depends on the hero's record or the time.
struct ActivityDot {
  using Question = std::function<std::optional<bool>()>;
  ActivityDot(int pageType, Question);
  ActivityDot(ActivityMenu, Question);  // for all activities of a menu
};

void openActivities(ActivityMenu);  // opens the menu's screen with the list that is known
// Asks for the menu's list of activities. The answer opens the menu's screen, unless `opens` is false.
Sent send_msg_28_17(ActivityMenu, bool opens = true);

// Registers the screen of a menu. Declare it in the screen's file, below its class. Hubs do this by themselves
// (screens/kit/activity_hub.h).
//   const ActivityOpener eggs{ActivityMenu::LotteryEgg, [] { return page.open(); }};
struct ActivityOpener {
  ActivityOpener(ActivityMenu, std::function<NodeRef()> open);
};

// Only one hub can be open at a time. Each one calls g_CloseOtherActivityPanel() when it opens, and listens to the event:
//   listen(activityHubOpens, [this](ActivityMenu hub) { if (hub != ActivityMenu::Merge) close(); });
// Only KingSign and KELOWelfare don't take part.
inline Event<ActivityMenu> activityHubOpens;
inline void g_CloseOtherActivityPanel(ActivityMenu opening) { activityHubOpens(opening); }
