// The bosses that a guild raises and summons.
#pragma once
#include "engine/ref.h"

NodeRef UI_GuildBoss();
NodeRef UI_GuildBossTips(int group, int level);  // asks whether to summon a boss at its price

bool getClanBossIsOpen();  // whether a summoned boss can be fought now
int getNowClanID();        // the guild that has summoned it; 0: none
