// The arena of the home server, and the hub of all cross-server contests.
#pragma once
#include "engine/ref.h"

// Opens the hub on the tab of the contest that is running now.
NodeRef UI_AcrossServer_Slot();
void CloseUI_AcrossServer_Slot();
// Turns the open hub to its arena tab. Pages: 1 the arenas, 2 the ranking, 3 the season, 4 the hero's team of three.
void changeOneVOnePage(int page);

NodeRef UI_arenaMain();  // the arena of the home server

void g_ClickFun_3v3CorpsRequestTips();  // asks about the oldest request to join the hero's team of three
void answerThreeVersusInvitation();     // asks about the oldest invitation into another player's team of three
