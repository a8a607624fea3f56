// What a new character of the practice world begins with.
#include <set>

#include "base/classes.h"
#include "practice/belongings.h"
#include "practice/growing.h"
#include "practice/player.h"
#include "state/skills.h"

namespace {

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

// Weapons and clothes of one class stand a hundred rows behind those of the class before, a king's pieces side by side.
int forClass(int item, int job) {
  constexpr int classes = 3, firstOfKings = 803220, behindThem = 803244;
  if (item >= firstOfKings && item < behindThem) {
    const int ownClass = (item - firstOfKings) % classes;
    return item - ownClass + (ownClass + job) % classes;
  }
  return item >= 901000 && item < 903000 ? item + 100 * job : item;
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

static void beginAtTheBottom(PracticeCharacter& character) {
  character.level = 1;
  character.vip = character.pkValue = character.badges = character.dragonVeins = 0;
  character.experience = character.gold = character.ingots = character.stallIncome = character.bead = 0;
  character.abyssFloors = character.towerFloors = character.towerTop = 0;
  character.resources.clear();
  const int first = skillsOf(character.job).front();
  character.skills = {{first, 1}};
  character.skillSlots = {{attackSlot, first}};
  character.automatic = {{first, skill_table_index(first, 1)["自动释放"]}};
  for (const int piece : {901001, 902001}) {
    give(character, {forClass(piece, character.job)});
    character.items.rbegin()->second.btLocation = LocationType::EQUIP;
  }
  give(character, {702001, 10});
}

void equipNewCharacter(PracticeCharacter& character) {
  if (character.lastItem > 0) return;
  if (!character.veteran) return beginAtTheBottom(character);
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
