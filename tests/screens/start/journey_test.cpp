#include "client.h"
#include "screens/start.h"
#include "state/skills.h"
#include "world/roles.h"

namespace {

// The way from the first screen to the first quest, of a player who only taps what he is offered.
TEST_F(Client, ANewPlayerFindsHisWayIntoTheCity) {
  const auto until = [](auto condition, int seconds) {
    for (int passed = 0; passed < seconds && !condition(); ++passed) pass(1);
    return condition();
  };
  PushUI(UI_LoginPCTest());
  pass(1);
  tap("开始游戏");
  ASSERT_TRUE(until([] { return reads("确认并同意"); }, 5));
  tap("确认并同意");
  pass(1);
  tap("点击换区");
  pass(1);
  tap("一苇渡江");
  ASSERT_TRUE(until([] { return reads("创建角色"); }, 10));
  pass(3);
  const auto createNamed = [this](const char* name) {
    shown("name")->find<Edit>("name")->write(name);
    tap("创建角色");
  };
  createNamed("顾长风");
  ASSERT_TRUE(until([] { return reads("这个名字已经有人使用，请换一个"); }, 5));
  createNamed("青衫客");
  ASSERT_TRUE(until([] { return isOpen("HeroStory"); }, 20));
  for (int tips = 0; tips < 4; ++tips) {
    tap("点击继续");
    pass(1);
  }
  // The player only watches what the tips tell. His hero neither dies nor stays here for ever.
  const auto comes = [](const char* name) {
    return std::ranges::any_of(PlayerPool.getAllMonsterInScreen(), [name](const auto& role) { return role->fullname == name; });
  };
  ASSERT_TRUE(until([] { return reads("释放职业技能"); }, 100));
  EXPECT_TRUE(skillInSlot(attackSlot + 1));
  ASSERT_TRUE(until([] { return reads("击败王城主"); }, 100));
  EXPECT_TRUE(until([&] { return comes("王城主"); }, 5));
  ASSERT_TRUE(until([] { return reads("黑水教主"); }, 100));
  EXPECT_TRUE(until([&] { return comes("黑水教主"); }, 5));
  constexpr int mainCity = 1006;
  ASSERT_TRUE(until([] { return Map_GetNowMapData().MapID == mainCity; }, 400));
  EXPECT_GT(PlayerPool.getHero()->nNowHp, 0);
  ASSERT_TRUE(until([] { return reads("开始旅程"); }, 5));
  tap("开始旅程");
  EXPECT_TRUE(until([] { return reads("接受任务"); }, 30));
  EXPECT_TRUE(reads("引导员："));
  EXPECT_FALSE(skillInSlot(attackSlot + 1)) << "he still has to learn what he has tried";
}

}  // namespace
