// Each red dot in the HUD leads to something to do, and a dot on a page also appears on the way to it.
#include "beginner.h"
#include "promises.h"
#include "screens/hud/bottom_bar.h"
#include "screens/hud/top_icons.h"
#include "screens/kit/menu_view.h"

namespace {

bool isLit(const TopIcon& icon) {
  const NodeRef node = icon.dot ? G_HudLayer().find(icon.tag) : NodeRef();
  const NodeRef dot = node && node->visible() ? node->find(icon.dot) : NodeRef();
  return dot && dot->visible();
}

TEST_F(Promises, OfTheHudLeadToSomethingToDo) {
  enterPracticeWorld();
  pass(4);
  int lit = 0;
  for (const TopIcon& icon : topIcons()) {
    backIntoTheGame();
    if (!isLit(icon)) continue;
    ++lit;
    EXPECT_TRUE(leadsOn([&icon] { tapped(icon); })) << icon.name;
  }
  EXPECT_GT(lit, 20);
  problems.clear();
}

struct MenusOfAHero : BeginnersClient {
  static void closePages() {
    for (SlotBase* screen : screens())
      if (*screen && screen->root()->parent() != &G_HudLayer()) screen->close();
  }
  static std::vector<NodeRef> entriesBelow(Node& node) {
    std::vector<NodeRef> entries;
    for (const Held<Node>& child : node.children()) {
      if (dynamic_cast<MenuView*>(&node) && child->hasHandler()) entries.emplace_back(*child);
      std::ranges::copy(entriesBelow(*child), std::back_inserter(entries));
    }
    return entries;
  }
  // Begins with a hero who owns everything that growth costs, except the stones for dragon veins. So on their page, only a skill
  // can be raised.
  void beginRich() {
    constexpr int material = 3, veinStone = 801054;
    begin(2);
    alter(*player, [](PracticeCharacter& character) {
      character.gold = 50'000'000;
      for (const TableRow row : mydb_item_base_tbl)
        if (const int type = itemType(row.key()); (type == material || type == ITEM_TYPE_RESOURCE) && row.key() != veinStone)
          give(character, {row.key(), 50});
    });
  }
};

TEST_F(MenusOfAHero, DotWhatWaitsOnAPage) {
  beginRich();
  for (const int level : {12, 86}) {
    alter(*player, [level](PracticeCharacter& character) { character.level = level; });
    pass(1);
    int waiting = 0;
    for (const auto& menu : {UI_RoleInfoAll_EnterNew, UI_Forge_EnterNew, UI_SociallyInfo_EnterNew})
      for (std::size_t entry = 0;; ++entry) {
        closePages();
        PushUI(menu());
        pass(0.5f);
        const std::vector<NodeRef> entries = entriesBelow(G_UILayer());
        if (entry >= entries.size()) break;
        const bool isDotted = !entries[entry]->children().empty();
        entries[entry]->tap();
        pass(0.3f);
        if (!hasDot(G_UILayer())) continue;
        ++waiting;
        EXPECT_TRUE(isDotted) << level << ": " << wordsOn(G_UILayer());
      }
    EXPECT_GE(waiting, 3);
  }
}

}  // namespace
