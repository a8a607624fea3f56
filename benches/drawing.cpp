#include <cstdlib>

#include "base/layout.h"
#include "base/page.h"
#include "base/screen_stack.h"
#include "engine/renderer.h"
#include "full_page.h"

namespace {

// Nothing is open but a full page, and nothing moves.
struct StillPage {
  StillPage() {
    start();
    for (SlotBase* screen : screens()) screen->close();
    PushUI(page = LoadUI("bench"));
  }
  ~StillPage() { page->remove(); }
  Held<Node> page;
};

// All of the page is collected anew, as in every frame in which something on it moves.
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

// The client's own work in a frame in which nothing changes.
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

// What it takes to hand that frame to the card.
void submit(benchmark::State& state) {
  // Where the processor draws in place of a card, its drawing is left out: a card would do it meanwhile.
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
