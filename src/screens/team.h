// The hero's team, and the ways into one.
#pragma once
#include "engine/ref.h"

enum TeamTab { ownTeam = 1, nearbyTeams = 2 };
NodeRef UI_TeamMain(int tab = ownTeam);
NodeRef openTeamRequests();  // who wants to join the hero, else who invites him
