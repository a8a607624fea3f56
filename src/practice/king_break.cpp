// King's breakthrough of the practice world. A veteran begins at the second stage.
#include "state/king_break.h"

#include <algorithm>

#include "base/random.h"
#include "base/text.h"
#include "practice/belongings.h"
#include "practice/kept.h"
#include "practice/money.h"
#include "practice/player.h"
#include "practice/prices.h"
#include "practice/recharges.h"
#include "proto/draws.pb.h"
#include "state/known_items.h"

namespace {

constexpr int ingotsForAHeart = 100, claimsADay = 3;

// The numbers are references into the character's saved map, so a change to them needs no further
// step to be kept. Trying spends hearts and draws a reward; claiming takes the last one drawn and
// starts over.
class Climb {
 public:
  explicit Climb(Player& player) : player(player) {
    eachDay(player, [this] { beginDay(); });
    player.listen(player.pays, [this](const Payment& payment) {
      chances.buy(broughtBy(payment, this->player.character, ingotsForAHeart));
      tell();
    });
  }
  // Claims are set to three, not added, so unused ones don't carry over, and a second call on the
  // same day doesn't refill them.
  void beginDay() {
    if (isFirstCallToday(player.character, "king break")) {
      chances.beginDay();
      claims = claimsADay;
    }
    tell();
  }

  // Kind 2 makes ten tries for ten hearts, ten times the price and 100 stage points; any other
  // kind makes one. The charge is tested last, so nothing is paid when hearts or claims are
  // lacking.
  void attempt(int kind) {
    const int times = kind == 2 ? 10 : 1, price = pricesOf(PageType::kingBreak)["关键字2|key2"];
    constexpr int perTry = 10;
    draws::KingBreakTried answer;
    answer.set_kind(kind);
    if (hearts < times || claims < 1 || charge(player, {{ingots, price * times}}) != Refusal::none) {
      refuse(player, Refusal::heartsShort);
      player.reply(answer);
      return tell();
    }
    hearts -= times;
    for (int i = 0; i < times; ++i) advance(answer);
    reward(player, {{items::stagePoints, perTry * times}});
    answer.set_result(1);
    player.reply(answer);
    tell();
  }

  Refusal claim() {
    // `drawn` counts from 1, and 0 means that no reward is waiting.
    if (!drawn || claims < 1) return claims ? Refusal::notPossible : Refusal::doneToday;
    const Pieces won = Split(rewards()[drawn - 1], ":");
    reward(player, {{won[1], won[2]}});
    --claims;
    stage = 1;
    gathered = drawn = 0;
    tell();
    return Refusal::none;
  }

  void tell() const {
    draws::KingBreak told;
    told.set_nticktnum(hearts);
    told.set_nawardtime(claims);
    told.set_nlevel(stage);
    told.set_nexp(gathered);
    told.set_nitemindex(drawn);
    told.set_ncanget(drawn > 0);
    told.set_nscore(static_cast<int>(held(player.character, items::stagePoints)));
    player.reply(told);
  }

 private:
  Pieces rewards() const { return Split(mydb_passthroughlist_tbl[stage]["序号：物品ID：数量：概率"], "|"); }
  void advance(draws::KingBreakTried& answer) {
    constexpr int gains[] = {20, 35, 10, 5, 50, 80};
    answer.set_event(randomNumber(1, static_cast<int>(std::size(gains))));
    gathered += gains[answer.event() - 1];
    // A gain can pass several stages, and the rest counts on: if a stage wanted 30, a gain of 80
    // from zero would leave 50 for the next.
    for (int wanted;
         stage < std::ssize(mydb_passthroughlist_tbl) && gathered >= (wanted = mydb_passthroughlist_tbl[stage]["关卡进度值"]);
         ++stage)
      gathered -= wanted;
    // Each try replaces the draw before it, so of ten tries only the last reward can be claimed.
    drawn = nextReward();
  }
  int nextReward() const {
    std::vector<int> odds;  // all are equal if the table names none
    for (const Cell reward : rewards()) odds.push_back(std::max<int>(Split(reward, ":")[3], 1));
    return 1 + std::discrete_distribution(odds.begin(), odds.end())(dice());
  }

  Player& player;
  std::map<int, int>& kept = player.character.grown["king break"];
  // Members are initialised in the order of their declaration, so these must stay after `kept` and
  // before `chances`, which uses `hearts`.
  int &hearts = kept[0], &claims = kept[1], &stage = keptFrom(player.character.veteran ? 2 : 1, kept, 2),
      &gathered = keptFrom(fromBefore(player.character, 60), kept, 3), &drawn = keptFrom(0, kept, 4);
  Chances chances{.left = hearts, .paid = kept[5], .perDay = 36};
};

const Feature climb{[](Player& player) {
  const auto climb = std::make_shared<Climb>(player);
  player.on<draws::QueryKingBreak>([climb](const auto&) { climb->tell(); });
  player.on<draws::TryKingBreak>([climb](const auto& request) { climb->attempt(request.kind()); });
  player.on<draws::ClaimKingBreak>([climb](const auto&) { return climb->claim(); });
}};

}  // namespace
