// What the hero does for his daily missions; monsters are counted as they fall.
#pragma once
#include "base/event.h"
#include "practice/accounts.h"

enum class DailyTask {
  story = 1, streak, arena = 4, washing = 6, donation, monsters = 9, elites,
  spiritTree = 17, worldBoss = 19, envoy, tower, decomposition, treasureHunt, experienceWave
};
inline Event<DailyTask> doesTask;
inline int& dailyTasksEverDone(PracticeCharacter& character) { return character.grown["daily missions"][1]; }
