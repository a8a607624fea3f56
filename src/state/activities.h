// What the operator runs for a time, and what players do together at set hours.
#pragma once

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
bool checkNextActicityIsGCZ();  // the royal-city siege is the next activity that is announced

// Requests whose answer opens a screen.
void send_msg_28_17(ActivityMenu);
void send_msg_2_11();  // bosses
void send_msg_7_20();  // royal-city siege
