// The practice server's side of features that make the hero stronger level by level (state/growing.h).
#pragma once
#include <map>
#include <vector>

#include "practice/player.h"
#include "practice/refusals.h"
#include "state/growing.h"

// By place; other values of the feature have keys that aren't places.
std::map<int, int>& levelsOf(Player&, const Growing&);
LevelsOf levelsOf(const PracticeCharacter&);  // for reading those of all features
// The same for one feature; empty if nothing is saved. `key` is any one of PracticeCharacter::grown.
const Levels& levelsIn(const PracticeCharacter&, const Growing&);
const Levels& levelsIn(const PracticeCharacter&, const std::string& key);
int levelAt(const Levels&, int place);  // 0: none
int levelIn(const PracticeCharacter&, const Growing&, int place = 0);
std::vector<Cost> costsOf(Player&, const Growing&, int place);  // of the next step; empty at the highest level
Refusal pay(Player&, const std::vector<Cost>&);
Refusal raise(Player&, const Growing&, int place);  // takes the next step, if the player can pay for it
// Pays for one step and adds `times` its progress towards the next level, which is reached once there is enough.
Refusal attempt(Player&, const Growing&, int times = 1);
void startGrowing(Player&, const Growing&, const std::map<int, int>& ofAVeteran);  // only a veteran begins with levels
void tellGrown(Player&, const Growing&, Refusal = Refusal::none);
Attributes grownOf(const PracticeCharacter&);  // the attributes that all these features give the hero
inline constexpr char treasureBonds[] = "66";  // the key of their levels in PracticeCharacter::grown
struct BondReached {
  int level = 1, lit = 0;
};
BondReached bondIn(const std::map<int, int>& kept, int bond);
void countEarned(Player&, const Growing&, int key, std::int64_t more);  // adds to what was ever earned, such as merit
inline constexpr char washedPositions[] = "13";  // the key in PracticeCharacter::grown of the random attributes from washing
