// Events that take place at fixed hours.
#pragma once
#include <cstdint>
#include <map>
#include <optional>
#include <vector>

#include "base/event.h"
#include "base/per_login.h"
#include "base/tables.h"
#include "engine/timer.h"

// Rows of the table `huodong`, which also holds the daily dungeons.
enum ActivityCategory {
  OA_WorldBoss = 2,
  kArBattle = 3,
  kInvalidBeg = 4,  // the royal-city siege
  tEquipEnvoy = 5,
  OA_GoldPig = 6,
  OA_NeiGong = 10,
  OA_DouHun,
  OA_Exp,
  OA_GoldFB,
  OA_WingIns,
  OA_GEM,
  OA_COMPANY,
  OA_InsKillSerial,
  OA_EXPDouble = 20,
  OA_FightDebate,
  OA_MineFight,
  OA_GenuineAndShamBoss,
  OA_TombTreasure,
  OA_SPRINGRACE,
  OA_JiaLanShenDian,
  OA_BSCITYSIEGE,
  OA_NightWar,
  OA_BSWOLONGVILLA,
  OA_DrunkDreamLand4,
  OA_ClanBoss,
  OA_KillingFields = 33,
  OA_Contests = 36,  // the contests of several servers, one against one and three against three
  OA_OneVOne = 41,
  OA_ThreeVersus,
  OA_SPRINGMINE = 44,
  OA_WUXUMIJING = 46,  // a season of the disordered realm
  OA_WANMOPALACE,      // the demon hall
};
inline const Table mydb_huodong_tbl{"huodong"};

// Events of several servers. The server says when they are open.
enum BSActivityType {
  BS_AT_NIGHTWAR = 1,
  BS_AT_MINEWAR,
  BS_AT_DRAGONRIDGE,
  BS_AT_CONTEST,
  BS_AT_JIALAN,
  BS_AT_WOLONGVILLA,
  BS_AT_DRUNKDREAMLAND = 8
};

struct EventCalendar {
  struct Entry {
    int _EnterTime = 0;        // 1: the hero has signed up for the next round
    std::optional<int> count;  // golden pigs that are left to catch; empty: not told
  };
  std::map<int, Entry> entries;  // by kind
  std::vector<int> crossServer;
  const Entry& operator[](int kind) const;

  static bool activityIsActive(const TableRow& event);  // whether it is open now
  static bool takesPlaceToday(const TableRow& event);
  static bool isInSeason(const TableRow& event);  // whether today is between its dates, whatever the weekday and hour
  // The events that the HUD announces. -1: none.
  int nowActivity() const;
  static int nextActivity();
  bool IsOpenwolongVillaActivity() const;
};
inline PerLogin<EventCalendar> ActivityState;
inline Event<> eventsChanged;

// A period in which an event is open, in seconds after the last midnight. It can begin before that, and end after the next
// midnight.
struct Opening {
  int start = 0, end = 0;
};
// When the next royal-city siege begins, in seconds since 1970; -1: it is on; empty: by the table.
using SiegeTime = std::optional<std::int64_t>;
SiegeTime toldSiege();  // as the server has told it; the practice world asks practice/rounds.h instead
std::optional<Opening> presentOpening(int kind, SiegeTime = toldSiege());
std::optional<Opening> nextOpening(int kind, SiegeTime = toldSiege());  // the next one to begin, within a week
std::string startOf(const Opening&);                                    // "20:00"
std::string endOf(const Opening&);                                      // "24:00" at midnight

int secondsLeft(int kind);      // until the event closes; 0: it is closed
int openingLength(int kind);    // the length of the present opening, or of the last one, in seconds
int nextStart(int kind);        // in seconds after midnight
int daysUntil(int kind);        // until the next opening; 0: today, or open now
bool checkNextActicityIsGCZ();  // whether the HUD announces the royal-city siege, as the present event or the next

// The state of the event in which the hero takes part.
struct InsideEvent {
  int kind = 0;  // 0: none
  int waves = 0, totalwaves = 0, monsters = 0, totalmonsters = 0;
  double lefttime = 0;           // seconds until nobody is let in any more
  double next = 0, endleft = 0;  // seconds until the next king appears, and until the event ends
  std::vector<std::string> owner;
  double toldAt = runTime();
};
inline PerLogin<InsideEvent> insideEvent;  // as it was at `toldAt`; screens count the times down
inline Event<> insideEventChanged;
void leaveEvent();  // ends the hero's part in it without waiting for the server

void send_msg_21_1(int kind);     // takes part
void send_msg_21_7(int kind);     // leaves the event's map
void send_msg_21_16();            // signs up for the martial contest
void send_msg_21_17(bool enter);  // enters the round of the contest, or gives it up
void send_msg_21_27();            // goes to the start of the race
