#include <benchmark/benchmark.h>

#include <filesystem>

#include "base/client.h"
#include "engine/files.h"
#include "engine/stage.h"
#include "screens/start.h"
#include "world/roles.h"

namespace {

// Measures the calculation of a frame while the hero walks through the city, with the whole HUD, without drawing.
void walk(benchmark::State& state) {
  const std::filesystem::path folder = std::filesystem::temp_directory_path() / "client_bench/visitor";
  std::filesystem::remove_all(folder);
  setWritableFolder(folder);
  startClient({RESOURCES, BUILT_RESOURCES});
  visitorComes();
  for (int frame = 0; frame < 400; ++frame) passFrame(1 / 60.f);
  const RoleRef<HeroRecord> hero = PlayerPool.getHero();
  if (!hero) state.SkipWithError("the practice world stays closed");
  const MapCell start = hero->logicPos;
  for (auto _ : state) {
    if (hero->stepList.empty()) hero->runByAStar(start.x + (hero->logicPos == start ? 6 : 0), start.y);
    passFrame(1 / 60.f);
  }
  g_LogOutGame();
}
BENCHMARK(walk)->Name("world/hud")->Unit(benchmark::kMillisecond);

}  // namespace
