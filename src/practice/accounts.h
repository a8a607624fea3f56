// Who plays in the practice world. Kept from one start of the client to the next.
#pragma once
#include <cstdint>
#include <map>
#include <string>

// Features add what they keep of a character.
struct PracticeCharacter {
  std::int64_t id = 0;
  std::string name;
  int sex = 0, job = 0;
};

struct PracticeAccount {
  std::string token;                            // of the first login; the only one that is good
  std::map<int, PracticeCharacter> characters;  // by server
};

std::map<std::string, PracticeAccount>& practiceAccounts();
void saveAccounts();  // where anything has changed

inline constexpr char practiceHost[] = "practice";  // the address of all its game servers
