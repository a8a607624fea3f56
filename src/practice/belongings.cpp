/*
 * Changes the hero's money, resources, items and level, and tells the client the difference. Most
 * changes take one path: the character is copied into Holdings, give() and take() work on the
 * character directly, and tellChanges() compares it with the copy. trade() and charge() can also
 * put the copy back, so that a refusal leaves these belongings as they were. On their own, give()
 * and take() neither look for room in the bag nor tell the client, so they need one of the
 * wrapping functions around them.
 */
#include "practice/belongings.h"

#include <algorithm>

#include "base/tables.h"
#include "practice/deeds.h"
#include "practice/god_suits.h"
#include "practice/growing.h"
#include "practice/money.h"
#include "practice/player.h"
#include "practice/recharges.h"
#include "practice/refusals.h"
#include "practice/strength.h"
#include "proto/equipment.pb.h"
#include "state/amounts.h"
#include "state/cultivation.h"
#include "state/god_weapons.h"
#include "state/inscriptions.h"
#include "state/known_items.h"
#include "state/talents.h"

namespace {

void tellResources(Player& player) {
  equipment::Resources told;
  for (const auto& [item, amount] : player.character.resources) (*told.mutable_held())[item] = amount;
  player.reply(told);
}

// Returns whether the hero reaches the next level. Some levels also need an unlocked page of inscriptions.
bool rises(const PracticeCharacter& character) {
  // Where no experience is wanted, the hero stays at this level. Without this test, learn() would
  // subtract nothing and raise the hero for free.
  const std::int64_t wanted = experienceWanted(character);
  if (wanted <= 0 || character.experience < wanted) return false;
  const TableRow next = exp_table_index(character.level + 1, character.job);
  const std::vector<TableRow> slots = slotsOf(next["自动升级所需解锁铭文页"]);
  const Levels& unlocked = levelsIn(character, "inscriptions");
  // An empty list of slots passes, so levels that need no page depend on experience alone. A
  // missing row for the next level ends the rise.
  return next && std::ranges::all_of(slots, [&](const TableRow& slot) { return unlocked.contains(slot.key()); });
}

// One gift can bring several levels. With 100 wanted for the first and 150 for the second, 270
// leave 170 and then 20. The price is subtracted before the level goes up, since
// experienceWanted() depends on the level.
void learn(PracticeCharacter& character, std::int64_t more) {
  character.experience = sumOf(character.experience, more);
  while (rises(character)) {
    character.experience -= experienceWanted(character);
    ++character.level;
  }
}

// What a trade can change. Only this can be put back, since features hold references to their own records in the character.
struct Holdings {
  // Copies by value, so later changes to the character don't reach the snapshot. A field that
  // trades are to undo must be listed here and in putBack(), or a refusal would leave it changed.
  explicit Holdings(const PracticeCharacter& of)
      : level(of.level),
        lastItem(of.lastItem),
        experience(of.experience),
        gold(of.gold),
        ingots(of.ingots),
        items(of.items),
        sold(of.sold),
        resources(of.resources),
        slots(of.slots),
        godSuits(of.godSuits) {}

  // Replaces whole maps, so don't keep references to single items or resources across this call.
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
    to.godSuits = godSuits;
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
  decltype(PracticeCharacter::godSuits) godSuits;
};

// Returns which place can't hold what has been added to it.
Refusal overfull(PracticeCharacter& character, const Holdings& before) {
  for (const auto& [kind, place, full] :
       {std::tuple(1, LocationType::BAG, Refusal::bagFull), {2, LocationType::WAREHOUSE, Refusal::warehouseFull}}) {
    const std::int64_t now = Holdings::countIn(character.items, place);
    // Counts stacks, not pieces, and refuses only if their number has grown. A bag with 45 slots
    // that already holds 47 stacks can therefore still lose one or swap one for another.
    if (now > character.slots[kind] && now > before.in(place)) return full;
  }
  return Refusal::none;
}

// Works only from the difference between the snapshot and the character, so the snapshot must be
// older than the first change.
void tellChanges(Player& player, const Holdings& before) {
  const PracticeCharacter& character = player.character;
  equipment::Items changed;
  for (const auto& [id, item] : character.items)
    if (const auto was = before.items.find(id); was == before.items.end() || was->second != item)
      *changed.add_items() = itemMessage(item);
  // An item that is gone has no record left to describe, so its message carries nothing but the
  // id.
  for (const auto& [id, item] : before.items)
    if (!character.items.contains(id)) changed.add_items()->set_i64itemid(id);
  player.reply(changed);

  if (character.godSuits != before.godSuits) tellSuits(player);
  if (character.resources != before.resources) tellResources(player);
  // What has been added since the snapshot; negative if the hero has spent some. A resource
  // without an earlier entry counts as 0.
  const auto gained = [&](int resource) {
    const auto had = before.resources.find(resource);
    return held(character, resource) - (had == before.resources.end() ? 0 : had->second);
  };
  countEarned(player, officialRank, historyPoints, gained(GRT_MERIT));
  countEarned(player, godWeapon, pointsEarned, gained(GRT_TALENTPOINT));

  logic::HeroRecord hero;
  hero.set_dwgold(character.gold);
  hero.set_dwzhugold(character.ingots);
  hero.set_pkvalue(character.pkValue);
  // Has to come before life and mana are set, as they need the new maximums in this record, and
  // before player.alters(), while player.hero still has the old ones.
  renewStrength(player, hero);
  // With 700 of 1000 life, a new maximum of 1200 gives 900. If the maximum falls to 200 instead,
  // the sum is -100 and becomes 1, so taking off equipment can't kill. A hero without life is left
  // out, so a new maximum revives nobody.
  if (const int life = player.hero.nnowhp(); life > 0)  // the hero still lacks as much life as before
    hero.set_nnowhp(std::clamp(life + hero.dwmaxhp() - player.hero.dwmaxhp(), 1, hero.dwmaxhp()));
  if (const int more = hero.dwmaxmp() - player.hero.dwmaxmp())
    hero.set_nnowmp(std::clamp(player.hero.nnowmp() + more, 0, hero.dwmaxmp()));
  hero.set_dwlevel(character.level);
  hero.set_i64nowexp(character.experience);
  hero.set_i64maxexp(experienceWanted(character));
  tellFollower(character, hero);
  player.alters(hero);

  // Only the net loss counts: paying 100 ingots and getting 30 back within one change is 70 spent.
  // The day's sum is raised before the signal, so that listeners find it up to date.
  if (const std::int64_t spent = before.ingots - character.ingots; spent > 0) {
    spentToday(player.character) += static_cast<int>(spent);
    player.spends();
  }
  if (const std::int64_t spent = before.gold - character.gold; spent > 0)
    goldSpentToday(player.character) = countOf(sumOf(goldSpentToday(player.character), spent));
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
  // Of this array, only the entry with the time of expiry is told.
  told.add_dwluadata(item.dwLuaData[1]);
  told.set_onstall(item.onStall);
  return told;
}

bool isOver(const ItemRecord& item) { return expires(item) && item.dwLuaData[1] < systemTime(); }
bool canBeSpent(const ItemRecord& item) { return item.btLocation == LocationType::BAG && !item.onStall && !isOver(item); }

Refusal shortOf(int item) {
  return item == gold                   ? Refusal::goldShort
         : item == ingots               ? Refusal::ingotsShort
         : item == items::huntingPoints ? Refusal::pointsShort
                                        : Refusal::itemsShort;
}

// The stack is a copy, and its count serves as what is still left to hand out. Room isn't checked
// here: overfull() does that afterwards for trade() and charge().
void give(PracticeCharacter& character, Stack stack) {
  if (stack.item == gold) character.gold = sumOf(character.gold, stack.count);
  if (stack.item == ingots) character.ingots = sumOf(character.ingots, stack.count);
  if (stack.item == experience) learn(character, stack.count);
  if (stack.item == gold || stack.item == ingots || stack.item == experience) return;
  if (itemType(stack.item) == ITEM_TYPE_RESOURCE) {
    character.resources[stack.item] = sumOf(character.resources[stack.item], stack.count);
    return;
  }
  if (itemType(stack.item) == ITEM_TYPE_SUIT) {
    constexpr int atOnce = 200;
    for (int i = 0; i < std::min<std::int64_t>(stack.count, atOnce); ++i) giveSuit(character, stack.item);
    return;
  }
  const TableRow row = mydb_item_base_tbl[stack.item];
  // At least 1, because a limit of 0 would let no stack take anything, and the loop below would
  // add empty stacks until its own limit.
  const int most = std::max<int>(1, row["最大叠加数量|dwMaxCount"]);
  const std::int64_t lasts = row["限定时长|dwUseLength"];
  for (auto& [id, item] : character.items) {
    // Items that expire don't join older stacks, since a stack has a single time of expiry.
    if (item.dwBaseID != stack.item || lasts != ItemRecord::never) continue;
    if (item.btLocation != LocationType::BAG || item.onStall) continue;
    const int added = static_cast<int>(std::min<std::int64_t>(stack.count, most - item.dwCount));
    item.dwCount += added;
    stack.count -= added;
  }
  constexpr int bagFull = 200;  // the most new stacks at once; a mistyped count would make a message that is too large
  // With a limit of 99 and 90 already in the bag, 250 more fill that stack with 9 and then make
  // stacks of 99, 99 and 43. The last step takes the count below zero, which ends the loop.
  for (int stacks = 0; stack.count > 0 && stacks < bagFull; ++stacks, stack.count -= most) {
    // The counter is part of Holdings, so the ids of a refused trade are handed out again.
    const std::int64_t id = character.id * 100'000 + ++character.lastItem;
    ItemRecord& item = character.items[id] = {.i64ItemID = id, .dwBaseID = stack.item};
    item.dwCount = static_cast<int>(std::min<std::int64_t>(stack.count, most));
    if (lasts != ItemRecord::never) item.dwLuaData[1] = static_cast<std::int64_t>(systemTime()) + lasts;
  }
}

void givePiece(PracticeCharacter& character, ItemRecord piece) {
  // Anything but equipment is given by kind and number, so it joins the stacks in the bag and
  // loses what else its record says.
  if (!mydb_item_equip_tbl.has(piece.dwBaseID)) return give(character, {piece.dwBaseID, piece.dwCount});
  // The piece gets an id of this character's own. Its other fields stay, including its place,
  // which the caller must have set.
  piece.i64ItemID = character.id * 100'000 + ++character.lastItem;
  character.items[piece.i64ItemID] = piece;
}

std::int64_t held(const PracticeCharacter& character, int item) {
  if (item == gold) return character.gold;
  if (item == ingots) return character.ingots;
  if (item == experience) return character.experience;
  if (const auto found = character.resources.find(item); found != character.resources.end()) return found->second;
  std::int64_t count = 0;
  // Uses the same test as take(), so that an amount found here can also be taken.
  for (const auto& [id, stack] : character.items)
    if (stack.dwBaseID == item && canBeSpent(stack)) count += stack.dwCount;
  return count;
}

bool take(PracticeCharacter& character, Stack stack) {
  // Subtracts first and then looks, so a purse that had too little stays below zero until the
  // caller puts the snapshot back.
  const auto from = [&stack](std::int64_t& purse) { return (purse -= stack.count) >= 0; };
  if (stack.item == gold) return from(character.gold);
  if (stack.item == ingots) return from(character.ingots);
  if (stack.item == experience) return from(character.experience);
  if (itemType(stack.item) == ITEM_TYPE_RESOURCE) return from(character.resources[stack.item]);
  // Goes through the stacks in the order of their ids: 30 out of stacks of 20 and 50 empty the
  // first and leave 40 in the second.
  for (auto& [id, item] : character.items) {
    if (item.dwBaseID != stack.item || !canBeSpent(item)) continue;
    const int taken = static_cast<int>(std::min<std::int64_t>(stack.count, item.dwCount));
    stack.count -= taken;
    item.dwCount -= taken;
  }
  // Empty stacks go only now, since erasing one inside the loop would break its iterator.
  std::erase_if(character.items, [](const auto& entry) { return entry.second.dwCount == 0; });
  return stack.count == 0;
}

// Has no way to refuse: what is given here stays even if it overfills the bag.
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
  // Room is judged after the whole act, so what it takes away makes place for what it brings. The
  // client hears of the result only once it stands.
  if (refusal == Refusal::none) refusal = overfull(character, before);
  if (refusal == Refusal::none) tellChanges(player, before);
  else before.putBack(character);
  return refusal;
}
void reward(Player& player, const std::vector<Stack>& stacks) {
  alter(player, [&stacks](PracticeCharacter& character) {
    for (const Stack& stack : stacks) give(character, stack);
  });
}

Refusal charge(Player& player, const std::vector<Stack>& stacks, std::int64_t money, const std::vector<Stack>& brings) {
  PracticeCharacter& character = player.character;
  // Adds up the price by item before anything is compared. Two stacks of 3 of the same item would
  // each pass with 5 held, but together they need 6.
  std::map<int, std::int64_t> price{{gold, money}};
  for (const Stack& stack : stacks) price[stack.item] += stack.count;
  for (const auto& [item, count] : price)
    if (count > 0 && held(character, item) < count) return shortOf(item);
  const Holdings before(character);
  const auto pay = [&] {
    character.gold -= money;
    for (const Stack& stack : stacks) take(character, stack);
  };
  // A rehearsal: pays, adds what the player is to get, looks for room, and puts everything back
  // either way. Paying comes first because used up stacks free their slots. The goods themselves
  // are left for the caller to give.
  if (!brings.empty()) {
    pay();
    for (const Stack& stack : brings) give(character, stack);
    const Refusal refusal = overfull(character, before);
    before.putBack(character);
    if (refusal != Refusal::none) return refusal;
  }
  pay();
  // Deeds aren't part of Holdings, so they may be counted only after the rehearsal, when nothing
  // can be refused any more.
  for (const Stack& stack : stacks)
    if (itemType(stack.item) != ITEM_TYPE_RESOURCE) doesDeed(character, itemName(stack.item), stack.count);
  tellChanges(player, before);
  return Refusal::none;
}

Refusal chargePieces(Player& player, const std::vector<std::int64_t>& pieces) {
  std::map<std::int64_t, ItemRecord>& items = player.character.items;
  std::map<std::int64_t, int> wanted;
  // An id that is named twice asks for two pieces of that stack.
  for (const std::int64_t id : pieces) ++wanted[id];
  // Checks all the stacks before the first one shrinks, so a refusal needs no undoing.
  for (const auto& [id, count] : wanted)
    if (const auto found = items.find(id); found == items.end() || found->second.btLocation != LocationType::BAG ||
                                           found->second.onStall || found->second.dwCount < count)
      return Refusal::itemsShort;
  const Holdings before(player.character);
  for (const auto& [id, count] : wanted)
    if ((items[id].dwCount -= count) == 0) items.erase(id);
  tellChanges(player, before);
  return Refusal::none;
}

bool spend(Player& player, const std::vector<Stack>& stacks, std::int64_t money) {
  // refuse() returns true when it has shown a reason, hence the negation.
  return !refuse(player, charge(player, stacks, money));
}

bool refuse(Player& player, Refusal refusal) {
  if (refusal == Refusal::none) return false;
  equipment::Refused refused;
  refused.set_message(static_cast<int>(refusal));
  player.reply(refused);
  return true;
}

// The snapshot is taken at this moment, so no item or spending shows up as changed, and what
// remains is the newly computed strength.
void tellStrength(Player& player) { tellChanges(player, Holdings(player.character)); }

void tellFollower(const PracticeCharacter& character, logic::HeroRecord& hero) {
  for (const EquipPos position : {EQUIP_POS_SPERING, EQUIP_POS_GOD}) {
    int& picture = (*hero.mutable_follower())[position];
    // Set to 0 first, so that a position without equipment clears the picture that the client had.
    picture = 0;
    for (const auto& [id, item] : character.items)
      if (const auto place = placeOf(item.dwBaseID);
          item.btLocation == LocationType::EQUIP && place && place->position == position)
        picture = mydb_shenbingtujian_tbl[item.dwBaseID]["宝物动态模型ID"];
  }
}

void tellBelongings(Player& player) {
  player.drinks(0);
  equipment::Items items;
  // Marks the list as complete, whereas tellChanges() sends only differences.
  items.set_all(true);
  for (const auto& [id, item] : player.character.items) *items.add_items() = itemMessage(item);
  player.reply(items);
  tellResources(player);
}
