// What characters own in the practice world: they use, wear, sell and buy it.
#include <algorithm>
#include <array>
#include <set>

#include "base/classes.h"
#include "base/random.h"
#include "base/tables.h"
#include "base/text.h"
#include "practice/belongings.h"
#include "practice/growing.h"
#include "practice/money.h"
#include "practice/player.h"
#include "practice/recharges.h"
#include "practice/refusals.h"
#include "practice/today.h"
#include "proto/dungeons.pb.h"
#include "proto/equipment.pb.h"
#include "proto/pet.pb.h"
#include "proto/shop.pb.h"
#include "state/amounts.h"
#include "state/companions.h"
#include "state/cultivation.h"
#include "state/equipment_suits.h"
#include "state/god_weapons.h"
#include "state/inscriptions.h"
#include "state/king_equipment.h"
#include "state/resources.h"
#include "state/shop.h"
#include "state/talents.h"
#include "state/wardrobe.h"

namespace {

// What a potion restores.
struct Potion {
  int item, life, mana;
};
constexpr Potion potions[] = {{702001, 3000, 0}, {702002, 20'000, 0}, {702003, 60'000, 12'000}, {702011, 0, 1500},
                              {702012, 0, 8000}, {702021, 30'000, 0}};
// Each makes more of a feature. How many he may take, its level says, and of seal stones for gems his own.
const struct {
  int item;
  const Growing& feature;
} aptitudePills[] = {{701026, dragonSoul}, {804693, innerPower}, {804694, mounts}, {804695, fightSoul}, {804696, partner},
                     {804697, gems}};
constexpr int soldItemsKept = 28;
constexpr std::map<int, int>::value_type slotsInAll[] = {{1, 200}, {2, 120}};

// Weapons and clothes stand for those of the character's class.
constexpr int wornAtFirst[] = {901005, 902005, 903104, 903203, 903304, 903503, 903602, 903703, 904802,
                               904903, 905003, 905103, 905202, 906003, 906103, 906203, 907002,
                               803244, 803256};
constexpr Stack heldAtFirst[] = {
    {702001, 86}, {702002, 25}, {702003, 3}, {702011, 60}, {702021, 5}, {703001, 4}, {703002, 2}, {703003},
    {703004}, {801001, 240}, {801004, 36}, {801006, 7}, {801007, 12}, {801013, 2}, {801014, 8},
    {801021, 14}, {801022, 3}, {801031, 20}, {801041, 60}, {801045, 3}, {801051, 30}, {801054, 18}, {801056, 2}, {703101, 6}, {703201, 3}, {803201}, {803211}, {803301, 6},
    {803311, 2}, {802001, 15}, {808001, 45}, {809001, 18}, {901006}, {901004, 3}, {902003}, {903105}, {903205},
    {903303}, {903504}, {903605}, {903702}, {904803}, {904903}, {905001}, {905004}, {905302}, {906001},
    {906104}, {906303}, {907104}, {907202}, {908003}, {909001, 32}, {801032, 9}, {801042, 30}, {801053, 12},
    {802831, 12}, {802841, 60}, {802842, 52}, {802843, 48}, {802844, 40}, {802845, 30}, {802846, 24}, {802832, 24}, {802833, 6}, {809002, 60}, {809004, 160}, {809703, 90}, {809811, 14}, {809812, 9},
    {803101, 40}, {702007, 16}, {801052, 20}, {908013}, {908123}, {908404}, {908414}, {908505}, {908545},
    {909004, 80}, {909006, 30}, {909007, 20},  {909008, 7},
    {803460, 46}, {803401, 2}, {803404, 3}, {803408, 2}, {803402, 3}, {803414, 2},
    {904813}, {904823}, {904913}, {905013}, {904902},
    {804691, 3}, {804692}, {701026, 2}, {804693, 2}, {804694, 2}, {804695, 2}, {804696, 2}, {804697, 3},
    {803470, 6}, {803471, 12}, {803472, 5}, {803480, 60}, {803481, 24}, {804201, 15}, {804202, 8}, {808211, 160}, {809611, 60}, {809211, 30},
    {803491, 8}, {803492, 3},
    {801033, 36}, {801034, 5}, {801035, 60}, {803003, 24}, {813001, 90}, {813002, 24}, {803276, 9}, {710356, 460},
    {803220}, {803221}, {803249}, {803204}, {803700, 2}, {803701, 2}, {804540, 8}, {804541, 5}, {804542, 2}};

struct Chest {
  int item;
  std::array<Stack, 2> content;
  int quality = -1;  // of a piece of equipment that lies in it too
};
constexpr Chest chests[] = {{703001, {{{702001, 5}, {gold, 5000}}}},
                            {703002, {{{801001, 10}, {801004, 2}}}},
                            {703003, {{{801031, 2}, {gold, 50'000}}}, 3},
                            {703004, {{{801014, 1}, {ingots, 100}}}, 4},
                            {701024, {{{GRT_LONGHUN, 1000}}}},
                            {701025, {{{GRT_LONGHUN, 5000}}}},
                            {809802, {{{GRT_ZHENQI, 20'000}}}}};

// Goods of which a player may buy only so many a day.
constexpr Stack limits[] = {{1004, 5}, {1007, 20}};

// Equipment of one class stands a hundred rows behind that of the class before.
int forClass(int item, int job) { return item >= 901000 && item < 903000 ? item + 100 * job : item; }

int pieceFor(const PracticeCharacter& character, int quality) {
  std::vector<int> pieces;
  for (const TableRow row : mydb_item_equip_tbl) {
    if (mydb_item_base_tbl[row.key()]["道具阶数|nQuality"] == quality && isFor(row["需求职业|nJob"], character.job))
      pieces.push_back(row.key());
  }
  return anyOf(pieces);
}

// Where an operator's tables know other pieces than ours; 0: none.
int bestPieceFor(const PracticeCharacter& character, int position) {
  Items pieces;
  for (const int piece : PackageInfo.getItemsFromDBEquip(static_cast<EquipPos>(position))) {
    const TableRow row = mydb_item_equip_tbl[piece];
    if (placeOf(piece)->location == LocationType::EQUIP && isFor(row["需求职业|nJob"], character.job) &&
        row["需求等级|nNeedLev"] <= character.level)
      pieces.push_back({.dwBaseID = piece});
  }
  const std::optional<ItemRecord> best = EquipInfo.chooseBestEquip(pieces);
  return best ? best->dwBaseID : 0;
}

}  // namespace

equipment::Item itemMessage(const ItemRecord& item) {
  equipment::Item told;
  told.set_i64itemid(item.i64ItemID);
  told.set_dwbaseid(item.dwBaseID);
  told.set_dwcount(item.dwCount);
  told.set_btlocation(static_cast<int>(item.btLocation));
  told.set_eatlevel(item.EatLevel);
  told.set_btindex(item.btIndex);
  told.set__suit(item._suit);
  told.set__parm8(item._Parm8);
  told.set__parm4(item._Parm4);
  told.set__parm5(item._Parm5);
  told.add_dwluadata(item.dwLuaData[1]);
  told.set_onstall(item.onStall);
  return told;
}

// Some levels also wait until he has unlocked a page of inscriptions.
bool rises(const PracticeCharacter& character) {
  const std::int64_t wanted = experienceWanted(character);
  if (wanted <= 0 || character.experience < wanted) return false;
  const TableRow next = exp_table_index(character.level + 1, character.job);
  const std::vector<TableRow> slots = slotsOf(next["自动升级所需解锁铭文页"]);
  const auto unlocked = character.grown.find("inscriptions");
  return next && std::ranges::all_of(slots, [&](const TableRow& slot) {
           return unlocked != character.grown.end() && unlocked->second.contains(slot.key());
         });
}

void learn(PracticeCharacter& character, std::int64_t more) {
  character.experience = sumOf(character.experience, more);
  while (rises(character)) {
    character.experience -= experienceWanted(character);
    ++character.level;
  }
}

// Onto the stacks that are there, and the rest onto new ones.
void give(PracticeCharacter& character, Stack stack) {
  if (stack.item == gold) character.gold = sumOf(character.gold, stack.count);
  if (stack.item == ingots) character.ingots = sumOf(character.ingots, stack.count);
  if (stack.item == experience) learn(character, stack.count);
  if (stack.item == gold || stack.item == ingots || stack.item == experience) return;
  if (itemType(stack.item) == ITEM_TYPE_RESOURCE) {
    character.resources[stack.item] = sumOf(character.resources[stack.item], stack.count);
    return;
  }
  const TableRow row = mydb_item_base_tbl[stack.item];
  const int most = std::max<int>(1, row["最大叠加数量|dwMaxCount"]);
  const std::int64_t lasts = row["限定时长|dwUseLength"];
  for (auto& [id, item] : character.items) {
    if (item.dwBaseID != stack.item || lasts != ItemRecord::never) continue;
    if (item.btLocation != LocationType::BAG || item.onStall) continue;
    const int added = std::min(stack.count, most - item.dwCount);
    item.dwCount += added;
    stack.count -= added;
  }
  constexpr int bagFull = 200;  // at once, or a mistyped count would make a message that is too large
  for (int stacks = 0; stack.count > 0 && stacks < bagFull; ++stacks, stack.count -= most) {
    const std::int64_t id = character.id * 100'000 + ++character.lastItem;
    ItemRecord& item = character.items[id] = {.i64ItemID = id, .dwBaseID = stack.item};
    item.dwCount = std::min(stack.count, most);
    if (lasts != ItemRecord::never) item.dwLuaData[1] = static_cast<std::int64_t>(systemTime()) + lasts;
  }
}

void givePiece(PracticeCharacter& character, ItemRecord piece) {
  if (!mydb_item_equip_tbl.has(piece.dwBaseID)) return give(character, {piece.dwBaseID, piece.dwCount});
  piece.i64ItemID = character.id * 100'000 + ++character.lastItem;
  character.items[piece.i64ItemID] = piece;
}

void tellFollower(const PracticeCharacter& character, logic::HeroRecord& hero) {
  for (const EquipPos position : {EQUIP_POS_SPERING, EQUIP_POS_GOD}) {
    int& picture = (*hero.mutable_follower())[position];
    picture = 0;
    for (const auto& [id, item] : character.items)
      if (item.btLocation == LocationType::EQUIP && placeOf(item.dwBaseID)->position == position)
        picture = mydb_shenbingtujian_tbl[item.dwBaseID]["宝物动态模型ID"];
  }
}

namespace {

void tellResources(Player& player) {
  equipment::Resources told;
  for (const auto& [item, amount] : player.character.resources) (*told.mutable_held())[item] = amount;
  player.reply(told);
}

bool isOver(const ItemRecord& item) { return item.dwLuaData[1] < systemTime(); }
bool canBeSpent(const ItemRecord& item) {
  return item.btLocation == LocationType::BAG && !item.onStall && !isOver(item);
}

Refusal shortOf(int item) {
  return item == gold ? Refusal::goldShort : item == ingots ? Refusal::ingotsShort : Refusal::itemsShort;
}

// What changes hands. Only this is ever put back: features hold on to their own records in the character.
struct Holdings {
  explicit Holdings(const PracticeCharacter& of)
      : level(of.level), lastItem(of.lastItem), experience(of.experience), gold(of.gold), ingots(of.ingots),
        items(of.items), sold(of.sold), resources(of.resources), slots(of.slots) {}

  void putBack(PracticeCharacter& to) const {
    to.level = level;
    to.lastItem = lastItem;
    to.experience = experience;
    to.gold = gold;
    to.ingots = ingots;
    to.items = items;
    to.sold = sold;
    to.resources = resources;
    to.slots = slots;
  }
  std::int64_t in(LocationType place) const { return countIn(items, place); }
  static std::int64_t countIn(const std::map<std::int64_t, ItemRecord>& items, LocationType place) {
    return std::ranges::count_if(items, [place](const auto& entry) { return entry.second.btLocation == place; });
  }

  int level, lastItem;
  std::int64_t experience, gold, ingots;
  std::map<std::int64_t, ItemRecord> items;
  std::vector<ItemRecord> sold;
  std::map<int, std::int64_t> resources;
  std::map<int, int> slots;
};

void tellChanges(Player& player, const Holdings& before) {
  const PracticeCharacter& character = player.character;
  equipment::Items changed;
  for (const auto& [id, item] : character.items)
    if (const auto was = before.items.find(id); was == before.items.end() || was->second != item)
      *changed.add_items() = itemMessage(item);
  for (const auto& [id, item] : before.items)
    if (!character.items.contains(id)) changed.add_items()->set_i64itemid(id);
  player.reply(changed);

  if (character.resources != before.resources) tellResources(player);
  const auto merit = before.resources.find(GRT_MERIT);
  earnMerit(player, held(character, GRT_MERIT) - (merit == before.resources.end() ? 0 : merit->second));

  logic::HeroRecord hero;
  hero.set_dwgold(character.gold);
  hero.set_dwzhugold(character.ingots);
  hero.set_pkvalue(character.pkValue);
  hero.set_nfighting(fightPower(character));
  *hero.mutable_attributes() = attributesOf(character);
  hero.set_dwmaxhp(lifeOf(character));
  if (const int life = player.hero.nnowhp(); life > 0)  // what he has gained is whole, and his wounds stay as they are
    hero.set_nnowhp(std::clamp(life + hero.dwmaxhp() - player.hero.dwmaxhp(), 1, hero.dwmaxhp()));
  hero.set_dwlevel(character.level);
  hero.set_i64nowexp(character.experience);
  hero.set_i64maxexp(experienceWanted(character));
  tellFollower(character, hero);
  player.alters(hero);

  if (const std::int64_t spent = before.ingots - character.ingots; spent > 0) {
    spentToday(player.character) += static_cast<int>(spent);
    player.spends();
  }
}

class Belongings {
 public:
  explicit Belongings(Player& player) : player(player), character(player.character) {
    for (const auto& [kind, total] : slotsInAll) tellSlots(kind, total);
    eachDay(player, [this] {
      for (const Stack& limit : limits) tellLimit(limit);
    });
  }

  void use(const equipment::UseItem& request) {
    std::map<int, int> inChests;
    const bool opens = change([&] {
      ItemRecord* item = inBag(request.i64itemid());
      if (!item || request.count() < 1 || request.count() > heldBeside(*item)) return Refusal::notPossible;
      if (isOver(*item)) return Refusal::expired;
      const auto chest = std::ranges::find(chests, item->dwBaseID, &Chest::item);
      if (item->dwBaseID == globalValue(588)) player.drinks(request.count());
      if (const auto potion = std::ranges::find(potions, item->dwBaseID, &Potion::item);
          potion != std::end(potions) && player.hero.nnowhp() > 0)
        player.restore(potion->life * request.count(), potion->mana * request.count());
      for (const auto& [pill, feature] : aptitudePills)
        if (item->dwBaseID == pill && !takesPills(feature, request.count())) return Refusal::enoughPills;
      if (yigui_tbl_index(item->dwBaseID) && !collectLook(item->dwBaseID)) return Refusal::atTheTop;
      takeOfKind(*item, request.count());
      for (int opened = 0; chest != std::end(chests) && opened < request.count(); ++opened) {
        for (const Stack& stack : chest->content)
          if (stack.item) inChests[stack.item] += stack.count;
        if (chest->quality >= 0) ++inChests[pieceFor(character, chest->quality)];
      }
      for (const auto& [id, count] : inChests) give(character, {id, count});
      return Refusal::none;
    });
    if (!opens || inChests.empty()) return;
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
    const Package::Expansion next = PackageInfo.getNextExpansion(PackageType{kind->first});
    change([&] {
      if (next.slots == 0) return Refusal::notPossible;
      if (character.ingots < next.ingots) return Refusal::ingotsShort;
      character.ingots -= next.ingots;
      character.slots[kind->first] += next.slots;
      return Refusal::none;
    });
    tellSlots(kind->first, kind->second);
  }

  Refusal choose(const equipment::ChooseFromBox& request) {
    constexpr const char* columns[] = {"道具奖励_战", "道具奖励_法", "道具奖励_道"};
    const Cell offered = mydb_optionsbox_tbl[request.dwbaseid()][columns[character.job]];
    const Pieces choice = Split(Split(offered, "|")[request.index() - 1], "-");
    const int count = request.count();
    if (choice.empty() || count < 1 || count > 999) return Refusal::notPossible;
    if (const Refusal refusal = charge(player, {{request.dwbaseid(), count}}); refusal != Refusal::none) return refusal;
    reward(player, {{choice[0], int(choice[1]) * count}});
    return Refusal::none;
  }

  void split(const equipment::Split& request) {
    change([&]() -> Refusal {
      ItemRecord* stack = inBag(request.i64itemid());
      if (!stack || request.count() < 1 || request.count() >= stack->dwCount) return Refusal::notPossible;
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
      if (item && request.location() == static_cast<int>(LocationType::WAREHOUSE)) {
        item->btLocation = LocationType::WAREHOUSE;
        return Refusal::none;
      }
      const std::optional<WearPlace> place = item ? wearPlaceOf(item->dwBaseID) : std::nullopt;
      const LocationType location{request.location()};
      const bool inCell = item && location == LocationType::TREASURE_CELL &&
                          PackageInfo.getItemType(item->dwBaseID) == Package::treasure;
      if (!place || (!inCell && place->location != location)) return Refusal::notPossible;
      const TableRow row = mydb_item_equip_tbl[item->dwBaseID];
      if (row["需求等级|nNeedLev"] > player.hero.dwlevel() || !isBorne(item->dwBaseID)) return Refusal::levelTooLow;
      if (!isFor(row["需求职业|nJob"], character.job)) return Refusal::otherClass;
      for (auto& [id, worn] : character.items)
        if (worn.btLocation == location && worn.btIndex == request.btindex() &&
            placeOf(worn.dwBaseID)->position == place->position)
          worn.btLocation = LocationType::BAG;
      item->btLocation = location;
      item->btIndex = request.btindex();
      return Refusal::none;
    });
  }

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
      character.sold.push_back(*item);
      if (character.sold.size() > soldItemsKept) character.sold.erase(character.sold.begin());
      take(*item, item->dwCount);
      return Refusal::none;
    });
  }

  void buyBack(const shop::BuyBack& request) {
    change([&] {
      if (request.index() < 0 || request.index() >= std::ssize(character.sold)) return Refusal::notPossible;
      const auto item = character.sold.begin() + request.index();
      if (character.gold < priceOf(*item)) return Refusal::goldShort;
      character.gold -= priceOf(*item);
      character.items[item->i64ItemID] = *item;
      character.sold.erase(item);
      return Refusal::none;
    });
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
    const bool has = change([&] {
      const TableRow goods = mydb_shopmall_tbl[request.goodsid()];
      if (!goods || request.count() < 1 || request.count() > 9999) return Refusal::notPossible;
      if (limited && bought()[limit->item] + request.count() > limit->count) return Refusal::soldOut;
      const int money = moneyOf(goods["货币类型|btPriceType"]);
      std::int64_t& purse = money == gold     ? character.gold
                            : money == ingots ? character.ingots
                                              : character.resources[money];
      const std::int64_t price = inAll(goods["商品现价|nCurrCost"], request.count());
      if (purse < price) return shortOf(money);
      purse -= price;
      give(character, {goods["物品ID|nItemID"], request.count()});
      return Refusal::none;
    });
    if (has && request.useatonce()) player.buysToUse(mydb_shopmall_tbl[request.goodsid()]["物品ID|nItemID"]);
    if (!has || !limited) return;
    bought()[limit->item] += request.count();
    tellLimit(*limit);
  }

 private:
  bool change(const std::function<Refusal()>& act) {
    return !refuse(player, trade(player, [&act](PracticeCharacter&) { return act(); }));
  }

  bool takesPills(const Growing& feature, int count) {
    std::map<int, int>& levels = levelsOf(player, feature);
    const int allowed = &feature == &gems ? exp_table_index(character.level, character.job)["刻印石上限"]
                                          : feature.rules.row(0, levels[0])["资质丹使用数量"];
    if (levels[pills] + count > allowed) return false;
    levels[pills] += count;
    tellGrown(player, feature);
    return true;
  }

  // Another one of the same makes it a tier higher, as far as its suit has any.
  bool collectLook(int item) {
    int& tier = character.grown["wardrobe"][item];
    for (const TableRow row : mydb_yiguishengji_tbl)
      if (row["对应物品id"] == item && !yiguitaozhuang_table_index(row["触发套装id"], 2, tier + 1)) return false;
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
    goods.set_nclientalltimes(limit.count);
    goods.set_nstock(bought()[limit.item]);
    player.reply(limits);
  }

  ItemRecord* inBag(std::int64_t id) {
    const auto found = character.items.find(id);
    const bool there = found != character.items.end() && found->second.btLocation == LocationType::BAG && !found->second.onStall;
    return there ? &found->second : nullptr;
  }

  bool isOfKind(const ItemRecord& item, int kind) const { return item.dwBaseID == kind && canBeSpent(item); }
  // With all other stacks of its kind.
  int heldBeside(const ItemRecord& item) const {
    int held = isOfKind(item, item.dwBaseID) ? 0 : item.dwCount;
    for (const auto& [id, other] : character.items)
      if (isOfKind(other, item.dwBaseID)) held += other.dwCount;
    return held;
  }
  void takeOfKind(ItemRecord& first, int count) {
    const int kind = first.dwBaseID, here = std::min(count, first.dwCount);
    take(first, here);
    count -= here;
    for (auto next = character.items.begin(); next != character.items.end() && count > 0;) {
      ItemRecord& other = (next++)->second;
      if (!isOfKind(other, kind)) continue;
      const int taken = std::min(count, other.dwCount);
      take(other, taken);
      count -= taken;
    }
  }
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

const Feature items{[](Player& player) {
  const auto belongings = std::make_shared<Belongings>(player);
  player.on<equipment::UseItem>([=](const equipment::UseItem& request) { belongings->use(request); });
  player.on<equipment::stQueryBuyGrid>(
      [=](const equipment::stQueryBuyGrid& request) { belongings->buySlots(request); });
  player.on<equipment::ChooseFromBox>(
      [=](const equipment::ChooseFromBox& request) { return belongings->choose(request); });
  player.on<equipment::Split>([=](const equipment::Split& request) { belongings->split(request); });
  player.on<equipment::Wear>([=](const equipment::Wear& request) { belongings->wear(request); });
  player.on<equipment::TakeOff>([=](const equipment::TakeOff& request) { belongings->takeOff(request); });
  player.on<shop::Sell>([=](const shop::Sell& request) { belongings->sell(request); });
  player.on<shop::Buy>([=](const shop::Buy& request) { belongings->buy(request); });
  player.on<shop::QuerySold>([=](const shop::QuerySold&) { belongings->tellSold(); });
  player.on<shop::BuyBack>([=](const shop::BuyBack& request) { belongings->buyBack(request); });
}};

}  // namespace

void equipNewcomer(PracticeCharacter& character) {
  if (character.lastItem > 0) return;
  std::set<WearPlace> taken;
  const auto puts = [&](int piece) {
    const std::optional<WearPlace> place = placeOf(piece);
    if (!place || !mydb_item_base_tbl.has(piece)) return;
    give(character, {piece});
    ItemRecord& worn = character.items.rbegin()->second;
    worn.btLocation = place->location;
    worn.EatLevel = mydb_goldweapon_tbl.has(piece);
    taken.insert(*place);
  };
  for (const int item : wornAtFirst) puts(forClass(item, character.job));
  for (int position = EQUIP_POS_WEAPON; position <= EQUIP_POS_SHOES; ++position) {
    character.enhanced[position] = 30 + position % 3;
    if (!taken.contains({LocationType::EQUIP, position})) puts(bestPieceFor(character, position));
  }
  for (const Stack& stack : heldAtFirst)
    if (const int item = forClass(stack.item, character.job); mydb_item_base_tbl.has(item)) give(character, {item, stack.count});
}

void tellBelongings(Player& player) {
  player.drinks(0);
  equipment::Items items;
  items.set_all(true);
  for (const auto& [id, item] : player.character.items) *items.add_items() = itemMessage(item);
  player.reply(items);
  tellResources(player);
}

std::int64_t fightPower(const PracticeCharacter& character) {
  std::int64_t power = 772'900 + 3'260 * character.level;
  Items worn;
  for (const auto& [id, item] : character.items)
    if (isWorn(item)) {
      worn.push_back(item);
      power += EquipInfo.getEquipAttack(item);
    }
  power += calculateAttackByAttrs(suitAttributes(worn));
  // What talents do beside their attributes counts as well.
  if (const auto weapon = character.grown.find(std::to_string(godWeapon.rules.function)); weapon != character.grown.end())
    for (const auto& [place, level] : weapon->second)
      if (place > 0 && place <= allTalents)
        power += powerOf(place, level) - calculateAttackByAttrs(godWeapon.gives(place, level));
  return power + calculateAttackByAttrs(grownOf(character)) + powerOfBonds(character);
}

void alter(Player& player, const std::function<void(PracticeCharacter&)>& act) {
  const Holdings before(player.character);
  act(player.character);
  tellChanges(player, before);
  saveAccountsSoon();
}
Refusal trade(Player& player, const std::function<Refusal(PracticeCharacter&)>& act) {
  PracticeCharacter& character = player.character;
  const Holdings before(character);
  Refusal refusal = act(character);
  for (const auto& [kind, place, full] : {std::tuple(1, LocationType::BAG, Refusal::bagFull),
                                          {2, LocationType::WAREHOUSE, Refusal::warehouseFull}}) {
    const std::int64_t now = Holdings::countIn(character.items, place);
    if (refusal == Refusal::none && now > character.slots[kind] && now > before.in(place)) refusal = full;
  }
  if (refusal == Refusal::none) tellChanges(player, before);
  else before.putBack(character);
  return refusal;
}
void reward(Player& player, const std::vector<Stack>& stacks) {
  alter(player, [&stacks](PracticeCharacter& character) {
    for (const Stack& stack : stacks) give(character, stack);
  });
}

std::int64_t held(const PracticeCharacter& character, int item) {
  if (item == gold) return character.gold;
  if (item == ingots) return character.ingots;
  if (item == experience) return character.experience;
  if (const auto found = character.resources.find(item); found != character.resources.end()) return found->second;
  std::int64_t count = 0;
  for (const auto& [id, stack] : character.items)
    if (stack.dwBaseID == item && canBeSpent(stack)) count += stack.dwCount;
  return count;
}

bool take(PracticeCharacter& character, Stack stack) {
  const auto from = [&stack](std::int64_t& purse) { return (purse -= stack.count) >= 0; };
  if (stack.item == gold) return from(character.gold);
  if (stack.item == ingots) return from(character.ingots);
  if (stack.item == experience) return from(character.experience);
  if (itemType(stack.item) == ITEM_TYPE_RESOURCE) return from(character.resources[stack.item]);
  for (auto& [id, item] : character.items) {
    if (item.dwBaseID != stack.item || !canBeSpent(item)) continue;
    const int taken = std::min(stack.count, item.dwCount);
    stack.count -= taken;
    item.dwCount -= taken;
  }
  std::erase_if(character.items, [](const auto& entry) { return entry.second.dwCount == 0; });
  return stack.count == 0;
}

Refusal charge(Player& player, const std::vector<Stack>& stacks, std::int64_t money) {
  PracticeCharacter& character = player.character;
  std::map<int, std::int64_t> price{{gold, money}};
  for (const Stack& stack : stacks) price[stack.item] += stack.count;
  for (const auto& [item, count] : price)
    if (count > 0 && held(character, item) < count) return shortOf(item);
  const Holdings before(character);
  character.gold -= money;
  for (const Stack& stack : stacks) take(character, stack);
  tellChanges(player, before);
  return Refusal::none;
}

bool spend(Player& player, const std::vector<Stack>& stacks, std::int64_t money) {
  return !refuse(player, charge(player, stacks, money));
}

bool refuse(Player& player, Refusal refusal) {
  if (refusal == Refusal::none) return false;
  equipment::Refused refused;
  refused.set_message(static_cast<int>(refusal));
  player.reply(refused);
  return true;
}

void tellStrength(Player& player) { tellChanges(player, Holdings(player.character)); }

Refusal chargePieces(Player& player, const std::vector<std::int64_t>& pieces) {
  std::map<std::int64_t, ItemRecord>& items = player.character.items;
  std::map<std::int64_t, int> wanted;
  for (const std::int64_t id : pieces) ++wanted[id];
  for (const auto& [id, count] : wanted)
    if (const auto found = items.find(id); found == items.end() || found->second.btLocation != LocationType::BAG ||
                                           found->second.dwCount < count)
      return Refusal::itemsShort;
  const Holdings before(player.character);
  for (const auto& [id, count] : wanted)
    if ((items[id].dwCount -= count) == 0) items.erase(id);
  tellChanges(player, before);
  return Refusal::none;
}
