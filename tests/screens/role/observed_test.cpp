/*
 * Checks the panel that shows another player, which SendMsg_2_75 opens for a given id. It covers
 * the strip of systems that make him strong, the states whose place this strip takes, and a panel
 * that is asked for again while another page lies over it. The passes after each step give the
 * panel and its strip time to appear.
 */
#include "state/observed.h"
#include "engine/list.h"
#include "game.h"
#include "practice/people.h"
#include "state/function_gate.h"

namespace {

constexpr Tag toggle = "power toggle", systems = "power systems", mount = "system";

TEST_F(InTheGame, WhatMakesAnotherPlayerStrongIsToldInHisPanel) {
  const auto tipFor = [this](std::string_view name) {
    SendMsg_2_75(idOf(*findPerson(name)));
    pass(0.3f);
    // The strip stays open from the first player to the second, and another tap on the toggle
    // would close it.
    if (!shows(systems)) tap(toggle);
    pass(0.7f);
    tap(*dynamic_cast<List&>(*shown(systems)).at(0)->find(mount));
    pass(0.1f);
    const Node* power = withWords("战斗力 ：", G_UILayer());
    const std::string told = power ? dynamic_cast<const Label&>(*power).text() : "";
    return told;
  };
  const std::string strong = tipFor("沐晚晴"), weak = tipFor("红袖添香");
  EXPECT_THAT(strong, testing::HasSubstr("生命"));
  EXPECT_THAT(weak, testing::HasSubstr("生命"));
  EXPECT_NE(strong, weak) << "the panel is still open, but shows somebody else";
}

TEST_F(InTheGame, WhatMakesHimStrongOpensInPlaceOfHisStates) {
  const RoleRef<Role> passer = [] {
    // Takes the first hero on the screen who isn't the player's own. If there is none, the empty
    // reference fails the assertion below.
    for (const RoleRef<Role>& role : PlayerPool.getAllHeroInScreen())
      if (role->id != PlayerPool.heroId) return role;
    return RoleRef<Role>();
  }();
  ASSERT_TRUE(passer);
  SendMsg_2_75(idOf(*findPerson(passer->fullname)));
  pass(0.3f);
  tap(Tag("states"));
  ASSERT_TRUE(isOpen("OtherBuffDetail"));
  tap(toggle);
  pass(0.7f);
  EXPECT_FALSE(isOpen("OtherBuffDetail"));
  EXPECT_TRUE(shows(systems));
}

TEST_F(InTheGame, APlayerIsSeenAlsoWhenHisPanelHasLainBeneath) {
  const auto lookAt = [](std::string_view name) {
    SendMsg_2_75(idOf(*findPerson(name)));
    pass(0.3f);
  };
  lookAt("沐晚晴");
  FunctionOpen.OpenPanelByFunctionId(features::rankings);
  pass(0.3f);
  lookAt("红袖添香");
  EXPECT_TRUE(reads("红袖添香", *G_UILayer().children().back()));
  // The last child is drawn over the others, so the panel must have moved there.
  EXPECT_EQ(G_UILayer().children().back(), findScreen("ObservePanel")->root());
}

}  // namespace
