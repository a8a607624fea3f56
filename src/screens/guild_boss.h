// The boss that a guild summons.
#pragma once

int getNowClanID();  // the guild whose boss there is now, 0 none
