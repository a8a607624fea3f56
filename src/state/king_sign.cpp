#include "state/king_sign.h"

#include "base/messages.h"
#include "base/server_clock.h"
#include "proto/games.pb.h"
#include "state/amounts.h"

namespace {

constexpr int secondsOfDay = 24 * 60 * 60, period = 30;
constexpr const char* tierColumns[] = {"", "（白银）", "（黄金）", "（王者）"};

const OnRecord<games::KingSign> told{[](const games::KingSign& told, const games::KingSign& news) {
  KingSignRecord& record = *kingSignRecord;
  if (record.uBeginTime && record.uBeginTime != told.ubegintime()) record.days.clear();  // a new period
  record.uBeginTime = told.ubegintime();
  record.nTotalJifen = countOf(told.ntotaljifen());
  record.nUsedJifen = countOf(told.nusedjifen());
  record.nSilverCount = told.nsilvercount();
  record.nGoldCount = told.ngoldcount();
  record.nKingCount = told.nkingcount();
  record.nAnyCount = told.nanycount();
  for (const auto& signedDay : news.days())
    record.days[signedDay.day()] = {countOf(signedDay.ncharge()), std::clamp(signedDay.nsignlev(), 0, int(kingSign))};
  kingSignChanged();
}};

}  // namespace

int KingSignRecord::today() const {
  return uBeginTime ? static_cast<int>((server.time() - uBeginTime) / secondsOfDay) : 0;
}
double KingSignRecord::secondsLeft() const {
  return static_cast<double>(uBeginTime + period * secondsOfDay) - server.clock();
}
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
