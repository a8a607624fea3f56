// What a tap on an item's button does, in the bag and in the item window.
#pragma once
#include <cstdint>
#include <optional>
#include <string_view>

#include "state/items.h"

bool canBeSold(int baseId);
// "使用" or "合成"; "" for an item that is only kept or worn.
std::string_view useCaption(int baseId);

enum class Composing { anywhere, unlessLocked };  // by sieges and the dragon ridge
void useItem(std::int64_t id, Composing = Composing::anywhere);
bool isUsedAtOnce(const ItemRecord&);  // nothing is asked first, and no page opens
std::string_view whyUseless(const ItemRecord&, int before = 0);  // "" for what does him good
// No more than do him any good, beside those of its kind that he has used just before; tells how many.
int useSome(const ItemRecord&, int count, int before = 0);
void sellItem(std::int64_t id);  // at once, or after a question where the player might regret it

Items getRecommendItem();   // what lies in the bag, does him good, and is used without asking him anything
void useAll(const Items&);  // and tells of it
std::optional<int> limitOf(int baseId);  // how many of an item can be used at once, if the table allows only so many
