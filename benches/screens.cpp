#include <benchmark/benchmark.h>
#include <spawn.h>
#include <sys/wait.h>

#include <cstdio>
#include <filesystem>
#include <memory>
#include <string>

#include "base/layout.h"
#include "base/local_data.h"
#include "base/page.h"
#include "base/screen_stack.h"
#include "engine/files.h"
#include "engine/picture.h"
#include "engine/renderer.h"
#include "engine/stage.h"
#include "engine/xml.h"
#include "first_times.h"
#include "full_page.h"
#include "own_time.h"

extern char** environ;

namespace {

// Measures the time from the text of a layout to a page that can be drawn.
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

struct Opening {
  double seconds = 0;
  std::string screen;
};

// Opens, draws and closes every screen.
Opening slowestOpening() {
  start();
  readPicturesBesideFrames();  // as in a window
  setLocalDataOwner(1);        // some screens save that the player has seen them
  // Screens with a painting may wait for it when they open, so paintings are loaded before.
  for (const std::string& painting : filesBelow("skin/paintings", ".png")) placed(*findPicture(painting));
  loadPictures();
  DrawList drawn;
  PushUI(LoadUI("bench"));
  collect(stage(), drawn);
  G_UILayer().removeChildren();
  Opening slowest;
  for (SlotBase* screen : screens()) {
    const double began = ownTime();
    PushUI(screen->openSample());
    collect(stage(), drawn);
    screen->close();
    passFrame(1 / 60.f);
    const double seconds = ownTime() - began;
    if (seconds > slowest.seconds) slowest = {seconds, screen->name()};
    passFrame(1 / 60.f);  // finishes what a screen has left for the next frame, so that it doesn't count for the next screen
  }
  return slowest;
}

void report(benchmark::State& state, const Opening& slowest) {
  state.SetIterationTime(slowest.seconds);
  state.SetLabel(slowest.screen);
}

// Measures the first opening of each screen, which takes longer because tables and layouts have to be read. This needs a new
// process.
void openForTheFirstTime(benchmark::State& state) {
  const std::string program = std::filesystem::read_symlink("/proc/self/exe");
  for (auto _ : state) {
    const std::unique_ptr<std::FILE, decltype(&pclose)> told(popen(("'" + program + "' " + firstOpeningsOnly).c_str(), "r"),
                                                             pclose);
    Opening slowest;
    char screen[100];
    if (!told || std::fscanf(told.get(), "%lf %99s", &slowest.seconds, screen) != 2)
      return state.SkipWithError("it told no figure");
    slowest.screen = screen;
    report(state, slowest);
  }
}
BENCHMARK(openForTheFirstTime)->Name("screens/first")->UseManualTime()->Iterations(1)->Unit(benchmark::kMillisecond);

void openLater(benchmark::State& state) {
  for (auto _ : state) report(state, slowestOpening());
}
BENCHMARK(openLater)->Name("screens/later")->UseManualTime()->Iterations(2)->Unit(benchmark::kMillisecond);

// Measures the time from the start of a process to its first picture of the sign-in screen.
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
  const std::unique_ptr<Canvas> canvas = Canvas::create(static_cast<int>(designSize.width), static_cast<int>(designSize.height));
  if (!canvas) return 1;
  passFrame(1 / 60.f);
  canvas->draw(stage());
  canvas->finish();
  return 0;
}

int tellFirstOpenings() {
  const Opening slowest = slowestOpening();
  std::printf("%.9f %s\n", slowest.seconds, slowest.screen.c_str());
  return 0;
}
