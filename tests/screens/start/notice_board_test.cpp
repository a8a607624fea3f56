/*
 * Tests the board of notices, which opens over the login screen when the web has something to
 * tell. Each test sets the reply for the notices, opens the login and reads the board or its
 * absence.
 */
#include "engine/list.h"
#include "start_client.h"
#include "state/notices.h"

namespace {

constexpr Tag noticeButton = "notices";
constexpr Tag titles = "titles", title = "heading", done = "done";

struct NoticeBoard : StartClient {
  NoticeBoard() {
    Save_Local_Data(0, "PriPol", "1");
    signIn({"侠客", "", ""});
  }
  void logIn(const std::string& notices) {
    answers["Notices"] = notices;
    PushUI(UI_Login());
    pass(0.5f);
  }
};

TEST_F(NoticeBoard, OpensByItselfForThoseWhoComeBack) {
  logIn(R"([{"title": "维护公告", "text": "</F01,40,255-0-0-255,noneF/>今夜维护"}, {"title": "预告", "text": "明日开启"}])");
  EXPECT_EQ(text(title), "维护公告");
  // The < of the notice is shown as a full-width ＜, so its markup is read as plain text.
  EXPECT_TRUE(reads("＜/F01,40")) << "the web brings no markup of its own";
  shown(titles)->find<List>(titles)->at(1)->find("notice")->tap();
  EXPECT_EQ(text(title), "预告");
  EXPECT_TRUE(reads("明日开启"));
  tap(done);
  EXPECT_FALSE(isOpen("ShowNotice"));
  tap(noticeButton);
  EXPECT_EQ(text(title), "维护公告");
}

TEST_F(NoticeBoard, StaysAwayWithoutANotice) {
  // None of these entries has both a title and a text that can be shown: a number, a title that is
  // no string, an empty text and a missing title.
  logIn(R"([7, {"title": 3}, {"title": "空白", "text": ""}, {"text": "无题"}])");
  EXPECT_FALSE(isOpen("ShowNotice"));
  tap(noticeButton);
  EXPECT_TRUE(reads("暂无内容"));
  logIn("<html>not found</html>");
  EXPECT_FALSE(isOpen("ShowNotice"));
}

TEST_F(NoticeBoard, FollowsNobodyIntoTheGame) {
  for (const auto& [opens, screen] :
       {std::pair{&UI_ShowNotice, "ShowNotice"}, {&UI_AgeAppropTips, "AgeAppropTips"}, {&UI_PrivacyPolicy, "PrivacyPolicy"}}) {
    logIn(R"([{"title": "维护公告", "text": "今夜维护"}])");
    findScreen("ShowNotice")->close();
    PushUI(opens(), 1000);
    ASSERT_TRUE(isOpen(screen));
    worldOpen();
    // Must not open the board again, now that the player is on his way into the world.
    noticesTold();  // the notices arrive late
    pass(2);
    EXPECT_FALSE(isOpen(screen));
    // worldOpen() has opened it, and the next round needs the login screen free.
    findScreen("Loading")->close();
  }
}

TEST_F(NoticeBoard, IsAskedForAgainByWhoHasLostTheAnswer) {
  // With an empty reply the button doesn't just say that there is nothing, but fetches the notices
  // once more.
  logIn("");
  answers["Notices"] = R"([{"title": "维护公告", "text": "今夜维护"}])";
  tap(noticeButton);
  pass(0.5f);
  EXPECT_EQ(text(title), "维护公告");
}

}  // namespace
