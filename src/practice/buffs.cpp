// Statuses of the hero and of foes, and what statuses and passive skills add to the hero's strength.
#include <map>
#include <string_view>

#include "base/text.h"
#include "practice/growing.h"
#include "practice/strikes.h"
#include "proto/logic.pb.h"
#include "state/buffs.h"
#include "state/cultivation.h"
#include "state/skills.h"
#include "state/talents.h"

namespace {

constexpr int ofNobles = 1001, doubleExperience = 1002, goldenBell = 1003, ofGuild = 1004, wayMark = 1201;
constexpr double always = 1e12;

// How the descriptions of statuses and skills name what they add. The percentage follows these words.
constexpr struct {
  std::string_view words;
  int Blessings::*figure;
} meanings[] = {{"攻击提升", &Blessings::attack},
                {"攻击提高", &Blessings::attack},
                {"防御提升", &Blessings::defence},
                {"受到的伤害降低", &Blessings::ward},
                {"经验提升", &Blessings::experience},
                {"暴击伤害提升", &Blessings::criticalDamage},
                {"暴击伤害提高", &Blessings::criticalDamage},
                {"攻击无视目标", &Blessings::piercing},
                {"对BOSS的伤害提高", &Blessings::againstBosses}};

void add(Blessings& sum, std::string_view words) {
  for (const auto& [meant, figure] : meanings)
    if (const std::size_t place = words.find(meant); place != words.npos) sum.*figure += numberBefore("%", words.substr(place));
}

// Returns the levels of the hero's passive skills, by id. They come from meridians, reincarnations and talents of the god weapon.
std::map<int, int> passiveSkills(Player& player) {
  const auto levelOf = [&player](const Growing& feature, int place = 0) {
    const std::map<int, int>& levels = levelsOf(player, feature);
    const auto known = levels.find(place);
    return known == levels.end() ? 0 : known->second;
  };
  std::map<int, int> skills;
  for (const auto& [id, level] : skillsOfMeridians(player.character.job, levelOf(meridians))) skills[id] = level;
  for (int step = 1; step <= levelOf(reincarnation); ++step)
    if (const Pieces skill = Split(mydb_zhuansheng_tbl[step]["转生技能"], "|"); skill.size() == 2) skills[skill[0]] = skill[1];
  for (int talent = 1; talent <= allTalents; ++talent)
    if (const int level = levelOf(godWeapon, talent)) skills[godWeapon.rules.row(talent, level)["对应技能"]] = level;
  return skills;
}

// Statuses of the hero and of foes that the hero's skills have struck, with the run time at which they end.
class Statuses {
 public:
  explicit Statuses(Player& player) : player(player) {
    running[hero][wayMark] = {};
    if (player.character.veteran) {
      running[hero][doubleExperience] = {runTime() + 3600};
      running[hero][goldenBell] = {runTime() + 95};
    }
    tell(hero);
  }

  void cast(int skill, int target) {
    const TableRow row = withTalent(mydb_skill_tbl[skill], levelsOf(player, godWeapon)[groupPoison]);
    const int status = row["技能挂接状态编号1|AttachStatusVec1"];
    if (!status) return;
    const bool gain = row["是否增益技能|IsGain"] != 0;
    if (!gain && !target) return;
    const int role = gain ? hero : target;
    const int level = row["技能等级"];
    Status& put = running[role][status] = {.level = state_table_index(status, level) ? level : 1};
    const std::int64_t seconds = state_table_index(status, put.level)["持续时间|totalTime"];
    if (seconds >= 0) put.ends = runTime() + static_cast<double>(seconds);
    if (!gain) poison = percentOf(skill);
    tell(role);
  }

  // Heroes with a VIP level and members of a guild each have a status for as long as this lasts.
  void bless() {
    const bool noble = player.character.vip > 0, member = player.hero.clanid() > 0;
    std::map<int, Status>& his = running[hero];
    if (his.contains(ofNobles) == noble && his.contains(ofGuild) == member) return;
    for (const auto& [id, has] : {std::pair(ofNobles, noble), {ofGuild, member}})
      if (has) his[id] = {};
      else his.erase(id);
    tell(hero);
  }

  // The client shows a status until it hears that it's over.
  void endInTime() {
    for (auto& [role, statuses] : running)
      if (std::erase_if(statuses, [](const auto& status) { return status.second.ends <= runTime(); })) tell(role);
    std::erase_if(running, [](const auto& entry) { return entry.second.empty(); });
  }

  void renewBlessings() {
    player.blessings = {};
    for (const auto& [id, status] : running[hero])
      add(player.blessings, state_table_index(id, status.level)["状态文字说明ID|StatustextdescriptionID"]);
    for (const auto& [id, level] : passiveSkills(player))
      add(player.blessings, skill_table_index(id, level)["技能文字说明ID|DescID"]);
  }

  // Every status that the hero's skills put on a foe is a poison, which wounds it every second.
  void wound() {
    std::vector<int> foes;
    for (const auto& [role, statuses] : running)
      if (role != hero) foes.push_back(role);
    for (const int foe : foes) strikes(heroAsFighter(player), foe, poison);
  }

 private:
  static constexpr int hero = 0;
  struct Status {
    double ends = always;
    int level = 1;
  };

  void tell(int role) {
    logic::Buffs told;
    if (role != hero) told.set_id(role);
    for (const auto& [id, status] : running[role]) {
      logic::Buffs::Buff& buff = *told.add_buffs();
      buff.set_statusid(id);
      buff.set_lev(status.level);
      if (status.ends != always) buff.set_residualtime(static_cast<std::int64_t>(1000 * (status.ends - runTime())));
    }
    player.reply(told);
  }

  Player& player;
  std::map<int, std::map<int, Status>> running;  // by role and id
  int poison = 0;                                // what it does each second, in percent of the hero's attack
};

const Feature buffs{[](Player& player) {
  const auto statuses = std::make_shared<Statuses>(player);
  player.listen(player.casts, [statuses](int skill, int target, MapCell) { statuses->cast(skill, target); });
  player.every(0.5, [statuses] {
    statuses->endInTime();
    statuses->bless();
    statuses->renewBlessings();
  });
  player.every(1, [statuses] { statuses->wound(); });
}};

}  // namespace
