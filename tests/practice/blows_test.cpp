// What the pages promise, the fights of the practice world do.
#include "base/roles.h"
#include "base/tables.h"
#include "base/world.h"
#include "beginner.h"
#include "hours.h"
#include "practice/strikes.h"
#include "state/fighting.h"
#include "state/timed_events.h"
#include "state/travel.h"

namespace {

constexpr int warrior = 0, level = 45;

struct Blows : BeginnersClient {
  static double mean(const Fighter& by, const Fighter& at, double percent = 100) {
    constexpr int blows = 20'000;
    double sum = 0;
    for (int i = 0; i < blows; ++i) sum += strike(by, at, percent).damage;
    return sum / blows;
  }
  // What a monster that falls at once brings him.
  static std::int64_t gain(int monster) {
    const auto standing = [&] {
      for (const RoleRef<Role>& role : PlayerPool.getAllMonsterInScreen())
        if (role->crettypeid == monster && role->alive()) return role->id;
      return 0;
    };
    const std::int64_t before = player->character.experience;
    for (const int foe = standing(); foe && standing() == foe;) strikes(player->hero.id(), foe, 1'000'000), pass(0.1f);
    return player->character.experience - before;
  }
};

TEST_F(Blows, DoWhatEachFigureOfTheRolePagePromises) {
  begin(warrior, level);
  const Fighter hero = heroAsFighter(*player), foe = usualFighter(1, level, warrior);
  const double dealt = mean(hero, foe), taken = mean(foe, hero);
  const auto with = [&](auto change) {
    Fighter changed = hero;
    change(changed);
    return changed;
  };
  EXPECT_NEAR(mean(hero, foe, 250), 2.5 * dealt, 0.1 * dealt);
  EXPECT_NEAR(mean(with([](Fighter& he) { he.attack = {2 * he.attack.least, 2 * he.attack.most}; }), foe), 2 * dealt, 0.1 * dealt);
  EXPECT_NEAR(mean(with([](Fighter& he) { he.more = 20; }), foe), 1.2 * dealt, 0.04 * dealt);
  EXPECT_NEAR(mean(with([](Fighter& he) { he.critical = 30; }), foe), 1.3 * dealt, 0.04 * dealt);
  EXPECT_NEAR(mean(foe, with([](Fighter& he) { he.less = 20; })), 0.8 * taken, 0.04 * taken);
  EXPECT_NEAR(mean(foe, with([](Fighter& he) { he.agility = 30; })), 0.7 * taken, 0.04 * taken);
  EXPECT_LT(mean(foe, with([](Fighter& he) { he.defence[warrior] = {3 * he.defence[warrior].least, 3 * he.defence[warrior].most}; })), 0.8 * taken);
}

TEST_F(Blows, WhoeverAnEventSendsIsNoStrongerThanTheHero) {
  begin(warrior, level);
  useHourOf(tEquipEnvoy);
  send_msg_21_1(tEquipEnvoy);
  pass(8);
  const std::vector<RoleRef<Role>> foes = PlayerPool.getAllMonsterInScreen();
  ASSERT_FALSE(foes.empty());
  for (const RoleRef<Role>& foe : foes) EXPECT_LE(foe->dwLevel, level) << foe->fullname;
}

TEST_F(Blows, ANoblesBlessingBringsWhatItPromises) {
  constexpr int pheasant = 10041, field = 1004;
  begin(warrior, level);
  player->isTaken(field, {11, 12});
  pass(1);
  const std::int64_t before = gain(pheasant);
  ASSERT_GT(before, 0);
  player->character.vip = 1;
  pass(1);
  EXPECT_EQ(gain(pheasant), before * 110 / 100);
}

}  // namespace
