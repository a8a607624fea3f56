#include <map>

#include "practice/growing.h"
#include "practice/strikes.h"
#include "proto/logic.pb.h"
#include "state/buffs.h"
#include "state/skills.h"
#include "state/talents.h"

namespace {

constexpr struct {
  int id, seconds;  // 0: it lasts
} blessings[] = {{1001, 0}, {1002, 3600}, {1003, 95}, {1004, 0}, {1201, 0}};

constexpr double always = 1e12;

// Statuses of the hero and of those whom his skills have struck, with the run time at which they end.
class Statuses {
 public:
  explicit Statuses(Player& player) : player(player) {
    for (const auto& [id, seconds] : blessings) running[hero][id] = seconds ? runTime() + seconds : always;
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
  }

  Player& player;
  std::map<int, std::map<int, double>> running;  // by role and status
  int poison = 0;                                // of his strength, in percent each second
};

const Feature buffs{[](Player& player) {
  const auto statuses = std::make_shared<Statuses>(player);
  player.listen(player.casts, [statuses](int skill, int target, MapCell) { statuses->cast(skill, target); });
  player.every(0.5, [statuses] { statuses->endInTime(); });
  player.every(1, [statuses] { statuses->wound(); });
}};

}  // namespace
