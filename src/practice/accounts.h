// Who plays in the practice world. Kept from one start of the client to the next.
#pragma once
#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "state/items.h"

// Features add what they keep of a character.
struct PracticeCharacter {
  std::int64_t id = 0;
  std::string name;
  int sex = 0, job = 0;
  int level = 85;
  std::int64_t experience = 31'420'000;
  std::int64_t gold = 12'650'000, ingots = 88'888;
  std::map<std::int64_t, ItemRecord> items;
  int lastItem = 0;              // how many he has ever had
  std::vector<ItemRecord> sold;  // and may have back, the latest last
  std::map<int, int> quests;  // that he has taken, with their state
  std::map<int, int> hunted;  // monsters that he has killed for them
  std::map<int, int> refined;  // levels by position
  std::map<int, int> enhanced;  // likewise
  std::map<int, int> activityClaims;  // how often, by sub-entry
  int pkValue = 860;
  bool tookDownloadReward = false;
  std::int64_t bead = 900'000;  // experience that his hunts have gathered
};

struct PracticeAccount {
  std::string token;                            // of the first login; the only one that is good
  std::map<int, PracticeCharacter> characters;  // by server
};

std::map<std::string, PracticeAccount>& practiceAccounts();
void saveAccounts();  // where anything has changed

inline constexpr char practiceHost[] = "practice";  // the address of all its game servers
