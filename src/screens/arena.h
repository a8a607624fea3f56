// Arenas: that of the home server, and the hub of everything that several servers share.
#pragma once
#include "engine/ref.h"

// Opens on what is running now.
NodeRef UI_AcrossServer_Slot();
void CloseUI_AcrossServer_Slot();
// What it shows of the arenas: 1 the arenas themselves, 2 the ranking, 3 the season, 4 the hero's team of
// three.
void changeOneVOnePage(int page);

NodeRef UI_arenaMain();  // the home server's

// Somebody asks to join the hero's team of three, or invites him into another one.
void g_ClickFun_3v3CorpsRequestTips();
void answerThreeVersusInvitation();
