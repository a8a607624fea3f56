// The hero's skills: a cast costs mana, makes him angry and cools down. Whom it hits is up to those around
// him.
#include <algorithm>

#include "base/server_clock.h"
#include "base/tables.h"
#include "practice/player.h"
#include "proto/fight.pb.h"

namespace {

constexpr int fullAnger = 100;

// The table's skills by their ids: 10000 to 19999 are the warrior's, and so on. This is the rage skill of
// each.
constexpr int skillsPerClass = 10000, angerSkill = 1900;

class Fighter {
 public:
  explicit Fighter(Player& player) : player(player) {
    fight::Skills known;
    int slot = 0;
    for (const TableRow row : mydb_skill_tbl) {
      const int id = row["技能编号|nSkillID"];
      if (id / skillsPerClass != player.character.job + 1) continue;
      rows[id] = row;
      const bool costsAnger = id % skillsPerClass == angerSkill;
      fight::Skills::Skill& skill = costsAnger ? *known.mutable_skill_anger() : *known.add_skill();
      skill.set_nid(id);
      skill.set_nindextble(row.key());
      skill.set_boauto(row["自动释放"]);
      if (!costsAnger) (*known.mutable_slots())[++slot] = id;
    }
    player.reply(known);
  }

  void cast(const fight::stFightAttackSkill& order) {
    const int id = order.skillid();
    const auto row = rows.find(id);
    if (row == rows.end() || player.hero.nnowhp() == 0) return;
    double& ready = readyAt[id];
    const double now = server.clock();
    logic::HeroRecord& hero = player.hero;
    if (ready <= now) {
      const int coolDown = row->second["技能冷却时间|CoolDownTime"];
      ready = now + coolDown / 1000.;
      const bool costsAnger = id % skillsPerClass == angerSkill;
      const int mana = coolDown > 1000 ? hero.dwmaxmp() / 25 : 0;
      enrage(costsAnger ? -fullAnger : 8);
      player.restore(0, -mana);
      player.casts(row->second.key(), order.target(), {order.dstx(), order.dsty()});
    }
    fight::SkillCoolsDown cools;
    cools.set_skillid(id);
    cools.set_leftms(static_cast<int>((ready - now) * 1000));
    player.reply(cools);
  }

  void rest() {
    if (player.hero.nnowmp() < player.hero.dwmaxmp()) player.restore(0, player.hero.dwmaxmp() / 100);
  }

 private:
  void enrage(int more) {
    player.hero.set_anger(std::clamp(player.hero.anger() + more, 0, fullAnger));
    logic::HeroRecord changed;
    changed.set_anger(player.hero.anger());
    player.reply(changed);
  }

  Player& player;
  std::map<int, TableRow> rows;
  std::map<int, double> readyAt;
};

const Feature skills{[](Player& player) {
  const auto fighter = std::make_shared<Fighter>(player);
  player.on<fight::stFightAttackSkill>(
      [fighter](const fight::stFightAttackSkill& order) { fighter->cast(order); });
  player.every(1, [fighter] { fighter->rest(); });
}};

const Feature mount{[](Player& player) {
  logic::Mount owned;
  owned.set_grade(3);
  player.reply(owned);
  player.on<logic::Ride>([&player](const logic::Ride& request) {
    logic::HeroRecord changed;
    changed.set_rideid(player.hero.rideid() ? 0 : request.rideid());
    player.hero.set_rideid(changed.rideid());
    player.reply(changed);
  });
}};

}  // namespace
