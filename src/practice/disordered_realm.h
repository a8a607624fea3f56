#pragma once

struct PracticeCharacter;

int floorsOfRealm(PracticeCharacter&);  // the number of floors that the character has cleared this season
