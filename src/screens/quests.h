// Quests, daily missions and achievements.
#pragma once

bool g_getDailyMissitionState();  // the day still holds a mission to do or a reward to claim
