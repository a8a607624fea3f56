// NPCs whom the client knows, by their rows of the table `npcgen`. Whoever offers a feature of the table
// `functionopen` stands there, in its column "挂接npc"; quests and rings name their own.
#pragma once

enum KnownNpc {
  // The dragon ridge
  secretPathGuard = 52001,
  altarKeeper = 52003,
  ridgeGuard = 52008,   // at its gate, in town
  ridgeDriver = 52009,  // takes heroes back to town
  fourthFloorGuide = 52011,
  fifthFloorGuide = 52012,
  firstLooseSoil = 52021,  // with something beneath it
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
  dreamer = 52301,         // at the way into the dream land
  dreamWarden = 52302,     // inside it
  darkHallKeeper = 52401,  // lets players on to the third and fourth floor; nobody flies to him
  darkHallGuard = 52406,
  templeEnvoy = 52801,  // exchanges tokens

  firstRaceNpc = 52611,

  firstStoryteller = 53001,  // they have quests, and else only words
  lastStoryteller = 53099,
};
