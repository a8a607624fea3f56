// Where the player spends money, and where he gets ingots for it.
#pragma once
#include "engine/ref.h"

enum ShopTab { treasureHunt = 0, mall = 1, treasureHuntToo = 4, pointsMall = 5, honourGoods = 6, villaGoods = 7 };
NodeRef UI_shopMain(int tab = treasureHunt, int item = 0);  // where that item stands
NodeRef UI_TreasureHunt();
// How many of a row of xunbaojifenshop the player takes, up to `most`. More than 999 left today means any number.
NodeRef UI_ItemGet(int row, int most, int leftToday);

NodeRef UI_payMain();  // recharge
