// The wishing tree of the practice world.
#include "state/wishing_tree.h"

#include "base/globals.h"
#include "base/random.h"
#include "practice/belongings.h"
#include "practice/editions.h"
#include "practice/kept.h"
#include "practice/player.h"
#include "practice/recharges.h"
#include "practice/reward_lists.h"
#include "proto/draws.pb.h"
#include "state/activities.h"

namespace {

void add(auto& prizes, const Stack& won) {
  draws::Prize& prize = *prizes.Add();
  prize.set_itemid(won.item);
  prize.set_itemcount(won.count);
}

class Tree {
 public:
  explicit Tree(Player& player) : player(player) {
    // These callbacks hold a plain `this`, so the Tree must stay in its place; the request
    // handlers at the end share its ownership.
    eachDay(player, [this] { beginDay(); });
    player.listen(player.pays, [this](const Payment& payment) {
      chances.buy(broughtBy(payment, this->player.character, globalValue(Global::rechargePerPrayer)));
      tell();
    });
  }
  void beginDay() {
    // A new edition starts the tree over before the client is told, but leaves the chances alone.
    if (newEditionSinceLastCall(player.character, "wishing tree")) {
      growth = seedling();
      level = 1;
    }
    if (isFirstCallToday(player.character, "wishing tree")) chances.beginDay();
    tell();
  }

  void tell() const {
    draws::WishingTree told;
    told.set_ntimes(left);
    told.set_npoint(growth);
    told.set_nlev(level);
    player.reply(told);
  }
  Refusal pray(bool ten) {
    const int times = ten ? 10 : 1;
    const Table& stages = menuOf(player.character.grown["activity"][0]) == ActivityMenu::PrayTree_Open ? ofNewServers : ofAll;
    // Tested before chances are used, so a refused prayer costs none. Ten prayers need all ten
    // chances.
    if (left < times || stages.size() == 0) return Refusal::doneToday;
    left -= times;
    draws::Prayed answer;
    answer.set_bten(ten);
    std::vector<Stack> all;
    const auto win = [&all](auto& prizes, const Stack& won) {
      add(prizes, won);
      all.push_back(won);
    };
    for (int i = 0; i < times; ++i) {
      // Looked up again for each prayer, since ten of them can raise the level on the way.
      const TableRow stage = stages[std::min<int>(level, static_cast<int>(stages.size()) - 1)];
      const Cell usual = stage["前端显示"], lucky = stage["额外奖励"], last = stage["突破奖励"];
      // One of the choices between "|" is drawn, with the form item:low-high. If the range
      // contains 万, the number drawn is multiplied: 2 to 5 gives 20,000, 30,000, 40,000 or 50,000,
      // and nothing between.
      const Pieces prize = Split(anyOf(Split(usual, "|")), ":"), range = Split(prize[1], "-");
      const int unit = prize[1].find("万") == prize[1].npos ? 1 : 10'000;
      win(*answer.mutable_baseitem(), {prize[0], randomNumber(range[0], range[1]) * unit});
      constexpr int oneIn = 8, grows = 15;
      if (randomNumber(1, oneIn) == 1) win(*answer.mutable_luckyitem(), anyOf(stacksOf(lucky, ":")));
      growth += grows;
      // On the last level, growth goes on rising without a further reward.
      if (level >= std::ssize(stages) || growth < stage["最大成长度"]) continue;
      // Growth beyond the limit is dropped: with a limit of 100, the seventh prayer from zero
      // reaches 105 and the next level starts at 0. The prizes below are of the stage just
      // finished, as its row was read before the level rose.
      growth = 0;
      ++level;
      for (const Stack& won : stacksOf(last, ":")) win(*answer.mutable_levelitem(), won);
    }
    reward(player, all);
    player.reply(answer);
    tell();
    return Refusal::none;
  }

 private:
  const Table ofAll{"prayertree"}, ofNewServers{"prayertree2"};
  Player& player;
  std::map<int, int>& kept = player.character.grown["wishing tree"];
  int seedling() const { return fromBefore(player.character, 55); }
  // References into `kept`, so assigning to them changes the character's record directly. `kept`
  // must be declared before them.
  int &left = kept[0], &growth = keptFrom(seedling(), kept, 1), &level = keptFrom(1, kept, 2);
  Chances chances{.left = left, .paid = kept[3], .perDay = 36};
};

const Feature tree{[](Player& player) {
  const auto tree = std::make_shared<Tree>(player);
  player.on<draws::QueryWishingTree>([tree](const auto&) { tree->tell(); });
  player.on<draws::Pray>([tree](const auto& request) { return tree->pray(request.bten()); });
}};

}  // namespace
