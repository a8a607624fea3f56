// Wheels and draws that the operator runs for a time.
#pragma once
#include <cstdint>
#include <set>
#include <vector>

#include "base/event.h"
#include "base/per_login.h"
#include "base/tables.h"
#include "state/wins.h"

inline const Table mydb_hongfulunpan_tbl{"hongfulunpan"}, mydb_jiaozhubaozang_tbl{"jiaozhubaozang"},
    mydb_jiaozhubaoxiang_tbl{"jiaozhubaoxiang"}, mydb_dragonxtight_tbl{"dragonxtight"},
    mydb_dragonxtight2_tbl{"dragonxtight2"}, mydb_xunlongjianbao_tbl{"xunlongjianbao"};

struct FortuneWheel {
  int buytime = 0, rolltime = 0;  // packs that can be bought, turns left
  int itemindex = 1;              // the pack on offer, a row of hongfulunpan
  WinLog log;
};
inline PerLogin<FortuneWheel> fortuneWheel;
inline Event<> fortuneWheelChanged;
inline Event<int> fortuneWheelTurned;  // the place that was won, from 1
enum class WheelOperation { buy = 1, turn, refresh };
void send_msg_28_113(WheelOperation);

struct HierarchTreasure {
  int nJF = 0, nTimes = 0;     // points of this round, resets left
  std::set<int> cells, boxes;  // won and claimed: rows of jiaozhubaozang and jiaozhubaoxiang
  WinLog log;

  static bool isBox(const TableRow& count) { return static_cast<bool>(count["道具"]); }
  bool canClaim(const TableRow& box) const { return !boxes.contains(box.key()) && nJF >= box["次数"]; }
  bool boxWaits() const;
};
inline PerLogin<HierarchTreasure> hierarchTreasure;
inline Event<> hierarchTreasureChanged;
inline Event<std::vector<int>> treasureExplored;  // the rows that were won; none: it has failed
void send_msg_2_183();
void send_msg_2_184(bool batch);
void send_msg_2_185(int box);
void send_msg_2_186();  // a new round

struct DragonTigerTicketRecord {
  int nDragonTicket = 0, nTigerTicket = 0;
  int nDTDayGet = 0, nTTDayGet = 0;  // gained today
  std::int64_t nDayYB = 0;           // ingots recharged today
  int nItemType = 0;                 // the pool that is drawn from; 0: not told yet
  WinLog log;

  bool canDraw() const { return nDragonTicket > 0 && nTigerTicket > 0; }
};
inline PerLogin<DragonTigerTicketRecord> dragonTiger;
inline Event<> dragonTigerChanged;
inline Event<int> dragonTigerDrawn;  // the prize's row; 0: there was no draw
void send_msg_2_190();
void send_msg_2_191();

struct HuntDragonInfo {
  int nPlayTime = 0, nLuck = 0, nTotalTime = 0;  // appraisals left, luck gathered, appraisals made
  std::set<int> accumAward;                      // rows of xunlongjianbao awarded for those made
};
inline PerLogin<HuntDragonInfo> g_HuntDragon_Info;
inline Event<> huntDragonChanged;
struct AppraisedPrize {
  int item = 0, count = 0;
  bool lucky = false;
};
inline Event<std::vector<AppraisedPrize>> appraised;
enum class Appraisal { once = 1, tenTimes };
void send_msg_2_203();
void send_msg_2_204(Appraisal);
