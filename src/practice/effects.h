// What passives do: skills that features bring, the partner's skills, affixes, seals, cards and treasures. Each says in words which
// attribute it raises, so that fights only need to know attributes.
#pragma once
#include <string_view>

#include "state/attributes.h"

struct PracticeCharacter;

// Passives also raise these, which no table names. The id of a skill stands for the strength of this skill. Like other rates, all
// are in hundredths of a percent; recovery is for each second.
enum : int { shareOfLife = 101, shareOfDefence, piercing, againstBosses, againstWeaker, recovery, recoveryInNeed, lastStand };
constexpr bool isOfTables(int attribute) { return attribute < shareOfLife; }

Attributes promisedBy(std::string_view words);  // empty: these words mean nothing to fights
Attributes ofPassives(const PracticeCharacter&);
// The part of them that the player learns one by one. The others count in the fight power of their features.
Attributes ofLearntPassives(const PracticeCharacter&);

double numberBefore(std::string_view unit, std::string_view words);  // the number before the last `unit`; 0: there is none
