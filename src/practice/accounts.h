// The accounts of the practice world, with their characters. They are saved on this device.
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

// The guild of a practice character. Its other members are known by their ids (people.h).
struct PracticeGuild {
  struct Member {
    std::int64_t id = 0;
    int rank = 0;
    std::int64_t contribution = 0;
  };
  int id = -1;  // 0: the character has no guild; -1: guildOf() (guild.h) has yet to decide
  std::string name;
  int rank = 0;  // of the character
  std::int64_t funds = 0, gathered = 0;
  std::vector<Member> members;
  std::vector<std::int64_t> applicants;
  int comers = 0;  // how many people have ever wanted to join
};

// A character of the practice world, with all that its features save. A new field gets its default in all characters that were saved
// without it, so this should be what a beginner has.
struct PracticeCharacter {
  PracticeCharacter& operator=(const PracticeCharacter&) = delete;  // features hold references to these fields

  std::int64_t id = 0;
  std::string name;
  int sex = 0, job = 0;
  int level = 85, vip = 6;
  std::int64_t experience = 31'420'000;
  std::int64_t gold = 12'650'000, ingots = 88'888;
  std::map<std::int64_t, ItemRecord> items;
  bool newcomer = false;         // the first battle is still to come
  bool veteran = true;           // it began as if it had been played for weeks (fromBefore)
  int lastItem = 0;              // the number of items that it has ever had, from which their ids are made
  std::vector<ItemRecord> sold;  // items that can be bought back, the latest last
  PracticeGuild guild;
  std::int64_t contribution = 0, contributed = 0;   // for guilds: what is left to spend; all that the present guild has got
  std::map<int, std::int64_t> guildsAsked;          // when each guild answers the character's request to join, in server time
  std::vector<ItemRecord> guildStore;               // the warehouse of the guild
  std::vector<std::pair<std::int64_t, int>> stall;  // the ids of the items on sale, with their prices
  std::int64_t stallIncome = 1280;
  std::map<int, int> quests;          // the state of each quest that has been accepted
  std::map<int, int> hunted;          // how many monsters have been killed for each quest
  std::map<int, int> refined;         // levels by position
  std::map<int, int> enhanced;        // levels by position
  std::map<int, int> activityClaims;  // how often each reward has been claimed, by its row of huodongzi
  int pkValue = 860, pkMode = 0;
  int mount = 0;      // the one that the hero rides; 0: none
  int badges = 1280;  // recharge badges that are left
  int stamina = 120;
  int abyssFloors = 1, towerFloors = 12, towerTop = 16;  // cleared floors; `towerTop` is the most ever
  std::map<int, int> stages;                             // the highest cleared difficulty of each stage
  std::set<std::pair<int, int>> spiritRewards;           // the claimed ones, by sub-chapter and place
  std::map<int, int> slots{{1, 160}, {2, 40}};           // how many the bag (1) and the warehouse (2) have
  std::map<int, int> skills, skillSlots;                 // levels by id, ids by slot
  std::map<int, int> automatic;                          // by skill; 1: the hero casts it automatically
  int dragonVeins = 8;
  std::map<int, int> synthesised;              // how often, by product
  std::map<int, int> blessed, thundered;       // levels by position
  std::map<int, ItemRecord> inscribed;         // by the rows of the slots
  std::map<int, std::array<int, 3>> godSuits;  // row, level and experience, by their places
  // The amounts of other resources, by the items that stand for them.
  std::map<int, std::int64_t> resources{
      {GRT_SOUL, 6'480'000},         {GRT_MERIT, 86'000},          {GRT_ZHENQI, 940'000},           {GRT_NEIGONG, 1'260'000},
      {GRT_GEMRES, 320'000},         {GRT_LONGHUN, 52'000},        {items::smeltingEssence, 2'600}, {GRT_SUITEXP, 1'500},
      {GRT_INSCRIPTION, 12'600},     {GRT_SPEINSCRIPTION, 420},    {items::cardExperience, 2'400},  {GRT_PEAKEXP, 9'600},
      {GRT_WEAPONENERGY, 4'000},     {GRT_TALENTPOINT, 4},         {items::frostHorseSpirit, 24},   {items::redHorseSpirit, 90},
      {items::whiteTigerSpirit, 46}, {items::shieldFragment, 300}, {items::bloodFragment, 620},     {items::huntingPoints, 150}};
  std::map<std::string, std::map<int, int>>
      grown;  // all other numbers that features save, by the feature's name and its own keys
  bool tookDownloadReward = false;
  std::int64_t bead = 900'000;  // experience that hunting has gathered in the hero's bead
};

// Returns what a feature assumes to have happened before the character came to the practice world: the given value for a veteran,
// nothing for a character that began at level 1.
template <class Value>
Value fromBefore(const PracticeCharacter& character, const Value& ofAVeteran) {
  return character.veteran ? ofAVeteran : Value();
}

// Reads a number of `grown` as a moment, in seconds since 1970. Without a sign, 32 bits are enough until 2106.
inline std::uint32_t& asMoment(int& number) { return reinterpret_cast<std::uint32_t&>(number); }

struct PracticeAccount {
  std::map<int, PracticeCharacter> characters;  // by server
};

std::map<std::string, PracticeAccount>& practiceAccounts();
bool renewAccounts();                           // reads what other clients have saved; false while the file can't be read
bool isAccountTooNew(const std::string& name);  // a later version has saved it in a way that this one can't read
void saveAccounts();                            // saves the account that is played here, if anything has changed
void saveAccountsSoon();                        // saves after some seconds, so that many changes are written at once

// Begins to play an account. Only one client at a time can do so: the function returns false while another client plays it. That
// client learns from isAccountWanted() that it has to save and leave the account. It also returns false while another program keeps
// the saved accounts from being read.
bool takeAccount(const std::string& name);
bool isAccountWanted();
void leaveAccount();
const std::string& playedAccount();  // its name

inline constexpr char practiceHost[] = "practice";  // the address of all its game servers
