// Draws among the activities.
#pragma once
#include <array>
#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "base/event.h"
#include "base/per_login.h"
#include "base/tables.h"

// --- For elite tokens, and for ingots spent
inline const Table mydb_jingyinggold_tbl{"jingyinggold"}, mydb_costtreasure_tbl{"costtreasure"};  // their prizes

struct EliteBounty {
  int curTokenNum = -1, dayDrawTimes = -1;  // -1: not told yet
};
inline PerLogin<EliteBounty> eliteBounty;
inline Event<> eliteBountyChanged;
inline Event<int> eliteDrawn;  // the prize's row, 0 none
void send_msg_28_136();        // draws

struct SpendWheel {
  std::int64_t nCostYB = 0;  // ingots spent
  int nTimes = 0;            // how often it has turned
  struct Win {
    int item = 0;
    std::int64_t time = 0;
    std::string name;  // as shown
  };
  std::vector<Win> log;
};
inline PerLogin<SpendWheel> spendWheel;
inline Event<> spendWheelChanged;
inline Event<int> spendWheelTurned;  // the item won, 0: refused
void send_msg_20_116();              // how often can it turn?
void send_msg_20_118();              // turns it

// --- King's breakthrough: eight stages to climb, and a reward that every try draws anew
inline const Table mydb_passthroughlist_tbl{"passthroughlist"}, mydb_passthrougevent_tbl{"passthrougevent"};

struct KingBreakRecord {
  int nTicktNum = 0;   // warrior hearts
  int nAwardTime = 0;  // claims left
  int nLevel = 0;      // the stage, from 1; 0: not told yet
  int nExp = 0;        // towards the next one
  int nItemIndex = 0;  // the reward drawn, from 1; 0 none
  bool nCanGet = false;
  int nScore = 0;

  bool waits() const { return nTicktNum > 0 && nAwardTime > 0; }
};
inline PerLogin<KingBreakRecord> kingBreak;
inline Event<> kingBreakChanged;

enum class Tries { one = 1, ten };
struct KingBreakTry {
  int event = 0;  // row of passthrougevent
  bool succeeded = false;
  Tries kind = Tries::one;
};
inline Event<KingBreakTry> kingBreakTried;
void send_msg_2_199();  // how far is he?
void send_msg_2_200(Tries);
void send_msg_2_201();  // claims the reward, and the climb begins anew

// --- Lucky star: eight cards with a prize under each
inline const Table mydb_luckstartimes_tbl{"luckstartimes"};  // rewards for turning many

struct LuckyStarRecord {
  struct Card {
    int itemid = 0, count = 0;
    bool turned = false;
    bool operator==(const Card&) const = default;
  };
  using Deal = std::array<Card, 8>;
  Deal info;
  int totaltimes = 0, lefttimes = 0;  // cards turned, and how many can be
  int gettimes = 0;                   // rewards had for them
  bool bUp = false;                   // he takes part in tonight's draw

  TableRow nextReward() const { return mydb_luckstartimes_tbl[gettimes + 1]; }
};
inline PerLogin<LuckyStarRecord> luckyStar;
inline Event<> luckyStarTold;
inline Event<int> luckyCardTurned;  // its place, from 0
void send_msg_2_159();              // how do the cards lie?
void send_msg_2_158(int card);      // turns the one at this place, from 0
void send_msg_2_160();              // claims the next reward for many

// --- The wishing tree
struct WonItem {
  int itemid = 0, itemcount = 0;
};
struct WishingTree {
  int nTimes = 0;  // prayers left
  int nPoint = 0;  // growth
  int nLev = 0;    // from 1; 0: not told yet
};
struct Prayed {
  std::vector<WonItem> BaseItem, LuckyItem, LevelItem;
  bool bTen = false;
};
inline PerLogin<WishingTree> wishingTree;
inline Event<> wishingTreeChanged;
inline Event<Prayed> prayed;
void send_msg_2_181();  // how does it stand?
void send_msg_2_182(bool ten);

// --- Golden eggs, one to be smashed in each tier
inline const Table mydb_egg_tbl{"egg"};

struct GoldenEggs {
  struct Tier {
    int smashed = 0;  // the egg's place, from 1; 0 none
    WonItem prize;
  };
  std::map<int, Tier> tiers;
  int current = 0;  // the tier whose eggs can be smashed; 0: not told yet
};
inline PerLogin<GoldenEggs> goldenEggs;
inline Event<> goldenEggsTold;
inline Event<WonItem> eggSmashed;
void send_msg_2_124(int tier, int place);  // smashes an egg, from 0
void send_msg_2_126(int tier);             // claims its prize, and gives up all others
