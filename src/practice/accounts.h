// Who plays in the practice world. Kept from one start of the client to the next.
#pragma once
#include <array>
#include <cstdint>
#include <map>
#include <set>
#include <string>
#include <vector>

#include "state/items.h"
#include "state/known_items.h"
#include "state/resources.h"

// A guild as one who belongs to it knows it. The others go by their ids (people.h).
struct PracticeGuild {
  struct Member {
    std::int64_t id = 0;
    int rank = 0;
    std::int64_t contribution = 0;
  };
  int id = -1;  // 0: he has none; below: nobody has asked yet (guild.h)
  std::string name;
  int rank = 0;  // his own
  std::int64_t funds = 0, gathered = 0;
  std::vector<Member> members;
  std::vector<std::int64_t> applicants;
  int comers = 0;  // who have ever wanted to join
};

// Features add what they keep of a character.
struct PracticeCharacter {
  PracticeCharacter& operator=(const PracticeCharacter&) = delete;  // features hold on to their records in him

  std::int64_t id = 0;
  std::string name;
  int sex = 0, job = 0;
  int level = 85, vip = 6;
  std::int64_t experience = 31'420'000;
  std::int64_t gold = 12'650'000, ingots = 88'888;
  std::map<std::int64_t, ItemRecord> items;
  bool newcomer = false;         // his first battle is still to come
  bool veteran = true;           // he began as if he had played for weeks (fromBefore)
  int lastItem = 0;              // how many he has ever had
  std::vector<ItemRecord> sold;  // and may have back, the latest last
  PracticeGuild guild;
  std::int64_t contribution = 0, contributed = 0;  // to guilds: what he hasn't spent, and all that his own one had of him
  std::map<int, std::int64_t> guildsAsked;         // to take him in, and when they answer
  std::vector<ItemRecord> guildStore;              // what his guild shares
  std::map<std::int64_t, int> stall;  // prices of what he sells there
  std::int64_t stallIncome = 1280;
  std::map<int, int> quests;  // that he has taken, with their state
  std::map<int, int> hunted;  // monsters that he has killed for them
  std::map<int, int> refined;  // levels by position
  std::map<int, int> enhanced;  // likewise
  std::map<int, int> activityClaims;  // how often, by sub-entry
  int pkValue = 860, pkMode = 0;
  int mount = 0;       // that he rides
  int badges = 1280;  // for recharging, that he hasn't spent
  int stamina = 120;
  int abyssFloors = 1, towerFloors = 12, towerTop = 16;  // that he has cleared; the most ever
  std::map<int, int> stages;                     // difficulties that he has cleared, by stage
  std::set<std::pair<int, int>> spiritRewards;  // that he has claimed, by sub-chapter and place
  std::map<int, int> slots{{1, 160}, {2, 40}};  // of his bag and his warehouse
  std::map<int, int> skills, skillSlots;        // levels by id, ids by slot
  std::map<int, int> automatic;                 // 1: he casts the skill by himself
  int dragonVeins = 8;
  std::map<int, int> synthesised;  // how often, by product
  std::map<int, int> blessed, thundered;        // levels by position
  std::map<int, ItemRecord> inscribed;          // by the rows of the slots
  std::map<int, std::array<int, 3>> godSuits;   // row, level and experience, by their places
  // What he holds of other resources, by the item that stands for each.
  std::map<int, std::int64_t> resources{
      {GRT_SOUL, 6'480'000},         {GRT_MERIT, 86'000},          {GRT_ZHENQI, 940'000},           {GRT_NEIGONG, 1'260'000},
      {GRT_GEMRES, 320'000},         {GRT_LONGHUN, 52'000},        {items::smeltingEssence, 2'600}, {GRT_SUITEXP, 1'500},
      {GRT_INSCRIPTION, 12'600},     {GRT_SPEINSCRIPTION, 420},    {items::cardExperience, 2'400},  {GRT_PEAKEXP, 9'600},
      {GRT_WEAPONENERGY, 96'000},    {GRT_TALENTPOINT, 4},         {items::greyHorseSpirit, 24},    {items::redHorseSpirit, 90},
      {items::whiteTigerSpirit, 46}, {items::shieldFragment, 300}, {items::bloodFragment, 620},     {items::huntingPoints, 150}};
  std::map<std::string, std::map<int, int>>
      grown;  // levels of all else that grows: by feature, and its own places
  bool tookDownloadReward = false;
  std::int64_t bead = 900'000;  // experience that his hunts have gathered
};

// What a feature finds of the time before he came here: nothing, if he has begun at level 1.
template <class Value>
Value fromBefore(const PracticeCharacter& character, const Value& ofAVeteran) {
  return character.veteran ? ofAVeteran : Value();
}

struct PracticeAccount {
  std::string token;                            // of the first login; the only one that is good
  std::map<int, PracticeCharacter> characters;  // by server
};

std::map<std::string, PracticeAccount>& practiceAccounts();
void renewAccounts();     // as other clients on this device have left them
void saveAccounts();      // where anything has changed of the one that is played here
void saveAccountsSoon();  // once for all that some seconds of play change; at the latest when the player leaves

// One client at a time plays an account. False while another one does; that one then hears that the account is wanted, keeps what
// has happened there, and leaves it.
bool takeAccount(const std::string& name);
bool isAccountWanted();
void leaveAccount();

inline constexpr char practiceHost[] = "practice";  // the address of all its game servers
