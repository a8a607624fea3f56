// Contests between players: the arena of the home server, and those of several servers.
#pragma once
#include <array>
#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "base/event.h"
#include "base/path.h"
#include "base/per_login.h"
#include "base/request_end.h"
#include "base/tables.h"
#include "state/per_sign_in.h"

// --- The arenas of several servers, where one fights one and three fight three. They have attempts, points
// and a ladder in common.

inline const Table mydb_kuafujingji_tbl{"kuafujingji"};  // the ladder: a row for each star of each tier
inline const TableIndex kuafujingji_table_index{mydb_kuafujingji_tbl, {"段位编号"}};

struct OneVOneRecord {
  int nIndex = 1;                 // the hero's row of the ladder
  int nRank = 0;                  // his points
  std::optional<int> lastRank;    // before his last bout
  int nTopIndex = 1;              // the highest row that he has ever reached
  int nLastIndex = 0;             // his row at the end of the last season
  bool bPrize = false;            // whose reward waits for him
  int nTimes = 0, nBuyTimes = 0;  // attempts left, and bought today
  int nVictory = 0;               // wins in a row
  bool bDayWin = false;           // today's first bout still brings its reward
  int nMultiCount = 0;            // bouts left that bring twice the honour
};
inline PerLogin<OneVOneRecord> OneVOneInfo;

enum MatchType { notMatching = -1, soloMatch = 1, threesMatch = 2, teamMatch = 3 };
struct ThreeVersusRecord {
  // The searches for opponents, whether or not a screen shows them, and since when in run time: one against one, and
  // in threes either alone or with his team.
  std::map<MatchType, double> searches;
  MatchType currMatchType() const;  // the latest of them

  // The hero's team of three; its leader stands first.
  struct Member {
    std::string name;
    int job = 0, sex = 0;
    std::int64_t power = 0;
    int index = 1;  // row of the ladder
  };
  std::vector<Member> members;
  bool isWanted = false;  // the player has asked to see it, and looks at nothing else yet
  std::vector<std::string> requests;  // who asks the hero to let him in
  bool isInTeam() const { return !members.empty(); }
  bool isleader() const;

  struct Invitation {
    std::string leadername;
    int teamid = 0;
  };
  std::vector<Invitation> allInviteTeams;  // the oldest first

  // In the canyon where threes fight:
  std::vector<MapCell> runes;  // what lies there
  std::string process;         // how the fight stands
};
inline PerLogin<ThreeVersusRecord> ThreeVersusInfo;
struct OpponentsWanted {
  std::array<bool, 2> robots{true, true};  // those that no player leads will do: one against one, and in threes
};
inline PerSignIn<OpponentsWanted> opponentsWanted;

inline Event<> contestsChanged;      // anything above
inline Event<> threeVersusTeamTold;  // the player waits for it

// They open some days after the server has, which are counted half a minute early. 0: they are open.
int daysUntilContests();
bool contestTakesPlaceToday(int kind);  // OA_OneVOne or OA_ThreeVersus
bool contestIsOpen(int kind);           // now

void seekOpponents(MatchType);
void stopSeeking(MatchType);  // the answer ends the search
void endSearch(MatchType);    // at once, without one

enum TeamOperation { TVOT_CEATE = 1, TVOT_JOIN, TVOT_LEAVE, TVOT_INVITE, TVOT_ADMIT, TVOT_REFUSE };
Sent send_msg_2_223(TeamOperation, int teamId = 0,
                    std::string_view name = {});  // founding one that exists asks for it

struct RankedFighter {
  std::string name;
  int job = 0, vertimes = 0, index = 0;  // class, bouts of this season, row of the ladder
};
void askForSeasonRanking();
inline Event<std::vector<RankedFighter>> seasonRankingTold;

void claimSeasonReward();
void buyAttempts(int count);

// A bout: opponents are found, the hero stands before them, and it is over.
struct BoutResult {
  bool won = false;
  std::vector<int> bonuses;  // 1 to 5
  int oldIndex = 1;          // his row of the ladder before it
  bool wasRobot = false;
  bool doubled = false;  // it brings twice the honour
};
inline Event<> matchFound;
// The one that he is in: when it ends, by the server's clock; 0: not known yet.
inline PerLogin<std::optional<double>> presentBout;
inline Event<> boutChanged;
inline Event<BoutResult> boutOver;

void takeRune(MapCell);  // if one lies there

// --- The arena of the home server

struct ArenaRecord {
  int leftTime = 0;  // challenges
  int rank = 0;
  struct Rival {
    int nowrank = 0;
    std::string name;
    std::int64_t fightscore = 0;
    int sex = 0, job = 0;
  };
  std::vector<Rival> rivals;
  static TableRow getTableIndex(int rank);  // of the table jinjichang; none for a rank that it doesn't know
};
inline PerLogin<ArenaRecord> ArenaInfo;
inline Event<> arenaChanged;
inline Event<bool, int> challenged;  // the hero has won, and his rank now

void askForArena(bool otherRivals = false);
Sent sendMsg_7_53(int rank, std::string_view name);  // challenges him
void SaveChallengeData(int rank, std::string name);  // follows the purchase of a challenge by itself
void sendMsg_7_55();  // buys a challenge

// --- The season of teams of three, on a server of its own.
struct SeasonRecord {
  std::optional<int> nRaceType;  // its stage; matches are played in 3 to 7
  bool bInPlayer = false;        // the hero plays in this stage
  struct Team {
    std::string sLeaderAccount;
  };
  std::optional<Team> CurMyCropsInfo;
  std::optional<int> nIndex;  // row of the season table
};
inline PerLogin<SeasonRecord> Info_3v3;
inline Event<> seasonMatchLeft;  // nothing more happens on this server
inline const Table mydb_wushentan_tbl{"wushentan"};
