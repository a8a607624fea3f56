// The ways to a boss: the server takes the hero to its map, and he walks the rest; or all the way while it can't.
#pragma once

void goToBoss(int boss);
void goToDarkHall(int floor, int firstBoss);
void SendMsg_2_46(int target, int kind = 0);  // a boss or a floor; without a kind into the boss's sham room

bool isSwept(int personalBoss);             // in place of a fight
void send_msg_2_41(int monster, int mode);  // 1 fight, 2 sweep
