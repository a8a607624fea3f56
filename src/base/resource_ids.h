// Money, experience and other resources, by the rows of the table item_base that stand for them.
#pragma once

enum GameResourceBaseId {
  GRT_GOLD = 701001,
  GRT_YB = 701002,  // ingots
  GRT_EXP = 701003,
  GRT_SOUL = 701005,
  GRT_MERIT = 701006,
  GRT_ZHENQI = 701014,
  GRT_NEIGONG = 701015,  // cultivation
  GRT_GEMRES = 701018,
  GRT_LONGHUN = 804690,  // dragon soul
  GRT_PEAKEXP = 803452,
  GRT_WEAPONENERGY = 803453,    // energy of god weapons
  GRT_TALENTPOINT = 803454,     // not yet spent
  GRT_HONOUR = 803650,          // won in contests between servers
  GRT_VILLA = 803651,           // points of the villa
  GRT_SUITEXP = 701047,         // experience of god suits
  GRT_INSCRIPTION = 701048,     // energy for ordinary inscriptions
  GRT_SPEINSCRIPTION = 701049,  // energy for advanced inscriptions
};
