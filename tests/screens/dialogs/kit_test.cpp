/*
 * Lays tips and menus out on a bare screen of the design size and measures where they end up.
 * Positions are read through screenPoint, so they count after all nesting and moving. The last
 * test leaves geometry aside and follows a hint through a tap, a broken login and a new sign-in.
 */
#include "base/per_login.h"
#include "client.h"
#include "plain_picture.h"
#include "screens/kit/inscription_hint.h"
#include "screens/kit/menu_view.h"
#include "screens/kit/tip_box.h"
#include "screens/kit/word_menu.h"
#include "state/session.h"
#include "world/roles.h"

namespace {

using testing::ElementsAre;

class Kit : public Client {
 protected:
  Kit() {
    // With this anchor and the full design size, a position given to a child is also the point on
    // the screen to tap. The tests below rely on that.
    screen->setAnchor({0, 0});
    screen->setSize(designSize);
    PushUI(screen);
  }
  const Held<Node> screen = make<Node>();
};

Node& at(Node& parent, float x, float y) {
  Node& node = parent.addNew<Node>();
  node.setSize({80, 60});
  node.setPosition(x, y);
  return node;
}

TEST_F(Kit, TipsStayOnTheScreenUntilTheNextTap) {
  int tapped = 0;
  for (const Vec2 place : {Vec2{40, 30}, {667, 375}, {1294, 720}}) {
    Node& button = at(*screen, place.x, place.y);
    button.onTap([&] { ++tapped; });
    showTip(button, "守护诅咒：攻击时概率触发，触发时此次伤害以对方守护值来计算伤害");
    // The tip is looked up as the newest child of the screen, and its box as the first child of
    // the tip. A node added after showTip would be measured instead.
    const Node& box = *screen->children().back()->children().front();
    const Vec2 low = box.screenPoint({0, 0}), high = box.screenPoint({box.size().width, box.size().height});
    EXPECT_TRUE(low.x >= 0 && low.y >= 0 && high.x <= designSize.width && high.y <= designSize.height) << place.x;
    // Takes the middle height of the box at the button's own x. A tip lying across its button
    // would hide what it explains.
    EXPECT_FALSE(button.covers({place.x, (low.y + high.y) / 2}));
    tapAt(place);
    // The tap that closes the tip lands on the button's place and still must not reach the button.
    EXPECT_EQ(tapped, 0);
    EXPECT_FALSE(reads("守护诅咒"));
  }
}

TEST_F(Kit, ATipThatIsTooTallForEitherSideCanBeReadAllTheSame) {
  std::string text = "装备增幅";
  for (int line = 0; line < 20; ++line) text += "\n本页铭文属性增幅15%";
  for (const float height : {60.f, 375.f, 700.f}) {
    showTip(at(*screen, 667, height), text);
    const Node& box = *screen->children().back()->children().front();
    EXPECT_GE(box.screenPoint({0, 0}).y, 0) << height;
    EXPECT_LE(box.screenPoint({0, box.size().height}).y, designSize.height) << height;
  }
}

TEST_F(Kit, WhatIsTallerThanTheScreenBeginsOnIt) {
  std::string text = "装备增幅";
  for (int line = 0; line < 60; ++line) text += "\n本页铭文属性增幅15%";
  Node& row = at(*screen, 1000, 375);
  const NodeRef tip = showTipBeside(row, text, 300);
  Node& menu = screen->addNew<Node>();
  // Neither this menu nor the 61 lines of the tip can fit, so the loop checks their upper ends
  // alone: the reader must be able to begin.
  menu.setSize({200, 2 * designSize.height});
  standBeside(menu, row);
  for (const NodeRef& box : {NodeRef(*tip->children().front()), NodeRef(menu)})
    EXPECT_LE(box->screenPoint({0, box->size().height}).y, designSize.height);
}

TEST_F(Kit, MenusStandInRowsOfFive) {
  MenuView& menu = screen->addNew<MenuView>();
  menu.InitBtn({});
  EXPECT_EQ(menu.size(), Size{});

  std::vector<int> opened;
  std::vector<MenuEntry> entries;
  for (int i = 0; i < 7; ++i) entries.push_back({"icon.png", [&opened, i] { opened.push_back(i); }, i == 1 ? redDot : ""});
  menu.InitBtn(entries);
  menu.setPosition(667, 375);
  // Seven entries take two rows of five columns. 32 is the frame's 16 on both sides, which leaves
  // (width - 32) / 5 for one tile.
  const Size size = menu.size(), tile{(size.width - 32) / 5, (size.height - 32) / 2};
  const auto tapTile = [&](int column, int row) {  // counted from the upper left corner
    const Vec2 point = menu.screenPoint({16 + (column + 0.5f) * tile.width, size.height - 16 - (row + 0.5f) * tile.height});
    tapAt(point);
  };
  tapTile(0, 0);
  tapTile(4, 0);
  tapTile(1, 1);
  // The second row holds entries 5 and 6, so column 1 opens 6, while column 2 is empty and must
  // add nothing.
  tapTile(2, 1);
  EXPECT_THAT(opened, ElementsAre(0, 4, 6));
}

TEST_F(Kit, MenusTakeTheSizeOfTheOperatorsFrame) {
  write("res/UIEditor/baserule/center.png", plainPicture(90, 80));
  write("res/UIEditor/baserule/zuoxia.png", plainPicture(12, 10));
  MenuView& menu = screen->addNew<MenuView>();
  menu.InitBtn(std::vector<MenuEntry>(7, {"icon.png", [] {}}));
  // The centre picture sets the tile and the corner picture the frame: 5 * 90 + 2 * 12 = 474 wide,
  // 2 * 80 + 2 * 10 = 180 high.
  EXPECT_EQ(menu.size(), (Size{5 * 90 + 24, 2 * 80 + 20}));
}

TEST_F(Kit, AHeroLearnsOnceWhichInscriptionPageHoldsHimBack) {
  const auto hero = std::make_shared<HeroRecord>();
  hero->id = PlayerPool.heroId = 1;
  PlayerPool.playerList[1] = hero;
  hero->dwLevel = 119;  // with this level, the next one needs page 1
  Node& button = at(*screen, 667, 375);
  showInscriptionHint(button);
  EXPECT_FALSE(reads("铭文第1页"));
  // More experience than a level needs. The 1 is widened first, because shifting a plain int by 60
  // is undefined.
  hero->i64NowExp = std::int64_t{1} << 60;
  showInscriptionHint(button);
  EXPECT_TRUE(reads("铭文第1页"));
  tap(6789);
  showInscriptionHint(button);
  EXPECT_FALSE(reads("铭文第1页"));
  endLogin();
  showInscriptionHint(button);
  EXPECT_FALSE(reads("铭文第1页")) << "a broken line brings nothing back that he has tapped away";
  signInBegins();
  showInscriptionHint(button);
  EXPECT_TRUE(reads("铭文第1页"));
}

}  // namespace
