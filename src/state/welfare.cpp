/*
 * Keeps what the server tells about welfare in WelfareInfo and derives from it and the tables what
 * can be claimed, and under which number. The masks are read by place: usually a row's position
 * among those of its kind, but for daily recharges its distance from today's first reward.
 * Claiming only sends a request, so a reward keeps counting as waiting until the server tells the
 * record anew. The handlers that change WelfareInfo raise welfareChanged afterwards.
 */
#include "state/welfare.h"

#include <algorithm>
#include <array>

#include "base/messages.h"
#include "base/server_clock.h"
#include "base/settings.h"
#include "proto/activities.pb.h"
#include "proto/codes.pb.h"
#include "proto/dungeons.pb.h"
#include "proto/logic.pb.h"
#include "state/amounts.h"
#include "state/function_gate.h"
#include "state/session.h"
#include "world/roles.h"

namespace {

using enum welfareType;

constexpr std::int64_t day = 24 * 60 * 60;

const OnRecord<activities::Welfare> told{[](const activities::Welfare& welfare) {
  for (const auto& record : welfare.records()) {
    const auto kind = static_cast<welfareType>(record.kind());
    // Without a purchase the fund's masks are stored as 0, so can() and had() are false for it
    // whatever the server sent. Kinds that the message doesn't mention keep their records.
    const bool pays = kind != levelFund || record.value();  // the growth fund has to be bought first
    WelfareInfo->records[kind] = {pays ? record.dwvalue1() : 0, pays ? record.dwvalue2() : 0, record.value()};
  }
  welfareChanged();
}};

const On<activities::FirstRecharge> firstRecharge{[](const activities::FirstRecharge& gift) {
  const auto state = static_cast<FirstGift>(gift.state());
  // A state that the enum doesn't know is stored as notYet.
  WelfareInfo->firstGift = state == FirstGift::had || state == FirstGift::waits ? state : FirstGift::notYet;
  welfareChanged();
}};

const On<activities::BetaRebate> rebate{[](const activities::BetaRebate& told) {
  // A field that is missing from the message keeps its stored value. As long as no ingots were
  // told, `rebate` stays empty and betaRebate() calculates the sum from the table.
  if (told.has_had()) WelfareInfo->hadRebate = told.had();
  if (told.has_ingots()) WelfareInfo->rebate = amountTold(told.ingots());
  welfareChanged();
}};

const On<activities::Fortune> fortune{[](const activities::Fortune& package) {
  WelfareInfo->fortune.bought = momentTold(package.starttick());
  WelfareInfo->fortune.had = {package.gotprizeindex().begin(), package.gotprizeindex().end()};
  welfareChanged();
}};

const On<codes::CodeRefused> refused{[](const codes::CodeRefused&) { PushMsg(740001); }};

const TableIndex rewards{mydb_reward_tbl, {"类型"}};
const Table mydb_cleanreturnyb_tbl{"cleanreturnyb"};
const TableIndex betaAccounts{mydb_cleanreturnyb_tbl, {"账号"}};

bool isFirstWeek() { return g_getOpenServerDays() <= 7; }

// The day that selects the rewards: 1 to 7, in the server's first week its days, later the weekdays by the operator's clock.
int dayOfRewards() {
  // The lower bound turns a day count of 0 or less into day 1.
  if (isFirstWeek()) return std::max(g_getOpenServerDays(), 1);
  constexpr std::int64_t thursday = 3;  // 1970 began on one
  // The time zone is added before dividing, so that the day changes at the operator's midnight.
  // Monday is 1: day 0 of 1970 gives 3 % 7 + 1 = 4, a Thursday, and day 4 gives 7 % 7 + 1 = 1.
  return static_cast<int>(((server.time() + eastOfGreenwich()) / day + thursday) % 7) + 1;
}

}  // namespace

const std::vector<TableRow>& welfareRewards(welfareType kind) { return rewards.all(static_cast<int>(kind)); }

std::vector<TableRow> fortuneWeeks() {
  std::vector<TableRow> weeks;
  for (const TableRow week : mydb_caiyun_tbl)
    if (week["类型"] == 1) weeks.push_back(week);
  return weeks;
}

Cell rewardsFor(int job, const TableRow& reward) {
  constexpr const char* usual[] = {"物品奖励|Reward", "物品奖励法|Reward", "物品奖励道|Reward"};
  constexpr const char* early[] = {"七天物品奖励战", "七天物品奖励法", "七天物品奖励道"};
  const bool isEarly = isFirstWeek() && reward["类型"] == static_cast<int>(dailyRecharge);
  // Both arrays are ordered by job, and the clamp keeps a job outside 0 to 2 from reading past
  // their ends.
  return reward[(isEarly ? early : usual)[std::clamp(job, 0, 2)]];
}
Cell rewardsForHero(const TableRow& reward) { return rewardsFor(PlayerPool.getHero()->job, reward); }

int Welfare::waiting(welfareType kind) {
  // This kind has a single flag, bit 7 of the masks, so the result is 0 or 1.
  if (kind == offlineHangUp) return records[kind].can(7);
  if (kind == monthCard)
    return static_cast<int>(std::ranges::count_if(std::array{monthlyCard, lifetimeCard},
                                                  [](const RechargeCard& card) { return card.isHeld() && !card.hasPaid(); }));
  // The weeks of the fortune package are counted from its own record. The loop over the masks
  // still runs for that kind and adds what they show.
  int count = 0;
  if (kind == fortunePackage)
    for (const TableRow& week : fortuneWeeks()) count += fortune.can(week);
  for (int place = 0; place < std::ssize(welfareRewards(kind)); ++place) count += records[kind].can(place);
  return count;
}

bool FortunePackage::can(const TableRow& week) const {
  // Time runs from the moment of purchase, not from midnight: a week with 7 in the column opens
  // 604800 seconds after it.
  return bought && !had.contains(week.key()) && static_cast<double>(server.time() - bought) >= week["开始领取天数"] * day;
}

std::vector<TableRow> todaysRecharges() {
  std::vector<TableRow> today = welfareRewards(dailyRecharge);
  // The day is taken once for the whole list, so a change of day in between can't mix the rewards
  // of two days.
  std::erase_if(today, [now = dayOfRewards()](const TableRow& reward) { return reward["时间|Timestamp"] != now; });
  return today;
}

int claimNumber(const TableRow& reward) {
  const auto kind = static_cast<welfareType>(int(reward["类型"]));
  if (kind == dailyRecharge) return reward["奖励索引|index"];
  const std::vector<TableRow>& all = welfareRewards(kind);
  const auto key = [](const TableRow& row) { return int(row.key()); };
  // Rows are matched by their key. The position found is also the place in the masks, so the order
  // of the index matters; a row that isn't in the list would give the list's size.
  return static_cast<int>(std::ranges::find(all, key(reward), key) - all.begin());
}

// If today's first reward has number 15, the one with number 17 has place 2. There must be at
// least one reward for today, as the first is read unchecked; offersDailyRecharge() ensures this
// by passing rows of that very list.
int rechargePlace(const TableRow& reward) { return claimNumber(reward) - claimNumber(todaysRecharges()[0]); }

bool offersDailyRecharge() {
  return WelfareInfo->firstGift == FirstGift::had && std::ranges::any_of(todaysRecharges(), [](const TableRow& reward) {
           return !(*WelfareInfo)[dailyRecharge].had(rechargePlace(reward));
         });
}

std::int64_t betaRecharge(const std::string& account) { return betaAccounts(account)["元宝"].integer(); }
// The amount and half of it again, the half rounded down: 1001 brings 1501.
std::int64_t rebateFor(std::int64_t recharged) { return sumOf(recharged, recharged / 2); }
std::int64_t betaRebate() { return WelfareInfo->rebate.value_or(rebateFor(betaRecharge(g_GetLoginInfo().name))); }

bool RechargeCard::isHeld() const {
  const RoleRef<HeroRecord> hero = PlayerPool.getHero();
  // Kinds other than the monthly card are treated as the lifetime card, which has no days to
  // count.
  return kind == monthlyCard.kind ? hero->monthcardleftdays > 0 : hero->gotevercard;
}
// A value of 12 has bits 2 and 3 set: both cards have paid.
bool RechargeCard::hasPaid() const { return PlayerPool.getHero()->daycardvalue >> kind & 1; }

void claimWelfare(const TableRow& reward) {
  welfare_getAwardReq(static_cast<welfareType>(int(reward["类型"])), claimNumber(reward));
}
void welfare_getAwardReq(welfareType kind, int claimNumber) {
  activities::WelfareClaim claim;
  claim.set_kind(static_cast<int>(kind));
  claim.set_index(claimNumber);
  send(claim);
}
void seng_msg_28_28(welfareType fund) {
  activities::BuyFund buy;
  buy.set_kind(static_cast<int>(fund));
  send(buy);
}
void send_msg_28_7() { send(activities::FirstRechargeClaim()); }
void SendMsg_2_119() { send(logic::BetaRebateClaim()); }
void send_msg_20_71(int cardKind) {
  dungeons::CardClaim claim;
  claim.set_kind(cardKind);
  send(claim);
}
void send_msg_stCaiyunHTGetPrize(int week) {
  activities::FortuneClaim claim;
  claim.set_index(week);
  send(claim);
}
void redeemCode(const std::string& code, int kind) {
  codes::stCheckActiveCodeRequest request;
  request.set_m_uccode(code);
  request.set_m_uccodetype(kind);
  request.set_m_szchannelid(std::to_string(UtiltityTool.cid));
  send(request);
}
