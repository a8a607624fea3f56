#include "base/tables.h"

#include <benchmark/benchmark.h>
#include <malloc.h>

#include <cstring>
#include <deque>
#include <filesystem>
#include <random>
#include <string>
#include <vector>

#include "engine/files.h"

namespace {

constexpr int rows = 100'000;

// A typical item table: numbers, names, and some descriptions.
const std::string& itemTable() {
  static const std::string content = [] {
    std::string text = "编号,名称|name,类型|dwType,等级,职业|nJob,图标,价格,奖励,描述|describe,品质\n";
    for (int row = 1; row <= rows; ++row) {
      const std::string n = std::to_string(row);
      text += std::to_string(100'000 + row) + ",玄铁重剑" + n + ",1," + std::to_string(row % 300) + ",2,icon_" + n +
              ",15000,701001:" + n + "|701002:5," + (row % 10 ? "" : "\"以玄铁铸成，\n重八十一斤\"") + ",4\n";
    }
    return text;
  }();
  return content;
}

void writeTable() {
  static const bool written = [] {
    const auto folder = std::filesystem::temp_directory_path() / "client_bench";
    setWritableFolder(folder.string());
    addSearchPath(folder.string());
    return save("tables/items.csv", itemTable());
  }();
  benchmark::DoNotOptimize(written);
}

// Requests memory before the clock starts. Getting new memory from the system can take longer than the work itself, and the time
// depends on other programs.
void warmMemory() {
  constexpr int piece = 16 << 20, pieces = 6;  // more than a table takes
  mallopt(M_MMAP_THRESHOLD, 2 * piece);
  mallopt(M_TRIM_THRESHOLD, 2 * pieces * piece);
  std::vector<std::string> room;
  for (int i = 0; i < pieces; ++i) room.emplace_back(piece, ' ');
  benchmark::DoNotOptimize(room.data());
}

// The comparison for loading a table: reads the bytes, stores them as a table does, and splits them at the commas.
void split(benchmark::State& state) {
  writeTable();
  static std::deque<std::string> kept;
  warmMemory();
  for (auto _ : state) {
    const std::string& content = kept.emplace_back(*readFile("tables/items.csv"));
    std::size_t cells = 0;
    const char* const end = content.data() + content.size();
    for (const char* at = content.data(); (at = static_cast<const char*>(std::memchr(at, ',', end - at))); ++at) ++cells;
    benchmark::DoNotOptimize(cells);
  }
  state.SetBytesProcessed(state.iterations() * itemTable().size());
}
BENCHMARK(split)->Name("table/split")->Unit(benchmark::kMillisecond)->Iterations(1)->Repetitions(30);

void load(benchmark::State& state) {
  writeTable();
  warmMemory();
  for (auto _ : state) benchmark::DoNotOptimize(Table("items").size());
  state.SetBytesProcessed(state.iterations() * itemTable().size());
}
BENCHMARK(load)->Name("table/load")->Unit(benchmark::kMillisecond)->Iterations(1)->Repetitions(30);

void cell(benchmark::State& state) {
  writeTable();
  static const Table table("items");
  std::minstd_rand random;
  std::vector<int> keys(4096);
  for (int& key : keys) key = 100'001 + static_cast<int>(random() % rows);
  std::size_t next = 0;
  for (auto _ : state) benchmark::DoNotOptimize(table[keys[next++ % keys.size()]]["描述|describe"].size());
}
BENCHMARK(cell)->Name("table/cell");

}  // namespace
