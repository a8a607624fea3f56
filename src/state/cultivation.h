// Features in which the hero grows (state/growing.h), and the requests that raise them.
#pragma once
#include "base/request_end.h"
#include "state/growing.h"

extern const Growing innerPower;     // place 0
extern const Growing meridians;      // place 0; a level takes several attempts
extern const Growing reincarnation;  // place 0
extern const Growing officialRank;   // place 0, with levels from 0 on. Keys 1: today's salary is claimed; 2: merit earned in all
extern const Growing dragonSoul;     // place 0. Keys 1: today's exchanges; 2: dragon soul gained by all exchanges
extern const Growing gems;           // places: position * gemSockets + socket
constexpr int gemPositions = 8, gemSockets = 4, coreSocket = 3;  // the core opens once the others have grown
int gemPositionOpens(int position);                              // the hero's level that opens a position
extern const Growing stars;                                      // places: equipment positions
extern const Growing luck;            // places 0: luck, 1: ward. Keys 2 and 3: the highest levels that they have ever had
extern const Growing holyPrayer;      // places 0 to 2: the inner ones, 3: the ring around them
extern const Growing battlePatterns;  // places 0 to 4: metal, wood, water, fire, earth; 5: yin and yang, which follows them

constexpr int salaryClaimed = 1, historyPoints = 2;
constexpr int exchangesToday = 1, exchangedInAll = 2;
constexpr int attemptMultiplier = 2;  // a key of the meridians: how often the latest attempt has counted
constexpr int highestEver = 2;        // a key of luck; add the place

inline const Table mydb_neigong_tbl{"neigong"}, mydb_jingmai_tbl{"jingmai"}, mydb_zhuansheng_tbl{"zhuansheng"},
    mydb_office_tbl{"office"}, mydb_longhun_tbl{"longhun"}, mydb_gem_tbl{"gem"}, mydb_gemextattr_tbl{"gemextattr"},
    mydb_gemstore_stone_tbl{"gemstore_stone"}, mydb_shengxing_tbl{"shengxing"}, mydb_bless_tbl{"bless"},
    mydb_shenqifu_tbl{"shenqifu"};

// The skills that the meridians bring to each class, and their levels once so many steps are done.
struct SkillLearnt {
  int id, level;
};
std::vector<SkillLearnt> skillsOfMeridians(int job, int steps);

void SendMsg_2_108();   // raises inner power
void SendMsg_19_16();   // makes an attempt at the next level of the meridians
void send_msg_2_116();  // reincarnates the hero
void SendMsg_28_64();   // promotes the hero to the next official rank
void SendMsg_28_65();   // claims today's salary
void send_msg_2_166();  // raises the dragon soul
void send_msg_2_168();  // exchanges a level, or experience, for dragon soul
void sendQueryGem(int position, int socket);
void send_msg_3_107(int position);  // adds a star to a position
void send_msg_3_109(bool on);       // switches the after-image of the hero's weapon
void sendHolyWish(int position);
void sendGlyphUpgrade(int type);            // raises a battle pattern, 1 to 5
Sent send_msg_20_36(int level, int track);  // an attempt at luck (1) or ward (2)
