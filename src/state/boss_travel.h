// Ways to a boss. The server takes the hero to the boss's map, and he walks from there; if the server can't, he walks all the
// way.
#pragma once

void goToBoss(int boss);
void goToDarkHall(int floor, int firstBoss);
void SendMsg_2_46(int target, int kind = 0);  // target: a boss or a floor. Without `kind`, goes to the boss's sham room

bool isSwept(int personalBoss);             // whether the hero can sweep this boss instead of fighting it
void send_msg_2_41(int monster, int mode);  // 1 fights, 2 sweeps
