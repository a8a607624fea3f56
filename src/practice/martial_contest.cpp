// Two contests of the practice world: the martial contest, and the island where the last survivor wins. The other players fight
// each other, and a few attack the hero. The page at the end covers the lines about gains, so it has to show everything that he gets.
#include <algorithm>

#include "base/random.h"
#include "base/server_clock.h"
#include "base/tables.h"
#include "base/text.h"
#include "practice/arena.h"
#include "practice/belongings.h"
#include "practice/money.h"
#include "practice/rounds.h"
#include "practice/today.h"
#include "proto/events.pb.h"
#include "state/killing_fields.h"
#include "state/known_items.h"
#include "state/known_maps.h"
#include "state/timed_events.h"
#include "world/map.h"

namespace {

constexpr int court = 2102;
constexpr int firstRival = 32201, lastRival = 32203;  // rows of the monster table

class Contest {
 public:
  explicit Contest(Player& player) : player(player) {}
  virtual ~Contest() = default;

  void leftMap() {
    rivals = 0;
    if (!kind || player.at.mapId == map) return;
    tellKind(0);
    gone();
  }
  // Goes on with the contest. Once it is over, the hero leaves it and revives for free.
  void pass() {
    if (!kind) return;
    if (!over) return fight();
    arenaOf(player).leave();
    player.restore(player.hero.dwmaxhp(), player.hero.dwmaxmp());
  }
  void countKill(int monster) {
    if (!kind || over || monster < firstRival || monster > lastRival) return;
    --rivals;
    wins();
  }

 protected:
  virtual void fight() = 0;  // called every few seconds until the contest is over
  virtual void wins() = 0;   // the hero has slain a rival
  virtual void gone() {}     // the hero has left the contest's map
  void sendRival() {
    constexpr int most = 2;
    constexpr double strength = 3;
    if (rivals == most || player.hero.nnowhp() == 0) return;
    ++rivals;
    player.monsterAppears(randomNumber(firstRival, lastRival), player.at.cell, strength);
  }
  void begin(int event, int where) {
    map = where;
    over = false;
    tellKind(event);
  }
  void tellKind(int event) {
    kind = event;
    events::EventState state;
    state.set_kind(kind);
    player.reply(state);
  }
  // Returns the experience that every fighter gets: as much as for some daily tasks.
  Stack consolation() const {
    constexpr int tasks = 3;
    return {experience,
            exp_table_index(player.character.level, player.character.job)["每日任务经验奖励|DailyExp"].integer() * tasks};
  }
  static std::string prizeText(const std::vector<Stack>& prize, char joiner) {
    std::string text;
    for (const Stack& stack : prize)
      text += (text.empty() ? "" : std::string(1, joiner)) + std::to_string(stack.item) + "," + std::to_string(stack.count);
    return text;
  }

  Player& player;
  int kind = 0, map = 0;
  int rivals = 0;  // those who attack the hero now
  bool over = false;
};

class MartialContest : public Contest {
 public:
  using Contest::Contest;

  Refusal enter() {
    if (kind) return Refusal::none;  // who is there goes on with his fight
    if (!letsIn(OA_FightDebate)) return Refusal::notOpen;
    if (!signedUpUntil(player.character)) return Refusal::notPossible;
    if (won() == signedUpUntil(player.character)) return Refusal::wonAlready;
    player.takenTo(court, entranceOf(court));
    fighters = {{"沐晚晴", 2}, {"云中鹤影", 1},           {"顾长风", 1}, {"青丘月", 2}, {"楚狂人", 1},
                {"苏幕遮", 2}, {player.character.name, 1}};
    round = roundOf(OA_FightDebate);
    beganAt = server.time();
    blue = red = crystal;
    begin(OA_FightDebate, court);
    tell();
    return Refusal::none;
  }

 private:
  static constexpr int preparation = 20, crystal = 20'000;

  // The hero's side is a little stronger.
  void fight() override {
    if (server.time() - beganAt >= preparation) {
      Fighter& other = fighters[randomNumber(0, int(fighters.size()) - 1)];
      if (other.name != player.character.name) ++other.kills;
      blue -= randomNumber(100, 400);
      red = std::max(red - randomNumber(400, 900), 0);
      sendRival();
    }
    tell();
    over = red <= 0 || server.time() >= round.ends;
    if (!over) return;
    won() = signedUpUntil(player.character);
    const bool isVictory = red < blue;  // once the time is up, the crystal that is less damaged wins
    std::vector<Stack> prize{consolation()};
    if (isVictory) prize.push_back({items::nineTurnsPotion, 2});
    constexpr int honoured = 3;  // the first in the ranking
    if (std::ranges::find(fighters, player.character.name, &Fighter::name) - fighters.begin() < honoured)
      prize.push_back({items::dragonChest});
    reward(player, prize);
    events::ContestEnds ends;
    ends.set_win(isVictory);
    ends.set_prize(prizeText(prize, ';'));
    player.reply(ends);
  }

  void wins() override {
    ++std::ranges::find(fighters, player.character.name, &Fighter::name)->kills;
    red = std::max(red - 800, 1);  // a slain rival doesn't defend the crystal
    tell();
  }

  // Who leaves before the end gives up the registration. A fallen hero, who revives in the town, can come back.
  void gone() override {
    if (!over && player.hero.nnowhp() > 0) signedUpUntil(player.character) = 0;
  }

  struct Fighter {
    std::string name;
    int zone, kills = 0;
  };

  void tell() {
    std::ranges::stable_sort(fighters, std::greater(), &Fighter::kills);
    events::ContestKills told;
    told.set_playsec(static_cast<int>(std::max<std::int64_t>(beganAt + preparation - server.time(), 0)));
    told.set_opentime(round.starts);
    int points[3]{};
    for (const Fighter& fighter : fighters) {
      auto& line = *told.add_info();
      line.set_name(utf2asc(fighter.name));
      line.set_kill(fighter.kills);
      line.set_zone(fighter.zone);
      points[fighter.zone] += fighter.kills;
      if (fighter.name == player.character.name) told.set_mykill(fighter.kills);
    }
    player.reply(told);
    events::ContestSides sides;
    sides.set_bluehp(blue);
    sides.set_bluemaxhp(crystal);
    sides.set_bluepoint(points[1]);
    sides.set_redhp(red);
    sides.set_redmaxhp(crystal);
    sides.set_redpoint(points[2]);
    player.reply(sides);
  }

  // When the last round that the hero has won ends.
  std::uint32_t& won() { return asMoment(player.character.grown["martial contest"][1]); }

  std::vector<Fighter> fighters;
  Round round;
  std::int64_t beganAt = 0;  // for the hero
  int blue = 0, red = 0;
};

class KillingFields : public Contest {
 public:
  using Contest::Contest;

  void arrive() {
    if (player.at.mapId != maps::mistIsland || kind) return;
    state.set_killbegin(false);
    state.set_gamebegin(server.time());
    state.set_playernum(24);
    begin(OA_KillingFields, maps::mistIsland);
    player.reply(state);
  }

 private:
  void fight() override {
    const bool lost = state.killbegin() && player.hero.nnowhp() == 0;
    const int before = state.playernum();
    if (!state.killbegin()) {
      if (server.time() - state.gamebegin() < mydb_shaluzhidi_tbl[1]["活动等待时间"]) return;
      state.set_killbegin(true);
      state.set_gamebegin(server.time());
      player.reply(state);
    } else if (!lost) {
      state.set_playernum(std::max(before - randomNumber(0, 1), 1 + rivals));  // his rivals are left to him
      if (state.playernum() > 1 + rivals) sendRival();
      if (state.playernum() != before) player.reply(state);  // some numbers are announced each time
    }
    const bool won = !lost && state.playernum() == 1;
    if (lost || won || server.time() - state.gamebegin() >= openingLength(OA_KillingFields)) end(won);
  }

  void wins() override {
    state.set_playernum(state.playernum() - 1);
    player.reply(state);
  }

  // A hero can come again in the same round, but gets each prize once a day.
  void end(bool won) {
    std::vector<Stack> prize;
    if (won && isFirstCallToday(player.character, "victory on the island")) prize.push_back({items::dragonChest});
    if (isFirstCallToday(player.character, "fight on the island")) prize.push_back(consolation());
    if (!prize.empty()) reward(player, prize);
    events::KillingFieldsEnd ends;
    ends.set_win(won);
    ends.set_rank(state.playernum());
    ends.set_prize(prizeText(prize, '|'));
    player.reply(ends);
    over = true;
  }

  events::KillingFields state;
};

const Feature contests{[](Player& player) {
  const auto contest = std::make_shared<MartialContest>(player);
  const auto fields = std::make_shared<KillingFields>(player);
  player.listen(player.entersMap, [=] {
    contest->leftMap();
    fields->leftMap();
    fields->arrive();
  });
  player.listen(player.slays, [=](int monster) {
    contest->countKill(monster);
    fields->countKill(monster);
  });
  player.every(3, [=] {
    contest->pass();
    fields->pass();
  });
  player.on<events::PlayInContest>([=, &player](const auto& request) {
    return request.enter() ? contest->enter() : (arenaOf(player).leave(), Refusal::none);
  });
}};

}  // namespace
