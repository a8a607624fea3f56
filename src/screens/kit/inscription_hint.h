// For some levels, the hero has to unlock an inscription page besides the experience. These functions show a hint on the buttons
// that lead to the inscriptions.
#pragma once
#include "engine/node.h"

int lockedInscriptionPage();  // the page without which the hero can't reach his next level now, or 0

// Shows a bubble above the button while such a page is locked. After the player has tapped a bubble away, none appears until he
// signs in again. `aside` moves the bubble to the left.
void showInscriptionHint(Node& button, float aside = 0);
bool hasInscriptionHint(const Node& button);
void removeInscriptionHint(Node& button);
