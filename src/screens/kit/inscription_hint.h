// A hero may have the experience for his next level and yet have to unlock an inscription page first. The
// buttons that lead to the inscriptions tell him so.
#pragma once
#include "engine/node.h"

int lockedInscriptionPage();  // the one that holds him back now, or 0

// A bubble above the button, while a page holds the hero back. Once he has tapped one away, none comes back
// before the next login.
void showInscriptionHint(Node& button, float aside = 0);  // how far to the left the bubble stands
bool hasInscriptionHint(const Node& button);
void removeInscriptionHint(Node& button);
