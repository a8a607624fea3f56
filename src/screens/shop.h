// Shops, and the page to recharge ingots.
#pragma once
#include "engine/ref.h"

enum ShopTab { treasureHunt = 0, mall = 1, treasureHuntToo = 4, pointsMall = 5, honourGoods = 6, villaGoods = 7 };
NodeRef UI_shopMain(int tab = treasureHunt, int item = 0);  // shows the item, if one is given
NodeRef UI_TreasureHunt();
// Asks how many of the goods in this row of xunbaojifenshop the player buys, up to `most`. A `leftToday` above 999 stands for
// "unlimited".
NodeRef UI_ItemGet(int row, int most, int leftToday);

// Asks how many of these goods of the mall the player buys. buyAtOnce() tells him instead if he can't buy any.
NodeRef UI_QuickPurchase(int goodsId);
void buyAtOnce(int goodsId);

NodeRef UI_payMain();  // recharge
void askToRecharge();  // tells the player that he lacks ingots, and offers to recharge
