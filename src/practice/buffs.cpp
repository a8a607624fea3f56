#include <map>
#include <span>

#include "practice/growing.h"
#include "practice/strikes.h"
#include "proto/logic.pb.h"
#include "state/buffs.h"
#include "state/skills.h"
#include "state/talents.h"

namespace {

constexpr int ofNobles = 1001, doubleExperience = 1002, goldenBell = 1003, ofGuild = 1004, wayMark = 1201;
constexpr double always = 1e12;

// What they do for him; how much, their words promise.
constexpr int moreExperience[] = {ofNobles, doubleExperience}, moreAttack[] = {ofGuild, 1007}, moreWard[] = {goldenBell, 1005, 1006, 1008};

// Statuses of the hero and of those whom his skills have struck, with the run time at which they end.
class Statuses {
 public:
  explicit Statuses(Player& player) : player(player) {
    running[hero][wayMark] = always;
    if (player.character.veteran) {
      running[hero][doubleExperience] = runTime() + 3600;
      running[hero][goldenBell] = runTime() + 95;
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
    const std::int64_t seconds = state_table_index(status, 1)["持续时间|totalTime"];
    running[role][status] = seconds < 0 ? always : runTime() + static_cast<double>(seconds);
    if (!gain) poison = percentOf(skill);
    tell(role);
  }

  // Nobles and members of guilds are blessed for as long as they are.
  void bless() {
    const bool noble = player.character.vip > 0, member = player.hero.clanid() > 0;
    std::map<int, double>& his = running[hero];
    if (his.contains(ofNobles) == noble && his.contains(ofGuild) == member) return;
    for (const auto& [id, has] : {std::pair(ofNobles, noble), {ofGuild, member}})
      if (has) his[id] = always;
      else his.erase(id);
    tell(hero);
  }

  // The client shows a status until it hears that it's over.
  void endInTime() {
    for (auto& [role, statuses] : running)
      if (std::erase_if(statuses, [](const auto& status) { return status.second <= runTime(); })) tell(role);
    std::erase_if(running, [](const auto& entry) { return entry.second.empty(); });
  }

  // All that his skills put on a foe are poisons.
  void wound() {
    std::vector<int> foes;
    for (const auto& [role, statuses] : running)
      if (role != hero) foes.push_back(role);
    for (const int foe : foes) strikes(player.hero.id(), foe, poison);
  }

 private:
  static constexpr int hero = 0;

  void tell(int role) {
    logic::Buffs told;
    if (role != hero) told.set_id(role);
    for (const auto& [id, ends] : running[role]) {
      logic::Buffs::Buff& buff = *told.add_buffs();
      buff.set_statusid(id);
      buff.set_lev(1);
      if (ends != always) buff.set_residualtime(static_cast<std::int64_t>(1000 * (ends - runTime())));
    }
    player.reply(told);
    if (role != hero) return;
    const auto promised = [this](std::span<const int> statuses) {
      int sum = 0;
      for (const int id : statuses)
        if (running[hero].contains(id)) sum += percentIn(std::string(state_table_index(id, 1)["状态文字说明ID|StatustextdescriptionID"]));
      return sum;
    };
    blessings = {promised(moreAttack), promised(moreWard), promised(moreExperience)};
  }

  Player& player;
  std::map<int, std::map<int, double>> running;  // by role and status
  int poison = 0;                                // of his strength, in percent each second
};

const Feature buffs{[](Player& player) {
  const auto statuses = std::make_shared<Statuses>(player);
  player.listen(player.casts, [statuses](int skill, int target, MapCell) { statuses->cast(skill, target); });
  player.every(0.5, [statuses] {
    statuses->endInTime();
    statuses->bless();
  });
  player.every(1, [statuses] { statuses->wound(); });
}};

}  // namespace
