// Events of the practice world. Most of them take place on one map, the court. Golden pigs appear in the city, and beasts that
// activities announce on other maps.
#include "state/timed_events.h"

#include <algorithm>
#include <array>

#include "base/globals.h"
#include "base/random.h"
#include "base/tables.h"
#include "base/text.h"
#include "engine/change.h"
#include "practice/arena.h"
#include "practice/belongings.h"
#include "practice/bosses.h"
#include "practice/changes.h"
#include "practice/daily_tasks.h"
#include "practice/finds.h"
#include "practice/money.h"
#include "practice/player.h"
#include "practice/prices.h"
#include "practice/rounds.h"
#include "practice/today.h"
#include "proto/events.pb.h"
#include "proto/logic.pb.h"
#include "state/activities.h"
#include "state/activity_types.h"
#include "state/known_items.h"
#include "state/known_maps.h"
#include "world/map.h"

namespace {

constexpr int court = 2101;
constexpr int stormers[] = {31101, 31102, 31103}, king = 32211, pig = 32212;  // rows of the monster table
constexpr int waves = 10, pack = 6, secondsBetweenKings = 60;
constexpr MapCell pigPlaces[] = {{14, 33}, {20, 17}, {32, 14}, {44, 17}, {50, 33}, {32, 46}};
constexpr int pigs = 2 * std::size(pigPlaces);
constexpr Stack thanks{items::roughStone, 3}, moves{GRT_VILLA, 30}, dust{items::stardust}, treasure{items::dragonChest},
    goldOfAPig{gold, 50'000};

class Events {
 public:
  explicit Events(Player& player) : player(player) {
    tellPigs();
    tellVilla();
    if (signedUntil) tellSignedUp();
    tellWhenever(player, [this] { return signedUntil > 0; }, [this] { tellSignedUp(); });
  }

  // Tells the client when the villa, an event of several servers, opens or closes.
  void tellVilla() {
    if (!changeTo(villaOpen, EventCalendar::activityIsActive(mydb_huodong_tbl[OA_BSWOLONGVILLA]))) return;
    tellNews({});
  }

  // A hero who comes back to the envoy goes on after the last wave beaten in this round.
  Refusal enter(int kind) {
    constexpr int longEnough = 1500;  // seconds for all waves
    const int left = secondsLeft(kind);
    if (left == 0) return Refusal::notOpen;
    if (kind == present.kind()) return Refusal::none;  // who is there stays, with what he holds
    if (kind == tEquipEnvoy && wavesBeaten() == waves) return Refusal::wonAlready;
    entryCloses = runTime() + left;
    // A hero who has come to the envoy in time can fight on after the entry has closed.
    endsAt = kind == tEquipEnvoy ? std::max(entryCloses, runTime() + longEnough) : entryCloses;
    present.Clear();
    present.set_kind(kind);
    if (kind == tEquipEnvoy) {
      doesTask(DailyTask::envoy);
      present.set_waves(wavesBeaten());
      present.set_totalwaves(waves);
      present.set_totalmonsters(pack);
    } else if (kind == OA_GenuineAndShamBoss) {
      kingComesAt = runTime() + 15;
      for (const char* holder : {"沐晚晴", "一剑霜寒"}) present.add_owner(utf2asc(holder));
    }
    takeTo(court);
    pass();
    return Refusal::none;
  }

  // Ends the event or goes on with it: with the next wave at the court, the guards of the villa, or one of the two kings.
  void pass() {
    if (player.at.mapId == maps::oldTomb && !secondsLeft(OA_TombTreasure)) {
      refuse(player, Refusal::notOpen);
      return takeTo(maps::oldCity);  // above the tomb
    }
    if (!present.kind()) return;
    if (runTime() >= endsAt) return end();
    if (present.monsters() == 0 && !isLastWave() && (present.kind() == tEquipEnvoy || present.kind() == OA_BSWOLONGVILLA)) {
      present.set_waves(present.waves() + 1);
      present.set_monsters(pack);
      for (int i = 0; i < pack; ++i) comes(stormers[i % std::size(stormers)], 1);
    }
    const bool kingsStillCome = endsAt - runTime() > globalValue(Global::lastSecondsWithoutStoneKing);
    if (present.kind() == OA_GenuineAndShamBoss && kingsStillCome && runTime() >= kingComesAt) {
      kingComesAt = runTime() + secondsBetweenKings;
      if (!kingIsHere) comes(king, 0.6);
      kingIsHere = true;
    }
    tell();
  }

  void countKill(int monster) {
    if (monster == pig) return catchPig();
    if (player.at.mapId == maps::oldTomb) return searchTomb();
    if (present.monsters() > 0) {
      present.set_monsters(present.monsters() - 1);
      if (present.monsters() > 0) return tell();
      if (present.kind() == tEquipEnvoy) wavesBeaten() = present.waves();
      if (isLastWave()) {
        constexpr int timeToGather = 10;  // what the last wave has left would otherwise stay behind
        endsAt = std::min(endsAt, runTime() + timeToGather);
        rewardForEvent(player, announcedPrizes(present.kind(), player.character.job));
      } else {
        rewardForEvent(player, {present.kind() == OA_BSWOLONGVILLA ? moves : thanks});
      }
    } else if (monster == king) {
      kingIsHere = false;
      if (randomNumber(0, 1)) kingComesAt = runTime();  // it was the false king, so the next one comes at once
      else takeDust();
    }
    if (present.kind()) tell();
  }

  // Some monsters in the tomb guard a treasure.
  void searchTomb() {
    constexpr int guards = 40;  // for each treasure
    if (randomNumber(1, guards) == 1) rewardForEvent(player, {anyOf(announcedPrizes(OA_TombTreasure, player.character.job))});
  }

  // Golden pigs are in the city during their hours. Each can be caught only once.
  void releasePigs() {
    const int left = pigsLeft();
    if (left != pigsTold) tellPigs();
    const bool wereHere = std::exchange(pigsAreHere, player.at.mapId == maps::mainCity && secondsLeft(OA_GoldPig) > 0);
    if (wereHere && !pigsAreHere) player.monstersLeave(pig);
    if (!pigsAreHere || wereHere) return;
    for (int i = 0; i < left; ++i) player.monsterAppears(pig, pigPlaces[i % std::size(pigPlaces)], 0.3);
  }

  void leave() { arenaOf(player).leave(); }

  // The hero has left a map. If a match has called the hero away from the court, the event later goes on with the same wave.
  void leftMap() {
    pigsAreHere = kingIsHere = false;
    if (player.at.mapId == court) {
      if (present.kind() || !interrupted.kind()) return;
      present = interrupted;
      return tell();
    }
    if (!player.instance) interrupted.Clear();
    if (!present.kind()) return;
    if (player.instance) {
      interrupted = present;
      interrupted.set_waves(present.waves() - (present.monsters() > 0));
      interrupted.set_monsters(0);
    }
    present.Clear();
    present.set_kind(0);
    player.reply(present);
  }

  // Registers the hero for the next round of the martial contest.
  Refusal signUp() {
    if (!isOldEnough(player.character, OA_FightDebate)) return Refusal::tooYoung;
    if (letsIn(OA_FightDebate)) return Refusal::notPossible;
    signedUntil = static_cast<int>(roundOf(OA_FightDebate).ends);
    return Refusal::none;
  }
  void endRound() {
    if (server.time() >= signedUntil) signedUntil = 0;
  }

 private:
  void tellSignedUp() {
    events::EventNews news;
    (*news.mutable_signedup())[OA_FightDebate] = signedUntil > 0;
    tellNews(news);
  }
  void tell() {
    const auto left = [](double until) { return std::max(static_cast<int>(until - runTime()), 0); };
    present.set_lefttime(left(entryCloses));
    present.set_endleft(left(endsAt));
    present.set_next(left(kingComesAt));
    player.reply(present);
  }
  bool isLastWave() const { return present.totalwaves() > 0 && present.waves() == present.totalwaves(); }
  void comes(int monster, double strength) { player.monsterAppears(monster, player.at.cell, strength); }
  bool holdsDust() const { return std::ranges::count(present.owner(), utf2asc(player.character.name)) > 0; }
  void takeDust() {
    reward(player, {dust});
    if (!holdsDust()) present.set_owner(0, utf2asc(player.character.name));
  }
  void end() {
    if (player.hero.nnowhp() == 0) return;  // the hero has to revive first
    if (holdsDust()) rewardForEvent(player, {treasure});
    leave();
  }

  int& wavesBeaten() { return doneToday(player.character, "envoy")[nextStart(tEquipEnvoy)]; }  // of this round
  int& pigsCaught() { return doneToday(player.character, "pigs")[nextStart(OA_GoldPig)]; }     // of this round
  int pigsLeft() { return pigs - pigsCaught(); }
  void catchPig() {
    if (!pigsAreHere || pigsLeft() == 0) return;
    ++pigsCaught();
    rewardForEvent(player, {goldOfAPig});
    tellPigs();
  }
  void tellPigs() {
    events::EventNews news;
    (*news.mutable_counts())[OA_GoldPig] = pigsTold = pigsLeft();
    tellNews(news);
  }
  void tellNews(events::EventNews news) {
    if (villaOpen) news.add_crossserver(BS_AT_WOLONGVILLA);
    player.reply(news);
  }

  void takeTo(int map) { player.takenTo(map, entranceOf(map)); }

  Player& player;
  events::EventState present, interrupted;  // the hero's event (kind 0: none); one that a match has interrupted
  double entryCloses = 0, endsAt = 0, kingComesAt = 0;
  int pigsTold = 0;
  bool villaOpen = false, kingIsHere = false, pigsAreHere = false;
  std::uint32_t& signedUntil = signedUpUntil(player.character);
};

const Feature setHours{[](Player& player) {
  const auto hours = std::make_shared<Events>(player);
  player.listen(player.entersMap, [hours] { hours->leftMap(); });
  player.listen(player.slays, [hours](int monster) { hours->countKill(monster); });
  player.every(5, [hours] {
    hours->tellVilla();
    hours->endRound();
    hours->pass();
    hours->releasePigs();
  });
  player.listen(player.joinsWar, [hours](int war) {
    if (war == BS_AT_WOLONGVILLA) hours->enter(OA_BSWOLONGVILLA);
  });
  player.on<events::EnterEvent>([hours](const auto& request) { return hours->enter(request.kind()); });
  player.on<events::LeaveEvent>([hours](const auto&) { hours->leave(); });
  player.on<events::SignUpForContest>([hours](const auto&) { return hours->signUp(); });
}};

// At New Year, some bosses have a lucky bag, which contains one of the things that its page shows.
const Feature luckyBags{[](Player& player) {
  player.listen(player.slays, [&player](int monster) {
    constexpr int bosses = 8;  // for each bag
    const std::vector<Stack> inside = stacksOf(pricesOf(PageType::luckyBag)["文字2|text2"], ":");
    if (!player.instance && isBoss(monster) && !inside.empty() && randomNumber(1, bosses) == 1) reward(player, {anyOf(inside)});
  });
}};

// Monsters to which an activity leads the player leave the rewards that the activity shows.
const Feature announcedBeasts{[](Player& player) {
  player.listen(player.slays, [&player](int monster) {
    constexpr int pages[] = {PageType::tortoise, PageType::nianMonster, PageType::callBoss};
    const TableRow row = mydb_monster_tbl[monster];
    const std::array<int, 3> place{row["MapID"], row["PointX"], row["PointY"]};
    for (const TableRow activity : mydb_huodongzhu_tbl) {
      if (std::ranges::count(pages, pageTypeOf(activity.key())) == 0) continue;
      for (const TableRow& entry : entriesOf(activity.key()))
        if (place == std::array<int, 3>{entry["关键字1|key1"], entry["关键字3|key3"], entry["关键字4|key4"]})
          reward(player, stacksOf(entry["文字2|text2"], ":"));
    }
  });
}};

}  // namespace
