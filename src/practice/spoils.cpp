#include "practice/spoils.h"

#include <algorithm>

#include "base/classes.h"
#include "base/random.h"
#include "base/text.h"
#include "practice/finds.h"
#include "practice/income.h"
#include "practice/money.h"
#include "practice/player.h"
#include "practice/rounds.h"
#include "state/attribute_kinds.h"
#include "state/bosses.h"
#include "state/dragon_ridge.h"
#include "state/guild_bosses.h"
#include "state/known_items.h"
#include "state/recharge_maps.h"

namespace {

// Returns what a boss leaves of the items that its page shows for the hero's class: all of them for ancient bosses, else one.
// Guild bosses, which also fight heroes of lower levels, leave only what the hero can use, but a pile of it, and a larger one the
// further they have been raised. If he can use nothing of that, they leave what they did one level below.
std::vector<Stack> shownOf(int boss, const PracticeCharacter& hero, int below = GuildBoss::topLevel + 1) {
  int level = 1, before = 0;  // the level to which a guild has raised it, and the boss that it was one level below
  for (const TableRow raised : mydb_clanboss_tbl) {
    if (raised["BossID"] != boss || raised["等级"] >= below) continue;
    level = raised["等级"];
    before = getClanBossKeyByTemaidAndLev(raised["组ID"], level - 1)["BossID"];
  }
  std::vector<Stack> shown;
  for (const Cell item : Split(mydb_boss_tbl[boss][columnOfClass("战士物品奖励", hero.job)], "-")) {
    const TableRow row = mydb_item_base_tbl[item];
    const bool ofGuild = bossKind(boss) == guildBoss;
    if (!row || (ofGuild && row["等级需求|dwNeedLevel"] > hero.level)) continue;
    shown.push_back(ofGuild ? pileOf(item, Way::bosses, hero) : Stack{item});
    if (itemType(item) != ITEM_TYPE_EQUIP) shown.back().count *= level;
  }
  if (shown.empty() && before) return shownOf(before, hero, level);
  if (bossKind(boss) == ancientBoss || shown.empty()) return shown;
  return {anyOf(shown)};
}

std::vector<Stack> namedIn(std::string_view text) {
  std::vector<Stack> named;
  for (const TableRow item : mydb_item_base_tbl) {
    const std::string_view name = shownName(item["物品名称|szName"]);
    const std::size_t at = name.empty() ? text.npos : text.find(name);
    if (at == text.npos || text.substr(at + name.size()).starts_with("碎片")) continue;  // only its fragments are named
    named.push_back({item.key()});
  }
  return named;
}

// Players recharge to enter some maps. The bosses there always leave what the list of these maps names, and the beasts of the
// dragon ridge what their altar's text names.
std::vector<Stack> namedFor(int boss, int map) {
  for (const TableRow place : mydb_chongzhimap_tbl)
    if (place["地图"] == map) return namedIn(place["奖励文字"]);
  for (const TableRow altar : mydb_dragonridgemonster_tbl)
    if (altar["怪物ID"] == boss) return namedIn(altar["祭坛侧边栏描述"]);
  return {};
}

}  // namespace

std::vector<Stack> leavingsOf(const Player& player, int boss, int level) {
  std::vector<Stack> left = findsOf(Way::bosses, player.character, thingsOf(player, 6));
  for (const auto& things : {shownOf(boss, player.character), namedFor(boss, player.at.mapId)})
    left.insert(left.end(), things.begin(), things.end());
  constexpr int fragment = 710350;  // promised by the rules on the bosses' page
  for (const int item : {items::eliteToken, fragment}) left.push_back({item});
  left.push_back({gold, goldOf(player, levelOfIncome(level) * randomNumber(20, 60) * 25)});
  return left;
}

// A monster whose level has been lowered brings less: the same share as before of what a hero of its level needs for the next level.
std::int64_t experienceOf(const Player& player, int monster, int level) {
  const auto wanted = [&player](int level) {
    std::int64_t needed = 0;  // stays 0 from the highest level of heroes on, so the last one below it counts
    for (; level > 0 && needed <= 0; --level)
      needed = exp_table_index(level, player.character.job)["升级所需经验|i64NeedExp"].integer();
    return double(needed);
  };
  const TableRow row = mydb_monster_tbl[monster];
  const int usual = row["Level"];
  const double share = level < usual ? wanted(level) / std::max(1., wanted(usual)) : 1;
  const int ofTraining = roundOf(OA_EXPDouble).isOn() ? 100 : 0;  // in percent, as the event's rules say
  return static_cast<std::int64_t>(double(row["Experience"].integer()) * share *
                                   (100 + player.has(ATAT_EXPERIENCE) + ofTraining) / 100);
}

int thingsOf(const Player& player, double usual) {
  const double wanted = usual * (1 + (player.has(ATAT_LOOT) + player.has(ATAT_RATIO)) / 100);
  return static_cast<int>(wanted + randomNumber(0, 9'999) / 10'000.);
}
std::int64_t goldOf(const Player& player, std::int64_t usual) {
  return static_cast<std::int64_t>(static_cast<double>(usual) * (1 + player.has(ATAT_GOLD) / 100));
}
