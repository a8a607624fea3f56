// What wakes the bosses of the practice world: he earns it from the first day of the event to its last.
#pragma once

struct PracticeCharacter;

int awakeningPoints(PracticeCharacter&);
