#include "state/insurance.h"

#include <algorithm>

#include "base/tables.h"
#include "practice/belongings.h"
#include "practice/player.h"
#include "practice/trade_quota.h"
#include "proto/equipment.pb.h"

namespace {

constexpr int ingots = 701002, fund = -1, quota = -2, firstQuota = 1280;

std::map<int, int>& insuranceOf(Player& player) { return player.character.grown["insurance"]; }

void tellInsurance(Player& player) {
  equipment::Insurance told;
  for (const auto& [position, insured] : insuranceOf(player))
    if (position >= 0 && insured) told.add_insured(position);
  told.set_totalpremium(insuranceOf(player)[fund]);
  told.set_tradelimit(insuranceOf(player)[quota]);
  told.add_droplog(
      "</F01,20,240-228-208-255,noneF/>在</F01,20,255-214-120-255,noneF/>未知暗殿"
      "</F01,20,240-228-208-255,noneF/>被击败，掉落</F01,20,214-120-255-255,noneF/>紫金项链");
  player.reply(told);
}

const Feature insurance{[](Player& player) {
  const auto kept = [&player]() -> std::map<int, int>& { return insuranceOf(player); };
  if (kept().empty()) kept() = {{fund, 60}, {quota, firstQuota}, {0, 1}};
  const auto tell = [&player] { tellInsurance(player); };
  tell();
  player.on<equipment::Insure>([kept, tell](const equipment::Insure& request) {
    if (request.position() < 0 || request.position() >= Insurance::kingPositions + 8) return Refusal::notPossible;
    int& insured = kept()[request.position()];
    insured = !insured;
    tell();
    return Refusal::none;
  });
  player.on<equipment::PayPremium>([&player, kept, tell](const equipment::PayPremium& request) {
    if (request.tier() < 1 || request.tier() > 3) return Refusal::notPossible;
    const int price = globalValue(140 + request.tier());
    if (kept()[quota] < price) return Refusal::notPossible;
    if (const Refusal refusal = charge(player, {{ingots, price}}); refusal != Refusal::none) return refusal;
    kept()[quota] -= price;
    kept()[fund] += price;
    tell();
    return Refusal::none;
  });
}};

}  // namespace

void gainTradeQuota(Player& player, std::int64_t ingots) {
  const std::int64_t most = mydb_vipconfig_tbl[player.hero.viplevel()]["交易额度上限"];
  int& has = insuranceOf(player)[quota];
  has = static_cast<int>(std::max<std::int64_t>(has, std::min(has + ingots, most)));
  tellInsurance(player);
}
