/*
 * Lets the hero open the brewery, choose one of two wines and raise their levels, with one request
 * whose operation picks the step. All of it is kept in the levels of `brewing`, which are told
 * again after each step, refused or not.
 */
#include "state/brewing.h"

#include "practice/growing.h"
#include "proto/logic.pb.h"
#include "state/function_gate.h"

namespace {

const Feature brewery{[](Player& player) {
  startGrowing(player, brewing, {});
  const auto fightEnds = std::make_shared<double>();
  // Each hit moves the end of the fight to three seconds from now.
  player.listen(player.hits, [fightEnds](int, int) { *fightEnds = runTime() + 3; });
  player.on<logic::pbQueryMakeWineOpt>([&player, fightEnds](const logic::pbQueryMakeWineOpt& query) {
    const int wine = query.type();
    if (wine < 0 || wine > 1) return;
    std::map<int, int>& levels = levelsOf(player, brewing);
    Refusal refusal = Refusal::none;
    if (query.operation() == EMWOT_ACTIVE) {
      if (player.character.level >= FunctionGate::GetFunctionOpenLevel(features::brewing)) levels[breweryOpen] = 1;
      else refusal = Refusal::levelTooLow;
    }
    if (query.operation() == EMWOT_SELECT) {
      if (runTime() < *fightEnds || levels[wine] == 0) refusal = Refusal::notPossible;
      else levels[wineInUse] = wine + 1;
    }
    if (query.operation() == EMWOT_UPGRADE) refusal = raise(player, brewing, wine);
    tellGrown(player, brewing, refusal);
  });
}};

}  // namespace
