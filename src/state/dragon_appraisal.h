// The dragon appraisal, a draw. Besides prizes it brings luck, and further rewards for a number of appraisals.
#pragma once
#include <set>
#include <vector>

#include "base/event.h"
#include "base/per_login.h"
#include "base/tables.h"

inline const Table mydb_xunlongjianbao_tbl{"xunlongjianbao"};

struct HuntDragonInfo {
  int nPlayTime = 0, nLuck = 0, nTotalTime = 0;  // appraisals left, luck, appraisals made
  std::set<int> accumAward;                      // rows of xunlongjianbao whose reward for appraisals was given
};
inline PerLogin<HuntDragonInfo> g_HuntDragon_Info;
inline Event<> huntDragonChanged;
struct AppraisedPrize {
  int item = 0, count = 0;
  bool lucky = false;
};
inline Event<std::vector<AppraisedPrize>> appraised;
enum class Appraisal { once = 1, tenTimes };
void send_msg_2_203();           // asks for the state
void send_msg_2_204(Appraisal);  // draws
