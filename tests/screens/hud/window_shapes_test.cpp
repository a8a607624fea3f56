// The player resizes the window, or plays on a phone that is wider than the layouts.
#include "client.h"
#include "driver_leaks.h"
#include "engine/renderer.h"

namespace {

struct WindowShapes : Client {
  WindowShapes() { enterPracticeWorld(); }
  ~WindowShapes() override { showBeside({}); }
};

TEST_F(WindowShapes, TheHudFollowsTheEdges) {
  constexpr float phone = 167, corner = 35;  // corner: what cameras and round corners cover
  const auto cornerOf = [&](Tag widget) { return shown(widget)->screenPoint({0, 0}); };
  constexpr struct {
    Tag widget;
    Vec2 way;  // into which direction the widget follows the edges
  } widgets[] = {{"head", {-1, 1}},   {"map", {1, 1}},  {"chat", {-1, -1}},
                 {"skills", {1, -1}}, {"bag", {0, -1}}, {"globe", {0, -1}}};
  for (const auto& [widget, way] : widgets) {
    showBeside({});
    const Vec2 usual = cornerOf(widget);
    showBeside({phone, 0});
    EXPECT_EQ(cornerOf(widget), (usual + Vec2{way.x * (phone - corner), 0})) << widget;
    showBeside({0, 42});
    EXPECT_EQ(cornerOf(widget), (usual + Vec2{0, way.y * 42})) << widget;
  }
}

TEST_F(WindowShapes, TapsHitWhatIsSeenThere) {
  PushUI(findScreen("Pandaemonium_Main")->openSample());
  pass(1);
  showBeside({167, 0});
  const Vec2 map = shown("map")->screenPoint(shown("map")->centre());
  ASSERT_GT(map.x, designSize.width);
  tapAt(map);
  EXPECT_TRUE(isOpen("Pandaemonium_Main"));
  EXPECT_FALSE(isOpen("WorldMap")) << "the page is above the whole HUD";
  tap(Tag("close"));
  EXPECT_TRUE(isTooNewToTap(map)) << "he may still have meant the page";
  tapAt(map);
  EXPECT_TRUE(isOpen("WorldMap"));
}

// Otherwise a phone or a laptop becomes warm while its player reads.
TEST_F(WindowShapes, NothingIsDrawnBehindAPage) {
  PushUI(findScreen("BagAll")->openSample());
  pass(2);
  for (const Vec2 window : {Vec2{1334, 750}, Vec2{1667, 750}, Vec2{1000, 750}}) {
    const auto width = static_cast<int>(window.x), height = static_cast<int>(window.y);
    const std::unique_ptr<Canvas> context = Canvas::create(width, height);
    Renderer renderer;
    renderer.setPixels(width, height);
    renderer.renew(stage());
    renderer.draw();
    pass(0.5);
    EXPECT_FALSE(renderer.renew(stage())) << width << " by " << height;
  }
}

}  // namespace
