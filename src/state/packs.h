// Optional art that the player can fetch once the game runs: packs of files, listed and kept by the download host.
#pragma once
#include "base/event.h"
#include "base/per_login.h"
#include "base/tables.h"

inline const Table mydb_xiazai_tbl{"xiazai"};

enum PackKind { mapPacks, appearancePacks, effectPacks, packKinds };

int kilobytesNeeded(PackKind);  // of what isn't there yet

bool RES_Init();  // whether the list of packs is there; the first call asks for it

// Fetches all that a kind lacks, one pack at a time; kinds wait for each other. It goes on while no screen shows it.
void downloadPacks(PackKind);
void downloadAllPacks();  // in one archive, where the host has it
enum class PackState { idle, waiting, loading, finished };
PackState packState(PackKind);
int kilobytesAtStart(PackKind);  // when its download began; 0 before

inline PerLogin<bool> DOWNLOAD_REWARD_STATUS;  // the character has taken the reward
void claimDownloadReward();

inline Event<> packsChanged;
inline Event<> packsFailed;  // tried again and again, a pack doesn't come
