// Payments, and reports about the player's character, in the form that the publisher's SDK of each platform expects.
#include <algorithm>
#include <ctime>
#include <nlohmann/json.hpp>
#include <optional>

#include "base/bridge.h"
#include "base/random.h"
#include "base/settings.h"
#include "base/tables.h"
#include "engine/log.h"
#include "engine/sight.h"
#include "engine/sound.h"
#include "engine/stage.h"
#include "engine/timer.h"
#include "state/function_gate.h"
#include "state/session.h"
#include "state/shop.h"
#include "world/roles.h"

namespace {

using Json = nlohmann::ordered_json;

// What is sold decides the codes, names and amounts that the SDKs are given. Limited goods go out
// as ingots by product type and name, but have a code of their own on Android and iOS.
enum class Sold { ingots, card, limited, gift };
struct Tier {
  int payId, yuan;
  Sold sold = Sold::ingots;
  std::string name = "元宝";
};
// Ids in this range are gifts. They come from table rows of type 4, whose ids begin at 400.
constexpr int yearCard = 8, firstGift = 400, lastGift = 499;

const Table mydb_huodonglibao_tbl{"huodonglibao"};

// Looks in the fixed list first, then in the gift pack table, where the id is the type times 100
// plus the row's key: type 4 with key 12 is 412, a gift named "礼包12". Type 3 with key 5 is 305 and
// counts as ingots. An id found in neither gives an empty result.
std::optional<Tier> tierOf(int payId) {
  const std::vector<Tier> fixed{{1, 6},
                                {2, 30},
                                {3, 98},
                                {4, 198},
                                {5, 328},
                                {6, 648},
                                {7, 45, Sold::card, "月卡"},
                                {yearCard, 128, Sold::card, "年卡"},
                                {9, 1000},
                                {10, 28, Sold::limited},
                                {11, 88, Sold::limited},
                                {12, 188, Sold::limited},
                                {13, 388, Sold::limited},
                                {14, 688, Sold::limited}};
  if (const auto tier = std::ranges::find(fixed, payId, &Tier::payId); tier != fixed.end()) return *tier;
  for (const TableRow pack : mydb_huodonglibao_tbl)
    if (pack["类型"] * 100 + pack.key() == payId)
      return Tier{payId, pack["金额"], payId >= firstGift && payId <= lastGift ? Sold::gift : Sold::ingots, "礼包" + pack.key()};
  return {};
}

std::string serverId() { return std::to_string(LOGIN_DATA.server); }

// What the SDKs on Windows and iOS are given. Names come from elsewhere, and may contain bytes that aren't UTF-8.
std::string written(const Json& record) { return record.dump(-1, ' ', false, Json::error_handler_t::replace); }

// Cards and gifts are sold as one piece, other goods as ten pieces per yuan: a price of 30 yuan
// gives a productNumber of 300. The custom text joins role, area, kind and a random number with
// "|", in this order.
void payOnWindows(const Tier& tier, int kind) {
  const bool single = tier.sold == Sold::card || tier.sold == Sold::gift;
  bridge().TV_SDKPay(written({{"price", tier.yuan},
                              {"productName", tier.name},
                              {"serverId", serverId()},
                              {"productNumber", single ? 1 : tier.yuan * 10},
                              {"cutsomInfo", PlayerPool.getHero()->fullname + "|" + LOGIN_DATA.AreaID + "|" +
                                                 std::to_string(kind) + "|" + std::to_string(randomNumber(1, 12345))}}));
}

// The SDK has two kinds of products: ingots (1), and packs and cards (2).
int productOf(const Tier& tier) { return tier.sold == Sold::card || tier.sold == Sold::gift ? 2 : 1; }

void payOnAndroid(const Tier& tier, int kind) {
  // The code for cards follows from their id: 7 gives 2 and 8 gives 3. Limited goods and gifts
  // have fixed codes, and only plain ingots pass on the caller's kind.
  const int code = tier.sold == Sold::card ? tier.payId - 5 : tier.sold == Sold::limited ? 5 : tier.sold == Sold::gift ? 4 : kind;
  constexpr int learnedPayId = 693;  // the base version from which the app understands `payId`
  const std::string& role = PlayerPool.getHero()->fullname;
  // The sound stays off behind the SDK's window; the listener of payBack turns the music on again.
  pauseMusic();
  stopEffects();
  bridge().Pay({.product = productOf(tier),
                .yuan = tier.yuan,
                .role = role,
                .name = tier.name,
                .server = serverId(),
                .custom = role + "|" + std::to_string(code) + "-" + LOGIN_DATA.AreaID,
                .payId = UtiltityTool.baseVersion < learnedPayId ? "" : std::to_string(tier.payId)});
}

// The codes differ from those on Android: both cards share code 2, and the name tells them apart,
// "卡1" for id 7 and "卡2" for id 8. A gift's name counts from 400, so 412 becomes "礼包12".
void payOnIos(const Tier& tier, int kind) {
  const int code = tier.sold == Sold::card ? 2 : tier.sold == Sold::limited ? 5 : tier.sold == Sold::gift ? 3 : kind;
  const std::string name = tier.sold == Sold::card   ? "卡" + std::to_string(tier.payId - 6)
                           : tier.sold == Sold::gift ? "礼包" + std::to_string(tier.payId - firstGift)
                                                     : "元宝";
  // The order number strings together the system time without its fraction, the processor time
  // used so far and the server. The processor time tells apart orders that fall within the same
  // second.
  const std::string order = std::to_string(static_cast<std::int64_t>(systemTime())) +
                            std::to_string(static_cast<double>(std::clock()) / CLOCKS_PER_SEC) + serverId();
  bridge().gamePay(written({{"CUS", serverId() + "|" + LOGIN_DATA.szName + "-" + std::to_string(code)},
                            {"ATRnd", order},
                            {"PN", name},
                            {"SVID", serverId()},
                            {"iMoneyF", tier.yuan},
                            {"product", productOf(tier)}}));
}

// An open order. The SDK's window appears a while after the tap. Some SDKs never tell that the player has left it, and only the
// server knows whether he has paid. Orders outlive the login, since the connection may get lost behind that window.
struct Order {
  int payId, kind;
  // Empty once the button has been given back, although the order may still be open.
  NodeRef button;
  // Tells whether the goods have arrived. If it is empty, nothing can confirm the purchase, and
  // the order ends after five seconds or with payBack.
  std::function<bool()> hasCome;
  // Filled in when the order is created, so the hero must exist by then.
  std::string buyer = PlayerPool.getHero()->fullname;
  double age = 0;  // seconds in which the client has run; it may stand still behind the SDK's window

  bool isNew() const { return age <= 5; }
  bool isOfHero() const { return PlayerPool.getHero()->fullname == buyer; }
  // The buyer is checked before hasCome is asked, since after a change of character the answer
  // would be about somebody else's goods. Past 180 seconds the order ends regardless.
  bool isOver() const {  // goods with a limit leave the player three minutes to pay
    return hasCome ? (isOfHero() && hasCome()) || age > 180 : !isNew();
  }
};
std::vector<Order> orders;

// Removes the orders that the condition picks and frees their buttons. An order that has already
// given its button back is just dropped.
void endOrders(const std::function<bool(const Order&)>& ends) {
  std::erase_if(orders, [&ends](const Order& order) {
    if (!ends(order)) return false;
    if (!order.button) return true;
    order.button->setWaiting(false);
    restsAfterTap(*order.button);  // a double tap doesn't pay twice
    return true;
  });
}

void beginOrder(Order order) {
  order.button->setWaiting(true);
  orders.push_back(std::move(order));
  // One timer serves all open orders, so that their age grows once per frame however many there
  // are. It runs until the last order has ended.
  static Timer patience;
  patience = every(everyFrame, [](float seconds) {
    for (Order& order : orders) order.age += seconds;
    endOrders(&Order::isOver);
    for (Order& order : orders)
      if (!order.isNew()) std::exchange(order.button, {})->setWaiting(false);  // the button may wait for another request now
    return !orders.empty();
  });
}

const Listening paid = payBack.listen([] {
  debugLog("the player has left the publisher's payment");
  // Leaving the window doesn't say whether the player has paid. Orders that can check for their
  // goods therefore stay open until these arrive or the time is up.
  endOrders([](const Order& order) { return !order.hasCome; });
  resumeMusic();
});

// --- Reports about the character

enum Report { login = 1, levelGained = 3 };
void tellAndroid(Report report) {
  const HeroRecord& hero = *PlayerPool.getHero();
  bridge().collectGameInfo({.report = report,
                            .server = serverId(),
                            .serverName = LOGIN_DATA.serverName,
                            .roleId = std::to_string(hero.dwOnlyID),
                            .role = hero.fullname,
                            .level = hero.dwLevel});
}

// Each platform gets its own form: Android the common report, Windows a record with numbers, and
// the rest one made of strings. A Windows build without an SDK reports nothing.
void tellLogin() {
  const HeroRecord& hero = *PlayerPool.getHero();
  if (UtiltityTool.targetPlatform == Platform::android) return tellAndroid(login);
  if (UtiltityTool.targetPlatform != Platform::windows)
    return bridge().gameUpdate(written({{"modes", "1"},
                                        {"serverid", serverId() + "区"},
                                        {"rolename", LOGIN_DATA.szName},
                                        {"extend", std::to_string(hero.dwLevel)},
                                        {"servername", LOGIN_DATA.serverName},
                                        {"roleid", std::to_string(hero.dwOnlyID)},
                                        {"rolefight", "0"}}));
  if (UtiltityTool.sdk != "NOSDK")
    bridge().TV_SDKCollectionData(written({{"dataflag", 2},
                                           {"rolelevel", hero.dwLevel},
                                           {"roleid", std::to_string(hero.dwOnlyID)},
                                           {"rolename", hero.fullname},
                                           {"serviceid", serverId()}}));
}

bool told = false;  // the login is reported once in each run of the client
// Zero until the hero has entered the world in this login.
PerLogin<int> knownLevel;
const Listening entered = worldEntered.listen([] {
  *knownLevel = PlayerPool.getHero()->dwLevel;
  if (!std::exchange(told, true)) tellLogin();
});
const Listening grown = heroChanged.listen([] {
  const RoleRef<HeroRecord> hero = PlayerPool.getHero();
  // Without a known level, the first one to arrive would look like a gain. A jump from 10 to 12
  // gives a single report, with level 12.
  if (!hero || !*knownLevel || hero->dwLevel <= *knownLevel) return;
  *knownLevel = hero->dwLevel;
  if (UtiltityTool.targetPlatform == Platform::android) tellAndroid(levelGained);
});

}  // namespace

// Unknown products give 0, so callers can't tell them from a price of nothing.
int priceInYuan(int payId) {
  const std::optional<Tier> tier = tierOf(payId);
  return tier ? tier->yuan : 0;
}

// Checks the product and the bridge, deals with an order that is already open for the same goods,
// and only then records the new order and hands it to the platform's SDK. Without a hero it
// returns silently; without a price or a bridge the player gets a message.
void doPaySDK(int payId, int kind, std::function<bool()> hasCome) {
  const std::optional<Tier> tier = tierOf(payId);
  if (!PlayerPool.getHero()) return;
  if (!tier || !hasBridge()) {
    debugLog(tier ? "nobody can pay in this build" : "no table has the price of product " + std::to_string(payId));
    return tellNotAvailable();
  }
  const auto isSame = [=](const Order& order) { return order.payId == payId && order.kind == kind && order.isOfHero(); };
  if (const auto open = std::ranges::find_if(orders, isSame); open != orders.end()) {
    // The SDK's window may still be on its way, so a second tap within five seconds is ignored.
    if (open->isNew()) return;
    return orderedBefore([=] {
      // The goods may have arrived in the meantime; paying again would then buy them twice.
      if (hasCome && hasCome()) return;
      // The old order has to go first, or the call below would find it again and end up here
      // instead of at the SDK.
      endOrders(isSame);
      doPaySDK(payId, kind, hasCome);
    });
  }
  // Recorded before the SDK is called, so that payBack finds the order however soon it comes.
  // hasCome is moved away here and can't be used further down.
  beginOrder({payId, kind, handled(), std::move(hasCome)});
  paymentWanted({payId, tier->yuan, kind});
  debugLog("a payment of ", tier->yuan, " yuan begins at the publisher, for product ", payId);
  const Platform platform = UtiltityTool.targetPlatform;
  if (platform == Platform::android) return payOnAndroid(*tier, kind);
  if (platform != Platform::windows) return payOnIos(*tier, kind);
  if (UtiltityTool.sdk != "NOSDK") return payOnWindows(*tier, kind);
  // Without an SDK there is no window whose closing could raise payBack, so it is raised here
  // shortly afterwards. The timer is static because it has to outlive this call.
  static Timer noScreenToLeave;
  noScreenToLeave = after(0.1, [] { payBack(); });
}
