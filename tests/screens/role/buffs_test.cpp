/*
 * Checks the list of buffs for the hero and for others: which are shown, in which order, how long
 * they last and when their button and window disappear. The hero's buffs are fed in through
 * tell(), and each message replaces the whole list.
 */
#include "base/server_clock.h"
#include "engine/list.h"
#include "game.h"
#include "practice/people.h"
#include "proto/logic.pb.h"
#include "state/observed.h"

namespace {

constexpr Tag button = "buffs";
constexpr Tag more = "more", rows = "states";

class Buffs : public InTheGame {
 protected:
  struct Buff {
    // Sent as showlevel, which decides the order: 1 stands before 2, and 0 comes after both.
    int id, seconds = 0, first = 0;
  };
  // Without a role the message is about the hero. Times are given in seconds and sent in
  // milliseconds.
  void tell(const std::vector<Buff>& buffs, std::optional<int> role = {}) {
    logic::Buffs told;
    if (role) told.set_id(*role);
    for (const auto& [id, seconds, first] : buffs) {
      logic::Buffs::Buff& buff = *told.add_buffs();
      buff.set_statusid(id);
      buff.set_lev(1);
      buff.set_residualtime(seconds * 1000);
      buff.set_showlevel(first);
    }
    reply(told);
  }
  // Whether the page says that there are more rows than it has room for.
  bool hasMore() { return findScreen("BuffDetail")->root()->find(more)->visible(); }
  std::string row(int index) { return dynamic_cast<List&>(*shown(rows)).at(index)->find<Label>("state")->text(); }
};

TEST_F(Buffs, AreListedWithTheTimeThatTheyLast) {
  constexpr int nobleman = 1001, experience = 1002, shield = 1003, poison = 1101, unseen = 1201;
  tell({{poison, 3}, {unseen}, {nobleman}, {shield, 70, 2}, {experience, 60, 1}});
  tap(button);
  // Five buffs are told but four are listed, because the unseen one has no row.
  EXPECT_EQ(dynamic_cast<List&>(*shown(rows)).count(), 4);
  EXPECT_TRUE(hasMore());
  EXPECT_EQ(row(0), "双倍经验(01:00)");
  EXPECT_EQ(row(1), "金钟护体(01:10)");
  EXPECT_EQ(row(2), "贵族祝福(永久)");
  // Moves the server's clock by an hour, yet only the one second that passes may be taken off:
  // 01:10 becomes 01:09.
  server.set(server.clock() + 3600);
  pass(1);
  EXPECT_EQ(row(1), "金钟护体(01:09)") << "the server's clock has only been set right";
  tell({{poison, 0}});
  EXPECT_FALSE(hasMore());
  // No time left reads as zero seconds here, while the nobleman's buff, told with 0 as well, reads
  // as permanent: the kind of buff makes the difference.
  EXPECT_EQ(row(0), "中毒(0秒)");
  tell({{shield, 70}}, PlayerPool.heroId);  // the hero is also one of the roles in view
  EXPECT_EQ(row(0), "金钟护体(01:10)");
  tell({});
  EXPECT_FALSE(isOpen("BuffDetail"));
  EXPECT_FALSE(shows(button));
  tell({{unseen}});
  EXPECT_FALSE(shows(button)) << "there is nothing to read";
}

TEST_F(Buffs, OfOthersOpenFromThePanelThatShowsThem) {
  const auto look = [](std::string_view name) {
    SendMsg_2_75(idOf(*findPerson(name)));
    pass(0.3f);
  };
  look("沐晚晴");
  tap("状态");
  EXPECT_TRUE(isOpen("OtherBuffDetail"));
  // Compares only the name before the bracket, since the time that follows isn't what matters
  // here.
  EXPECT_EQ(row(0).substr(0, row(0).find('(')), "贵族祝福");
  pass(0.1f);
  findScreen("ObservePanel")->close();
  pass(0.1f);
  EXPECT_FALSE(isOpen("OtherBuffDetail")) << "they go with the panel";
  look("独孤问天");
  EXPECT_FALSE(reads("状态")) << "he is far away";
}

TEST_F(Client, ALongDescriptionOfABuffGetsTheRoomThatItNeeds) {
  std::string text;
  for (int times = 0; times < 6; ++times) text += "打怪经验提升10%，怪物爆率提升5%。";
  // Has to be written before the world is entered. The larger SortWeight puts the short
  // description first, so row 1 is the long one.
  writeTable("status",
             "编号,状态ID|statusid,状态等级|lev,是否在客户端显示|clientVisible,SortWeight,"
             "状态文字说明ID|StatustextdescriptionID\n1,1001,1,1,2,攻击提升。\n2,1002,1,1,1," +
                 text + "\n");
  enterPracticeWorld();
  tap(button);
  const auto& list = dynamic_cast<List&>(*shown(rows));
  EXPECT_GT(list.at(1)->size().height, list.at(0)->size().height);
  for (const int row : {0, 1}) {
    const Ref<Label> effect = list.at(row)->find<Label>("effect");
    // The lower end of the text, with y growing upwards: the text hangs from the label's top, so
    // the label's height less the text's height is where it ends. That must not lie below the
    // row's bottom edge.
    const float end = effect->screenPoint({0, effect->size().height - effect->textSize().height}).y;
    EXPECT_GE(end, list.at(row)->screenPoint({0, 0}).y) << row;
  }
}

}  // namespace
