#include "state/timed_events.h"

#include <algorithm>
#include <array>
#include <functional>

#include "base/calendar.h"
#include "base/messages.h"
#include "base/server_clock.h"
#include "base/text.h"
#include "proto/events.pb.h"
#include "state/sieges.h"
#include "world/roles.h"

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

// "1800/5400|72000/75600": seconds of the day, including the last one.
std::vector<Opening> openingsOf(const TableRow& event) {
  std::vector<Opening> openings;
  for (const Cell range : Split(event["活动时间|times"], "|"))
    if (const Pieces ends = Split(range, "/"); ends.size() == 2) openings.push_back({ends[0], ends[1]});
  std::ranges::sort(openings, {}, &Opening::start);
  return openings;
}

bool isSameDay(const std::tm& one, const std::tm& other) { return one.tm_year == other.tm_year && one.tm_yday == other.tm_yday; }

// Whether the royal-city siege takes place on a date; empty: only the table knows. The first siege of a new server doesn't follow
// the table.
std::optional<bool> isSiegeDay(const std::tm& date, SiegeTime next) {
  if (!next) return {};
  constexpr int now = -1;
  if (*next > server.time()) return isSameDay(date, dateAt(*next));
  const std::tm today = dateAt(server.time());
  return (*next == now || isSameDay(dateAt(*next), today)) && isSameDay(date, today) ? std::optional(true) : std::nullopt;
}

bool isInSeason(const TableRow& event, const std::tm& date) {
  if (!event["活动开始日期"]) return true;
  std::array<int, 5> from = dateIn(event["活动开始日期"]);
  from[3] = from[4] = 0;  // only the day counts, even if an hour is given
  const std::array<int, 5> today{date.tm_year + 1900, date.tm_mon + 1, date.tm_mday};
  return from <= today && today <= dateIn(event["活动结束日期"]);
}

bool takesPlaceOn(const TableRow& event, const std::tm& date, SiegeTime siege) {
  if (const auto told = event.key() == kInvalidBeg ? isSiegeDay(date, siege) : std::nullopt) return *told;
  const Cell weekdays = event["周几开启|week"];
  const Pieces open = Split(weekdays, "|");
  return (weekdays.empty() || std::ranges::find(open, date.tm_wday) != open.end()) && isInSeason(event, date);
}

bool takesPlaceIn(const TableRow& event, int days, SiegeTime siege) {
  return takesPlaceOn(event, dateAt(server.time() + days * day), siege);
}

// Whether the first and the last opening of a day belong together across midnight. They don't if rounds follow each other around
// the clock.
bool spansMidnight(const std::vector<Opening>& openings) {
  int open = 0;
  for (const Opening& opening : openings) open += opening.end - opening.start;
  return open < day && !openings.empty() && openings.front().start == 0 && openings.back().end == day;
}

// The openings on the day that is `days` from now. An opening across midnight includes its part on the day before or after.
std::vector<Opening> openingsIn(const TableRow& event, int days, SiegeTime siege) {
  if (!takesPlaceIn(event, days, siege)) return {};
  std::vector<Opening> openings = openingsOf(event);
  if (spansMidnight(openings)) {
    const Opening first = openings.front(), last = openings.back();
    if (takesPlaceIn(event, days - 1, siege)) openings.front().start = last.start - day;
    if (takesPlaceIn(event, days + 1, siege)) openings.back().end += first.end;
  }
  for (Opening& opening : openings) opening = {opening.start + days * day, opening.end + days * day};
  return openings;
}

std::optional<Opening> presentOpening(const TableRow& event, SiegeTime siege) {
  const int now = secondOfDay();
  std::optional<Opening> present;  // if one opening follows another at once, the later one
  for (const Opening& opening : openingsIn(event, 0, siege))
    if (opening.start <= now && now <= opening.end) present = opening;
  return present;
}

// The first opening that begins on the day that is `days` from now.
std::optional<Opening> openingIn(const TableRow& event, int days, SiegeTime siege) {
  for (const Opening& opening : openingsIn(event, days, siege))
    if (opening.start >= days * day && opening.start > secondOfDay()) return opening;
  return {};
}

// Prefers events that the hero's level allows.
int firstForHero(const std::vector<int>& events) {
  const int level = PlayerPool.getHero()->dwLevel;
  const auto found =
      std::ranges::find_if(events, [level](int event) { return level >= mydb_huodong_tbl[event]["等级需求|needlv"]; });
  return found != events.end() ? *found : events.empty() ? -1 : events.front();
}

bool isAnnounced(const TableRow& event) {
  constexpr int heldBack = 32, longEnough = 6 * day;  // an event that new servers don't announce, and for how long
  if (event.key() == heldBack && server.time() - g_getServerOpenTime() <= longEnough) return false;
  return event["面板内排序"] <= 100 && EventCalendar::isInSeason(event);
}

}  // namespace

const EventCalendar::Entry& EventCalendar::operator[](int kind) const {
  static const Entry unknown;
  const auto entry = entries.find(kind);
  return entry == entries.end() ? unknown : entry->second;
}

bool EventCalendar::activityIsActive(const TableRow& event) { return presentOpening(event, toldSiege()).has_value(); }

bool EventCalendar::takesPlaceToday(const TableRow& event) { return takesPlaceOn(event, dateAt(server.time()), toldSiege()); }

bool EventCalendar::isInSeason(const TableRow& event) { return ::isInSeason(event, dateAt(server.time())); }

int EventCalendar::nowActivity() const {
  std::vector<int> open;
  for (const int told : crossServer) {
    if (told == BS_AT_MINEWAR) open.push_back(OA_MineFight);
    if (told == BS_AT_JIALAN) open.push_back(OA_JiaLanShenDian);
  }
  for (const TableRow event : mydb_huodong_tbl)  // the villa has its own icon
    if (event.key() != OA_BSWOLONGVILLA && activityIsActive(event)) open.push_back(event.key());
  // Leaves out what the table keeps off the HUD, and the golden pigs if all are caught or the server hasn't told any.
  std::erase_if(open, [this](int kind) {
    return !isAnnounced(mydb_huodong_tbl[kind]) || (*this)[kind].count.value_or(kind != OA_GoldPig) == 0;
  });
  // The latest event comes first: the player has already seen the others, and some events only let heroes in for a short time.
  std::ranges::stable_sort(open, std::greater(), [](int kind) {
    const std::optional<Opening> hours = presentOpening(kind);
    return hours ? hours->start : day;  // only the server knows the hours
  });
  return firstForHero(open);
}

int EventCalendar::nextActivity() {
  std::vector<std::pair<int, int>> next;  // starts and events
  for (const TableRow event : mydb_huodong_tbl)
    if (const std::optional<Opening> opening = isAnnounced(event) ? nextOpening(event.key()) : std::nullopt)
      next.emplace_back(opening->start, event.key());
  std::ranges::stable_sort(next, {}, &std::pair<int, int>::first);
  std::vector<int> events;
  for (const auto& [start, event] : next) events.push_back(event);
  return firstForHero(events);
}

bool EventCalendar::IsOpenwolongVillaActivity() const {
  return std::ranges::find(crossServer, BS_AT_WOLONGVILLA) != crossServer.end();
}

SiegeTime toldSiege() { return *royalCity ? SiegeTime((*royalCity)->NextOpenTime) : SiegeTime(); }

std::optional<Opening> presentOpening(int kind, SiegeTime siege) { return presentOpening(mydb_huodong_tbl[kind], siege); }

std::optional<Opening> nextOpening(int kind, SiegeTime siege) {
  for (int days = 0; days <= 7; ++days)
    if (const std::optional<Opening> opening = openingIn(mydb_huodong_tbl[kind], days, siege)) return opening;
  return {};
}

std::string startOf(const Opening& opening) { return formatTime((opening.start + day) % day, "[hh]:[mm]"); }
std::string endOf(const Opening& opening) { return formatTime((opening.end - 1) % day + 1, "[hh]:[mm]"); }

int secondsLeft(int kind) {
  const std::optional<Opening> now = presentOpening(kind);
  return now ? now->end - secondOfDay() : 0;
}

int openingLength(int kind) {
  std::vector<Opening> openings = openingsIn(mydb_huodong_tbl[kind], 0, toldSiege());
  if (openings.empty()) openings = openingsOf(mydb_huodong_tbl[kind]);
  if (openings.empty()) return 0;
  const auto later = std::ranges::upper_bound(openings, secondOfDay(), {}, &Opening::start);
  const Opening& last = later == openings.begin() ? openings.back() : later[-1];
  return last.end - last.start;
}

int nextStart(int kind) {
  const std::optional<Opening> next = nextOpening(kind);
  return next ? next->start % day : 0;
}

int daysUntil(int kind) {
  if (secondsLeft(kind) > 0) return 0;
  const std::optional<Opening> next = nextOpening(kind);
  return next ? next->start / day : 7;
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
