// Events of the practice world: one court serves them all, and nothing is at stake in it.
#include "state/timed_events.h"

#include "base/tables.h"
#include "base/text.h"
#include "practice/arena.h"
#include "practice/belongings.h"
#include "practice/player.h"
#include "practice/rounds.h"
#include "proto/events.pb.h"
#include "proto/logic.pb.h"
#include "state/entrances.h"

namespace {

constexpr int court = 2101;

class Events {
 public:
  explicit Events(Player& player) : player(player) {
    events::EventNews news;
    (*news.mutable_counts())[OA_GoldPig] = 12;
    player.reply(news);
    tellVilla();
    if (signedUntil) tellSignedUp();
  }

  // It is open to all servers at its hours.
  void tellVilla() {
    if (std::exchange(villaOpen, EventCalendar::activityIsActive(mydb_huodong_tbl[OA_BSWOLONGVILLA])) == villaOpen) return;
    events::EventNews news;
    if (villaOpen) news.add_crossserver(BS_AT_WOLONGVILLA);
    player.reply(news);
  }

  void enter(int kind) {
    present = kind;
    takeTo(court);
    events::EventState state;
    state.set_kind(kind);
    if (kind == tEquipEnvoy) {
      state.set_waves(3);
      state.set_totalwaves(10);
      state.set_monsters(7);
      state.set_totalmonsters(12);
      state.set_lefttime(1500);
    } else if (kind == OA_GenuineAndShamBoss) {
      state.set_next(95);
      state.set_endleft(1260);
      state.add_owner(utf2asc("沐晚晴"));
      state.add_owner(utf2asc("一剑霜寒"));
    }
    player.reply(state);
  }

  void leave() { arenaOf(player).leave(); }

  void leftMap() {
    if (!present || player.at.mapId == court) return;
    present = 0;
    events::EventState none;
    none.set_kind(0);
    player.reply(none);
  }

  // For the round that comes, or that is on.
  void signUp() {
    signedUntil = static_cast<int>(roundOf(OA_FightDebate).ends);
    tellSignedUp();
  }
  void endRound() {
    if (signedUntil && server.time() >= signedUntil) signedUntil = 0, tellSignedUp();
  }

 private:
  void tellSignedUp() {
    events::EventNews news;
    (*news.mutable_signedup())[OA_FightDebate] = signedUntil > 0;
    if (villaOpen) news.add_crossserver(BS_AT_WOLONGVILLA);
    player.reply(news);
  }
  void takeTo(int map) {
    const TableRow row = mydb_mapinfo_tbl[map];
    player.isTaken(map, {row["传送点坐标X|dwTransmitx"], row["传送点坐标Y|dwTransmity"]});
  }

  Player& player;
  int present = 0;
  bool villaOpen = false;
  int& signedUntil = player.character.grown["martial contest"][0];  // in seconds since 1970; 0: he isn't
};

const Feature setHours{[](Player& player) {
  const auto hours = std::make_shared<Events>(player);
  player.listen(player.entersMap, [hours] { hours->leftMap(); });
  player.every(5, [hours] {
    hours->tellVilla();
    hours->endRound();
  });
  player.listen(player.joinsWar, [hours](int war) {
    if (war == BS_AT_WOLONGVILLA) hours->enter(OA_BSWOLONGVILLA);
  });
  player.on<events::EnterEvent>([hours](const auto& request) { hours->enter(request.kind()); });
  player.on<events::LeaveEvent>([hours](const auto&) { hours->leave(); });
  player.on<events::SignUpForContest>([hours](const auto&) { hours->signUp(); });
}};

}  // namespace
