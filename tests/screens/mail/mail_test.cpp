/*
 * Reads, empties and deletes letters through the mail screen and compares the client's mail list,
 * the bag and the purse before and after. The Letters tests use the letters that the practice
 * world brings, while LongLetter is told a single letter of its own. A letter that still holds
 * something can't be deleted, so taking comes before throwing away throughout. Opening the screen
 * also opens its first letter, which changes the unread count at once.
 */
#include "screens/mail.h"

#include "belongings.h"
#include "engine/list.h"
#include "player.h"
#include "practice/belongings.h"
#include "proto/mail.pb.h"
#include "screens/start.h"
#include "state/mail.h"
#include "test_server.h"

namespace {

constexpr Tag letters = "letters", letter = "letter", take = "take", throwAway = "delete", takeCaption = "take text",
              unread = "unread", nothing = "nothing";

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
  EXPECT_TRUE(row(letters, "城主府告示")->find(unread)->visible());

  tap(throwAway);
  pass(0.2f);
  EXPECT_EQ(MailInfo->mailList.size(), 4u) << "something is still in it";
  tap(take);
  pass(0.2f);
  EXPECT_EQ(held(702001), pills + 20);
  EXPECT_EQ(hero().dwGold, gold + 50'000);
  EXPECT_EQ(text(takeCaption), "已领取");
  // A second tap on the same button must add nothing, so the count stays at pills + 20.
  tap(take);
  pass(0.2f);
  EXPECT_EQ(held(702001), pills + 20);
  tap(throwAway);
  pass(0.2f);
  EXPECT_FALSE(row(letters, "欢迎来到主城"));
  EXPECT_FALSE(shows(nothing));
  EXPECT_FALSE(row(letters, "仓库管事的来信")->find(unread)->visible()) << "the next one lies open";

  tapIn(row(letters, "城主府告示"), letter);
  EXPECT_TRUE(reads("每日零时"));
  EXPECT_FALSE(shows(take));
  // The loop runs over a copy, because deleting letters changes the list that it would otherwise
  // walk through.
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

TEST_F(Letters, AreThrownAwayOneByOne) {
  for (const MailRecord& each : std::vector(MailInfo->mailList)) takeAttachments(each.id);
  PushUI(UI_mailMain());
  pass(0.5f);
  const std::size_t before = MailInfo->mailList.size();
  // The place is worked out once, before the first tap. After it the screen shows another letter,
  // and the second touch must land on the same spot whatever the button does by then.
  const Vec2 button = shown(throwAway)->screenPoint(shown(throwAway)->centre());
  tapAt(button);
  pass(0.2f);
  touch(button);  // a second tap, before the player can have seen the next letter
  pass(0.2f);
  EXPECT_EQ(MailInfo->mailList.size(), before - 1);
}

TEST_F(Letters, KeepWhatTheBagHasNoRoomFor) {
  constexpr int sword = 803220, voucher = 804720;
  // These 160 stacks leave no room in the bag. Further down the same 160 swords are taken away,
  // and the letter must still hold its voucher for the second try.
  reward(*player, std::vector<Stack>(160, {sword}));
  PushUI(UI_mailMain());
  pass(0.2f);
  tapIn(row(letters, "周年龙榜名次奖励"), letter);
  tap(take);
  pass(0.2f);
  EXPECT_TRUE(reads("背包已满"));
  EXPECT_EQ(held(voucher), 0);
  alter(*player, [](PracticeCharacter& character) { ::take(character, {sword, 160}); });
  pass(0.2f);
  tap(take);
  pass(0.2f);
  EXPECT_EQ(held(voucher), 1);
}

// A letter with all rewards and changes of a season.
struct LongLetter : TestServer {};

TEST_F(LongLetter, IsScrolledAndShowsAllThatItHolds) {
  mail::Letters news;
  mail::Letter& season = *news.add_letters();
  season.set_id(1);
  for (int rule = 0; rule < 40; ++rule) season.mutable_text()->append("赛季结束后，所有积分重新计算。\n");
  for (int item = 0; item < 10; ++item) season.add_attachments()->set_itemid(702001);
  tell(news);
  PushUI(UI_mailMain());
  pass(0.2f);
  EXPECT_TRUE(shows("item9"));
  // The cast to a reference throws if the node isn't a List, so the test fails here rather than at
  // a later check.
  const auto& words = dynamic_cast<const List&>(*shown("words"));
  EXPECT_FALSE(words.atEnd());
  const Vec2 finger = words.screenPoint(words.centre());
  touchBegan(finger);
  // One drag of 2000 goes past the end of the text, where the list has to stop.
  touchMoved(finger + Vec2{0, 2000});
  touchEnded(finger + Vec2{0, 2000});
  pass(1);
  EXPECT_TRUE(words.atEnd());
}

}  // namespace
