/*
 * Sells random treasures and exchanges the points that come with them. A hunt spends GRT_YB, draws
 * one weighted table row for each try and credits as many huntingPoints as there were tries. The
 * points mall takes those points as payment for goods, some of which have a daily limit. Its
 * counts of purchases belong to the day and are sent again whenever a new day begins or something
 * is bought.
 */
#include "state/treasure_hunt.h"

#include "base/random.h"
#include "practice/belongings.h"
#include "practice/daily_tasks.h"
#include "practice/deeds.h"
#include "practice/player.h"
#include "practice/today.h"
#include "proto/lottery.pb.h"
#include "proto/shop.pb.h"
#include "state/amounts.h"

namespace {

// Draws a row with a chance in proportion to its weight. With weights 5, 3 and 2 and the number 7,
// the first row leaves 2 and the second leaves -1, so the second is drawn.
TableRow findOne() {
  int weights = 0;
  for (const TableRow row : mydb_xunbao_tbl) weights += static_cast<int>(row["权重"]);
  // Starting at 1 rather than 0 keeps a row of weight 0 from being drawn.
  int drawn = randomNumber(1, weights);
  for (const TableRow row : mydb_xunbao_tbl)
    if ((drawn -= static_cast<int>(row["权重"])) <= 0) return row;
  return {};
}

constexpr TreasureHunt offer{.discount = 8};

const Feature hunting{[](Player& player) {
  shop::HuntDiscount discount;
  discount.set_tenths(offer.discount);
  player.reply(discount);
  player.on<shop::Hunt>([&player](const shop::Hunt& request) {
    shop::Treasures found;
    const int times = request.times();
    // spend() stands last, so a request for another number of tries costs nothing. If it fails,
    // the client still gets an answer, with no stacks in it.
    if ((times == 1 || times == 10 || times == 50) && spend(player, {{GRT_YB, offer.price(times)}})) {
      // The points go first into the reward, one for each try, but aren't listed among the
      // treasures found.
      std::vector<Stack> stacks{{huntingPoints, times}};
      for (int i = 0; i < times; ++i) {
        const TableRow row = findOne();
        shop::Treasures::Stack& stack = *found.add_stacks();
        stack.set_item(row["物品"]);
        stack.set_count(row["数量"]);
        stacks.push_back({stack.item(), stack.count()});
      }
      reward(player, stacks);
      doesTask(DailyTask::treasureHunt);
      doesDeed(player.character, "寻宝", times);
    }
    player.reply(found);
  });
}};

const Feature pointsMall{[](Player& player) {
  const auto done = [&player]() -> std::map<int, int>& { return doneToday(player.character, "treasure points"); };
  const auto tell = [&player, done] {
    lottery::TreasureExchanges told;
    // Looking up a count creates it as 0, so goods not bought today are reported too.
    for (const TableRow row : mydb_xunbaojifenshop_tbl) (*told.mutable_times())[row.key()] = done()[row.key()];
    player.reply(told);
  };
  eachDay(player, tell);
  player.on<lottery::stQueryTreasureCov>([&player, done, tell](const lottery::stQueryTreasureCov& request) {
    const TableRow row = mydb_xunbaojifenshop_tbl[request.index()];
    const int count = request.ctime(), limit = row["每日次数"];
    if (!row || count < 1) return Refusal::notForSale;
    int& times = done()[request.index()];
    // A limit of 0 means no limit. Subtracting instead of adding keeps a huge count from
    // overflowing: with limit 5 and 3 bought, 2 more pass and 3 are refused.
    if (limit && count > limit - times) return Refusal::soldOut;
    const std::vector<Stack> things{{row["物品ID"], count}};
    const Refusal refusal = charge(player, {{huntingPoints, inAll(row["消耗积分"], count)}}, 0, things);
    if (refusal != Refusal::none) return refusal;
    // Nothing is counted or handed out before the charge has succeeded.
    times += count;
    reward(player, things);
    tell();
    return Refusal::none;
  });
}};

}  // namespace
