// The NPCs that the code needs to know, by their rows of the table `npcgen`. NPCs that open a feature are in the column "挂接npc"
// of the table `functionopen`; the tables of quests and rings name their own.
#pragma once

enum KnownNpc {
  // The dragon ridge
  secretPathGuard = 52001,
  altarKeeper = 52003,
  ridgeGuard = 52008,   // at the gate to the ridge, in town
  ridgeDriver = 52009,  // takes heroes back to town
  fourthFloorGuide = 52011,
  fifthFloorGuide = 52012,
  firstLooseSoil = 52021,  // places to dig for treasures
  lastLooseSoil = 52030,

  // In town
  blacksmith = 52101,
  druggist = 52102,
  ferryman = 52105,
  escortMaster = 52107,
  trainer = 52201,
  brewer = 52311,
  smelter = 52501,

  // Bosses
  dreamer = 52301,         // at the entrance to the dream land
  dreamWarden = 52302,     // inside it
  darkHallKeeper = 52401,  // lets heroes enter the third floor; they can't fly to him
  darkHallGuard = 52406,   // lets them enter the fourth floor; they can't fly to him either
  templeEnvoy = 52801,     // exchanges tokens

  firstRaceNpc = 52611,

  firstStoryteller = 53001,  // NPCs that only give quests and talk
  lastStoryteller = 53099,
};
