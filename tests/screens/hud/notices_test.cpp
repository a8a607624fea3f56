// Notices cover neither what the player reads and taps nor the heads of the hero's foes.
#include "base/notices.h"

#include "base/covered.h"
#include "client.h"
#include "player.h"
#include "proto/logic.pb.h"
#include "screens/bag.h"
#include "screens/role.h"
#include "state/quests.h"
#include "world/roles.h"
#include "world/world.h"

namespace {

// Lets notices appear beside fights, pages and NPCs and compares their places on the screen. Roles
// are put into the world by hand, and changes of the hero come as replies of the server, so that
// they take the usual way to the notices.
struct WorldNotices : Client {
  WorldNotices() {
    enterPracticeWorld();
    pass(3);
  }

  // The size is the node's own, so this holds for nodes that aren't scaled.
  static Rect placeOf(const Node& node) {
    const Vec2 corner = node.screenPoint({0, 0});
    return {corner.x, corner.y, node.size().width, node.size().height};
  }
  // The boss has full life but no place yet: the caller has to put it on a cell with standAt.
  static Role& bossAppears() {
    constexpr int boss = 30301;
    Role& role = roleAppears(900'001);
    role.pType = Role::monster;
    role.crettypeid = boss;
    role.fullname = "独眼狼王";
    role.dwMaxHP = role.nNowHp = 1000;
    return role;
  }
  // Raises level, fight power, gold and an attribute in one reply and finishes a quest, so that
  // the notices of all these compete for room at the same time.
  static void becomeStronger() {
    logic::HeroRecord changed;
    const RoleRef<HeroRecord> hero = PlayerPool.getHero();
    changed.set_dwlevel(hero->dwLevel + 1);
    changed.set_nfighting(hero->nFighting + 5000);
    changed.set_dwgold(hero->dwGold + 100'000);
    *changed.mutable_attributes() = player->hero.attributes();
    // The attributes were copied as a whole before, so this one is the only difference.
    changed.mutable_attributes()->set_nmaxphyatt(player->hero.attributes().nmaxphyatt() + 10);
    player->reply(changed);
    questAdvanced(1, QUESTFINISH);
    pass(0.5f);
  }
  // Puts a boss beside the hero, in one place after the other.
  void besideABoss(const std::function<void()>& look) {
    // One boss is moved about, and its cells are counted from where the hero stood at the start,
    // so look mustn't make him walk.
    Role& role = bossAppears();
    const MapCell hero = PlayerPool.getHero()->logicPos;
    for (const auto& [x, y] : {MapCell{0, -1}, {0, -3}, {-1, 1}, {2, 0}}) {
      SCOPED_TRACE(std::to_string(x) + ", " + std::to_string(y));
      role.standAt({hero.x + x, hero.y + y});
      // Lets the boss be drawn in its new place before look measures it.
      pass(0.1f);
      look();
    }
  }
};

TEST_F(WorldNotices, LieBeneathWhatIsOpen) {
  // Counted before the notices, so that any text they float above the dialog shows as a
  // difference.
  const std::size_t said = G_MsgLayer().children().size();
  becomeStronger();
  EXPECT_TRUE(isOpen("FightValue"));
  EXPECT_TRUE(isOpen("MissionTips"));
  const NodeRef dialog = UI_BagCell_Buy();
  PushUI(dialog);
  EXPECT_EQ(G_UILayer().children().back(), Held<Node>(dialog.get()));
  becomeStronger();
  EXPECT_EQ(G_UILayer().children().back(), Held<Node>(dialog.get()));
  EXPECT_EQ(G_MsgLayer().children().size(), said) << "nothing floats above it";
}

TEST_F(WorldNotices, LeaveTheHeadOfABossInView) {
  // A failed ASSERT leaves just this lambda, so the other places are still tried.
  besideABoss([] {
    const std::vector<Rect> heads = headsInFight();
    ASSERT_EQ(heads.size(), 1u);
    becomeStronger();
    const Node& power = *findScreen("FightValue")->root()->children().front();
    const Node& quest = *findScreen("MissionTips")->root()->children().front();
    const Node& gains = *G_NoticeLayer().childNamed("gains");
    for (const Node* notice : {&power, &quest, &gains}) EXPECT_FALSE(meet(placeOf(*notice), heads[0])) << notice->name;
    // Waits until these notices are gone, so that the next place begins without them.
    pass(12);
  });
}

TEST_F(WorldNotices, StandBesideAFightWhereThereIsRoom) {
  besideABoss([] {
    questAdvanced(1, QUESTFINISH);
    pass(0.1f);
    const Node& quest = *findScreen("MissionTips")->root()->children().front();
    // Without bodies the loop below would pass without checking anything.
    ASSERT_FALSE(bodiesInFight().empty());
    for (const Rect& body : bodiesInFight()) EXPECT_FALSE(meet(placeOf(quest), body));
    // Four seconds are enough here, as the notice of the quest is the only one.
    pass(4);
  });
}

TEST_F(WorldNotices, GainsLeaveTheNumbersOfAFightInView) {
  // The message carries the hero's whole gold, not the gain, so the sum is kept from call to call.
  std::int64_t gold = PlayerPool.getHero()->dwGold;
  const auto gain = [&gold] {
    logic::HeroRecord changed;
    changed.set_dwgold(gold += 100'000);
    player->reply(changed);
    pass(1);
  };
  gain();  // the first text rises before the fight begins
  Role& boss = bossAppears();
  const MapCell hero = PlayerPool.getHero()->logicPos;
  // The boss changes sides twice, so the gains have to move away and back again.
  for (const int side : {-1, 1, -1}) {
    boss.standAt({hero.x + side, hero.y});
    pass(0.1f);
    gain();
    const Node& gains = *G_NoticeLayer().childNamed("gains");
    ASSERT_FALSE(gains.children().empty());
    for (const Rect& blows : blowsInFight()) EXPECT_FALSE(meet(placeOf(gains), blows)) << side;
  }
}

TEST_F(WorldNotices, FightPowerCountsFromItsOldValue) {
  // The old value comes first and the new one second. No time passes before the check, so the
  // count has to start at 4321.
  PushNotice(UI_FightValue(4321, 5000));
  EXPECT_TRUE(reads("4321", G_NoticeLayer()));
}

TEST_F(WorldNotices, FightPowerDoesntFlyAcrossAPage) {
  becomeStronger();
  // Keeps hold of the number itself, as it leaves its window for the message layer when it flies
  // to the HUD.
  const NodeRef number = findScreen("FightValue")->root()->find("number");
  soon(5, [&] { return number->isBelow(G_MsgLayer()); });
  ASSERT_TRUE(number->onScreen());
  PushUI(UI_BagAll());
  pass(0.05f);
  // The number still exists but isn't seen. The HUD has to show the new power at the end although
  // the flight was hidden.
  ASSERT_TRUE(number);
  EXPECT_FALSE(number->onScreen());
  pass(2);
  findScreen("BagAll")->close();
  pass(2);
  EXPECT_EQ(text(Tag("fight power text")), std::to_string(PlayerPool.getHero()->nFighting));
}

TEST_F(WorldNotices, GiveWayToWhatAnNpcSays) {
  becomeStronger();
  const NodeRef gained = G_NoticeLayer().find(Tag("attribute"));
  ASSERT_TRUE(gained);
  PushUI(findScreen("MissionNPC")->openSample());
  pass(1);
  // The notice has to be still there, or not being covered would mean nothing.
  ASSERT_TRUE(gained && gained->onScreen());
  EXPECT_FALSE(isCovered(*gained));
}

// Each of the first quests ends like this: a new level, its reward, and the NPC's next words.
TEST_F(WorldNotices, OfANewLevelLeaveTheLinesOfTheRewardInView) {
  logic::HeroRecord changed;
  const RoleRef<HeroRecord> hero = PlayerPool.getHero();
  changed.set_nfighting(hero->nFighting + 520);
  // The two kinds of gold make the two lines of the reward that are expected below.
  changed.set_dwgold(hero->dwGold + 1500);
  changed.set_dwzhugold(hero->dwZhuGold + 10);
  logic::HeroAttributes& more = *changed.mutable_attributes();
  more = player->hero.attributes();
  // Field n holds a minimum and n + 1 its maximum: 2 with 3, up to 12 with 13. Each minimum grows
  // by 30 and each maximum by 60, so the notice has to list all six kinds and becomes as tall as
  // it can here.
  for (const int field : {2, 4, 6, 8, 10, 12}) {  // each kind of attack and defence, from its minimum to its maximum
    const auto* const least = more.GetDescriptor()->FindFieldByNumber(field);
    const auto* const most = more.GetDescriptor()->FindFieldByNumber(field + 1);
    more.GetReflection()->SetDouble(&more, least, more.GetReflection()->GetDouble(more, least) + 30);
    more.GetReflection()->SetDouble(&more, most, more.GetReflection()->GetDouble(more, most) + 60);
  }
  player->reply(changed);
  questAdvanced(1, QUESTFINISH);
  PushUI(findScreen("MissionNPC")->openSample());
  pass(1);
  const NodeRef gained = G_NoticeLayer().find(Tag("attribute")), lines = G_MsgLayer().childNamed("tipsShowLayout");
  ASSERT_TRUE(gained && lines);
  ASSERT_EQ(lines->children().size(), 2u);
  // Two levels above the attribute is the block with all of them, whose whole area has to stay
  // clear of the reward.
  EXPECT_FALSE(meet(placeOf(*gained->parent()->parent()), placeOf(*lines)));
}

// This is true on slow devices, too, and while an NPC talks to the hero.
TEST_F(WorldNotices, FightPowerCountsInTime) {
  becomeStronger();
  ASSERT_TRUE(isOpen("FightValue"));
  int talks = 0;
  // Counts the talks, to make sure that the NPC really speaks while the power is counting.
  const Listening talked = npcTouched.listen([&talks](const RoleRef<Role>&) { ++talks; });
  Role& npc = roleAppears(900'002);
  npc.pType = Role::npc;
  // On the hero's own cell, so that the touch starts the talk at once instead of a walk.
  npc.standAt(PlayerPool.getHero()->logicPos);
  npc.touchevent();
  EXPECT_EQ(talks, 1);
  // Twelve frames of a quarter second make three seconds, in which the window has to finish and
  // close. The six below give the number another 1.5 seconds to reach the HUD.
  for (int i = 0; i < 12; ++i) passFrame(0.25f);
  EXPECT_FALSE(isOpen("FightValue"));
  for (int i = 0; i < 6; ++i) passFrame(0.25f);
  EXPECT_EQ(text(Tag("fight power text")), std::to_string(PlayerPool.getHero()->nFighting));
}

TEST_F(WorldNotices, NamesOfLootStandBesideEachOther) {
  const MapCell hero = PlayerPool.getHero()->logicPos;
  // Each thing needs an ID of its own, as there are two on each of nine cells, 18 in all.
  int id = 900'010;
  for (int y = -1; y <= 1; ++y)
    for (int x = 2; x <= 4; ++x) {
      for (const char* name : {"技能残页×3", "金币×56250"}) {
        Role& thing = roleAppears(id++);
        thing.pType = Role::loot;
        thing.crettypeid = 801031;
        thing.fullname = name;
        thing.standAt({hero.x + x, hero.y + y});
      }
    }
  pass(0.1f);
  std::vector<Rect> names;
  const std::function<void(const Node&)> collect = [&](const Node& node) {
    const auto* label = dynamic_cast<const Label*>(&node);
    if (label && (label->text() == "技能残页×3" || label->text() == "金币×56250")) {
      // Measures the text instead of the label, which may be wider: a strip 18 high below the
      // middle of the label's upper edge, as wide as the words.
      const Size text = label->textSize();
      const Vec2 top = label->screenPoint({label->size().width / 2, label->size().height});
      names.push_back({top.x - text.width / 2, top.y - 18, text.width, 18});
    }
    for (const Held<Node>& child : node.children()) collect(*child);
  };
  collect(G_MapLayer());
  ASSERT_EQ(names.size(), 18u);
  // With j below i, each of the 153 pairs is compared once and no name with itself.
  for (std::size_t i = 0; i < names.size(); ++i)
    for (std::size_t j = 0; j < i; ++j) EXPECT_FALSE(meet(names[i], names[j])) << i << " and " << j;
}

// A message of a page stays until its end, whatever notices follow. It never covers a part of a title.
TEST_F(WorldNotices, MessagesOfAPageStayWhereTheyAre) {
  // Returns the height at which the message with these words stands, measured at the middle of the
  // label's parent, or 0 if there is none.
  const auto placeOfMessage = [](std::string_view words) {
    const Node* label = withWords(words, G_MsgLayer());
    return label ? label->parent()->screenPoint(label->parent()->centre()).y : 0;
  };
  PushUI(UI_BagAll());
  pass(0.5f);
  PushMsg("已为您执行寻路前往");
  pass(0.4f);
  findScreen("BagAll")->close();
  const float before = placeOfMessage("已为您执行寻路前往");
  PushMsg("您已进入战斗区");
  pass(0.4f);
  EXPECT_EQ(placeOfMessage("已为您执行寻路前往"), before);

  for (const char* name : {"GuildRepository", "BagAll", "OptionBox1"}) {
    PushUI(findScreen(name)->openSample());
    pass(0.5f);
    PushMsg("获得");
    pass(0.5f);
    const NodeRef title = findScreen(name)->root()->find("title");
    const float apart = std::abs(placeOfMessage("获得") - title->screenPoint(title->centre()).y);
    // Less than 6 apart, the message stands right in the place of the title. More than 40 apart,
    // it is clear of it. At 20, say, it would cut through the words.
    EXPECT_TRUE(apart < 6 || apart > 40) << name << " " << apart;
    findScreen(name)->close();
  }
}

}  // namespace
