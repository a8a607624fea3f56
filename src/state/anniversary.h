// Anniversary points. Players get them for time online, and from a wheel for ingots.
#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "base/event.h"
#include "base/per_login.h"
#include "base/request_end.h"
#include "base/tables.h"

inline const Table mydb_caiyuangungun_tbl{"caiyuangungun"};            // the wheel's eight cells
inline const Table mydb_caiyuangunguncishu_tbl{"caiyuangunguncishu"};  // its turns

struct AnniversaryPointsRecord {
  int dayonlinemin = 0, dayscore = 0;             // today's minutes online, and the points for them
  std::int64_t totalscore = 0, historyscore = 0;  // points that can be spent, and all that were ever earned
};
inline PerLogin<AnniversaryPointsRecord> anniversaryPoints;
inline Event<> anniversaryPointsChanged;
// Whether the button "my points" of the anniversary's hub shines. It does so once a player with points has opened the exchange
// page, until he taps the button or opens the hub anew.
enum class PointsHint { none, shines, seen };
inline PerLogin<PointsHint> pointsHint;
void queryPoints();
void exchangeOnlineTime();

struct LuckyCoronaStateRecord {
  std::int64_t charge = 0;  // ingots recharged since the event began
  int rolltime = 0;         // how often the player has turned the wheel
  struct Turn {
    std::int64_t time = 0;
    std::string name;  // for display
    double times = 1;
    std::int64_t points = 0;
  };
  std::vector<Turn> own, all;

  bool finished() const { return rolltime >= static_cast<int>(mydb_caiyuangunguncishu_tbl.size()); }
  TableRow next() const;  // the row of the next turn; after the last turn, the last row
};
inline PerLogin<LuckyCoronaStateRecord> pointsWheel;
inline Event<> pointsWheelChanged;
inline Event<int> pointsWheelTurned;        // the cell on which the wheel stops, 1 to 8
void send_msg_28_119(std::int64_t ingots);  // turns the wheel

// Tells the operator the address to which a prize has to be sent.
Sent send_msg_2_202(const std::string& name, const std::string& phone, const std::string& contact, std::int64_t itemId);
