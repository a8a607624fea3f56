/*
 * Works the skill wheel and the vein page by taps, and compares the texts shown with the levels,
 * slots, pages and gold that result. Skills are picked by their names in the list, after which a
 * tap on a slot or a button applies to the chosen one. Slots are numbered from 2, and each of the
 * first eight veins opens one more.
 */
#include "screens/skills.h"

#include "belongings.h"
#include "player.h"
#include "state/skills.h"

namespace {

constexpr int page = 801031, veinStone = 801054;
constexpr Tag skills = "skills", skill = "skill", slots = "slots", learn = "learn", learnCaption = "learn text",
              automatic = "automatic", openVein = "open vein", veinName = "vein";

struct SkillScreen : Belongings {
  void choose(std::string_view name) { tapIn(row(skills, name), skill); }
  // Sets the number on the practice character and reports it to the client, so that the page and
  // the answers to its requests agree.
  void hasVeins(int open) {
    player->character.dragonVeins = open;
    logic::HeroRecord hero;
    hero.set_dragonprogress(open);
    player->alters(hero);
    pass(0.1f);
  }
  // The list begins with slot 2, so slot 4 is at index 2.
  void tapSlot(int slot) { tapIn(shown(slots)->find<List>(slots)->at(slot - 2), Tag("slot")); }
};

TEST_F(SkillScreen, SkillsAreLearntAndRaised) {
  const int pages = held(page);
  const std::int64_t gold = hero().dwGold;
  PushUI(UI_skillMain(skillWheel));
  choose("金钟罩");
  EXPECT_EQ(text(learnCaption), "学习");
  EXPECT_FALSE(shows(automatic));
  tap(learn);
  pass(0.2f);
  // Touches the same spot again 0.2 seconds later, when the button already offers to raise the
  // skill.
  touch(shown(learn)->screenPoint(shown(learn)->centre()));
  pass(0.2f);
  EXPECT_EQ(levelOf(10900), 1) << "a double tap that learns it doesn't raise it as well";
  EXPECT_EQ(slotOf(10900), 7) << "it takes the first free slot";
  EXPECT_TRUE(reads("点击该格可取下")) << "so that he doesn't tap there to put it in";
  EXPECT_EQ(text(learnCaption), "升级");
  tap(learn);
  pass(0.2f);
  EXPECT_EQ(levelOf(10900), 2);
  EXPECT_EQ(held(page), pages - 3);
  EXPECT_EQ(hero().dwGold, gold - 2000 - 8000);

  choose("怒剑归宗");
  // The limit of 12 ends the loop even if the window never opens.
  for (int tries = 0; tries < 12 && !isOpen("BagItem_GainAll"); ++tries) {
    tap(learn);
    pass(0.1f);
  }
  // The next level of this skill costs twice its number in pages: at level 2 he needs 6, so he
  // must hold fewer.
  EXPECT_LT(held(page), 2 * (levelOf(11900) + 1)) << "until the pages run out";
  EXPECT_TRUE(isOpen("BagItem_GainAll")) << "and he sees where there are more";
}

TEST_F(SkillScreen, SkillsStandOnTheWheelWhereThePlayerPutsThem) {
  hasVeins(7);
  PushUI(UI_skillMain(skillWheel));
  ASSERT_EQ(slotOf(10400), 2);
  ASSERT_EQ(slotOf(10600), 4);
  choose("穿心刺");
  tapSlot(4);
  EXPECT_EQ(slotOf(10400), 4);
  EXPECT_EQ(slotOf(10600), 2) << "they change places";
  tapSlot(4);
  EXPECT_FALSE(slotOf(10400)) << "it is taken off";
  tapSlot(8);
  EXPECT_EQ(slotOf(10400), 8);
  // Seven veins open the slots 2 to 8, so slot 9 is still closed and the skill stays where it was.
  tapSlot(9);
  EXPECT_EQ(slotOf(10400), 8);
  EXPECT_TRUE(reads("打通龙脉后开启"));
  choose("挥砍");
  // The basic attack keeps its own slot, whatever is tapped.
  tapSlot(3);
  EXPECT_EQ(slotOf(10100), attackSlot);
  choose("金钟罩");
  tapSlot(3);
  EXPECT_TRUE(reads("请先学习该技能"));

  choose("穿心刺");
  const bool before = knownSkill(10400)->boAuto;
  tap(automatic);
  pass(0.1f);
  EXPECT_NE(knownSkill(10400)->boAuto, before);
}

TEST_F(SkillScreen, DragonVeinsOpenSlots) {
  const int stones = held(veinStone);
  hasVeins(7);
  PushUI(UI_skillMain());
  EXPECT_EQ(text(veinName), "第七重 蟠龙");
  ASSERT_EQ(openSkillSlots(), 8);
  tap(openVein);
  pass(0.2f);
  EXPECT_EQ(text(veinName), "第八重 腾龙");
  EXPECT_EQ(openSkillSlots(), 9);
  EXPECT_EQ(held(veinStone), stones - 16);

  // 11 has to be treated like 9, the last vein in the table.
  hasVeins(11);  // the server knows more than the client's table
  EXPECT_FALSE(shows(openVein)) << "there is none left";
  EXPECT_EQ(text(veinName), "第九重 亢龙");
  EXPECT_EQ(openSkillSlots(), 9);
}

}  // namespace
