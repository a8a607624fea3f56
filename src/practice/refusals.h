// Reasons for which the practice server refuses a request. The values are rows of the system-message table.
#pragma once

class Player;

enum class Refusal {
  none = 0,
  mapTooHard = 20013,
  notOpen = 20015,  // the event, at this hour
  bagFull = 30001,
  levelTooLow = 30002,
  otherClass = 30003,
  expired = 30004,
  warehouseFull = 30005,
  stallFull = 30006,
  goldShort = 40001,
  ingotsShort = 40002,
  soldOut = 40003,
  notForSale = 40004,
  pointsShort = 40005,
  itemsShort = 50001,  // or resources
  atTheTop = 50002,
  notPossible = 50003,  // in the present state
  doneToday = 50004,
  notThere = 50005,
  defeated = 50006,
  fundsShort = 50007,     // the guild has too little money
  stillUnderWay = 50008,  // it can't be begun twice
  alreadyHad = 50009,
  safeHere = 50010,      // players can't be attacked here
  tooFewFloors = 50011,  // of the tower, for sweeping it
  nameTaken = 50012,
  withoutGuild = 50013,
  rankTooLow = 50014,  // in the guild
  guildFull = 50015,
  inGuildAlready = 50016,
  mastersStay = 50017,
  nameNotAllowed = 50018,
  contributionShort = 50019,
  manaShort = 50020,
  notFused = 50021,    // the position of a king's piece
  tooYoung = 50022,    // for the martial contest
  wonAlready = 50025,  // this round of an event
  heartsShort = 200001,
  notOnline = 505001,  // the other player
  hasTeam = 505002,
  hasNoTeam = 505003,
  teamFull = 505004,
  listFull = 505005,  // of friends, or of blocked players
  attemptFailed = 803500,
  enoughPills = 1019004
};

// Shows the player why a request isn't carried out, and returns true. For Refusal::none, it only returns false. A handler of
// requests can simply return its Refusal instead (practice/player.h).
bool refuse(Player&, Refusal);
