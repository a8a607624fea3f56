/*
 * Merges the server's messages about a sign-in period and rebuilds the record from the merged
 * whole, then raises the event. The record's methods work out days and time left from the period's
 * start.
 */
#include "state/king_sign.h"

#include "base/messages.h"
#include "base/server_clock.h"
#include "proto/games.pb.h"
#include "state/amounts.h"

namespace {

constexpr int secondsOfDay = 24 * 60 * 60, period = 30;
constexpr const char* tierColumns[] = {"", "（白银）", "（黄金）", "（王者）"};

PerLogin<games::KingSign> known;  // all that was told about the present period

const On<games::KingSign> told{[](games::KingSign& news) {
  // Another start means a new period, so the old data must go before the news is laid over it. A
  // message without a start belongs to the present period.
  if (news.has_ubegintime() && news.ubegintime() != known->ubegintime()) known->Clear();
  layOver(news, *known);
  const games::KingSign& all = *known;
  KingSignRecord& record = *kingSignRecord;
  record = {.uBeginTime = all.ubegintime(),
            .nTotalJifen = countOf(all.ntotaljifen()),
            .nUsedJifen = countOf(all.nusedjifen()),
            .nSilverCount = all.nsilvercount(),
            .nGoldCount = all.ngoldcount(),
            .nKingCount = all.nkingcount(),
            .nAnyCount = all.nanycount()};
  // The new record starts without days; negative tiers are raised to notSigned.
  for (const auto& day : all.days()) record.days[day.day()] = {countOf(day.ncharge()), std::max(day.nsignlev(), int(notSigned))};
  kingSignChanged();
}};

}  // namespace

// Whole days count: 216,000 seconds after the start, 216,000 / 86,400 gives day 2. An untold start
// gives 0.
int KingSignRecord::dayOfIt() const { return uBeginTime ? static_cast<int>((server.time() - uBeginTime) / secondsOfDay) : 0; }
double KingSignRecord::secondsLeft() const { return static_cast<double>(uBeginTime + period * secondsOfDay) - server.clock(); }
KingSignDay KingSignRecord::day(int index) const {
  const auto known = days.find(index);
  return known == days.end() ? KingSignDay() : known->second;
}

std::string signReward(int tier) { return std::string("签到奖励") + tierColumns[tier]; }
std::string signThreshold(int tier) { return std::string("需要元宝") + tierColumns[tier]; }

void send_msg_28_106(int day, int tier) {
  games::MakeUpSign sign;
  sign.set_day(day);
  sign.set_tier(tier);
  send(sign);
}
