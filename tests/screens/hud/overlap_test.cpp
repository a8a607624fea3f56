// The player can read and tap everything in the HUD, whatever the hero is doing.
#include "base/hud_icons.h"
#include "client.h"
#include "hours.h"
#include "places.h"
#include "screens/hud.h"
#include "screens/hud/top_icons.h"
#include "screens/kit/inscription_hint.h"
#include "state/boss_map.h"
#include "state/boss_travel.h"
#include "state/contests.h"
#include "state/entrances.h"
#include "state/fighting.h"
#include "state/mounts.h"
#include "state/pet.h"
#include "state/timed_events.h"
#include "state/travel.h"
#include "world/roles.h"
#include "world/world.h"

namespace {

// Points into the tree of nodes, so it is valid just until the HUD changes. overlapsNow lets no
// time pass between collecting and comparing.
struct Shown {
  const Node* node;
  const Node* button;  // the button to which the node belongs, or which it is
  Rect place;          // on the screen
  std::string name;
};

// Names a widget for the report: a label by its text, a button by the text of a label right in it
// and its own tag, such as "背包 (5)". Names with a bracket aren't passed further up, so a container
// isn't called after a button inside it.
std::string nameOf(const Node& node) {
  const auto* label = dynamic_cast<const Label*>(&node);
  if (label && !label->text().empty()) return label->text();
  for (const Held<Node>& child : node.children())
    if (const std::string words = nameOf(*child); words.find('(') == words.npos)
      return words + " (" + std::to_string(node.tag) + ")";
  return "(" + node.name + std::to_string(node.tag) + ")";
}

// Collects the visible widgets that can be tapped or read.
void collect(const Node& node, const Node* button, Rect frame, std::vector<Shown>& found) {
  // Leaves out the whole branch, as the children of a hidden node can't be seen either.
  if (!node.visible() || node.opacity() == 0) return;
  // A node as wide as the screen that takes touches isn't counted as a button. Otherwise
  // everything in it would belong to one button and never be compared.
  const bool wholeScreen = node.size().width >= designSize.width;
  if (node.hasHandler() && node.touchable() && !wholeScreen) button = &node;
  const auto* label = dynamic_cast<const Label*>(&node);
  const bool says = label && !label->text().empty();
  if (says || button == &node) {
    // A label counts with the place of its words, as its box may reach over neighbours without
    // hiding anything.
    const Rect place = says ? placeOf(node, label->textPlace()) : placeOf(node);
    found.push_back({&node, button, common(place, frame), nameOf(node)});
  }
  // The children are cut to the frame that this node leaves them, so that rows scrolled out of
  // sight don't count.
  frame = frameBelow(node, frame);
  for (const Held<Node>& child : node.children()) collect(*child, button, frame, found);
}

struct Overlaps : Client {
  Overlaps() { enterPracticeWorld(); }

  // In windows of all shapes: as layouts are made, those of a laptop and a monitor, a phone's, and an old screen's.
  static std::string overlaps() {
    std::string report;
    for (const Vec2 beside : {Vec2{0, 0}, Vec2{0, 42}, Vec2{52, 0}, Vec2{167, 0}, Vec2{0, 126}}) {
      showBeside(beside);
      const std::string found = overlapsNow();
      if (!found.empty()) report += std::to_string(int(beside.x)) + "," + std::to_string(int(beside.y)) + " beside: " + found;
    }
    // Puts back the plain window, on which the test then goes on.
    showBeside({});
    return report;
  }
  static std::string overlapsNow() {
    constexpr float touching = 6;  // round buttons may touch at their corners
    std::vector<Shown> all;
    collect(G_HudLayer(), nullptr, visibleArea(), all);
    std::string report;
    for (std::size_t i = 0; i < all.size(); ++i)
      for (std::size_t j = 0; j < i; ++j) {
        const Shown &a = all[i], &b = all[j];
        // Parts of one button may overlap. The first condition matters: two labels outside of any
        // button both have a null button but still have to be compared.
        if (a.button && a.button == b.button) continue;
        // What lies inside something else overlaps it by nature.
        if (a.node->isBelow(*b.node) || b.node->isBelow(*a.node)) continue;
        const Rect both = common(a.place, b.place);
        // Both sides have to exceed 6: a strip of 40 by 5 passes, a square of 7 by 7 is reported.
        if (both.width > touching && both.height > touching) report += a.name + " and " + b.name + "\n";
      }
    return report;
  }
};

TEST_F(Overlaps, NothingLiesUnderSomethingElse) {
  // The test doesn't undo a state before it adds the next, so the HUD gets fuller from step to
  // step and the order of the steps matters. After each one, a text or widget that belongs to the
  // state is looked for where possible, as an empty report would say little if the state had not
  // come about.
  constexpr Tag shoe = "shoe", bubble = "bubble", horn = "horn", globe = "globe", chatArrow = "chat fold", vipHint = "vip hint",
                pet = "pet";
  constexpr int duel = 48319, hint = 6789;
  constexpr Tag modeButton = "switch";
  EXPECT_EQ(overlaps(), "") << "at rest";
  g_AtcionUpDownHorse();
  pass(1);
  EXPECT_TRUE(reads("下马"));
  EXPECT_EQ(overlaps(), "") << "on his mount";
  // The row has room for five notices
  for (const Shortcut other : {Shortcut::friendSuggestions, Shortcut::guildApplicants}) g_UpdateShortcutNum(other, 0);
  for (const Shortcut notice : {Shortcut::letters, Shortcut::friendRequests, Shortcut::team, Shortcut::threeVersusRequests,
                                Shortcut::threeVersusInvitations})
    g_UpdateShortcutNum(notice, 12);
  g_setPrivateChatNum(12);
  petState->able = true;
  petChanged();
  EXPECT_TRUE(shows(pet));
  EXPECT_TRUE(shows(duel));
  EXPECT_EQ(overlaps(), "") << "much waits for him";

  for (const TopIcon& icon : topIcons()) SortUI3_FunionIcon(icon.tag, true, true);
  pass(0.1f);
  EXPECT_EQ(overlaps(), "") << "every feature is open";
  tap(modeButton);
  pass(1);
  EXPECT_EQ(overlaps(), "") << "every activity runs";

  const RoleRef<HeroRecord> hero = PlayerPool.getHero();
  // Looks for the lowest level at which a page of inscriptions is locked. The huge experience
  // makes sure that experience isn't what he lacks.
  for (hero->dwLevel = 1; hero->dwLevel < 200; ++hero->dwLevel) {
    hero->i64NowExp = 1LL << 60;
    if (lockedInscriptionPage() > 0) break;
  }
  // The fields were set directly, so the HUD has to be told.
  heroChanged();
  pass(0.5f);
  EXPECT_TRUE(shows(hint));
  EXPECT_EQ(overlaps(), "") << "an inscription holds him back";

  travelToMap(1005);
  pass(2);
  EXPECT_TRUE(shows(bubble));
  EXPECT_TRUE(shows(horn));
  EXPECT_EQ(overlaps(), "") << "where he earns by being there";

  constexpr Place far{1004, {20, 20}};
  travel({.to = far});
  pass(0.5f);
  EXPECT_TRUE(shows(shoe));
  EXPECT_EQ(overlaps(), "") << "on his way";
  // Without a VIP level, a road whose shoe is kept for VIPs brings up the hint.
  PlayerPool.getHero()->VIPLevel = 0;
  travel({.to = far, .shoe = Road::keptForVips});
  pass(0.5f);
  EXPECT_TRUE(shows(vipHint));
  EXPECT_EQ(overlaps(), "") << "on his way to a boss";

  setAutoFight(true);
  pass(0.5f);
  EXPECT_TRUE(reads("自动战斗中"));
  EXPECT_EQ(overlaps(), "") << "fighting";
  tap(chatArrow);
  pass(1);
  EXPECT_EQ(overlaps(), "") << "with the chat lowered";
  tap(globe);
  pass(1);
  EXPECT_EQ(overlaps(), "") << "with the icons folded";
}

TEST_F(Overlaps, NothingDoesOnABossMapOrInTheGoldDungeon) {
  constexpr int firstIcon = HudIcon::calendar;
  constexpr Tag rowSwitch = "switch";
  constexpr int wolfKing = 30301;
  g_setPrivateChatNum(12);
  goToBoss(wolfKing);
  pass(2);
  ASSERT_TRUE(*bossMap);
  EXPECT_FALSE(shows(firstIcon)) << "they would stand over the fight";
  EXPECT_EQ(overlaps(), "");
  tap(rowSwitch);
  EXPECT_TRUE(shows(firstIcon)) << "he asks for them";
  // Entering the same map on the same cell is what a revival looks like to the HUD. The choice to
  // show the icons has to outlast it.
  enterMap(Map_GetNowMapData().MapID, PlayerPool.getHero()->logicPos);
  EXPECT_TRUE(shows(firstIcon)) << "revived, he still has them";
  pass(1);
  EXPECT_EQ(overlaps(), "");
  leaveBossMap();
  pass(2);
  EXPECT_TRUE(shows(firstIcon));
  send_msg_20_101(DTT_GOLD);
  pass(2);
  // The choice made on the boss map doesn't carry over to the dungeon, which hides the icons
  // again.
  EXPECT_FALSE(shows(firstIcon));
  EXPECT_EQ(overlaps(), "");
}

TEST_F(Overlaps, NothingDoesOnAFloorOfBosses) {
  g_setPrivateChatNum(12);
  for (const int kind : {darkHallBoss, illusionBoss}) {
    SendMsg_2_46(1, kind);
    pass(2);
    // Makes sure that he has reached the floor, as the HUD of any other place could pass the check
    // below.
    EXPECT_TRUE(isOpen("FantasyBossHurt")) << kind;
    EXPECT_EQ(overlaps(), "") << kind;
    send_msg_2_77();
    pass(2);
  }
}

TEST_F(Overlaps, NothingDoesInTheCanyon) {
  seekOpponents(threesMatch);
  // Finding opponents takes a while, so this waits for the clock of the duel, 20 seconds at most.
  soon(20, [] { return reads("决斗剩余时间"); });
  EXPECT_TRUE(reads("敌方剩余3人"));
  EXPECT_EQ(overlaps(), "");
}

TEST_F(Overlaps, NothingDoesInTheSpringRace) {
  g_setPrivateChatNum(12);
  // The hour is set before he asks to enter the race, so that the request falls into its time.
  useHourOf(OA_SPRINGRACE);
  send_msg_21_27();
  pass(2);
  EXPECT_TRUE(reads("规则"));
  EXPECT_EQ(overlaps(), "");
}

TEST_F(Overlaps, MessagesStandBesideWhatAPageOffers) {
  // Returns the height of a message's middle on the screen, where larger values are further up, or
  // 0 if it isn't there.
  const auto placeOf = [](std::string_view words) {
    const Node* message = withWords(words, G_MsgLayer());
    return message ? message->screenPoint(message->centre()).y : 0;
  };
  PushMsg("在路上");
  pass(0.5f);
  EXPECT_LT(placeOf("在路上"), 400);
  PushUI(findScreen("BagAll")->openSample());
  // A tenth of a second after the page opens, the message that was already there has to be up in
  // the title bar, not just those that come later.
  pass(0.1f);
  EXPECT_GT(placeOf("在路上"), 690) << "leaves the texts of a page that opens";
  pass(0.4f);
  PushMsg("背包已满");
  pass(0.5f);
  EXPECT_GT(placeOf("背包已满"), 690) << "in the title bar";
  EXPECT_FALSE(reads("在路上", G_MsgLayer())) << "one at a time";
}

}  // namespace
