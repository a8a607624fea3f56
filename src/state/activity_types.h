// What the page of an activity looks like: "nActivityType" of its row in huodongzhu.
//   HostedPage<GoldTortoise> tortoise{{PageType::tortoise}};
#pragma once

namespace PageType {

enum : int {
  // A new server's first days
  sevenDayPurchase = 4,
  cumulativeRecharge = 5,
  levelRanking = 6,
  veinRanking = 7,
  mountRanking = 8,
  powerRanking = 9,  // also for operations
  bossRanking = 10,
  rechargeRanking = 11,
  siegeRanking = 12,
  sharedRecharge = 13,  // the server's players recharge together
  carnivalDay = 14,
  vipGoods = 15,
  groupRanking = 20,  // activities of one group share a page
  groupOffers = 21,
  groupGoals = 22,

  // Operations; all but the last also in the hubs of joined servers, anniversaries and carnivals
  dailyRecharge = 7,  // the first days have a ranking under this number
  recharged = 56,
  daysLoggedIn = 57,
  discountList = 58,
  mountPills = 59,
  innerPowerPills = 60,
  fightSoulPills = 61,
  spendRanking = 62,
  spent = 63,
  loginRewards = 64,
  discountShop = 65,
  spendContest = 66,
  mountTiers = 67,
  fightSoulTiers = 68,
  rechargeGoals = 69,
  daysRecharged = 70,
  rechargeContest = 71,
  collectedWords = 72,
  rechargedOnce = 73,
  innerPowerTiers = 74,
  firstRechargeDaily = 75,
  towerClimb = 76,
  bossesKilled = 77,
  treasureBoxSold = 78,
  wingTiers = 86,
  gemTiers = 95,
  treasureHuntRanking = 100,
  breakSky = 106,
  ingotRebate = 114,
  goldRebate = 115,
  meridianTiers = 116,
  dungeonGoals = 122,  // of all players together, like the next
  dailyGoals = 124,
  giftsForAll = 128,
  badgeExchange = 132,
  treasureBoxGiven = 133,
  serverWealth = 153,
  dailyWealth = 154,
  beastFight = 165,
  bossCrystals = 167,
  rechargedOnceForAll = 171,
  chaosExchange = 175,
  donations = 176,  // fortune that players share
  // These eleven are the numbers of this client: an operator gives them to his rows in huodongzhu
  doubleRecharge = 201,
  dungeonsOfAll = 202,
  doubleExperience = 203,
  doubleInnerPower = 204,
  doubleFightSoul = 205,
  cheapTreasureHunts = 206,
  chaosBox = 207,
  eliteBounty = 208,
  limitRebate = 209,
  spentDaily = 210,
  spendWheel = 211,

  // Servers that were joined
  tortoise = 83,
  siegeRewards = 84,
  hangUp = 85,
  mysteryShop = 90,
  mergedSpendRanking = 91,
  bundleDeals = 113,
  mergedRechargeRanking = 119,
  mergedDiscountShop = 120,
  treasureHunts = 121,

  // The second hub of a server's first days
  huntPhase1 = 107,  // a contest that runs three times in a row
  huntPhase2 = 108,
  huntPhase3 = 109,
  openingSpendRanking = 110,
  openingSpent = 111,
  openingRecharged = 112,

  // What recharging brings
  crossServerRecharge = 88,
  valuePacks = 96,
  severalDaysRecharge = 117,
  everyDayRecharge = 126,
  presaleShop = 138,
  vipShop = 147,
  rechargeRankingAlone = 158,
  channelLogin = 175,     // in the hub of one channel's benefits
  channelRecharge = 176,  // the same
  dayPacks = 177,
  treasureBowl = 180,
  crossServerSpending = 184,

  // Festivals and anniversaries
  oneYuan = 101,
  firstRecharge = 102,
  carnationClaims = 103,
  carnationExchanges = 104,
  loginGift = 105,
  pumpkins = 131,
  anniversaryShop = 142,
  luckyBag = 145,
  giftShop = 146,
  prayer = 148,
  nianMonster = 149,
  dragonRanking = 151,
  dragonGoals = 152,
  worldCup = 164,
  pointsWheel = 172,
  pointsExchange = 173,
  callBoss = 179,
  jadeHall = 181,
  anniversaryGift = 182,

  // Luck
  goldenEggs = 97,
  skyWealth = 130,
  luckyStar = 134,
  wishingTree = 141,
  dragonTiger = 144,
  kingBreak = 150,
  kingBreakExchange = 155,
  appraisal = 156,
  jadeShop = 168,
  fortuneWheel = 169,
  dragonTigerExchange = 187,

  // Signing in, and games
  powerClimb = 140,
  animalChess = 159,
  animalChessExchange = 160,
  signInDaily = 161,
  signInTotals = 162,
  signInShop = 163,
  signInFinalDays = 170,
  bossAwakening = 174,
};

}  // namespace PageType
