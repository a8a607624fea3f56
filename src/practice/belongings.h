// What characters own, and how they get and spend it: rewards, attachments of letters, loot and prices.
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
  int item;  // money and other resources have item ids too
  std::int64_t count = 1;
};

void give(PracticeCharacter&, Stack);             // fills up the stacks in the bag before it adds new ones
void givePiece(PracticeCharacter&, ItemRecord);   // gives an existing piece of equipment, which keeps its upgrades
bool take(PracticeCharacter&, Stack);             // false: there was too little, and all of it is gone; only trade() undoes that
void reward(Player&, const std::vector<Stack>&);  // gives it all, and tells the client
// Lets a function change what the character owns, and tells the client.
void alter(Player&, const std::function<void(PracticeCharacter&)>&);
// Does the same, but undoes it if the function returns a refusal, or if the bag or the warehouse has no room for the new items.
Refusal trade(Player&, const std::function<Refusal(PracticeCharacter&)>&);
std::int64_t held(const PracticeCharacter&, int item);  // how much of it the character can spend
bool isOver(const ItemRecord&);                         // whether the item has expired
bool canBeSpent(const ItemRecord&);                     // whether it lies in the bag, hasn't expired and isn't for sale
Refusal shortOf(int item);                              // the refusal for a player who has too little of this item
// Takes the stacks and the gold. If there is too little of anything, takes nothing, shows the player why, and returns false.
bool spend(Player&, const std::vector<Stack>&, std::int64_t gold = 0);
// Does the same, but only returns the reason. `brings`: what the player gets for it, which the bag must have room for. Don't pass
// what is drawn: with a full bag, the player could draw again for free until something fits.
Refusal charge(Player&, const std::vector<Stack>&, std::int64_t gold = 0, const std::vector<Stack>& brings = {});
// Tells the client how strong the hero is. This happens by itself after each request; call it when anything else has changed that.
void tellStrength(Player&);
Refusal chargePieces(Player&, const std::vector<std::int64_t>& items);  // takes exactly these items from the bag, by their ids
