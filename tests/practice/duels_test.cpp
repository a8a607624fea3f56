// Fights against other players of the practice world.
#include "client.h"
#include "player.h"
#include "practice/belongings.h"
#include "practice/people.h"
#include "practice/strikes.h"
#include "state/diplomacy.h"
#include "state/insurance.h"
#include "state/king_equipment.h"
#include "state/observed.h"
#include "state/pk.h"
#include "state/travel.h"
#include "world/roles.h"

namespace {

// Lets the hero strike, kill and be slain by other players of the practice world, and checks who
// is harmed, what becomes of his name and what the slain lose. Most tests go to the field and
// choose a mode first, then act through the client or straight on the practice player. What the
// client knows lags behind the practice world, so time passes between a deed and a look at its
// result. Helpers find people by their names on the screen, so those they are asked for have to be
// near.
constexpr int field = 1005, peace = 0, infamous = 1, team = 2, guild = 3, everybody = 4;
constexpr auto beginner = "初入江湖", mate = "折柳寄北", redName = "剑舞流年";

class Duels : public Client {
 protected:
  Duels() { enterPracticeWorld(); }

  static HeroRecord& hero() { return *PlayerPool.getHero(); }
  // A fatal assertion needs a function without a result and leaves only that function, so after a
  // failure here the test itself still goes on.
  void goToField() {
    const Place place{.mapId = field, .cell = {17, 24}};
    travel({.to = place, .flight = place});
    pass(1);
    ASSERT_EQ(Map_GetNowMapData().MapID, field);
  }
  void turnTo(int mode) {
    changePkMode(mode);
    pass(0.2f);
  }
  // Gives an empty reference if nobody of that name is on the screen, which tests use to see that
  // somebody has gone.
  static RoleRef<Role> find(std::string_view name) {
    for (const RoleRef<Role>& role : PlayerPool.getAllHeroInScreen())
      if (role->fullname == name) return role;
    return {};
  }
  // Begins the fight as a tap on the foe would. The reference is taken once, so the wait watches
  // this very role and not a later bearer of the name.
  bool kills(std::string_view name) {
    const RoleRef<Role> foe = find(name);
    foe->touchevent();
    return soon(40, [&] { return !foe->alive(); });
  }
  // Hits a role, even if the client doesn't treat it as a foe.
  void strike(const RoleRef<Role>& foe) {
    constexpr int plainBlow = 101001;
    // Puts the attacker on the foe's own cell in the practice world, so that distance can't be why
    // a blow fails.
    player->at.cell = foe->logicPos;
    player->nextBlow = 10;  // not a deadly one
    player->casts(plainBlow, foe->id, foe->logicPos);
    pass(0.1f);
  }
};

TEST_F(Duels, EachModeHarmsThoseItNames) {
  goToField();
  // Mode, name and whether the blow may hurt. The same mate is spared in the guild's mode and hit
  // in everybody's, so the mode decides and not the person.
  const std::tuple<int, std::string_view, bool> cases[] = {
      {peace, redName, false}, {infamous, beginner, false}, {infamous, redName, true}, {team, mate, true},
      {guild, mate, false},    {guild, redName, true},      {everybody, mate, true}};
  for (const auto& [mode, name, harmed] : cases) {
    turnTo(mode);
    const RoleRef<Role> foe = find(name);
    ASSERT_TRUE(foe) << name;
    const int before = foe->nNowHp;
    strike(foe);
    // The blow bypasses the client's own choice of foes, so the health shows the rule of the
    // practice world and the relation that of the client. Both have to agree.
    EXPECT_EQ(foe->nNowHp < before, harmed) << mode << " " << name;
    EXPECT_EQ(GetRelation(*foe) == hostile, harmed) << "the client knows it as well";
  }
}

TEST_F(Duels, WhoHuntsMonstersHarmsNobodyBeside) {
  constexpr int sweepingBlow = 105001;
  goToField();
  turnTo(everybody);
  const RoleRef<Role> bystander = find(mate), monster = PlayerPool.getAllMonsterInScreen().front();
  const auto isHitBySweepAt = [&](const RoleRef<Role>& target) {
    const int before = bystander->nNowHp;
    // Each sweep is centred on the bystander. Only the named target differs, so it alone can
    // explain a different result.
    player->at.cell = bystander->logicPos;
    player->nextBlow = 10;  // so that the bystander lives on
    player->casts(sweepingBlow, target->id, bystander->logicPos);
    pass(0.1f);
    return bystander->nNowHp < before;
  };
  // The order matters: the second sweep names the bystander and starts a fight, after which the
  // sweep at the monster, harmless before, hits him too.
  EXPECT_FALSE(isHitBySweepAt(monster));
  EXPECT_TRUE(isHitBySweepAt(bystander));
  EXPECT_TRUE(isHitBySweepAt(monster)) << "they fight now";
}

TEST_F(Duels, KillingTheHarmlessMakesInfamousAndBringsRevenge) {
  goToField();
  turnTo(infamous);
  const int before = hero().pkValue;
  ASSERT_TRUE(kills(redName));
  pass(0.6f);
  EXPECT_EQ(hero().pkValue, before) << "nobody minds";
  EXPECT_EQ(hero().infamy, Role::honest);
  turnTo(everybody);
  ASSERT_TRUE(kills(mate));
  pass(0.6f);
  EXPECT_GT(hero().pkValue, before);
  EXPECT_EQ(hero().infamy, Role::greyName);

  turnTo(peace);
  EXPECT_TRUE(soon(10, [] { return !find(mate); }));
  // Full health first, so that the wait below ends with a new wound and not with one left from the
  // fight.
  player->restore(hero().dwMaxHP, 0);
  pass(0.1f);
  EXPECT_TRUE(soon(40, [] { return hero().nNowHp < hero().dwMaxHP; }));
}

TEST_F(Duels, AWarBetweenGuildsHasFoesToMeetAndCountsWhoFalls) {
  // Returns a copy, so the counts kept in before and after don't change when a later report
  // arrives.
  const auto report = [] {
    send_msg_6_97();
    pass(0.2f);
    return *ClanDiplomacyInfo->war;
  };
  ASSERT_TRUE(ClanDiplomacyInfo->isAtWar());
  const GuildWar before = report();
  goToField();
  turnTo(guild);
  // Collects names instead of roles, and looks at the screen anew with each call.
  const auto foes = [&] {
    std::vector<std::string> names;
    for (const RoleRef<Role>& role : PlayerPool.getAllHeroInScreen())
      if (role->szClanName == before.other.sClanName) names.push_back(role->fullname);
    return names;
  };
  ASSERT_FALSE(foes().empty());
  const std::string foe = foes().front();
  const int infamy = hero().pkValue;
  strike(find(foe));
  // His loss of health shows that the foe has struck back, which must not cost the foe his honest
  // name.
  ASSERT_TRUE(soon(20, [] { return hero().nNowHp < hero().dwMaxHP; }));
  pass(0.6f);
  EXPECT_EQ(find(foe)->infamy, Role::honest) << "he may strike back";
  ASSERT_TRUE(kills(foe));
  pass(0.6f);
  EXPECT_EQ(hero().pkValue, infamy);
  EXPECT_EQ(hero().infamy, Role::honest);
  // Two deaths, of which one counts: if the other guild had 5 kills before, it has 6 afterwards,
  // not 7.
  heroSlain(foe);
  heroSlain(mate);  // who is in no war with him
  const GuildWar after = report();
  EXPECT_EQ(after.my.dwKill, before.my.dwKill + 1);
  EXPECT_EQ(after.other.dwKill, before.other.dwKill + 1);
  // A sum over the present members would shrink here, so the count has to be kept apart from them.
  player->character.guild.members.clear();
  EXPECT_EQ(report().my.dwKill, after.my.dwKill) << "what members have done counts after they have gone";
}

TEST_F(Duels, NobodyIsHarmedInASafeZone) {
  turnTo(everybody);
  RoleRef<Role> foe;
  // The hero is left out, for he may stand in the safe zone as well. If several others do, the
  // last one is taken.
  for (const RoleRef<Role>& role : PlayerPool.getAllHeroInScreen())
    if (role->id != hero().id && Map_GetNowMapBlock(role->logicPos.x, role->logicPos.y) == safeZone) foe = role;
  ASSERT_TRUE(foe);
  const int before = foe->nNowHp;
  strike(foe);
  EXPECT_EQ(foe->nNowHp, before);
  EXPECT_TRUE(reads("安全区内无法攻击其他玩家"));
}

TEST_F(Duels, WhoHasComeToASafeZoneRecoversThere) {
  goToField();
  turnTo(everybody);
  const RoleRef<Role> foe = find(mate);
  strike(foe);
  ASSERT_LT(foe->nNowHp, foe->dwMaxHP);
  // Declares each cell of the map safe, so the wounded foe is in a safe zone without walking to
  // one.
  player->at.map.safe.assign(player->at.map.safe.size(), true);
  EXPECT_TRUE(soon(10, [&] { return foe->nNowHp == foe->dwMaxHP; }));
}

TEST_F(Duels, WhoIsSlainLosesAPieceUnlessItIsInsured) {
  goToField();
  // Counts in the practice character itself, both ordinary gear and the king's pieces, so it
  // doesn't wait for the client to hear of a loss.
  const auto worn = [] {
    return std::ranges::count_if(player->character.items, [](const auto& entry) {
      return entry.second.btLocation == LocationType::EQUIP || entry.second.btLocation == LocationType::KINGCAST;
    });
  };
  const auto all = worn();
  const std::size_t before = PackageInfo.getBagList().size();
  heroSlain(redName);
  pass(0.2f);
  EXPECT_EQ(worn(), all - 1);
  ASSERT_FALSE(InsuredInfo->dropItemLog.empty());
  EXPECT_NE(InsuredInfo->dropItemLog[0].find(redName), std::string::npos);
  EXPECT_TRUE(reads("掉落")) << "what he has lost";
  player->takenTo(field, {30, 30});  // he revives elsewhere on the map
  pass(1);
  RoleRef<Role> thing;
  for (const auto& [id, role] : PlayerPool.playerList)
    if (role->pType == Role::loot) thing = role;
  ASSERT_TRUE(thing);
  thing->touchevent();
  EXPECT_TRUE(soon(20, [&] { return PackageInfo.getBagList().size() == before + 1; })) << "he may fetch it";

  // Insures what isn't insured yet, the ordinary positions first and the king's slots after them.
  for (int position = 0; position < Insurance::kingPositions + kingSlots; ++position)
    if (!InsuredInfo->positions.contains(position)) send_InsuredPosMsg(position);
  player->character.grown["insurance"][-1] = 100'000;
  pass(0.2f);
  heroSlain(redName);
  pass(0.2f);
  // Still one less than at first: the piece he fetched lies in his bag and isn't worn again, so
  // this death has taken nothing.
  EXPECT_EQ(worn(), all - 1);
  EXPECT_LT(InsuredInfo->totalPremium, 100'000);

  // With the ordinary gear gone and the insurance cleared, only a piece of the king's can be lost.
  alter(*player, [](PracticeCharacter& character) {
    std::erase_if(character.items, [](const auto& entry) { return entry.second.btLocation == LocationType::EQUIP; });
  });
  player->character.grown["insurance"].clear();
  const auto ofKings = worn();
  ASSERT_GT(ofKings, 0);
  heroSlain(redName);
  EXPECT_EQ(worn(), ofKings - 1);
}

TEST_F(Duels, WhoHasARedNameHasKilledOthers) {
  goToField();
  EXPECT_EQ(find(redName)->infamy, Role::redName);
  SendMsg_2_75(idOf(*findPerson(redName)));
  pass(0.2f);
  EXPECT_GE(OtherInfo->hero.pkValue, redFrom);
}

}  // namespace
