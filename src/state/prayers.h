// Prayers of the new year: each sets the day's discount on one of three packs.
#pragma once
#include <array>

#include "base/event.h"
#include "base/per_login.h"
#include "base/request_end.h"
#include "base/tables.h"

inline const Table mydb_xinnianqiyuan_tbl{"xinnianqiyuan"};  // the packs

struct NewYearPrayRecord {
  bool known = false;
  int onlineTime = 0;           // seconds today, when the server has told it
  double toldAt = 0;            // in run time
  int nPrayTimes = 0;           // left
  int nDiscount = 10000;        // in ten-thousandths of the price
  std::array<int, 3> packs{};   // on offer
  int nBuyTimes = 0;            // of the chosen pack, today
  int nSelectCell = 0;          // the chosen one, from 1; 0: none yet

  static constexpr int enough = 90 * 60;  // no more prayers for longer
  int secondsOnline() const;
};
inline PerLogin<NewYearPrayRecord> newYearPrayer;
inline Event<> prayerChanged;

Sent Send_Msg_2_193();  // prays
void Send_Msg_2_194();  // half an hour more for ingots
void Send_Msg_2_195(int cell);  // buys its pack
Sent Send_Msg_2_196();  // other packs for ingots
void Send_Msg_2_197();  // how does he stand?
