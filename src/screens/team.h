// The hero's team, and teams that he can join.
#pragma once
#include "engine/ref.h"

enum TeamTab { ownTeam = 1, nearbyTeams = 2 };
NodeRef UI_TeamMain(int tab = ownTeam);
NodeRef openTeamRequests();  // lists requests to join the hero's team, or asks about the oldest invitation if there are none
