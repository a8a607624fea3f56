#include "state/god_suits.h"

#include "practice/belongings.h"
#include "practice/player.h"
#include "proto/equipment.pb.h"
#include "state/growing.h"
#include "state/resources.h"

namespace {

// His suits, by their places in the bag: row, level and experience.
class Wearer {
 public:
  explicit Wearer(Player& player) : player(player), suits(player.character.godSuits) {
    if (suits.empty() && player.character.veteran)
      suits = {{1, {803268, 3, 900}}, {2, {803269, 2, 350}}, {3, {803270, 2, 420}}, {4, {803268, 1, 60}}, {5, {803272, 1, 200}}};
    tell();
  }

  void forge(const equipment::ForgeSuits& request) {
    TableRow recipe;
    for (const TableRow row : mydb_duanzaohecheng_tbl)
      if (row["合成道具"] == request.product()) recipe = row;
    if (request.materials_size() != 2 || !recipe) return tell(Refusal::notPossible);
    int exp = 0;
    for (int i = 0; i < 2; ++i) {
      const auto suit = suits.find(request.materials(i).useitemindex());
      const int wanted = recipe[i == 0 ? "合成材料1" : "合成材料2"];
      if (suit == suits.end() || suit->second[0] != wanted) return tell(Refusal::itemsShort);
      exp += suit->second[2];
    }
    const Cost cost = costOf(recipe["特殊材料"]);
    if (const Refusal refusal = charge(player, {{cost.item, static_cast<int>(cost.needed)}}); refusal != Refusal::none)
      return tell(refusal);
    for (const auto& material : request.materials()) suits.erase(material.useitemindex());
    const int place = suits.empty() ? 1 : suits.rbegin()->first + 1;
    suits[place] = {request.product(), GetFinalLevelByExpUp(request.product(), 1, exp), exp};
    tell();
  }

  void destroy(const equipment::DestroySuit& request) {
    const auto suit = suits.find(request.index());
    if (suit == suits.end() || suit->second[0] != request.baseid()) return tell(Refusal::notThere);
    reward(player, {{GRT_SUITEXP, suitRow(suit->second[0], suit->second[1])["基础经验"]}});
    suits.erase(suit);
    tell();
  }

 private:
  void tell(Refusal refusal = Refusal::none) const {
    equipment::GodSuits told;
    told.set_errorcode(static_cast<int>(refusal));
    for (const auto& [place, suit] : suits) {
      equipment::GodSuits::Suit& one = *told.add_suits();
      one.set_index(place);
      one.set_baseid(suit[0]);
      one.set_level(suit[1]);
      one.set_exp(suit[2]);
    }
    player.reply(told);
  }

  Player& player;
  std::map<int, std::array<int, 3>>& suits;
};

const Feature suits{[](Player& player) {
  const auto wearer = std::make_shared<Wearer>(player);
  player.on<equipment::ForgeSuits>([wearer](const equipment::ForgeSuits& request) { wearer->forge(request); });
  player.on<equipment::DestroySuit>([wearer](const equipment::DestroySuit& request) { wearer->destroy(request); });
}};

}  // namespace
