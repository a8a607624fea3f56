// The best of the practice world, and what there is to see of them.
#include "state/ranking.h"

#include <algorithm>

#include "base/text.h"
#include "practice/belongings.h"
#include "practice/player.h"
#include "proto/ranking.pb.h"
#include "state/items.h"

namespace {

struct Champion {
  const char *name, *clan;
  int job, sex, level;
  std::int64_t power;
};
constexpr Champion champions[] = {
    {"醉卧长安", "九州盟", 1, 1, 95, 2'846'200}, {"沐晚晴", "听雪楼", 1, 0, 92, 2'511'840},
    {"青丘月", "九州盟", 2, 0, 88, 2'203'500},   {"独孤问天", "问剑山庄", 0, 1, 94, 2'087'330},
    {"云中鹤影", "听雪楼", 0, 1, 86, 1'764'900}, {"顾长风", "问剑山庄", 2, 1, 79, 1'433'120},
    {"一剑霜寒", "", 0, 1, 74, 1'102'400},       {"红袖添香", "", 1, 0, 63, 868'750},
    {"剑舞流年", "问剑山庄", 0, 0, 57, 640'210}, {"小桥流水", "", 2, 0, 41, 402'680},
};
constexpr std::int64_t firstId = 900;  // of the champions; players' own are larger

void tellRanking(Player& player, int type) {
  if (type < 0 || type > 7) return;
  const int job = type % 4;
  const bool byLevel = type >= 4;
  ranking::RankRecord told;
  told.set__type(type);
  const auto add = [&](std::int64_t id, const std::string& name, const std::string& clan, int ofJob,
                       std::int64_t value) {
    constexpr int all = 3;
    if (job != all && job != ofJob) return;
    ranking::stHumanRankInfo& info = *told.add_info();
    info.set_dwonlyid(id);
    info.set_szname(utf2asc(name));
    info.set_szclanname(utf2asc(clan));
    info.set_job(ofJob);
    info.set_value(value);
  };
  for (const Champion& champion : champions)
    add(firstId + (&champion - champions), champion.name, champion.clan, champion.job,
        byLevel ? champion.level : champion.power);
  const PracticeCharacter& own = player.character;
  add(own.id, own.name, "", own.job, byLevel ? own.level : fightPower(own));
  std::stable_sort(told.mutable_info()->begin(), told.mutable_info()->end(),
                   [](const auto& a, const auto& b) { return a.value() > b.value(); });
  player.reply(told);
}

// A champion wears the best that he can.
void show(Player& player, std::int64_t id) {
  logic::PlayerDetails details;
  logic::HeroRecord& hero = *details.mutable_hero();
  if (id < firstId || id >= firstId + std::ssize(champions)) {
    hero = player.hero;
    for (const auto& [itemId, item] : player.character.items)
      if (item.btLocation == LocationType::EQUIP) details.add_worn(item.dwBaseID);
  } else {
    const Champion& champion = champions[id - firstId];
    PracticeCharacter character;
    character.job = champion.job;
    character.level = champion.level;
    std::map<int, int> best;
    for (const TableRow row : mydb_item_equip_tbl) {
      const int job = row["需求职业|nJob"], position = row["装备部位|nEquipPos"];
      if (position <= EQUIP_POS_KNEE && (job == champion.job || job == 3) &&
          row["需求等级|nNeedLev"] <= champion.level)
        best[position] = row.key();
    }
    for (const auto& [position, item] : best) {
      details.add_worn(item);
      character.items[position] = {
          .i64ItemID = position, .dwBaseID = item, .btLocation = LocationType::EQUIP};
    }
    hero.set_strname(utf2asc(champion.name));
    hero.set_szclanname(utf2asc(champion.clan));
    hero.set_job(champion.job);
    hero.set_sex(champion.sex);
    hero.set_dwlevel(champion.level);
    hero.set_nfighting(champion.power);
    hero.set_dwmaxhp(80'000 + 900 * champion.level);
    hero.set_dwmaxmp(24'000 + 300 * champion.level);
    *hero.mutable_attributes() = attributesOf(character);
  }
  player.reply(details);
}

const Feature rankings{[](Player& player) {
  player.on<ranking::RankRequest>(
      [&player](const ranking::RankRequest& request) { tellRanking(player, request.ranktype()); });
  player.on<logic::ViewPlayer>(
      [&player](const logic::ViewPlayer& request) { show(player, request.onlyid()); });
}};

}  // namespace
