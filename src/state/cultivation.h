// The features in which the hero grows step by step, and what he asks the server for.
#pragma once
#include "base/request_end.h"
#include "state/growing.h"

extern const Growing innerPower;     // places: 0
extern const Growing meridians;      // 0, reached by attempts
extern const Growing reincarnation;  // 0
extern const Growing
    officialRank;                 // 0, from 0 on; 1: today's salary has been claimed; 2: merit earned in all
extern const Growing dragonSoul;  // 0; 1: exchanges made today; 2: gained by them in all
extern const Growing gems;        // position * gemSockets + socket
constexpr int gemPositions = 8, gemSockets = 4, coreSocket = 3;  // the core opens once the others have grown
int gemPositionOpens(int position);  // from this level of the hero on
extern const Growing stars;       // position
extern const Growing luck;  // 0 the hero's luck, 1 his ward; 2 and 3: the highest that each has ever been
extern const Growing holyPrayer;      // 0 to 2 the inner places, 3 the ring around them
extern const Growing battlePatterns;  // metal, wood, water, fire, earth; 5: yin and yang, which follows them

constexpr int salaryClaimed = 1, historyPoints = 2;
constexpr int exchangesToday = 1, exchangedInAll = 2;
constexpr int attemptMultiplier = 2;  // of the latest one at the meridians
constexpr int highestEver = 2;  // behind the place

inline const Table mydb_neigong_tbl{"neigong"}, mydb_jingmai_tbl{"jingmai"},
    mydb_zhuansheng_tbl{"zhuansheng"}, mydb_office_tbl{"office"}, mydb_longhun_tbl{"longhun"},
    mydb_gem_tbl{"gem"}, mydb_gemextattr_tbl{"gemextattr"}, mydb_gemstore_stone_tbl{"gemstore_stone"},
    mydb_shengxing_tbl{"shengxing"}, mydb_bless_tbl{"bless"}, mydb_shenqifu_tbl{"shenqifu"};

// The skills that the meridians bring to each class, and their levels once so many steps are done.
struct SkillLearnt {
  int id, level;
};
std::vector<SkillLearnt> skillsOfMeridians(int job, int steps);

void SendMsg_2_108();   // inner power
void SendMsg_19_16();   // an attempt at the meridians
void send_msg_2_116();  // reincarnation
void SendMsg_28_64();   // the next rank
void SendMsg_28_65();   // today's salary
void send_msg_2_166();  // the dragon soul's next level
void send_msg_2_168();  // exchanges a level, or experience, for dragon soul
void sendQueryGem(int position, int socket);
void send_msg_3_107(int position);  // a star
void send_msg_3_109(bool on);       // his weapon leaves an after-image
void sendHolyWish(int position);
void sendGlyphUpgrade(int type);            // 1 to 5
Sent send_msg_20_36(int level, int track);  // an attempt at luck (1) or ward (2)
