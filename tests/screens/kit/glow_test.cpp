// Lights that shine as long as a condition is true.
#include "screens/kit/glow.h"

#include <gmock/gmock.h>

#include "engine/image.h"
#include "own_files.h"

namespace {

TEST(Glow, OneClipTakesThePlaceOfAnother) {
  addSearchPath(RESOURCES);
  addSearchPath(BUILT_RESOURCES);
  const Held<Node> box = make<Node>();
  showGlow(box, 45051);
  const NodeRef first = box->children().at(0);
  // The same clip asked for again keeps its node and only takes the new options, so a page can
  // repeat the call without restarting the clip.
  showGlow(box, 45051, {.scale = 2});
  EXPECT_TRUE(first->parent()) << "it plays on when the page is drawn anew";
  EXPECT_EQ(first->scale().x, 2);
  showGlow(box, 45077);
  EXPECT_FALSE(first);
  EXPECT_EQ(box->children().size(), 1u);
  // Clip number 0 stands for no glow and leaves the box empty.
  showGlow(box, 0);
  EXPECT_TRUE(box->children().empty());
}

// Our picture is used if an operator has no clip for it.
TEST(Glow, AStillPictureGivesWayToAClipThatIsThere) {
  const OwnFiles files;
  // The table lists only 45034, so 45035 has no clip and its picture must stay opaque.
  files.write("effects/Effect_LL_Ani.json",
              R"({"Effect_Action/45034": {"mwc": 1, "mhc": 1, "mw": 8, "mh": 8, "group": [[0, 0, 8, 8, 4]]}})");
  const Held<Node> ground = make<Node>();
  const NodeRef surface = ground->addNew<Image>(), other = ground->addNew<Image>();
  EXPECT_TRUE(replaceStill(surface, 45034));
  // The picture turns transparent but stays, because the clip is its child.
  EXPECT_EQ(surface->tint().a, 0);
  EXPECT_EQ(surface->children().size(), 1u);
  EXPECT_FALSE(replaceStill(other, 45035));
  EXPECT_EQ(other->tint().a, 255);
  EXPECT_TRUE(other->children().empty());
}

}  // namespace
