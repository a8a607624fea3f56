// What characters do with their things in the practice world: use, wear, sell and buy them.
#include <algorithm>
#include <array>

#include "base/classes.h"
#include "base/globals.h"
#include "base/random.h"
#include "base/tables.h"
#include "base/text.h"
#include "practice/belongings.h"
#include "practice/changes.h"
#include "practice/deeds.h"
#include "practice/growing.h"
#include "practice/guild.h"
#include "practice/money.h"
#include "practice/player.h"
#include "practice/prices.h"
#include "practice/recharges.h"
#include "practice/refusals.h"
#include "practice/reward_lists.h"
#include "practice/scrolls.h"
#include "practice/today.h"
#include "proto/equipment.pb.h"
#include "proto/pet.pb.h"
#include "proto/shop.pb.h"
#include "state/amounts.h"
#include "state/companions.h"
#include "state/cultivation.h"
#include "state/items.h"
#include "state/king_equipment.h"
#include "state/known_items.h"
#include "state/shop.h"
#include "state/wardrobe.h"

namespace {

const Table mydb_medicine_tbl{"medicine"};

// What a potion restores.
struct Potion {
  int item;
  double life, mana;  // up to 1: a share of the hero's full life or mana
};
constexpr Potion potions[] = {{items::smallPotion, 3000, 0},        {items::largePotion, 20'000, 0},
                              {items::nineTurnsPotion, 1, 0},       {items::clearMindPotion, 0, 1500},
                              {items::calmSpiritPotion, 0, 10'000}, {items::springDew, 0.5, 0.5}};
// Values up to 1 are shares, larger ones are points, and the full amount caps both. With 10,000
// life at most, three potions of 3000 restore 9000, and three of 0.5 would give 15,000 but restore
// 10,000.
int restoredBy(double potion, int count, int most) {
  return static_cast<int>(std::min<double>(count * potion * (potion <= 1 ? most : 1), most));
}
// Pills that strengthen a feature. The feature's level says how many the hero can take; for seal stones, it is the hero's level.
const struct {
  int item;
  // A reference and not a copy, since takePills() recognizes the gems by their address.
  const Growing& feature;
} aptitudePills[] = {{items::dragonSoulAptitudePill, dragonSoul}, {items::innerPowerAptitudePill, innerPower},
                     {items::mountAptitudePill, mounts},          {items::fightSoulAptitudePill, fightSoul},
                     {items::partnerAptitudePill, partner},       {items::gemSealStone, gems}};
constexpr int soldItemsKept = 28, essenceBox = 801055;
// Kinds of bag with the number of slots that each can reach. buySlots() refuses a kind that isn't
// listed here.
constexpr std::map<int, int>::value_type slotsInAll[] = {{1, 200}, {2, 120}};

struct Chest {
  int item;
  // A stack that isn't filled in has item 0, which openChests() skips.
  std::array<Stack, 2> content;
  int quality = -1;  // of a piece of equipment that is also in it; -1: none
};
// The content is for one chest: three bronze ones give 15 small potions and 15,000 gold. A quality
// adds a piece of equipment, drawn anew for each chest.
constexpr Chest chests[] = {{items::bronzeChest, {{{items::smallPotion, 5}, {gold, 5000}}}},
                            {items::silverChest, {{{items::roughStone, 10}, {items::refiningStone, 2}}}},
                            {items::goldenChest, {{{items::skillPage, 2}, {gold, 50'000}}}, 3},
                            {items::dragonChest, {{{items::dragonSteel, 1}, {gold, 200'000}}}, 4},
                            {items::chaosBox},  // one of the things that its activity shows
                            {items::highDragonSoulPill, {{{GRT_LONGHUN, 1000}}}},
                            {items::superDragonSoulPill, {{{GRT_LONGHUN, 5000}}}},
                            {items::trueQiPill, {{{GRT_ZHENQI, 5000}}}},
                            {essenceBox, {{{GRT_GEMRES, 1000}}}}};

// Goods with a daily limit, by their rows in the shop. Each VIP level adds one.
constexpr Stack limits[] = {{1004, 5}, {1007, 20}};

// Returns a piece of this quality that the hero can wear, or else one of those that he will be able to wear first; 0: none.
int pieceFor(const PracticeCharacter& character, int quality) {
  const LevelsOf levels = levelsOf(character);
  // What he can wear already is filed under his own level, which makes it the lowest key. At level
  // 40, pieces for levels 30 and 40 both lie under 40 and one for 50 under 50, so the first entry
  // holds the wearable ones, or else the next within reach.
  std::map<int, std::vector<int>> pieces;  // by the level at which he can wear them
  for (const TableRow row : mydb_item_equip_tbl) {
    const std::optional<WearPlace> place = wearPlaceOf(row.key(), levels);
    if (mydb_item_base_tbl[row.key()]["道具阶数|nQuality"] == quality && isFor(row["需求职业|nJob"], character.job) && place &&
        place->location == LocationType::EQUIP)
      pieces[std::max<int>(row["需求等级|nNeedLev"], character.level)].push_back(row.key());
  }
  return pieces.empty() ? 0 : anyOf(pieces.begin()->second);
}

// Answers a player's requests about items. Most acts run as a lambda inside change(), which hands
// it to trade() and reports a refusal to the player; what follows from an act, such as counting a
// limited purchase, waits until change() has returned true. Pointers from inBag() go straight into
// character.items and end with the record, so what is needed later has to be copied first.
class Belongings {
 public:
  explicit Belongings(Player& player) : player(player), character(player.character) {
    for (const auto& [kind, total] : slotsInAll) tellSlots(kind, total);
    const auto tellLimits = [this] {
      for (const Stack& limit : limits) tellLimit(limit);
    };
    eachDay(player, tellLimits);
    // The VIP level is part of each limit, so a new level makes the numbers sent before out of
    // date.
    tellWhenever(player, [this] { return character.vip; }, tellLimits);
  }

  void use(const equipment::UseItem& request) {
    std::map<int, int> inChests;
    int kind = 0;  // of the item, which may be gone afterwards
    int used = request.count();
    const bool opens = change([&] {
      ItemRecord* item = inBag(request.i64itemid());
      // The count may exceed the chosen stack, as takeOfKind() goes on with other stacks of the
      // same kind.
      if (!item || request.count() < 1 || request.count() > heldBeside(*item)) return Refusal::notPossible;
      if (isOver(*item)) return Refusal::expired;
      if (mydb_medicine_tbl[item->dwBaseID]["使用等级|Usegrade"] > character.level) return Refusal::levelTooLow;
      kind = item->dwBaseID;
      // The effect comes before the taking, so a refused one costs no item. It may also lower
      // `used`: of 5 pills asked for, 3 are taken from the bag if the hero can have only 3.
      if (const Refusal refusal = takeEffect(kind, used); refusal != Refusal::none) return refusal;
      takeOfKind(*item, used);
      inChests = openChests(kind, request.count());
      // Inside the trade and after the chests are gone, so that trade() judges the bag as it is in
      // the end.
      for (const auto& [id, count] : inChests) give(character, {id, count});
      return Refusal::none;
    });
    if (!opens) return;
    if (kind == experienceScroll) readScrolls(character, used);
    doesDeed(character, itemName(kind), used);
    if (itemType(kind) != ITEM_TYPE_TREASURE) return;  // what a pill brings needs no window, which would lead to the bag
    equipment::ChestContent content;
    for (const auto& [id, count] : inChests) {
      equipment::ChestContent::stTBox& told = *content.add_items();
      told.set_itemid(id);
      told.set_itemnum(count);
    }
    player.reply(content);
  }

  void buySlots(const equipment::stQueryBuyGrid& request) {
    const auto kind = std::ranges::find(slotsInAll, request.bagtype(), [](const auto& entry) { return entry.first; });
    if (kind == std::end(slotsInAll)) return void(refuse(player, Refusal::notPossible));
    const Package::Expansion next = Package::expansionOf(PackageType{kind->first}, character.slots[kind->first]);
    change([&] {
      if (next.slots == 0) return Refusal::notPossible;
      if (character.ingots < next.ingots) return Refusal::ingotsShort;
      character.ingots -= next.ingots;
      character.slots[kind->first] += next.slots;
      return Refusal::none;
    });
    // Sent after a refusal too, which gives the player the number of slots that really counts.
    tellSlots(kind->first, kind->second);
  }

  Refusal choose(const equipment::ChooseFromBox& request) {
    constexpr const char* columns[] = {"道具奖励_战", "道具奖励_法", "道具奖励_道"};
    const Cell offered = mydb_optionsbox_tbl[request.dwbaseid()][columns[character.job]];
    // Options are separated by "|", item and count by "-", and the request counts options from 1.
    // With "500-2|501-1", index 1 and three boxes, the hero gets 6 of item 500.
    const Pieces choice = Split(Split(offered, "|")[request.index() - 1], "-");
    const int count = request.count();
    if (choice.empty() || count < 1 || count > 999) return Refusal::notPossible;
    const Stack chosen{choice[0], choice[1].integer() * count};
    if (const Refusal refusal = charge(player, {{request.dwbaseid(), count}}, 0, {chosen}); refusal != Refusal::none)
      return refusal;
    reward(player, {chosen});
    return Refusal::none;
  }

  void split(const equipment::Split& request) {
    change([&]() -> Refusal {
      ItemRecord* stack = inBag(request.i64itemid());
      // The count must stay below the size of the stack, so that neither part is empty: 10 can be
      // split into 7 and 3, but not into 0 and 10.
      if (!stack || request.count() < 1 || request.count() >= stack->dwCount) return Refusal::notPossible;
      // The character's id leaves five digits for a running number: character 7 whose last item
      // was 41 makes 700042. The number must go up with each new item, or the new record would
      // replace another in the map.
      const std::int64_t id = character.id * 100'000 + ++character.lastItem;
      ItemRecord part = *stack;
      part.i64ItemID = id;
      part.dwCount = request.count();
      stack->dwCount -= request.count();
      character.items[id] = part;
      return Refusal::none;
    });
  }

  void wear(const equipment::Wear& request) {
    change([&] {
      ItemRecord* item = inBag(request.i64itemid());
      // Storing comes first, because it asks neither for a place to wear the item nor for level or
      // class.
      if (item && request.location() == static_cast<int>(LocationType::WAREHOUSE)) {
        item->btLocation = LocationType::WAREHOUSE;
        return Refusal::none;
      }
      const LevelsOf levels = levelsOf(character);
      const std::optional<WearPlace> place = item ? wearPlaceOf(item->dwBaseID, levels) : std::nullopt;
      const LocationType location{request.location()};
      const bool isTreasure = item && PackageInfo.getItemType(item->dwBaseID) == Package::treasure;
      // A treasure may go into a treasure cell although its own place names another location;
      // other items must match theirs.
      const bool inCell = isTreasure && location == LocationType::TREASURE_CELL;
      if (!place || (!inCell && place->location != location)) return Refusal::notPossible;
      const TableRow row = mydb_item_equip_tbl[item->dwBaseID];
      if (row["需求等级|nNeedLev"] > player.hero.dwlevel() || !isBorne(item->dwBaseID, levels)) return Refusal::levelTooLow;
      if (!isFor(row["需求职业|nJob"], character.job)) return Refusal::otherClass;
      for (auto& [id, worn] : character.items) {
        const bool isThere = worn.btLocation == location && worn.btIndex == request.btindex();
        // Of treasures whose rows differ only in the last digit, the hero wears one.
        const bool isOfItsKind = isTreasure && isWorn(worn) && worn.dwBaseID / 10 == item->dwBaseID / 10;
        if (const auto own = placeOf(worn.dwBaseID); own && own->position == place->position && (isThere || isOfItsKind))
          worn.btLocation = LocationType::BAG;
      }
      // Must follow the loop: with its new location and index already set, the item would count as
      // the one worn there and go back to the bag.
      item->btLocation = location;
      item->btIndex = request.btindex();
      return Refusal::none;
    });
  }

  // Doesn't ask where the item is, so it also brings things back from the warehouse.
  void takeOff(const equipment::TakeOff& request) {
    change([&] {
      const auto found = character.items.find(request.i64itemid());
      if (found == character.items.end()) return Refusal::notPossible;
      found->second.btLocation = LocationType::BAG;
      return Refusal::none;
    });
  }

  void sell(const shop::Sell& request) {
    change([&] {
      ItemRecord* item = inBag(request.i64itemid());
      if (!item) return Refusal::notPossible;
      if (mydb_item_base_tbl[item->dwBaseID]["是否禁止出售|bCanSale"] != 1) return Refusal::notForSale;
      character.gold = sumOf(character.gold, priceOf(*item));
      // The price and this copy are taken while the record still exists, since take() erases it
      // with the whole stack. The copy keeps the id and the count, which buyBack() needs to
      // restore the item at the same price.
      character.sold.push_back(*item);
      // Oldest first: the 29th sale pushes out the first one, which can't be bought back any more.
      if (character.sold.size() > soldItemsKept) character.sold.erase(character.sold.begin());
      take(*item, item->dwCount);
      return Refusal::none;
    });
  }

  void buyBack(const shop::BuyBack& request) {
    const int spent = goldSpentToday(character);
    const bool undoesSale = change([&] {
      if (request.index() < 0 || request.index() >= std::ssize(character.sold)) return Refusal::notPossible;
      const auto item = character.sold.begin() + request.index();
      if (character.gold < priceOf(*item)) return Refusal::goldShort;
      character.gold -= priceOf(*item);
      character.items[item->i64ItemID] = *item;
      character.sold.erase(item);
      return Refusal::none;
    });
    // Buying back undoes a sale, so the count of gold spent today returns to what it was before
    // the trade.
    if (undoesSale) goldSpentToday(character) = spent;
    tellSold();
  }

  void tellSold() {
    shop::Sold sold;
    for (const ItemRecord& item : character.sold) {
      shop::Sold::Entry& entry = *sold.add_entries();
      *entry.mutable_m_item() = itemMessage(item);
      entry.set_nnum(item.dwCount);
      entry.set_saleprice(priceOf(item));
    }
    player.reply(sold);
  }

  void buy(const shop::Buy& request) {
    const auto limit = std::ranges::find(limits, request.goodsid(), &Stack::item);
    const bool limited = limit != std::end(limits);
    // Runs in one of two ways: in alter() for goods used at once, or in change() for goods that
    // stay in the bag. Nothing is deducted before the last check, so a refusal leaves the purse as
    // it was.
    const auto pay = [&] {
      const TableRow goods = mydb_shopmall_tbl[request.goodsid()];
      if (!goods || request.count() < 1 || request.count() > 9999) return Refusal::notPossible;
      // Row 1004 allows 5 a day, so 8 at VIP level 3. After 6 bought, a request for 2 passes and
      // one for 3 is refused.
      if (limited && bought()[limit->item] + request.count() > limit->count + character.vip) return Refusal::soldOut;
      const int money = moneyOf(goods["货币类型|btPriceType"]);
      // Gold and ingots have fields of their own, other money lies in resources by its number. The
      // reference lets the same lines check and charge any of them.
      std::int64_t& purse = money == gold ? character.gold : money == ingots ? character.ingots : character.resources[money];
      const std::int64_t price = inAll(goods["商品现价|nCurrCost"], request.count());
      if (purse < price) return shortOf(money);
      purse -= price;
      give(character, {goods["物品ID|nItemID"], request.count()});
      return Refusal::none;
    };
    Refusal refusal = Refusal::none;  // what is used at once needs no room in the bag
    // The act passes its result out through `refusal`, and the next line reports it.
    if (request.useatonce()) alter(player, [&](PracticeCharacter&) { refusal = pay(); });
    const bool has = request.useatonce() ? !refuse(player, refusal) : change(pay);
    if (has && request.useatonce()) player.buysToUse(mydb_shopmall_tbl[request.goodsid()]["物品ID|nItemID"]);
    if (!has || !limited) return;
    // Counted after success, so that a refused purchase doesn't use up the day's limit.
    bought()[limit->item] += request.count();
    tellLimit(*limit);
  }

 private:
  // Returns true if the act went through. Otherwise the player has been told of the refusal, and
  // callers needn't report it again.
  bool change(const std::function<Refusal()>& act) {
    return !refuse(player, trade(player, [&act](PracticeCharacter&) { return act(); }));
  }

  // Does what an item does for the hero at once. `count` becomes the number that he can use.
  Refusal takeEffect(int kind, int& count) {
    // Each step applies to its own kinds of items, and a kind that matches none has no immediate
    // effect and passes. A refusal reaches use() before it takes anything from the bag.
    const auto potion = std::ranges::find(potions, kind, &Potion::item);
    const bool isPotion = potion != std::end(potions);
    // A potion can't bring back a hero who has no life left.
    if (isPotion && player.hero.nnowhp() == 0) return Refusal::notPossible;
    if (kind == globalValue(Global::wine)) player.drinks(count);
    if (isPotion)
      player.restore(restoredBy(potion->life, count, player.hero.dwmaxhp()),
                     restoredBy(potion->mana, count, player.hero.dwmaxmp()));
    for (const auto& [pill, feature] : aptitudePills)
      if (kind == pill)
        if (const Refusal refusal = takePills(feature, count); refusal != Refusal::none) return refusal;
    if (kind == items::lastingFashionCharm && !beginFashion()) return Refusal::alreadyHad;
    if (yigui_tbl_index(kind) && !collectLook(kind)) return Refusal::atTheTop;
    return kind == items::guildHorn ? callGuild(player) : Refusal::none;
  }

  // Returns what lies in chests of this kind, by items.
  std::map<int, int> openChests(int kind, int count) const {
    std::map<int, int> content;
    const auto chest = std::ranges::find(chests, kind, &Chest::item);
    // A kind that isn't in the list gives an empty map, so use() can call this for any item.
    for (int opened = 0; chest != std::end(chests) && opened < count; ++opened) {
      for (const Stack& stack : chest->content)
        if (stack.item) content[stack.item] += stack.count;
      if (const int piece = chest->quality >= 0 ? pieceFor(character, chest->quality) : 0) ++content[piece];
      if (kind != items::chaosBox) continue;
      const Stack won = anyOf(stacksOf(pricesOf(PageType::chaosBox)["文字1|text1"], ":"));
      if (won.item) content[won.item] += static_cast<int>(won.count);
    }
    return content;
  }

  // The hero takes as many pills as his level allows; `count` becomes their number.
  Refusal takePills(const Growing& feature, int& count) {
    std::map<int, int>& levels = levelsOf(player, feature);
    const bool byHero = &feature == &gems;
    // Finds the row that holds the limit: by the hero's level for gems, by the feature's own level
    // for the others. Steps look ahead to later levels.
    const auto rowAfter = [&](int steps) {
      return byHero ? exp_table_index(character.level + steps, character.job) : feature.rules.row(0, levels[0] + steps);
    };
    // With a limit of 10 and 7 already taken, a request for 5 becomes 3.
    count = std::min(count, int(rowAfter(0)[byHero ? "刻印石上限" : "资质丹使用数量"]) - levels[pills]);
    // If a next level exists, a higher one may allow more, so the refusal says that it is enough
    // for now; without one, the hero is at the top.
    if (count < 1) return rowAfter(1) ? Refusal::enoughPills : Refusal::atTheTop;
    levels[pills] += count;
    tellGrown(player, feature);
    return Refusal::none;
  }

  // Gives the hero fashion that lasts, also after a trial. Returns false if the hero already has it.
  bool beginFashion() {
    constexpr int lasting = 2;
    std::map<int, int>& levels = levelsOf(player, fashion);
    if (levels[0] >= lasting) return false;
    // Sets the shown fashion along with the level, so the hero wears the lasting one at once.
    levels[0] = levels[shownFashion] = lasting;
    tellGrown(player, fashion);
    return true;
  }

  // Adds a look to the wardrobe. Another one of the same makes it a tier higher.
  bool collectLook(int item) {
    // A look that the hero doesn't have yet starts at tier 0, so the first item makes it 1. Beyond
    // the last tier the item is refused and stays in the bag.
    int& tier = character.grown["wardrobe"][item];
    if (!hasTier(item, tier + 1)) return false;
    about_pet_pb::Wardrobe told;
    (*told.mutable_looks())[item] = ++tier;
    player.reply(told);
    return true;
  }

  void tellSlots(int kind, int total) {
    equipment::Grids slots;
    slots.set_bagtype(kind);
    slots.set_open(character.slots[kind]);
    slots.set_total(total);
    player.reply(slots);
  }

  std::map<int, int>& bought() { return doneToday(character, "mall"); }  // limited goods, by their row
  void tellLimit(const Stack& limit) {
    shop::Limits limits;
    shop::Limits::Goods& goods = *limits.add_goods();
    goods.set_goodsid(limit.item);
    goods.set_nclientalltimes(limit.count + character.vip);
    // Carries how many were bought today, not how many are left.
    goods.set_nstock(bought()[limit.item]);
    player.reply(limits);
  }

  // Returns null for things that are worn, stored or offered on the stall, which keeps use(),
  // split(), wear() and sell() away from them.
  ItemRecord* inBag(std::int64_t id) {
    const auto found = character.items.find(id);
    const bool there = found != character.items.end() && found->second.btLocation == LocationType::BAG && !found->second.onStall;
    return there ? &found->second : nullptr;
  }

  bool isOfKind(const ItemRecord& item, int kind) const { return item.dwBaseID == kind && canBeSpent(item); }
  // Returns how many there are in this stack and in all others of its kind.
  int heldBeside(const ItemRecord& item) const {
    // The loop counts this stack itself if it can be spent. If not, it is added here, so that it
    // counts exactly once in either case.
    int held = isOfKind(item, item.dwBaseID) ? 0 : item.dwCount;
    for (const auto& [id, other] : character.items)
      if (isOfKind(other, item.dwBaseID)) held += other.dwCount;
    return held;
  }
  // Empties the chosen stack first and then others of its kind. The count must not exceed
  // heldBeside(), or the rest would go untaken without notice.
  void takeOfKind(ItemRecord& first, int count) {
    const int kind = first.dwBaseID, here = std::min(count, first.dwCount);
    take(first, here);
    count -= here;
    for (auto next = character.items.begin(); next != character.items.end() && count > 0;) {
      // The iterator moves on before take(), which may erase the record it pointed to.
      ItemRecord& other = (next++)->second;
      if (!isOfKind(other, kind)) continue;
      const int taken = std::min(count, other.dwCount);
      take(other, taken);
      count -= taken;
    }
  }
  // Erases the record when nothing is left, after which the caller's reference is no longer valid.
  void take(ItemRecord& item, int count) {
    item.dwCount -= count;
    if (item.dwCount == 0) character.items.erase(std::int64_t(item.i64ItemID));
  }

  static std::int64_t priceOf(const ItemRecord& item) {
    return inAll(mydb_item_base_tbl[item.dwBaseID]["卖出价格|nSellPrice"], item.dwCount);
  }

  Player& player;
  PracticeCharacter& character;
};

// The handlers share one Belongings, which lives as long as one of them. choose() returns its
// refusal to the caller, while the others report theirs themselves.
const Feature items{[](Player& player) {
  const auto belongings = std::make_shared<Belongings>(player);
  player.on<equipment::UseItem>([=](const equipment::UseItem& request) { belongings->use(request); });
  player.on<equipment::stQueryBuyGrid>([=](const equipment::stQueryBuyGrid& request) { belongings->buySlots(request); });
  player.on<equipment::ChooseFromBox>([=](const equipment::ChooseFromBox& request) { return belongings->choose(request); });
  player.on<equipment::Split>([=](const equipment::Split& request) { belongings->split(request); });
  player.on<equipment::Wear>([=](const equipment::Wear& request) { belongings->wear(request); });
  player.on<equipment::TakeOff>([=](const equipment::TakeOff& request) { belongings->takeOff(request); });
  player.on<shop::Sell>([=](const shop::Sell& request) { belongings->sell(request); });
  player.on<shop::Buy>([=](const shop::Buy& request) { belongings->buy(request); });
  player.on<shop::QuerySold>([=](const shop::QuerySold&) { belongings->tellSold(); });
  player.on<shop::BuyBack>([=](const shop::BuyBack& request) { belongings->buyBack(request); });
}};

}  // namespace
