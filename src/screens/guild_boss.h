// The boss that a guild summons.
#pragma once

bool getClanBossIsOpen();
int getNowClanID();  // the guild whose boss there is now, 0 none

void Send_Msg_29_36();  // goes to fight it
