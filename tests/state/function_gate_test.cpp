/*
 * Checks when a feature counts as open and what a player reads if it isn't. The fixture writes a
 * table of four features with demands on level, VIP rank and days since the server opened. The
 * tests then change the hero or the clock and ask FunctionOpen again. The answer comes from the
 * message layer, so the wording is tested along with the decision.
 */
#include "state/function_gate.h"

#include "base/server_clock.h"
#include "client.h"
#include "world/world.h"

namespace {

constexpr FunctionId skills{901}, stalls{902}, insurance{903}, campaign{904}, unknown{905};

struct Gate : Client {
  Gate() {
    write("tables/functionopen.csv",
          "编号,说明|explain,开启等级|dwOpenLevel,VIP开启等级,开服天数\n"
          "901,技能,5,0,0\n902,摆摊,50,0,0\n903,投保,50,3,0\n904,远征,50,0,8\n");
    // Six full days and one second have passed; counting starts at 1, so this is day 7. The
    // campaign needs day 8, one day more.
    server.opened = server.time() - 6 * 24 * 60 * 60 - 1;  // the seventh day
  }
  HeroRecord& hero() { return heroAppears(1); }
};

TEST_F(Gate, ClosedFeaturesSayWhatIsMissing) {
  EXPECT_FALSE(FunctionOpen.GetbOpenByFunctionId(skills)) << "there is no hero";
  hero().dwLevel = 49;
  // Opening comes first because it puts the message on the layer; the newest child then holds the
  // label that is read.
  const auto answer = [](FunctionId id) {
    FunctionOpen.OpenPanelByFunctionId(id);
    const bool closed = !FunctionOpen.GetbOpenByFunctionId(id);
    const auto* message = dynamic_cast<Label*>(G_MsgLayer().children().back()->children().front().get());
    return (closed ? "closed: " : "open: ") + message->text();
  };
  EXPECT_EQ(answer(skills), "open: 该功能暂未开放") << "its screen isn't there";
  EXPECT_EQ(answer(stalls), "closed: 摆摊将在50级开启");
  hero().dwLevel = 50;
  EXPECT_EQ(answer(stalls), "open: 该功能暂未开放");
  EXPECT_EQ(answer(insurance), "closed: 投保需要达到VIP3");
  hero().VIPLevel = 3;
  EXPECT_EQ(answer(insurance), "open: 该功能暂未开放");
  EXPECT_EQ(answer(campaign), "closed: 远征将在开服第8天开启");
  server.opened -= 24 * 60 * 60;
  EXPECT_EQ(answer(campaign), "open: 该功能暂未开放");
  server.opened = 0;  // not told
  EXPECT_FALSE(FunctionOpen.GetbOpenByFunctionId(campaign));
  EXPECT_EQ(answer(unknown), "closed: 该功能暂未开放") << "nobody knows it";
}

TEST_F(Gate, HudsLearnWhenFeaturesMayHaveOpened) {
  int changes = 0;
  const Listening listening = functionsChanged.listen([&] { ++changes; });
  hero().dwLevel = 49;
  FunctionOpen.refresh();
  // Health decides no feature, so the count is still 1 after this second refresh.
  hero().nNowHp = 5;
  FunctionOpen.refresh();
  EXPECT_EQ(changes, 1);
  pass(1);
  FunctionOpen.refresh();
  EXPECT_EQ(changes, 1);
  // A day later the seventh day has become the eighth, which may open features although the hero
  // is unchanged.
  server.set(server.clock() + 24 * 60 * 60);
  FunctionOpen.refresh();
  EXPECT_EQ(changes, 2);
}

TEST_F(Gate, OpensAScreenOnThePageThatIsWanted) {
  hero().dwLevel = 50;
  static Held<Node> screen;
  static int page = 0, item = 0;
  const FunctionOpener opener{stalls, [](auto wantedPage, auto wantedItem) {
                                page = wantedPage.value_or(1);
                                item = wantedItem.value_or(0);
                                if (screen) return NodeRef();  // the screen is already open
                                screen = make<Node>();
                                return NodeRef(screen.get());
                              }};
  EXPECT_TRUE(FunctionOpen.OpenPanelByFunctionId(stalls, {}, 701001));
  EXPECT_TRUE(screen->onScreen());
  EXPECT_EQ(page, 1);
  EXPECT_EQ(item, 701001);
  // The opener stores the page before it finds the screen open. So page becomes 3 although the
  // empty reference makes the call return false.
  EXPECT_FALSE(FunctionOpen.OpenPanelByFunctionId(stalls, 3));
  EXPECT_EQ(page, 3);
}

}  // namespace
