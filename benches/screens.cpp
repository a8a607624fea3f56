#include <benchmark/benchmark.h>
#include <spawn.h>
#include <sys/wait.h>

#include <chrono>
#include <filesystem>

#include "base/layout.h"
#include "base/page.h"
#include "base/screen_stack.h"
#include "engine/stage.h"
#include "engine/xml.h"
#include "full_page.h"

extern char** environ;

namespace {

using Clock = std::chrono::steady_clock;

// From the text of its layout to a page that is ready to draw.
void build(benchmark::State& state) {
  start();
  DrawList drawn;
  for (auto _ : state) {
    pugi::xml_document text;
    readXml("layouts/bench.xml", text);
    const Held<Node> page = LoadUI("bench");
    PushUI(page);
    collect(drawn);
    state.PauseTiming();
    page->remove();
    state.ResumeTiming();
  }
}
BENCHMARK(build)->Name("page/build")->Unit(benchmark::kMillisecond);

// Opens, draws and closes every screen there is; the figure is that of the slowest.
void openAll(benchmark::State& state) {
  start();
  DrawList drawn;
  for (auto _ : state) {
    double longest = 0;
    std::string slowest;
    for (SlotBase* screen : screens()) {
      const Clock::time_point began = Clock::now();
      PushUI(screen->openSample());
      collect(drawn);
      screen->close();
      passFrame(1 / 60.f);
      const double seconds = std::chrono::duration<double>(Clock::now() - began).count();
      if (seconds > longest) longest = seconds, slowest = screen->name();
    }
    state.SetIterationTime(longest);
    state.SetLabel(slowest);
  }
}
BENCHMARK(openAll)->Name("screens/slowest")->UseManualTime()->Iterations(10)->Unit(benchmark::kMillisecond);

// From the start of the process to the first picture of the sign-in screen.
void firstPicture(benchmark::State& state) {
  const std::string client =
      std::filesystem::canonical("/proc/self/exe").parent_path().parent_path() / "client";
  const std::string picture = std::filesystem::temp_directory_path() / "client_bench.png";
  const char* arguments[] = {client.c_str(), "--picture", picture.c_str(), nullptr};
  for (auto _ : state) {
    pid_t process = 0;
    int status = 1;
    if (posix_spawn(&process, client.c_str(), nullptr, nullptr, const_cast<char**>(arguments), environ) == 0)
      waitpid(process, &status, 0);
    if (status != 0) state.SkipWithError("the client can't draw here");
  }
}
BENCHMARK(firstPicture)
    ->Name("start/first_picture")
    ->UseRealTime()
    ->Iterations(10)
    ->Unit(benchmark::kMillisecond);

}  // namespace
