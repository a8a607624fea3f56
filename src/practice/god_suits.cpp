/*
 * Lets a hero wear, raise, forge and destroy god suits, which are kept in character.godSuits by
 * place. A request goes to the one Wearer that the handlers share; it checks the request, then
 * charges or rewards, changes the map, and sends the whole bag through tellSuits. What is worn is
 * only a place number, so changed() also writes the row key of that suit under suitWorn after
 * anything that can alter it. Checks come before charge(), so that a refused request costs
 * nothing.
 */
#include "practice/god_suits.h"

#include "practice/belongings.h"
#include "practice/growing.h"
#include "practice/player.h"
#include "proto/equipment.pb.h"
#include "state/god_suits.h"
#include "state/resources.h"

namespace {

// The hero's god suits, by their places in the bag: row, level and experience.
class Wearer {
 public:
  explicit Wearer(Player& player) : player(player), suits(player.character.godSuits) {
    if (suits.empty() && player.character.veteran)
      suits = {{1, {803268, 3, 900}}, {2, {803269, 2, 350}}, {3, {803270, 2, 420}}, {4, {803268, 1, 60}}, {5, {803272, 1, 200}}};
    tellSuits(player);
  }

  // Place 0 takes the suit off, so it skips the checks. Items marked as experience items can't be
  // worn.
  Refusal wear(int place) {
    const auto suit = suits.find(place);
    if (place && (suit == suits.end() || suitRow(suit->second[0])["是否经验道具"] != 0)) return Refusal::notThere;
    worn(player.character) = place;
    changed();
    return Refusal::none;
  }

  // The price stands in the row of the present level, while the row of the next one only shows
  // that there is a next level. What is paid is added to the suit's experience, so that it still
  // counts when the suit is forged.
  Refusal raise(int place) {
    const auto found = suits.find(place);
    if (found == suits.end()) return Refusal::notThere;
    auto& [item, level, exp] = found->second;
    if (!suitRow(item, level + 1)) return Refusal::atTheTop;
    const int price = suitRow(item, level)["升级经验"];
    if (const Refusal refusal = charge(player, {{GRT_SUITEXP, price}}); refusal != Refusal::none) return refusal;
    ++level;
    exp += price;
    changed();
    return Refusal::none;
  }

  void forge(const equipment::ForgeSuits& request) {
    TableRow recipe;
    for (const TableRow row : mydb_duanzaohecheng_tbl)
      if (row["合成道具"] == request.product()) recipe = row;
    if (request.materials_size() != 2 || !recipe) return tellSuits(player, Refusal::notPossible);
    // One suit named twice would otherwise count as both materials.
    if (request.materials(0).useitemindex() == request.materials(1).useitemindex()) return tellSuits(player, Refusal::itemsShort);
    int exp = 0;
    bool wasWorn = false;
    for (int i = 0; i < 2; ++i) {
      const int place = request.materials(i).useitemindex();
      const auto suit = suits.find(place);
      const int wanted = recipe[i == 0 ? "合成材料1" : "合成材料2"];
      if (suit == suits.end() || suit->second[0] != wanted) return tellSuits(player, Refusal::itemsShort);
      exp += suit->second[2];
      wasWorn |= place == worn(player.character);
    }
    const Cost cost = costOf(recipe["特殊材料"]);
    if (const Refusal refusal = charge(player, {{cost.item, static_cast<int>(cost.needed)}}); refusal != Refusal::none)
      return tellSuits(player, refusal);
    for (const auto& material : request.materials()) suits.erase(material.useitemindex());
    // Taken after the materials are gone: of places 1 to 5, forging 4 and 5 gives place 4, but
    // forging 1 and 2 gives 6.
    const int place = freePlace(player.character);
    suits[place] = {request.product(), GetFinalLevelByExpUp(request.product(), 1, exp), exp};
    if (wasWorn) worn(player.character) = place;
    changed();
  }

  void destroy(const equipment::DestroySuit& request) {
    const auto suit = suits.find(request.index());
    if (suit == suits.end() || suit->second[0] != request.baseid()) return tellSuits(player, Refusal::notThere);
    if (request.index() == worn(player.character)) return tellSuits(player, Refusal::notPossible);
    // The reward depends on the suit's row and level, so it must be read before the entry is
    // erased.
    reward(player, {{GRT_SUITEXP, suitRow(suit->second[0], suit->second[1])["基础经验"]}});
    suits.erase(suit);
    tellSuits(player);
  }

  static int& worn(PracticeCharacter& character) { return character.grown["worn god suit"][0]; }  // its place; 0: none
  // Gaps are not filled again: the next place follows the highest one.
  static int freePlace(const PracticeCharacter& character) {
    return character.godSuits.empty() ? 1 : character.godSuits.rbegin()->first + 1;
  }

 private:
  void changed() {
    // Places begin at 1, so a worn place of 0 finds no suit and the level becomes 0.
    const auto now = suits.find(worn(player.character));
    levelsOf(player, suitWorn)[0] = now == suits.end() ? 0 : int(suitRow(now->second[0], now->second[1]).key());
    tellSuits(player);
  }

  Player& player;
  std::map<int, std::array<int, 3>>& suits;
};

const Feature suits{[](Player& player) {
  const auto wearer = std::make_shared<Wearer>(player);
  player.on<equipment::WearSuit>([wearer](const equipment::WearSuit& request) { return wearer->wear(request.index()); });
  player.on<equipment::RaiseSuit>([wearer](const equipment::RaiseSuit& request) { return wearer->raise(request.index()); });
  player.on<equipment::ForgeSuits>([wearer](const equipment::ForgeSuits& request) { wearer->forge(request); });
  player.on<equipment::DestroySuit>([wearer](const equipment::DestroySuit& request) { wearer->destroy(request); });
}};

}  // namespace

void giveSuit(PracticeCharacter& character, int item) { character.godSuits[Wearer::freePlace(character)] = {item, 1, 0}; }

void tellSuits(Player& player, Refusal refusal) {
  equipment::GodSuits told;
  told.set_errorcode(static_cast<int>(refusal));
  told.set_worn(Wearer::worn(player.character));
  for (const auto& [place, suit] : player.character.godSuits) {
    equipment::GodSuits::Suit& one = *told.add_suits();
    one.set_index(place);
    one.set_baseid(suit[0]);
    one.set_level(suit[1]);
    one.set_exp(suit[2]);
  }
  player.reply(told);
}
