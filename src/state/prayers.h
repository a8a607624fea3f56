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
  int onlineTime = 0;          // seconds online today, at `toldAt`
  double toldAt = 0;           // in run time
  int nPrayTimes = 0;          // prayers left
  int nDiscount = 10000;       // what is left of the price, in ten-thousandths
  std::array<int, 3> packs{};  // on offer
  int nBuyTimes = 0;           // today's purchases of the chosen pack
  int nSelectCell = 0;         // the chosen pack, from 1; 0: none yet

  static constexpr int enough = 90 * 60;  // seconds online that bring prayers; more bring none
  int secondsOnline() const;
};
inline PerLogin<NewYearPrayRecord> newYearPrayer;
inline Event<> prayerChanged;

Sent Send_Msg_2_193();          // prays
void Send_Msg_2_194();          // adds half an hour of time online, for ingots
void Send_Msg_2_195(int cell);  // buys the pack in this cell, from 1
Sent Send_Msg_2_196();          // draws other packs, for ingots
void Send_Msg_2_197();          // asks for the state
