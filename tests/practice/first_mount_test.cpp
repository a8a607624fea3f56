#include "base/function_gate.h"
#include "beginner.h"
#include "state/mounts.h"

namespace {

TEST_F(BeginnersClient, TheFirstMountComesWithTheLevelThatOpensTheFeature) {
  begin(0);
  const int level = FunctionOpen.GetFunctionOpenLevel(features::mounts);
  for (const int reached : {level - 1, level}) {
    alter(*player, [reached](PracticeCharacter& character) { character.level = reached; });
    pass(1.5f);
    EXPECT_EQ(MountsInfo->getMountsId().has_value(), reached == level);
  }
  FunctionOpen.OpenPanelByFunctionId(features::mounts);
  EXPECT_TRUE(isOpen("Mounts"));
}

}  // namespace
