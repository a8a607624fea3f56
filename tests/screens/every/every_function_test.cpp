#include "base/tables.h"
#include "client.h"
#include "state/function_gate.h"

namespace {

// Quests, events and other screens refer to features by their numbers.
TEST_F(Client, EveryFeatureCanBeReachedByItsNumber) {
  enterPracticeWorld();
  const Table mydb_functionopen_tbl{"functionopen"};
  for (const TableRow feature : mydb_functionopen_tbl) {
    const FunctionId id{int(feature.key())};
    if (!FunctionOpen.GetbOpenByFunctionId(id)) continue;
    FunctionOpen.OpenPanelByFunctionId(id);
    pass(0.1f);
    EXPECT_FALSE(reads("该功能暂未开放")) << id << " " << feature["说明|explain"].text();
    for (SlotBase* screen : screens())
      if (screen->root() && screen->root()->parent() != &G_HudLayer()) screen->close();
  }
}

// The HUD announces features by the table functionopen, while the calendar uses the table huodong.
TEST_F(Client, AnEventOpensAtTheLevelOfItsFeature) {
  const Table features("functionopen"), events("huodong");
  int compared = 0;
  for (const TableRow event : events)
    for (const TableRow feature : features) {
      const std::string_view name = event["活动名称|name"].text();
      if (name != feature["说明|explain"].text()) continue;
      ++compared;
      EXPECT_EQ(event["等级需求|needlv"].text(), feature["开启等级|dwOpenLevel"].text()) << name;
    }
  EXPECT_GT(compared, 5);
}

}  // namespace
