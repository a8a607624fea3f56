#include <benchmark/benchmark.h>

#include "engine/list.h"
#include "engine/painter.h"
#include "engine/stage.h"

namespace {

// A row with as many widgets as usual: a frame, an icon, some texts and a button.
struct BenchRow : RowView {
  BenchRow() {
    node = make<Node>();
    node->setSize({720, 96});
    for (int part = 0; part < 12; ++part) node->addNew<Node>().setPosition(60.f * part, 48);
  }
  void fill(int index) override {
    for (const Held<Node>& part : node->children()) part->setOpacity(100 + index % 100);
  }
};

Rows rows(int count) {
  return {.count = count, .build = [] { return std::make_unique<BenchRow>(); }, .gap = 8};
}

void drawFrame(DrawList& drawn) {
  passFrame(1 / 60.f);
  collect(stage(), drawn);
}

// Measures a frame of a list that scrolls up and down by eleven pixels per frame.
void scroll(benchmark::State& state) {
  List& list = stage().addNew<List>();
  list.setSize({720, 500});
  list.show(rows(static_cast<int>(state.range(0))));
  DrawList drawn;
  const float top = list.offset();
  float offset = top, step = 11;
  for (auto _ : state) {
    if (offset + step > 0 || offset + step < top) step = -step;
    list.setOffset(offset += step);
    drawFrame(drawn);
  }
  list.remove();
}
BENCHMARK(scroll)->Name("list/scroll")->Arg(20)->Arg(10000);

// Measures the time from new data to the first frame that shows them.
void fill(benchmark::State& state) {
  List& list = stage().addNew<List>();
  list.setSize({720, 500});
  DrawList drawn;
  for (auto _ : state) {
    list.show(rows(static_cast<int>(state.range(0))));
    drawFrame(drawn);
  }
  list.remove();
}
BENCHMARK(fill)->Name("list/fill")->Arg(10000)->Unit(benchmark::kMicrosecond);

}  // namespace
