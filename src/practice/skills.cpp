/*
 * Lets the hero learn, arrange and cast his class's skills, opens his dragon veins, and restores
 * his life and mana over time. One Fighter serves the player: requests change the saved character,
 * and tell() then sends the whole list of skills and slots anew. A cast checks cool-down and mana
 * before it pays for the skill and hands the blow to the player. A tick each second heals, notices
 * a change of wine and keeps a fire wall burning. Cool-downs and the wall live only in the Fighter
 * and aren't saved with the character.
 */
#include "practice/skills.h"

#include <algorithm>
#include <limits>
#include <ranges>

#include "base/server_clock.h"
#include "base/tables.h"
#include "practice/belongings.h"
#include "practice/changes.h"
#include "practice/effects.h"
#include "practice/fellows.h"
#include "practice/growing.h"
#include "practice/player.h"
#include "practice/strikes.h"
#include "proto/fight.pb.h"
#include "state/attribute_kinds.h"
#include "state/brewing.h"
#include "state/known_items.h"
#include "state/skills.h"

namespace {

constexpr int fullAnger = 100;

// Ids of skills from 10000 to 19999 are the warrior's, and so on for the other classes. `angerSkill` is each class's rage skill.
constexpr int skillsPerClass = 10000, angerSkill = 1900;
// Indexed by the number of the wine in use less one, since 0 there means that none is in use.
constexpr int wineSkills[] = {50100, 50200};  // of the brewery
constexpr int healing = 30200, leaping = 20600, hiding = 30700, fireWall = 20300;

// Puts the hero on a mount; 0: on his feet.
void ride(Player& player, int mount) {
  logic::HeroRecord rider;
  rider.set_rideid(player.character.mount = mount);
  player.alters(rider);
}

class Fighter {
 public:
  // A character without skills gets his first ones at level 1, in slots counted up from the attack
  // slot. The rage skill is known too but takes no slot.
  explicit Fighter(Player& player) : player(player), character(player.character) {
    const std::vector<int> own = skillsOf(character.job);
    if (character.skills.empty())
      for (const int id : own) {
        // The size is checked first because `size() - 2` would wrap around for a list of one.
        if (own.size() > 1 && id == own[own.size() - 2]) continue;  // the last one before the rage skill is still to be learnt
        character.skills[id] = 1;
        if (id % skillsPerClass != angerSkill)
          character.skillSlots[attackSlot + static_cast<int>(character.skillSlots.size())] = id;
      }
    tell();
    tellWhenever(player, [this] { return character.newcomer; }, [this] { tell(); });
  }

  Refusal learn(int id) {
    // A skill that isn't known yet has level 0, so that the row of level 1 is its price. No row
    // for the next level means that it can't rise further.
    const TableRow step = skill_table_index(id, levelOfSkill(id) + 1);
    if (!step) return Refusal::atTheTop;
    // The leading digit of the id is the class plus one: 20300 / 10000 = 2, which only job 1 can
    // learn.
    if (id / skillsPerClass != character.job + 1 || step["需求等级"] > character.level) return Refusal::notPossible;
    const Refusal refusal = charge(player, {{items::skillPage, step["消耗残页"]}}, step["消耗金币"].integer());
    if (refusal != Refusal::none) return refusal;
    // Only a newly learnt skill looks for a slot; one that rises further stays where the player
    // has put it.
    if (++character.skills[id] == 1) findSlot(id);
    tell();
    return Refusal::none;
  }

  // Slot 0 takes the skill out of its slot. The attack slot can be neither filled nor emptied
  // here.
  Refusal put(int id, int slot) {
    if (!character.skills.contains(id) || slot < 0 || slot == attackSlot || slot > openSlots()) return Refusal::notPossible;
    std::map<int, int>& slots = character.skillSlots;
    const auto before = std::ranges::find(slots, id, [](const auto& entry) { return entry.second; });
    const int from = before == slots.end() ? 0 : before->first;
    if (from == attackSlot) return Refusal::notPossible;
    // Two skills swap places: if A is in slot `from` and B in `slot`, A replaces B and B goes to
    // `from`. If A had no slot, `from` is 0 and B ends up without one.
    const int other = slot && slots.contains(slot) ? slots[slot] : 0;
    slots.erase(from);
    if (slot) slots[slot] = id;
    if (from && other && other != id) slots[from] = other;
    tell();
    return Refusal::none;
  }

  void castByItself(int id, bool byItself) {
    character.automatic[id] = byItself;
    tell();
  }

  Refusal openVein() {
    const TableRow vein = veins(character.job, character.dragonVeins + 1);
    if (!vein || vein["需求等级"] > character.level) return vein ? Refusal::notPossible : Refusal::atTheTop;
    const Refusal refusal = charge(player, {{items::dragonVeinStone, vein["消耗龙脉石"]}}, vein["消耗金币"].integer());
    if (refusal != Refusal::none) return refusal;
    // Has to be found before the vein is counted, as openSlots() depends on the number of veins
    // and may grow with it.
    const bool isFull = std::ssize(character.skillSlots) >= openSlots();  // if not, the player has left a slot free
    ++character.dragonVeins;
    // Skills that found no slot when they were learnt move into those that the vein has opened.
    for (const auto& [id, level] : character.skills)
      if (isFull && level > 0 && std::ranges::count(std::views::values(character.skillSlots), id) == 0) findSlot(id);
    tell();
    logic::HeroRecord hero;
    hero.set_dragonprogress(character.dragonVeins);
    player.alters(hero);
    return Refusal::none;
  }

  Refusal cast(const fight::stFightAttackSkill& order) {
    const int id = order.skillid();
    // These skills are cast at level 1, whether or not the hero knows them, and cost neither mana
    // nor a cool-down.
    if (order.springraceskill()) {
      player.casts(skill_table_index(id, 1).key(), order.target(), {order.dstx(), order.dsty()});
      return Refusal::none;
    }
    const TableRow row = skill_table_index(id, levelOfSkill(id));
    if (!row || player.hero.nnowhp() == 0) return Refusal::none;
    if (player.hero.rideid()) ride(player, 0);  // on a mount, he would neither call his dog nor renew his shield
    // Skills that haven't been cast yet start at 0 here, and so are ready.
    double& ready = readyAt[id];
    const double now = server.clock();
    logic::HeroRecord& hero = player.hero;
    const int mana = manaFor(row, hero.dwmaxmp());
    const bool isRested = ready <= now;
    // A skill that is still cooling down is no refusal: nothing is cast, and the reply below tells
    // how long it still takes.
    const Refusal refusal = isRested && mana > hero.nnowmp() ? Refusal::manaShort : Refusal::none;
    if (isRested && refusal == Refusal::none) {
      const int coolDown = row["技能冷却时间|CoolDownTime"];
      // The table has milliseconds, the clock seconds: 1500 makes the skill ready 1.5 seconds from
      // now.
      ready = now +
              (happensAtTimes(player.has(ATAT_ATTACKSPEED)) ? 0 : coolDown / 1000.);  // faster heroes now and then strike at once
      const bool costsAnger = id % skillsPerClass == angerSkill;
      enrage(costsAnger ? -fullAnger : 8);
      player.restore(0, -mana);
      if (id == healing) {
        const double percent = percentOf(player, row.key());
        player.restore(static_cast<int>(hero.dwmaxhp() * percent / 100), 0);
        fellowsOf(player).heal(percent);
      }
      // Comes before the cast, so that the hero already stands in his new cell when the skill
      // strikes.
      if (id == leaping) leap({order.dstx(), order.dsty()}, hero.dwmaxmp() / 100 * percentOf(row.key()));
      player.casts(row.key(), order.target(), {order.dstx(), order.dsty()});
      if (id == fireWall) wall = {row.key(), {order.dstx(), order.dsty()}, burnsFor};
      constexpr int asUsual = 100;
      // Set after the cast, which therefore still goes out with what an earlier skill has left.
      // After hiding with 150, the next skill that isn't a gain is cast at 150 and then brings
      // back 100; gains in between leave it alone.
      if (id == hiding) player.nextBlow = percentOf(row.key());
      else if (row["是否增益技能|IsGain"] == 0) player.nextBlow = asUsual;
    }
    fight::SkillCoolsDown cools;
    cools.set_skillid(id);
    cools.set_leftms(static_cast<int>(std::max(ready - now, 0.) * 1000));
    player.reply(cools);
    return refusal;
  }

  // A wall of fire strikes whoever stands in it each second. It stays behind when the hero comes to another map.
  void burn() {
    // With `burnsFor` at 2, the wall burns at the next two ticks and then rests at 0.
    if (wall.seconds > 0 && wall.seconds--) player.burns(wall.skill, wall.cell);
  }
  void leaveWall() { wall.seconds = 0; }

  void rest() {
    // The wine is changed elsewhere, so the tick compares it with what the client was last told.
    if (const std::pair wine = wineSkill(); wine != toldWine) tell();
    const logic::HeroRecord& hero = player.hero;
    const bool heals = !character.veteran && hero.nnowhp() > 0 && hero.nnowhp() < hero.dwmaxhp();  // veterans need potions
    constexpr double calm = 10, need = 0.3;  // seconds without a wound; a share of the hero's life
    // `lifeBefore` starts at the greatest int, so the first tick counts as a wound and the calm
    // begins 10 seconds later.
    if (hero.nnowhp() < lifeBefore) calmFrom = runTime() + calm;
    // The shares are percents of the full life and add up. With 5000 life, the 1 for those who
    // aren't veterans gives 50 a second, and the help in need starts below 1500.
    const double share = (heals ? 1 : 0) + (runTime() >= calmFrom ? player.has(recovery) : 0) +
                         (hero.nnowhp() < need * hero.dwmaxhp() ? player.has(recoveryInNeed) : 0);
    const int life = hero.nnowhp() > 0 ? static_cast<int>(hero.dwmaxhp() * share / 100) : 0;
    if ((life > 0 && hero.nnowhp() < hero.dwmaxhp()) || hero.nnowmp() < hero.dwmaxmp())
      player.restore(life, hero.dwmaxmp() / 100);
    lifeBefore = hero.nnowhp();
  }

 private:
  // The skill of the wine that is in use, and its level.
  std::pair<int, int> wineSkill() const {
    const Levels& levels = levelsIn(character, brewing);
    const int wine = levelAt(levels, wineInUse) - 1, level = levelAt(levels, wine);
    return wine >= 0 && wine < std::ssize(wineSkills) && level > 0 ? std::pair(wineSkills[wine], level) : std::pair(0, 0);
  }
  // The wine's skill has its level from brewing. The others are looked up in a copy, so asking for
  // an unknown id adds nothing to the character.
  int levelOfSkill(int id) {
    if (const auto [wine, level] = wineSkill(); id == wine) return level;
    return skillsNow()[id];
  }
  // Returns the hero's skills by id, with their levels. In his first battle, he tries those that he will learn later.
  std::map<int, int> skillsNow() const {
    std::map<int, int> skills = character.skills;
    if (character.newcomer)
      for (const int id : skillsOf(character.job)) skills.try_emplace(id, 1);
    return skills;
  }

  // Moves the hero some steps towards a cell, as far as the way is free.
  void leap(MapCell towards, int mana) {
    constexpr int farthest = 5;
    MapCell& here = player.at.cell;
    // The direction is fixed at the start and the leap doesn't end at the target: from (10, 10)
    // towards (13, 11), each step is (1, 1), and a free way leads to (15, 15).
    const MapCell step{std::clamp(towards.x - here.x, -1, 1), std::clamp(towards.y - here.y, -1, 1)};
    for (int i = 0; i < farthest; ++i) {
      const MapCell next{here.x + step.x, here.y + step.y};
      // The way to a neighbouring cell has to be that cell alone; a detour or no way at all ends
      // the leap.
      if (player.at.grid.path(here, next) != std::vector{next}) break;
      here = next;
    }
    player.moves(player.hero.id(), {here});
    player.restore(0, mana);
    player.walks();
  }

  // Puts a skill into the first free slot, if there is one.
  void findSlot(int id) {
    if (id % skillsPerClass == angerSkill) return;
    // try_emplace leaves a taken slot as it is. If all are taken, the skill stays known without a
    // slot.
    for (int slot = attackSlot; slot <= openSlots(); ++slot)
      if (character.skillSlots.try_emplace(slot, id).second) return;
  }
  int openSlots() const { return veins(character.job, character.dragonVeins)["技能栏开放数量"]; }

  void tell() {
    fight::Skills known;
    // A copy, because the skills that a newcomer merely tries are shown in slots behind his own
    // but must not be saved there.
    std::map<int, int> slots = character.skillSlots;
    for (const auto& [id, level] : skillsNow()) {
      const TableRow row = skill_table_index(id, level);
      if (!row) continue;
      if (!character.skills.contains(id) && id % skillsPerClass != angerSkill)
        slots[attackSlot + static_cast<int>(slots.size())] = id;
      fight::Skills::Skill& skill = id % skillsPerClass == angerSkill ? *known.mutable_skill_anger() : *known.add_skill();
      skill.set_nid(id);
      skill.set_nindextble(row.key());
      // The table's default is stored when a skill is first told; from then on the player's choice
      // stands.
      skill.set_boauto(character.automatic.try_emplace(id, row["自动释放"]).first->second);
      skill.set_leftms(static_cast<int>(std::max(0., readyAt[id] - server.clock()) * 1000));
    }
    toldWine = wineSkill();
    if (const TableRow row = skill_table_index(toldWine.first, toldWine.second)) {
      known.mutable_skill_makewine()->set_nid(toldWine.first);
      known.mutable_skill_makewine()->set_nindextble(row.key());
      known.mutable_skill_makewine()->set_leftms(static_cast<int>(std::max(0., readyAt[toldWine.first] - server.clock()) * 1000));
    }
    known.mutable_slots()->insert(slots.begin(), slots.end());
    player.reply(known);
  }

  // Keeps anger from 0 to 100: 96 and 8 more make 100, and the rage skill's cost always leads to
  // 0.
  void enrage(int more) {
    player.hero.set_anger(std::clamp(player.hero.anger() + more, 0, fullAnger));
    logic::HeroRecord changed;
    changed.set_anger(player.hero.anger());
    player.reply(changed);
  }

  const TableIndex veins{mydb_dragun_tbl, {"job", "index"}};
  Player& player;
  PracticeCharacter& character;
  // By skill id, in seconds of server.clock().
  std::map<int, double> readyAt;
  int lifeBefore = std::numeric_limits<int>::max();
  double calmFrom = 0;
  static constexpr int burnsFor = 2;  // seconds after the cast
  struct {
    int skill = 0;
    MapCell cell;
    int seconds = 0;
  } wall;
  // What tell() has last sent; rest() tells again when it differs.
  std::pair<int, int> toldWine;
};

// The handlers share the Fighter and so keep it alive.
const Feature skills{[](Player& player) {
  const auto fighter = std::make_shared<Fighter>(player);
  player.on<fight::stFightAttackSkill>([fighter](const fight::stFightAttackSkill& order) { return fighter->cast(order); });
  player.on<fight::LearnSkill>([fighter](const fight::LearnSkill& request) { return fighter->learn(request.nid()); });
  player.on<fight::PutSkill>([fighter](const fight::PutSkill& request) { return fighter->put(request.nid(), request.slot()); });
  player.on<fight::CastByItself>(
      [fighter](const fight::CastByItself& request) { fighter->castByItself(request.nid(), request.boauto()); });
  player.on<fight::OpenVein>([fighter](const fight::OpenVein&) { return fighter->openVein(); });
  player.listen(player.entersMap, [fighter] { fighter->leaveWall(); });
  player.every(1, [fighter] {
    fighter->rest();
    fighter->burn();
  });
}};

const Feature mount{[](Player& player) {
  // Whoever rides already gets off, whichever mount the request names.
  player.on<logic::Ride>([&player](const logic::Ride& request) { ride(player, player.hero.rideid() ? 0 : request.rideid()); });
}};

}  // namespace

// The number is taken from the skill's description, so rewording that text can change what the
// skill does.
int percentOf(int skill) {
  return static_cast<int>(numberBefore("%", std::string(mydb_skill_tbl[skill]["技能文字说明ID|DescID"])));
}
// Bonuses for this skill, and for anger if it is the rage skill, are added together before they
// raise the percent: 150 with a bonus of 20 becomes 180.
double percentOf(const Player& player, int skill) {
  const int id = mydb_skill_tbl[skill]["技能编号|nSkillID"];
  return percentOf(skill) * (1 + (player.has(id) + (id % skillsPerClass == angerSkill ? player.has(ATAT_ANGERDAMAGE) : 0)) / 100);
}
