/*
 * Checks the notices that tell the player what has changed for his hero: attributes, experience,
 * gold, other resources and rage. The tests play the server, sending records through strengthen,
 * changeHero or reply, and then read the digit labels below a layer with digits(). changeHero and
 * reply let 0.1 seconds pass themselves, so the times given to pass() come on top of that. With a
 * page open, the digits are looked for on G_MsgLayer instead of G_NoticeLayer.
 */
#include "base/notices.h"
#include "game.h"
#include "proto/equipment.pb.h"
#include "screens/companions.h"
#include "screens/role.h"
#include "state/items.h"
#include "state/quests.h"

namespace {

class Notices : public InTheGame {
 protected:
  // Returns the numbers on notices, as characters of the picture with digits: ":" is a plus sign, ";" a minus sign, "=" the
  // decimal point and "<" the percent sign.
  static std::vector<std::string> digits(const Node& below = G_NoticeLayer()) {
    std::vector<std::string> found;
    // The node itself comes before its children, so the numbers are returned in the order of the
    // tree, which the tests compare exactly.
    if (const auto* label = dynamic_cast<const DigitLabel*>(&below)) found.push_back(label->text());
    for (const auto& child : below.children())
      for (std::string& text : digits(*child)) found.push_back(std::move(text));
    return found;
  }
  // The change starts from a copy of all attributes, and the result is merged into player->hero.
  // Without the merge, the next call would start from the old values and send the earlier gains
  // back as losses.
  void strengthen(auto change) {
    changeHero([&](logic::HeroRecord& hero) {
      *hero.mutable_attributes() = player->hero.attributes();
      change(*hero.mutable_attributes());
      player->hero.MergeFrom(hero);
    });
  }
};

TEST_F(Notices, TellWhatAttributesHaveGained) {
  EXPECT_THAT(digits(), testing::IsEmpty()) << "coming into the world is no gain";
  strengthen([](auto& now) {
    now.set_nminphyatt(now.nminphyatt() + 5);
    now.set_nmaxphyatt(now.nmaxphyatt() + 10);
    now.set_nnicetyrate(now.nnicetyrate() + 0.05);
    now.set_njuckrate(now.njuckrate() + 12);
    now.set_nphypenetrate(now.nphypenetrate() + 7);
    now.set_nzhanhun(now.nzhanhun() + 9);
    now.set_nmagicpenetrate(now.nmagicpenetrate() + 7);  // an attribute of another class
    now.set_nwuxing(now.nwuxing() - 3);
  });
  // Minimum and maximum share one row, 5-10. Rates get two decimals, so 0.05 reads 0.05% and 12
  // reads 12.00%. The 9 of nzhanhun precedes the 7 of nphypenetrate, although it was set later.
  // The other class's attribute and the loss of nwuxing have no row.
  EXPECT_THAT(digits(), testing::ElementsAre("5;10", "0=05<", "12=00<", "9", "7"));
  EXPECT_TRUE(reads("战魂", G_NoticeLayer()));
  const NodeRef icon = shown("login reward");
  EXPECT_GE(withWords("战魂", G_NoticeLayer())->screenPoint({0, 0}).x, icon->screenPoint({icon->size().width, 0}).x)
      << "an icon of the HUD would hide it";
  strengthen([](auto& now) { now.set_nlucky(now.nlucky() - 2); });
  EXPECT_THAT(digits(), testing::ElementsAre("2")) << "a curse, in place of the rows before";
  // A loss that isn't told still clears the curse that was shown before it.
  strengthen([](auto& now) { now.set_nwuxing(now.nwuxing() - 3); });
  EXPECT_THAT(digits(), testing::IsEmpty());
  strengthen([](auto& now) {
    now.set_nminphyatt(now.nminphyatt() - 5);
    now.set_nmaxphyatt(now.nmaxphyatt() + 20);
  });
  // The first ";" is the sign of the lost 5, the second the dash before 20.
  EXPECT_THAT(digits(), testing::ElementsAre(";5;20")) << "as another weapon may do";
}

TEST_F(Notices, TellOnAPageWhatHeGainsThere) {
  PushUI(UI_Mounts());
  strengthen([](auto& now) { now.set_nwuxing(now.nwuxing() + 3); });
  pass(0.3f);
  EXPECT_THAT(digits(), testing::IsEmpty());
  EXPECT_THAT(digits(G_MsgLayer()), testing::IsEmpty()) << "he hasn't asked for it";
  tap("坐骑进阶");
  pass(0.3f);
  // After his own tap the gain is told on the message layer, and three seconds later it has gone.
  EXPECT_FALSE(digits(G_MsgLayer()).empty());
  pass(3);
  EXPECT_THAT(digits(G_MsgLayer()), testing::IsEmpty());
}

TEST_F(Notices, TellOnAPageWhatAPieceGives) {
  PushUI(UI_Mounts());
  // The id is kept because the position is empty once the necklace is off.
  const std::int64_t necklace = EquipInfo.getWearedEquipByPos(1)->i64ItemID;
  takeOff(necklace);
  // Whatever taking it off has brought up must be gone, or it would pass for the notice of putting
  // it on.
  pass(3);
  ASSERT_FALSE(EquipInfo.getWearedEquipByPos(1));
  ASSERT_THAT(digits(G_MsgLayer()), testing::IsEmpty());
  SendMsg_3_6(necklace, LocationType::EQUIP);
  pass(0.3f);
  EXPECT_FALSE(digits(G_MsgLayer()).empty());
  EXPECT_FALSE(reads("获得", G_MsgLayer()) || reads("消耗", G_MsgLayer())) << "he had it before";
}

TEST_F(Notices, CountWhatSeveralLevelsHaveTaken) {
  const int level = PlayerPool.getHero()->dwLevel, job = PlayerPool.getHero()->job;
  // Someone with 200 of 1000 points needs 800 more for the first level, then the full need of the
  // next two, and has 5 points in the new one. Hence 5 - 200 plus the three full needs.
  std::int64_t gain = 5 - PlayerPool.getHero()->i64NowExp;
  for (int i = 0; i < 3; ++i) gain += exp_table_index(level + i, job)["升级所需经验|i64NeedExp"].integer();
  changeHero([&](auto& hero) {
    hero.set_dwlevel(level + 3);
    hero.set_i64nowexp(5);
  });
  pass(2);  // the new level is announced first
  EXPECT_THAT(digits(), testing::Contains(":" + std::to_string(gain)));
}

TEST_F(Notices, TellResourcesOneAfterTheOther) {
  const std::int64_t gold = PlayerPool.getHero()->dwGold;
  changeHero([&](auto& hero) { hero.set_dwgold(gold + 99); });
  EXPECT_THAT(digits(), testing::IsEmpty()) << "not worth a word";
  // The record carries the total, so this is 100 more than the last one. The 99 that went untold
  // aren't added later.
  changeHero([&](auto& hero) { hero.set_dwgold(gold + 199); });
  equipment::Resources merit;
  (*merit.mutable_held())[701006] = 86'040;
  reply(merit);
  EXPECT_THAT(digits(), testing::ElementsAre(":100")) << "the second waits until the first has had its time";
  // Counts by opacity, which digits() doesn't look at.
  const auto visible = [] {
    return std::ranges::count_if(G_NoticeLayer().childNamed("gains")->children(),
                                 [](const Held<Node>& notice) { return notice->name == "等级系统" && notice->opacity() > 0; });
  };
  EXPECT_EQ(visible(), 1);
  PushUI(UI_RoleAttr());
  pass(0.2f);
  EXPECT_FALSE(G_NoticeLayer().childNamed("gains")->onScreen()) << "over what the player reads";
  findScreen("RoleAttr")->close();
  pass(0.8f);
  EXPECT_TRUE(G_NoticeLayer().childNamed("gains")->onScreen());
  EXPECT_EQ(visible(), 2);
  EXPECT_THAT(digits(), testing::ElementsAre(":100", ":40"));
  pass(2.5f);
  EXPECT_THAT(digits(), testing::IsEmpty());

  useTestClock(systemTime() - 3600);  // like on another server
  pass(11);
  // That is 800 more than before, and it must be seen at once although the clock has gone back an
  // hour.
  changeHero([&](auto& hero) { hero.set_dwgold(gold + 999); });
  pass(0.1f);
  EXPECT_EQ(visible(), 1);
}

TEST_F(Notices, EndWithTheFight) {
  std::int64_t gold = PlayerPool.getHero()->dwGold, experience = PlayerPool.getHero()->i64NowExp;
  // Sixty changes at 0.1 seconds each make a fight of six seconds with 120 gains. Their notices
  // must not queue up for long: four seconds after the last one nothing is left.
  for (int slain = 0; slain < 60; ++slain)
    changeHero([&](auto& hero) {
      hero.set_dwgold(gold += 1000);
      hero.set_i64nowexp(experience += 100'000);
    });
  EXPECT_FALSE(digits().empty());
  pass(4);
  EXPECT_THAT(digits(), testing::IsEmpty());
}

// The celebration of a completed quest comes first, whichever the server sends first.
TEST_F(Notices, ComeBehindTheWordThatCelebrates) {
  for (const bool wordFirst : {true, false}) {
    const auto gain = [&] {
      // Sent without changeHero, which would let 0.1 seconds pass between the gain and the word.
      logic::HeroRecord changed;
      changed.set_dwgold(PlayerPool.getHero()->dwGold + 100'000);
      player->reply(changed);
    };
    if (!wordFirst) gain();
    questAdvanced(1, QUESTFINISH);
    if (wordFirst) gain();
    ASSERT_TRUE(reads("完成任务"));
    // Looks every tenth of a second for five seconds, so that even a short overlap is noticed.
    for (int tenth = 0; tenth < 50; ++tenth) {
      pass(0.1f);
      EXPECT_FALSE(reads("完成任务") && !digits().empty());
    }
  }
}

TEST_F(Notices, TellOfRageWhenThereIsNothingElseToTell) {
  const auto rages = [this](int anger) { changeHero([=](auto& hero) { hero.set_anger(anger); }); };
  // Gives the later values a known start, so that 8 is told as a gain of 8.
  rages(0);
  for (const int anger : {8, 16, 24}) rages(anger);
  EXPECT_THAT(digits(), testing::ElementsAre(":8"));
  EXPECT_TRUE(reads("怒气", G_NoticeLayer()));
  pass(2.1f);
  // 16 and 24 arrived while the first notice stood, and are told together as 24 - 8.
  EXPECT_THAT(digits(), testing::ElementsAre(":16")) << "all that has come since, though the fight is over";
  pass(2);
  rages(0);
  rages(8);
  EXPECT_THAT(digits(), testing::ElementsAre(":8")) << "he has spent it";
}

}  // namespace
