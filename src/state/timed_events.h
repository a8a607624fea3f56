// What takes place at set hours, and when.
#pragma once
#include <map>
#include <optional>
#include <vector>

#include "base/event.h"
#include "base/per_login.h"
#include "base/tables.h"
#include "engine/timer.h"

// Rows of the event table, which holds the daily dungeons as well.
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
  OA_Contests = 36,  // those of several servers: one against one, and in threes
  OA_OneVOne = 41,
  OA_ThreeVersus,
  OA_SPRINGMINE = 44,
  OA_WUXUMIJING = 46,  // a season of the disordered realm
  OA_WANMOPALACE,       // the demon hall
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
    int _EnterTime = 0;        // 1: the hero is signed up for the round that comes
    std::optional<int> count;  // how many are left to catch
  };
  std::map<int, Entry> entries;  // by kind
  std::vector<int> crossServer;
  const Entry& operator[](int kind) const;

  static bool activityIsActive(const TableRow& event);  // on this day, at this hour
  static bool takesPlaceToday(const TableRow& event);
  static bool isInSeason(const TableRow& event);  // by its dates alone, at any hour of any weekday
  // Events that the HUD tells of; -1: none.
  int nowActivity() const;
  static int nextActivity();
  bool IsOpenwolongVillaActivity() const;
};
inline PerLogin<EventCalendar> ActivityState;
inline Event<> eventsChanged;

// In seconds after the last midnight: one may have begun before it, or end after the next.
struct Opening {
  int start = 0, end = 0;
};
std::optional<Opening> presentOpening(int kind);
std::optional<Opening> nextOpening(int kind);  // the first that begins from now on, within a week
std::string startOf(const Opening&);           // "20:00"
std::string endOf(const Opening&);             // "24:00" at midnight

int secondsLeft(int kind);      // until its present opening ends; 0: it is closed
int openingLength(int kind);    // of the opening that it is in, or that was the last one
int nextStart(int kind);        // in seconds after midnight
int daysUntil(int kind);        // its next opening; 0: today
bool checkNextActicityIsGCZ();  // the royal-city siege runs, or is the next event that is announced

// How it stands in the event that the hero is in.
struct InsideEvent {
  int kind = 0;  // 0: in none
  int waves = 0, totalwaves = 0, monsters = 0, totalmonsters = 0;
  double lefttime = 0;           // seconds until nobody is let in any more
  double next = 0, endleft = 0;  // seconds until the next king appears, and until the event ends
  std::vector<std::string> owner;
  double toldAt = runTime();
};
inline PerLogin<InsideEvent> insideEvent;  // as it was told; times are counted down by those who show them
inline Event<> insideEventChanged;
void leaveEvent();  // he has, whatever the server tells

void send_msg_21_1(int kind);  // takes part
void send_msg_21_7(int kind);  // leaves its map
void send_msg_21_16();  // signs up for the martial contest
void send_msg_21_17(bool enter);  // goes to its round, or stays away
void send_msg_21_27();  // goes to the start of the race
