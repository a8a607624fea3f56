// The taoist's dog. It comes when the hero calls it, stays near the hero, and bites the foe whom the hero has struck last.
#include "base/text.h"
#include "practice/player.h"
#include "practice/skills.h"
#include "practice/strikes.h"
#include "proto/pet.pb.h"
#include "world/roles.h"

namespace {

constexpr int callsDog = 30600, looksLike = 30600;

struct Dog {
  int id = 0;  // 0: it isn't there
  MapCell at;
  int mode = 0;         // 0 attacks, 1 waits
  double strength = 0;  // in percent of the hero's
  int foe = 0;          // the target that the hero has struck last, with `ground` as its place
  MapCell ground;
};

// Returns a free cell beside the hero, or his own if there is none.
MapCell besideHero(const Player& player) {
  for (const int direction : {2, 6, 3, 5, 1, 7, 0, 4})
    if (const MapCell cell = beside(player.at.cell, direction); player.at.grid.free(cell)) return cell;
  return player.at.cell;
}

void tell(Player& player, const Dog& dog) {
  about_pet_pb::Pet told;
  told.set_able(dog.id != 0);
  told.set_stat(dog.mode);
  player.reply(told);
}

const Feature pet{[](Player& player) {
  const auto dog = std::make_shared<Dog>();
  player.listen(player.hits, [dog](int, int foe) { dog->foe = foe; });  // comes before the foe's death
  player.listen(player.casts, [dog, &player](int skill, int, MapCell cell) {
    if (mydb_skill_tbl[skill]["是否增益技能|IsGain"] == 0) dog->ground = cell;
    if (mydb_skill_tbl[skill]["技能编号|nSkillID"] != callsDog) return;
    dog->strength = percentOf(player, skill);  // another call makes a dog that is there as strong as the hero's skill is by now
    if (dog->id) return;
    *dog = {newRoleId(), besideHero(player), dog->mode, dog->strength};
    logic::RoleAppears role;
    role.set_id(dog->id);
    role.set_ptype(Role::monster);
    role.set_crettypeid(looksLike);
    role.set_fullname(utf2asc("灵犬"));
    role.set_szmastername(player.hero.fullname());
    role.set_dwlevel(player.hero.dwlevel());
    role.set_dwmaxhp(1000);
    role.set_nnowhp(1000);
    *role.mutable_logicpos() = told(dog->at);
    player.reply(role);
    tell(player, *dog);
  });
  player.listen(player.entersMap, [dog, &player] {  // the dog stays behind
    if (std::exchange(dog->id, 0)) tell(player, *dog);
  });
  player.on<about_pet_pb::stChangeStat>([dog, &player](const about_pet_pb::stChangeStat& wanted) {
    dog->mode = wanted.stat();
    tell(player, *dog);
  });
  for (Event<int>* end : {&player.slays, &player.defeats}) player.listen(*end, [dog](int) { dog->foe = 0; });
  player.every(0.5, [dog, &player] {
    if (!dog->id) return;
    if (dog->at == player.at.cell) return void(walk(player, dog->id, dog->at, besideHero(player), 1));
    const bool hunts = dog->foe && dog->mode == 0 && steps(dog->ground, player.at.cell) <= 8;
    const MapCell goal = hunts ? dog->ground : player.at.cell;
    if (steps(dog->at, goal) <= 2) {
      if (hunts) strikes(heroAsFighter(player, dog->id), dog->foe, dog->strength / 2);  // half, since it bites twice a second
      return;
    }
    walk(player, dog->id, dog->at, goal, 3);
  });
}};

}  // namespace
