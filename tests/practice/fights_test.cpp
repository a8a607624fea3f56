// Fights in the practice world, with the player's taps.
#include <functional>
#include <limits>
#include <optional>
#include <set>

#include "base/messages.h"
#include "client.h"
#include "hours.h"
#include "player.h"
#include "practice/belongings.h"
#include "practice/fellows.h"
#include "practice/growing.h"
#include "practice/reward_lists.h"
#include "practice/rounds.h"
#include "practice/skills.h"
#include "practice/strikes.h"
#include "practice/today.h"
#include "proto/dungeons.pb.h"
#include "proto/festivals.pb.h"
#include "proto/fight.pb.h"
#include "proto/logic.pb.h"
#include "proto/login.pb.h"
#include "proto/quests.pb.h"
#include "screens/bosses.h"
#include "screens/kit/activity_hub.h"
#include "state/abyss.h"
#include "state/activities.h"
#include "state/activity_types.h"
#include "state/battle_will.h"
#include "state/boss_map.h"
#include "state/boss_travel.h"
#include "state/bosses.h"
#include "state/break_sky.h"
#include "state/buffs.h"
#include "state/contests.h"
#include "state/death.h"
#include "state/dungeons.h"
#include "state/entrances.h"
#include "state/fighting.h"
#include "state/floor_instances.h"
#include "state/gains.h"
#include "state/items.h"
#include "state/jialan.h"
#include "state/known_items.h"
#include "state/martial_contest.h"
#include "state/potions.h"
#include "state/quests.h"
#include "state/skills.h"
#include "state/talents.h"
#include "state/timed_events.h"
#include "state/travel.h"
#include "world/roles.h"
#include "world/world.h"

namespace {

// Plays whole fights through the client and checks what the player would then see. Tests tap, send
// messages or switch automatic fighting on and off, let time go by with pass or soon, and read the
// outcome. The hero has two sides here: player is the practice world's record, which tests also
// change directly, while hero() and PlayerPool hold what the client knows. A change on one side
// needs a moment before the other shows it, so a short wait usually stands between an act and its
// check. Fixtures set the hero's job and take away what would end a fight too soon.
constexpr int rose = 801006, field = 1005, mountain = 1007, wolf = 30001, bandit = 30005, boss = 30201;

// The hero is made weak enough here that fights last for seconds, so tests can watch them go on,
// break off and begin again. Helpers that look for monsters see only those that the client has on
// its screen.
class Fights : public Client {
 protected:
  // The character has to be on the account before the world is entered, and his job with him. His
  // strength is changed afterwards, because it is reached through player.
  explicit Fights(int job = 0) {
    practiceAccounts()["visitor"].characters.emplace(1, PracticeCharacter{.id = 1, .name = "青衫客", .job = job});
    enterPracticeWorld();
    // Else, bosses would fall at his first blow, and hardly hurt him.
    player->character.grown[washedPositions] = {{1000 + ATAT_DAMAGEUP, -6000}, {1000 + ATAT_DAMAGEDOWN, -2000}};
    // The line above writes straight into the character's record, so his new strength has to be
    // passed on before the first fight.
    tellStrength(*player);
    for (const PotionKind kind : potionKinds) choosePotion(kind, 0);  // otherwise, potions would keep him alive
  }

  static HeroRecord& hero() { return *PlayerPool.getHero(); }
  // The same place serves as the goal and as the flight, which spares the hero the walk. The
  // assertion at the end leaves just this helper when it fails; the calling test runs on and fails
  // where it misses its monster.
  void flyTo(int monster) {
    const Place place = placeOfMonster(monster);
    travel({.to = place, .flight = place});
    pass(1);
    ASSERT_EQ(Map_GetNowMapData().MapID, place.mapId);
  }
  // Arriving somewhere can set the hero fighting by himself. The second that goes by first lets
  // that happen, so that switching it off afterwards lasts.
  void standBy() {
    pass(1);
    setAutoFight(false);
  }
  // Gives an empty reference if no living monster of that kind is on the screen, so callers check
  // it unless they know that one is there. Distance counts from the hero's cell as the client has
  // it. Of two that are equally near, the first found stays, since only a smaller distance
  // replaces it.
  static RoleRef<Role> nearest(int monster) {
    RoleRef<Role> found;
    for (const RoleRef<Role>& role : PlayerPool.getAllMonsterInScreen())
      if (role->crettypeid == monster && role->alive() &&
          (!found || steps(hero().logicPos, role->logicPos) < steps(hero().logicPos, found->logicPos)))
        found = role;
    return found;
  }
  // Adds as much as his whole life holds, so it needn't know how much he has lost. It goes to the
  // practice world's side, and hero() shows it a little later.
  static void heal() { player->restore(player->hero.dwmaxhp(), 0); }
  // Becomes true as soon as the nearest monster of that kind has less than its full life, which
  // has to happen within 15 seconds. While none is in sight, the first half of the condition keeps
  // the second from reading an empty reference.
  bool fightsWhenSentAgainst(int monster) {
    const Place ground = placeOfMonster(monster);
    travel({.to = ground, .arrive = fightHere, .flight = ground});
    return soon(15, [monster] { return nearest(monster) && nearest(monster)->nNowHp < nearest(monster)->dwMaxHP; });
  }
};

TEST_F(Fights, ATapOnAMonsterSendsTheHeroAgainstItUntilItIsDead) {
  alter(*player, [](PracticeCharacter& character) { character.items.clear(); });  // with his sword, a single blow would be enough
  for (const int blade : {10400, 10500}) castByItself(blade, false);              // plain attacks take longer
  flyTo(bandit);
  const RoleRef<Role> foe = nearest(bandit);
  // He goes eight cells away first, so that the tap has to bring him back before he can strike.
  hero().runByAStar(hero().logicPos.x, hero().logicPos.y - 8);
  pass(3);
  const std::int64_t experience = hero().i64NowExp;
  foe->touchevent();
  EXPECT_EQ(GetSeletedTarget(), foe->id);
  EXPECT_TRUE(soon(5, [&] { return foe->nNowHp < foe->dwMaxHP; }));
  EXPECT_LE(steps(hero().logicPos, foe->logicPos), 2);
  // The reference turns empty once the role is gone, so this waits for the end of the foe and not
  // just for its last wound.
  EXPECT_TRUE(soon(15, [&] { return !foe; }));
  EXPECT_GT(hero().i64NowExp, experience);

  // Walking away ends the fight.
  const RoleRef<Role> next = nearest(bandit);
  next->touchevent();
  // He has a moment to take up the fight, since walking away must end something that has begun.
  pass(0.3f);
  hero().runByAStar(hero().logicPos.x, hero().logicPos.y - 9);
  pass(4);
  // Blows that were still under way have had four seconds to land. From here on, three more
  // seconds must leave the monster's life as it is.
  const int life = next->nNowHp;
  pass(3);
  EXPECT_EQ(next->nNowHp, life);
  EXPECT_LT(hero().nNowHp, hero().dwMaxHP) << "they fight back";
}

// The same hero with job 1, who strikes from afar and needs mana for his spells.
struct Mage : Fights {
  Mage() : Fights(1) {}
};
// The same hero with job 2. His helper keeps hold of the boss that is nearest at first, so before
// and after belong to the same one. A boss must be in sight when it is called, and a boss that
// gained life would give a negative loss.
struct Taoist : Fights {
  Taoist() : Fights(2) {}
  // Returns the life that the boss loses while the player does nothing.
  int loss(float seconds) {
    const RoleRef<Role> foe = nearest(boss);
    const int before = foe->nNowHp;
    pass(seconds);
    return before - foe->nNowHp;
  }
};

TEST_F(Taoist, PoisonGoesOnHurting) {
  constexpr int poison = 303001;
  flyTo(boss);
  // Without this, a hero who struck the boss by himself would pass for poison.
  EXPECT_EQ(loss(2), 0);
  player->casts(poison, nearest(boss)->id, nearest(boss)->logicPos);
  // Whatever the cast does at once is over before the measuring starts, so the loss that follows
  // comes from what lasts.
  pass(0.1f);
  EXPECT_GT(loss(2), 0);
}

TEST_F(Taoist, ATalentLetsPoisonSpread) {
  // The poison puts a different status on its victims with the talent and without it, which lets
  // the two casts be told apart though the first may still be working.
  constexpr int poison = 303001, alone = 1101, spreads = 1009, wolves = 4;
  flyTo(wolf);
  standBy();
  // Counts monsters, not buffs: one that carries the same status twice still counts once.
  const auto poisoned = [](int status) {
    return std::ranges::count_if(PlayerPool.getAllMonsterInScreen(), [=](const RoleRef<Role>& foe) {
      return std::ranges::count(buffsOf(foe->id), status, &BuffRecord::statusid) > 0;
    });
  };
  for (int i = 0; i < wolves; ++i) player->monsterAppears(wolf, player->at.cell, 1000);  // they stay together, and live on
  pass(3);
  const auto cast = [=] {
    player->casts(poison, nearest(wolf)->id, nearest(wolf)->logicPos);
    pass(0.1f);
  };
  cast();
  EXPECT_EQ(poisoned(alone), 1);
  // The talent's level is written directly into the character, so the next cast of the same skill
  // already has it.
  levelsOf(*player, godWeapon)[groupPoison] = 1;
  cast();
  // Wolves that belong to this ground may stand close enough to be poisoned too, so there can be
  // more than the four that were called.
  EXPECT_GE(poisoned(spreads), wolves);
}

TEST_F(Mage, AWallOfFireBurnsForAWhileAndStaysBehind) {
  constexpr int wall = 20300, pig = 32212;
  flyTo(wolf);
  standBy();
  int burnt = 0;
  // Wolves live here as well, and wounds of theirs must not count as burns.
  const Listening wounds = player->wounds.listen([&](int monster, const Blow&) { burnt += monster == pig; });
  // Calls a pig that outlives the fire, puts the hero on its cell and casts the wall there. The
  // count goes back to zero just before the cast, so it holds only what happens from then on. The
  // seconds given are those that pass after the cast.
  const auto burn = [&](float seconds) {
    player->monsterAppears(pig, player->at.cell, 10'000);
    pass(0.5f);
    player->at.cell = nearest(pig)->logicPos;
    player->attributes[ATAT_NICE] = 10'000;  // he never misses
    burnt = 0;
    castSkill(wall, 0, player->at.cell);
    pass(seconds);
  };
  // The will to fight must grow with the cast but not with the burns that follow. It is therefore
  // read three times: before the cast, just after it, and when the wall has burned for five more
  // seconds.
  const int will = battleWill->zhanyiAngerVal;
  burn(0.1f);
  ASSERT_GT(burnt, 0);
  const int gathered = battleWill->zhanyiAngerVal;
  EXPECT_GT(gathered, will);
  pass(5);
  EXPECT_GE(burnt, 2) << "for as long as it stands there";
  EXPECT_EQ(battleWill->zhanyiAngerVal, gathered) << "he has cast it once";

  // With the half second that burn waits, 7.6 seconds lie between the first cast and the second.
  pass(2);
  burn(0.1f);
  const int before = burnt;
  // Two pigs have been called by now, so a single burst of fire can make two wounds. Three would
  // mean that the wall had already burned more than once, and the check after the change of map
  // would then say little.
  ASSERT_LT(before, 3);
  // The hero goes to the same cell on another map, and a fresh pig stands there. If the wall were
  // known by its cell alone, it would burn this one.
  player->takenTo(field, player->at.cell);
  player->monsterAppears(pig, player->at.cell, 10'000);
  pass(4);
  EXPECT_EQ(burnt, before);
}

TEST_F(Taoist, HisDogBitesWhomHeFightsUntilItIsToldToWait) {
  constexpr int callsDog = 306001, charm = 301001;
  flyTo(boss);
  player->casts(callsDog, 0, {});
  pass(1);
  // The dog is there but has been shown no foe yet, so the boss must keep its life.
  EXPECT_EQ(loss(2), 0);
  player->casts(charm, nearest(boss)->id, nearest(boss)->logicPos);
  // The charm may hurt the boss itself. After three seconds that is over, and what the boss loses
  // from then on is the dog's work.
  pass(3);
  EXPECT_GT(loss(2), 0);
  // The dog is told to wait through its button on the screen, as a player would do it, and not by
  // a message.
  tap("待命");
  pass(0.2f);
  EXPECT_EQ(loss(2), 0);
}

TEST_F(Taoist, HisDogComesBackFromAFoeThatHasFallen) {
  constexpr int callsDog = 306001, charm = 301001, pig = 32212;
  // Looks through all roles the client knows, since the dog is found by its name. Without a dog it
  // gives an empty cell, which the checks on distance are meant to catch.
  const auto dog = [] {
    for (const auto& [id, role] : PlayerPool.playerList)
      if (role->fullname == "灵犬") return role->logicPos;
    return MapCell();
  };
  player->takenTo(field, player->at.cell);
  player->casts(callsDog, 0, {});
  pass(0.2f);
  EXPECT_EQ(steps(dog(), player->at.cell), 1) << "it needs a cell of its own";
  // The pig stands four cells away and has hardly any life, so that the charm alone fells it. A
  // dog that stayed at its side would be too far off for the last check, which allows two steps.
  const MapCell far{player->at.cell.x + 4, player->at.cell.y};
  player->monsterAppears(pig, far, 0.0001);
  pass(0.2f);
  player->casts(charm, nearest(pig)->id, nearest(pig)->logicPos);
  pass(0.2f);
  ASSERT_FALSE(nearest(pig)) << "it has fallen";
  pass(4);
  EXPECT_LE(steps(dog(), player->at.cell), 2);
}

TEST_F(Taoist, HisDogBitesAsHardAsHisSkillPromisesByNow) {
  constexpr int callsDog = 306001, raisedOnce = callsDog + 1, charm = 301001;
  double inASecond = 0;
  // The percentage of a single bite is doubled, as two bites make up a second. Strikes of others
  // aren't sorted out; the last one heard counts. The three seconds below leave time for bites
  // after the charm's own strike.
  const Listening bites = strikes.listen([&](const Fighter&, int, double percent) { inASecond = 2 * percent; });
  flyTo(boss);
  // The raised skill is the next number, 306002 after 306001. Calling with it while the first dog
  // is still there must change how hard it bites, so the order of the two matters.
  for (const int skill : {callsDog, raisedOnce}) {
    player->casts(skill, 0, {});
    player->casts(charm, nearest(boss)->id, nearest(boss)->logicPos);
    pass(3);
    EXPECT_EQ(inASecond, percentOf(skill)) << skill;
  }
}

TEST_F(Taoist, HealingBringsBackWhatItsWordsPromise) {
  constexpr int healing = 30200;
  // Half his life goes first, so that the healing has room and isn't cut off at his full life.
  player->restore(-hero().dwMaxHP / 2, 0);
  pass(0.1f);
  const int before = hero().nNowHp;
  UseSkill_Player(slotOf(healing).value());
  pass(0.5f);
  // The words promise twelve percent of his full life. With 1000 that is 1000 * 12 / 100 = 120,
  // from 500 to 620. Multiplying first keeps the whole-number division from losing it. The check
  // is exact, so nothing else may wound or heal him in this half second.
  EXPECT_EQ(hero().nNowHp, before + hero().dwMaxHP * 12 / 100);
}

TEST_F(Taoist, HealsHisTeamAsWell) {
  constexpr int healing = 30200;
  seekOpponents(threesMatch);
  ASSERT_TRUE(soon(20, [] { return PlayerPool.getAllMonsterInScreen().size() >= 3; })) << "his dog may be there, too";
  // He stands idle from here on, so that the healing below is the one cast by the test.
  setAutoFight(false);
  RoleRef<Role> mate;
  for (const RoleRef<Role>& role : PlayerPool.getAllHeroInScreen())
    if (fellowsOf(*player).find(role->id)) mate = role;
  // The mate must have lost more than a fifth of his life, or there would be nothing to see when
  // he is healed. The opponents see to that.
  ASSERT_TRUE(soon(30, [&] { return mate->nNowHp < mate->dwMaxHP * 4 / 5; }));
  const int life = mate->nNowHp;
  UseSkill_Player(slotOf(healing).value());
  EXPECT_TRUE(soon(1, [&] { return mate->nNowHp > life; }));
}

TEST_F(Taoist, HealsHimselfInAnAutomaticFightOnlyWhenHeIsHurt) {
  constexpr int healing = 302001;
  int heals = 0;
  const Listening casts = player->casts.listen([&](int skill, int, MapCell) { heals += skill == healing; });
  flyTo(wolf);
  setAutoFight(true);
  // The count isn't set back between the two rounds, so 0.9 has to come first: no healing may
  // happen there, and some must happen at 0.5. The line between them lies at 0.8.
  for (const double life : {0.9, 0.5}) {
    for (int tenths = 0; tenths < 100; ++tenths) {
      // Holds his life at the wanted share for ten seconds, whatever foes or healing do to it.
      // With a full life of 1000 and a share of 0.9, he gets 30 if he has 870, and loses 100 if he
      // has 1000.
      player->restore(static_cast<int>(life * hero().dwMaxHP) - player->hero.nnowhp(), 0);
      pass(0.1f);
    }
    EXPECT_EQ(heals > 0, life < 0.8) << life;
  }
}

TEST_F(Mage, WithoutManaHeGoesOnWithPlainBlows) {
  constexpr int thunder = 20200, plainBlow = 201001;
  // Takes away as much mana as he can hold at most, so nothing is left however much he had.
  const auto exhaust = [] { player->restore(0, -hero().dwMaxMP), pass(0.1f); };
  std::map<int, int> cast;
  const Listening casts = player->casts.listen([&](int skill, int, MapCell) { ++cast[skill]; });
  flyTo(wolf);
  standBy();
  // He may have cast something between his arrival and the moment he was told to stand by.
  cast.clear();
  exhaust();
  // This goes through the client, which knows that he has no mana, says so and sends nothing.
  UseSkill_Player(slotOf(thunder).value());
  EXPECT_TRUE(reads("法力不足，无法施放该技能"));
  // The client's own check is passed by here, so the practice world has to refuse the spell
  // itself.
  castSkill(thunder, 0, hero().logicPos);  // by a client that hasn't heard of his mana
  pass(0.1f);
  EXPECT_TRUE(cast.empty());
  // A spell that was refused must not make him wait as if he had cast it.
  EXPECT_EQ(knownSkill(thunder)->coolDown(), 0);

  pass(5);
  // His mana goes before automatic fighting starts; otherwise the first cast could still be a
  // spell, and the count of different skills would be wrong.
  exhaust();
  cast.clear();
  setAutoFight(true);
  // A hundred rounds of a tenth of a second keep him without mana for ten seconds, since it would
  // come back by itself.
  for (int tenths = 0; tenths < 100; ++tenths) exhaust();
  EXPECT_GT(cast[plainBlow], 3);
  EXPECT_EQ(cast.size(), 1);
  EXPECT_FALSE(reads("法力不足，无法施放该技能")) << "he chooses what he can pay";
  // Nothing drains him any longer. A second kind of skill in the list shows that he returns to his
  // spells without being told.
  EXPECT_TRUE(soon(10, [&] { return cast.size() > 1; })) << "his mana comes back";
}

TEST_F(Mage, HisSpellsLookDifferentWhereTheyHit) {
  constexpr int pig = 32212;
  flyTo(wolf);
  standBy();
  // Looks for a picture anywhere below a node and calls itself for the children. That is why it is
  // a std::function with a name: a plain lambda held by auto couldn't refer to itself like this.
  const std::function<bool(const Node&, std::string_view)> shows = [&](const Node& node, std::string_view picture) {
    const auto* image = dynamic_cast<const Image*>(&node);
    return (image && image->path() == picture) ||
           std::ranges::any_of(node.children(), [&](const Held<Node>& child) { return shows(*child, picture); });
  };
  for (const auto& [spell, picture] :
       {std::pair(20100, "rays"), std::pair(20200, "bolt"), std::pair(20300, "flames"), std::pair(20400, "frost")}) {
    player->monsterAppears(pig, player->at.cell, 10'000);
    pass(0.5f);
    castSkill(spell, nearest(pig)->id, player->at.cell);
    // The spell's own picture has to turn up somewhere on the map, for example
    // skin/effects/rays.png for the first. The search is repeated until then, because a spell may
    // take a moment to reach its foe.
    EXPECT_TRUE(soon(1.5f, [&] { return shows(G_MapLayer(), "skin/effects/" + std::string(picture) + ".png"); })) << spell;
  }
}

// What the offer gives depends on the hero's job, so the bag is searched for the staff in
// particular. It must hold exactly one more than before.
TEST_F(Mage, BuysTheWeaponOfHisClass) {
  constexpr int valuePacks = 2401, dearest = 4, staff = 901105;
  const int before = PackageInfo.getBagItemNumNotInBaiTan(staff);
  send_msg_28_18(valuePacks, dearest);
  pass(0.5f);
  EXPECT_EQ(PackageInfo.getBagItemNumNotInBaiTan(staff), before + 1);
}

TEST_F(Mage, ComesToABossByStrikingItFromAfar) {
  const Place ground{mountain, {23, 30}};
  travel({.to = ground, .flight = ground});
  standBy();
  ASSERT_TRUE(nearest(boss));
  // If the boss's map were open already, its opening below would prove nothing.
  ASSERT_FALSE(*bossMap);
  nearest(boss)->touchevent();
  // The map has to belong to the very boss that he struck. The first half guards against reading
  // it while there is none.
  EXPECT_TRUE(soon(10, [] { return *bossMap && (*bossMap)->boss == boss; }));
}

TEST_F(Mage, LeapsAsFarAsTheWayIsFree) {
  constexpr int leaping = 20600;
  const MapCell start = hero().logicPos;
  UseSkill_Player(slotOf(leaping).value());
  pass(1);
  EXPECT_GT(steps(start, hero().logicPos), 1);
  // The client shows the leap at once, but the practice world has to agree on the cell where it
  // ends, or his next step would start from the wrong place.
  EXPECT_EQ(hero().logicPos, player->at.cell);
}

TEST_F(Fights, AutomaticFightingClearsTheGroundAndPicksUpWhatLiesThere) {
  flyTo(wolf);
  EXPECT_NE(GetAutoSeletedTarget(), 0);
  setAutoFight(true);
  const std::int64_t gold = hero().dwGold;
  // The ground counts as cleared as soon as no living wolf is in sight, even if it is just for a
  // moment before others come.
  EXPECT_TRUE(soon(40, [&] { return !nearest(wolf); }));
  EXPECT_TRUE(soon(10, [&] { return hero().dwGold > gold; }));
  // He has to stop, or he would slay the wolves that come again before they are seen.
  setAutoFight(false);
  EXPECT_TRUE(soon(20, [&] { return bool(nearest(wolf)); })) << "they come again";
}

TEST_F(Fights, ABossLeavesOneOfTheMaterialsThatPlayersAreSentToItFor) {
  // Counts the materials in the bag whose sources include 38. Bars are put around the whole list
  // so that only a complete entry matches: "5|138" becomes "|5|138|", which doesn't contain
  // "|38|".
  const auto held = [] {
    int count = 0;
    for (const ItemRecord& item : PackageInfo.getBagGoodsList())
      if (itemType(item.dwBaseID) == ITEM_TYPE_MATERIAL &&
          ("|" + mydb_item_base_tbl[item.dwBaseID]["产出途径|Accessmethod"] + "|").find("|38|") != std::string::npos)
        count += item.dwCount;
    return count;
  };
  flyTo(boss);
  const int before = held();
  nearest(boss)->touchevent();
  EXPECT_TRUE(soon(120, [&] { return held() > before; }));
}

TEST_F(Fights, AloneWithHisBossHeBeginsByHimselfAndHearsWhenItIsOver) {
  constexpr int ownBoss = 30321;
  send_msg_2_41(ownBoss, 1);
  // No tap comes between entering and this message, so he must have begun the fight without one.
  EXPECT_TRUE(soon(60, [] { return reads("挑战成功，可以退出副本了"); }));
  // With his boss gone there is nothing left to fight, and automatic fighting has to switch itself
  // off.
  EXPECT_TRUE(soon(20, [] { return !g_getPlayerFightStatu(); }));
}

// Where there is nothing else to do, the hero fights without another tap. At home, he rests.
TEST_F(Fights, WhereHeIsSentToFightHeFights) {
  // Each row is a way into a place with foes. The event is set where the entrance opens at certain
  // hours only; where it is missing, it stays 0 and the clock is left alone.
  const struct {
    const char* where;
    std::function<void()> go;
    int event = 0;
  } places[] = {
      {"envoy", [] { send_msg_21_1(tEquipEnvoy); }, tEquipEnvoy},
      {"kings", [] { send_msg_21_1(OA_GenuineAndShamBoss); }, OA_GenuineAndShamBoss},
      {"temple", [] { send_msg_2_134(BS_AT_JIALAN); }, OA_JiaLanShenDian},
      {"field boss", [] { goToBoss(30301); }},
      {"field boss in a room of its own", [] { SendMsg_2_46(30301); }},
      {"dark boss", [] { goToBoss(30312); }},
      {"illusion", [] { SendMsg_2_46(1, illusionBoss); }},
      {"dark hall", [] { goToDarkHall(1, 30371); }},
      {"personal boss", [] { send_msg_2_41(30321, 1); }},
      {"story", [] { SendMsg_2_91(Instances::getOnlyIndex(1, storyLine, 1, 1)); }},
      {"wing dungeon", [] { send_msg_20_101(DTT_WING); }},
      {"streak", [] { send_msg_20_32(false); }},
      {"tower", [] { send_msg_20_3(IST_SKY); }},
      {"forbidden area", [] { send_msg_20_3(IST_BOSSFORBID); }},
      {"abyss", [] { SendMsg_2_60(2); }},
      {"break sky", [] { send_msg_2_139(1); }},
      {"soul dungeon", [] { send_msg_20_101(DTT_SOUL); }},
      {"gold dungeon", [] { send_msg_20_101(DTT_GOLD); }},
  };
  const int town = Map_GetNowMapData().MapID;
  const MapCell home = hero().logicPos;
  player->bossesComeAt.clear();  // all bosses are there
  for (const auto& [where, go, event] : places) {
    SCOPED_TRACE(where);
    // He comes in with automatic fighting switched off, so it must be the place that starts it and
    // not a habit from the round before.
    setAutoFight(false);
    if (event) useHourOf(event);
    go();
    ASSERT_TRUE(soon(20, [&] { return Map_GetNowMapData().MapID != town; }));
    const int before = hero().blowsStruck;
    // Two blows are needed, as one could still be left from something already under way when the
    // count was read.
    EXPECT_TRUE(soon(40, [&] { return hero().blowsStruck > before + 1; }));
    player->takenTo(town, home);
    ASSERT_TRUE(soon(5, [&] { return Map_GetNowMapData().MapID == town; }));
    // Back at home he has four seconds to come to rest. This also tests that the fighting which
    // the place has started ends with it.
    pass(4);
    EXPECT_FALSE(g_getPlayerFightStatu());
    heal();
  }
}

TEST_F(Fights, AgainstPlayersHeOnlyBeginsWhenThePlayerDoes) {
  const int town = Map_GetNowMapData().MapID;
  const MapCell home = hero().logicPos;
  // The first round is a match against a single opponent, the second the martial contest, which
  // needs its hour and a signed-up hero.
  for (const bool isContest : {false, true}) {
    SCOPED_TRACE(isContest);
    setAutoFight(true);  // he has hunted monsters before
    if (isContest) {
      useHourOf(OA_FightDebate);
      // With the highest number there is, his sign-up can't run out during the test.
      signedUpUntil(player->character) = std::numeric_limits<int>::max();
      send_msg_21_17(true);
    } else {
      seekOpponents(soloMatch);
    }
    ASSERT_TRUE(soon(20, [&] { return Map_GetNowMapData().MapID != town; }));
    pass(0.5f);
    const int before = hero().blowsStruck;
    // For ten seconds he must not strike, though he came in with automatic fighting on. The place
    // has to switch it off, which the check after the blows confirms.
    pass(10);
    EXPECT_EQ(hero().blowsStruck, before);
    EXPECT_FALSE(autoFight->on);
    switchAutoFight();
    EXPECT_TRUE(soon(40, [&] { return hero().blowsStruck > before + 1; }));
    player->takenTo(town, home);
    ASSERT_TRUE(soon(5, [&] { return Map_GetNowMapData().MapID == town; }));
    heal();
  }
}

TEST_F(Fights, TheMartialContestEndsOnTimeThoughBothCrystalsStand) {
  useHourOf(OA_FightDebate);
  // Moves the clock forward until 40 seconds are left. If 1800 were left, it would move by 1760.
  // The end has to show within 50 seconds, so there are ten to spare.
  useTestClock(static_cast<double>(server.time()) + secondsLeft(OA_FightDebate) - 40);
  signedUpUntil(player->character) = std::numeric_limits<int>::max();
  send_msg_21_17(true);
  EXPECT_TRUE(soon(50, [] { return isOpen("FightDebate_End"); }));
}

TEST_F(Fights, WhoComesWhenTheMartialContestIsNearlyOverHasNotWonIt) {
  useHourOf(OA_FightDebate);
  useTestClock(static_cast<double>(server.time()) + secondsLeft(OA_FightDebate) - 10);
  signedUpUntil(player->character) = std::numeric_limits<int>::max();
  // An empty outcome means that nothing has been told yet. It doesn't equal false, so the wait
  // below ends only when he is told that he hasn't won.
  std::optional<bool> outcome;
  const Listening told = martialContestOver.listen([&](bool won, const std::string&) { outcome = won; });
  send_msg_21_17(true);
  EXPECT_TRUE(soon(20, [&] { return outcome == false; }));
}

TEST_F(Fights, ByHimselfHeChallengesNoBossThatIsAboveHimButStrikesBack) {
  const auto isHurt = [] { return nearest(boss)->nNowHp < nearest(boss)->dwMaxHP; };
  const Place ground = placeOfMonster(boss);
  // Three cells away from the place where heroes fight it, the boss can be seen but doesn't notice
  // him. It must not attack first, or he would have a reason to strike back.
  const Place beyondItsSight{ground.mapId, {ground.cell.x, ground.cell.y + 3}};
  // The boss must be above him; if he could face it, he would rightly attack it by himself.
  ASSERT_FALSE(canFace(boss));
  travel({.to = beyondItsSight, .flight = beyondItsSight});
  ASSERT_TRUE(soon(10, [] { return bool(nearest(boss)); }));
  setAutoFight(true);
  EXPECT_FALSE(soon(10, isHurt));
  setAutoFight(false);
  // He goes near it with automatic fighting off, until the boss is next to him and begins.
  hero().runByAStar(nearest(boss)->logicPos.x, nearest(boss)->logicPos.y + 2);
  ASSERT_TRUE(soon(20, [] { return steps(hero().logicPos, nearest(boss)->logicPos) <= 1; }));
  // His life is filled up so that the wound awaited below is a new one, which shows that the boss
  // is attacking him now.
  heal();
  pass(0.2f);
  ASSERT_TRUE(soon(10, [] { return hero().nNowHp < hero().dwMaxHP; }));
  EXPECT_FALSE(isHurt()) << "he doesn't fight by himself";
  // The same switch that left the boss in peace before must now make him strike, as he is being
  // attacked.
  setAutoFight(true);
  EXPECT_TRUE(soon(10, isHurt));
}

TEST_F(Fights, WhomHeIsSentAgainstHeFightsThoughItIsAboveHim) {
  ASSERT_FALSE(canFace(boss));
  EXPECT_TRUE(fightsWhenSentAgainst(boss));
}
TEST_F(Fights, AndGoesOnWithItWhateverHeDoesBesides) {
  // Things that a player may do or suffer in the middle of a fight without meaning to end it.
  // After each of them, the boss must go on losing life.
  const struct {
    const char* what;
    std::function<void()> does;
  } cases[] = {{"a step aside", [] { hero().runByAStar(hero().logicPos.x + 2, hero().logicPos.y); }},
               {"off and on again",
                [this] {
                  tap(Tag("fights"));
                  pass(1);
                  tap(Tag("fights"));
                }},
               {"a broken line", [this] {
                  // Coming back after a broken line would leave him elsewhere, so he is put on the
                  // cell where he stood. The cell is taken before the logout, while hero() still
                  // knows it.
                  const Listening back = worldEntered.listen([at = hero().logicPos] { player->takenTo(mountain, at); });
                  send(login::Logout());
                  pass(1);
                  // The client has to get back into the world by itself: its main bar is open, the
                  // notice about the line is closed, and automatic fighting is on again.
                  EXPECT_TRUE(soon(20, [] { return isOpen("TopBar") && !isOpen("CkeckAgain") && autoFight->on; }));
                  // The break was made on purpose, so what was noted about it must not count
                  // against the test.
                  problems.clear();
                }}};
  ASSERT_FALSE(canFace(boss));
  for (const auto& [what, does] : cases) {
    SCOPED_TRACE(what);
    flyTo(wolf);  // when the hero has been elsewhere, the boss has all its life again
    ASSERT_TRUE(fightsWhenSentAgainst(boss));
    heal();
    does();
    pass(3);
    heal();
    ASSERT_TRUE(nearest(boss));
    // The boss's life is read after the interruption, so wounds from the time before don't count.
    const int life = nearest(boss)->nNowHp;
    EXPECT_TRUE(soon(5, [&] { return nearest(boss)->nNowHp < life; }));
  }
}

TEST_F(Fights, UntilThePlayerLeadsHimAway) {
  // Heals him before each second, so that he lives through a long time near the boss and the test
  // isn't decided by his death.
  const auto passWell = [](int seconds) {
    while (seconds-- > 0) {
      heal();
      pass(1);
    }
  };
  const struct {
    const char* what;
    std::function<void()> leads;
  } cases[] = {{"taps at the edge of the screen",
                [&] {
                  for (int taps = 0; taps < 2; ++taps) {  // the boss follows for a while
                    tapAt({667, 690});
                    passWell(3);
                  }
                }},
               {"another monster far away", [] { nearest(30102)->touchevent(); }},
               {"a flight", [] {
                  const Place hunts{mountain, {23, 28}};
                  travel({.to = hunts, .arrive = [] { setAutoFight(true); }, .flight = hunts});
                }}};
  for (const auto& [what, leads] : cases) {
    SCOPED_TRACE(what);
    player->bossesComeAt.clear();
    ASSERT_TRUE(fightsWhenSentAgainst(boss));
    passWell(1);
    leads();
    passWell(8);
    // Tells whether the boss loses life during five seconds. If no boss is in sight, it counts as
    // no fight.
    const auto fightsOn = [&] {
      const int life = nearest(boss) ? nearest(boss)->nNowHp : 0;
      passWell(5);
      return nearest(boss) && nearest(boss)->nNowHp < life;
    };
    // One quiet stretch of five seconds is enough, and the remaining ones are then skipped. Only a
    // fight that goes on through all four, 20 seconds in a row, means that he hasn't been led
    // away.
    EXPECT_FALSE(fightsOn() && fightsOn() && fightsOn() && fightsOn()) << "a boss that follows him is struck back for a while";
  }
}

TEST_F(Fights, InTheDarkHallOneBossFollowsTheOther) {
  constexpr int first = 30371, second = 30372;
  const auto isHurt = [](int monster) { return nearest(monster) && nearest(monster)->nNowHp < nearest(monster)->dwMaxHP; };
  player->bossesComeAt.clear();
  goToDarkHall(1, first);
  ASSERT_TRUE(soon(30, [&] { return isHurt(first); }));
  // The first boss is felled outright, so the test needn't wait for a long fight. The hero gets no
  // order for the second one and has to turn to it by himself.
  player->slays(nearest(first)->id);
  EXPECT_TRUE(soon(30, [&] {
    heal();
    return isHurt(second);
  }));
}

TEST_F(Fights, ABossMayComeAfterHim) {
  // The boss is due in 20 seconds, so he arrives at an empty place and has to wait.
  player->bossesComeAt[boss] = runTime() + 20;
  const Place ground = placeOfMonster(boss);
  travel({.to = ground, .arrive = fightHere, .flight = ground});
  pass(3);
  ASSERT_FALSE(nearest(boss));
  // A few steps while he waits must not cancel what he was sent for.
  hero().runByAStar(hero().logicPos.x + 2, hero().logicPos.y);
  EXPECT_TRUE(soon(60, [] { return nearest(boss) && nearest(boss)->nNowHp < nearest(boss)->dwMaxHP; }));
}

TEST_F(Fights, AnAncientBossIsAnnouncedInWhicheverFrameItWakes) {
  // Each round lasts 61 frames of a sixtieth of a second, one more than a whole second. The moment
  // of waking therefore moves on by a frame each time and has met all 60 of them at the end. An
  // announcement that hangs on one certain frame would be missed in some round.
  constexpr int stoneDemon = 30331, frames = 60, enough = 1'000'000;
  int heard = 0;
  const Listening comes = bossComes.listen([&](int boss) { heard += boss == stoneDemon; });
  for (int frame = 0; frame < frames; ++frame) {
    // The demon must be gone before it can wake again. Then its sacrifices are filled up directly,
    // and the fall of the wolf is what makes the world look at them.
    player->slays(stoneDemon);
    player->character.grown["sacrifices"][stoneDemon] = enough;
    player->slays(wolf);
    pass((frames + 1) / 60.f);
  }
  // Too many would be as wrong as too few: one announcement belongs to one waking.
  EXPECT_EQ(heard, frames);
}

TEST_F(Fights, ABrokenLineEndsNoOrderButADeathDoes) {
  const int town = Map_GetNowMapData().MapID;
  const auto isAtWork = [] { return nearest(boss) && nearest(boss)->nNowHp < nearest(boss)->dwMaxHP; };
  // No flight is given here, so he goes on foot. That leaves time to break the line or fell him on
  // the way.
  const auto setOut = [] { travel({.to = placeOfMonster(boss), .arrive = fightHere}); };
  const auto falls = [] {
    // Takes exactly the life that he has left, whatever that is.
    player->restore(-player->hero.nnowhp(), 0);
    pass(2);
    SendMsg_7_9(ReviveAt::town);
    ASSERT_TRUE(soon(5, [] { return hero().alive(); }));
  };
  setOut();
  pass(3);
  send(login::Logout());
  pass(1);
  ASSERT_TRUE(soon(20, [] { return isOpen("TopBar") && !isOpen("CkeckAgain"); }));
  problems.clear();
  // The order was given before the line broke, and nobody repeats it. Most of the 90 seconds are
  // for the walk.
  EXPECT_TRUE(soon(90, isAtWork));

  falls();
  // After his revival he must neither leave the town nor begin to fight: ten seconds without
  // either are required.
  EXPECT_FALSE(soon(10, [&] { return Map_GetNowMapData().MapID != town || autoFight->on; })) << "it has killed him";
  setOut();
  pass(3);
  falls();
  // This time he fell while still walking, so it is the rest of his road that has to be forgotten.
  EXPECT_FALSE(soon(10, [] { return bool(roadAhead()); })) << "on his way there";
}

TEST_F(Fights, HoweverLateHeIsTakenToABossHeFightsIt) {
  constexpr int ghost = 30311;
  std::function<void()> answer;
  player->bossesComeAt.clear();
  // Takes the place of the usual answer. The journey is kept in a function and happens when the
  // test calls it, which is how a very slow line is imitated. Calling it before the message has
  // come would throw, as it is empty until then.
  player->on<logic::GoToBoss>(
      [&](const logic::GoToBoss&) { answer = player->later([] { player->takenTo(placeOfMonster(ghost).mapId, {30, 10}); }); });
  goToBoss(ghost);
  // Eight seconds are longer than the client would normally wait, yet his arrival must still count
  // as the one he asked for.
  pass(8);
  answer();
  EXPECT_TRUE(soon(40, [] { return nearest(ghost) && nearest(ghost)->nNowHp < nearest(ghost)->dwMaxHP; }));
}

// This is also true if the hero has stopped waiting and walks.
TEST_F(Fights, HoweverLateAFlightTakesHimToHisPreyHeHuntsIt) {
  std::function<void()> answer;
  const Place there = placeOfMonster(wolf);
  // The flight is held back in the same way as the boss's answer above, and carried out when the
  // test calls it.
  player->on<logic::Fly>([&](const logic::Fly&) { answer = player->later([=] { player->takenTo(there.mapId, there.cell); }); });
  travel({.to = there, .arrive = [] { setAutoFight(true); }, .flight = there});
  pass(7);
  answer();
  const int before = hero().blowsStruck;
  EXPECT_TRUE(soon(20, [&] { return hero().blowsStruck > before + 1; }));
}

TEST_F(Fights, WhoEntersARoomOnHisWaySomewhereElseStaysThere) {
  player->bossesComeAt.clear();
  // The plus turns the enumerator into an int, so that the first pair has the type that the
  // second, given in braces, takes over.
  for (const auto& [target, kind] : {std::pair(1, +illusionBoss), {30303, 0}}) {
    const int town = Map_GetNowMapData().MapID;
    const MapCell home = hero().logicPos;
    // He is on his way to the wolves on foot, with an order to hunt there. Entering the room must
    // drop both the road and the order.
    travel({.to = placeOfMonster(wolf), .arrive = [] { setAutoFight(true); }});
    pass(2);
    SendMsg_2_46(target, kind);
    ASSERT_TRUE(soon(5, [&] { return Map_GetNowMapData().MapID != town; })) << target;
    const int room = Map_GetNowMapData().MapID;
    // If the old road still held, these eight seconds would be enough for him to leave the room
    // again.
    pass(8);
    heal();
    EXPECT_EQ(Map_GetNowMapData().MapID, room);
    EXPECT_FALSE(roadAhead());
    player->takenTo(town, home);
    pass(4);
  }
}

TEST_F(Fights, WhoHasHuntedForAQuestStaysWithABossOfHisOwn) {
  constexpr int bounty = 201, ownBoss = 30321;
  // The quest is told to the client as the practice world would tell it. It asks for 1000 bandits,
  // far more than he can slay here, so it is still under way when he enters the lair.
  quest::Quests told;
  told.add_quests()->set_nid(bounty);
  told.mutable_quests(0)->set_nactiontype(QUESTDOING);
  told.mutable_quests(0)->add_data()->set_ntarid(bandit);
  told.mutable_quests(0)->mutable_data(0)->set_ntarcount(1000);
  player->reply(told);
  pass(0.2f);
  flyTo(bandit);
  MissionInfo->OperateFunctionByMissionID(bounty);
  // He must really be hunting bandits before he goes in. The quarry that is left from the quest is
  // what could keep him from the boss, or lead him out again.
  ASSERT_TRUE(soon(10, [] { return autoFight->quarry == bandit; }));
  send_msg_2_41(ownBoss, 1);
  ASSERT_TRUE(soon(10, [] { return bool(nearest(ownBoss)); }));
  const int lair = Map_GetNowMapData().MapID, before = hero().blowsStruck;
  EXPECT_TRUE(soon(15, [&] { return hero().blowsStruck > before + 1; }));
  EXPECT_EQ(Map_GetNowMapData().MapID, lair);
}

TEST_F(Taoist, WhoIsSwitchedOffPoisonsNobody) {
  constexpr int poison = 30300;
  ASSERT_TRUE(fightsWhenSentAgainst(boss));
  tap(Tag("fights"));
  ASSERT_FALSE(autoFight->on);
  int casts = 0;
  // Counts what the client asks for, whether or not the practice world would grant it.
  player->on<fight::stFightAttackSkill>([&](const fight::stFightAttackSkill& cast) { casts += cast.skillid() == poison; });
  // The boss stays next to him for twelve seconds, and healing keeps him alive, so there is both
  // reason and time to poison it if anything still made him do so.
  for (int seconds = 0; seconds < 12; ++seconds) {
    heal();
    pass(1);
  }
  EXPECT_EQ(casts, 0);
}

TEST_F(Fights, WhoHuntsAndFliesOnHuntsThereTooButRestsOnAnotherMap) {
  flyTo(wolf);
  setAutoFight(true);
  // The second flight goes to other monsters on the same map and says nothing about fighting, so
  // the hunt has to carry over.
  flyTo(bandit);
  const int before = hero().blowsStruck;
  EXPECT_TRUE(soon(20, [&] { return hero().blowsStruck > before + 1; }));
  const Place elsewhere{mountain, {23, 28}};
  // This one leads to another map, again without an order for his arrival, and there he has to
  // rest.
  travel({.to = elsewhere, .flight = elsewhere});
  pass(1);
  EXPECT_EQ(Map_GetNowMapData().MapID, mountain);
  EXPECT_FALSE(autoFight->on);
}

TEST_F(Fights, HeHuntsOnWhenHeHasWalkedAwayFromABossOfHisOwn) {
  constexpr int butcher = 30303;
  goToBoss(butcher);
  ASSERT_TRUE(soon(10, [] { return isOpen("BossWayOut") && autoFight->on; }));
  hero().runByAStar(20, 25);
  // The page for the way out closes when he has left the boss's surroundings, which shows that he
  // is away from it. Automatic fighting must still be on.
  ASSERT_TRUE(soon(20, [] { return !isOpen("BossWayOut"); }));
  EXPECT_TRUE(autoFight->on);
}

TEST_F(Fights, ABossHasTheLifeThatItsPageShows) {
  std::set<int> maps;
  int met = 0;
  for (const TableRow boss : mydb_boss_tbl) {
    const TableRow monster = mydb_monster_tbl[boss.key()];
    // Several bosses may share a map. A map that is already in the set is passed over, as the
    // first visit has looked at all that were in sight.
    if (!maps.insert(monster["MapID"]).second) continue;
    player->takenTo(monster["MapID"], {monster["PointX"], monster["PointY"]});
    pass(0.8f);
    for (const RoleRef<Role>& role : PlayerPool.getAllMonsterInScreen())
      if (const TableRow shown = mydb_boss_tbl[role->crettypeid]; shown && bossKind(shown.key()) != guildBoss) {
        // The table may hold fractions while a role's life is a whole number, so a difference of
        // one is allowed.
        EXPECT_NEAR(role->dwMaxHP, shown["BOSS生命值|BossLife"].number(), 1) << shown["BOSS名称|BossName"];
        ++met;
      }
  }
  // The checks above run only for bosses that were met. This keeps the test from passing because
  // hardly any were there.
  EXPECT_GT(met, 15);
}

// Heroes arrive at gates, and may have to wait there.
TEST_F(Fights, NoBossLiesInWaitAtAGate) {
  // A boss stands four cells behind the place that its row names. From there, a gate must be
  // farther away than its sight and its strolling together, which is 6 steps. With a place at (20,
  // 30) the lair is (20, 26): a gate at (20, 33) is 7 steps off and passes, one at (20, 32) is 6
  // and fails.
  constexpr int behindItsPlace = 4, sight = 4, stroll = 2;
  for (const TableRow monster : mydb_monster_tbl) {
    if (!mydb_boss_tbl.has(monster.key()) || !mydb_mapinfo_tbl.has(monster["MapID"])) continue;
    const MapCell place{monster["PointX"], monster["PointY"]}, lair{place.x, place.y - behindItsPlace};
    for (const Gate& gate : getAllGateByMapid(monster["MapID"]))
      EXPECT_GT(steps(lair, gate.cell()), sight + stroll) << monster["MonsterName"] << " on map " << monster["MapID"];
  }
}

TEST_F(Fights, WhoeverComesInAStageIsFought) {
  SendMsg_2_91(Instances::getOnlyIndex(1, storyLine, 1, 1));
  pass(4);
  arrive();
  // Elsewhere he would leave such a boss alone. In a stage he has to fight it, as it wouldn't end
  // otherwise.
  ASSERT_FALSE(canFace(boss));
  player->monsterAppears(boss, hero().logicPos, 20);  // strong enough to survive the first blow
  EXPECT_TRUE(soon(30, [] { return nearest(boss) && nearest(boss)->nNowHp < nearest(boss)->dwMaxHP; }));
}

// The boss doesn't notice the mage at that distance, and waits.
TEST_F(Mage, BeginsTheFightFromWhereHeIsSent) {
  // This is the same order as for the fighter above, but a mage stops farther away. The boss
  // doesn't come to him, so he has to open the fight himself.
  ASSERT_FALSE(canFace(boss));
  EXPECT_TRUE(fightsWhenSentAgainst(boss));
}

// Monsters that follow the hero keep to different cells, so that each can be seen.
TEST_F(Fights, NoTwoStandOnOneCell) {
  constexpr int first = 30311, second = 30331;
  flyTo(first);
  standBy();  // he would slay some of them
  // They are called onto the hero's own cell, two of the same kind among them, so that they have
  // every reason to crowd together.
  for (const int monster : {first, second, wolf, wolf, bandit}) player->monsterAppears(monster, hero().logicPos, 20);
  pass(8);
  std::set<std::pair<int, int>> cells;
  const std::vector<RoleRef<Role>> all = PlayerPool.getAllMonsterInScreen();
  ASSERT_GE(all.size(), 5u);
  // A cell that is already in the set can't be added again, which points out the second monster on
  // it.
  for (const RoleRef<Role>& role : all) EXPECT_TRUE(cells.emplace(role->logicPos.x, role->logicPos.y).second) << role->fullname;
}

TEST_F(Fights, AQuestCountsWhatItAskedFor) {
  constexpr int bounty = 201;
  // The quest is written into the character directly, so no page has to be opened to accept it.
  player->character.quests[bounty] = QUESTDOING;
  flyTo(bandit);
  setAutoFight(true);
  const auto quest = [] { return MissionInfo->GetDataByMissionID(bounty); };
  EXPECT_TRUE(soon(60, [&] { return quest()->nActionType == QUESTDOING && quest()->Data.at(0).nCurCount > 0; }));
  // The first check wants progress while the quest is still open, this one its completion. That
  // the count rises before the end shows that it follows single kills.
  EXPECT_TRUE(soon(300, [&] { return quest()->nActionType == QUESTCOMPLETED; }));  // other monsters attack him meanwhile
}

TEST_F(Fights, TheBossKillsWhoOnlyStandsThereAndARoseHelps) {
  std::vector<DeathRecord> deaths;
  const Listening listening = heroDied.listen([&](const DeathRecord& record, int) { deaths.push_back(record); });
  flyTo(boss);
  EXPECT_TRUE(soon(60, [&] { return !deaths.empty(); }));
  EXPECT_EQ(deaths.at(0).szKillName, "黑风寨主");
  EXPECT_EQ(deaths[0].only_id, 0);
  EXPECT_FALSE(hero().alive());
  const MapCell grave = hero().logicPos;
  // The dead neither walk nor strike. Both are tried, and his cell must stay the same.
  hero().runByAStar(grave.x, grave.y + 3);
  UseSkill_Player(attackSlot);
  pass(1);
  EXPECT_EQ(hero().logicPos, grave);

  // Reviving where he lies costs exactly one rose, so the number is read before he asks for it.
  const int roses = PackageInfo.getBagItemNumNotInBaiTan(rose);
  SendMsg_7_9(ReviveAt::place);
  pass(0.1f);
  EXPECT_TRUE(hero().alive());
  EXPECT_EQ(PackageInfo.getBagItemNumNotInBaiTan(rose), roses - 1);

  // He is still beside the boss, which kills him a second time. Now he chooses the town, which
  // gives him his full life.
  EXPECT_TRUE(soon(60, [&] { return deaths.size() == 2; }));
  SendMsg_7_9(ReviveAt::town);
  pass(0.1f);
  EXPECT_TRUE(hero().alive());
  EXPECT_EQ(hero().nNowHp, hero().dwMaxHP);
  EXPECT_EQ(Map_GetNowMapData().MapName, "主城");
}

TEST_F(Fights, WhoLivesAgainWhereHeLayFightsOnAndRestsInTown) {
  flyTo(boss);
  // Reviving on the spot comes first, as it leaves him beside the boss for the second round.
  for (const ReviveAt where : {ReviveAt::place, ReviveAt::town}) {
    setAutoFight(true);
    ASSERT_TRUE(soon(60, [&] { return GetSeletedTarget() != 0; }));
    ASSERT_TRUE(soon(10, [&] {
      // A single strike may miss or leave him some life, so it is repeated until he has fallen.
      strikeHero(*player, {usualFighter(1, 98, 0), "黑风寨主"}, 10'000);
      return !hero().alive();
    }));
    pass(2);
    SendMsg_7_9(where);
    ASSERT_TRUE(soon(5, [&] { return hero().alive(); }));
    const MapCell here = hero().logicPos;
    pass(3);
    EXPECT_EQ(g_getPlayerFightStatu(), where == ReviveAt::place);
    // In town he must stay on the cell where he woke. Where he lay he may move, since he goes on
    // fighting there.
    EXPECT_TRUE(where == ReviveAt::place || hero().logicPos == here);
  }
}

TEST_F(Fights, WhoFallsAndFightsElsewhereComesBackToTown) {
  flyTo(boss);
  const int roses = PackageInfo.getBagItemNumNotInBaiTan(rose);
  // He falls and then enters another dungeon without choosing how to revive. That entry makes him
  // alive again.
  player->restore(-player->hero.nnowhp(), 0);
  send_msg_20_32();
  standBy();
  EXPECT_TRUE(hero().alive());
  // When he leaves, the place to return to would be the one where he fell. Going there would be a
  // free revival on the spot, so he has to come out in town.
  send_msg_7_35();
  pass(0.5f);
  EXPECT_EQ(Map_GetNowMapData().MapName, "主城") << "not to where he lay, which costs a rose";
  EXPECT_EQ(PackageInfo.getBagItemNumNotInBaiTan(rose), roses);
}

TEST_F(Fights, WhoFallsInTheNightWarRevivesByHimself) {
  constexpr int field = 1302;
  useHourOf(OA_NightWar);
  send_msg_2_134(BS_AT_NIGHTWAR);
  ASSERT_TRUE(soon(5, [] { return Map_GetNowMapData().MapID == field; }));
  player->hero.set_nnowhp(1);  // the next blow fells him
  ASSERT_TRUE(soon(90, [] { return isOpen("ReliveDJS"); }));
  EXPECT_FALSE(hero().alive());
  EXPECT_FALSE(isOpen("DieAndRelive")) << "he needn't ask";
  // He gets up when the countdown has run out, without a message from the test, and on the same
  // map.
  EXPECT_TRUE(soon(11, [] { return hero().alive(); }));
  EXPECT_EQ(Map_GetNowMapData().MapID, field);
  pass(0.2f);
  EXPECT_FALSE(isOpen("ReliveDJS"));
}

TEST_F(Fights, WhoFallsInAnInstanceHearsOfItAndIsSentHome) {
  const int town = Map_GetNowMapData().MapID;
  festivals::EnterBreakSky entry;
  entry.set_stage(1);
  send(entry);
  ASSERT_TRUE(soon(5, [&] { return Map_GetNowMapData().MapID != town; }));
  standBy();
  // From full life this leaves him exactly one point: with 1000, he loses 999. The blow that fells
  // him then comes from the monsters of the instance.
  player->restore(1 - player->hero.dwmaxhp(), 0);
  EXPECT_TRUE(soon(30, [&] { return reads("挑战失败"); }));
  EXPECT_TRUE(soon(5, [&] { return Map_GetNowMapData().MapID == town && hero().alive(); }));
}

TEST_F(Fights, NobodyStrikesHimWhileThePlayerReadsHowHisStreakEnded) {
  send(dungeons::StreakDungeon());
  standBy();
  ASSERT_TRUE(soon(20, [] { return hero().nNowHp < hero().dwMaxHP; })) << "his foes attack";
  player->slays(0);
  // He is kept alive until the page with the result opens. The last healing comes just before
  // that, so any wound found five seconds later was made while the player was reading.
  ASSERT_TRUE(soon(60, [] {
    heal();
    return isOpen("FBLianZhan_End");
  }));
  pass(5);
  EXPECT_EQ(hero().nNowHp, hero().dwMaxHP);
}

TEST_F(Fights, WhoFallsInTheTempleRevivesThereOnTheSpotForIngots) {
  useHourOf(OA_JiaLanShenDian);
  send_msg_2_134(BS_AT_JIALAN);
  ASSERT_TRUE(soon(5, [] { return jialan->inside; }));
  standBy();
  const auto isUnderWay = [] { return !PlayerPool.getAllMonsterInScreen().empty(); };
  ASSERT_TRUE(soon(10, isUnderWay));
  const int temple = Map_GetNowMapData().MapID;
  // Choosing the town doesn't lead out of the temple: he wakes on the same map for nothing, while
  // the spot where he lies costs 50 ingots.
  for (const auto& [where, price] : {std::pair(ReviveAt::place, 50), {ReviveAt::town, 0}}) {
    SCOPED_TRACE(price);
    // The strikes go on until the page with the choice is open, as that comes a little after his
    // death.
    ASSERT_TRUE(soon(20, [] {
      strikeHero(*player, {usualFighter(1, 98, 0), "黑风寨主"}, 10'000);
      return isOpen("DieAndRelive");
    }));
    pass(1);  // his foes turn away
    const std::int64_t ingots = hero().dwZhuGold;
    SendMsg_7_9(where);
    ASSERT_TRUE(soon(5, [] { return hero().alive(); }));
    EXPECT_EQ(hero().dwZhuGold, ingots - price);
    EXPECT_EQ(Map_GetNowMapData().MapID, temple);
    EXPECT_TRUE(soon(20, [] { return hero().nNowHp < hero().dwMaxHP; })) << "its bosses attack him again";
  }
}

TEST_F(Fights, AStageOfBreakSkyPaysWhatItShowsAndEnds) {
  constexpr int stage = 1, refiningStone = 801004, shown = 3;
  const int town = Map_GetNowMapData().MapID, stones = PackageInfo.getBagItemNumNotInBaiTan(refiningStone);
  festivals::EnterBreakSky entry;
  entry.set_stage(stage);
  send(entry);
  ASSERT_TRUE(soon(5, [&] { return Map_GetNowMapData().MapID != town; }));
  standBy();
  // Gives the monsters of the stage time to come, since the four below are felled at once and one
  // after another.
  pass(10);
  for (int monster = 0; monster < 4; ++monster) player->slays(0);
  pass(0.2f);
  EXPECT_TRUE(reads("挑战成功"));
  // The gain must be exactly what the page promises, not merely some stones.
  EXPECT_EQ(PackageInfo.getBagItemNumNotInBaiTan(refiningStone), stones + shown);
  EXPECT_NE(Map_GetNowMapData().MapID, town) << "he leaves when he likes";
  EXPECT_TRUE(soon(300, [&] { return Map_GetNowMapData().MapID == town; })) << "or when its time is up";
}

TEST_F(Fights, WhatHeFightsForCanNeitherBeSweptNorBegunAnew) {
  PracticeCharacter& character = player->character;
  // He has climbed the tower and cleared the dungeon before, so sweeping and resetting would be
  // open to him if he weren't inside. The refusal must therefore come from his being there.
  character.towerFloors = 20;
  character.towerTop = 30;
  character.grown["cleared dungeons"][DTT_SOUL] = 1;
  const int town = Map_GetNowMapData().MapID;
  const struct {
    const char* what;
    std::function<void()> enter, ask;
  } cases[] = {{"tower, sweep", [] { send_msg_20_3(IST_SKY); }, [] { SendMsg_7_42(IST_SKY); }},
               {"tower, reset", [] { send_msg_20_3(IST_SKY); }, [] { send_msg_20_29(IST_SKY); }},
               {"daily dungeon, sweep", [] { send_msg_20_101(DTT_SOUL); }, [] { send_msg_20_101(DTT_SOUL, true); }}};
  for (const auto& [what, enter, ask] : cases) {
    SCOPED_TRACE(what);
    enter();
    ASSERT_TRUE(soon(5, [&] { return Map_GetNowMapData().MapID != town; }));
    // Counted after he has gone in, so that just the effect of the request is measured.
    const int pills = PackageInfo.getBagItemNumNotInBaiTan(items::fightSoulPill);
    ask();
    pass(0.2f);
    EXPECT_EQ(character.towerFloors, 20);
    EXPECT_EQ(PackageInfo.getBagItemNumNotInBaiTan(items::fightSoulPill), pills);
    send_msg_7_35();
    ASSERT_TRUE(soon(5, [&] { return Map_GetNowMapData().MapID == town; }));
    pass(3);
  }
}

TEST_F(Fights, WhoHasClearedTheTempleMayStayUntilItCloses) {
  // The base is 16:00, as the golden pigs' test shows with 19:00 for three hours more. The temple
  // closes at 19:00, and he enters at 18:56. The twelve pauses of four seconds, the minute of
  // waiting and the ten seconds after his return take about two of his four minutes.
  constexpr int day = 24 * 60 * 60, fourMinutesBeforeItsEnd = 1'800'000'000 + 3 * 3600 - 4 * 60, bosses = 12, leavesAfter = 9;
  useTestClock(fourMinutesBeforeItsEnd);
  send_msg_2_134(BS_AT_JIALAN);
  ASSERT_TRUE(soon(5, [] { return jialan->inside && jialan->leftBoss > 0; }));
  standBy();
  for (int slain = 0; slain < bosses; ++slain) {
    // He leaves after nine bosses, in the middle of a pair, and comes back. What he has slain must
    // still count.
    if (slain == leavesAfter) {
      send_msg_2_135(BS_AT_JIALAN);
      ASSERT_TRUE(soon(5, [] { return !jialan->inside; }));
      send_msg_2_134(BS_AT_JIALAN);
      standBy();
    }
    ASSERT_TRUE(soon(10, [] { return jialan->leftBoss > 0; }));
    pass(4);
    // Bosses come in pairs at first, so 2 are left when an even number has fallen and 1 when it is
    // odd. After his return the last three come one at a time, so 1 is left at 9, 10 and 11.
    EXPECT_EQ(jialan->leftBoss, slain >= leavesAfter ? 1 : 2 - slain % 2);
    player->slays(0);
  }
  pass(60);
  const int tokens = jialan->tokenNum;
  EXPECT_TRUE(jialan->inside);
  EXPECT_GT(tokens, 0);
  send_msg_2_135(BS_AT_JIALAN);
  ASSERT_TRUE(soon(5, [] { return !jialan->inside; }));
  send_msg_2_134(BS_AT_JIALAN);
  pass(10);
  EXPECT_TRUE(jialan->inside) << "he may still exchange them";
  EXPECT_EQ(jialan->tokenNum, tokens);
  EXPECT_TRUE(PlayerPool.getAllMonsterInScreen().empty()) << "no boss comes twice";
  EXPECT_TRUE(soon(240, [] { return !jialan->inside; }));
  // The same hour four days later belongs to another opening, and the tokens of the earlier one
  // must be gone.
  useTestClock(fourMinutesBeforeItsEnd + 4 * day);
  send_msg_2_134(BS_AT_JIALAN);
  ASSERT_TRUE(soon(5, [] { return jialan->inside; }));
  EXPECT_EQ(jialan->tokenNum, 0) << "what was left over is lost";
}

TEST_F(Fights, TenWavesStormTheCourtOfTheEnvoy) {
  constexpr int steel = 801014, blade = 901005;
  const int had = PackageInfo.getBagItemNumNotInBaiTan(steel), blades = PackageInfo.getBagItemNumNotInBaiTan(blade),
            town = Map_GetNowMapData().MapID;
  useHourOf(tEquipEnvoy);
  send_msg_21_1(tEquipEnvoy);
  ASSERT_TRUE(soon(5, [] { return insideEvent->kind == tEquipEnvoy; }));
  // The last wave counts as beaten when its number is reached and no monster is left; either alone
  // would be true too early.
  ASSERT_TRUE(soon(310, [] { return insideEvent->waves == insideEvent->totalwaves && insideEvent->monsters == 0; }));
  // He may stay for a while after the victory: he is still inside after seven seconds, and out at
  // most ten seconds later.
  pass(7);
  EXPECT_EQ(insideEvent->kind, tEquipEnvoy) << "he can still gather what the last wave has left";
  EXPECT_TRUE(soon(10, [] { return insideEvent->kind == 0; }));
  EXPECT_GT(PackageInfo.getBagItemNumNotInBaiTan(steel), had);
  EXPECT_GT(PackageInfo.getBagItemNumNotInBaiTan(blade), blades);
  EXPECT_EQ(Map_GetNowMapData().MapID, town);
}

TEST_F(Fights, WhoHasBeatenAllWavesOfTheEnvoyWaitsForTheNextRound) {
  const int town = Map_GetNowMapData().MapID;
  // Keeps him alive until the wave with the given number is over. It also stops when he is no
  // longer inside, or after 300 rounds, so it ends even if he makes no headway.
  const auto beatWaves = [](int until) {
    for (int second = 0; second < 300 && insideEvent->kind && insideEvent->waves <= until; ++second) {
      heal();
      pass(1);
    }
  };
  const auto goesIn = [&] {
    send_msg_21_1(tEquipEnvoy);
    pass(0.5f);
    return insideEvent->kind == tEquipEnvoy;
  };
  EXPECT_FALSE(goesIn());
  EXPECT_TRUE(reads("活动未开启"));
  useHourOf(tEquipEnvoy);
  ASSERT_TRUE(goesIn());
  beatWaves(2);
  send_msg_21_7(tEquipEnvoy);
  ASSERT_TRUE(soon(5, [&] { return Map_GetNowMapData().MapID == town; }));
  ASSERT_TRUE(goesIn());
  EXPECT_GT(insideEvent->waves, 2) << "he goes on where he has left";
  // There are ten waves, so the number never goes past 10. This runs until he is taken out, which
  // ends the round as won.
  beatWaves(10);
  ASSERT_TRUE(soon(30, [&] { return Map_GetNowMapData().MapID == town; }));
  EXPECT_FALSE(goesIn()) << "he has won this round";
  // Moves the clock to the next time it is open. The victory belonged to the round before and must
  // no longer keep him out.
  useHourOf(tEquipEnvoy);
  EXPECT_TRUE(goesIn());
}

TEST_F(Fights, WhoComesToTheEnvoyInTimeMayFightOn) {
  useTestClock(1'800'000'000 - 20 * 60 - 10);  // ten seconds before entry closes
  send_msg_21_1(tEquipEnvoy);
  ASSERT_TRUE(soon(5, [] { return insideEvent->kind == tEquipEnvoy; }));
  EXPECT_GT(insideEvent->lefttime, 0);
  // After 20 seconds, entry has been closed for ten. The closing may be announced, but it must not
  // throw out those who are already inside.
  pass(20);
  EXPECT_EQ(insideEvent->kind, tEquipEnvoy);
  EXPECT_TRUE(reads("已关闭"));
}

TEST_F(Fights, WhoIsCalledToAMatchComesBackToTheWaveThatHeHasLeft) {
  useHourOf(tEquipEnvoy);
  send_msg_21_1(tEquipEnvoy);
  ASSERT_TRUE(soon(60, [] { return insideEvent->waves > 1; }));
  const int court = Map_GetNowMapData().MapID;
  seekOpponents(soloMatch);
  ASSERT_TRUE(soon(30, [&] { return Map_GetNowMapData().MapID != court; }));
  // During the match he doesn't count as being at the event, though his progress there has to be
  // kept for later.
  EXPECT_EQ(insideEvent->kind, 0);
  send_msg_7_35();
  ASSERT_TRUE(soon(10, [&] { return Map_GetNowMapData().MapID == court; }));
  EXPECT_TRUE(soon(10, [] { return insideEvent->kind == tEquipEnvoy && insideEvent->monsters > 0; }));
  EXPECT_GT(insideEvent->waves, 1);
}

// The wheel takes him to another cell of the same map before the boss appears.
TEST_F(Fights, WhoCallsABossStillMeetsTheOneThatHeHasPaidFor) {
  const auto isToken = [](const auto& entry) { return entry.second.dwBaseID == items::summoningOrder; };
  alter(*player, [&](PracticeCharacter& character) { std::erase_if(character.items, std::not_fn(isToken)); });  // a long fight
  const auto callOne = [&] {
    // The page is opened for a certain item in his bag, so the first token's own key is looked up
    // and not just its kind.
    PushUI(UI_CallBoss(std::ranges::find_if(player->character.items, isToken)->first, items::summoningOrder));
    tap(Tag("start"));
  };
  const int tokens = PackageInfo.getBagItemNumNotInBaiTan(items::summoningOrder), town = Map_GetNowMapData().MapID;
  // Victories in this area are counted by the day in the character's record. Comparing with the
  // count from before shows that the boss he called was beaten and counted.
  const auto cleared = [] { return doneToday(player->character, "forbidden area")[0]; };
  const int before = cleared();
  send_msg_20_3(IST_BOSSFORBID);
  ASSERT_TRUE(soon(5, [] { return !PlayerPool.getAllMonsterInScreen().empty(); }));
  callOne();
  ASSERT_TRUE(soon(5, [] { return reads("召唤成功"); }));
  // Three minutes and more are allowed, since he has lost his gear for this fight. Healing at each
  // look keeps him alive that long.
  EXPECT_TRUE(soon(200, [&] {
    heal();
    return cleared() == before + 1;
  }));

  player->takenTo(town, {33, 33});
  pass(2);
  send_msg_20_3(IST_SKY);
  ASSERT_TRUE(soon(15, [&] { return Map_GetNowMapData().MapID != town && !PlayerPool.getAllMonsterInScreen().empty(); }));
  callOne();
  EXPECT_TRUE(soon(1, [] { return reads("条件不足，暂时无法进行"); })) << "in an instance, the boss would leave nothing";
  // One token has been used for the boss he met. The refused call must not have cost him another.
  EXPECT_EQ(PackageInfo.getBagItemNumNotInBaiTan(items::summoningOrder), tokens - 1);
}

TEST_F(Fights, GoldenPigsAreCaughtInTheCityButOnce) {
  const auto left = [] { return (*ActivityState)[OA_GoldPig].count; };
  useTestClock(1'800'000'000 + 3 * 3600);  // 19:00
  EXPECT_TRUE(soon(10, [] { return bool(nearest(32212)); }));
  const std::int64_t gold = hero().dwGold;
  setAutoFight(true);
  EXPECT_TRUE(soon(200, [&] { return left() == 0; }));
  // Twelve pigs with at least 50,000 each make 600,000. He may pick up more, so this is a lower
  // bound.
  EXPECT_GE(hero().dwGold, gold + 12 * 50'000);
  setAutoFight(false);
  // With 16:00 as the base, this is 21:00 on the same day. The next two times are 13:00 and 14:00
  // on the following day: twelve pigs are there again at the first, and gone at the second.
  useTestClock(1'800'000'000 + 5 * 3600);
  pass(6);
  useTestClock(1'800'000'000 + 21 * 3600);
  EXPECT_TRUE(soon(10, [&] { return left() == 12 && nearest(32212); })) << "others come tomorrow";
  useTestClock(1'800'000'000 + 22 * 3600);
  EXPECT_TRUE(soon(10, [] { return !nearest(32212); })) << "those that he hasn't caught run away in time";
}

TEST_F(Fights, WhoFollowsAPageToABeastFindsItAndWhatThePageShows) {
  std::set<int> gained;
  const Listening gains = itemCountChanged.listen([&](int item, std::int64_t change) {
    if (change > 0) gained.insert(item);
  });
  for (const TableRow activity : mydb_huodongzhu_tbl) {
    const int type = pageTypeOf(activity.key());
    // Just the pages that send the hero against a beast are followed; the others are passed over.
    if (type != PageType::tortoise && type != PageType::nianMonster && type != PageType::callBoss) continue;
    gained.clear();
    ASSERT_TRUE(g_OpenActivityPanel(static_cast<ActivityMenu>(int(activity["活动类型|ntype"])), type));
    pass(0.5f);
    tap(Tag("go"));
    // The prizes on the page come as one text from the table, which is split into items and
    // amounts. Only the items matter here.
    const std::vector<Stack> shown = stacksOf(entriesOf(activity.key())[0]["文字2|text2"], ":");
    ASSERT_FALSE(shown.empty());
    const std::int64_t gold = hero().dwGold, ingots = hero().dwZhuGold;
    EXPECT_TRUE(soon(240, [&] {
      heal();
      // Gold and ingots aren't told as items, so they are noticed by comparing his purse with what
      // he had before. Spending less than he gains would be enough for them to count.
      if (hero().dwGold > gold) gained.insert(GRT_GOLD);
      if (hero().dwZhuGold > ingots) gained.insert(GRT_YB);
      return std::ranges::all_of(shown, [&](const Stack& prize) { return gained.contains(prize.item); });
    })) << activity["活动名称"];
  }
}

TEST_F(Fights, TheMountainIsReachedOnFoot) {
  // Given a map, the way leads through the gates to another one, and the cell is meant on that
  // map.
  hero().runByAStar(23, 10, mountain);
  EXPECT_TRUE(soon(60, [&] { return hero().logicPos == MapCell{23, 10}; }));
  EXPECT_EQ(Map_GetNowMapData().MapName, "黑风山");
}

TEST_F(Fights, WhoHasSwitchedThemOffStaysInPeaceOnTheNextFloorToo) {
  dungeons::EnterFloor tower;
  tower.set_kind(IST_SKY);
  send(tower);
  pass(3);
  ASSERT_TRUE(autoFight->on);
  tap(Tag("fights"));
  // The next floor would start automatic fighting as the first has done, if it didn't remember
  // that the player switched it off.
  send(dungeons::NextFloor());
  pass(3);
  ASSERT_TRUE(isOpen("FBClass_Inside"));
  EXPECT_FALSE(autoFight->on);
  tap(Tag("fights"));
  EXPECT_TRUE(autoFight->on);
}

TEST_F(Fights, NorDoesHeFightOnAnyFurtherFloor) {
  hero().nFighting = 5'000'000;
  // Both helpers give back a function that holds its number by value, as it is called long after
  // they have returned.
  const auto isTakenTo = [](int map) { return [map] { player->takenTo(map, {17, 27}); }; };
  const auto dreams = [](int floor) { return [floor] { SendMsg_2_46(floor, illusionBoss); }; };
  const std::function<void()> ways[][3] = {{isTakenTo(1232), isTakenTo(1233), isTakenTo(1234)},
                                           {isTakenTo(16001), isTakenTo(16101), isTakenTo(16002)},
                                           {dreams(1), dreams(2), dreams(3)}};
  for (const auto& floors : ways) {
    floors[0]();
    pass(3);
    ASSERT_TRUE(autoFight->on);
    tap(Tag("fights"));
    for (const int next : {1, 2}) {
      const int before = Map_GetNowMapData().MapID;
      floors[next]();
      pass(3);
      // Without a change of map, automatic fighting would stay off for the simple reason that
      // nothing has happened.
      ASSERT_NE(Map_GetNowMapData().MapID, before);
      EXPECT_FALSE(autoFight->on) << Map_GetNowMapData().MapName;
    }
    // He goes out between two ways, so that his choice is forgotten and the next first floor sets
    // him fighting again.
    player->takenTo(mountain, {40, 12});
    pass(2);
  }
}

TEST_F(Fights, NorAfterAMatchOrWhereAFloorIsToldLate) {
  useHourOf(tEquipEnvoy);
  send_msg_21_1(tEquipEnvoy);
  ASSERT_TRUE(soon(5, [] { return autoFight->on; }));
  const int court = Map_GetNowMapData().MapID;
  tap(Tag("fights"));
  // The match takes him out of the court, but he is brought back to the same visit. What he chose
  // there must still hold.
  seekOpponents(soloMatch);
  ASSERT_TRUE(soon(30, [&] { return Map_GetNowMapData().MapID != court; }));
  pass(3);
  send_msg_7_35();
  ASSERT_TRUE(soon(10, [&] { return Map_GetNowMapData().MapID == court; }));
  pass(3);
  EXPECT_FALSE(autoFight->on);
  dungeons::InFloor told;
  told.set_kind(IST_SKY);
  // Here he is on the new map two seconds before the client learns that it is a floor. The late
  // word must not start the fight that he has switched off.
  player->takenTo(1302, {17, 27});
  pass(2);
  player->reply(told);
  pass(0.5f);
  ASSERT_TRUE(isOpen("FBClass_Inside"));
  EXPECT_FALSE(autoFight->on);
}

TEST_F(Fights, OnceHeHasBeenOutHeFightsByHimselfAgain) {
  const auto enterStage = [] { SendMsg_2_91(Instances::getOnlyIndex(1, storyLine, 2, 1)); };
  // He enters from the mountain and not from the town, so that leaving brings him to a map where
  // he could fight, and still he must rest.
  player->takenTo(mountain, {40, 12});
  pass(1);
  enterStage();
  pass(3);
  ASSERT_TRUE(autoFight->on);
  tap(Tag("fights"));
  send_msg_7_35();
  pass(2);
  ASSERT_EQ(Map_GetNowMapData().MapID, mountain);
  EXPECT_FALSE(autoFight->on);
  // It is the same stage as before, but a new visit. His choice has ended with the old one, and he
  // fights without a tap.
  enterStage();
  pass(3);
  EXPECT_TRUE(autoFight->on);
}

}  // namespace
