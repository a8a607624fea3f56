// The jade hall of the practice world: what its statistics service knows of it, and the draw of each day.
#include "base/globals.h"
#include "practice/changes.h"
#include "practice/daily_draws.h"
#include "practice/editions.h"
#include "practice/mail.h"
#include "practice/treasure_bowl.h"
#include "practice/web.h"

namespace {

constexpr DailyDraw periods{"jade hall draw", 24 * 60 * 60, 2};

// The jade of all players on a day of the edition. It reaches the target of each chest by the day on which the chest opens.
int jadeOfAll(int day) {
  constexpr int before = 28'600, eachDay = 27'000;
  return before + eachDay * day;
}
// The winners of a period share a tenth of the jade, in ingots.
int poolOf(int day) { return jadeOfAll(day) / 10; }

const Feature jadeHall{[](Player& player) {
  watch(player, [&player] {
    const Edition present = editionOf(player.character);
    const bool isLastDay = present.present() == present.days;  // it ends without a draw
    if (!isLastDay && jadeEverGained(player) >= globalValue(Global::jadeToEnterJadeHall)) periods.join(player.character);
  });
  periods.whenWon(
      player, [&player](int day) { sendPoolShare(player, poolOf(editionOf(player.character).numberOf(day)) / periods.winners); });
}};

const Service told{"GetInfo/AllJinyuRet.php", [](const HttpRequest&) {
                     PracticeCharacter* const hero = presentCharacter();
                     const Edition present = hero ? editionOf(*hero) : Edition{today()};
                     std::string list = writeRecord({{"key", "-1"}, {"total", std::to_string(jadeOfAll(present.present()))}});
                     for (int day = 1; day < present.present(); ++day)
                       for (int place = 1; place <= periods.winners; ++place)
                         list += "," + writeRecord({{"key", std::to_string(place)},
                                                    {"total", "奖池" + std::to_string(poolOf(day)) + "元宝"},
                                                    {"value", periods.winner(present.begins + day - 1, place)},
                                                    {"count", std::to_string(poolOf(day) / periods.winners)}});
                     return "[" + list + "]";
                   }};

}  // namespace
