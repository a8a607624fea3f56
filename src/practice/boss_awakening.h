// The points that the player has earned in the present boss awakening event. They wake its bosses.
#pragma once

struct PracticeCharacter;

int awakeningPoints(PracticeCharacter&);
