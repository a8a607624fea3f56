// Automatic decomposition of weak equipment in the bag.
#include <map>

#include "base/local_data.h"
#include "base/page.h"
#include "base/per_login.h"
#include "base/tables.h"
#include "screens/forge.h"
#include "state/decomposition.h"
#include "state/stalls.h"
#include "world/roles.h"

namespace {

constexpr char choice[] = "autoDecompose";  // the name of the setting that stores the level
constexpr std::size_t atOnce = 8;

constexpr double rest = 60;  // seconds until a refused piece is tried again

struct Work {
  std::map<std::int64_t, double> asked;  // run time of the last request, by piece
  Timer next;
};
PerLogin<Work> work;

bool isForTaking(const ItemRecord& item) {
  const auto asked = work->asked.find(item.i64ItemID);
  return !CheckISGodWeapon(item) && !isRareToDecompose(item) &&
         (asked == work->asked.end() || runTime() - asked->second >= rest) &&
         mydb_item_equip_tbl[item.dwBaseID]["需求等级|nNeedLev"] <= getAutoDecomposeStatus();
}

// Decomposes a few pieces, unless a screen is open on which the player may be choosing among them.
void takeSome() {
  for (const char* screen : {"BagAll", "BaitanMain", "ChangeEquipBag", "ComposeNewItem", "DecomposeMain", "ExtremeRefine_Main",
                             "GoldWeapon", "GuildRepository", "Seting_Main", "WareHouse"})
    if (const SlotBase* open = findScreen(screen); open && *open) return;
  Items items = autoGetDecomposeEquip(DecomposeKind::equipment);
  for (const StallGoods& good : stallGoods())  // goods of a closed stall, which the player will offer again
    std::erase_if(items, [&](const ItemRecord& item) { return item.i64ItemID == good.item.i64ItemID; });
  std::erase_if(items, [](const ItemRecord& item) { return !isForTaking(item); });
  if (items.size() > atOnce) items.resize(atOnce);
  for (const ItemRecord& item : items) work->asked[item.i64ItemID] = runTime();
  decompose(items);
}

void begin() {
  work->next = {};
  if (getAutoDecomposeStatus() && PlayerPool.getHero()) work->next = ::every(1, takeSome);
}
const Listening entering = heroChanged.listen([] {
  if (!work->next.running()) begin();
});

}  // namespace

void setAutoDecompose(int level) {
  Save_Local_Data(1, choice, std::to_string(level));
  begin();
}
int getAutoDecomposeStatus() { return Cell(Load_Local_Data(1, choice)); }
