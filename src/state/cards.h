// The codex of cards. An item activates a card; its further levels cost experience of the codex, which comes
// from cards that are taken apart. The cards of a type together make a suit.
#pragma once
#include <vector>

#include "state/growing.h"
#include "state/items.h"

constexpr int cardExperience = 803451;  // the item that stands for it
extern const Growing cards;             // place: the card's id

int cardTypes();                             // they count from 0
const std::vector<TableRow>& cardsOf(int type);  // their first levels
int cardIn(int item);                        // that this item activates, 0: none
void send_msg_20_147(int card);  // activates it, or raises its level

struct CardSuit {
  int active = 0;                // cards of the type that have been activated
  int stage = 0;                 // that they reach
  std::vector<TableRow> stages;  // all of them
};
CardSuit suitOf(int type, const Levels& = levelsOf(cards.rules.function));
std::int64_t codexPower();  // of all cards and suits
