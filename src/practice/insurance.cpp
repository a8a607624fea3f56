/*
 * Protects worn equipment from being lost when the hero is slain. Outside castle maps, a death
 * picks one worn piece at random: if its position is insured and the fund covers its cost, the
 * fund pays, otherwise the piece drops. Premiums turn ingots into fund money, but no further than
 * the trade quota, which payments raise through gainTradeQuota(). One map of the character holds
 * the insured positions, the fund and the quota, and tellInsurance() sends it whole, with the log
 * of losses, after a change.
 */
#include "state/insurance.h"

#include <algorithm>

#include "base/globals.h"
#include "base/random.h"
#include "base/tables.h"
#include "base/text.h"
#include "practice/belongings.h"
#include "practice/kept.h"
#include "practice/money.h"
#include "practice/player.h"
#include "practice/recharges.h"
#include "practice/strikes.h"
#include "practice/trade_quota.h"
#include "practice/wars.h"
#include "proto/equipment.pb.h"
#include "state/chat.h"

namespace {

// Keys in the same map as the equipment positions. They are negative so that they can't meet a
// position, which is 0 or more; tellInsurance() relies on this to tell them apart.
constexpr int fund = -1, quota = -2, firstQuota = 1280;

std::map<int, int>& insuranceOf(Player& player) { return player.character.grown["insurance"]; }

std::string lineOf(std::string_view map, std::string_view killer, std::string_view outcome, std::string_view piece) {
  const auto in = [](std::string_view colour, std::string_view words) {
    return "</F01,20," + std::string(colour) + ",noneF/>" + std::string(words);
  };
  constexpr std::string_view plain = "240-228-208-255";
  return in(plain, "在") + in("255-214-120-255", map) + in(plain, "被" + std::string(killer) + "击败，" + std::string(outcome)) +
         in("214-120-255-255", piece);
}
struct Log {
  std::vector<std::string> lines = {};  // the latest first
};

void tellInsurance(Player& player) {
  equipment::Insurance told;
  for (const auto& [position, insured] : insuranceOf(player))
    if (position >= 0 && insured) told.add_insured(position);
  told.set_totalpremium(insuranceOf(player)[fund]);
  told.set_tradelimit(insuranceOf(player)[quota]);
  for (const std::string& line : remembered<Log>(player.character.id).lines) told.add_droplog(line);
  player.reply(told);
}

// The hero drops a worn piece of equipment, unless it is insured and the insurance fund can pay for it.
void losePiece(Player& player, std::string_view killer) {
  std::vector<ItemRecord> worn;
  for (const auto& [id, item] : player.character.items)
    if ((item.btLocation == LocationType::EQUIP || item.btLocation == LocationType::KINGCAST) && Insurance::costOf(item))
      worn.push_back(item);
  if (worn.empty()) return;
  // A copy, because the record in the bag map is erased below while the piece is still needed for
  // the drop and the log.
  ItemRecord piece = anyOf(worn);
  const int cost = static_cast<int>(*Insurance::costOf(piece));
  std::map<int, int>& kept = insuranceOf(player);
  // Both sets of equipment number their positions from their own start, so a king piece at
  // position 2 is looked up at kingPositions + 2.
  const int firstPosition = piece.btLocation == LocationType::KINGCAST ? Insurance::kingPositions : 0;
  const bool saved = kept[firstPosition + placeOf(piece.dwBaseID)->position] && kept[fund] >= cost;
  if (saved) {
    kept[fund] -= cost;
  } else {
    alter(player, [&piece](PracticeCharacter& character) { character.items.erase(piece.i64ItemID); });
    piece.btLocation = LocationType::BAG;  // where the piece goes if the hero picks it up
    heroDrops(piece);
  }
  std::vector<std::string>& lines = remembered<Log>(player.character.id).lines;
  const std::string_view map = mydb_mapinfo_tbl[player.at.mapId]["MapName"].text();
  lines.insert(lines.begin(), lineOf(map, killer, saved ? "投保资金保住了" : "掉落", itemName(piece)));
  tellInsurance(player);
  logic::ChatMessage told;
  told.set_btchattype(chatTypes::rightSys);  // the chat keeps it until the hero has revived
  told.set_szchatmsg(utf2asc(lines.front()));
  player.reply(told);
}

const Feature insurance{[](Player& player) {
  const auto kept = [&player]() -> std::map<int, int>& { return insuranceOf(player); };
  if (kept().empty()) kept() = fromBefore(player.character, std::map<int, int>{{fund, 60}, {quota, firstQuota}, {0, 1}});
  const auto tell = [&player] { tellInsurance(player); };
  if (std::vector<std::string>& lines = remembered<Log>(player.character.id).lines; lines.empty() && player.character.veteran)
    lines.push_back(lineOf("未知暗殿", "", "掉落", "紫金项链"));
  tell();
  player.listen(player.pays, [&player](const Payment& payment) { gainTradeQuota(player, ingotsFor(payment)); });
  player.listen(heroSlain, [&player](std::string_view killer) {
    // A siege takes the hero home at its end, before he could fetch what he has lost.
    if (!maps::isCastle(player.at.mapId)) losePiece(player, killer);
  });
  player.on<equipment::Insure>([kept, tell](const equipment::Insure& request) {
    // The lower bound also keeps a request from toggling the fund or the quota, which lie at -1
    // and -2.
    if (request.position() < 0 || request.position() >= Insurance::kingPositions + 8) return Refusal::notPossible;
    int& insured = kept()[request.position()];
    insured = !insured;
    tell();
    return Refusal::none;
  });
  player.on<equipment::PayPremium>([&player, kept, tell](const equipment::PayPremium& request) {
    if (request.tier() < 1 || request.tier() > 3) return Refusal::notPossible;
    const int price = globalValue(premiums[request.tier() - 1]);
    // Checked before the charge, so that a premium beyond the quota costs nothing. A premium of
    // 100 takes a quota of 1280 to 1180 and a fund of 60 to 160.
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
  // The limit of the VIP level stops the gain but never lowers what is there. With a limit of
  // 1000, 900 + 300 becomes 1000, while a quota of 1280 stays at 1280.
  has = static_cast<int>(std::max<std::int64_t>(has, std::min(has + ingots, most)));
  tellInsurance(player);
}
