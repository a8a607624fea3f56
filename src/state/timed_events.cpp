#include "state/timed_events.h"

#include <algorithm>
#include <array>

#include "base/calendar.h"
#include "base/messages.h"
#include "base/roles.h"
#include "base/server_clock.h"
#include "base/text.h"
#include "proto/events.pb.h"
#include "state/sieges.h"

namespace {

constexpr int day = 24 * 60 * 60;

const On<events::EventNews> news{[](const events::EventNews& news) {
  for (const auto& [kind, round] : news.signedup()) ActivityState->entries[kind]._EnterTime = round;
  for (const auto& [kind, count] : news.counts()) ActivityState->entries[kind].count = count;
  ActivityState->crossServer.assign(news.crossserver().begin(), news.crossserver().end());
  eventsChanged();
}};

const On<events::EventState> state{[](const events::EventState& told) {
  *insideEvent = {told.kind(),         told.waves(),          told.totalwaves(),
                  told.monsters(),     told.totalmonsters(),  double(told.lefttime()),
                  double(told.next()), double(told.endleft())};
  for (const std::string& name : told.owner()) insideEvent->owner.push_back(asc2utf(name));
  insideEventChanged();
}};

int secondOfDay() { return static_cast<int>(server.ofDay()); }

// "1800/5400|72000/75600"; the last second belongs to it.
struct Opening {
  int start, end;
};
std::vector<Opening> openingsOf(const TableRow& event) {
  std::vector<Opening> openings;
  for (const Cell range : Split(event["活动时间|times"], "|")) {
    const Pieces ends = Split(range, "/");
    openings.push_back({ends[0], ends[1]});
  }
  std::ranges::sort(openings, {}, &Opening::start);
  return openings;
}

const Opening* openingAt(const std::vector<Opening>& openings, int second) {
  const auto found = std::ranges::find_if(
      openings, [&](const Opening& opening) { return opening.start <= second && second <= opening.end; });
  return found == openings.end() ? nullptr : &*found;
}

bool isSameDay(const std::tm& one, const std::tm& other) { return one.tm_year == other.tm_year && one.tm_yday == other.tm_yday; }

// The server tells which day the next siege has: the first one of a new server doesn't go by the table.
std::optional<bool> isSiegeDay(const std::tm& date) {
  if (!*royalCity) return {};
  const std::int64_t next = (*royalCity)->NextOpenTime;
  if (next > server.time()) return isSameDay(date, dateAt(next));
  const std::tm today = dateAt(server.time());
  return isSameDay(dateAt(next), today) && isSameDay(date, today) ? std::optional(true) : std::nullopt;
}

bool takesPlaceOn(const TableRow& event, const std::tm& date) {
  if (const auto told = event.key() == kInvalidBeg ? isSiegeDay(date) : std::nullopt) return *told;
  const Cell weekdays = event["周几开启|week"];
  const Pieces open = Split(weekdays, "|");
  if (!weekdays.empty() && std::ranges::find(open, date.tm_wday) == open.end()) return false;
  if (!event["活动开始日期"]) return true;
  std::array<int, 5> from = dateIn(event["活动开始日期"]);
  from[3] = from[4] = 0;  // the day counts, whatever hour stands behind it
  const std::array<int, 5> today{date.tm_year + 1900, date.tm_mon + 1, date.tm_mday};
  return from <= today && today <= dateIn(event["活动结束日期"]);
}

bool takesPlaceIn(const TableRow& event, int days) { return takesPlaceOn(event, dateAt(server.time() + days * day)); }

// Two openings are one event that goes on past midnight, unless rounds follow each other around the clock.
bool spansMidnight(const std::vector<Opening>& openings) {
  int open = 0;
  for (const Opening& opening : openings) open += opening.end - opening.start;
  return open < day && openingAt(openings, 0) && openingAt(openings, day);
}

// When it next begins on that day, so many from now, in seconds after midnight. What goes on from the day before doesn't begin.
std::optional<int> startIn(const TableRow& event, int days) {
  if (!takesPlaceIn(event, days)) return {};
  const std::vector<Opening> openings = openingsOf(event);
  const bool goesOn = spansMidnight(openings) && takesPlaceIn(event, days - 1);
  for (const Opening& opening : openings)
    if ((days > 0 || opening.start > secondOfDay()) && (opening.start > 0 || !goesOn)) return opening.start;
  return {};
}

// The one that it is in, in seconds after the last midnight: it may have begun before that, or end after the next.
std::optional<Opening> presentOpening(const TableRow& event) {
  const std::vector<Opening> openings = openingsOf(event);
  const Opening* now = openingAt(openings, secondOfDay());
  if (!now) return {};
  Opening whole = *now;
  if (!spansMidnight(openings)) return whole;
  if (now->end == day && takesPlaceIn(event, 1)) whole.end += openingAt(openings, 0)->end;
  if (now->start == 0 && takesPlaceIn(event, -1)) whole.start = openingAt(openings, day)->start - day;
  return whole;
}

bool isAnnounced(const TableRow& event) {
  constexpr int heldBack = 32, longEnough = 6 * day;  // on a young server
  if (event.key() == heldBack && server.time() - g_getServerOpenTime() <= longEnough) return false;
  return event["面板内排序"] <= 100;
}

}  // namespace

const EventCalendar::Entry& EventCalendar::operator[](int kind) const {
  static const Entry unknown;
  const auto entry = entries.find(kind);
  return entry == entries.end() ? unknown : entry->second;
}

bool EventCalendar::activityIsActive(const TableRow& event) {
  const bool siegeIsOn = event.key() == kInvalidBeg && *royalCity && (*royalCity)->NextOpenTime == -1;
  return (takesPlaceToday(event) || siegeIsOn) && openingAt(openingsOf(event), secondOfDay());
}

bool EventCalendar::takesPlaceToday(const TableRow& event) { return takesPlaceOn(event, dateAt(server.time())); }

int EventCalendar::nowActivity() const {
  for (const int open : crossServer) {
    if (open == BS_AT_MINEWAR) return OA_MineFight;
    if (open == BS_AT_JIALAN) return OA_JiaLanShenDian;
  }
  int runs = -1;  // where several do, those that the hero can join go first
  for (const TableRow event : mydb_huodong_tbl) {
    if (event.key() == OA_BSWOLONGVILLA || !isAnnounced(event) || !activityIsActive(event)) continue;  // it has its own icon
    if (PlayerPool.getHero()->dwLevel >= event["等级需求|needlv"]) return event.key();
    if (runs == -1) runs = event.key();
  }
  return runs;
}

int EventCalendar::nextActivity() {
  for (int days = 0; days <= 7; ++days) {
    int next = -1, first = day;
    for (const TableRow event : mydb_huodong_tbl)
      if (const int start = startIn(event, days).value_or(day); start < first && isAnnounced(event)) {
        first = start;
        next = event.key();
      }
    if (next != -1) return next;
  }
  return -1;
}

bool EventCalendar::IsOpenwolongVillaActivity() const {
  return std::ranges::find(crossServer, BS_AT_WOLONGVILLA) != crossServer.end();
}

int secondsLeft(int kind) {
  const TableRow event = mydb_huodong_tbl[kind];
  if (!EventCalendar::activityIsActive(event)) return 0;
  const std::optional<Opening> now = presentOpening(event);
  return now ? now->end - secondOfDay() : 0;
}

int openingLength(int kind) {
  const std::optional<Opening> now = presentOpening(mydb_huodong_tbl[kind]);
  return now ? now->end - now->start : 0;
}

int nextStart(int kind) {
  for (int days = 0; days <= 7; ++days)
    if (const std::optional<int> start = startIn(mydb_huodong_tbl[kind], days)) return *start;
  return 0;
}

int daysUntil(int kind) {
  const TableRow event = mydb_huodong_tbl[kind];
  const int second = secondOfDay();
  int days = 0;
  const auto isOver = [&](const Opening& opening) { return days == 0 && opening.end <= second; };
  while (days < 7 && (!takesPlaceIn(event, days) || std::ranges::all_of(openingsOf(event), isOver)))
    ++days;
  return days;
}

bool checkNextActicityIsGCZ() {
  return ActivityState->nowActivity() == kInvalidBeg || ActivityState->nextActivity() == kInvalidBeg;
}

void leaveEvent() {
  *insideEvent = {};
  insideEventChanged();
}

void send_msg_21_1(int kind) {
  events::EnterEvent enter;
  enter.set_kind(kind);
  send(enter);
}
void send_msg_21_7(int kind) {
  events::LeaveEvent leave;
  leave.set_kind(kind);
  send(leave);
}
void send_msg_21_16() { send(events::SignUpForContest()); }
void send_msg_21_17(bool enter) {
  events::PlayInContest play;
  play.set_enter(enter);
  send(play);
}
void send_msg_21_27() { send(events::GoToRace()); }
