// Currencies that the hero has to spend in time, since the rest is taken away.
#include "practice/badges.h"
#include "practice/belongings.h"
#include "practice/editions.h"
#include "practice/today.h"
#include "state/known_items.h"

namespace {

// A currency may be held as items or as a resource, so both are emptied. A resource is set to zero
// only if it has an entry, so that none is created.
void takeAll(Player& player, int currency) {
  alter(player, [currency](PracticeCharacter& character) {
    std::erase_if(character.items, [currency](const auto& entry) { return entry.second.dwBaseID == currency; });
    if (character.resources.contains(currency)) character.resources[currency] = 0;
  });
}

const Feature expiry{[](Player& player) {
  eachDay(player, [&player] {
    PracticeCharacter& character = player.character;
    // tm_wday is 0 on Sunday: on a Wednesday it is 3, so the week counts from three days before
    // today.
    const Edition week{today() - dateAt(server.time()).tm_wday, 7};  // begins on Sunday
    if (newEditionSinceLastCall(character, "badges", week)) chargeBadges(player, character.badges);
    if (newEditionSinceLastCall(character, "boss crystals")) takeAll(player, items::bossCrystal);
    if (newEditionSinceLastCall(character, "black jade")) takeAll(player, items::blackJade);
  });
}};

}  // namespace
