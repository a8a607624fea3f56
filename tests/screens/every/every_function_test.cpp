#include "base/function_gate.h"
#include "base/tables.h"
#include "client.h"

namespace {

// Quests, events and other screens lead the player to features by their numbers.
TEST_F(Client, EveryFeatureCanBeReachedByItsNumber) {
  enterPracticeWorld();
  const Table mydb_functionopen_tbl{"functionopen"};
  for (const TableRow feature : mydb_functionopen_tbl) {
    const int id = feature.key();
    constexpr int snatching = 15;  // switched off, and says so
    if (!FunctionOpen.GetbOpenByFunctionId(id) || id == snatching) continue;
    FunctionOpen.OpenPanelByFunctionId(id);
    pass(0.1f);
    EXPECT_FALSE(reads("该功能暂未开放")) << id << " " << feature["说明|explain"].text();
    for (SlotBase* screen : screens())
      if (screen->root() && screen->root()->parent() != &G_HudLayer()) screen->close();
  }
}

}  // namespace
