/*
 * Plays the escort screen through in the practice world, from improving a cart to its arrival. The
 * fixture touches the keeper first, so each test starts with the screen open. The tests tap by
 * tag, let time run with pass() and compare what is shown with the state shared through escorts.
 * cartOf() joins the two sides: it turns a name from escorts->carts into the node on the road that
 * can be tapped.
 */
#include "state/escort.h"

#include "base/server_clock.h"
#include "belongings.h"
#include "state/friends.h"

namespace {

constexpr int keeper = 52107;
constexpr Tag escort = "escort", start = "start", refresh = "refresh", invite = "invite", friends = "friends";
constexpr Tag left = "escorts", road = "road", cart = "meet";
constexpr Tag ok = "yes";

struct Escorting : Belongings {
  Escorting() {
    const auto npc = std::make_shared<Role>();
    npc->crettypeid = keeper;
    npcTouched(RoleRef<Role>(npc));
    pass(0.1f);
  }
  // Returns the cart on the road with this name on it.
  NodeRef cartOf(const std::string& name) {
    for (const auto& one : shown(road)->children())
      if (reads(name, *one)) return one;
    return {};
  }
};

TEST_F(Escorting, ACartIsMadeBetterAndBroughtHome) {
  EXPECT_EQ(text(left), "今日剩余护送次数:3");
  tap(escort);
  const std::int64_t gold = hero().dwGold;
  // The number of refreshes isn't fixed, so afterwards only a fall in gold is checked, not the
  // amount. This needs a cart that starts below quality 2; otherwise nothing would be spent.
  while (escorts->quality < 2) {
    tap(refresh);
    pass(0.2f);
  }
  EXPECT_LT(hero().dwGold, gold);
  EXPECT_TRUE(reads("翡翠镖车"));

  tap(invite);
  pass(0.2f);
  tapIn(row(friends, "青丘月"), invite);
  pass(0.2f);
  findScreen("InviteFriend")->close();
  EXPECT_TRUE(reads("青丘月 与您同行"));
  enterPracticeWorld();  // the helper is still there after the connection broke
  EXPECT_TRUE(escorts->helper);
  tap(start);
  pass(0.2f);
  EXPECT_EQ(text(left), "今日剩余护送次数:2");
  EXPECT_TRUE(cartOf(hero().strName));
  // Read after the start, so that the gold spent on refreshing doesn't count against the reward of
  // at least 90,000.
  const std::int64_t before = hero().dwGold;
  pass(250);
  EXPECT_FALSE(escorts->isOnItsWay());
  EXPECT_GE(hero().dwGold, before + 90'000);
}

TEST_F(Escorting, FriendsAreHelpedAndOthersStopped) {
  const auto other =
      std::ranges::find_if(escorts->carts, [](const EscortCart& one) { return !FriendInfo->isIn(friendsList, one.name); });
  ASSERT_NE(other, escorts->carts.end());
  const int times = escorts->interceptionsLeft;
  tapIn(cartOf(other->name), cart);
  EXPECT_TRUE(reads("是否拦截"));
  tap(ok);
  pass(0.3f);
  EXPECT_EQ(escorts->interceptionsLeft, times - 1);

  // Searched anew instead of going on from the earlier iterator, because time has passed and the
  // list may have changed.
  const auto friendly =
      std::ranges::find_if(escorts->carts, [](const EscortCart& one) { return FriendInfo->isIn(friendsList, one.name); });
  ASSERT_NE(friendly, escorts->carts.end());
  tapIn(cartOf(friendly->name), cart);
  EXPECT_TRUE(reads("是否帮助"));
}

TEST_F(Escorting, NobodyIsAskedAboutACartThatHasArrived) {
  // A copy, because the cart is expected to leave the list while its arrival time is still needed.
  const EscortCart other = escorts->carts.back();
  tapIn(cartOf(other.name), cart);
  EXPECT_TRUE(isOpen("CommonTipBox"));
  // The difference is taken in double and only then narrowed: a float near 1.8 billion has steps
  // of 128 seconds.
  pass(static_cast<float>(other.arrivesAt - server.clock()) + 3);
  EXPECT_FALSE(isOpen("CommonTipBox"));
}

TEST_F(Escorting, HisOwnCartIsSeenAmongMany) {
  const double now = server.clock();
  // Twenty strangers fill the road first, so a screen that simply took the first carts would miss
  // the two appended last.
  escorts->carts.assign(20, {.dwOnlyID = 5, .name = "过客", .leftAt = now, .arrivesAt = now + 100});
  escorts->carts.push_back({.dwOnlyID = 6, .name = "青丘月", .leftAt = now, .arrivesAt = now + 100});
  escorts->carts.push_back({.dwOnlyID = hero().dwOnlyID, .name = "本人", .leftAt = now, .arrivesAt = now + 100});
  escortsChanged();
  EXPECT_TRUE(cartOf("本人"));
  EXPECT_TRUE(cartOf("青丘月")) << "a friend's can be helped";
}

TEST_F(Escorting, CartsLeaveTheRoadWhenTheyHaveArrived) {
  for (int minutes = 0; minutes < 5; ++minutes) {
    pass(60);
    for (const EscortCart& one : escorts->carts) EXPECT_GT(one.arrivesAt, server.clock() - 3) << one.name;
  }
}

}  // namespace
