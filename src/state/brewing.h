// The hero's brewery, and the land of dreams that he reaches by drinking wine.
#pragma once
#include <cstdint>
#include <vector>

#include "base/event.h"
#include "base/per_login.h"
#include "base/request_end.h"
#include "state/growing.h"

struct BrewingRecord {
  int active = 0;  // 1: the hero has a brewery
};
inline PerLogin<BrewingRecord> MakeWineInfo;

extern const Growing brewing;                    // places 0 and 1: the wines, each of which gives a skill
constexpr int wineInUse = 10, breweryOpen = 11;  // further keys
enum eMakeWineOptType { EMWOT_SELECT = 1, EMWOT_UPGRADE, EMWOT_ACTIVE };
Sent send_msg_pbQueryMakeWineOpt(eMakeWineOptType, int wine = 0);

// The land of dreams has bosses on its floors, and the hero finds soul essence there.
enum DrunkDreamLandFloor { EDDLF_1, EDDLF_2, EDDLF_3, EDDLF_4 };  // the entrance, and three floors

struct SevenSoulRecord {
  bool bactived = false;
  int curwinemax = 0, curdrunkval = 0;
  std::vector<int> floordailygot;  // soul essence found today, by floor
  struct Bosses {
    int bossnum = 0;               // bosses that are there now
    std::int64_t refreshtime = 0;  // when the next one appears, by the server's clock; 0: none will
  };
  std::vector<Bosses> BossSingleInfo;  // of the first and the second floor
  Bosses here;                         // of the floor on which the hero is
};
inline PerLogin<SevenSoulRecord> SevenSoulInfo;
inline Event<> sevenSoulsChanged, dreamBossesChanged;

void activateSevenSouls();
Sent send_msg_stQueryDDLBossInfo();  // asks for the bosses of all floors
