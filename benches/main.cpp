// Prints the figures, and says which of them miss their limit.
#include <SDL_log.h>
#include <benchmark/benchmark.h>

#include <algorithm>
#include <cstdio>
#include <iostream>
#include <map>
#include <string>
#include <vector>

#include "first_times.h"

namespace {

// The limit of a figure: a number of milliseconds, or a multiple of another figure.
struct Promise {
  const char* figure;
  double most;
  const char* timesOf = nullptr;
};
constexpr Promise promises[] = {
    // clang-format off
    {"page/build", 1.5},
    {"frame/unchanged", 0.02},
    {"frame/submit", 0.15},
    {"list/scroll/10000", 1.2, "list/scroll/20"},
    {"list/fill/10000", 16},
    {"screens/first", 16},
    {"screens/later", 16},
    {"bag/open", 16},
    {"chat/flood", 16},
    {"table/load", 4, "table/split"},
    {"table/cell", 0.0001},
    {"answer/servers", 200},
    {"start/first_picture", 300},
    {"path/1000", 5},
    {"path/unreachable", 5},
    {"world/200roles", 2},
    {"world/hud", 1},
    // clang-format on
};

class Reporter : public benchmark::ConsoleReporter {
 public:
  Reporter() : ConsoleReporter(OO_Tabular) {}  // without colours, whose codes would also go into files

  // The best of several runs counts, because the others may have been slowed down by other programs.
  void ReportRuns(const std::vector<Run>& runs) override {
    const auto timeOf = [](const Run& run) {
      if (run.real_accumulated_time == 0) return 1e9;  // it has failed
      // the time that the thread computes, unless the benchmark measures another one
      const bool isOwn = run.run_name.time_type.empty();
      return (isOwn ? run.GetAdjustedCPUTime() : run.GetAdjustedRealTime()) / benchmark::GetTimeUnitMultiplier(run.time_unit) *
             1000;
    };
    const auto best = std::ranges::min_element(runs, {}, timeOf);
    if (best == runs.end() || best->run_type != Run::RT_Iteration) return;  // means and medians are reported separately
    ConsoleReporter::ReportRuns({*best});
    const std::string name = best->benchmark_name();
    milliseconds[name.substr(0, name.find("/iterations:"))] = timeOf(*best);
  }

  bool allKept() const {
    bool kept = true;
    for (const Promise& promise : promises) {
      const auto figure = milliseconds.find(promise.figure);
      if (figure == milliseconds.end() || (promise.timesOf && !milliseconds.contains(promise.timesOf))) continue;
      const double most = promise.timesOf ? promise.most * milliseconds.at(promise.timesOf) : promise.most;
      if (figure->second <= most) continue;
      std::printf("%s falls short: %.4g ms, promised %.4g ms\n", promise.figure, figure->second, most);
      kept = false;
    }
    return kept;
  }

 private:
  std::map<std::string, double> milliseconds;
};

}  // namespace

int main(int count, char** arguments) {
  SDL_LogSetAllPriority(SDL_LOG_PRIORITY_ERROR);  // only errors
  if (count == 2 && arguments[1] == std::string(firstPictureOnly)) return drawFirstPicture();
  if (count == 2 && arguments[1] == std::string(firstOpeningsOnly)) return tellFirstOpenings();
  std::vector<char*> wanted{arguments[0]};
  char times[] = "--benchmark_repetitions=5", seconds[] = "--benchmark_min_time=0.1";
  wanted.insert(wanted.end(), {times, seconds});
  wanted.insert(wanted.end(), arguments + 1, arguments + count);
  count = static_cast<int>(wanted.size());
  std::clog.setstate(std::ios::failbit);  // newer libraries ask for a unit of the time, which older ones refuse
  benchmark::Initialize(&count, wanted.data());
  Reporter reporter;
  benchmark::RunSpecifiedBenchmarks(&reporter);
  return reporter.allKept() ? 0 : 1;
}
