// The spring race of the practice world. Five other players run against the hero, each at a constant pace.
#include "state/spring_race.h"
#include "state/npcs.h"

#include <algorithm>
#include <map>

#include "base/server_clock.h"
#include "base/text.h"
#include "practice/arena.h"
#include "practice/belongings.h"
#include "practice/finds.h"
#include "practice/rounds.h"
#include "practice/today.h"
#include "proto/events.pb.h"
#include "state/known_items.h"
#include "state/timed_events.h"
#include "world/map.h"
#include "world/roles.h"

namespace {

// Runs the hero through a row of NPCs against rivals who exist only as arithmetic: their progress
// follows from the time since the start, their pace and a common delay. Answers and runes teach
// the hero skills, and casting one uses it up and adds to that delay. The race ends at the last
// NPC or when the round is over, and end() then ranks everybody and pays the prize. Leaving the
// map also ends it, without a ranking.
constexpr int raceMap = 15003, waiting = 10;  // seconds
constexpr int firstNpc = firstRaceNpc, lastNpc = firstNpc + 5, firstSkill = 90001, skillKinds = 4, mostSkills = 4, heldUp = 5;

struct Rival {
  const char* name;
  int pace;  // seconds from one NPC to the next
};
constexpr Rival rivals[] = {{"沐晚晴", 22}, {"云中鹤影", 26}, {"青丘月", 31}, {"顾长风", 38}, {"红袖添香", 46}};

class Race {
 public:
  explicit Race(Player& player) : player(player) {}

  Refusal enter() {
    if (runs) return Refusal::none;  // the hero is already running
    if (!letsIn(OA_SPRINGRACE)) return Refusal::notOpen;
    if (hasRun()) return Refusal::doneToday;
    player.takenTo(raceMap, entranceOf(raceMap));
    state.Clear();
    // The race begins at the same time for everybody. A hero who comes later only waits a moment.
    const Round round = roundOf(OA_SPRINGRACE);
    // With a round that starts at 1000 and a preparation of 60, a hero who comes at 1020 starts at
    // 1060, and one who comes at 1100 starts at 1110. The end stays that of the round, so
    // latecomers have less time.
    const std::int64_t begins = std::max(round.starts + preparation, server.time() + waiting);
    state.set_starttime(begins - preparation);
    state.set_endtime(round.ends);
    state.set_npcid(firstNpc);
    state.set_missionid(1);
    delay = 0;
    runs = true;
    tell();
    return Refusal::none;
  }
  // Who leaves the race can't come back, unless another fight has called him away.
  void enteredMap() {
    // The race stops in either case, but when an instance has taken the hero away the day isn't
    // used up, and enter() lets him begin anew. After end(), `runs` is already false and nothing
    // happens here.
    if (player.at.mapId == raceMap) scatterRunes();
    else if (std::exchange(runs, false) && !player.instance) hasRun() = 1;
  }

  void answer(int npc) {
    // Only the NPC whose turn it is counts, and only from the start on, so NPCs can't be skipped
    // or answered twice.
    if (!runs || npc != state.npcid() || seconds() < 0) return;
    if (npc == lastNpc) return end(true);
    state.set_npcid(npc + 1);
    state.set_missionid(state.missionid() + 1);
    // The four skills go round: the first NPC teaches 90001, the fourth 90004 and the fifth 90001
    // again.
    teach(firstSkill + (npc - firstNpc) % skillKinds);
  }

  void takeRune(int id) {
    const TableRow row = mydb_jingsu_shenfu_tbl[id];
    const auto rune = runes.find(id);
    // The hero must stand on the rune's own cell. A rune that he has taken is no longer in
    // `runes`, so a second request for it does nothing.
    if (!runs || rune == runes.end() || MapCell{row["posx"], row["posy"]} != player.at.cell) return;
    logic::RoleLeaves leaves;
    leaves.set_id(rune->second);
    player.reply(leaves);
    runes.erase(rune);
    state.add_runes(id);
    teach(firstSkill + id % skillKinds);
  }

  void cast(int row) {
    // Without its last digit, the row is the skill as teach() stores it: 900021 becomes 90002.
    const int skill = row / 10;
    const auto held = std::ranges::find(state.skills(), skill);
    if (!runs || held == state.skills().end()) return;
    state.mutable_skills()->erase(held);
    delay += heldUp;
  }

  void pass() {
    if (runs && server.time() >= state.endtime()) {  // too slow
      // This clears `runs` before the hero leaves, so enteredMap() doesn't take his leaving for
      // giving up.
      end(false);
      arenaOf(player).leave();
    }
    tell();
  }
  void tell() {
    if (!runs) return;
    std::vector<std::pair<int, std::string>> placed{{state.npcid() - firstNpc, player.character.name}};
    // Counts the NPCs that a rival has passed: after 100 seconds with a delay of 10, a pace of 22
    // gives 90 / 22 = 4. The bound of 0 covers the wait before the start and delays longer than
    // the race so far.
    for (const Rival& rival : rivals) placed.emplace_back(std::max(0, seconds() - delay) / rival.pace, rival.name);
    // The hero was put in first and the sort is stable, so he leads among those who have passed as
    // many.
    std::ranges::stable_sort(placed, std::greater(), &std::pair<int, std::string>::first);
    state.clear_firstthree();
    if (seconds() > 0)
      for (const auto& [passed, name] : placed) state.add_firstthree(utf2asc(name));
    player.reply(state);
  }

 private:
  void teach(int skill) {
    if (state.skills_size() < mostSkills) {
      if (std::ranges::count(state.skills(), skill) == 0) state.add_skills(skill);
      state.set_learned(skill);
    }
    tell();
    // The skill is announced in this one message. If it stayed set, each later tell() would
    // announce it again.
    state.clear_learned();
  }

  void scatterRunes() {
    runes.clear();
    for (const TableRow row : mydb_jingsu_shenfu_tbl) {
      logic::RoleAppears rune;
      rune.set_id(runes[row.key()] = newRoleId());
      rune.set_ptype(Role::loot);
      rune.set_crettypeid(items::revivalCharm);
      rune.set_fullname(utf2asc(std::string(mydb_item_base_tbl[items::revivalCharm]["物品名称|szName"])));
      *rune.mutable_logicpos() = told({row["posx"], row["posy"]});
      player.reply(rune);
    }
  }

  int& hasRun() { return doneToday(player.character, "race")[0]; }  // whether the hero has finished or left the race today
  // Negative until the race begins, because `starttime` lies a whole preparation before that.
  int seconds() const { return static_cast<int>(server.time() - state.starttime()) - preparation; }

  void end(bool hasArrived) {
    std::vector<std::pair<int, std::string>> placed;
    // A hero who ran out of time isn't ranked, so the loop below finds no prize for him.
    if (hasArrived) placed.emplace_back(seconds(), player.character.name);
    // A rival's time covers six NPCs: a pace of 22 with a delay of 10 gives 6 * 22 + 10 = 142
    // seconds. Equal times are ordered by name, as the sort compares whole pairs.
    for (const Rival& rival : rivals) placed.emplace_back((lastNpc - firstNpc + 1) * rival.pace + delay, rival.name);
    std::ranges::stable_sort(placed);
    events::RaceEnds ends;
    for (const auto& [time, name] : placed) {
      events::RaceEnds::Racer& racer = *ends.add_racers();
      racer.set_playername(utf2asc(name));
      racer.set_usetime(time);
      if (name != player.character.name) continue;
      // The hero has just been added, so the number of racers is his place. Bands include both of
      // their ends.
      for (const TableRow band : mydb_jingsu_jiangli_tbl)
        if (band["开始名次"] <= ends.racers_size() && band["结束名次"] >= ends.racers_size()) {
          const Pieces prize = Split(band["奖励"], "-");
          rewardForEvent(player, {{prize[0], prize[1]}});
        }
    }
    runs = false;
    hasRun() = 1;
    player.reply(ends);
  }

  Player& player;
  events::Race state;
  int delay = 0;  // seconds by which the hero has held up the others
  bool runs = false;
  std::map<int, int> runes;  // the ids of runes on the map, by row
};

const Feature feature{[](Player& player) {
  const auto race = std::make_shared<Race>(player);
  player.listen(player.entersMap, [race] { race->enteredMap(); });
  player.listen(player.casts, [race](int skill, int, MapCell) { race->cast(skill); });
  player.every(5, [race] { race->pass(); });
  player.on<events::GoToRace>([race](const auto&) { return race->enter(); });
  player.on<events::TakeRaceRune>([race](const auto& take) { race->takeRune(take.id()); });
  player.on<events::RaceAnswer>([race](const auto& answer) { race->answer(answer.npcid()); });
}};

}  // namespace
