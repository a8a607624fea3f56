// The fortune wheel of the practice world.
#include "state/fortune_wheel.h"

#include "base/random.h"
#include "practice/winners.h"

namespace {

constexpr int ingots = 701002;

class Wheel {
 public:
  explicit Wheel(Player& player) : player(player) { winners.tell(), tell(); }

  void buy() {
    const TableRow pack = mydb_hongfulunpan_tbl[offered];
    const bool soldOut = refuse(player, kept[bought] < packs ? Refusal::none : Refusal::soldOut);
    if (!soldOut && spend(player, {{ingots, pack["需要元宝"]}})) {
      ++kept[bought];
      reward(player, {{pack["物品id"], pack["物品数量"]}});
      offered = another();
    }
    tell();
  }
  void turn() {
    if (kept[turned] < kept[bought]) {
      ++kept[turned];
      wheels::FortuneWheelTurned answer;
      answer.set_nitemindex(randomNumber(1, places));
      const TableRow prize = mydb_hongfulunpan_tbl[answer.nitemindex()];
      reward(player, {{prize["物品id"], prize["物品数量"]}});
      winners.add({prize["物品id"], prize["物品数量"]});
      player.reply(answer);
      winners.tell();
    }
    tell();
  }
  void refresh() {
    constexpr int price = 20;
    if (spend(player, {{ingots, price}})) offered = another();
    tell();
  }

 private:
  static constexpr int packs = 8, places = 8;
  static int another() { return randomNumber(places + 1, static_cast<int>(mydb_hongfulunpan_tbl.size())); }
  void tell() {
    wheels::FortuneWheel state;
    state.set_buytime(packs - kept[bought]);
    state.set_rolltime(kept[bought] - kept[turned]);
    state.set_itemindex(offered);
    player.reply(state);
  }

  Player& player;
  enum { bought, turned };
  std::map<int, int>& kept = player.character.grown["fortune wheel"];
  int offered = another();
  Winners<wheels::FortuneWheelLog> winners{player, {{703004}, {801013, 2}, {801004, 10}, {801051}}};
};

const Feature fortuneWheelOf{[](Player& player) {
  const auto wheel = std::make_shared<Wheel>(player);
  player.on<wheels::TurnFortuneWheel>([wheel](const auto& request) {
    if (request.operation() == 1) wheel->buy();
    if (request.operation() == 2) wheel->turn();
    if (request.operation() == 3) wheel->refresh();
  });
}};

}  // namespace
