#include "screens/mail.h"

#include "belongings.h"
#include "screens/start.h"
#include "state/mail.h"

namespace {

constexpr Tag letters = "letters", letter = "letter", take = "take", throwAway = "delete",
              takeCaption = "take text", unread = "unread", nothing = "nothing";

struct Letters : Belongings {};

TEST_F(Letters, AreReadEmptiedAndThrownAway) {
  const int pills = held(702001);
  const std::int64_t gold = hero().dwGold;
  const std::size_t waiting = MailInfo->getAllBoReadMail().size();
  ASSERT_EQ(waiting, 4u);
  PushUI(UI_mailMain());
  pass(0.2f);
  EXPECT_EQ(MailInfo->getAllBoReadMail().size(), waiting - 1) << "the first lies open";
  EXPECT_TRUE(reads("少侠一路辛苦"));
  EXPECT_FALSE(row(letters, "欢迎来到主城")->find(unread)->visible());
  EXPECT_TRUE(row(letters, "维护公告")->find(unread)->visible());

  tap(throwAway);
  pass(0.2f);
  EXPECT_EQ(MailInfo->mailList.size(), 4u) << "something is still in it";
  tap(take);
  pass(0.2f);
  EXPECT_EQ(held(702001), pills + 20);
  EXPECT_EQ(hero().dwGold, gold + 50'000);
  EXPECT_EQ(text(takeCaption), "已领取");
  tap(take);
  pass(0.2f);
  EXPECT_EQ(held(702001), pills + 20);
  tap(throwAway);
  pass(0.2f);
  EXPECT_FALSE(row(letters, "欢迎来到主城"));
  EXPECT_FALSE(shows(nothing));
  EXPECT_FALSE(row(letters, "仓库管事的来信")->find(unread)->visible()) << "the next one lies open";

  tapIn(row(letters, "维护公告"), letter);
  EXPECT_TRUE(reads("今夜子时例行维护"));
  EXPECT_FALSE(shows(take));
  for (const MailRecord& each : std::vector(MailInfo->mailList)) {
    takeAttachments(each.id);
    deleteMail(each.id);
  }
  pass(0.2f);
  EXPECT_TRUE(shows(nothing));
  EXPECT_FALSE(shows(throwAway));
  g_LogOutGame();
  enterPracticeWorld();
  EXPECT_TRUE(MailInfo->mailList.empty()) << "nor do they come twice";
}

}  // namespace
