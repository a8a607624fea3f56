/*
 * Checks the bar at the bottom of the HUD: the wheel of skills, the attack button, the menus with
 * their dots, the bag, the mount, the pet, the life globe and the experience bar. Each test enters
 * the practice world, then feeds the client with messages through player->reply or writes to the
 * shared state directly, lets time pass and looks at the widgets, the open screens or the messages
 * that the client has sent. Tables that a test replaces are written before it enters. State that
 * is written directly reaches the buttons about once a second, which is why many steps wait 1.1
 * seconds.
 */
#include "base/tables.h"
#include "base/text.h"
#include "client.h"
#include "player.h"
#include "proto/equipment.pb.h"
#include "proto/fight.pb.h"
#include "proto/pet.pb.h"
#include "screens/hud.h"
#include "screens/sieges.h"
#include "screens/start.h"
#include "state/brewing.h"
#include "state/buffs.h"
#include "state/companions.h"
#include "state/fighting.h"
#include "state/guild_applicants.h"
#include "state/pk.h"
#include "state/potions.h"
#include "state/quests.h"
#include "state/skills.h"
#include "state/talents.h"
#include "state/washing.h"
#include "world/map.h"
#include "world/world.h"

namespace {

constexpr Tag development = "development", bag = "bag", mount = "mount", pet = "pet", nearby = "nearby";
// Skill buttons are tagged 2000 plus their slot, so this is slot 1, and 2010 is the button of the
// anger skill.
constexpr int attack = 2001;

// Two reasons for dots: rolled attributes that can be kept, and a player who wants to join the guild.
void rollAttributes(bool wait) { (*washed)[0].rolled = wait ? Attributes{{ATAT_HP, 1}} : Attributes(); }
// The flag serves as the number of applicants, one or none.
void apply(bool wait) { guildApplicants->resize(wait); }

class BottomBar : public Client {
 protected:
  void enter() {
    enterPracticeWorld();
    ASSERT_TRUE(isOpen("BottomBar"));
  }
  HeroRecord& hero() { return *PlayerPool.getHero(); }
  // Each argument sets fields of one common record, so values that belong together, such as level
  // and experience, arrive in a single message. The short wait lets the HUD take them in.
  void change(auto... fields) {
    logic::HeroRecord changed;
    (fields(changed), ...);
    player->reply(changed);
    pass(0.1f);
  }
  // Moves the finger in eight equal steps and runs whole frames in between. With 0.1 seconds a
  // step has 0.0125, less than a frame, so it takes one frame and the swipe eight. With one second
  // a step has 0.125, which takes eight frames, 64 in all.
  static void drag(Vec2 from, Vec2 way, float seconds = 0.1f) {
    constexpr int steps = 8;
    touchBegan(from);
    for (int i = 1; i <= steps; ++i) {
      touchMoved(from + way * (1.f / steps) * static_cast<float>(i));
      for (float passed = 0; passed < seconds / steps; passed += 1 / 60.f) passFrame(1 / 60.f);
    }
    touchEnded(from + way);
  }
  // A widget that isn't shown gives the origin, so a test that needs a real place has to make sure
  // that the widget is there.
  Vec2 middle(Tag tag) {
    const NodeRef widget = shown(tag);
    return widget ? widget->screenPoint(widget->centre()) : Vec2{};
  }
  // Reads the layer of floating messages and then empties it, so that the next call can't find a
  // message that was already there for this one.
  static bool floats(std::string_view words) {
    const bool found = reads(words, G_MsgLayer());
    G_MsgLayer().removeChildren();
    return found;
  }
};

TEST_F(BottomBar, SkillsStandWhereThePlayerWantsThem) {
  enter();
  fight::Skills told;
  for (const int id : {10100, 10400, 10800}) {
    fight::Skills::Skill& skill = *told.add_skill();
    skill.set_nid(id);
    // Rows of the skill table are numbered by skill and level: skill 10100 at level 1 is row
    // 101001.
    skill.set_nindextble(id * 10 + 1);
    skill.set_boauto(id == 10400);
  }
  (*told.mutable_slots())[1] = 10100;
  (*told.mutable_slots())[3] = 10400;
  (*told.mutable_slots())[5] = 10800;
  player->reply(told);
  change([](auto& hero) { hero.set_dragonprogress(2); });

  constexpr Tag icon = "icon", lock = "lock", hint = "hint";
  // Of the three parts of a button exactly one is visible. Slots 1, 3 and 5 hold skills, slot 2 is
  // empty and open, and slots 4 and 10 are locked.
  for (const auto& [button, shows] :
       {std::pair(2001, icon), {2002, hint}, {2003, icon}, {2004, lock}, {2005, icon}, {2010, lock}})
    for (const Tag part : {icon, lock, hint})
      EXPECT_EQ(shown(button)->find(part)->visible(), part == shows) << button << ' ' << part;
  // The glow marks a skill that casts itself, and of the three that were told only 10400 in slot 3
  // does.
  EXPECT_TRUE(shown(2003)->find(icon)->childNamed("glow 45029"));
  EXPECT_FALSE(shown(2005)->find(icon)->childNamed("glow 45029"));

  const MapCell before = hero().logicPos;
  for (const int locked : {2004, 2010}) {
    touchBegan(middle(locked));
    touchEnded(middle(locked));
    pass(1);
    EXPECT_EQ(hero().logicPos, before) << locked << " lets a tap through to the ground";
  }

  // An empty slot opens the list of skills at the second tap, if that comes soon enough. 1.1
  // seconds after the first one is too late and counts as a new first tap; the next, 0.9 seconds
  // later, opens the list.
  tap(2004);
  tap(2002);
  EXPECT_FALSE(floats(""));
  pass(1.1f);
  tap(2002);
  EXPECT_FALSE(isOpen("skillMain")) << "the second tap came too late";
  pass(0.9f);
  tap(2002);
  EXPECT_TRUE(isOpen("skillMain"));
}

TEST_F(BottomBar, ACastCostsManaAndCoolsDown) {
  enter();
  const int mana = hero().nNowMp;
  tap(2002);
  // The cooldown begins with the tap itself, while the mana is looked at a moment later, when the
  // answer to the cast has come.
  EXPECT_GT(skillInSlot(2)->coolDown(), 2);
  pass(0.1f);
  EXPECT_LT(hero().nNowMp, mana);
  pass(3);
  EXPECT_EQ(skillInSlot(2)->coolDown(), 0);

  EXPECT_FALSE(shows("rage ready"));
  // Eight blows, one second apart, so that each of them finds the attack ready, fill the rage.
  for (int i = 0; i < 8; ++i) {
    tap(attack);
    pass(1);
  }
  EXPECT_TRUE(shows("rage ready"));
  const int field = Map_GetNowMapData().MapID;
  const MapCell place = hero().logicPos;
  // The race hides the sign without using up the rage: back on the field it has to be there again.
  for (const int race : {15003, field}) {
    enterMap(race, place);
    EXPECT_EQ(shows("rage ready"), race == field) << "skills rest in the race";
  }
  const auto hasRested = [&] { return static_cast<bool>(shown(2010)->childNamed("glow 45067")); };
  EXPECT_TRUE(hasRested());
  tap(2010);
  pass(0.1f);
  EXPECT_FALSE(shows("rage ready"));
  EXPECT_FALSE(hasRested());
  // Waits as long as the skill itself says it needs, plus a little, so the test doesn't depend on
  // the number in the table.
  pass(static_cast<float>(skillInSlot(angerSlot)->coolDown()) + 0.1f);
  EXPECT_TRUE(hasRested());
}

TEST_F(BottomBar, ASwipeOverTheAttackButtonChoosesAnotherTarget) {
  enter();
  PlayerPool.removeAllPlayer(true);
  const MapCell here = hero().logicPos;
  // Puts a role on the hero's own row of cells, so that away is its plain distance from him and
  // decides the order in which targets come.
  const auto appears = [&](int id, Role::Kind kind, int away) {
    Role& role = roleAppears(id);
    role.pType = kind;
    role.standAt({here.x + away, here.y});
  };
  appears(5001, Role::player, 3);
  appears(5002, Role::player, 1);
  appears(5003, Role::player, 6);
  appears(5004, Role::monster, 2);
  appears(5005, Role::monster, 4);
  const auto swipe = [&](float way) {
    drag(middle(attack), {0, way});
    return GetSeletedTarget();
  };
  // A swipe up goes through players, a swipe down through monsters. In the mode he starts with he
  // may attack no player, so nothing is selected although three stand near.
  EXPECT_EQ(swipe(80), 0) << "he spares them all";
  EXPECT_TRUE(floats("附近没有可以攻击的目标"));
  hero().pkMode = 4;
  // The nearest who hasn't had his turn comes next: distances 1, 3 and 6, then the round begins
  // again with the nearest.
  for (const int next : {5002, 5001, 5003, 5002}) EXPECT_EQ(swipe(80), next);
  for (const int next : {5004, 5005, 5004}) EXPECT_EQ(swipe(-80), next);
  PlayerPool.playerList.erase(5002);
  EXPECT_EQ(swipe(80), 5001);
  // In this round 5002 and 5001 have had their turns, so 5003 would follow. But 5002 was forgotten
  // when he disappeared, and as he stands nearest he is chosen again.
  appears(5002, Role::player, 1);
  EXPECT_EQ(swipe(80), 5002) << "he has been out of sight";
  appears(5006, Role::player, 9);
  pkModeConfirmed(4);
  // 5006 stands at distance 9 and 5003 at 6, so by distance alone 5003 would come first.
  EXPECT_EQ(swipe(80), 5006) << "in another mode, new foes come first";
  for (const int left : {5004, 5005}) {
    // Selects one of the two monsters by hand, so that the swipe has nobody left but the other.
    SetTouchPlayer_UI_TargetSelet(left == 5004 ? 5005 : 5004);
    EXPECT_EQ(swipe(-80), left) << "the only other one, though he has had his turn";
  }
  EXPECT_EQ(skillInSlot(1)->coolDown(), 0) << "nothing is cast";
}

TEST_F(BottomBar, AShieldIsRenewedAsSoonAsItIsGone) {
  constexpr int shield = 20500, status = 1005;
  enter();
  int casts = 0;
  // Counts the casts that the client sends, not what becomes of them.
  player->on<fight::stFightAttackSkill>([&](const auto& cast) { casts += cast.skillid() == shield; });
  const auto knows = [&](bool byItself) {
    fight::Skills told;
    fight::Skills::Skill& skill = *told.add_skill();
    skill.set_nid(shield);
    skill.set_nindextble(shield * 10 + 1);
    skill.set_boauto(byItself);
    (*told.mutable_slots())[2] = shield;
    player->reply(told);
  };
  // These messages replace the hero's whole list of states, so one without entries tells that the
  // shield is gone. They carry no id, unlike those about the foe in the next test.
  const auto carries = [&](bool shielded) {
    logic::Buffs told;
    if (shielded) {
      told.add_buffs()->set_statusid(status);
      told.mutable_buffs(0)->set_lev(1);
    }
    player->reply(told);
  };
  carries(true);
  knows(true);
  pass(4);
  EXPECT_EQ(casts, 0);
  // The shield disappears while he gathers. The cast has to wait for the end of it and then follow
  // within a second, without a new message about the shield.
  gatheringTold(1);
  carries(false);
  pass(3);
  EXPECT_EQ(casts, 0) << "he gathers until the server says that it is over";
  gatheringTold(0);
  pass(1);
  EXPECT_EQ(casts, 1);
  knows(false);
  pass(1);
  EXPECT_EQ(casts, 1) << "the player has switched it off";
}

TEST_F(BottomBar, HePoisonsASelectedFoeOnce) {
  constexpr int poison = 30300, foe = 5001, single = 1101, ofGroups = 1102, keepsItAway = 1103;
  // Two rows decide what counts as poisoned. Skill 30300 leaves state 1101; its talent 40400 at
  // level 2 leaves 1102 instead. State 1103 differs from both by its special type 6, which keeps
  // the poison away.
  writeTable("skill",
             "编号,技能编号|nSkillID,技能等级,技能冷却时间|CoolDownTime,对应天赋技能,技能挂接状态编号1|"
             "AttachStatusVec1\n"
             "303001,30300,1,0,40400,1101\n404002,40400,2,0,,1102\n");
  writeTable("status", "编号,状态ID|statusid,状态等级|lev,特殊属性|nSpecialType\n1,1101,1,\n2,1102,1,\n3,1103,1,6\n");
  enter();
  PlayerPool.removeAllPlayer(true);
  Role& monster = roleAppears(foe);
  monster.pType = Role::monster;
  monster.standAt({hero().logicPos.x + 1, hero().logicPos.y});
  int casts = 0;
  player->on<fight::stFightAttackSkill>([&](const auto& cast) { casts += cast.skillid() == poison; });
  fight::Skills told;
  fight::Skills::Skill& skill = *told.add_skill();
  skill.set_nid(poison);
  skill.set_nindextble(303001);
  skill.set_boauto(true);
  (*told.mutable_slots())[2] = poison;
  player->reply(told);
  // The skill casts itself, but it needs a target: without one nothing may be sent, even after
  // four seconds.
  pass(4);
  EXPECT_EQ(casts, 0) << "nobody is selected";
  SetTouchPlayer_UI_TargetSelet(foe);

  const auto poisons = [&](int carried) {
    logic::Buffs buffs;
    buffs.set_id(foe);
    buffs.add_buffs()->set_statusid(carried);
    buffs.mutable_buffs(0)->set_lev(1);
    player->reply(buffs);
    pass(0.1f);
    // Set back after the new state has arrived, so that a cast made before it doesn't count.
    casts = 0;
    pass(3);
    return casts > 0;
  };
  EXPECT_FALSE(poisons(single));
  EXPECT_FALSE(poisons(keepsItAway));
  EXPECT_TRUE(poisons(ofGroups));
  // Level 2 matches the row 404002 of the table above. From now on 1102 is the state that his own
  // poison leaves, so a foe with 1101 is poisoned again and one with 1102 is spared, the reverse
  // of before.
  levelsOf(godWeapon.rules.function)[4] = 2;  // the hero has learnt to poison whole groups
  EXPECT_TRUE(poisons(single));
  EXPECT_FALSE(poisons(ofGroups));
}

TEST_F(BottomBar, ABrewedWineHasItsSkillBesideTheWheel) {
  constexpr int wine = 46152;
  enter();
  EXPECT_FALSE(shows(wine));
  // The order matters: brewing is switched on, then the first wine is made, and then that wine is
  // selected, which brings its button.
  send_msg_pbQueryMakeWineOpt(EMWOT_ACTIVE);
  send_msg_pbQueryMakeWineOpt(EMWOT_UPGRADE, 0);
  send_msg_pbQueryMakeWineOpt(EMWOT_SELECT, 0);
  pass(1.5f);
  ASSERT_TRUE(shows(wine));
  tap(wine);
  pass(0.2f);
  EXPECT_GT(skillInSlot(wineSlot)->coolDown(), 20);
  EXPECT_TRUE(std::ranges::count(buffsOf(PlayerPool.heroId), 1007, &BuffRecord::statusid));
}

TEST_F(BottomBar, AFingerThatStaysOnTheBagChoosesWhatToSeeOfIt) {
  enter();
  touchBegan(middle(bag));
  // Long enough for the choice of pages to open. Lifting the finger must not count as a tap as
  // well, which would open the whole bag.
  pass(0.6f);
  touchEnded(middle(bag));
  EXPECT_FALSE(isOpen("BagAll"));
  pass(0.4f);
  tap("装备");
  EXPECT_TRUE(isOpen("BagAll"));
  EXPECT_FALSE(isOpen("BagAll_Enter"));
}

TEST_F(BottomBar, AFingerThatSlidesOffTheBagOpensNothing) {
  enter();
  touchBegan(middle(bag));
  pass(0.1f);
  // The finger leaves the button after 0.1 seconds, before the choice would open. That cancels
  // both the long press and the tap, however long it stays down elsewhere.
  touchMoved(middle(bag) + Vec2{0, 200});
  pass(0.6f);
  EXPECT_FALSE(isOpen("BagAll_Enter"));
  touchEnded(middle(bag));
  EXPECT_FALSE(isOpen("BagAll"));
}

TEST_F(BottomBar, InHisFirstBattleNothingIsFoldedThatHeDoesntSee) {
  constexpr Tag globe = "globe", chatArrow = "chat fold";
  enter();
  enterMap(creationMap, {20, 35});
  arrive();
  // The globe folds and unfolds the bar. If this tap were obeyed while the bar is hidden, the
  // buttons would be missing on the next map, which is what the checks below look for.
  tap(globe);
  EXPECT_FALSE(shows(chatArrow));
  enterMap(1006, {32, 33});
  arrive();
  pass(1);
  for (const Tag there : {bag, chatArrow, Tag("icons")}) EXPECT_TRUE(shows(there)) << there;
  EXPECT_GT(middle(bag).y, 0);
}

TEST_F(BottomBar, AWhisperWaitsForTheEndOfHisFirstBattle) {
  constexpr Tag whispers = "whispers";
  enter();
  enterMap(creationMap, {20, 35});
  arrive();
  // The number is set while the button can't appear. It has to be kept, not dropped, so that the
  // button shows after the first battle without another whisper.
  g_setPrivateChatNum(1);
  EXPECT_FALSE(shows(whispers));
  enterMap(1006, {32, 33});
  arrive();
  EXPECT_TRUE(shows(whispers));
}

TEST_F(BottomBar, AFingerTurnsTheWheelAndCastsNothing) {
  enter();
  const Vec2 skill = middle(2002);
  // 40 is too short to turn the wheel, 90 is enough. In both cases the swipe begins on a skill,
  // which must not be cast.
  drag(skill, {0, -40});
  pass(1);
  EXPECT_TRUE(shows(2002)) << "it springs back";
  drag(skill, {0, -90});
  pass(1);
  EXPECT_EQ(skillInSlot(2)->coolDown(), 0);
  EXPECT_FALSE(shows(2002));
  EXPECT_TRUE(shows(2006));
  EXPECT_TRUE(shows(Tag("page1")));
  // The first button of the second page has to come to rest where that of the first page stood,
  // within one unit.
  EXPECT_LT(length(middle(2006) - skill), 1);

  touchBegan(skill);
  touchMoved(skill + Vec2{0, 40});
  g_LogOutGame();  // the HUD disappears while the finger is down
  // The events that follow belong to a touch whose widget no longer exists. They must do no harm,
  // and the new HUD has to begin with the first page.
  pass(0.1f);
  touchMoved(skill + Vec2{0, 80});
  touchEnded(skill + Vec2{0, 80});
  enter();
  EXPECT_TRUE(shows(2002));
  // While skills are locked their icons are hidden and the same swipe of 90 does nothing; after
  // the lock it turns the wheel again.
  lockAllSkill(true);
  pass(0.1f);
  drag(skill, {0, -90});
  pass(1);
  EXPECT_TRUE(shows(2002));
  EXPECT_FALSE(shown(2002)->find("icon")->visible());
  lockAllSkill(false);
  drag(skill, {0, -90});
  pass(1);
  EXPECT_TRUE(shows(2006));
}

TEST_F(BottomBar, TheWheelTurnsToItsEndWhenAnotherFingerTouchesASkill) {
  enter();
  const Vec2 first = middle(2002), second = middle(2003);
  touchBegan(first);
  touchMoved(first - Vec2{0, 90});
  // The second finger comes down while the first has already dragged far enough, and it is lifted
  // last. The turn begun by the first one must neither stop halfway nor be undone.
  touchBegan(second, 1);
  touchEnded(first - Vec2{0, 90});
  touchEnded(second, 1);
  pass(1);
  EXPECT_FALSE(shows(2002));
  EXPECT_TRUE(shows(2006));
}

TEST_F(BottomBar, WhoWearsAFashionMayLookAtItBeforeTheFeatureOpens) {
  enter();
  change([](auto& hero) { hero.set_dwlevel(20); });
  tap(Tag("role"));
  pass(0.5f);
  tap("时装");
  pass(0.1f);
  EXPECT_TRUE(isOpen("FashionMain"));
}

TEST_F(BottomBar, TheArrowBesideTheWheelTurnsIt) {
  enter();
  doubleTap(Tag("page0"));
  pass(1);
  EXPECT_TRUE(shows(2006)) << "a second tap before he has seen the first doesn't turn it back";
  tap(Tag("page1"));
  pass(1);
  EXPECT_TRUE(shows(2002));
}

TEST_F(BottomBar, TheWheelShowsANewSkillAndStaysForABetterOne) {
  enter();
  // Sends the levels of the skills in the hero's slots
  const auto tell = [](std::initializer_list<std::pair<int, int>> levels) {
    fight::Skills told;
    int slot = 0;
    // Skills go into the slots in the order of the list, beginning with slot 1.
    for (const auto& [id, level] : levels) {
      fight::Skills::Skill& skill = *told.add_skill();
      skill.set_nid(id);
      skill.set_nindextble(id * 10 + level);
      (*told.mutable_slots())[++slot] = id;
    }
    player->reply(told);
    pass(1);
  };
  tell({{10100, 1}, {10400, 1}, {10500, 1}});
  drag(middle(2002), {0, -90});
  pass(1);
  // Only the level of 10400 changes here, so the second page stays. The message below fills slot 4
  // for the first time, and the wheel turns back to the first page, where that slot is.
  tell({{10100, 1}, {10400, 2}, {10500, 1}});
  EXPECT_TRUE(shows(2006)) << "as he has left it";
  tell({{10100, 1}, {10400, 2}, {10500, 1}, {10600, 1}});
  EXPECT_TRUE(shows(2004));
  EXPECT_FALSE(shows(2006));
}

TEST_F(BottomBar, WhereSkillsRestNothingPointsToMoreOfThem) {
  enter();
  constexpr Tag arrow = "page0";
  EXPECT_TRUE(shows(arrow));
  enterMap(15003, hero().logicPos);
  fight::Skills told;
  // The second message repeats the skills and raises 10400 to level 2. Neither may bring the arrow
  // back on a map where the wheel rests.
  for (const int level : {1, 2}) {  // skills that the hero learns meanwhile appear
    told.clear_skill();
    for (const int id : {10100, 10400}) {
      fight::Skills::Skill& skill = *told.add_skill();
      skill.set_nid(id);
      skill.set_nindextble(id * 10 + (id == 10400 ? level : 1));
    }
    (*told.mutable_slots())[2] = 10400;
    player->reply(told);
    pass(0.5f);
  }
  EXPECT_FALSE(shows(arrow));
}

TEST_F(BottomBar, EveryLevelGainedFillsTheExperienceBar) {
  enter();
  // A fixed start: level 10 without experience, so the bar is empty and the growth that follows
  // can be counted.
  change([](auto& hero) { hero.set_dwlevel(10), hero.set_i64nowexp(0); });
  pass(1);
  const auto width = [&] { return shown("experience fill")->size().width; };
  EXPECT_EQ(width(), 0);
  change([](auto& hero) { hero.set_dwlevel(12), hero.set_i64nowexp(20'000); });
  // What level 12 needs is read from the table, so that the expected text and width follow it.
  const double needed = exp_table_index(12, 0)["升级所需经验|i64NeedExp"].number();
  char share[16];
  std::snprintf(share, sizeof share, "(%.1f%%)", 20'000 / needed * 100);
  EXPECT_EQ(text("experience text"), "EXP:20000/" + numberText(needed) + share);
  int filled = 0;
  // Follows the bar frame by frame. Each time its width drops, a level has been filled, so going
  // from 10 to 12 must give two drops. A width that doesn't change means that the bar has arrived.
  for (float before = width(); before >= 0 && filled < 3; before = width()) {
    pass(1 / 60.f);
    if (width() < before) ++filled;
    if (width() == before) break;
  }
  EXPECT_EQ(filled, 2);
  EXPECT_NEAR(width(), designSize.width * 20'000 / needed, 1);
  EXPECT_FALSE(shown("experience")->find("experience glow")->visible());

  // Less experience at the same level isn't a gained level: the bar goes down at once, without
  // filling up first.
  change([](auto& hero) { hero.set_i64nowexp(5); });
  EXPECT_LT(width(), 1);
  // More than the level needs: the bar stops at the width of the screen and the share at 100%.
  change([](auto& hero) { hero.set_i64nowexp(1'000'000'000'000); });
  pass(1);
  EXPECT_EQ(width(), designSize.width);
  EXPECT_TRUE(text("experience text").ends_with("(100%)"));
  // The practice character gets the same values as the message, so that both sides agree about
  // him. Level 301 lies beyond what can be filled, so his 7 points stand alone and the bar counts
  // as full.
  player->character.level = 301;
  player->character.experience = 7;
  change([](auto& hero) { hero.set_dwlevel(301), hero.set_i64nowexp(7); });
  EXPECT_EQ(text("experience text"), "EXP:7(100%)") << "he has reached the last level";
}

TEST_F(BottomBar, TheGlobeTellsHowMuchLifeHeLacks) {
  constexpr Tag surface = "life surface";
  enter();
  choosePotion(slowLife, 0);  // a potion would fill the globe again
  change([](auto& hero) { hero.set_nnowhp(100), hero.set_dwmaxhp(100); });
  pass(1);
  EXPECT_FALSE(shows(surface)) << "it is full";
  // His life stays at 100 and only its maximum doubles, so the globe has to be drawn anew although
  // he has lost nothing.
  change([](auto& hero) { hero.set_dwmaxhp(200); });
  pass(1);
  EXPECT_TRUE(shows(surface)) << "he could have more now";
}

TEST_F(BottomBar, APageOfInscriptionsMayHoldTheNextLevelBack) {
  // Level 85 needs 100 points, and the row of level 86 asks for page 3. The hint therefore depends
  // on the row after his own, and it appears at 100 points, not at 99.
  writeTable("exp", "编号,等级|nLevel,职业,升级所需经验|i64NeedExp,自动升级所需解锁铭文页\n1,85,0,100,0\n2,86,0,200,3\n");
  enter();
  const auto isHinted = [&] { return reads("铭文第3页", *shown(development)); };
  change([](auto& hero) { hero.set_i64nowexp(99); });
  EXPECT_FALSE(isHinted());
  change([](auto& hero) { hero.set_i64nowexp(100); });
  EXPECT_TRUE(isHinted());
  // The opened menu takes the hint over from the button. The tap on the experience text closes the
  // menu, and the hint returns.
  tap(development);
  pass(0.5f);
  EXPECT_FALSE(isHinted());
  EXPECT_TRUE(reads("铭文第3页", G_UILayer()));
  tap(Tag("experience text"));
  pass(0.5f);
  EXPECT_TRUE(isHinted());
  // A folded bar has no room for the hint, and new experience that arrives meanwhile must not
  // bring it out. Unfolding shows it again.
  for (const bool folded : {true, false}) {
    tap(Tag("globe"));
    pass(1);
    change([](auto& hero) { hero.set_i64nowexp(101); });
    EXPECT_EQ(isHinted(), !folded);
  }
}

TEST_F(BottomBar, TheDevelopmentMenuOffersWhatIsOpen) {
  enter();
  rollAttributes(true);
  pass(1.1f);
  // Looks the buttons up anew at each call, because the menu may rebuild them while it is open.
  // The menu is the topmost child of the layer, and what has a handler in it is an entry; without
  // a menu the list is empty.
  const auto entries = [&] {
    const NodeRef menu = G_UILayer().children().empty() ? NodeRef() : G_UILayer().children().back()->find("window");
    std::vector<NodeRef> buttons;
    if (menu)
      for (const Held<Node>& child : menu->children().front()->children())
        if (child->hasHandler()) buttons.push_back(child);
    return buttons;
  };
  EXPECT_TRUE(shows(Tag("development dot")));
  tap(development);
  pass(0.4f);
  EXPECT_EQ(entries().size(), 15u);
  // Entry 3 is the one that the rolled attributes belong to. Its dot is a child of the button.
  EXPECT_TRUE(entries()[3]->children().size()) << "its dot";
  for (const bool waits : {false, true}) {
    rollAttributes(waits);
    pass(1.1f);
    EXPECT_EQ(entries()[3]->children().size() > 0, waits) << "while it is open";
  }

  // A tap elsewhere closes the menu. If it is on the menu's own button, the menu doesn't open again.
  tap(development);
  // The menu takes a moment to disappear: it is still there after 0.1 seconds and gone after 0.5.
  pass(0.1f);
  EXPECT_TRUE(isOpen("Forge_EnterNew"));
  pass(0.4f);
  EXPECT_FALSE(isOpen("Forge_EnterNew"));

  rollAttributes(false);
  tap(development);
  // Checked without waiting, because a menu works out its dots when it opens.
  EXPECT_FALSE(entries()[3]->children().size());
  findScreen("Forge_EnterNew")->close();

  MakeWineInfo->active = 1;
  hero().dwLevel = 40;
  tap(development);
  EXPECT_EQ(entries().size(), 4u);  // decomposition, enhancement, synthesis, brewing
  *IN_NIGHTSIEGE = true;
  // A refusal during the siege leaves the menu open, so the same entry can be chosen once the
  // siege is over.
  entries()[0]->tap();
  EXPECT_TRUE(floats("跨服战中无法进行该操作"));
  EXPECT_TRUE(isOpen("Forge_EnterNew"));
  *IN_NIGHTSIEGE = false;
  entries()[0]->tap();
  EXPECT_TRUE(isOpen("DecomposeMain"));
  EXPECT_FALSE(isOpen("Forge_EnterNew"));
}

TEST_F(BottomBar, AMenuKeepsTheTapDuringWhichADotComes) {
  enter();
  tap(development);
  pass(1);
  const Node* decomposition = withWords("分解", G_UILayer());
  ASSERT_TRUE(decomposition);
  // The place is remembered before the finger goes down, since the dot may rebuild the menu and
  // the node with it.
  const Vec2 finger = decomposition->screenPoint(decomposition->centre());
  touchBegan(finger);
  rollAttributes(true);
  pass(1.1f);
  touchEnded(finger);
  EXPECT_TRUE(isOpen("DecomposeMain"));
}

TEST_F(BottomBar, WhoMissesAnEntryOfAMenuOnlyClosesIt) {
  enter();
  const MapCell place = hero().logicPos;
  for (const auto& [opener, entry, menu] : {std::tuple(Tag("more"), "设置", "OtherInfoAll_EnterNew"),
                                            {Tag("social"), "邮件", "SociallyInfo_EnterNew"},
                                            {Tag("role"), "心法", "RoleInfoAll_EnterNew"},
                                            {development, "分解", "Forge_EnterNew"}}) {
    tap(opener);
    pass(0.5f);
    const Node* words = withWords(entry, G_UILayer());
    ASSERT_TRUE(words) << entry;
    // Eight units to the right of the words, at their height: beside the entry but near enough for
    // a careless finger.
    const Vec2 gap = words->screenPoint({words->size().width + 8, words->centre().y});
    const auto open = G_UILayer().children().size();
    tapAt(gap);
    pass(0.5f);
    EXPECT_FALSE(isOpen(menu));
    // One screen less, so the tap closed the menu and opened nothing in its place.
    EXPECT_EQ(G_UILayer().children().size(), open - 1) << entry;
    EXPECT_FALSE(reads("停止")) << "he would fight";
    EXPECT_FALSE(reads("下马")) << "he would ride";
    EXPECT_EQ(hero().logicPos.x, place.x) << "he would walk";
  }
}

TEST_F(BottomBar, ButtonsWaitForTheirFeatures) {
  constexpr Tag stall = "stall";
  enter();
  for (const auto& [level, develops, trades] : {std::tuple(5, false, false), {12, true, false}, {50, true, true}}) {
    hero().dwLevel = level;
    pass(1.1f);
    EXPECT_EQ(shows(development), develops) << level;
    EXPECT_EQ(shows(stall), trades) << level;
    EXPECT_TRUE(shows(bag)) << level;
  }
  for (const int grade : {0, 1}) {
    // The mount's button depends on the grade of the mount, not on the hero's level, which is
    // still 50 here.
    levelsOf(mounts.rules.function)[0] = grade;
    pass(1.1f);
    EXPECT_EQ(shows(mount), grade > 0) << grade;
  }
}

TEST_F(BottomBar, AButtonIsLitWhileOneOfItsFeaturesHasSomethingToDo) {
  constexpr Tag socialDot = "social dot", developmentDot = "development dot";
  // Opens the two features that the test lights from level 1 on, so that the hero's level plays no
  // part.
  writeTable("functionopen", "编号,开启等级|dwOpenLevel\n8,1\n13,1\n");
  for (const char* table : {"powers", "guangyi"}) writeTable(table, "编号\n");  // so that no other feature causes a dot
  enter();
  hero().peaklevel = 0;
  for (const auto& [work, dot] : {std::pair(&rollAttributes, developmentDot), {&apply, socialDot}})
    for (const bool waits : {false, true, false}) {
      work(waits);
      pass(1.1f);
      EXPECT_EQ(shows(dot), waits) << dot;
    }
}

TEST_F(BottomBar, TheRoleMenuOffersWhatTheHeroHas) {
  writeTable("functionopen", "编号,开启等级|dwOpenLevel\n1,500\n");
  enter();
  const struct {
    int level, wings;
    bool souls;
    std::vector<const char*> offered;
  } cases[] = {{10, 0, false, {"心法"}}, {10, 1, true, {"心法", "光翼", "七魄"}}, {75, 0, false, {"心法", "魂环"}}};
  for (const auto& [level, wings, souls, offered] : cases) {
    // The cases share one hero, so each sets all three values again: the level, the wings and the
    // souls.
    hero().dwLevel = level;
    levelsOf(features::wings)[0] = wings;
    SevenSoulInfo->bactived = souls;
    for (const char* name : {"心法", "光翼", "七魄", "魂环"}) {
      tap(897);
      pass(0.4f);
      const bool there = std::ranges::count(offered, std::string_view(name));
      EXPECT_EQ(reads(name, *findScreen("RoleInfoAll_EnterNew")->root()), there) << name << ", " << level;
      if (there) {
        tap(name);
        EXPECT_TRUE(reads(name, *findScreen("PowerPage")->root()));
        findScreen("PowerPage")->close();
      } else {
        // An entry that is chosen leads on to its page; if there is none, the menu has to be
        // closed by hand, so that the next tap opens it rather than closing it.
        findScreen("RoleInfoAll_EnterNew")->close();
      }
    }
  }
}

TEST_F(BottomBar, InASiegeTheHeroLooksAtHimselfOnlyInTheCamps) {
  // The mark tells a camp, 58, from the open field, 0. The siege is on in both maps, so the mark
  // alone makes the difference.
  writeTable("mapinfo", "编号,特殊地图标示|nSpecialMark\n1005,0\n1006,58\n");
  enter();
  *IN_NIGHTSIEGE = true;
  for (const auto& [map, free] : {std::pair(1005, false), {1006, true}}) {
    enterMap(map, {1, 1});
    pass(2);
    tap(897);
    pass(0.4f);
    tap("角色");
    EXPECT_EQ(isOpen("RoleAttr"), free);
    EXPECT_EQ(floats("跨服战中无法进行该操作"), !free);
    EXPECT_EQ(isOpen("RoleInfoAll_EnterNew"), !free) << "a refusal leaves the menu as it is";
    findScreen("RoleInfoAll_EnterNew")->close();
  }
}

TEST_F(BottomBar, SwipesOverTheWorldMountAndDismount) {
  enter();
  constexpr Vec2 ground{600, 400};
  const auto heightOfName = [this] { return withWords(hero().strName, G_MapLayer())->screenPoint({}).y; };
  // Measured before the first swipe, as the height to compare with: on a mount the name stands
  // more than 30 units higher.
  const float onFoot = heightOfName();
  struct Swipe {
    float up, seconds;
    bool rides;
  };
  // Each case starts from what the last one left, so their order matters. 75 is too short and 76
  // is enough, in both directions. A swipe of 150 that takes a whole second is too slow to count,
  // so he stays on his mount.
  for (const Swipe& swipe : {Swipe{75, 0.1f, false},
                             {76, 0.1f, true},
                             {200, 0.1f, true},
                             {-75, 0.1f, true},
                             {-150, 1, true},
                             {-76, 0.1f, false},
                             {-200, 0.1f, false}}) {
    drag(ground, {0, swipe.up}, swipe.seconds);
    pass(0.2f);
    EXPECT_EQ(hero().rideid != 0, swipe.rides) << swipe.up;
    EXPECT_EQ(heightOfName() > onFoot + 30, swipe.rides) << "he sits on his mount";
  }
  tap(mount);
  pass(0.1f);
  EXPECT_TRUE(reads("下马", *shown(mount)));
}

TEST_F(BottomBar, ADoubleTapBeginsTheFightAndDoesntEndIt) {
  enter();
  enterMap(1005, {17, 14});  // where monsters live
  doubleTap("fights");
  EXPECT_TRUE(g_getPlayerFightStatu());
}

TEST_F(BottomBar, AFingerThatSteersIsNoSwipeWhileAnotherOneTaps) {
  constexpr int other = 2;
  constexpr Vec2 ground{600, 300}, elsewhere{800, 400}, led{600, 420};
  enter();
  touchBegan(ground);
  // The finger is led 120 units up, which is far enough for a swipe, but it then rests for a
  // second and steers him. A tap of another finger must not make the first one look new, or
  // lifting it would mount him.
  touchMoved(led);
  pass(1);
  touchBegan(elsewhere, other);
  touchEnded(elsewhere, other);
  touchEnded(led);
  pass(0.2f);
  EXPECT_EQ(hero().rideid, 0);
}

TEST_F(BottomBar, StrangersNearbyAreSelectedByName) {
  enter();
  PlayerPool.removeAllPlayer(true);
  tap(nearby);
  EXPECT_FALSE(isOpen("NearbyPlayers"));
  hero().ClanID = 7;
  hero().dwGroupId = 8;
  int id = 5000;
  // Ids run from 5001 to 5006 in this order. Members of his guild or team, the hidden one and the
  // one in the fog are left out, so the list has two rows: 5001 and 5006.
  for (const auto& [name, guild, team, hidden, fog] : {std::tuple("行人甲", 0, 0, 0, 0),
                                                       {"同会", 7, 0, 0, 0},
                                                       {"同队", 0, 8, 0, 0},
                                                       {"隐身", 0, 0, 1, 0},
                                                       {"雾中", 0, 0, 0, 1},
                                                       {"行人乙", 6, 9, 0, 0}}) {
    Role& role = roleAppears(++id);
    role.fullname = name;
    role.ClanID = guild;
    role.dwGroupId = team;
    role.feature_state.hidden = hidden;
    role.wuyinflag = fog;
  }
  tap(nearby);
  pass(0.1f);
  for (const char* name : {"同会", "同队", "隐身", "雾中"}) EXPECT_FALSE(reads(name, G_UILayer())) << name;
  const auto choose = [&](int row) {
    // Rows are 64 units high and the first is tapped 48 below the top of the panel, so row 1 lies
    // 112 below it. Heights count upwards, hence the subtraction.
    const Vec2 panel = shown("panel")->screenPoint({128, shown("panel")->size().height - 48 - 64.f * static_cast<float>(row)});
    tapAt(panel);
  };
  choose(1);
  EXPECT_EQ(GetSeletedTarget(), 5006);
  EXPECT_FALSE(isOpen("NearbyPlayers"));
  tap(nearby);
  pass(0.1f);
  tap(nearby);
  pass(0.1f);
  EXPECT_FALSE(isOpen("NearbyPlayers"));
  tap(nearby);
  pass(0.1f);
  tap("其他");
  pass(0.1f);
  EXPECT_FALSE(isOpen("NearbyPlayers"));
  EXPECT_FALSE(isOpen("OtherInfoAll_EnterNew")) << "the tap has closed the list";
  findScreen("OtherInfoAll_EnterNew")->close();
  tap(nearby);
  pass(0.1f);
  // The stranger leaves while the list is open. His row stays where it is, and choosing it gives a
  // message instead of a target.
  roleLeaves(5001);
  choose(0);
  EXPECT_TRUE(floats("该玩家已离开视野"));

  write("maps/9.map", "map\n..\n..\n");
  enterMap(9, {1, 1});  // a map without this information
  EXPECT_FALSE(shows(nearby));
}

TEST_F(BottomBar, TheBagTellsWhenItIsNearlyFull) {
  enter();
  equipment::Items told;
  told.set_all(true);
  for (int i = 1; i <= 10; ++i) {
    equipment::Item& item = *told.add_items();
    item.set_i64itemid(i);
    item.set_dwbaseid(702001);
    item.set_dwcount(1);
    item.set_btlocation(2);
  }
  player->reply(told);
  // Ten items are in the bag, so 16 open places leave six and no note, 15 leave five and the note
  // says so. With 10 it is full, and with 9, fewer places than items, it must say the same instead
  // of a negative number.
  for (const auto& [open, note] : {std::pair(16, ""), {15, "5"}, {10, "满"}, {9, "满"}}) {
    equipment::Grids grids;
    grids.set_bagtype(1);
    grids.set_open(open);
    player->reply(grids);
    pass(0.1f);
    EXPECT_EQ(shown(bag)->find<Label>("note")->text(), note) << open;
    EXPECT_EQ(shows(Tag("bag dot")), open < 16) << open;
  }
  tap(bag);
  EXPECT_TRUE(isOpen("BagAll"));
}

TEST_F(BottomBar, ThePetObeys) {
  enter();
  EXPECT_FALSE(shows(pet));
  // Stands for no request yet, as 0 and 1 are both states that can be asked for.
  int asked = -1;
  // Plays the server: it remembers the wanted state and confirms it, because the button goes by
  // what the server has told.
  player->on<about_pet_pb::stChangeStat>([&](const auto& wanted) {
    asked = wanted.stat();
    about_pet_pb::Pet now;
    now.set_able(1);
    now.set_stat(asked);
    player->reply(now);
  });
  // No state is set, so it counts as 0 and the first tap has to ask for 1. The second tap goes
  // back to 0.
  about_pet_pb::Pet dog;
  dog.set_able(1);
  player->reply(dog);
  pass(0.1f);
  tap(pet);
  pass(0.1f);
  EXPECT_EQ(asked, 1);
  EXPECT_TRUE(reads("攻击", *shown(pet)));
  tap(pet);
  pass(0.1f);
  EXPECT_EQ(asked, 0);
}

}  // namespace
