// Welfare: gifts of the operator, and cards and funds that are bought once and pay for a long time.
#pragma once
#include <algorithm>
#include <bit>
#include <cstddef>
#include <cstdint>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "base/event.h"
#include "base/per_login.h"
#include "base/tables.h"

// The kinds of rewards. Each has a tab in the welfare centre.
enum class welfareType {
  login = 1,  // for days with a login
  dailyRecharge = 2,
  levelGifts = 3,
  monthCard = 4,
  levelFund = 5,  // the growth fund
  fortunePackage = 6,
  offlineHangUp = 7,
  giftCode = 8
};

inline const Table mydb_reward_tbl{"reward"};
inline const Table mydb_caiyun_tbl{"caiyun"};              // weeks of the fortune package
inline const Table mydb_shouchong_tbl{"shouchong"};        // the gift for the first recharge, its only row
const std::vector<TableRow>& welfareRewards(welfareType);  // in the order of their places in the masks
std::vector<TableRow> fortuneWeeks();
Cell rewardsFor(int job, const TableRow& reward);  // for daily recharges also by the server's age
Cell rewardsForHero(const TableRow& reward);

struct WelfareRecord {
  std::uint32_t dwValue1 = 0, dwValue2 = 0;  // masks: can be claimed, have been claimed
  std::int64_t value = 0;                    // depends on the kind (proto/activities.proto)

  bool can(int place) const { return place >= 0 && place < 32 && (dwValue1 & ~dwValue2) >> place & 1; }
  bool had(int place) const { return place >= 0 && place < 32 && dwValue2 >> place & 1; }
  // The first of so many rewards that isn't claimed yet, or -1. The masks only have room for 32.
  int next(std::ptrdiff_t rewards) const {
    const int place = std::countr_one(dwValue2);
    return place < std::min<std::ptrdiff_t>(rewards, 32) ? place : -1;
  }
  bool operator==(const WelfareRecord&) const = default;
};

struct FortunePackage {
  std::int64_t bought = 0;  // when it was bought; 0: not yet
  std::set<int> had;        // rows of caiyun
  bool can(const TableRow& week) const;
};

enum class FirstGift { notYet = 0, had = 1, waits = 2 };

struct Welfare {
  std::map<welfareType, WelfareRecord> records;
  FirstGift firstGift = FirstGift::notYet;
  bool hadRebate = false;              // for what the player recharged in the closed beta
  std::optional<std::int64_t> rebate;  // as the server tells it; empty: a table is used
  FortunePackage fortune;

  const WelfareRecord& operator[](welfareType kind) { return records[kind]; }
  int waiting(welfareType);  // how many rewards can be claimed
};
inline PerLogin<Welfare> WelfareInfo;
inline Event<> welfareChanged;

// Today's rewards for recharging: by the day in the server's first week, later by the weekday.
std::vector<TableRow> todaysRecharges();
int rechargePlace(const TableRow& reward);  // its place in the masks, which begin with today's first reward
// The number that claims a reward: its place among those of its kind, from 0; for daily recharges, its number in the table.
int claimNumber(const TableRow& reward);
bool offersDailyRecharge();  // true once the first gift is claimed, until all of today's rewards are

// What the player has recharged in the closed beta, and what that brings him, in ingots.
std::int64_t betaRecharge(const std::string& account);
std::int64_t rebateFor(std::int64_t recharged);
std::int64_t betaRebate();  // the player's

// Cards that pay every day. The kind is also their bit in the hero's daycardvalue.
struct RechargeCard {
  int kind, payId, yuan;
  bool isHeld() const;
  bool hasPaid() const;  // whether it has paid today
};
inline constexpr RechargeCard monthlyCard{2, 7, 45}, lifetimeCard{3, 8, 128};
inline constexpr int monthCardTenths = 8;  // tenths of the price for a ring's triple reward that a holder of the month card pays

void claimWelfare(const TableRow& reward);
void welfare_getAwardReq(welfareType, int claimNumber);
void seng_msg_28_28(welfareType);   // buys the growth fund
void send_msg_28_7();               // claims the gift for the first recharge
void SendMsg_2_119();               // claims the rebate
void send_msg_20_71(int cardKind);  // claims today's reward
void send_msg_stCaiyunHTGetPrize(int week);
void redeemCode(const std::string& code, int kind);
