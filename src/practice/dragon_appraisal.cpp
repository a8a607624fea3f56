// The dragon appraisal of the practice world.
#include "state/dragon_appraisal.h"

#include "base/random.h"
#include "practice/belongings.h"
#include "practice/editions.h"
#include "practice/money.h"
#include "practice/player.h"
#include "practice/prices.h"
#include "practice/recharges.h"
#include "proto/wheels.pb.h"

namespace {

// Sells draws from a table of prizes, one or ten at a time, and adds a further prize when the
// number of draws made in the present edition reaches a tier. One Appraiser, shared by both
// request handlers, does the work. A draw uses up `left` and raises `made` and `luck`, which refer
// into the character's saved map, so changing them also records them. The daily call and payments
// refill `left` through `chances`, and the client is then told the new counts.
class Appraiser {
 public:
  explicit Appraiser(Player& player) : player(player) {
    eachDay(player, [this] { beginDay(); });
    player.listen(player.pays, [this](const Payment& payment) {
      chances.buy(broughtBy(payment, this->player.character, prices()["次数限制|limitNum"]));
      tell();
    });
  }
  void beginDay() {
    if (newEditionSinceLastCall(player.character, "appraisal")) made = luck = 0;
    if (isFirstCallToday(player.character, "appraisal")) chances.beginDay();
    tell();
  }

  Refusal appraise(int times) {
    if (left < times) return Refusal::doneToday;
    const int price = prices()[times == 1 ? "关键字1|key1" : "关键字2|key2"];
    // The whole batch is paid for before the first draw, so a refusal leaves the counts as they
    // were.
    if (const Refusal refusal = charge(player, {{ingots, price}}); refusal != Refusal::none) return refusal;
    wheels::Appraised answer;
    for (int i = 0; i < times; ++i) draw(*answer.add_prizes());
    player.reply(answer);
    tell();
    return Refusal::none;
  }
  void tell() {
    wheels::Appraisal state;
    state.set_nplaytime(left);
    state.set_nluck(luck);
    state.set_ntotaltime(made);
    for (const TableRow tier : mydb_xunlongjianbao_tbl)
      if (tier["类型"] == 2 && made >= tier["点数"]) state.add_accumaward(tier.key());
    player.reply(state);
  }

 private:
  static TableRow prices() { return pricesOf(PageType::appraisal); }
  void draw(wheels::Appraised::Prize& prize) {
    constexpr int full = 100;
    --left;
    ++made;
    // With 4 to 9 points a draw, luck fills up after 12 draws at the earliest and 25 at the
    // latest. That draw takes row 1, and luck starts again from 0.
    luck += randomNumber(4, 9);
    const bool lucky = luck >= full;
    if (lucky) luck = 0;
    const TableRow row = mydb_xunlongjianbao_tbl[lucky ? 1 : randomNumber(2, 8)];
    prize.set_itemid(row["物品ID"]);
    prize.set_count(row["数量"]);
    prize.set_lucky(lucky);
    std::vector<Stack> things{{row["物品ID"], row["数量"]}};
    // `made` grows by one a draw, so even a batch of ten can't jump over a tier, and equality
    // gives its prize once an edition.
    for (const TableRow tier : mydb_xunlongjianbao_tbl)
      if (tier["类型"] == 2 && tier["点数"] == made) things.push_back({tier["物品ID"], tier["数量"]});
    reward(player, things);
  }

  Player& player;
  std::map<int, int>& kept = player.character.grown["appraisal"];
  // Earlier versions have saved this in 0. The first of them, which didn't save `left` yet, left out what a veteran had made before.
  int& made = keptFrom(kept[0] + (kept.contains(2) ? 0 : fromBefore(player.character, 24)), kept, 3);
  // Must stay below `made`: kept[2] creates the very entry whose absence is tested there.
  int &luck = kept[1], &left = kept[2];
  Chances chances{.left = left, .paid = kept[4], .perDay = 25};
};

const Feature appraisalOf{[](Player& player) {
  const auto appraiser = std::make_shared<Appraiser>(player);
  player.on<wheels::QueryAppraisal>([appraiser](const auto&) { appraiser->tell(); });
  player.on<wheels::Appraise>([appraiser](const auto& request) { return appraiser->appraise(request.kind() == 2 ? 10 : 1); });
}};

}  // namespace
