// Contests between players: the arena of the home server, and those of several servers.
#pragma once
#include <array>
#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "base/event.h"
#include "base/per_login.h"
#include "base/request_end.h"
#include "base/tables.h"
#include "state/per_sign_in.h"
#include "world/path.h"

// --- The arenas of several servers: one against one, and three against three. Both share their attempts, points and ladder.

inline const Table mydb_kuafujingji_tbl{"kuafujingji"};  // the ladder: a row for each star of each tier
inline const TableIndex kuafujingji_table_index{mydb_kuafujingji_tbl, {"段位编号"}};

// The column of the ladder that names the prizes of a bout.
constexpr const char* boutPrizes(bool won, bool doubled) {
  if (won) return doubled ? "获胜双倍奖励" : "获胜奖励";
  return doubled ? "失败双倍奖励" : "失败奖励";
}

struct OneVOneRecord {
  int nIndex = 1;                 // the hero's row of the ladder
  int nRank = 0;                  // his points
  std::optional<int> lastRank;    // points before his last bout
  int nTopIndex = 1;              // the highest row that he has ever reached
  int nLastIndex = 0;             // his row at the end of the last season
  bool bPrize = false;            // the reward for that row waits for him
  int nTimes = 0, nBuyTimes = 0;  // attempts left, and bought today
  int nVictory = 0;               // wins in a row
  bool bDayWin = false;           // today's first bout still brings its reward
  int nMultiCount = 0;            // bouts left that bring twice the honour
};
inline PerLogin<OneVOneRecord> OneVOneInfo;

enum MatchType { notMatching = -1, soloMatch = 1, threesMatch = 2, teamMatch = 3 };
struct ThreeVersusRecord {
  // The present searches for opponents, with the run time at which each began. For three against three, the hero searches alone
  // or with his team.
  std::map<MatchType, double> searches;
  MatchType currMatchType() const;  // the search that began last

  // The hero's team of three; its leader stands first.
  struct Member {
    std::string name;
    int job = 0, sex = 0;
    std::int64_t power = 0;
    int index = 1;  // row of the ladder
  };
  std::vector<Member> members;
  bool isWanted = false;              // the player waits to see the team, and hasn't turned to anything else
  std::vector<std::string> requests;  // players who ask the hero for a place in his team
  bool isInTeam() const { return !members.empty(); }
  bool isleader() const;

  struct Invitation {
    std::string leadername;
    int teamid = 0;
  };
  std::vector<Invitation> allInviteTeams;  // the oldest first

  // The canyon in which teams of three fight:
  std::vector<MapCell> runes;  // the cells where they lie
  std::string process;         // how the fight stands
};
inline PerLogin<ThreeVersusRecord> ThreeVersusInfo;
struct OpponentsWanted {
  std::array<bool, 2> robots{true, true};  // opponents without a player are welcome: one against one, three against three
};
inline PerSignIn<OpponentsWanted> opponentsWanted;

inline Event<> contestsChanged;      // anything above
inline Event<> threeVersusTeamTold;  // the team that the player waits to see

// Days until the arenas open, since they stay closed on a new server; 0: they are open. The server's days begin half a minute
// early here.
int daysUntilContests();
bool contestTakesPlaceToday(int kind);  // OA_OneVOne or OA_ThreeVersus
bool contestIsOpen(int kind);           // now

void seekOpponents(MatchType);
void stopSeeking(MatchType);  // the answer ends the search
void endSearch(MatchType);    // ends it without asking the server

enum TeamOperation { TVOT_CEATE = 1, TVOT_JOIN, TVOT_LEAVE, TVOT_INVITE, TVOT_ADMIT, TVOT_REFUSE };
Sent send_msg_2_223(TeamOperation, int teamId = 0, std::string_view name = {});  // TVOT_CEATE also asks for an existing team

struct RankedFighter {
  std::string name;
  int job = 0, vertimes = 0, index = 0;  // class, bouts of this season, row of the ladder
};
void askForSeasonRanking();
inline Event<std::vector<RankedFighter>> seasonRankingTold;

void claimSeasonReward();
void buyAttempts(int count);

// A bout raises matchFound, then boutChanged on its map, and finally boutOver.
struct BoutResult {
  bool won = false;
  std::vector<int> bonuses;  // reasons for extra points, 1 to 5 (proto/contests.proto)
  int oldIndex = 1;          // the hero's row of the ladder before the bout
  bool wasRobot = false;     // the opponent had no player
  bool doubled = false;      // it brings twice the honour
};
inline Event<> matchFound;
// When the present bout ends, by the server's clock; 0: not known yet. Empty: there is none.
inline PerLogin<std::optional<double>> presentBout;
inline Event<> boutChanged;
inline Event<BoutResult> boutOver;

void takeRune(MapCell);  // takes the rune on this cell, if there is one

// --- The arena of the home server

struct ArenaRecord {
  int leftTime = 0;  // challenges that are left today
  int rank = 0;
  struct Rival {
    int nowrank = 0;
    std::string name;
    std::int64_t fightscore = 0;
    int sex = 0, job = 0;
  };
  std::vector<Rival> rivals;
  static TableRow getTableIndex(int rank);  // the row of jinjichang for a rank; empty: there is none
};
inline PerLogin<ArenaRecord> ArenaInfo;
inline Event<> arenaChanged;
inline Event<bool, int, std::string> challenged;  // whether the hero has won, his new rank, and the rival's name

void askForArena(bool otherRivals = false);
Sent sendMsg_7_53(int rank, std::string_view name);  // challenges a rival
void SaveChallengeData(int rank, std::string name);  // keeps a challenge, which is sent once the hero has bought another attempt
void sendMsg_7_55();                                 // buys an attempt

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
inline Event<> seasonMatchLeft;  // the match is over, and nothing more happens on this server
inline const Table mydb_wushentan_tbl{"wushentan"};
