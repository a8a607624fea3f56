// What the operator runs for a time, and what players do together at set hours.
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

// Hubs and draws. The number is "活动类型|ntype" of the activities in it.
enum class ActivityMenu {
  Open = 1,  // the server's first days
  Open2,
  Carnival_Open,
  Operate,
  Operate2,
  Perfect,
  Merge,  // servers have been joined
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

// An activity is a row of huodongzhu, known by its main id. What it offers are its rows of huodongzi.
inline const Table mydb_huodongzi_tbl{"huodongzi"};
ActivityMenu menuOf(int mainId);
int pageTypeOf(int mainId);  // what its page looks like
int groupOf(int mainId);     // activities of one group share a page; 0: it stands alone
const std::vector<TableRow>& entriesOf(int mainId);  // of huodongzi, in the order of their keys

// How far the hero has come in an activity.
struct ActivityDetailRecord {
  struct Entry {
    int subid = 0;                        // "子条目|subId"; 0: the entry's place tells which one it is
    int nAwardedTime = 0;                 // how often it was claimed
    std::int64_t value = 0, oavalue = 0;  // how far the hero has come, and the whole server
  };
  int subid = 0;  // main id
  std::vector<Entry> infos;
  std::uint32_t awardedBit = 0, canAwardBit = 0;
  std::int64_t dayYB = 0;         // ingots recharged today
  std::int64_t dbindexvalue = 0;  // what the activity counts: ingots, days, points
  std::int64_t begintime = 0;
  int duretime = 0;  // in days
  int rank = 0;      // 0 or less: not listed
  std::int64_t rankvalue = 0;

  TableRow row() const { return mydb_huodongzhu_tbl[subid]; }
  int pageType() const { return pageTypeOf(subid); }
  std::int64_t endsAt() const { return begintime + std::int64_t{duretime} * 24 * 60 * 60; }
  double secondsLeft() const;
};

// What an activity offers, with how far the hero has come.
struct ActivityCellRecord {
  int id = 0;                     // row of huodongzi
  int mainid = 0;
  bool can = false, get = false;  // can be claimed, has been claimed
  std::int64_t dayYB = 0, dbindexvalue = 0;
  std::string szName = "虚位以待";  // who holds that place of a ranking
  int nAwardedTime = 0;
  std::int64_t value = 0, oavalue = 0;
  std::int64_t begintime = 0;

  TableRow row() const { return mydb_huodongzi_tbl[id]; }
  int timesLeft() const;  // the operator may have lowered the limit meanwhile
};
// All that it offers, and what of it the hero can claim or has had.
std::vector<ActivityCellRecord> g_OprateCellData(const ActivityDetailRecord&);
std::vector<ActivityCellRecord> g_OprateCellData_Empty(int mainId);  // before its record has come
std::string_view g_GetActivtySearchTitle();  // the column of huodongzi with the rewards

// What an exchange takes: things, ingots, gold and boss crystals.
struct ActivityCost {
  int item;
  std::int64_t count;
};
std::vector<ActivityCost> exchangeCosts(const TableRow& entry);

struct Activities {
  struct Running {
    bool isopen = false, hasdot = false;
  };
  std::map<int, Running> running;               // by main id
  std::map<int, ActivityDetailRecord> details;  // those that the server has told of
  int lookedAt = 0;                             // the one that the player has asked for last

  std::int64_t rechargedInOpening = 0, rechargedToday = 0;  // as the hub of the server's first days last said

  const ActivityDetailRecord* detail(int mainId) const;
  const ActivityDetailRecord* latest(int mainId) const;  // none either, if the newer list disagrees
  std::vector<int> openIn(ActivityMenu) const;  // main ids, in the order of their tabs
  bool hasDot(int mainId) const;                // something waits there for the player
  bool hasDot(ActivityMenu) const;
};
inline PerLogin<Activities> ActivityInfo;
inline Event<> activitiesChanged;     // something begins, ends, or has something for the player
inline Event<int> activityDetailTold;  // the main id

// Ingots recharged in the server's first days, and today.
inline std::pair<std::int64_t, std::int64_t> g_Activity_RankValue() {
  return {ActivityInfo->rechargedInOpening, ActivityInfo->rechargedToday};
}

bool g_getOpenActivityByType(ActivityMenu, int pageType);  // such a page runs in that hub

Sent send_msg_28_59(ActivityMenu, int mainId);   // how far has the hero come?
void askAgain(int mainId);                       // the same, though he may look at another one by now
void send_msg_28_18(int mainId, int subId);      // claims, buys or exchanges what has this sub id
void claim(const ActivityCellRecord&);           // the same

// An activity whose dot the masks of its record don't tell:
//   const ActivityDot bowl{PageType::treasureBowl, [] { return CornucopiaInfo->waits(1); }};
// The question returns nothing while the server hasn't told all that it takes: then the masks count. Call activitiesChanged() when
// the answer changes, unless that comes with the hero's record or the time.
struct ActivityDot {
  using Question = std::function<std::optional<bool>()>;
  ActivityDot(int pageType, Question);
  ActivityDot(ActivityMenu, Question);  // for all activities in it
};

void openActivities(ActivityMenu);  // as its list stands
// Requests whose answer opens a screen.
Sent send_msg_28_17(ActivityMenu, bool opens = true);  // what the menu opens, once its list is there

// What the answer opens; stands with the screen, below its class. Hubs have theirs in screens/kit/activity_hub.h.
//   const ActivityOpener eggs{ActivityMenu::LotteryEgg, [] { return UI_LotteryEgg(); }};
struct ActivityOpener {
  ActivityOpener(ActivityMenu, std::function<NodeRef()> open);
};

// One hub is open at a time. Each calls this when it opens, and listens:
//   listen(activityHubOpens, [this](ActivityMenu hub) { if (hub != ActivityMenu::Merge) close(); });
// Only KingSign and KELOWelfare keep out of it.
inline Event<ActivityMenu> activityHubOpens;
inline void g_CloseOtherActivityPanel(ActivityMenu opening) { activityHubOpens(opening); }
