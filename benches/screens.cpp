#include <benchmark/benchmark.h>
#include <spawn.h>
#include <sys/wait.h>

#include <chrono>
#include <filesystem>

#include "base/layout.h"
#include "base/local_data.h"
#include "base/page.h"
#include "base/screen_stack.h"
#include "engine/files.h"
#include "engine/picture.h"
#include "engine/renderer.h"
#include "engine/stage.h"
#include "engine/xml.h"
#include "first_picture.h"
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
    collect(stage(), drawn);
    state.PauseTiming();
    page->remove();
    state.ResumeTiming();
  }
}
BENCHMARK(build)->Name("page/build")->Unit(benchmark::kMillisecond);

// Opens, draws and closes every screen there is; the figure is that of the slowest. For the first time a player waits
// longer: tables and pictures are still to be read.
void openAll(benchmark::State& state, bool forTheFirstTime) {
  start();
  readPicturesBesideFrames();  // as the window does
  setLocalDataOwner(1);        // some keep that they were seen
  DrawList drawn;
  for (auto _ : state) {
    if (forTheFirstTime) addUpdates(writableFolder());  // everything is read anew
    PushUI(LoadUI("bench"));
    collect(stage(), drawn);
    G_UILayer().removeChildren();
    double longest = 0;
    std::string slowest;
    for (SlotBase* screen : screens()) {
      const Clock::time_point began = Clock::now();
      PushUI(screen->openSample());
      collect(stage(), drawn);
      screen->close();
      passFrame(1 / 60.f);
      const double seconds = std::chrono::duration<double>(Clock::now() - began).count();
      if (seconds > longest) longest = seconds, slowest = screen->name();
    }
    state.SetIterationTime(longest);
    state.SetLabel(slowest);
  }
}
BENCHMARK_CAPTURE(openAll, first, true)
    ->Name("screens/first")->UseManualTime()->Iterations(1)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(openAll, later, false)
    ->Name("screens/later")->UseManualTime()->Iterations(2)->Unit(benchmark::kMillisecond);

// From the start of a process to its first picture of the sign-in screen.
void firstPicture(benchmark::State& state) {
  const char* arguments[] = {"benches", firstPictureOnly, nullptr};
  for (auto _ : state) {
    pid_t process = 0;
    int status = 1;
    if (posix_spawn(&process, "/proc/self/exe", nullptr, nullptr, const_cast<char**>(arguments), environ) == 0)
      waitpid(process, &status, 0);
    if (status != 0) state.SkipWithError("the client can't draw here");
  }
}
BENCHMARK(firstPicture)->Name("start/first_picture")->UseRealTime()->Iterations(2)->Unit(benchmark::kMillisecond);

}  // namespace

int drawFirstPicture() {
  startClient({RESOURCES, BUILT_RESOURCES});
  const std::unique_ptr<Canvas> canvas =
      Canvas::create(static_cast<int>(designSize.width), static_cast<int>(designSize.height));
  if (!canvas) return 1;
  passFrame(1 / 60.f);
  canvas->draw(stage());
  canvas->finish();
  return 0;
}
