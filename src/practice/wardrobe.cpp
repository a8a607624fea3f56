#include "state/wardrobe.h"

#include "practice/player.h"
#include "proto/pet.pb.h"

namespace {

const Feature wardrobe{[](Player& player) {
  std::map<int, int>& looks = player.character.grown["wardrobe"];
  if (looks.empty()) looks = {{704001, 2}, {704002, 1}, {704101, 1}, {704201, 1}, {704301, 0}};
  about_pet_pb::Wardrobe told;
  told.mutable_looks()->insert(looks.begin(), looks.end());
  told.set_shenwushowgold(1);
  player.reply(told);

  std::map<int, int>& worn = player.character.grown["looks worn"];  // by slot
  const auto wear = [&player, &worn](int slot, int look) {
    worn[slot] = look;
    logic::HeroRecord hero;
    (*hero.mutable_yigui())[slot] = look;
    player.hero.MergeFrom(hero);
    player.reply(hero);
  };
  player.every(0.1, [&worn, wear] {  // once the client knows its hero
    for (const auto& [slot, look] : std::map(worn)) wear(slot, look);
    return false;
  });
  player.on<about_pet_pb::ShowLook>([&player, wear](const about_pet_pb::ShowLook& request) {
    const TableRow look = yigui_tbl_index(request.baseid());
    if (!look || !player.character.grown["wardrobe"][request.baseid()]) return Refusal::notPossible;
    const auto shown = player.hero.yigui().find(slotOf(look));
    const bool takesOff = shown != player.hero.yigui().end() && shown->second == look.key();
    wear(slotOf(look), takesOff ? 0 : int(look.key()));
    return Refusal::none;
  });
  player.on<about_pet_pb::SwitchLook>([&player, wear](const about_pet_pb::SwitchLook& request) {
    const TableRow source = yigui_tbl_index(request.nsrcbaseid());
    if (!source || source["分类"] != request.ntype()) return;
    if (request.ntarbaseid() == 0) return wear(slotOf(source), source.key());
    for (const TableRow row : mydb_wanxiangwuxing_tbl)
      if (row["道具id"] == request.ntarbaseid() && row["职业"] == player.character.job)
        wear(slotOf(source), row[player.character.sex == 1 ? "男性外观" : "女性外观"]);
  });
}};

}  // namespace
