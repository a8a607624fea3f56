// Uses, composes and sells items, for the bag and the item window.
#pragma once
#include <cstdint>
#include <optional>
#include <string_view>

#include "state/items.h"

bool canBeSold(int baseId);
// The caption of an item's button: "使用" or "合成"; "" for an item that can only be kept or worn.
std::string_view useCaption(int baseId);

// Where the button is. On the tab of all items, sieges and the dragon ridge lock composing. On the tab of goods, an item for a
// position or a card only opens the page of its feature.
enum class UsedOn { allItems, goods, elsewhere };
void useItem(std::int64_t id, UsedOn = UsedOn::elsewhere);
bool isUsedAtOnce(const ItemRecord&);  // whether it is used without a question or another page
bool opensSkills(int baseId);          // whether it is used on the skills' page
// Why the hero can't use another one of this item, or "" if he can. `before`: how many he has used just now.
std::string_view whyUseless(const ItemRecord&, int before = 0);
// Uses up to `count`, but no more than have an effect. Returns how many.
int useSome(const ItemRecord&, int count, int before = 0);
void sellItem(std::int64_t id);  // asks first if the player might regret it

Items getRecommendItem();                // the items in the bag that have an effect now and are used without a question
void useAll(const Items&);               // uses each as often as the table allows
std::optional<int> limitOf(int baseId);  // how many of an item can be used at once, if the table has a limit
