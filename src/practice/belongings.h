// Giving players something: rewards of quests, attachments of letters, what monsters leave.
#pragma once
#include <cstdint>
#include <functional>
#include <vector>

#include "practice/refusals.h"

namespace equipment {
class Item;
}
struct ItemRecord;
struct PracticeCharacter;
class Player;

equipment::Item itemMessage(const ItemRecord&);

struct Stack {
  int item;  // money and other resources are items too, and go to the purse
  std::int64_t count = 1;
};

void give(PracticeCharacter&, Stack);  // onto the stacks that are there, and the rest onto new ones
void givePiece(PracticeCharacter&, ItemRecord);  // somebody else's piece, with all that he has made of it
bool take(PracticeCharacter&, Stack);  // false: there was too little of it
void reward(Player&, const std::vector<Stack>&);  // and tells the client
void alter(Player&, const std::function<void(PracticeCharacter&)>&);  // whatever it does to him, and tells
// The same all at once or not at all: not when he is refused it, nor when his bag or warehouse has no room for it.
Refusal trade(Player&, const std::function<Refusal(PracticeCharacter&)>&);
std::int64_t held(const PracticeCharacter&, int item);  // in his bag or purse
bool isOver(const ItemRecord&);      // its time is up
bool canBeSpent(const ItemRecord&);  // lies in the bag, free to be used up
Refusal shortOf(int item);           // the answer to whoever has too little of it
// Takes all of it, or nothing when something is short, and tells the player so.
bool spend(Player&, const std::vector<Stack>&, std::int64_t gold = 0);
Refusal charge(Player&, const std::vector<Stack>&, std::int64_t gold = 0);  // likewise, for those who tell it themselves
void tellStrength(Player&);  // something has changed that makes him stronger
Refusal chargePieces(Player&, const std::vector<std::int64_t>& items);  // these very ones, out of his bag
