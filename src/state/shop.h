// Buying and selling. The result comes as a change of the hero's items and money.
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
  int nStock = 0;            // how many he has bought
};
struct Shop {
  std::map<int, Goods> goodList;  // by the row of the mall's table
};
inline PerLogin<Shop> ShopInfo;

// Values of the mall table's "货币类型|btPriceType". Other kinds are paid in ingots.
// Each kind of essence has six values, from the one named here on.
enum PriceType {
  priceInGold = 1,
  priceInIngots = 2,
  priceInHonour = 5,
  priceInVillaPoints = 6,
  priceInSuitExp = 8,
  priceInMountEssence = 10,
  priceInSoulEssence = 16,
  priceInWeaponEnergy = 22
};
int moneyOf(int priceType);  // the item that stands for this money
std::int64_t heldMoney(int priceType);
TableRow soldForIngots(int item);  // its row in the mall; the mall may also sell it for other money
std::string_view moneyPicture(int priceType);
inline Event<> shopChanged;

// Further values of the hero, which only testers see.
struct Figures {
  std::int64_t dwGuGold = 0, dwSavedGold_Bind = 0, dwSavedGold_NotBind = 0;  // bound gold; gold in the warehouse
  std::int64_t dwGiftZhuGold = 0, dwJiFenGold = 0;
  int nCurse = 0;
};
inline PerLogin<Figures> figures;

// Payments with real money. The publisher has fixed price tiers (`payId`), each of which buys ingots or an offer.
struct Payment {
  int payId, yuan;
  int kind = 1;  // of what is bought: 1 ingots, 6 the advanced battle pass, 10 the fortune package...
};
inline Event<Payment> paymentWanted;
inline Event<std::function<void()>> orderedBefore;  // the player has ordered the same before; the function orders it again
int priceInYuan(int payId);                         // 0: there is no such tier
// Opens the publisher's payment. The server later tells what the hero gets for it. The tapped button waits until the player has
// left the publisher's screen, or for some seconds. Pass `hasCome` for goods with a limit: as long as it returns false, the
// player is asked before a second order, since he may have paid already.
void doPaySDK(int payId, int kind = 1, std::function<bool()> hasCome = {});

Sent SendMsg_4_19(int goodsId, int count, bool useAtOnce = false);  // buys from the mall
void SendMsg_4_13(std::int64_t itemId);                             // sells the whole stack

// An item that the player has sold and can buy back.
struct SoldItem {
  ItemRecord m_Item;
  int nNum = 0;
  std::int64_t salePrice = 0;  // the price of buying it back
};
void Send_Msg_4_27();                               // asks for these items
inline Event<std::vector<SoldItem>> soldItemsTold;  // also after each one that is bought back; the latest last
void Send_Msg_4_25(int index);                      // buys back the item at a place in that list, from 0
