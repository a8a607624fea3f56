// What counts for daily missions. Features raise doesTask when the hero has done it; killed monsters are counted without that.
#pragma once
#include "base/event.h"
#include "practice/accounts.h"

enum class DailyTask {
  story = 1,
  streak,
  arena = 4,
  washing = 6,
  donation,
  monsters = 9,
  elites,
  spiritTree = 17,
  worldBoss = 19,
  envoy,
  tower,
  decomposition,
  treasureHunt,
  experienceWave
};
inline Event<DailyTask> doesTask;
inline int& dailyTasksEverDone(PracticeCharacter& character) { return character.grown["daily missions"][1]; }
