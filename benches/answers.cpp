#include <benchmark/benchmark.h>

#include <string>

#include "state/server_list.h"

namespace {

// As large as a list may be. The client stands still while it reads an answer.
void servers(benchmark::State& state) {
  std::string answer = "{";
  while (answer.size() < 1'000'000) answer += '"' + std::to_string(answer.size()) + R"(":{"id":1},)";
  answer.back() = '}';
  for (auto _ : state) benchmark::DoNotOptimize(readServerList(answer));
}
BENCHMARK(servers)->Name("answer/servers")->Unit(benchmark::kMillisecond);

}  // namespace
