// The luxury sign-in: for 30 days the hero signs by recharging, the more the better the tier.
#pragma once
#include <cstdint>
#include <map>
#include <string>

#include "base/event.h"
#include "base/per_login.h"
#include "base/tables.h"

inline const Table mydb_wangzheqiandao_tbl{"wangzheqiandao"};  // what each day asks for and gives, from 0

enum SignTier { notSigned, silverSign, goldSign, kingSign };
std::string signReward(int tier);     // columns of that table
std::string signThreshold(int tier);
inline constexpr const char* signTierNames[] = {"", "白银签到", "黄金签到", "王者签到"};

struct KingSignDay {
  int nCharge = 0;  // ingots recharged on it
  int nSignlev = notSigned;
};
struct KingSignRecord {
  std::int64_t uBeginTime = 0;
  int nTotalJifen = 0, nUsedJifen = 0;                                       // points
  int nSilverCount = 0, nGoldCount = 0, nKingCount = 0, nAnyCount = 0;  // days signed
  std::map<int, KingSignDay> days;                                           // from 0

  int dayOfIt() const;  // from 0
  double secondsLeft() const;
  KingSignDay day(int index) const;
};
inline PerLogin<KingSignRecord> kingSignRecord;
inline Event<> kingSignChanged;

void send_msg_28_106(int day, int tier);  // makes up for a day that was missed
