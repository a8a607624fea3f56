// Roots that a quest asks for. The hero digs them out while standing beside them.
#include "base/tables.h"
#include "practice/player.h"
#include "practice/quest_targets.h"
#include "proto/quests.pb.h"
#include "state/quests.h"

namespace {

constexpr QuestTarget roots = targetOf(202);
constexpr float secondsToDig = 2.5f;

// Checks twice a second whether the hero can dig, with `doneAt` as the only state. Walking off,
// dying or losing the quest in between stops the digging, and it starts anew from the full time.
class Digging {
 public:
  explicit Digging(Player& player) : player(player) {}

  void goOn() {
    if (!canDig()) {
      if (doneAt) tell(0);
    } else if (!doneAt) {
      tell(secondsToDig);
    } else if (runTime() >= doneAt) {
      // Clears `doneAt` first, so that the next check begins another root if the quest still needs
      // one.
      tell(0);
      digsOut(roots.what);
    }
  }

 private:
  bool canDig() const {
    const TableRow place = mydb_monster_tbl[roots.what];
    const auto state = player.character.quests.find(roots.quest);
    return player.hero.nnowhp() > 0 && state != player.character.quests.end() && state->second == QUESTDOING &&
           player.character.hunted[roots.quest] < roots.count && player.at.mapId == place["MapID"] &&
           steps(player.at.cell, {place["PointX"], place["PointY"]}) <= 2;
  }

  void tell(float seconds) {
    // Half a second more than the client is told: digging begun at 10.0 is shown until 12.5 and
    // counts from 13.0.
    doneAt = seconds > 0 ? runTime() + seconds + 0.5 : 0;
    quest::Gathering gathering;
    gathering.set_seconds(seconds);
    player.reply(gathering);
  }

  Player& player;
  double doneAt = 0;  // 0: the hero isn't digging
};

const Feature digging{
    [](Player& player) { player.every(0.5, [digging = std::make_shared<Digging>(player)] { digging->goOn(); }); }};

}  // namespace
