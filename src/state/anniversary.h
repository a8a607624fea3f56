// Anniversary points: for time online, and from a wheel that turns ingots into them.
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
  int dayonlinemin = 0, dayscore = 0;            // today: minutes online, and points had for them
  std::int64_t totalscore = 0, historyscore = 0;  // to be used, and gathered in all
};
inline PerLogin<AnniversaryPointsRecord> anniversaryPoints;
inline Event<> anniversaryPointsChanged;
// Who sees on the exchange page that he has some is led to what they are for, until he has looked;
// at each visit.
enum class PointsHint { none, shines, seen };
inline PerLogin<PointsHint> pointsHint;
void queryPoints();
void exchangeOnlineTime();

struct LuckyCoronaStateRecord {
  std::int64_t charge = 0;  // ingots recharged since the event began
  int rolltime = 0;         // how often it has turned
  struct Turn {
    std::int64_t time = 0;
    std::string name;  // as shown
    double times = 1;
    std::int64_t points = 0;
  };
  std::vector<Turn> own, all;

  bool finished() const { return rolltime >= static_cast<int>(mydb_caiyuangunguncishu_tbl.size()); }
  TableRow next() const;  // of its turns; the last one when it is finished
};
inline PerLogin<LuckyCoronaStateRecord> pointsWheel;
inline Event<> pointsWheelChanged;
inline Event<int> pointsWheelTurned;  // the cell that it stops on, 1 to 8
void send_msg_28_119(std::int64_t ingots);  // turns the wheel

// Where a prize is to be sent.
Sent send_msg_2_202(const std::string& name, const std::string& phone, const std::string& contact, std::int64_t itemId);
