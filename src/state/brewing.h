// The hero's brewery, and the dreams that his wine brings him.
#pragma once
#include <cstdint>
#include <vector>

#include "base/event.h"
#include "base/per_login.h"
#include "base/request_end.h"
#include "state/growing.h"

struct BrewingRecord {
  int active = 0;  // 1: he has one
};
inline PerLogin<BrewingRecord> MakeWineInfo;

extern const Growing brewing;  // wines 0 and 1; each gives him a skill
constexpr int wineInUse = 10, breweryOpen = 11;  // behind the places
enum eMakeWineOptType { EMWOT_SELECT = 1, EMWOT_UPGRADE, EMWOT_ACTIVE };
Sent send_msg_pbQueryMakeWineOpt(eMakeWineOptType, int wine = 0);

// Wine makes the hero dream: of a land with bosses on its floors, where he finds the essence of souls.
enum DrunkDreamLandFloor { EDDLF_1, EDDLF_2, EDDLF_3, EDDLF_4 };  // the entrance, and three floors

struct SevenSoulRecord {
  bool bactived = false;
  int curwinemax = 0, curdrunkval = 0;
  std::vector<int> floordailygot;  // essence found today, by floor
  struct Bosses {
    int bossnum = 0;               // that are there
    std::int64_t refreshtime = 0;  // when the next one comes, by the server's clock; 0: none will
  };
  std::vector<Bosses> BossSingleInfo;  // of the first and the second floor
  Bosses here;                         // of the floor that he is on
};
inline PerLogin<SevenSoulRecord> SevenSoulInfo;
inline Event<> sevenSoulsChanged, dreamBossesChanged;

void activateSevenSouls();
Sent send_msg_stQueryDDLBossInfo();  // asks for the bosses of all floors
