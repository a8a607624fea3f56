// The card codex. An item activates a card; further levels cost card experience, which players get by decomposing cards. The
// cards of a type form a suit.
#pragma once
#include <vector>

#include "state/growing.h"
#include "state/items.h"

extern const Growing cards;  // the places are the cards' ids

int cardTypes();                                 // the number of types, which count from 0
const std::vector<TableRow>& cardsOf(int type);  // the rows of the cards' first levels
int cardIn(int item);                            // the card that this item activates; 0: none
void send_msg_20_147(int card);                  // activates a card or raises its level

struct CardSuit {
  int active = 0;                // number of activated cards of the type
  int stage = 0;                 // the stage of the suit that they reach
  std::vector<TableRow> stages;  // all stages of the suit
};
CardSuit suitOf(int type, const Levels& = levelsOf(cards.rules.function));
std::int64_t codexPower();  // the fight power of all cards and suits
