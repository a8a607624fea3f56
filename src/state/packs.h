// Resource packs: optional art that the player can download from within the game. The download host lists and keeps them.
#pragma once
#include "base/event.h"
#include "base/per_login.h"
#include "base/tables.h"

inline const Table mydb_xiazai_tbl{"xiazai"};

enum PackKind { mapPacks, appearancePacks, effectPacks, packKinds };

void usePacks();  // those that are installed; finishes an installation that was interrupted

int kilobytesNeeded(PackKind);  // the size of all packs that aren't installed yet

bool RES_Init();  // whether the list of packs is there; the first call asks for it

// Downloads all missing packs of a kind, one after the other; another kind has to wait. This goes on while no screen shows it.
void downloadPacks(PackKind);
void downloadAllPacks();  // as one archive if the host has it, else kind by kind
enum class PackState { idle, waiting, loading };
PackState packState(PackKind);
int kilobytesAtStart(PackKind);  // the size when the download began; 0: not begun

inline PerLogin<bool> DOWNLOAD_REWARD_STATUS;  // whether the character has had the reward
void claimDownloadReward();

inline Event<> packsChanged;
inline Event<> packsFailed;  // a pack couldn't be downloaded, after several attempts
