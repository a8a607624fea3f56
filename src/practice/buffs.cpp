// Statuses of the hero and of foes.
#include <map>
#include <utility>

#include "engine/change.h"
#include "practice/effects.h"
#include "practice/growing.h"
#include "practice/scrolls.h"
#include "practice/skills.h"
#include "practice/strikes.h"
#include "proto/logic.pb.h"
#include "state/buffs.h"
#include "state/talents.h"

namespace {

constexpr int ofNobles = 1001, doubleExperience = 1002, goldenBell = 1003, ofGuild = 1004, wayMark = 1201;
constexpr double always = 1e12;

// Statuses of the hero and of foes that the hero's skills have struck, with the run time at which they end.
class Statuses {
 public:
  explicit Statuses(Player& player) : player(player) {
    running[hero][wayMark] = {};
    if (player.character.veteran) running[hero][goldenBell] = {runTime() + 95};
    tell(hero);
  }

  void followScrolls() {
    const double end = scrollsEnd(player.character), left = end - server.clock();
    if (!changeTo(scrollsKnown, end) || left <= 0) return;
    running[hero][doubleExperience] = {runTime() + left};
    tell(hero);
  }

  void cast(int skill, int target) {
    const TableRow row = asLearnt(skill);
    const bool gain = row["是否增益技能|IsGain"] != 0;
    if (gain || target) put(gain ? hero : target, row);
    if (!gain && row["技能挂接状态编号1|AttachStatusVec1"]) poison = percentOf(player, skill);
  }
  // Poison spreads to everybody whom the skill hits once the hero has the talent for it.
  void hit(int skill, int role) {
    if (const TableRow row = asLearnt(skill); row.key() != skill) put(role, row);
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
      player.blessings += promisedBy(state_table_index(id, status.level)["状态文字说明ID|StatustextdescriptionID"]);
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

  TableRow asLearnt(int skill) const {
    return withTalent(mydb_skill_tbl[skill], levelIn(player.character, godWeapon, groupPoison));
  }

  void put(int role, const TableRow& skill) {
    const int status = skill["技能挂接状态编号1|AttachStatusVec1"], level = skill["技能等级"];
    if (!status) return;
    Status& put = running[role][status] = {.level = state_table_index(status, level) ? level : 1};
    const std::int64_t seconds = state_table_index(status, put.level)["持续时间|totalTime"];
    if (seconds >= 0) put.ends = runTime() + static_cast<double>(seconds);
    tell(role);
  }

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
  double scrollsKnown = 0;                       // when those of which the client knows end
  double poison = 0;                             // what it does each second, in percent of the hero's attack
};

const Feature buffs{[](Player& player) {
  const auto statuses = std::make_shared<Statuses>(player);
  player.listen(player.casts, [statuses](int skill, int target, MapCell) { statuses->cast(skill, target); });
  player.listen(player.hits, [statuses](int skill, int role) { statuses->hit(skill, role); });
  player.every(0.5, [statuses] {
    statuses->endInTime();
    statuses->bless();
    statuses->followScrolls();
    statuses->renewBlessings();
  });
  player.every(1, [statuses] { statuses->wound(); });
}};

}  // namespace
