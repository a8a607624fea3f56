// The hero's skills. There is nothing to fight yet: a cast costs mana, makes him angry and cools down.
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
      if (!costsAnger) (*known.mutable_slots())[++slot] = id;
    }
    player.reply(known);
  }

  void cast(int id) {
    const auto row = rows.find(id);
    if (row == rows.end()) return;
    double& ready = readyAt[id];
    const double now = server.clock();
    logic::HeroRecord& hero = player.hero;
    if (ready <= now) {
      const int coolDown = row->second["技能冷却时间|CoolDownTime"];
      ready = now + coolDown / 1000.;
      const bool costsAnger = id % skillsPerClass == angerSkill;
      const int mana = coolDown > 1000 ? hero.dwmaxmp() / 25 : 0;
      change(-mana, costsAnger ? -fullAnger : 8);
    }
    fight::SkillCoolsDown cools;
    cools.set_skillid(id);
    cools.set_leftms(static_cast<int>((ready - now) * 1000));
    player.reply(cools);
  }

  void rest() {
    if (player.hero.nnowmp() < player.hero.dwmaxmp()) change(player.hero.dwmaxmp() / 100, 0);
  }

 private:
  void change(int mana, int anger) {
    logic::HeroRecord& hero = player.hero;
    hero.set_nnowmp(std::clamp(hero.nnowmp() + mana, 0, hero.dwmaxmp()));
    hero.set_anger(std::clamp(hero.anger() + anger, 0, fullAnger));
    logic::HeroRecord changed;
    changed.set_nnowmp(hero.nnowmp());
    changed.set_anger(hero.anger());
    player.reply(changed);
  }

  Player& player;
  std::map<int, TableRow> rows;
  std::map<int, double> readyAt;
};

const Feature skills{[](Player& player) {
  const auto fighter = std::make_shared<Fighter>(player);
  player.on<fight::stFightAttackSkill>(
      [fighter](const fight::stFightAttackSkill& order) { fighter->cast(order.skillid()); });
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
