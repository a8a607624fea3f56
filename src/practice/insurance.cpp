#include "state/insurance.h"

#include "base/tables.h"
#include "practice/belongings.h"
#include "practice/player.h"
#include "proto/equipment.pb.h"

namespace {

constexpr int ingots = 701002, fund = -1, quota = -2, firstQuota = 1280;

const Feature insurance{[](Player& player) {
  const auto kept = [&player]() -> std::map<int, int>& { return player.character.grown["insurance"]; };
  if (kept().empty()) kept() = {{fund, 60}, {quota, firstQuota}, {0, 1}};
  const auto tell = [&player, kept] {
    equipment::Insurance told;
    for (const auto& [position, insured] : kept())
      if (position >= 0 && insured) told.add_insured(position);
    told.set_totalpremium(kept()[fund]);
    told.set_tradelimit(kept()[quota]);
    told.add_droplog(
        "</F01,20,240-228-208-255,noneF/>在</F01,20,255-214-120-255,noneF/>未知暗殿"
        "</F01,20,240-228-208-255,noneF/>被击败，掉落</F01,20,214-120-255-255,noneF/>紫金项链");
    player.reply(told);
  };
  tell();
  player.on<equipment::Insure>([kept, tell](const equipment::Insure& request) {
    if (request.position() < 0 || request.position() >= Insurance::kingPositions + 8) return;
    int& insured = kept()[request.position()];
    insured = !insured;
    tell();
  });
  player.on<equipment::PayPremium>([&player, kept, tell](const equipment::PayPremium& request) {
    if (request.tier() < 1 || request.tier() > 3) return;
    const int price = globalValue(140 + request.tier());
    if (kept()[quota] < price || !spend(player, {{ingots, price}})) return;
    kept()[quota] -= price;
    kept()[fund] += price;
    tell();
  });
}};

}  // namespace
