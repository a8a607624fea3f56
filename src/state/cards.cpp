/*
 * Derives the state of the card codex from the tables and the levels that the growth system holds.
 * The rules in `cards` tell what a level gives and costs; suits and fight power are computed anew
 * at each call, so nothing here has to be kept in step.
 */
#include "state/cards.h"

#include <algorithm>
#include <limits>

#include "base/messages.h"
#include "proto/dungeons.pb.h"
#include "state/known_items.h"

namespace {

const Table mydb_tujian_tbl{"tujian"}, mydb_tujiantaozhuang_tbl{"tujiantaozhuang"};
const TableIndex ostrelcard_tbl_index2(mydb_tujian_tbl, {"卡片ID", "等级"}), ofType(mydb_tujian_tbl, {"卡片类型", "等级"}),
    byItem(mydb_tujian_tbl, {"激活道具"}), suitStages(mydb_tujiantaozhuang_tbl, {"卡片类型"});

}  // namespace

const Growing cards{{
    .function = features::cards,
    .places = std::numeric_limits<int>::max(),  // the places are card ids, which can be any number
    .row = [](int card, int level) { return ostrelcard_tbl_index2(card, level); },
    .gives = classAttributes,
    .costs =
        [](const TableRow& row) {
          // The cost stands in the row of the level to be reached: level 1 takes the activating
          // item, level 2 and above take experience.
          return std::vector<Cost>{row["等级"] == 1 ? Cost{row["激活道具"], row["激活道具数量"].integer()}
                                                    : Cost{items::cardExperience, row["升级经验"].integer()}};
        },
}};

int cardTypes() {
  // Counting stops at the first type without cards, so a gap in the types would hide those after
  // it.
  int types = 0;
  while (!cardsOf(types).empty()) ++types;
  return types;
}
const std::vector<TableRow>& cardsOf(int type) { return ofType.all(type, 1); }
int cardIn(int item) { return byItem(item)["卡片ID"]; }
void send_msg_20_147(int card) {
  dungeons::RaiseCard raise;
  raise.set_cardid(card);
  send(raise);
}

CardSuit suitOf(int type, const Levels& levels) {
  CardSuit suit{.stages = suitStages.all(type)};
  std::ranges::sort(suit.stages, {}, [](const TableRow& stage) { return int(stage["激活数量"]); });
  for (const TableRow& card : cardsOf(type)) {
    const auto level = levels.find(card["卡片ID"]);
    // A card that is missing from the levels, or has level 0, isn't active.
    suit.active += level != levels.end() && level->second > 0;
  }
  // With stages at 2, 4 and 6 cards, 5 active cards reach stage 2, whose row is stages[1] thanks
  // to the sorting.
  suit.stage = static_cast<int>(
      std::ranges::count_if(suit.stages, [&suit](const TableRow& stage) { return stage["激活数量"] <= suit.active; }));
  return suit;
}

std::int64_t codexPower() {
  std::int64_t sum = 0;
  for (int type = 0; type < cardTypes(); ++type) {
    for (const TableRow& first : cardsOf(type)) {
      const int card = first["卡片ID"];
      sum += cards.rules.row(card, cards.level(card))["卡片属性战斗力"].integer();
    }
    // Only the highest stage reached adds power, not those below it. Stage 0 has no row.
    if (const CardSuit suit = suitOf(type); suit.stage > 0)
      sum += calculateAttackByAttrs(classAttributes(suit.stages[suit.stage - 1]));
  }
  return sum;
}
