// What the player has seen, chosen or dismissed stays like that when the client reconnects.
#include "client.h"
#include "player.h"
#include "proto/activities.pb.h"
#include "screens/hud.h"
#include "state/session.h"
#include "state/shop.h"

namespace {

// Every test starts in the practice world, with the HUD in view.
struct BrokenLine : Client {
  BrokenLine() { enterPracticeWorld(); }

  // Cuts the connection and lets up to ten seconds go by until the dialog has closed and the HUD's
  // left panel is back; the last second lets things settle before the test looks.
  void comeBack() {
    connectionLost();
    soon(10, [&] { return !isOpen("CkeckAgain") && isOpen("LeftPanel"); });
    pass(1);
  }
  // Drags vertically from the middle of the widget, which is converted to screen coordinates
  // first. The half second beforehand and the full one afterwards let movements run out.
  void swipe(Tag tag, float way) {
    pass(0.5f);
    const Vec2 middle = shown(tag)->screenPoint(shown(tag)->centre());
    touchBegan(middle);
    touchMoved(middle + Vec2{0, way});
    touchEnded(middle + Vec2{0, way});
    pass(1);
  }
  // This overload would hide those of Client, so the using declaration below brings them back.
  bool shows(Shortcut notice) { return Client::shows(static_cast<int>(notice)); }
  using Client::shows;
};

TEST_F(BrokenLine, LeavesTheWheelAndTheQuestsWhereHeHasTurnedThem) {
  ASSERT_TRUE(shows("page0"));
  swipe(2004, -80);
  ASSERT_TRUE(shows("page1"));
  const std::string first = text("quest text0");
  // The swipe goes the other way than the one on the wheel. The assertion below makes sure that
  // the text did change, as otherwise the comparison after the reconnection would prove nothing.
  swipe("quest0", 80);
  const std::string turnedTo = text("quest text0");
  ASSERT_NE(turnedTo, first);
  comeBack();
  EXPECT_TRUE(shows("page1"));
  EXPECT_EQ(text("quest text0"), turnedTo);
}

TEST_F(BrokenLine, TakesNoRedPacketAway) {
  activities::RedPacketNotice notice;
  for (const int id : {71, 72}) {
    notice.set_onlyid(id);
    notice.mutable_sender()->set_username("wang");
    player->reply(notice);
  }
  pass(0.2f);
  tap(static_cast<int>(Shortcut::redPackets));
  ASSERT_TRUE(isOpen("RedPacket"));
  // The first packet is open but not closed when the line breaks, so both must still be waiting:
  // the loop closes one in each round, and the icon goes only after the second.
  comeBack();
  for (int packets = 2; packets > 0; --packets) {
    ASSERT_TRUE(shows(Shortcut::redPackets)) << packets;
    tap(static_cast<int>(Shortcut::redPackets));
    tap(Tag("close"));
    pass(0.3f);
  }
  EXPECT_FALSE(shows(Shortcut::redPackets));
}

TEST_F(BrokenLine, KeepsWhatIsNewAndNothingThatHeHasPutAside) {
  ASSERT_TRUE(shows(Shortcut::furnaceMaterials));
  tap(static_cast<int>(Shortcut::furnaceMaterials));
  tap("取 消");
  pass(0.3f);
  ASSERT_FALSE(shows(Shortcut::furnaceMaterials));
  SendMsg_4_19(1012, 1);
  pass(0.3f);
  ASSERT_TRUE(shows(Shortcut::newItems));
  comeBack();
  EXPECT_FALSE(shows(Shortcut::furnaceMaterials));
  ASSERT_TRUE(shows(Shortcut::newItems));
  tap(static_cast<int>(Shortcut::newItems));
  EXPECT_TRUE(reads("杜康酒"));
  EXPECT_FALSE(reads("青铜宝箱")) << "he has had it before";
}

}  // namespace
