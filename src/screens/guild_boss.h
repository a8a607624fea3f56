// The bosses that a guild raises and calls.
#pragma once
#include "engine/ref.h"

NodeRef UI_GuildBoss();
NodeRef UI_GuildBossTips(int group, int level);  // what it costs to call one

bool getClanBossIsOpen();  // one can be fought now
int getNowClanID();        // the guild whose it is, 0 none
