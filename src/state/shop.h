// Buying and selling. What changes hands shows in the player's items and the hero's money.
#pragma once
#include <cstdint>
#include <map>
#include <string_view>
#include <vector>

#include "base/per_login.h"
#include "base/request_end.h"
#include "state/items.h"

struct Goods {
  int nClientAllTimes = -1;  // how many the player may buy; -1: as many as he likes
  int nStock = 0;            // how many of them he has bought
};
struct Shop {
  std::map<int, Goods> goodList;  // by the row of the mall's table
};
inline PerLogin<Shop> ShopInfo;

// Values of the mall table's "货币类型|btPriceType". Other kinds are paid in ingots.
// Essences have six types each.
enum PriceType {
  priceInGold = 1, priceInIngots = 2, priceInHonour = 5, priceInVillaPoints = 6, priceInSuitExp = 8,
  priceInMountEssence = 10, priceInSoulEssence = 16, priceInWeaponEnergy = 22
};
int moneyOf(int priceType);  // the item that stands for it
std::int64_t heldMoney(int priceType);
TableRow soldForIngots(int item);  // in the mall; the same may be had for other money
std::string_view moneyPicture(int priceType);
inline Event<> shopChanged;

// What testers read of the hero beside his record.
struct Figures {
  std::int64_t dwGuGold = 0, dwSavedGold_Bind = 0, dwSavedGold_NotBind = 0;  // bound gold; gold in the warehouse
  std::int64_t dwGiftZhuGold = 0, dwJiFenGold = 0, dragonpoint = 0;
  int nCurse = 0;
};
inline PerLogin<Figures> figures;

// Real money buys ingots at the publisher's price tiers, or what is offered at one of them.
struct Payment {
  int payId, yuan;
  int kind = 1;  // of what is bought: 1 ingots, 6 the advanced battle pass, 10 the fortune package...
};
inline Event<Payment> paymentWanted;
inline Event<std::function<void()>> orderedBefore;  // what orders it once more
int priceInYuan(int payId);  // 0: nothing is sold under it
// What he gets for it comes from the server. The tapped button waits until the player has left the publisher's screen or
// some seconds have passed. Goods that are sold only so often have a `hasCome`: until that is true, a second order asks
// the player first, for he may have paid already.
void doPaySDK(int payId, int kind = 1, std::function<bool()> hasCome = {});

Sent SendMsg_4_19(int goodsId, int count, bool useAtOnce = false);  // buys from the mall
void SendMsg_4_13(std::int64_t itemId);     // sells the whole stack

// What the player has sold and may have back.
struct SoldItem {
  ItemRecord m_Item;
  int nNum = 0;
  std::int64_t salePrice = 0;  // what it costs to have it back
};
void Send_Msg_4_27();  // asks for the list...
inline Event<std::vector<SoldItem>>
    soldItemsTold;              // ...which also comes after he has bought back; the latest last
void Send_Msg_4_25(int index);  // buys back, by the place in that list from 0
