// Stalls of the practice world. Now and then, another player buys something from the hero's stall.
#include <algorithm>

#include "base/globals.h"
#include "base/random.h"
#include "base/text.h"
#include "engine/change.h"
#include "practice/belongings.h"
#include "practice/income.h"
#include "practice/money.h"
#include "practice/people.h"
#include "practice/player.h"
#include "practice/prices.h"
#include "practice/trade_quota.h"
#include "proto/logic.pb.h"
#include "proto/stalls.pb.h"
#include "state/amounts.h"
#include "state/chat.h"
#include "state/extreme_refine.h"
#include "state/known_items.h"
#include "state/stalls.h"

namespace {

// Keeps a small market in which the hero both buys and sells. The rivals' stalls are built from a
// fixed table for each Market and shrink as he buys from them. His own goods stay among his items,
// marked as on the stall, until a timer sends a buyer who takes one or haggles. What he earns
// gathers in `stallIncome` until withdraw() pays it out less tax. Goods still listed when a Market
// is built are taken down and sent to the client, and the stall starts closed.
constexpr int room = 8;
constexpr double secondsPerBuyer = 45;

struct Offer {
  // The price is for the whole pile: 20 pieces at 600 cost 600 ingots together.
  int item, count, price;
  bool extreme = false;  // it has an extreme attribute
};
struct Rival {
  const char* name;
  int level;
  std::vector<Offer> goods;
};
// The constructor dereferences what findPerson() returns for each name, so a new keeper must be
// known there. It copies the goods, and purchases leave this table as it is.
const Rival rivals[] = {
    {"醉卧长安",
     95,
     {{items::armyBreakerSabre, 1, 2880, true},
      {items::dragonSteel, 20, 600},
      {903305, 1, 1980},
      {items::dragonVeinStone, 10, 450},
      {items::dragonChest, 1, 888}}},
    {"沐晚晴", 92, {{901106, 1, 2680}, {items::warmJade, 30, 360}, {items::thunderStone, 4, 720}}},
    {"青丘月",
     88,
     {{901206, 1, 2780}, {items::refiningStone, 99, 495}, {items::fightSoulPill, 40, 320}, {items::dragonBoneBracelet, 1, 1680}}},
    {"云中鹤影", 86, {{items::chainMail, 1, 128}, {items::mithril, 60, 240}}},
    {"顾长风",
     79,
     {{items::roughStone, 300, 150},
      {items::largePotion, 99, 99},
      {items::skillPage, 25, 125},
      {items::purpleLightningRing, 1, 168},
      {items::enchantingCrystal, 8, 560},
      {items::risingStone, 8, 560}}},
    {"小桥流水", 41, {{items::rose, 99, 198}}}};

class Market {
 public:
  explicit Market(Player& player) : player(player), character(player.character) {
    // Counts on through all stalls, so that no two goods share an id and buy() can find one by it.
    std::int64_t id = 8'000'000'001;
    for (const Rival& rival : rivals) {
      StallRecord::Stall& stall = others.emplace_back(StallRecord::Stall{rival.name, rival.level, idOf(*findPerson(rival.name))});
      for (const Offer& offer : rival.goods) {
        StallGoods& good = stall.items.emplace_back(
            StallGoods{{.i64ItemID = id++, .dwBaseID = offer.item, .dwCount = offer.count}, offer.price});
        // The second branch is an empty result of the same type, so ordinary goods skip the next
        // step.
        const auto options = offer.extreme ? extremeOptions(offer.item) : decltype(extremeOptions(0))();
        // Packs the first option into one number: a key of 12 with a value of 350 becomes
        // 1,200,350.
        if (!options.empty()) good.item._suit = 100'000LL * options.begin()->first + options.begin()->second;
      }
    }
    if (character.stall.empty()) return;
    stalls::PreviousStall previous;
    // Empties the stall while reading it. Items that the hero no longer has are dropped from the
    // list without a word.
    for (const auto& [item, price] : std::exchange(character.stall, {}))
      if (const auto found = character.items.find(item); found != character.items.end()) {
        found->second.onStall = false;  // until it is opened again
        describe({found->second, price}, *previous.add_items());
      }
    player.reply(previous);
  }

  void tell() {
    stalls::StallRecord told;
    told.set_open(open);
    told.set_ybret(character.stallIncome);
    // Whatever is on the stall must still be among the items, or this lookup would add an empty
    // one. That is why a sale has to erase both together.
    for (const auto& [item, price] : character.stall) describe({character.items[item], price}, *told.add_myitems());
    for (const StallRecord::Stall& stall : others) {
      auto& other = *told.add_otherinfos();
      other.mutable_vinfo()->set_name(utf2asc(stall.keeper));
      other.mutable_vinfo()->set_lev(stall.lev);
      other.mutable_vinfo()->set_onlyid(stall.onlyId);
      for (const StallGoods& good : stall.items) describe(good, *other.add_items());
    }
    recount(sales, *told.mutable_logs());
    recount(purchases, *told.mutable_buylogs());
    player.reply(told);
  }
  void tellGoodsOf(const std::string& name) {
    stalls::StallDetail told;
    told.set_name(name);
    // A name that no keeper has gets an empty list in reply.
    for (const StallRecord::Stall& stall : others)
      if (stall.keeper == asc2utf(name))
        for (const StallGoods& good : stall.items) describe(good, *told.add_items());
    player.reply(told);
  }

  void openWith(const stalls::stQueryAllTrade& request) {
    // Ids and prices come in two parallel lists, and the shorter one sets the end. Goods that
    // add() passes over don't stop the loop, but a full stall does.
    for (int i = 0; i < std::min(request.item64id_size(), request.itemyb_size()); ++i)
      if (!add(request.item64id(i), request.itemyb(i))) break;
    open = !character.stall.empty();
    tell();
  }
  void addOne(const stalls::stQueryTradeAddOne& request) {
    if (open) add(request.item64id(), request.yb());
    tell();
  }
  void drop(std::int64_t item) {
    // Item 0 stands for the whole stall: it closes, and the test below then lets no good stay. Any
    // other id takes down just that good.
    if (item == 0) open = false;
    alter(player, [&](PracticeCharacter&) {
      // The test also unmarks the item. This works because erase_if() calls it exactly once for
      // each good.
      std::erase_if(character.stall, [&](const auto& good) {
        if (item && good.first != item) return false;
        character.items[good.first].onStall = false;
        return true;
      });
    });
    tell();
  }

  void buy(const stalls::stQueryTradeBuy& request) {
    for (StallRecord::Stall& stall : others) {
      const auto good =
          std::ranges::find(stall.items, request.itemguid(), [](const StallGoods& good) { return good.item.i64ItemID; });
      if (stall.keeper != asc2utf(request.name()) || good == stall.items.end()) continue;
      const auto change = [&](PracticeCharacter&) {
        // The client sends the price and count that it has shown, and a purchase goes through only
        // if both still hold. Payment comes before the item, so a hero short of ingots gets
        // nothing.
        if (good->costyb != request.costyb() || good->item.dwCount != request.itemcount()) return Refusal::notPossible;
        if (!take(character, {ingots, good->costyb})) return Refusal::ingotsShort;
        givePiece(character, good->item);
        return Refusal::none;
      };
      if (refuse(player, trade(player, change))) return tell();  // the buyer may have read an earlier price or count
      // The log entry has to be written before the good is erased, since `good` is no longer valid
      // afterwards.
      note(purchases, *good);
      stall.items.erase(good);
      return tell();
    }
  }
  void withdraw() {
    // The income is set to 0 as it is read, so a second request finds nothing to pay out.
    const std::int64_t income = std::exchange(character.stallIncome, 0);
    // The rate is in ten-thousandths, and the 9999 rounds the tax up: at a rate of 500, an income
    // of 101 gives 60,499 / 10,000, so 6 ingots of tax and 95 for the hero.
    const std::int64_t tax =
        (income * globalValue(player.hero.viplevel() < 2 ? Global::stallTax : Global::stallTaxForVips).integer() + 9999) / 10000;
    alter(player, [net = income - tax](PracticeCharacter& character) { character.ingots = sumOf(character.ingots, net); });
    gainTradeQuota(player, income - tax);
    tell();
  }

  // Lets a buyer come to the hero's stall. A buyer who takes nothing says why.
  void sendBuyer() {
    if (!open || character.stall.empty()) return;
    // Takes the first good, in the order of the stall, whose price is within both its worth and
    // what others may still spend on the hero today.
    const auto wanted = std::ranges::find_if(character.stall, [this](const auto& good) {
      return good.second <= std::min<std::int64_t>(worthOf(good.first), leftFromOthers(character));
    });
    if (wanted == character.stall.end()) return haggle(*character.stall.begin());
    // These are copies, because the id is still needed to erase the item once the good is gone
    // from the stall.
    const auto [item, price] = *wanted;
    note(sales, {character.items[item], price});
    // The price goes to the income and not to the hero's ingots. It also counts towards what
    // others have spent on him, which limits the next buyer.
    character.stallIncome += price;
    hadFromOthers(character) += price;
    alter(player, [&, item = item](PracticeCharacter&) {
      character.stall.erase(wanted);
      character.items.erase(item);
    });
    open = !character.stall.empty();
    tell();
  }

 private:
  // Returns what a buyer pays who still has all ingots of the day.
  std::int64_t worthOf(std::int64_t item) const {
    const ItemRecord& good = character.items.at(item);
    // Capped by what others can spend in a day, so that a haggling buyer names no price that
    // nobody could pay.
    return std::min<std::int64_t>(paidAtStalls(good.dwBaseID, good.dwCount), ingotsOfOthers);
  }
  void haggle(const std::pair<std::int64_t, int>& good) {
    // Goes on only if the item or its price differs from the last complaint, so the same offer
    // isn't complained about at every visit.
    if (!changeTo(tooDear, good)) return;
    // The draw starts at 1, so the first of `people` never haggles.
    const Person& buyer = people[randomNumber(1, static_cast<int>(std::size(people)) - 1)];
    logic::ChatMessage told;
    told.set_btchattype(chatTypes::whispered);
    told.set_szname(utf2asc(buyer.name));
    told.set_dwsrconlyid(idOf(buyer));
    told.set_nlev(buyer.level);
    const std::int64_t worth = worthOf(good.first);
    // With a worth of 300, a price of 280 can only have failed for lack of ingots today, so the
    // buyer promises to come back. A price of 350 is called too dear, and he offers 300.
    told.set_szchatmsg(utf2asc("你摊上的" + itemName(character.items.at(good.first)) +
                               (!worth                 ? "不值得花元宝买"
                                : good.second <= worth ? "不错，可我今天的元宝花完了，明天再来"
                                                       : "太贵了，" + std::to_string(worth) + "元宝我就买")));
    player.reply(told);
  }

  // A log of trades: for each one, the item, its count and its price. The item of a gold weapon is negative.
  using Trades = std::map<int, int>;
  static void note(Trades& trades, const StallGoods& good) {
    // Thirty trades of three values each. Keys go on from the last one even after old entries are
    // dropped, so their order stays that of time, and since three values come and three go, no
    // trade is cut in half.
    constexpr std::size_t most = 30 * 3;
    int place = trades.empty() ? 0 : trades.rbegin()->first + 1;
    const int item = good.item.EatLevel ? -good.item.dwBaseID : good.item.dwBaseID;
    for (const int value : {item, good.item.dwCount, good.costyb}) trades[place++] = value;
    while (trades.size() > most) trades.erase(trades.begin());
  }
  static void recount(const Trades& trades, google::protobuf::RepeatedPtrField<stalls::Good>& told) {
    // Reads from the newest trade to the oldest. Going backwards, the values of a trade come as
    // price, count and item, the reverse of how note() writes them, so the two must change
    // together.
    for (auto value = trades.rbegin(); value != trades.rend();) {
      const int price = value++->second, count = value++->second, item = value++->second;
      describe({{.dwBaseID = std::abs(item), .dwCount = count, .EatLevel = item < 0}, price}, *told.Add());
    }
  }
  static void describe(const StallGoods& good, stalls::Good& told) {
    *told.mutable_item() = itemMessage(good.item);
    told.set_costyb(good.costyb);
  }
  // Offers an item at the hero's stall. Returns false if the stall is full.
  bool add(std::int64_t id, int price) {
    const auto item = character.items.find(id);
    // Goods that aren't in the bag, are already offered, aren't meant for stalls or have a price
    // below 1 are passed over. The result is still true, so that openWith() goes on to the next
    // one.
    if (item == character.items.end() || item->second.btLocation != LocationType::BAG || item->second.onStall ||
        !isForStalls(item->second) || price < 1)
      return true;
    if (std::ssize(character.stall) >= room) return !refuse(player, Refusal::stallFull);
    alter(player, [&](PracticeCharacter&) {
      character.stall.emplace_back(id, price);
      item->second.onStall = true;
    });
    return true;
  }

  Player& player;
  PracticeCharacter& character;
  // Both logs are part of the character's record, so they outlast this Market. `character` must be
  // declared before them, as they are initialised from it.
  Trades &sales = character.grown["stall sales"], &purchases = character.grown["stall purchases"];
  std::vector<StallRecord::Stall> others;
  std::pair<std::int64_t, int> tooDear;  // the item that a buyer has called too expensive last, and its price
  bool open = false;
};

const Feature trade{[](Player& player) {
  // The handlers and the timer share one Market, so they all see the same stalls, and it lives as
  // long as any of them holds it.
  const auto market = std::make_shared<Market>(player);
  player.on<stalls::QueryStalls>([market](const stalls::QueryStalls&) { market->tell(); });
  player.on<stalls::stMapTradeDetail>([market](const stalls::stMapTradeDetail& asked) { market->tellGoodsOf(asked.name()); });
  player.on<stalls::stQueryAllTrade>([market](const stalls::stQueryAllTrade& request) { market->openWith(request); });
  player.on<stalls::stQueryTradeAddOne>([market](const stalls::stQueryTradeAddOne& request) { market->addOne(request); });
  player.on<stalls::stDropTradeItem>([market](const stalls::stDropTradeItem& request) { market->drop(request.itemguid()); });
  player.on<stalls::stQueryTradeBuy>([market](const stalls::stQueryTradeBuy& request) { market->buy(request); });
  player.on<stalls::Withdraw>([market](const stalls::Withdraw&) { market->withdraw(); });
  player.every(secondsPerBuyer, [market] { market->sendBuyer(); });
}};

}  // namespace
