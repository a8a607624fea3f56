/*
 * Measures writing marked-up text into labels and asking for its size, without drawing. The three
 * cases differ in how much changes: a page of 500 labels that all get another text, one label that
 * switches between two texts, and one that gets the same text again.
 */
#include <benchmark/benchmark.h>

#include "base/colours.h"
#include "engine/label.h"

namespace {

// The texts of a full page: names, amounts, and some descriptions.
void page(benchmark::State& state) {
  std::vector<std::string> texts;
  for (int i = 0; i < 500; ++i)
    texts.push_back(i % 10
                        ? markup(22, COLOR_RICH::White, "物理攻击：") + markup(22, COLOR_RICH::Green, i * 37)
                        : markup(20, COLOR_RICH::PaleGold, "每日首次击杀世界首领可额外获得一份奖励，组队时每位队员都有机会。"));
  std::vector<Held<Label>> labels;
  for (std::size_t i = 0; i < texts.size(); ++i) {
    labels.push_back(make<Label>());
    labels.back()->setSize({260, 0});
  }
  std::size_t next = 0;
  for (auto _ : state) {
    ++next;
    for (std::size_t i = 0; i < labels.size(); ++i) {
      // The texts move on by one label per round: in the first, label 0 gets text 1 and label 499
      // gets text 0. So each write brings a label a text that differs from its last one.
      labels[i]->write(texts[(i + next) % texts.size()]);
      benchmark::DoNotOptimize(labels[i]->textSize());
    }
  }
}
BENCHMARK(page)->Name("text/page")->Unit(benchmark::kMicrosecond);

void countdown(benchmark::State& state) {
  const Held<Label> label = make<Label>();
  const std::string texts[] = {markup(24, COLOR_RICH::Green, "剩余时间：00:59"),
                               markup(24, COLOR_RICH::Green, "剩余时间：00:58")};
  std::size_t next = 0;
  for (auto _ : state) {
    label->write(texts[++next % 2]);
    benchmark::DoNotOptimize(label->textSize());
  }
}
BENCHMARK(countdown)->Name("text/countdown");

void unchanged(benchmark::State& state) {
  const Held<Label> label = make<Label>();
  const std::string text = markup(24, COLOR_RICH::Green, "剩余时间：00:59");
  for (auto _ : state) {
    label->write(text);
    benchmark::DoNotOptimize(label->textSize());
  }
}
BENCHMARK(unchanged)->Name("text/unchanged");

}  // namespace
