// How strong the hero is.
#pragma once
#include <cstdint>

#include "state/attributes.h"

struct PracticeCharacter;
class Player;
namespace logic {
class HeroRecord;
class HeroAttributes;
}

// Adds up all attributes of the hero for fights, and writes them into his record.
void renewStrength(Player&, logic::HeroRecord&);

std::int64_t fightPower(const PracticeCharacter&);
logic::HeroAttributes shownOnRolePages(Attributes, int level);
Attributes ofBonds(const PracticeCharacter&);  // the attributes that bonds between treasures add
