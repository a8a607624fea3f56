// What heroes of the practice world have achieved: most of what comes with their level.
#include "state/achievements.h"

#include <algorithm>

#include "practice/belongings.h"
#include "practice/changes.h"
#include "practice/player.h"
#include "practice/reward_lists.h"
#include "proto/achievements.pb.h"
#include "state/quests.h"

namespace {

const TableIndex rowsOfKind{mydb_chengjiu_tbl, {"类型"}};
constexpr int pointsForEach = 10, monsters = 4, bosses = 5;

class Fame {
 public:
  explicit Fame(Player& player) : player(player), claims(player.character.grown["achievements"]) {
    if (const Achievements now = told(); player.character.veteran && claims.empty())  // the first of each kind
      for (const TableRow row : mydb_chengjiu_tbl)
        if (row["类型"] != achievementPoints && row["子类型|Index"] == 1 && now.canClaim(row)) claims[row.key()] = 1;
    tell();
  }

  void countKill(int monster) {
    constexpr int boss = 2;
    ++kept[slain];
    if (mydb_monster_tbl[monster]["Type"] == boss) ++kept[slainBosses];
  }

  Refusal claim(int kind, int subType) {
    Refusal refusal = Refusal::notPossible;
    for (const TableRow row : rowsOfKind.all(kind)) {
      if (row["子类型|Index"] != subType || !told().canClaim(row)) continue;
      claims[row.key()] = 1;
      reward(player, stacksOf(row["前端展示"]));
      refusal = Refusal::none;
    }
    tell();
    return refusal;
  }

  void switchIcon() {
    kept[hidden] = !kept[hidden];
    tell();
  }

  void tell() {
    lastTold = known().SerializeAsString();
    player.reply(known());
  }
  void tellNews() {
    if (known().SerializeAsString() != lastTold) tell();
  }

 private:
  fame::Achievements known() const {
    fame::Achievements all;
    for (const auto& [kind, state] : told().achievementInfo) {
      auto& entry = *all.add_kinds();
      entry.set_kind(kind);
      entry.set_num(state.num);
      entry.set_finishbit(state.finishbit);
    }
    all.set_accomplishmentlevel(2 + !kept[hidden]);
    return all;
  }
  Achievements told() const {
    Achievements all;
    auto& kinds = all.achievementInfo;
    const PracticeCharacter& hero = player.character;
    const auto level = static_cast<std::uint32_t>(hero.level);
    kinds[1].num = level;
    kinds[2].num = level > 80;
    kinds[3].num = static_cast<std::uint32_t>(fightPower(hero));
    kinds[monsters].num = static_cast<std::uint32_t>(kept[slain]);
    kinds[bosses].num = static_cast<std::uint32_t>(kept[slainBosses]);
    kinds[6].num = static_cast<std::uint32_t>(hero.towerTop);
    kinds[38].num = 0;
    if (hero.veteran) {
      kinds[monsters].num += 1180;
      kinds[bosses].num += 12;
      kinds[7].num = 36;
      kinds[8].num = 5;
      kinds[9].num = 41;
      kinds[10].num = 5'600'000;
      kinds[15].num = 0b0110;  // from bit 1 on
      kinds[42].num = 0b0010;
      kinds[achievementPoints].num = 40;
    } else {
      const auto isDone = [&hero](int quest) {
        const auto found = hero.quests.find(quest);
        return found != hero.quests.end() && found->second == QUESTFINISH;
      };
      constexpr int ferryman = 4, swordReturned = 6;
      for (const auto& [position, refined] : hero.refined) kinds[7].num += static_cast<std::uint32_t>(refined);
      kinds[10].num = static_cast<std::uint32_t>(std::clamp<std::int64_t>(hero.gold, 0, 2'000'000'000));
      kinds[15].num = (hero.mount > 0) << 3;
      kinds[42].num = isDone(ferryman) << 1 | isDone(swordReturned) << 2;
    }
    for (const TableRow row : mydb_chengjiu_tbl) {
      const auto claimed = claims.find(row.key());
      if (claimed == claims.end()) continue;
      Achievements::Kind& kind = kinds[row["类型"]];
      kind.finishbit |= 1u << static_cast<int>(row["子类型|Index"]);
      if (row["类型"] != achievementPoints) kinds[achievementPoints].num += pointsForEach;
    }
    return all;
  }

  Player& player;
  std::map<int, int>& claims;  // by row
  enum { slain, hidden, slainBosses };  // monsters; the icon
  std::map<int, int>& kept = player.character.grown["fame"];
  std::string lastTold;
};

const Feature fame{[](Player& player) {
  const auto fame = std::make_shared<Fame>(player);
  player.listen(player.slays, [fame](int monster) { fame->countKill(monster); });
  watch(player, [fame] { fame->tellNews(); });
  player.on<fame::QueryAchievements>([fame](const auto&) { fame->tell(); });
  player.on<fame::ClaimAchievement>([fame](const auto& claim) { return fame->claim(claim.kind(), claim.subtype()); });
  player.on<fame::SwitchAchievementIcon>([fame](const auto&) { fame->switchIcon(); });
}};

}  // namespace
