// The luxury sign-in: on each of 30 days, recharging signs the hero in. The more is recharged, the better the tier.
#pragma once
#include <cstdint>
#include <map>
#include <string>

#include "base/event.h"
#include "base/per_login.h"
#include "base/tables.h"

inline const Table mydb_wangzheqiandao_tbl{"wangzheqiandao"};  // thresholds and rewards by day, from 0

enum SignTier { notSigned, silverSign, goldSign, kingSign };
std::string signReward(int tier);  // this and the next: columns of that table
std::string signThreshold(int tier);
inline constexpr const char* signTierNames[] = {"", "白银签到", "黄金签到", "王者签到"};

struct KingSignDay {
  int nCharge = 0;  // ingots recharged on this day
  int nSignlev = notSigned;
};
struct KingSignRecord {
  std::int64_t uBeginTime = 0;
  int nTotalJifen = 0, nUsedJifen = 0;                                  // points earned and spent
  int nSilverCount = 0, nGoldCount = 0, nKingCount = 0, nAnyCount = 0;  // signed days, by tier and in all
  std::map<int, KingSignDay> days;                                      // by day, from 0

  int dayOfIt() const;  // today's number, from 0
  double secondsLeft() const;
  KingSignDay day(int index) const;
};
inline PerLogin<KingSignRecord> kingSignRecord;
inline Event<> kingSignChanged;

void send_msg_28_106(int day, int tier);  // signs a missed day
