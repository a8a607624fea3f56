// The kinds of activity pages: the column "nActivityType" of huodongzhu.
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
  powerRanking = 9,  // also in the hub of operations
  bossRanking = 10,
  rechargeRanking = 11,
  siegeRanking = 12,
  sharedRecharge = 13,  // counts what all players of the server recharge
  carnivalDay = 14,
  vipGoods = 15,
  groupRanking = 20,  // activities of one group share a page
  groupOffers = 21,
  groupGoals = 22,

  // Operations. All but the last one also appear in the hubs of merged servers, anniversaries and carnivals
  dailyRecharge = 7,  // in the hub of the first days, this number is a ranking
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
  dungeonGoals = 122,  // counts all players together, like the next one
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
  donations = 176,  // players donate to a common fortune
  // These eleven numbers were chosen for this client. An operator has to use them in huodongzhu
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

  // Merged servers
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
  huntPhase1 = 107,  // a contest with three phases
  huntPhase2 = 108,
  huntPhase3 = 109,
  openingSpendRanking = 110,
  openingSpent = 111,
  openingRecharged = 112,

  // Rewards for recharging
  crossServerRecharge = 88,
  valuePacks = 96,
  severalDaysRecharge = 117,
  everyDayRecharge = 126,
  presaleShop = 138,
  vipShop = 147,
  rechargeRankingAlone = 158,
  channelLogin = 175,     // in the hub of one channel's benefits
  channelRecharge = 176,  // likewise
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
