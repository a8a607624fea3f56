// Whatever the hero is about, the player can read and tap all that the HUD shows.
#include "base/fighting.h"
#include "base/roles.h"
#include "client.h"
#include "screens/chat.h"
#include "screens/hud.h"
#include "screens/kit/inscription_hint.h"
#include "state/pet.h"
#include "state/travel.h"

namespace {

struct Shown {
  const Node* node;
  const Node* button;  // that it is or belongs to
  Vec2 low, high;      // on the screen
  std::string name;
};

// What can be tapped, and what can be read.
void collect(const Node& node, const Node* button, std::vector<Shown>& found) {
  if (!node.visible() || node.opacity() == 0) return;
  const bool wholeScreen = node.size().width >= designSize.width;
  if (node.hasHandler() && node.touchable() && !wholeScreen) button = &node;
  const auto* label = dynamic_cast<const Label*>(&node);
  const bool says = label && !label->text().empty();
  if (says || button == &node) {
    Vec2 low{0, 0}, high{node.size().width, node.size().height};
    if (says) {  // most texts stand in the middle of their box
      const Size text = label->textSize();
      const float aside = std::max(node.size().width - text.width, 0.f) / 2;
      const float above = std::max(node.size().height - text.height, 0.f) / 2;
      high = {aside + text.width, node.size().height - above};
      low = {aside, high.y - text.height};
    }
    found.push_back({&node, button, node.screenPoint(low), node.screenPoint(high), says ? label->text() : std::to_string(node.tag)});
  }
  for (const Held<Node>& child : node.children()) collect(*child, button, found);
}

struct Overlaps : Client {
  Overlaps() { enterPracticeWorld(); }

  static std::string overlaps() {
    constexpr float touching = 6;  // corners of round buttons
    std::vector<Shown> all;
    collect(G_HudLayer(), nullptr, all);
    const auto isOfBar = [](const Shown& shown) { return shown.node->isBelow(*getMainUI_4MainNode()); };
    std::string report;
    for (std::size_t i = 0; i < all.size(); ++i)
      for (std::size_t j = 0; j < i; ++j) {
        const Shown &a = all[i], &b = all[j];
        if (a.button && a.button == b.button) continue;
        if (!isOfBar(a) && !isOfBar(b)) continue;
        if (a.node->isBelow(*b.node) || b.node->isBelow(*a.node)) continue;
        const float width = std::min(a.high.x, b.high.x) - std::max(a.low.x, b.low.x);
        const float height = std::min(a.high.y, b.high.y) - std::max(a.low.y, b.low.y);
        if (width > touching && height > touching) report += a.name + " and " + b.name + "\n";
      }
    return report;
  }
};

TEST_F(Overlaps, NothingOfTheBottomBarLiesUnderSomethingElse) {
  constexpr int shoe = 2378, bubble = 45678, horn = 666, globe = 52622, chatArrow = 16723, vipHint = 60731, pet = 28102;
  constexpr int letters = 17318, friends = 51222, team = 46185, invitation = 53375, duel = 48319, hint = 6789;
  EXPECT_EQ(overlaps(), "") << "at rest";
  for (const int notice : {letters, friends, team, duel, invitation}) g_UpdateShortcutNum(notice, 12);
  g_setPrivateChatNum(12);
  petState->able = true;
  petChanged();
  EXPECT_TRUE(shows(pet));
  EXPECT_TRUE(shows(duel));
  EXPECT_EQ(overlaps(), "") << "much waits for him";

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
  PlayerPool.getHero()->VIPLevel = 0;
  travel({.to = far, .shoe = Road::keptForVips});
  pass(0.5f);
  EXPECT_TRUE(shows(vipHint));
  EXPECT_EQ(overlaps(), "") << "on his way to a boss";

  const RoleRef<HeroRecord> hero = PlayerPool.getHero();
  for (hero->dwLevel = 1; hero->dwLevel < 200; ++hero->dwLevel) {
    hero->i64NowExp = 1LL << 60;
    if (lockedInscriptionPage() > 0) break;
  }
  heroChanged();
  pass(0.5f);
  EXPECT_TRUE(shows(hint));
  EXPECT_EQ(overlaps(), "") << "an inscription holds him back";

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

}  // namespace
