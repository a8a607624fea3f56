/*
 * Picks the items that a character may find at bosses, while hunting or at events, and how many of
 * each. servingOf() looks up a way in an index of the item table and keeps what serves() accepts
 * for the level and class; goodsOf() and piecesOf() return its two halves. findsOf() draws from
 * both, where anyByQuality() makes good items rarer and pileOf() sets the count. rewardForEvent()
 * adds two such finds to the given prizes and hands them all over.
 */
#include "practice/finds.h"

#include <algorithm>
#include <map>

#include "base/classes.h"
#include "base/random.h"
#include "base/tables.h"
#include "base/text.h"
#include "engine/from_files.h"
#include "practice/income.h"
#include "practice/player.h"
#include "state/items.h"

namespace {

constexpr const char *price = "卖出价格|nSellPrice", *levelNeeded = "等级需求|dwNeedLevel";
constexpr int bestQuality = 5;

bool isPiece(const TableRow& item) { return mydb_item_equip_tbl.has(item.key()); }

bool serves(Way way, const TableRow& item, const PracticeCharacter& character) {
  constexpr int outgrown = 20;  // levels below the hero's
  const int level = item[levelNeeded];
  if (level > character.level) return false;
  if (!isPiece(item)) return itemType(item.key()) != ITEM_TYPE_RESOURCE || item[price];  // no money: monsters leave it anyway
  if (way == Way::hunting && item["道具阶数|nQuality"] >= bestQuality) return false;
  // What a mount, a fight soul or a symbol wears depends on their stage, so that the hero doesn't outgrow it.
  const bool isOnBody = placeOf(item.key())->location == LocationType::EQUIP;
  // With an income level of 60, pieces for the body have to need more than level 40. The lower
  // bound of 1 keeps out level 1 pieces even for beginners.
  return (!isOnBody || level > std::max(1, levelOfIncome(character.level) - outgrown)) &&
         isFor(mydb_item_equip_tbl[item.key()]["需求职业|nJob"], character.job);
}

std::vector<int> servingOf(Way way, const PracticeCharacter& character, bool pieces) {
  static FromFiles itemsByWay(+[] {
    std::map<Way, std::vector<TableRow>> all;
    // An item with several ways, such as "38|101", is listed under each of them.
    for (const TableRow item : mydb_item_base_tbl)
      for (const Cell entry : Split(item["产出途径|Accessmethod"], "|")) all[static_cast<Way>(int(entry))].push_back(item);
    return all;
  });
  std::vector<int> found;
  if (const auto there = itemsByWay->find(way); there != itemsByWay->end())
    for (const TableRow& item : there->second)
      if (isPiece(item) == pieces && serves(way, item, character)) found.push_back(item.key());
  return found;
}

int anyByQuality(const std::vector<int>& items) {
  int item = anyOf(items);
  // The higher the quality, the likelier another draw: quality 0 is always kept, while quality 5
  // or more is kept once in six times.
  while (randomNumber(0, bestQuality) < std::min<int>(mydb_item_base_tbl[item]["道具阶数|nQuality"], bestQuality))
    item = anyOf(items);
  return item;
}

}  // namespace

Stack pileOf(int item, Way way, const PracticeCharacter& character) {
  const int worth = levelOfIncome(character.level) * (way == Way::hunting ? 2 : 15);
  const int type = itemType(item), each = mydb_item_base_tbl[item][price];
  const bool heaps = type == ITEM_TYPE_DRUG || type == ITEM_TYPE_MATERIAL || type == ITEM_TYPE_RESOURCE;
  // A pile is worth about `worth`: at income level 50, hunting gives 100, so 12 pieces at a price
  // of 8, but one at 300. Items without a price come singly, which also avoids a division by zero.
  return {item, heaps && each > 0 ? std::max(1, worth / each) : 1};
}

std::vector<int> goodsOf(Way way, const PracticeCharacter& character) { return servingOf(way, character, false); }
std::vector<int> piecesOf(Way way, const PracticeCharacter& character) { return servingOf(way, character, true); }

std::vector<Stack> findsOf(Way way, const PracticeCharacter& character, int count) {
  const int rarity = way == Way::hunting ? 10 : 6;
  const std::vector<int> goods = goodsOf(way, character), pieces = piecesOf(way, character);
  std::vector<Stack> finds;
  for (int i = 0; i < count; ++i) {
    const bool isPiece = !pieces.empty() && randomNumber(1, rarity) == 1;
    if (isPiece) finds.push_back({anyByQuality(pieces)});
    else if (const int item = anyByQuality(goods)) finds.push_back(pileOf(item, way, character));
  }
  return finds;
}

void rewardForEvent(Player& player, std::vector<Stack> prizes) {
  for (Stack& prize : prizes)  // a single coin is no prize
    if (prize.count == 1 && itemType(prize.item) == ITEM_TYPE_RESOURCE) prize = pileOf(prize.item, Way::events, player.character);
  const std::vector<Stack> finds = findsOf(Way::events, player.character, 2);
  prizes.insert(prizes.end(), finds.begin(), finds.end());
  reward(player, prizes);
}
