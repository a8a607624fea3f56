/*
 * Stores which looks the hero owns and wears, and tells the client how each slot appears. The
 * owned looks are sent at the start. Later requests put a look on, take it off or give it the
 * appearance of another item. They change the saved maps of worn and switched looks, and then one
 * shared function sends the resulting state to both the wardrobe and the hero's record.
 */
#include "state/wardrobe.h"

#include "practice/player.h"
#include "proto/pet.pb.h"
#include "state/known_items.h"

namespace {

const Feature wardrobe{[](Player& player) {
  // Maps an item to a number, where 0 means that the hero doesn't own the look: ShowLook refuses
  // it like a missing entry.
  std::map<int, int>& looks = player.character.grown["wardrobe"];
  if (looks.empty() && player.character.veteran)
    looks = {{items::azureDragonRobe, 2}, {items::phoenixDress, 1}, {704101, 1}, {704201, 1}, {704301, 0}};
  about_pet_pb::Wardrobe told;
  told.mutable_looks()->insert(looks.begin(), looks.end());
  told.set_shenwushowgold(1);
  player.reply(told);

  std::map<int, int>& worn = player.character.grown["wardrobe worn"];          // the item of each slot
  std::map<int, int>& switched = player.character.grown["wardrobe switched"];  // by item: the look chosen for it
  const auto tell = [&player, &worn, &switched] {
    about_pet_pb::Wardrobe wears;
    logic::HeroRecord hero;
    for (const auto& [slot, item] : worn) {
      (*wears.mutable_worn())[slot] = item;
      const auto instead = switched.find(item);
      // An empty slot, whose item is 0, shows look 0. Otherwise the look is the key of the item's
      // row, unless another was chosen for the item.
      const int own = item ? int(yigui_tbl_index(item).key()) : 0;
      (*hero.mutable_yigui())[slot] = instead == switched.end() ? own : instead->second;
    }
    player.reply(wears);
    player.alters(hero);
  };
  player.every(0.1, [tell] {  // once the client knows its hero
    tell();
    return false;
  });
  player.on<about_pet_pb::ShowLook>([&looks, &worn, tell](const about_pet_pb::ShowLook& request) {
    const TableRow look = yigui_tbl_index(request.baseid());
    const auto owned = looks.find(request.baseid());
    if (!look || owned == looks.end() || owned->second == 0) return Refusal::notPossible;
    // A slot that is taken off stays in the map with 0, so tell() still reports it as empty.
    worn[slotOf(look)] = request.takesoff() ? 0 : request.baseid();
    tell();
    return Refusal::none;
  });
  player.on<about_pet_pb::SwitchLook>([&player, &worn, &switched, tell](const about_pet_pb::SwitchLook& request) {
    const TableRow source = yigui_tbl_index(request.nsrcbaseid());
    if (!source || source["分类"] != request.ntype()) return Refusal::notPossible;
    if (mydb_item_equip_tbl[request.ntarbaseid()]["需求等级|nNeedLev"] > player.character.level) return Refusal::levelTooLow;
    // Target 0 gives the item its own look back.
    if (request.ntarbaseid() == 0) switched.erase(request.nsrcbaseid());
    // The appearance depends on the target item, the hero's class and sex. If no row fits, the
    // earlier choice stays.
    for (const TableRow row : mydb_wanxiangwuxing_tbl)
      if (row["道具id"] == request.ntarbaseid() && row["职业"] == player.character.job)
        switched[request.nsrcbaseid()] = row[player.character.sex == 1 ? "男性外观" : "女性外观"];
    // Switching a look also puts it on.
    worn[slotOf(source)] = request.nsrcbaseid();
    tell();
    return Refusal::none;
  });
}};

}  // namespace
