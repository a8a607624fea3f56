// The fortune wheel of the practice world.
#include "state/fortune_wheel.h"

#include "base/random.h"
#include "practice/editions.h"
#include "practice/money.h"
#include "practice/prices.h"
#include "practice/recharges.h"
#include "practice/winners.h"
#include "state/known_items.h"

namespace {

// Sells packs for ingots; each pack bought gives the right to one turn, so turns are counted as
// bought minus turned. Rows 1 to 8 of the table are the prizes on the wheel, and the rows after
// them are the packs on offer. The counts and the offered row live in the character's `grown` map
// and outlast this object.
class Wheel {
 public:
  explicit Wheel(Player& player) : player(player) {
    // A new character has row 0 here, which isn't a pack, so the first offer is drawn now. The
    // same happens when the table no longer has the saved row.
    if (!mydb_hongfulunpan_tbl.has(offered)) offered = another();
    winners.tell();
    eachDay(player, [this] { tell(); });
    player.listen(player.pays, [this](const Payment&) { tell(); });
  }

  Refusal buy(int agreed) {
    // The client names the pack it showed. If the offer has changed since, it is told the present
    // one and nothing is charged.
    if (agreed != offered) {
      tell();
      return Refusal::notPossible;
    }
    if (packsLeft() < 1) return Refusal::soldOut;
    const TableRow pack = mydb_hongfulunpan_tbl[offered];
    const std::vector<Stack> things{{pack["物品id"], pack["物品数量"]}};
    if (const Refusal refusal = charge(player, {{ingots, pack["需要元宝"]}}, 0, things); refusal != Refusal::none) return refusal;
    ++rightsUsed();
    ++kept[bought];
    reward(player, things);
    offered = another();
    tell();
    return Refusal::none;
  }
  Refusal turn() {
    if (kept[turned] >= kept[bought]) return Refusal::notPossible;
    ++kept[turned];
    wheels::FortuneWheelTurned answer;
    answer.set_nitemindex(randomNumber(1, places));
    const TableRow prize = mydb_hongfulunpan_tbl[answer.nitemindex()];
    reward(player, {{prize["物品id"], prize["物品数量"]}});
    winners.add({prize["物品id"], prize["物品数量"]});
    player.reply(answer);
    winners.tell();
    tell();
    return Refusal::none;
  }
  Refusal refresh() {
    const Refusal refusal = charge(player, {{ingots, pricesOf(PageType::fortuneWheel)["关键字2|key2"]}});
    if (refusal == Refusal::none) offered = another();
    tell();
    return refusal;
  }

 private:
  static constexpr int places = 8;
  int packsLeft() {
    // At least 1, since the recharged sum is divided by it. With 100 per pack, 250 recharged gives
    // 2 packs.
    const int perPack = std::max<int>(1, pricesOf(PageType::fortuneWheel)["关键字1|key1"]);
    return fromBefore(player.character, 8) + rechargedSince(edition().begins, player.character) / perPack - rightsUsed();
  }
  int another() const {  // never the same pack again, since the player may have paid for others
    // If the draw hits the present offer, the next row is taken, and after the last row the first
    // pack. With 12 rows and 12 on offer, a drawn 12 becomes 9.
    const int last = static_cast<int>(mydb_hongfulunpan_tbl.size()), next = randomNumber(places + 1, last);
    return next != offered ? next : next < last ? next + 1 : places + 1;
  }
  void tell() {
    wheels::FortuneWheel state;
    state.set_buytime(packsLeft());
    state.set_rolltime(kept[bought] - kept[turned]);
    state.set_itemindex(offered);
    player.reply(state);
  }

  Player& player;
  Edition edition() const { return editionOf(player.character); }
  int& rightsUsed() const { return doneIn(edition(), player.character.grown["rights for the wheel"])[0]; }
  enum { bought, turned, pack };
  std::map<int, int>& kept = player.character.grown["fortune wheel"];
  // A reference into the map, so assigning to it saves the offer. It must stay below `kept`, as
  // members are initialised in this order.
  int& offered = kept[pack];
  Winners<wheels::FortuneWheelLog> winners{
      player, {{items::dragonChest}, {items::bossTicket, 2}, {items::refiningStone, 10}, {items::kingsSoul}}};
};

const Feature fortuneWheelOf{[](Player& player) {
  const auto wheel = std::make_shared<Wheel>(player);
  player.on<wheels::TurnFortuneWheel>([wheel](const auto& request) {
    return request.operation() == 1   ? wheel->buy(request.itemindex())
           : request.operation() == 2 ? wheel->turn()
                                      : wheel->refresh();
  });
}};

}  // namespace
