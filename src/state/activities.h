// What the operator runs for a time, and what players do together at set hours.
#pragma once
#include <optional>
#include <string>
#include <vector>

#include "base/event.h"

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

bool g_getOpenActivityByType(ActivityMenu, int pageType);  // such a page runs in that hub

// Requests whose answer opens a screen.
void send_msg_28_17(ActivityMenu);
void send_msg_2_11();  // bosses
void send_msg_7_20();  // royal-city siege

// One hub is open at a time. Each calls this when it opens, and listens:
//   listen(activityHubOpens, [this](ActivityMenu hub) { if (hub != ActivityMenu::Merge) close(); });
// Only KingSign and KELOWelfare keep out of it.
inline Event<ActivityMenu> activityHubOpens;
inline void g_CloseOtherActivityPanel(ActivityMenu opening) { activityHubOpens(opening); }

// A row of an activity's page; in a ranking the prizes of a place.
struct ActivityCell {
  int mainid = 0;      // row of the activity table
  std::string szName;  // who holds that place
};
// The server's answer about a ranking, from the first place on.
struct RankRecord {
  std::optional<int> _type;  // none before the first answer
  struct Place {
    std::string szName;  // in the server's code page
  };
  std::vector<Place> info;
};
// Names the players on the prizes, if the answer is about that ranking.
void g_ActivityRankData(std::vector<ActivityCell>&, const RankRecord&);
