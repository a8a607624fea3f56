/*
 * Times the opening of a bag that holds 500 things. The client logs in to a server within its own
 * process, which sends the things as a message, so they reach the bag through the client's own
 * handling. Each round then opens and draws the window on the clock, and checks and closes it off
 * the clock.
 */
#include <benchmark/benchmark.h>

#include "base/messages.h"
#include "base/page.h"
#include "base/screen_stack.h"
#include "base/tables.h"
#include "full_page.h"
#include "proto/equipment.pb.h"
#include "state/items.h"
#include "state/session.h"

namespace {

constexpr int slots = 500;

// Gives the player a full bag of the largest size.
void fillBag() {
  // Static, so that the server's end of the connection outlives this call and is still there
  // during the measurement.
  static std::unique_ptr<Stream> server;
  serveLocally("bench", [](std::unique_ptr<Stream> client) { server = std::move(client); });
  LOGIN_DATA.address = "bench";
  DoLoginGame("bench", 1);
  passFrame(1 / 60.f);
  equipment::Items items;
  items.set_all(true);
  while (items.items_size() < slots)
    for (const TableRow row : mydb_item_base_tbl) {
      // Item ids run from 1 to 500, while base ids repeat if the table has fewer rows than that.
      equipment::Item& item = *items.add_items();
      item.set_i64itemid(items.items_size());
      item.set_dwbaseid(row.key());
      item.set_dwcount(1 + items.items_size() % 50);
      item.set_btlocation(static_cast<int>(LocationType::BAG));
      if (items.items_size() == slots) break;
    }
  server->send(frame(commandOf<equipment::Items>(Direction::toClient), items.SerializeAsString()));
  for (int frames = 0; frames < 5; ++frames) passFrame(1 / 60.f);
}

// Measures the time from the tap that opens the bag to the first frame that shows it.
void openBag(benchmark::State& state) {
  start();
  fillBag();
  SlotBase& bag = *findScreen("BagAll");
  DrawList drawn;
  for (auto _ : state) {
    PushUI(bag.openSample());
    passFrame(1 / 60.f);
    collect(stage(), drawn);
    state.PauseTiming();
    if (PackageInfo.getBagUsedGridNum() != slots) state.SkipWithError("the bag isn't full");
    bag.close();
    passFrame(1 / 60.f);
    state.ResumeTiming();
  }
  leaveGame();
}
BENCHMARK(openBag)->Name("bag/open")->Unit(benchmark::kMillisecond);

}  // namespace
