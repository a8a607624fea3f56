// Offline hunting: a player who turns it on before leaving gets rewards for the time away after coming back.
#include "practice/hang_up.h"

#include <algorithm>

#include "base/server_clock.h"
#include "practice/belongings.h"
#include "practice/player.h"
#include "practice/reward_lists.h"
#include "proto/activities.pb.h"
#include "proto/idle.pb.h"
#include "state/hang_up.h"
#include "state/welfare.h"

namespace {

constexpr int minute = 60, hour = 60 * minute;
constexpr int since = 0, away = 1;  // the saved keys: when it was turned on, and how long the player was away

std::map<int, int>& keptOf(Player& player) { return player.character.grown["hang-up"]; }

void tell(Player& player) {
  constexpr int rewardWaits = 1 << 7;
  const int time = keptOf(player)[away];
  activities::Welfare told;
  auto& record = *told.add_records();
  record.set_kind(static_cast<int>(welfareType::offlineHangUp));
  record.set_dwvalue1(time ? rewardWaits : 0);
  record.set_value(time);
  player.reply(told);
}

const Feature hangUp{[](Player& player) {
  std::map<int, int>& kept = keptOf(player);
  constexpr int longest = 12 * hour, beforeThisWorld = 3725;
  if (kept.empty()) kept = {{since, 0}, {away, fromBefore(player.character, beforeThisWorld)}};
  if (const std::int64_t begun = asMoment(kept[since])) {
    const int time = static_cast<int>(std::min<std::int64_t>(server.time() - begun, longest));
    kept = {{since, 0}, {away, time < minute ? 0 : time}};  // less brings nothing, but would have to be claimed
  }
  tell(player);
  player.on<idle::HangUp>([&player](const auto&) {
    int& begun = keptOf(player)[since];
    begun = begun ? 0 : static_cast<int>(server.time());
    idle::HangUpSet set;
    set.set_begun(begun != 0);
    player.reply(set);
  });
}};

}  // namespace

void claimHangUp(Player& player) {
  static const Table hunts{"lixianguaji"};
  const TableRow row = hunts[player.character.level];
  const int time = std::exchange(keptOf(player)[away], 0);
  const int job = player.character.job;
  const double factor = hangUpFactor(player.character.vip, job, player.has(ATAT_PHYDC_MAX + job));
  std::vector<Stack> rewards;
  for (const auto& [item, interval, each] : {std::tuple(GRT_EXP, "获取经验间隔时间", "获取经验"),
                                             {GRT_GOLD, "获取金币间隔时间", "获取金币"},
                                             {GRT_SOUL, "获取魂魄间隔时间", "获取魂魄"}})
    if (const int seconds = row[interval]; seconds > 0 && time >= seconds)
      rewards.push_back({item, static_cast<std::int64_t>(time / seconds * row[each].number() * (item == GRT_EXP ? factor : 1))});
  if (!rewards.empty()) reward(player, rewards);
  // Each hour also brings everything that can drop on this map.
  std::vector<Stack> drops = stacksOf(row["掉落道具"], ",");
  for (Stack& drop : drops) drop.count *= time / hour;
  if (time >= hour) reward(player, drops);
  tell(player);
}
