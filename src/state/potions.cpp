/*
 * Twice a second, compares the hero's life and mana with fixed shares of their maximum and uses a
 * fitting potion from the bag. Entering the world loads the player's choices and starts that
 * timer, while choosePotion() changes the choice in memory and on the device together. Two pauses
 * hold a potion back: one for each kind, noted here, and the common rest of quick potions, which
 * begins with itemUsed.
 */
#include "state/potions.h"

#include <algorithm>
#include <optional>

#include "base/local_data.h"
#include "base/request_end.h"
#include "state/at_hand.h"
#include "state/gains.h"
#include "state/items.h"
#include "state/session.h"
#include "world/roles.h"

namespace {

const Table mydb_medicine_tbl{"medicine"};

constexpr const char* keys[] = {"dwSlowAddHpId", "dwSlowAddMpId", "dwInstantAddHpId", "dwInstantAddMpId"};
bool isInstant(PotionKind kind) { return kind == instantLife || kind == instantMana; }
bool isForMana(PotionKind kind) { return kind == slowMana || kind == instantMana; }
// Needs a hero in the world, since his level is read without a check. drinkIfNeeded() makes sure
// of him before it asks for a potion.
bool levelAllows(int baseId) { return mydb_medicine_tbl[baseId]["使用等级|Usegrade"] <= PlayerPool.getHero()->dwLevel; }

struct Drinking {
  // A stored 0 is a choice as well, namely none, and keeps firstChoice() out of it.
  std::array<std::optional<int>, potionKinds.size()> chosen;  // empty: the player hasn't chosen
  std::array<double, potionKinds.size()> drunkAt{};
  Timer watching;
};
PerLogin<Drinking> drinking;

// Until the player has chosen, the hero drinks the best slow potion in his bag, but no instant one, since those cost ingots.
int firstChoice(PotionKind kind) {
  if (isInstant(kind)) return 0;
  const auto quality = [](int baseId) -> int { return mydb_item_base_tbl[baseId]["道具阶数|nQuality"]; };
  int best = 0;
  // The comparison is strict, so of several potions with equal quality the first in the bag wins.
  // If none fits, the result stays 0.
  for (const ItemRecord& item : PackageInfo.getBagList())
    if (canDrink(item) && servesAs(kind, item.dwBaseID) && (!best || quality(item.dwBaseID) > quality(best)))
      best = item.dwBaseID;
  return best;
}

// Slow potions keep the hero in good health, instant ones save his life.
void drinkIfNeeded() {
  constexpr double slowAt = 0.8, instantAt = 0.5, least = 3;  // shares of full life or mana; least seconds between two potions
  const RoleRef<HeroRecord> hero = PlayerPool.getHero();
  if (!hero || !hero->alive()) return;
  for (const PotionKind kind : potionKinds) {
    const int chosen = chosenPotion(kind);
    const double now = isForMana(kind) ? hero->nNowMp : hero->nNowHp, most = isForMana(kind) ? hero->dwMaxMP : hero->dwMaxHP;
    // Of 1000 life, a slow potion is due below 800 and an instant one below 500; at exactly 800
    // nothing happens.
    if (!chosen || now >= most * (isInstant(kind) ? instantAt : slowAt)) continue;
    if (isQuickPotion(chosen) && quickPotionRest->left() > 0) continue;
    double& drunkAt = drinking->drunkAt[kind - 1];
    // The table counts in milliseconds: 5000 makes the hero wait 5 seconds, while 1000 is raised
    // to the least pause of 3.
    if (runTime() - drunkAt < std::max(least, mydb_item_base_tbl[chosen]["物品CD|dwItemCD"] / 1000.)) continue;
    for (const ItemRecord& item : PackageInfo.getBagList()) {
      if (item.dwBaseID != chosen || !canDrink(item)) continue;
      PackageInfo.useItem(item.i64ItemID).byItself();
      // Noted with the request rather than with its success, so that the next check, half a second
      // later, doesn't use another one.
      drunkAt = runTime();
      break;
    }
  }
}

const Listening entered = worldEntered.listen([] {
  for (const PotionKind kind : potionKinds)
    if (const std::string kept = Load_Local_Data(1, keys[kind - 1]); !kept.empty())
      drinking->chosen[kind - 1] = int(Cell(kept.c_str()));
  // A time far in the past lets the first potion be drunk at once. With 0, it would have to wait
  // until the run time itself exceeds the pause.
  drinking->drunkAt.fill(-1e9);
  drinking->watching = every(0.5, drinkIfNeeded);
});
const Listening drunk = itemUsed.listen([](int item) {
  const double pause = isQuickPotion(item) ? mydb_item_base_tbl[item]["物品CD|dwItemCD"] / 1000. : 0;
  // A rest is only ever prolonged: with 4 seconds left, a pause of 10 replaces it and one of 3
  // doesn't. Other items have a pause of 0, which can overwrite only a rest that is already over.
  if (pause > quickPotionRest->left()) *quickPotionRest = {runTime() + pause, pause};
});

}  // namespace

int chosenPotion(PotionKind kind) {
  const std::optional<int> chosen = drinking->chosen[kind - 1];
  return chosen ? *chosen : firstChoice(kind);
}
void choosePotion(PotionKind kind, int baseId) {
  drinking->chosen[kind - 1] = baseId;
  Save_Local_Data(1, keys[kind - 1], std::to_string(baseId));
}

bool servesAs(PotionKind kind, int baseId) {
  constexpr int slow = 1, instant = 3;
  const TableRow row = mydb_medicine_tbl[baseId];
  // Types repeat in threes, so 4 counts as 1. Below, only the opposite resource is ruled out, and
  // a potion for both serves life as well as mana.
  const int restores = row["属性类型|nAttrType"] % 3;  // 1 life, 2 mana, 0 both
  return itemType(baseId) == ITEM_TYPE_DRUG && row["恢复类型|nRecoType"] == (isInstant(kind) ? instant : slow) &&
         restores != (isForMana(kind) ? 1 : 2) && levelAllows(baseId);
}
bool isQuickPotion(int baseId) { return mydb_item_base_tbl[baseId]["快捷药物"] == 1; }
bool canDrink(const ItemRecord& item) { return isAtHand(item) && levelAllows(item.dwBaseID); }
