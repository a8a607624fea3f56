#pragma once

struct PracticeCharacter;

int floorsOfRealm(PracticeCharacter&);  // that he has cleared this season
