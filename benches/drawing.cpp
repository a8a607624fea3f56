#include <cstdlib>

#include "base/layout.h"
#include "base/page.h"
#include "base/screen_stack.h"
#include "engine/renderer.h"
#include "full_page.h"

namespace {

// A full page without any movement.
struct StillPage {
  StillPage() {
    start();
    for (SlotBase* screen : screens()) screen->close();
    PushUI(page = LoadUI("bench"));
  }
  ~StillPage() { page->remove(); }
  Held<Node> page;
};

// Collects all widgets of the page again, which happens in every frame in which something on it moves.
void collectPage(benchmark::State& state) {
  const StillPage still;
  DrawList drawn;
  for (auto _ : state) {
    still.page->changed();
    collect(stage(), drawn);
  }
  state.counters["quads"] = static_cast<double>(drawn.vertices.size() / 4);
}
BENCHMARK(collectPage)->Name("frame/collect")->Unit(benchmark::kMicrosecond);

// Measures the client's own work in a frame without changes.
void unchanged(benchmark::State& state) {
  const StillPage still;
  DrawList drawn;
  collect(stage(), drawn);
  for (auto _ : state) {
    passFrame(1 / 60.f);
    if (stage().isStale()) state.SkipWithError("something moves");
  }
}
BENCHMARK(unchanged)->Name("frame/unchanged")->Unit(benchmark::kMicrosecond);

// Measures handing that frame to the graphics card.
void submit(benchmark::State& state) {
  // If the processor draws instead of a card, its drawing is skipped, because a card would draw in parallel.
  setenv("GALLIUM_NOOP", "true", 1);
  const StillPage still;
  const std::unique_ptr<Canvas> canvas = Canvas::create(1334, 750);
  unsetenv("GALLIUM_NOOP");
  if (!canvas) return state.SkipWithError("this machine can't draw");
  canvas->draw(stage());
  for (auto _ : state) {
    canvas->draw(stage());
    state.PauseTiming();
    canvas->finish();
    state.ResumeTiming();
  }
}
BENCHMARK(submit)->Name("frame/submit")->Unit(benchmark::kMicrosecond);

}  // namespace
