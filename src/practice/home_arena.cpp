// The arena of the practice world's home server.
#include <algorithm>
#include <set>

#include "base/random.h"
#include "base/text.h"
#include "practice/belongings.h"
#include "practice/daily_tasks.h"
#include "practice/kept.h"
#include "practice/people.h"
#include "practice/player.h"
#include "practice/reward_lists.h"
#include "practice/strength.h"
#include "practice/today.h"
#include "proto/contests.pb.h"
#include "state/contests.h"

namespace {

// Nobody fights here: the higher fight power wins.
class HomeArena {
 public:
  explicit HomeArena(Player& player) : player(player) {
    if (!rank()) rank() = fromBefore(player.character, 86);
    if (!rank() || rank() > lastRank()) rank() = lastRank();
  }

  // Gives the reward for the rank held at midnight, unless it is the last one. A hero who was first becomes second, to have
  // somebody to challenge.
  void beginDay() {
    const int before = std::exchange(kept[1], today());
    if (before && before != today()) {
      if (rank() < lastRank()) reward(player, stacksOf(ArenaRecord::getTableIndex(rank())["每日奖励"]));
      if (rank() == 1) {
        rank() = 2;
        rivals.clear();
      }
      challenges.beginDay();
    }
    tell(false);
  }

  void tell(bool others) {
    if (others || rivals.empty()) draw();
    contests::Arena told;
    told.set_rank(rank());
    told.set_lefttime(challenges.left);
    for (const auto& rival : rivals) *told.add_rivals() = rival;
    player.reply(told);
  }
  Refusal challenge(int wanted) {
    contests::Challenged told;
    const auto rival = std::ranges::find_if(rivals, [&](const auto& one) { return one.nowrank() == wanted; });
    if (rival == rivals.end()) return Refusal::notThere;
    told.set_name(rival->name());
    told.set_err(challenges.left < 1);
    if (challenges.left > 0) {
      --challenges.left;
      doesTask(DailyTask::arena);
      told.set_won(fightPower(player.character) >= rival->fightscore());
      if (told.won()) {
        rank() = std::min(rank(), rival->nowrank());
        reward(player, {{GRT_MERIT, 500}});
        draw();
      }
      told.set_rank(rank());
    }
    player.reply(told);
    tell(false);
    return Refusal::none;
  }
  void buy() {
    contests::ChallengeBought told;
    const int price = ArenaRecord::getTableIndex(rank())["增加挑战次数元宝|needGold"];
    const bool paid = spend(player, {{GRT_YB, price}});
    told.set_err(!paid);
    challenges.buy(paid);
    player.reply(told);
    tell(false);
  }

 private:
  // Each place of the arena belongs to one player: the mightiest hold the first ones.
  void draw() {
    rivals.clear();
    if (rank() <= 1) return;
    const std::vector<const Person*>& holders = everybody();
    std::set<int> places;
    for (const int ninths : {5, 6, 7}) places.insert(randomNumber(rank() * ninths / 9, rank() * (ninths + 1) / 9 - 1));
    // The last rival is the first one whom the hero can beat, even if the victory doesn't improve the hero's place.
    const std::int64_t own = fightPower(player.character);
    int weaker = rank() * 8 / 9 + 1;
    while (weaker <= std::ssize(holders) && (weaker == rank() || holders[weaker - 1]->power() > own)) ++weaker;
    places.insert(weaker);
    for (const int place : places) {
      if (place < 1 || place == rank() || place > std::ssize(holders)) continue;
      const Person& person = *holders[place - 1];
      auto& rival = rivals.emplace_back();
      rival.set_nowrank(place);
      rival.set_name(utf2asc(person.name));
      rival.set_fightscore(person.power());
      rival.set_sex(person.sex);
      rival.set_job(person.job);
    }
  }

  static int lastRank() {
    int last = 0;
    for (const TableRow places : Table("jinjichang")) last = std::max<int>(last, places["排名上限"]);
    return std::min(last, static_cast<int>(everybody().size()) + 1);  // a table may have places for more players than there are
  }

  Player& player;
  std::map<int, int>& kept = player.character.grown["home arena"];
  int& rank() { return kept[0]; }
  // Earlier versions have saved how many of a day's challenges were bought, less those used.
  Chances challenges{.left = keptFrom(3 + doneToday(player.character, "home arena")[0], kept, 2), .paid = kept[3], .perDay = 3};
  std::vector<contests::Arena::Rival> rivals;
};

const Feature homeArena{[](Player& player) {
  const auto own = std::make_shared<HomeArena>(player);
  player.on<contests::QueryArena>([own](const auto& request) { own->tell(request.others()); });
  player.on<contests::Challenge>([own](const auto& request) { return own->challenge(request.rank()); });
  player.on<contests::BuyChallenge>([own](const auto&) { own->buy(); });
  eachDay(player, [own] { own->beginDay(); });
}};

}  // namespace
