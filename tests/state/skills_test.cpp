/*
 * Checks when a tap on a skill slot becomes a cast. The fixture writes a small skill table, enters
 * the practice world, tells the hero his skills and slots, and notes in `casts` the skill of each
 * attack order that reaches the server. UseSkill_Player states a wish that is carried out as time
 * passes, so tests tap first and then read castsSince, which also empties the record.
 */
#include "state/skills.h"
#include "player.h"

#include "base/server_clock.h"
#include "client.h"
#include "proto/fight.pb.h"
#include "state/fighting.h"
#include "world/roles.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Skills with a cool-down of one second; the rage skill is 900. The last digit of a skill is its exclusion group.
class Skills : public Client {
 protected:
  Skills() {
    writeTable("skill",
               "编号,技能编号|nSkillID,前端施法互斥组|Forbid,技能冷却时间|CoolDownTime\n"
               "1,100,0,1000\n2,200,0,1000\n3,304,4,1000\n4,410,10,1000\n5,30400,4,1000\n9,900,0,1000\n");
    enterPracticeWorld();
    player->on<fight::stFightAttackSkill>([this](const fight::stFightAttackSkill& order) { casts.push_back(order.skillid()); });
    tell({{1, 100}, {2, 200}, {3, 304}, {4, 410}, {5, 30400}});
  }

  void tell(std::initializer_list<std::pair<int, int>> slots) {
    fight::Skills told;
    // The six skills are sent with every call, and just the slots differ. Skill 900 travels in a
    // field of its own and needs no slot.
    for (const auto& [row, id] : {std::pair(1, 100), {2, 200}, {3, 304}, {4, 410}, {5, 30400}, {9, 900}}) {
      fight::Skills::Skill& skill = id == 900 ? *told.mutable_skill_anger() : *told.add_skill();
      skill.set_nid(id);
      skill.set_nindextble(row);
    }
    for (const auto& [slot, id] : slots) (*told.mutable_slots())[slot] = id;
    player->reply(told);
    pass(0.1f);
  }
  std::vector<int> castsSince(float seconds) {
    pass(seconds);
    return std::exchange(casts, {});
  }
  HeroRecord& hero() { return *PlayerPool.getHero(); }

  std::vector<int> casts;
};

TEST_F(Skills, TheLastRequestWaitsUntilItCanBeCast) {
  UseSkill_Player(1);
  UseSkill_Player(1);
  EXPECT_THAT(castsSince(0.5f), ElementsAre(100));
  UseSkill_Player(1);
  UseSkill_Player(2);
  EXPECT_THAT(castsSince(0.3f), ElementsAre(200));
  // One wish waits at a time and a later tap replaces it. So 100 isn't cast here, although its
  // cool-down ends before that of 200.
  UseSkill_Player(1);
  UseSkill_Player(2);
  EXPECT_THAT(castsSince(2), ElementsAre(200));
}

TEST_F(Skills, AreReadyInTimeWhenTheServerSetsItsClockBack) {
  UseSkill_Player(1);
  EXPECT_THAT(castsSince(0.5f), ElementsAre(100));
  // Measured by the server's clock, the rest of one second would now last an hour longer. After
  // 0.5 + 0.6 seconds it has to be over.
  server.set(server.clock() - 3600);
  pass(0.6f);
  UseSkill_Player(1);
  EXPECT_THAT(castsSince(0.5f), ElementsAre(100));
}

TEST_F(Skills, WhatTheTableLacksRestsLikeABlow) {
  fight::Skills told;
  // Row 99 isn't in the table, so no cool-down can be read from it. Five taps within half a second
  // must still give one cast. As no slots are told, slot 1 holds the first skill.
  told.add_skill()->set_nid(700);
  told.mutable_skill(0)->set_nindextble(99);
  player->reply(told);
  pass(0.1f);
  for (int taps = 0; taps < 5; ++taps) {
    UseSkill_Player(1);
    pass(0.1f);
  }
  EXPECT_THAT(castsSince(0.1f), ElementsAre(700));
}

TEST_F(Skills, RageGoesFirst) {
  hero().Anger = 99;
  UseSkill_Player(angerSlot);
  EXPECT_THAT(castsSince(2), IsEmpty());
  hero().Anger = 100;
  UseSkill_Player(1);
  pass(0.2f);
  UseSkill_Player(1);  // the hero can't cast it yet
  // At 100 anger the rage skill takes the place of the waiting 100, and the tap on slot 2 after it
  // can't push it out.
  UseSkill_Player(angerSlot);
  UseSkill_Player(2);
  EXPECT_THAT(castsSince(2), ElementsAre(100, 900));
}

TEST_F(Skills, SomeGoWithTheNextAttack) {
  struct Case {
    int slot;
    std::vector<int> alone, withAttacks;
  };
  // Skill 304 does nothing alone and goes just before the next attack. 410 is cast at once, and
  // when it has to cool down it follows the attack. 30400 is cast at once and leaves the attacks
  // as they are.
  for (const Case& expected : {Case{3, {}, {304, 100}}, {4, {410}, {100, 410}}, {5, {30400}, {100, 100}}}) {
    UseSkill_Player(expected.slot);
    EXPECT_EQ(castsSince(0.3f), expected.alone) << expected.slot;
    UseSkill_Player(expected.slot);  // the second and the third skill cool down
    // Lets the cool-down of 30400 end; what is cast meanwhile is dropped, so that the attacks
    // alone are compared.
    if (expected.slot == 5) pass(1);
    casts.clear();
    UseSkill_Player(1);
    pass(1.2f);
    UseSkill_Player(1);
    EXPECT_EQ(castsSince(1.2f), expected.withAttacks) << expected.slot;
  }
}

TEST_F(Skills, OnlyAFreeHeroCasts) {
  hero().runByAStar(hero().logicPos.x + 5, hero().logicPos.y);
  hero().speState = 1;
  UseSkill_Player(1);
  EXPECT_FALSE(hero().stepList.empty());
  hero().speState = 0;
  UseSkill_Player(7);  // the slot is empty
  EXPECT_THAT(castsSince(0.2f), IsEmpty());
  UseSkill_Player(1);
  EXPECT_TRUE(hero().stepList.empty());
  EXPECT_THAT(castsSince(1.2f), ElementsAre(100));

  hero().runByAStar(hero().logicPos.x + 5, hero().logicPos.y);
  setAutoFight(true);
  // In auto fight a tap doesn't break off the walk as it did above, yet the skill is cast.
  UseSkill_Player(1);
  EXPECT_FALSE(hero().stepList.empty());
  EXPECT_THAT(castsSince(1.2f), ElementsAre(100));
  hero().state = "die";
  UseSkill_Player(1);
  EXPECT_THAT(castsSince(1.2f), IsEmpty());
}

TEST_F(Skills, TheServerTellsSlotsCoolDownsAndNews) {
  std::vector<int> arrived;
  const Listening listening = skillArrived.listen([&](int slot) { arrived.push_back(slot); });
  // Slot 4 gets a skill the hero doesn't have and stays empty. Slot 5 was filled by the
  // constructor and is emptied, since a message replaces the slots as a whole. The skills were
  // known before, so none counts as arrived.
  tell({{0, 100}, {1, 200}, {9, 304}, {10, 100}, {4, 77}});
  EXPECT_EQ(skillInSlot(1)->nID, 200);
  EXPECT_EQ(skillInSlot(9)->nID, 304);
  EXPECT_EQ(skillInSlot(angerSlot)->nID, 900);
  for (const int empty : {-1, 4, 5, wineSlot, 11}) EXPECT_EQ(skillInSlot(empty), nullptr);
  EXPECT_THAT(arrived, IsEmpty());

  fight::SkillCoolsDown cools;
  cools.set_skillid(200);
  cools.set_leftms(8000);
  player->reply(cools);
  cools.set_skillid(12345);
  player->reply(cools);
  pass(3);
  EXPECT_NEAR(skillInSlot(1)->coolDown(), 5, 0.1);

  fight::Skills better;
  fight::Skills::Skill& skill = *better.add_skill();
  // Skill 200 is known, but it now points to row 99 instead of 2, which makes it news in both of
  // its slots.
  skill.set_nid(200);
  skill.set_nindextble(99);
  (*better.mutable_slots())[3] = 200;
  player->reply(better);
  pass(0.1f);
  EXPECT_THAT(arrived, ElementsAre(1, 3)) << "his first skill is his blow, unless he is told another";
}

}  // namespace
