// The Jialan temple: its bosses leave tokens, which can be exchanged for as long as the event runs.
#pragma once
#include "base/event.h"
#include "base/per_login.h"
#include "engine/timer.h"

struct JialanRecord {
  bool inside = false;
  int tokenNum = 0;
  int bossBornTime = 0;  // at `toldAt`, seconds until more bosses appear; 0: all have appeared
  int lefttime = 0;
  int leftBoss = 0;
  double toldAt = runTime();
};
inline PerLogin<JialanRecord> jialan;
inline Event<> jialanChanged;

enum class TokenExchange { single = 0, twice = 1 };
void send_msg_31_41(TokenExchange);  // exchanges tokens
