#include <benchmark/benchmark.h>

#include "base/client.h"
#include "base/colours.h"
#include "engine/image.h"
#include "engine/label.h"
#include "engine/renderer.h"
#include "engine/stage.h"

namespace {

// A full page: 1,750 widgets, of which 700 are texts.
struct FullPage {
  FullPage() {
    static const bool started = (startClient({RESOURCES, BUILT_RESOURCES}), true);
    benchmark::DoNotOptimize(started);
    root.setSize(designSize);
    for (int i = 0; i < 350; ++i) {
      Node& row = root.addNew<Node>();
      row.setPosition(60 + i % 10 * 130, 20 + i / 10 * 21);
      row.setSize({120, 20});
      Image& frame = row.addNew<Image>();
      frame.setSize(row.size());
      frame.setPosition(row.centre());
      frame.wear("row.off");
      Image& icon = row.addNew<Image>();
      icon.setSize({18, 18});
      icon.setPosition(10, 10);
      icon.show("skin/dot.png");
      text(row, 22, markup(14, COLOR_RICH::White, "等级"));
      text(row, 60, markup(14, COLOR_RICH::Green, 1000 + i * 37));
    }
  }
  ~FullPage() { root.remove(); }

  static void text(Node& row, float x, const std::string& words) {
    Label& label = row.addNew<Label>();
    label.setPosition(x, 19);
    label.write(words);
  }

  Node& root = stage().addNew<Node>();
};

// Everything is collected anew, as when a screen opens or a list scrolls.
void collect(benchmark::State& state) {
  FullPage page;
  DrawList list;
  for (auto _ : state) {
    list.clear();
    Painter painter(list);
    stage().drawTree(painter);
  }
  state.counters["quads"] = static_cast<double>(list.vertices.size() / 4);
  state.counters["batches"] = static_cast<double>(list.batches.size());
}
BENCHMARK(collect)->Name("frame/collect")->Unit(benchmark::kMicrosecond);

// The client's own work in a frame in which nothing changes.
void unchanged(benchmark::State& state) {
  FullPage page;
  DrawList list;
  Painter painter(list);
  stage().drawTree(painter);
  for (auto _ : state) {
    passFrame(1 / 60.f);
    if (stage().isStale()) state.SkipWithError("something changes");
  }
}
BENCHMARK(unchanged)->Name("frame/unchanged")->Unit(benchmark::kMicrosecond);

// The same frame handed to the card. Without a card it is drawn by the processor, most of it meanwhile.
void submit(benchmark::State& state) {
  FullPage page;
  const std::unique_ptr<Canvas> canvas = Canvas::create(1334, 750);
  if (!canvas) return state.SkipWithError("no OpenGL ES 3");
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
