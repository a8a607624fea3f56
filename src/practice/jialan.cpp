// The Jialan temple of the practice world.
#include "state/jialan.h"

#include <algorithm>

#include "base/globals.h"
#include "practice/arena.h"
#include "practice/belongings.h"
#include "practice/money.h"
#include "practice/rounds.h"
#include "practice/today.h"
#include "practice/wars.h"
#include "proto/dragon_ridge.pb.h"
#include "proto/logic.pb.h"
#include "state/timed_events.h"

namespace {

constexpr int instance = 6400, tokensOfABoss = 5, bosses = 12, bossesAtOnce = 2, secondsToTheFirst = 4;

class Temple {
 public:
  explicit Temple(Player& player) : player(player) {}

  // Each boss comes once a round. A hero who has beaten them all can stay or come back, and exchange tokens until the temple closes.
  void enter() {
    if (player.instance == instance) return;  // who is there goes on with his fight
    const int left = std::max(bosses - slain(), 0);
    const int pack = std::min(left, left % bossesAtOnce ? 1 : bossesAtOnce);  // all waves are alike, and no boss may be left over
    state.Clear();
    state.set_tokennum(tokens());
    state.set_inside(true);
    state.set_leftboss(pack);
    state.set_bossborntime(left ? secondsToTheFirst : 0);
    arenaOf(player).begin({.instance = instance,
                           .seconds = secondsLeft(OA_JiaLanShenDian),
                           .waves = left / std::max(pack, 1),
                           .pack = pack,
                           .strength = 0.5,
                           .waveComes = [this, pack](int wave, int waves) { comes(pack, waves - wave); },
                           .falls = [this](int left, int) { falls(left); },
                           .left = [this] { player.reply(ridge::Jialan()); }});
    tell();
  }

  Refusal exchange(int type) {
    const int full = globalValue(Global::jialanFullTokens), used = std::min(state.tokennum(), full),
              price = globalValue(Global::jialanDoublePrice);
    const bool twice = type == static_cast<int>(TokenExchange::twice);
    if (used == 0) return Refusal::itemsShort;
    // This needs no room in the bag: the tokens are gone when the event ends.
    if (const Refusal refusal = charge(player, {{ingots, twice ? price : 0}}); refusal != Refusal::none) return refusal;
    state.set_tokennum(tokens() -= used);
    reward(player, {{globalValue(Global::jialanItem), used * int(globalValue(Global::jialanItemsPerToken)) * (twice ? 2 : 1)}});
    tell();
    return Refusal::none;
  }

 private:
  void tell() {
    state.set_lefttime(arenaOf(player).secondsLeft());
    player.reply(state);
  }
  void comes(int pack, int moreWaves) {
    more = moreWaves > 0;
    state.set_leftboss(pack);
    state.set_bossborntime(secondsBetweenWaves);
    tell();
  }
  void falls(int left) {
    ++slain();
    state.set_leftboss(left);
    state.set_bossborntime(more);  // they come once these have fallen, so the countdown rests
    state.set_tokennum(tokens() += tokensOfABoss);
    tell();
  }

  Player& player;
  ridge::Jialan state;
  bool more = false;                                                         // bosses will come after the present ones
  int& tokens() { return doneToday(player.character, "jialan tokens")[0]; }  // tokens that are left are lost on the next day
  int& slain() { return doneToday(player.character, "jialan bosses")[nextStart(OA_JiaLanShenDian)]; }  // in this round
};

const Feature temple{[](Player& player) {
  const auto temple = std::make_shared<Temple>(player);
  player.on<logic::EnterCrossServerEvent>([=, &player](const auto& request) {
    for (const War& war : allWars)
      if (war.request == request.type() && !letsIn(war.event, war.early)) return Refusal::notOpen;
    if (request.type() == BS_AT_JIALAN) temple->enter();
    else player.joinsWar(request.type());
    return Refusal::none;
  });
  player.on<ridge::ExchangeJialanTokens>([=](const auto& request) { return temple->exchange(request.type()); });
}};

}  // namespace
