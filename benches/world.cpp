/*
 * Measures the search for paths on a large map, and frames in which 200 roles walk around the
 * hero. The path benchmarks share one grid, which is built at first use, and differ only in their
 * target. The crowd needs a map from the resources, so it is entered before the roles appear, and
 * all of it is cleared away at the end.
 */
#include "world/world.h"

#include <benchmark/benchmark.h>

#include <random>

#include "engine/files.h"
#include "engine/stage.h"
#include "world/map.h"

namespace {

// A map of 1,000 by 1,000 cells with houses, trees, and a river from north to south that has one bridge.
constexpr int side = 1000;
const WalkGrid& land() {
  static const WalkGrid grid = [] {
    // The default seed gives the same map in each run, so that figures can be compared.
    std::minstd_rand random;
    std::vector<bool> blocked(side * side);
    const auto block = [&](int left, int top, int width, int height) {
      for (int y = top; y < top + height; ++y)
        for (int x = left; x < left + width; ++x) blocked[y * side + x] = true;
    };
    for (int house = 0; house < 4000; ++house) block(random() % (side - 4), random() % (side - 3), 4, 3);
    for (int tree = 0; tree < 40000; ++tree) blocked[random() % (side * side)] = true;
    block(495, 0, 10, side);
    // The bridge comes after the river, which would block it again. It spans x from 480 to 519,
    // wider than the river's 495 to 504, so the banks are free, too. A path between two cells in
    // row 100 has to come down to row 900 and go back.
    for (int x = 480; x < 520; ++x) blocked[900 * side + x] = false;
    block(700, 100, 60, 60);  // a garden without an entrance
    // Clears all but a wall one cell thick, so the target at 730, 130 is free but closed in.
    for (int y = 101; y < 159; ++y)
      for (int x = 701; x < 759; ++x) blocked[y * side + x] = false;
    for (const auto& [x, y] : {std::pair(100, 100), {900, 100}}) blocked[y * side + x] = false;
    return WalkGrid(side, blocked);
  }();
  return grid;
}

void path(benchmark::State& state, MapCell to) {
  const WalkGrid& grid = land();
  std::size_t steps = 0;
  for (auto _ : state) steps = grid.path({100, 100}, to).size();
  state.counters["steps"] = static_cast<double>(steps);
}
BENCHMARK_CAPTURE(path, 1000, MapCell{900, 100})->Name("path/1000")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(path, unreachable, MapCell{730, 130})->Name("path/unreachable")->Unit(benchmark::kMillisecond);

// Measures a frame with a moving crowd, without drawing.
void crowd(benchmark::State& state) {
  addSearchPath(RESOURCES);
  addSearchPath(BUILT_RESOURCES);
  enterMap(1006, {32, 28});
  heroAppears(1).strName = "云中鹤";
  std::minstd_rand random;
  // Cells with x from 22 to 42 and y from 21 to 35, around the 32, 28 given to enterMap.
  const auto somewhere = [&] { return MapCell{22 + static_cast<int>(random() % 21), 21 + static_cast<int>(random() % 15)}; };
  for (int id = 2; id < 202; ++id) {
    Role& role = roleAppears(id);
    role.fullname = "侠客" + std::to_string(id);
    role.job = id % 3;
    role.szClanName = "听雪楼";
    role.dwMaxHP = 100;
    role.nNowHp = id % 100;  // so that nearly all roles show their life
    if (id % 2) role.pType = Role::monster;
    role.standAt(somewhere());
  }
  for (auto _ : state) {
    state.PauseTiming();
    // Roles that have arrived get a new way off the clock, as the search has benchmarks of its
    // own.
    for (const auto& [id, role] : PlayerPool.playerList)
      if (role->stepList.empty() && id != 1) roleMoves(id, nowWalkGrid().path(role->logicPos, somewhere()));
    state.ResumeTiming();
    passFrame(1 / 60.f);
  }
  MapCls();
  PlayerPool.removeAllPlayer(false);
}
BENCHMARK(crowd)->Name("world/200roles")->Unit(benchmark::kMillisecond);

}  // namespace
