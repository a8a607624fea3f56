// Mounts, fight souls, fashion and partners of the characters.
#include "state/companions.h"

#include "base/server_clock.h"
#include "base/tables.h"
#include "practice/belongings.h"
#include "practice/growing.h"
#include "practice/levels.h"
#include "practice/today.h"
#include "proto/dungeons.pb.h"
#include "proto/equipment.pb.h"
#include "proto/logic.pb.h"
#include "proto/shop.pb.h"
#include "state/shop.h"
#include "state/wardrobe.h"

namespace {

// The partner's next level either has a price, or is reached by attempts.
void growPartner(Player& player, const equipment::GrowPartner& request) {
  const TableRow next = partner.rules.row(0, levelIn(player.character, partner) + 1);
  const bool breaksThrough{next["突破消耗"]};
  tellGrown(player, partner,
            breaksThrough != request.breaksthrough() ? Refusal::notPossible
            : breaksThrough                          ? raise(player, partner, 0)
                                                     : attempt(player, partner));
}

// Takes a step towards the next level of the hero's fashion. The hero then wears the fashion of the present level.
void growFashion(Player& player, const dungeons::GrowFashion& request) {
  std::map<int, int>& levels = levelsOf(player, fashion);
  const bool breaksThrough = fashion.breaksThrough(levels);
  // The more blessing there is, the likelier an attempt fills the whole bar.
  const int bar = fashion.rules.row(0, levels[0] + 1)["进度条总值"];
  const int times = randomNumber(0, 10 * bar) < levels[gathered] ? bar : 1;
  const Refusal refusal = levels[0] <= 1 || breaksThrough != request.breaksthrough() ? Refusal::notPossible
                          : breaksThrough                                            ? raise(player, fashion, 0)
                                                                                     : attempt(player, fashion, times);
  levels[shownFashion] = levels[0];
  tellGrown(player, fashion, refusal);
}

Refusal changeSkill(Player& player, const equipment::PartnerSkill& request) {
  std::map<int, int>& levels = levelsOf(player, partner);
  const int slot = request.slot();
  if (slot < 0 || slot >= partner.rules.row(0, levels[0])["技能槽解锁"]) return Refusal::notPossible;
  int &skill = levels[skillPlace + slot], &level = levels[skillLevelPlace + slot];
  const TableRow now = huobanskill_tbl_index(skill, level);
  if (request.operation() == EOT_FORGET) {
    if (!now) return Refusal::notPossible;
    if (const Refusal refusal = pay(player, {costOf(now["遗忘消耗"])}); refusal != Refusal::none) return refusal;
    const Cost back = costOf(now["分解返还技能点"]);
    skill = level = 0;
    reward(player, {{back.item, static_cast<int>(back.needed)}});
    return Refusal::none;
  }
  const int wanted = now ? skill : request.skillid();
  const TableRow next = huobanskill_tbl_index(wanted, level + 1);
  if (!next) return Refusal::atTheTop;
  if (next["需要伙伴等级"] > levels[0]) return Refusal::notPossible;
  for (int other = 0; !now && other < partnerSkillSlots; ++other)
    if (levels[skillPlace + other] == wanted) return Refusal::notPossible;
  if (const Refusal refusal = pay(player, {costOf(next["升级消耗"])}); refusal != Refusal::none) return refusal;
  skill = wanted;
  ++level;
  return Refusal::none;
}

// Tells the client which gear can be exchanged for essences.
void announceGear(Player& player) {
  shop::Limits goods;
  for (const TableRow row : mydb_shopmall_tbl)
    if (row["货币类型|btPriceType"] >= priceInMountEssence) goods.add_goods()->set_goodsid(row.key());
  player.reply(goods);
}

// Progress towards the next level is lost on a new day if the row of the present level says so.
void clearBlessings(Player& player) {
  if (!isFirstCallToday(player.character, "blessings")) return;
  for (const Growing* feature : {&fashion, &partner}) {
    std::map<int, int>& levels = levelsOf(player, *feature);
    if (levels.empty() || feature->rules.row(0, levels[0])["跨天重置"] != 1) continue;
    levels[gathered] = 0;
    tellGrown(player, *feature);
  }
}

// Once the hero's level allows fashion, the hero gets it on trial for some days. A charm makes it permanent.
void tryFashion(Player& player) {
  constexpr int days = 3;
  std::map<int, int>& levels = levelsOf(player, fashion);
  const TableRow feature = mydb_functionopen_tbl[fashion.rules.function];
  if (levels[0] > 0 || player.character.level < feature["开启等级|dwOpenLevel"]) return;
  levels[0] = levels[shownFashion] = 1;
  levels[trialEnd] = static_cast<int>(server.time()) + days * 24 * 60 * 60;
  tellGrown(player, fashion);
}

const Feature companions{[](Player& player) {
  announceGear(player);
  eachDay(player, [&player] { clearBlessings(player); });
  startGrowing(player, mounts, {{0, 27}, {brokenThrough, 20}, {pills, 3}});
  startGrowing(player, fightSoul, {{0, 13}, {pills, 1}});
  startGrowing(player, fashion, {{0, 8}, {gathered, 24}, {shownFashion, 8}});
  tryFashion(player);
  eachLevel(player, [&player] { tryFashion(player); });
  tellWhenever(player, [&player] { return fashion.rules.lasts(levelsOf(player, fashion)); }, [&player] { tellStrength(player); });
  watch(player, [&player] {  // the robe goes with the trial
    std::map<int, int>& levels = levelsOf(player, fashion);
    if (!fashion.rules.lasts(levels) && std::exchange(levels[shownFashion], 0)) tellGrown(player, fashion);
  });
  startGrowing(player, partner,
               {{0, 16},
                {gathered, 40},
                {pills, 2},
                {skillPlace, 101},
                {skillLevelPlace, 2},
                {skillPlace + 1, 105},
                {skillLevelPlace + 1, 1}});
  startGrowing(player, training, {{ofWings, 4}, {ofMount, 6}});

  const auto raises = [&player](const Growing& feature) {
    return [&player, &feature](const auto&) { tellGrown(player, feature, raise(player, feature, 0)); };
  };
  player.on<logic::GrowMount>([&player](const logic::GrowMount& request) {
    const bool isMeant = request.breaksthrough() == mounts.breaksThrough(levelsOf(player, mounts));
    tellGrown(player, mounts, isMeant ? raise(player, mounts, 0) : Refusal::notPossible);
    if (!player.character.mount) return;
    logic::HeroRecord rider;  // the hero rides the mount that has grown
    rider.set_rideid(player.character.mount = levelIn(player.character, mounts));
    player.alters(rider);
  });
  player.on<logic::GrowFightSoul>(raises(fightSoul));
  player.on<logic::Train>([&player](const logic::Train& train) {
    if (train.type() != ofWings && train.type() != ofMount) return;
    tellGrown(player, training, raise(player, training, train.type()));
  });
  player.on<dungeons::GrowFashion>([&player](const auto& request) { growFashion(player, request); });
  player.on<equipment::GrowPartner>([&player](const auto& request) { growPartner(player, request); });
  player.on<equipment::PartnerSkill>(
      [&player](const equipment::PartnerSkill& request) { tellGrown(player, partner, changeSkill(player, request)); });
}};

// The hero gets the first mount at the level that opens the feature.
const Feature firstMount{[](Player& player) {
  player.every(1, [&player] {
    int& grade = levelsOf(player, mounts)[0];
    if (grade == 0 && player.character.level >= mydb_functionopen_tbl[mounts.rules.function]["开启等级|dwOpenLevel"]) {
      grade = 1;
      tellStrength(player);
      tellGrown(player, mounts);
    }
    return grade == 0;
  });
}};

}  // namespace
