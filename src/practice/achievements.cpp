// Achievements of the practice world.
#include "state/achievements.h"

#include <algorithm>

#include "base/levels.h"
#include "practice/belongings.h"
#include "practice/bosses.h"
#include "practice/changes.h"
#include "practice/daily_tasks.h"
#include "practice/growing.h"
#include "practice/player.h"
#include "practice/reward_lists.h"
#include "practice/strength.h"
#include "practice/strikes.h"
#include "proto/achievements.pb.h"
#include "state/cultivation.h"
#include "state/known_maps.h"
#include "state/quests.h"

namespace {

const TableIndex rowsOfKind{mydb_chengjiu_tbl, {"类型"}};
constexpr int pointsForEach = 10, monsters = 4, bosses = 5;

// Tracks one hero's achievements. Only counters, flags and claimed rows are saved with the
// character; told() works out the full state from them and from the character each time it is
// needed. The references point into the character's own maps, so changes are saved along with it.
class Fame {
 public:
  // note() comes first, so that told() already knows of the hero's guild, medal and mount. What is
  // claimed here for a veteran brings no reward, and having claims keeps this from happening
  // again.
  explicit Fame(Player& player) : player(player), claims(player.character.grown["achievements"]), gold(player.character.gold) {
    note();
    if (const Achievements now = told(); player.character.veteran && claims.empty())  // claims the first of each kind
      for (const TableRow row : mydb_chengjiu_tbl)
        if (row["类型"] != achievementPoints && row["子类型|Index"] == 1 && now.canClaim(row)) claims[row.key()] = 1;
    tell();
  }

  // Only counts. The client hears of it when watch() next calls tellNews().
  void countKill(int monster) {
    constexpr int inTheWild = 1;  // hidden achievement: a boss of at least the hero's level, slain outside instances
    ++kept[slain];
    if (!isBoss(monster)) return;
    ++kept[slainBosses];
    // For a hero of level 85, a boss of level 84 doesn't count.
    if (!player.instance && mydb_monster_tbl[monster]["Level"] >= player.character.level) kept[secrets] |= 1 << inTheWild;
  }

  // Another hidden achievement: ten players beaten in a row on the training field.
  void countDuel(bool won) {
    constexpr int inARow = 2, enough = 10;
    if (player.at.mapId != maps::trainingField) return;
    // A defeat starts the row again, but the bit set below stays.
    kept[duelsWon] = won ? kept[duelsWon] + 1 : 0;
    if (kept[duelsWon] >= enough) kept[secrets] |= 1 << inARow;
  }

  // Claims each matching row that is met and not claimed yet. The state is sent even after a
  // refusal, so that the client's view is put right.
  Refusal claim(int kind, int subType) {
    Refusal refusal = Refusal::notPossible;
    for (const TableRow row : rowsOfKind.all(kind)) {
      // told() is called anew for each row, because a claim in this loop can raise the achievement
      // points.
      if (row["子类型|Index"] != subType || claims.contains(row.key()) || !told().isMet(row)) continue;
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
    note();
    if (known().SerializeAsString() != lastTold) tell();
  }

 private:
  fame::Achievements known() const {
    fame::Achievements all;
    const Achievements now = told();
    for (const auto& [kind, state] : now.achievementInfo) {
      auto& entry = *all.add_kinds();
      entry.set_kind(kind);
      entry.set_num(state.num);
      entry.set_finishbit(state.finishbit);
    }
    const TableRow first = rowsOfKind(achievementPoints);
    // 0 until the first achievement for points is met; then 3 with the icon shown and 2 with it
    // hidden.
    all.set_accomplishmentlevel(first && now.isMet(first) ? 2 + !kept[hidden] : 0);
    return all;
  }
  // Notes what the hero has done at least once. It stays achieved when the hero leaves the guild, or spends the gold.
  void note() {
    const PracticeCharacter& hero = player.character;
    const bool wearsMedal = std::ranges::any_of(hero.items, [](const auto& entry) {
      const ItemRecord& item = entry.second;
      return item.btLocation == LocationType::EQUIP && placeOf(item.dwBaseID) == WearPlace{LocationType::EQUIP, EQUIP_POS_MEDAL};
    });
    // Bits are only ever added. A mounted guild member without a medal gets 2 + 8 = 10. A guild id
    // of 0 or -1 means no guild, or none decided yet.
    kept[firsts] |= (hero.guild.id > 0) << 1 | wearsMedal << 2 | (hero.mount > 0) << 3;
    constexpr std::int64_t most = 2'000'000'000;
    // Only rises since the last call count: going from 500 to 800, 200 and 250 adds 300, 0 and 50.
    // Gold that is gained and spent between two calls goes unnoticed.
    const std::int64_t gained = std::max<std::int64_t>(hero.gold - std::exchange(gold, hero.gold), 0);
    // The sum is made in 64 bits and capped, since `kept` holds ints.
    kept[goldGained] = static_cast<int>(std::min(kept[goldGained] + gained, most));
  }
  // What a veteran is assumed to have done is added here and never stored. With five kills saved,
  // a veteran shows 1185 monsters and a beginner 5.
  Achievements told() const {
    Achievements all;
    auto& kinds = all.achievementInfo;
    const PracticeCharacter& hero = player.character;
    const auto ofAVeteran = [&hero](std::uint32_t before) { return fromBefore(hero, before); };
    const auto level = static_cast<std::uint32_t>(hero.level);
    const auto isDone = [&hero](int quest) {
      const auto found = hero.quests.find(quest);
      return found != hero.quests.end() && found->second == QUESTFINISH;
    };
    constexpr int ferryman = 4, swordReturned = 6;
    kinds[1].num = level;
    kinds[2].num = static_cast<std::uint32_t>(ReincarnationInfo.getShowLv(hero.level).reincarnations);
    const bool isInWorld = player.hero.has_nfighting();
    kinds[3].num = static_cast<std::uint32_t>(isInWorld ? player.hero.nfighting() : fightPower(hero));
    kinds[monsters].num = ofAVeteran(1180) + static_cast<std::uint32_t>(kept[slain]);
    kinds[bosses].num = ofAVeteran(12) + static_cast<std::uint32_t>(kept[slainBosses]);
    kinds[6].num = static_cast<std::uint32_t>(hero.towerTop);
    kinds[7].num = ofAVeteran(36);
    for (const auto& [position, refined] : hero.refined) kinds[7].num += static_cast<std::uint32_t>(refined);
    const auto isSet = [](const auto& socket) { return socket.first < gemPositions * gemSockets && socket.second > 0; };
    // The larger number counts, not the sum: a veteran with three gems set shows 5, one with seven
    // shows 7.
    kinds[8].num = std::max(ofAVeteran(5), static_cast<std::uint32_t>(std::ranges::count_if(levelsOf(player, gems), isSet)));
    kinds[9].num = ofAVeteran(41) + static_cast<std::uint32_t>(dailyTasksEverDone(player.character));
    kinds[10].num = ofAVeteran(5'600'000) + static_cast<std::uint32_t>(kept[goldGained]);
    kinds[15].num = ofAVeteran(0b0110) | static_cast<std::uint32_t>(kept[firsts]);  // a bit for each, from bit 1 on
    kinds[38].num = static_cast<std::uint32_t>(kept[secrets]);
    // Bit 1 is the ferryman's quest and bit 2 the returned sword; a quest that is merely accepted
    // sets neither.
    kinds[42].num = ofAVeteran(0b0010) | isDone(ferryman) << 1 | isDone(swordReturned) << 2;
    kinds[achievementPoints].num = ofAVeteran(40);
    // Each claimed row sets its bit and, unless it is itself a reward for points, adds ten points.
    // A veteran with three such claims has 40 + 30 = 70. Claims whose rows aren't in the table are
    // passed over.
    for (const TableRow row : mydb_chengjiu_tbl) {
      if (!claims.contains(row.key())) continue;
      kinds[row["类型"]].finishbit |= achievementBit(row);
      if (row["类型"] != achievementPoints) kinds[achievementPoints].num += pointsForEach;
    }
    return all;
  }

  Player& player;
  std::map<int, int>& claims;  // by row
  // Not saved: it starts from the present gold, so nothing counts as gained at the start.
  std::int64_t gold;           // the hero's gold at the last call of note()
  // The keys of `kept`. `firsts` (things done at least once) and `secrets` (hidden achievements) have a bit for each achievement.
  enum { slain, hidden, slainBosses, firsts, goldGained, secrets, duelsWon };
  // The enum's values are the saved keys, so their order must stay and new ones belong at the end.
  // A missing key reads as 0.
  std::map<int, int>& kept = player.character.grown["fame"];
  // The last message in serialized form, with which tellNews() avoids sending the same state
  // twice.
  std::string lastTold;
};

// The handlers share ownership of the Fame object, which keeps it alive as long as one of them
// exists. Wins and defeats come from two different events but feed the same count.
const Feature fame{[](Player& player) {
  const auto fame = std::make_shared<Fame>(player);
  player.listen(player.slays, [fame](int monster) { fame->countKill(monster); });
  player.listen(player.defeats, [fame](int) { fame->countDuel(true); });
  player.listen(heroSlain, [fame](std::string_view) { fame->countDuel(false); });
  watch(player, [fame] { fame->tellNews(); });
  player.on<fame::QueryAchievements>([fame](const auto&) { fame->tell(); });
  player.on<fame::ClaimAchievement>([fame](const auto& claim) { return fame->claim(claim.kind(), claim.subtype()); });
  player.on<fame::SwitchAchievementIcon>([fame](const auto&) { fame->switchIcon(); });
}};

}  // namespace
