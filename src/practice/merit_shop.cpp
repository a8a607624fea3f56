#include "state/merit_shop.h"

#include "practice/belongings.h"
#include "practice/player.h"
#include "proto/equipment.pb.h"
#include "state/resources.h"

namespace {

const Feature meritShop{[](Player& player) {
  player.on<equipment::BuyForMerit>([&player](const equipment::BuyForMerit& request) {
    const TableRow goods = mydb_zhenbaoge_tbl[request.goodsid()];
    int& bought = player.character.grown["merit shop"][request.goodsid()];
    const int limit = goods["兑换限制|daycount"], count = request.count();
    constexpr int atOnce = 999;
    if (!goods || count < 1 || count > atOnce || (limit > 0 && bought + count > limit)) return;
    if (!spend(player, {{GRT_MERIT, count * static_cast<int>(goods["消耗量|costjf"])}})) return;
    reward(player, {{request.goodsid(), count * static_cast<int>(goods["兑换个数|daytime"])}});
    player.character.grown["merit shop"][request.goodsid()] += count;
    equipment::BoughtForMerit told;
    (*told.mutable_today())[request.goodsid()] = player.character.grown["merit shop"][request.goodsid()];
    player.reply(told);
  });
}};

}  // namespace
