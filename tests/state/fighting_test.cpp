// What the hero does by himself, and how it gives way to the player's orders.
#include "state/fighting.h"
#include "player.h"

#include "base/local_data.h"
#include "client.h"
#include "proto/fight.pb.h"
#include "proto/logic.pb.h"
#include "state/travel.h"
#include "world/map.h"
#include "world/roles.h"
#include "world/world.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

constexpr int field = 1005, town = 1006, wolf = 30001, bandit = 30002;
// Ids from the skill table that the fixture writes. Tests cast them by slot: 1 blow, 2 blade, 3
// flame, 4 shield, 5 charge.
constexpr int blow = 10100, blade = 10500, charge = 10600, flame = 10800, shield = 20500;

// A hero on open ground. Only roles that the test adds appear; they neither move nor die.
class Fighting : public Client {
 protected:
  // Writes the skills before the hero enters, then flies him to {16, 14}, the cell from which the
  // tests measure their distances. The roles that the map brought are removed, so that no stranger
  // is chosen as a target.
  Fighting() {
    // Each skill has its own exclusion group.
    writeTable("skill",
               "编号,技能编号|nSkillID,前端施法互斥组|Forbid,技能冷却时间|CoolDownTime,是否增益技能|IsGain,"
               "技能挂接状态编号1|AttachStatusVec1\n"
               "1,10100,0,800,0,0\n2,10500,1,4000,0,0\n3,10800,10,4000,0,0\n4,20500,9,2000,1,1005\n"
               "5,10600,0,12000,0,0\n");
    enterPracticeWorld();
    travel({.to = {field, {16, 14}}, .flight = Place{field, {16, 14}}});
    pass(4);
    PlayerPool.removeAllPlayer(true);
    // Records the orders that reach the server and does no damage. That is why a foe survives
    // until a test changes its state or removes it.
    player->on<fight::stFightAttackSkill>(
        [this](const fight::stFightAttackSkill& order) { casts.push_back({order.skillid(), int(order.target())}); });
    knows({});
  }

  // Tells the client all five skills and their slots, and which of them he casts without an order.
  // Replaces what was told before.
  void knows(const std::set<int>& castByThemselves) {
    fight::Skills told;
    for (const auto& [slot, id] : {std::pair(1, blow), {2, blade}, {3, flame}, {4, shield}, {5, charge}}) {
      fight::Skills::Skill& skill = *told.add_skill();
      skill.set_nid(id);
      skill.set_nindextble(slot);
      skill.set_boauto(castByThemselves.contains(id));
      (*told.mutable_slots())[slot] = id;
    }
    player->reply(told);
    pass(0.1f);
  }
  static int appears(int kind, MapCell cell, Role::Kind type = Role::monster) {
    // Static, so ids go up by one from role to role and are not used again by the next test. Loot
    // that appears right after a foe has the foe's id plus 1.
    static int last = 90000;
    Role& role = roleAppears(++last);
    role.pType = type;
    role.crettypeid = kind;
    role.standAt(cell);
    return last;
  }
  // Forgets earlier casts first, so the result covers just this time. Afterwards casts still holds
  // the targets of the same span.
  std::vector<int> skillsCastIn(float seconds) {
    casts.clear();
    pass(seconds);
    std::vector<int> skills;
    for (const auto& [skill, target] : casts) skills.push_back(skill);
    return skills;
  }
  static HeroRecord& hero() { return *PlayerPool.getHero(); }

  std::vector<std::pair<int, int>> casts;  // skills and their targets
};

TEST_F(Fighting, SkillsOfEveryGroupWorkByThemselves) {
  const auto carriesShield = [](bool carries) {
    // A message without buffs takes the shield away, since the message carries the whole list.
    // Status 1005 is the one that the table attaches to the shield skill.
    logic::Buffs told;
    if (carries) {
      told.add_buffs()->set_statusid(1005);
      told.mutable_buffs(0)->set_lev(1);
    }
    player->reply(told);
  };
  carriesShield(true);
  knows({blade, flame, shield});
  EXPECT_THAT(skillsCastIn(3), IsEmpty()) << "he has a shield and no foe";
  carriesShield(false);
  // The shield is cast with neither a foe nor automatic fighting; that it is missing is enough.
  EXPECT_THAT(skillsCastIn(1), ElementsAre(shield));
  carriesShield(true);
  appears(wolf, {17, 14});
  setAutoFight(true);
  // Flame and blade cool down for 4 s, so in 1.5 s they can come once each, and blows fill the
  // rest.
  EXPECT_THAT(skillsCastIn(1.5f), ElementsAre(flame, blade, blow, blow));
}

TEST_F(Fighting, ATapDealsWithEachGroupInItsWay) {
  appears(wolf, {17, 14});
  // The blade doesn't strike alone: the tap marks it, and the tap on the blow then casts the blade
  // in its place.
  UseSkill_Player(2);
  EXPECT_THAT(skillsCastIn(1), IsEmpty()) << "it goes with the next blow";
  UseSkill_Player(1);
  EXPECT_THAT(skillsCastIn(1), ElementsAre(blade));
  // Flame is cast at once, unlike the blade. The second tap must not cast it again while it cools
  // down.
  for (int taps = 0; taps < 2; ++taps) UseSkill_Player(3);
  EXPECT_THAT(skillsCastIn(3), ElementsAre(flame)) << "then it waits for a blow";
}

TEST_F(Fighting, ASkillThatCoolsDownDoesntStopTheBlows) {
  appears(wolf, {17, 14});
  setAutoFight(true);
  // The first tap casts the charge, which then cools down for 12 s. The second tap comes too early
  // and has to wait without holding up the blows.
  UseSkill_Player(5);
  pass(0.3f);
  UseSkill_Player(5);
  EXPECT_THAT(skillsCastIn(4), testing::AllOf(testing::Each(blow), testing::SizeIs(testing::Ge(4))));
  // The time since the first charge is now up to 13.3 s, more than its 12 s, so the waiting order
  // is carried out.
  EXPECT_THAT(skillsCastIn(9), testing::Contains(charge));
}

TEST_F(Fighting, HeCrossesNoMapForWhoeverIsFarAboveHimWhereWeakerOnesLive) {
  const int tooStrong = appears(wolf, {16, 25});
  const RoleRef<HeroRecord> hero = PlayerPool.getHero();
  ASSERT_TRUE(lowestLevelHere());
  // Ten levels above the hero, on a map where others are within his reach, so he doesn't cross the
  // map for it.
  PlayerPool.getPlayerById(tooStrong)->dwLevel = hero->dwLevel + 10;
  setAutoFight(true);
  EXPECT_EQ(GetAutoSeletedTarget(), 0);
  // Now even the lowest monster here is 10 levels above him. If the limit still held, he would
  // find nobody at all.
  hero->dwLevel = *lowestLevelHere() - 10;
  EXPECT_EQ(GetAutoSeletedTarget(), tooStrong) << "the player has led him among them";
}

TEST_F(Fighting, WhatIsGatheredIsNoWeakMonster) {
  // Stands in the monster table with a low level, but is gathered rather than fought. Counted as a
  // monster, it would pull down the lowest level of the map.
  constexpr int root = 30901;
  ASSERT_EQ(mydb_monster_tbl[root]["MapID"], Map_GetNowMapData().MapID);
  const int weakest = mydb_monster_tbl[root]["Level"];
  // An empty optional is less than any number, so this also fails if no level is found.
  EXPECT_GT(lowestLevelHere(), weakest);
}

TEST_F(Fighting, TheQuarryComesBeforeWhoeverIsNearer) {
  const int near = appears(wolf, {17, 14}), far = appears(bandit, {20, 14});
  // Names the kind that he hunts. The wolf is 1 cell away and the bandit 4, yet the bandit comes
  // first.
  setAutoFight(true, bandit);
  EXPECT_EQ(GetAutoSeletedTarget(), far);
  pass(3);
  EXPECT_EQ(casts.back().second, far);
  roleLeaves(far);
  // Lets one frame pass and drops its casts, because the check that follows expects none.
  skillsCastIn(1 / 60.f);  // an attack may already have been on its way to the server
  EXPECT_THAT(skillsCastIn(3), IsEmpty()) << "he waits for the next one";
  PlayerPool.getPlayerById(near)->touchevent();
  pass(3);
  EXPECT_EQ(casts.back().second, near) << "but the player may want another";
  const int next = appears(wolf, {17, 15});
  SetTouchPlayer_UI_TargetSelet(next);  // like a swipe over the attack button
  pass(2);
  EXPECT_EQ(casts.back().second, next);
}

// The player selects a foe by a swipe over the attack button.
TEST_F(Fighting, HeTurnsToWhomThePlayerSelectsUntilThatOneIsDeadOrGone) {
  // With this mode other players count as hostile, which the attacker needs to be a foe at all.
  hero().pkMode = 4;
  appears(wolf, {17, 14});
  const int attacker = appears(0, {15, 14}, Role::player), king = appears(bandit, {26, 14});
  setAutoFight(true, wolf);
  pass(2);
  for (const int foe : {attacker, king}) {
    SetTouchPlayer_UI_TargetSelet(foe);
    pass(4);
    casts.clear();
    for (int taps = 0; taps < 4; ++taps) {
      // Alternates blow and flame, since both have to go to the selected foe and not to the wolf
      // beside the hero.
      UseSkill_Player(taps % 2 ? 3 : 1);
      pass(1);
    }
    EXPECT_GE(casts.size(), 4u);
    for (const auto& [skill, target] : casts) EXPECT_EQ(target, foe);
    // Dead for half a second, then standing again under the same id. The selection must have ended
    // with the death, and not merely have paused.
    PlayerPool.getPlayerById(foe)->state = "die";
    pass(0.5f);
    PlayerPool.getPlayerById(foe)->state = "stand";
    casts.clear();
    pass(4);
    ASSERT_FALSE(casts.empty());
    EXPECT_NE(casts.back().second, foe) << "who comes back is left in peace";
  }
}

TEST_F(Fighting, WhomHeLeavesFarBehindHeLeavesInPeace) {
  hero().pkMode = 4;
  appears(wolf, {8, 14});
  const int attacker = appears(0, {19, 14}, Role::player);
  setAutoFight(true);
  // At 14 the attacker is 5 cells away and is still the target. At 9 he is 10 cells away, and the
  // hero turns to the wolf at 8.
  for (const int x : {14, 9}) {  // first a few steps, then far away
    PlayerPool.getPlayerById(attacker)->touchevent();
    pass(3);
    hero().runByAStar(x, 14);
    pass(5);
    EXPECT_EQ(casts.back().second == attacker, x == 14);
  }
}

TEST_F(Fighting, AFriendStaysSelectedAndGetsWhatHelpsHim) {
  const int prey = appears(wolf, {17, 14}), friendly = appears(0, {15, 15}, Role::player);
  setAutoFight(true);
  pass(1);
  PlayerPool.getPlayerById(friendly)->touchevent();
  pass(2);
  EXPECT_EQ(GetSeletedTarget(), friendly);
  casts.clear();
  UseSkill_Player(4);
  UseSkill_Player(1);
  pass(2);
  UseSkill_Player(4);
  pass(1);
  ASSERT_FALSE(casts.empty());
  // The friend remains selected while the hero fights: the shield goes to him, and anything else
  // to the wolf.
  for (const auto& [skill, target] : casts) EXPECT_EQ(target, skill == shield ? friendly : prey);
  EXPECT_TRUE(std::ranges::count(casts, std::pair(shield, friendly)));
}

TEST_F(Fighting, WhatHelpsTheHeroIsNotForHisFoe) {
  const int foe = appears(wolf, {17, 14});
  for (const bool automatic : {true, false}) {
    setAutoFight(automatic);
    PlayerPool.getPlayerById(foe)->touchevent();
    pass(1);
    casts.clear();
    UseSkill_Player(4);
    UseSkill_Player(1);
    pass(3);
    // Target 0 stands for no other role, so the shield falls to the hero although a foe is
    // selected.
    EXPECT_THAT(casts, testing::Contains(std::pair(shield, 0)));
    EXPECT_THAT(casts, testing::Not(testing::Contains(std::pair(shield, foe))));
  }
}

// This is also true for attacks by hand. But if the player has led the hero away from a foe, that foe is no longer selected.
TEST_F(Fighting, HeGoesToWhomThePlayerHasSelectedHoweverNearOthersAre) {
  const int near = appears(wolf, {17, 14}), far = appears(bandit, {27, 14});
  SetTouchPlayer_UI_TargetSelet(far);
  // Brings him next to the wolf at 17, while the selected bandit is still 9 cells away. The blow
  // must go to the bandit all the same.
  hero().runByAStar(18, 14);  // the hero is now nearer to the foe
  pass(1);
  UseSkill_Player(1);
  pass(4);
  ASSERT_FALSE(casts.empty());
  EXPECT_EQ(casts.back().second, far);
  // An order to walk away from the bandit ends the selection, so the next blow takes the nearest
  // foe.
  hero().runByAStar(16, 14);
  pass(4);
  UseSkill_Player(1);
  pass(2);
  EXPECT_EQ(casts.back().second, near);
}

// After the revival, roles are sent again, in any order, and some time after the map. Meanwhile, a bystander may have become a
// foe.
TEST_F(Fighting, ARevivalWhereHeLiesTakesNoChoiceAway) {
  for (const Role::Kind kind : {Role::monster, Role::player}) {
    // In the second round the selected player is no foe yet. The change to mode 4 during the death
    // makes him one.
    hero().pkMode = 0;
    const int selected = appears(kind == Role::monster ? bandit : 0, {20, 14}, kind);
    setAutoFight(true);
    PlayerPool.getPlayerById(selected)->touchevent();
    pass(2);
    hero().state = "die";
    pass(2);
    hero().pkMode = 4;
    enterMap(field, hero().logicPos);
    hero().state = "stand";
    pass(0.5f);
    // The wolf returns half a second before the selected role. Taking the first foe that shows up
    // would lose the player's choice.
    const int near = appears(wolf, {17, 14});
    pass(0.5f);
    Role& again = roleAppears(selected);
    again.pType = kind;
    again.standAt({20, 14});
    pass(2);
    // A monster was chosen as a foe and is fought again. The player was chosen as a bystander, so
    // the wolf is the target, although the player is hostile by now.
    EXPECT_EQ(casts.back().second, kind == Role::monster ? selected : near);
    PlayerPool.removeAllPlayer(true);
  }
}

TEST_F(Fighting, ARivalWhomHeHasOutrunIsFoughtOnceHeIsNearAgain) {
  hero().pkMode = 4;
  const int rival = appears(0, {19, 14}, Role::player);
  SetTouchPlayer_UI_TargetSelet(rival);
  pass(0.5f);
  // At 8 the rival is 11 cells away, at 18 he is next to the hero. The selection lasts through
  // this, so he comes before the wolf.
  for (const int x : {8, 18}) {
    hero().runByAStar(x, 14);
    pass(5);
  }
  appears(wolf, {14, 14});
  setAutoFight(true);
  pass(4);
  ASSERT_FALSE(casts.empty());
  EXPECT_EQ(casts.back().second, rival);
}

TEST_F(Fighting, WhoeverIsSelectedBehindAWallKeepsNoBlowFromTheOthers) {
  // The second wolf stands at a negative row, where no path leads. The hero must give it up and
  // strike the one within reach.
  const int near = appears(wolf, {17, 14}), beyond = appears(wolf, {16, -5});
  SetTouchPlayer_UI_TargetSelet(beyond);
  for (int taps = 0; taps < 5; ++taps) {
    UseSkill_Player(1);
    pass(1);
  }
  ASSERT_FALSE(casts.empty());
  EXPECT_EQ(casts.back().second, near);
}

TEST_F(Fighting, ATapStrikesBackAtWhoStrikesFromAfar) {
  hero().pkMode = 4;
  const int archer = appears(0, {21, 14}, Role::player);
  // The first tap hits nobody, target 0, as the archer stands 5 cells off and has done nothing.
  // After his strike the same tap goes to him.
  for (const int target : {0, archer}) {
    UseSkill_Player(1);
    pass(2.5f);
    ASSERT_FALSE(casts.empty());
    EXPECT_EQ(casts.back().second, target);
    isStruckBy(archer);
  }
}

TEST_F(Fighting, ABystanderWhoHidesIsNoneTheLessOneWhenHeIsSeenAgain) {
  Role& bystander = *PlayerPool.getPlayerById(appears(0, {17, 15}, Role::player));
  setAutoFight(true);
  bystander.touchevent();
  pass(1);
  // Hidden while he is still a bystander, and seen again after the mode has changed. Coming back
  // into sight must not count as being chosen as a foe.
  bystander.feature_state.hidden = true;
  pass(1);
  hero().pkMode = 4;
  bystander.feature_state.hidden = false;
  ASSERT_EQ(GetRelation(bystander), hostile);
  pass(3);
  EXPECT_THAT(casts, IsEmpty());
}

TEST_F(Fighting, WhoWasSelectedAsNoFoeIsNotFoughtOnceHeIsOne) {
  const int prey = appears(wolf, {17, 14}), bystander = appears(0, {15, 15}, Role::player);
  setAutoFight(true);
  pass(1);
  PlayerPool.getPlayerById(bystander)->touchevent();
  pass(1);
  casts.clear();
  constexpr int everybody = 4;
  // The bystander turns hostile without a new tap. The tap before was no order to attack him, so
  // the blows must stay with the wolf.
  hero().pkMode = everybody;  // the hero defends himself against another player
  ASSERT_EQ(GetRelation(*PlayerPool.getPlayerById(bystander)), hostile);
  pass(3);
  ASSERT_FALSE(casts.empty());
  for (const auto& [skill, target] : casts) EXPECT_EQ(target, prey);
  PlayerPool.getPlayerById(bystander)->touchevent();
  pass(2);
  EXPECT_EQ(casts.back().second, bystander) << "now he is meant";
}

TEST_F(Fighting, HeFetchesNothingBetweenThePlayersTaps) {
  appears(wolf, {17, 14});
  const int thing = appears(701001, {13, 14}, Role::loot);
  for (const bool automatic : {true, false}) {
    setAutoFight(automatic);
    casts.clear();
    // The taps come one second apart, and the loot lies 3 cells away. If he went for it in the
    // pauses, he would leave the cells from 15 on and lose time for blows.
    for (int taps = 0; taps < 6; ++taps) {
      UseSkill_Player(1);
      pass(1);
      EXPECT_GE(hero().logicPos.x, 15);
    }
    EXPECT_GE(casts.size(), 6u);
  }
  setAutoFight(true);
  bool fetches = false;
  // Looks every tenth of a second, because he may come back to the wolf right after he has picked
  // it up.
  for (int tenths = 0; tenths < 60; ++tenths) {
    pass(0.1f);
    fetches |= hero().logicPos.x == 13;
  }
  EXPECT_TRUE(fetches) << thing;
}

TEST_F(Fighting, ByHimselfHeLeavesTheSummonsOfOthersAlone) {
  hero().pkMode = 4;
  const int dog = appears(wolf, {17, 14}), prey = appears(wolf, {19, 14});
  // A master's name makes the wolf a summons. It is nearer than the prey but must be passed over
  // until the player taps it.
  PlayerPool.getPlayerById(dog)->szMasterName = "青丘月";
  setAutoFight(true);
  pass(3);
  EXPECT_EQ(casts.back().second, prey);
  PlayerPool.getPlayerById(dog)->touchevent();
  pass(2);
  EXPECT_EQ(casts.back().second, dog) << "unless the player wants it";
}

TEST_F(Fighting, WhoHidesGetsAway) {
  hero().pkMode = 4;
  Role& rival = *PlayerPool.getPlayerById(appears(0, {17, 14}, Role::player));
  rival.touchevent();
  ASSERT_FALSE(skillsCastIn(1).empty());
  rival.feature_state.hidden = true;
  // Drops what was cast just before he vanished, so that the next 3 s show whether the hero has
  // really stopped.
  skillsCastIn(0.2f);  // an attack may already have been on its way
  EXPECT_THAT(skillsCastIn(3), IsEmpty());
}

TEST_F(Fighting, WhomHeHasChosenOnOneMapIsNobodyOnTheNext) {
  const int foe = appears(wolf, {17, 14});
  SetTouchPlayer_UI_TargetSelet(foe);
  travel({.to = {town, {80, 80}}, .flight = Place{town, {80, 80}}});
  pass(4);
  ASSERT_EQ(Map_GetNowMapData().MapID, town);
  // The same id now belongs to a stranger. A selection kept by id over the change of map would
  // fall on him.
  roleAppears(foe);  // maps give new ids to their roles
  EXPECT_EQ(GetSeletedTarget(), 0);
}

TEST_F(Fighting, WhoHasBeenSentAwayStaysAway) {
  const int foe = appears(wolf, {18, 14});
  for (const bool automatic : {false, true}) {
    setAutoFight(automatic);
    PlayerPool.getPlayerById(foe)->touchevent();
    ASSERT_THAT(skillsCastIn(4), testing::Not(IsEmpty()));
    hero().runByAStar(8, 14);
    // The order to walk must end the fight at once: after one frame for casts on their way, none
    // may follow while he walks.
    skillsCastIn(1 / 60.f);  // an attack may already have been on its way to the server
    EXPECT_THAT(skillsCastIn(2), IsEmpty());
    EXPECT_LE(hero().logicPos.x, 10);
    pass(3);
    // By hand he stays at 8, where he was sent. Fighting by himself he returns to the wolf once
    // the walk is done.
    EXPECT_EQ(hero().logicPos.x == 8, !automatic);
  }
  setAutoFight(false);
  pass(0.5f);
  const MapCell here = hero().logicPos;
  // The end of automatic fighting must leave no walk or old target behind that would move him now.
  pass(3);
  EXPECT_EQ(hero().logicPos, here);
}

TEST_F(Fighting, APlayerWhoRevivesIsLeftInPeace) {
  hero().pkMode = 4;
  Role& rival = *PlayerPool.getPlayerById(appears(0, {17, 14}, Role::player));
  rival.touchevent();
  EXPECT_FALSE(skillsCastIn(1).empty());
  rival.state = "die";
  pass(1);
  // He stands up under the same id, still hostile and 1 cell away. Without a new tap he must not
  // be struck again.
  rival.state = "stand";
  EXPECT_THAT(skillsCastIn(3), IsEmpty());
  rival.touchevent();
  EXPECT_FALSE(skillsCastIn(1).empty()) << "until the player attacks him again";
}

TEST_F(Fighting, WhereNobodyMayFightOneBlowTellsEnough) {
  travel({.to = {town, {30, 20}}, .flight = Place{town, {30, 20}}});
  pass(4);
  PlayerPool.removeAllPlayer(true);
  hero().pkMode = 4;
  const MapCell here = hero().logicPos;
  // The test depends on this cell: here nobody may be attacked, so orders have no effect however
  // often they are sent.
  ASSERT_EQ(Map_GetNowMapBlock(here.x, here.y), safeZone);
  Role& rival = *PlayerPool.getPlayerById(appears(0, {here.x + 1, here.y}, Role::player));
  rival.fullname = "青丘月";
  Role& dog = *PlayerPool.getPlayerById(appears(wolf, {here.x, here.y + 1}));
  dog.szMasterName = rival.fullname;
  // The rival is tapped twice because a new tap is a new order and gives one more blow, but no
  // series. His summons is treated in the same way.
  for (Role* foe : {&rival, &rival, &dog}) {
    foe->touchevent();
    EXPECT_THAT(skillsCastIn(4), ElementsAre(blow));
  }
}

TEST_F(Fighting, WhatIsOverLeadsHimNowhere) {
  hero().pkMode = 4;
  const int rival = appears(0, {17, 14}, Role::player);
  PlayerPool.getPlayerById(rival)->touchevent();
  ASSERT_FALSE(skillsCastIn(1).empty());
  roleLeaves(rival);
  // Time enough for the fight to be forgotten before the rival returns under his old id.
  pass(10);
  const MapCell here = hero().logicPos;
  Role& back = roleAppears(rival);
  back.pType = Role::player;
  back.standAt({here.x + 6, here.y});
  appears(701001, {here.x, here.y + 5}, Role::loot);
  // Automatic fighting was never on, so neither the returning rival nor the loot may move the
  // hero.
  EXPECT_THAT(skillsCastIn(4), IsEmpty());
  EXPECT_EQ(hero().logicPos, here);
}

TEST_F(Fighting, AFoeOutOfReachDoesntStopTheHunt) {
  const int beyond = appears(wolf, {16, -5});
  appears(wolf, {14, 14});
  setAutoFight(true);
  // The tap picks a foe that no path reaches. The hero has to drop it within the 8 s and go on
  // with the wolf at 14.
  PlayerPool.getPlayerById(beyond)->touchevent();
  pass(8);
  EXPECT_FALSE(skillsCastIn(2).empty());
}

TEST_F(Fighting, OtherPlayersHeFightsWhereTheyAreHisOpponentsOrIfTheyBegin) {
  hero().pkMode = 4;
  const int rival = appears(0, {18, 14}, Role::player);
  setAutoFight(true);
  EXPECT_EQ(GetAutoSeletedTarget(), 0);
  // The strike makes the rival a target for a while. The setting overrides this without ending it,
  // and after 4 s without another strike it is over.
  isStruckBy(rival);
  EXPECT_EQ(GetAutoSeletedTarget(), rival);
  Save_Local_Data(0, "keepsPeace", "1");
  EXPECT_EQ(GetAutoSeletedTarget(), 0) << "the player wants no quarrel";
  Save_Local_Data(0, "keepsPeace", "");
  pass(4);
  EXPECT_EQ(GetAutoSeletedTarget(), 0) << "he has let him alone since";
  // Only the last round makes the rival an opponent. Merely being on a battleground gives no
  // reason to attack him.
  for (const bool isOpponent : {false, true}) {
    enterBattleground(isOpponent);
    EXPECT_EQ(GetAutoSeletedTarget(), isOpponent ? rival : 0);
    leaveBattleground();
  }
}

// This is also true where there is nothing else to do, as in the illusion realm.
TEST_F(Fighting, WhoHoldsAPlaceTurnsToNobodyElseUntilHeIsLedAway) {
  enterBattleground();
  // Makes the present cell, {16, 14}, the place that he holds. The bandit 7 cells away is then
  // none of his business.
  fightHere();
  const int elsewhere = appears(bandit, {23, 14});
  // Two cells to 18 still belong to the place, even though this brings him nearer to the bandit.
  // Six cells to 10 give it up, and he then hunts the bandit from there.
  for (const int x : {18, 10}) {  // first a step, then away
    EXPECT_EQ(GetAutoSeletedTarget(), 0);
    EXPECT_THAT(skillsCastIn(2), IsEmpty());
    hero().runByAStar(x, 14);
    pass(3);
  }
  EXPECT_EQ(GetAutoSeletedTarget(), elsewhere);
}

TEST_F(Fighting, WhomHeHasFoughtDoesntKeepHimFromThePlaceThatHeIsSentToHold) {
  PlayerPool.getPlayerById(appears(wolf, {14, 14}))->touchevent();
  ASSERT_THAT(skillsCastIn(2), testing::Not(IsEmpty()));
  // fightHere runs on arrival, so the place held is {21, 14}. The wolf from the earlier fight, 7
  // cells away, must not draw him back.
  travel({.to = {field, {21, 14}}, .arrive = fightHere});
  pass(3);
  EXPECT_THAT(skillsCastIn(3), IsEmpty());
  EXPECT_EQ(hero().logicPos, (MapCell{21, 14}));
}

TEST_F(Fighting, WhoIsLedAwayFromHisFoeDoesntGoBackToCastAtHim) {
  appears(bandit, {20, 14});
  const int elsewhere = appears(wolf, {7, 14});
  setAutoFight(true);
  UseSkill_Player(3);
  // The flame was meant for the bandit at 20. The order to walk must cancel it, or he would turn
  // round to cast it instead of fighting the wolf at 7.
  hero().runByAStar(9, 14);
  pass(4);
  ASSERT_FALSE(casts.empty());
  EXPECT_EQ(casts.back().second, elsewhere);
}

TEST_F(Fighting, WhereThereIsNothingElseToDoOnlyTheSwitchEndsIt) {
  for (const bool isBattleground : {true, false}) {
    if (isBattleground) enterBattleground();
    setAutoFight(true);
    npcTouched({});
    // A talk or a walk normally ends automatic fighting. On a battleground it must go on, since
    // there is nothing else to do.
    EXPECT_EQ(autoFight->on, isBattleground) << "a talk";
    setAutoFight(true);
    travel({.to = {field, {isBattleground ? 18 : 14, 14}}});
    pass(2);
    EXPECT_EQ(autoFight->on, isBattleground) << "a walk";
    if (!isBattleground) continue;
    // The switch turns it off for good: the walk that follows must not start it again there.
    switchAutoFight();
    travel({.to = {field, {16, 14}}});
    pass(2);
    EXPECT_FALSE(autoFight->on) << "but off is off";
    leaveBattleground();
  }
}

TEST_F(Fighting, WhereNobodyLivesHeDoesntBeginToFight) {
  constexpr int ridgeCamp = 1401;
  // On the field the switch works and gives no message. It is turned off again so that the next
  // use of the switch means on.
  switchAutoFight();
  setAutoFight(false);
  EXPECT_FALSE(reads("这里没有怪物"));
  enterMap(ridgeCamp, {15, 2});  // outside its safe zone
  arrive();
  switchAutoFight();
  EXPECT_TRUE(reads("这里没有怪物"));
  EXPECT_FALSE(autoFight->on);
}

TEST_F(Fighting, WhatLiesInAGateLeadsHimToNoOtherMap) {
  const Gate& gate = nowMap().gates.front();
  const MapCell cell{gate.SPointX, gate.SPointY};
  // Puts the hero on a free cell beside the gate; of several, the last one counts. The assertion
  // below catches a gate without a free neighbour.
  for (int side = 0; side < 8; ++side)
    if (nowWalkGrid().free(beside(cell, side))) hero().standAt(beside(cell, side));
  const MapCell here = hero().logicPos;
  ASSERT_EQ(steps(here, cell), 1);
  appears(701001, cell, Role::loot);
  setAutoFight(true);
  pass(1);
  // Fetching the loot would mean stepping into the gate, which would take him to another map.
  EXPECT_EQ(hero().logicPos, here);
}

TEST_F(Fighting, HeTakesWhatLiesAroundButForWhatHeMayNot) {
  const int foe = appears(wolf, {17, 14});
  for (const MapCell cell : {MapCell{14, 14}, {16, 16}}) appears(701001, cell, Role::loot);
  PlayerPool.getPlayerById(foe)->touchevent();
  // The loot is nearer than a few steps, but while the foe stands he must strike and not gather.
  EXPECT_GE(skillsCastIn(2).size(), 2u) << "first things first";
  roleLeaves(foe);
  std::set<std::pair<int, int>> visited;
  // Collects the cells he passes, as he stops on each only briefly; a look at the end would show
  // one of the two at most.
  for (int tenths = 0; tenths < 40; ++tenths) {
    pass(0.1f);
    visited.insert({hero().logicPos.x, hero().logicPos.y});
  }
  EXPECT_TRUE(visited.contains({14, 14}) && visited.contains({16, 16}));
  const MapCell here = hero().logicPos;
  pass(2);
  EXPECT_EQ(hero().logicPos, here) << "nobody gives him either, so he lets them lie";

  // He has tried this loot in vain and leaves it alone by its id. After the change of map the id
  // belongs to something else, so the memory must have been cleared.
  const int first = foe + 1;  // the id of loot that lay on the map before
  enterMap(field, {16, 14});
  setAutoFight(true);
  Role& other = roleAppears(first);
  other.pType = Role::loot;
  other.standAt({13, 14});
  bool visits = false;
  for (int tenths = 0; tenths < 30; ++tenths) {
    pass(0.1f);
    visits |= hero().logicPos == other.logicPos;
  }
  EXPECT_TRUE(visits) << "what bears its number now is something else";
}

}  // namespace
