// What the hero does for his daily missions; monsters are counted as they fall.
#pragma once
#include "base/event.h"

enum class DailyTask { streak = 2, arena = 4, washing = 6, monsters = 9, elites = 10, worldBoss = 19, envoy = 20, tower = 21 };
inline Event<DailyTask> doesTask;
