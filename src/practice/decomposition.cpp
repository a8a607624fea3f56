/*
 * Takes items apart and pays the player with materials, for two kinds of requests that share one
 * template. A request is carried out as a whole or not at all: the items are looked up, then
 * charged, and only then are earnings worked out and handed over. Some earnings depend on chance,
 * and those are limited by a daily count that is also told to the player each day and with each
 * answer.
 */
#include "state/decomposition.h"

#include "base/random.h"
#include "practice/belongings.h"
#include "practice/daily_tasks.h"
#include "practice/player.h"
#include "practice/today.h"
#include "proto/dungeons.pb.h"
#include "proto/equipment.pb.h"

namespace {

int& patternsOf(Player& player) { return doneToday(player.character, "decomposed patterns")[0]; }

template <class Request>
void decompose(Player& player, const Request& request) {
  const std::vector<std::int64_t> ids(request.i64itemid().begin(), request.i64itemid().end());
  Items items;
  std::vector<std::int64_t> pieces;  // the id of a stack, once for each item in it
  for (const std::int64_t id : ids)
    if (const auto found = player.character.items.find(id); found != player.character.items.end()) {
      items.push_back(found->second);
      pieces.insert(pieces.end(), found->second.dwCount, id);
    }
  equipment::Decomposed answer;
  // The sizes differ if an id wasn't found, and then nothing is charged. The answer goes out
  // without a code but still with the count.
  if (items.size() == ids.size() && !refuse(player, chargePieces(player, pieces))) {
    std::vector<Stack> earnings;
    int& patterns = patternsOf(player);
    for (const auto& [item, count] : calculateDecomposeEarnings(items)) {
      int sure = std::max(count, 0);
      // A negative count stands for that many chances of 40 percent each: -3 yields between 0 and
      // 3 items. Chances fail once the daily cap is reached.
      for (int chance = count; chance < 0; ++chance)
        if (patterns < PatternMaterials::cap(player.character.level) && randomNumber(1, 100) <= 40) {
          ++sure;
          ++patterns;
        }
      if (sure > 0) earnings.push_back({item, sure});
    }
    reward(player, earnings);
    for (const ItemRecord& item : items) player.takesApart(item.dwBaseID);
    doesTask(DailyTask::decomposition);
    answer.set_code(1);
  }
  answer.set_patterns(patternsOf(player));
  player.reply(answer);
}

const Feature decomposition{[](Player& player) {
  eachDay(player, [&player] {
    equipment::Decomposed known;
    known.set_patterns(patternsOf(player));
    player.reply(known);
  });
  player.on<equipment::Decompose>([&player](const auto& request) { decompose(player, request); });
  player.on<dungeons::DecomposeGoldWeapons>([&player](const auto& request) { decompose(player, request); });
}};

}  // namespace
