/*
 * Runs the game through simulated frames of a sixtieth of a second and then draws the stage into a
 * canvas. The time passed before and after opening a screen lets the visitor arrive and the
 * animations finish.
 */
#include "base/client.h"

#include <cstdio>

#include "base/layout.h"
#include "base/page.h"
#include "base/random.h"
#include "base/screen_stack.h"
#include "engine/renderer.h"
#include "engine/stage.h"

bool writePicture(const std::string& file, std::string_view name) {
  const std::unique_ptr<Canvas> canvas = Canvas::create(static_cast<int>(designSize.width), static_cast<int>(designSize.height));
  if (!canvas) return false;
  const auto pass = [](float seconds) {
    for (float passed = 0; passed < seconds; passed += 1 / 60.f) passFrame(1 / 60.f);
  };
  // With a fixed seed, what is drawn from these dice repeats from run to run.
  dice().seed(1);
  if (!name.empty()) {
    visitorComes();
    pass(6);
    if (name == "World") {
      // The world is visible already.
    } else if (SlotBase* screen = findScreen(name)) {
      // If the visitor's arrival has opened the screen already, it is kept.
      if (!*screen) PushUI(screen->openSample());
    } else if (hasLayout(name)) {
      const Held<Node> layout = LoadUI(name);
      PushUI(layout);
    } else {
      std::fprintf(stderr, "There is no screen \"%.*s\". There are:\n  World\n", static_cast<int>(name.size()), name.data());
      for (const SlotBase* known : screens()) std::fprintf(stderr, "  %s\n", known->name().c_str());
      return false;
    }
    pass(4);
    // Only half a second passes after this second opening, less than the four seconds in which the
    // screen closed.
    if (SlotBase* const screen = findScreen(name); screen && !*screen) {  // some screens close by themselves
      PushUI(screen->openSample());
      pass(0.5f);
    }
  }
  canvas->draw(stage());
  return canvas->save(file);
}
