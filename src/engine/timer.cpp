#include "engine/timer.h"

#include <algorithm>
#include <chrono>
#include <memory>
#include <optional>
#include <vector>

#include "engine/pause.h"

namespace {

struct Entry {
  std::uint64_t id;
  double interval;
  int runsLeft;
  std::function<bool(float)> run;
  double waited = 0;
  bool ended = false;
};

// Sorted by id. Timers are appended at the end and removed between frames, so that a function can start and stop any timer, its
// own included. Never destroyed, since static timers may be destroyed later when the client ends.
auto& entries = *new std::vector<std::shared_ptr<Entry>>;
std::uint64_t lastId = 0;
double now = 0;
std::optional<double> testStart;

Entry* entryOf(std::uint64_t id) {
  const auto found = std::lower_bound(entries.begin(), entries.end(), id,
                                      [](const auto& entry, std::uint64_t wanted) { return entry->id < wanted; });
  return found != entries.end() && (*found)->id == id && !(*found)->ended ? found->get() : nullptr;
}

// Destroying a timer's function may stop other timers. So that happens only after the list has been updated.
void removeEnded() {
  for (;;) {
    const auto ended = std::stable_partition(entries.begin(), entries.end(), [](const auto& entry) { return !entry->ended; });
    if (ended == entries.end()) return;
    const std::vector gone(std::make_move_iterator(ended), std::make_move_iterator(entries.end()));
    entries.erase(ended, entries.end());
  }
}

}  // namespace

void Timer::stop() {
  if (Entry* entry = entryOf(std::exchange(id, 0))) entry->ended = true;
}

bool Timer::running() const { return entryOf(id) != nullptr; }

Timer startTimer(double interval, int runs, std::function<bool(float)> run) {
  entries.push_back(std::make_shared<Entry>(Entry{++lastId, interval, runs, std::move(run)}));
  Timer timer;
  timer.id = lastId;
  return timer;
}

void advanceTimers(float seconds) {
  removeEnded();  // their functions may own timers that would be due now
  now += seconds;
  const std::size_t started = entries.size();  // a timer started in this frame begins with the next one
  for (std::size_t i = 0; i < started; ++i) {
    const std::shared_ptr<Entry> entry = entries[i];
    if (entry->ended) continue;
    entry->waited += seconds;
    // The small tolerance keeps rounding errors from delaying a timer by a frame.
    if (entry->waited + 1e-5 < entry->interval) continue;
    const float elapsed = static_cast<float>(entry->waited);
    entry->waited = entry->interval > seconds ? std::max(0.0, entry->waited - entry->interval) : 0;
    const bool last = entry->runsLeft != endless && --entry->runsLeft == 0;
    if (!entry->run(elapsed) || last) entry->ended = true;
  }
  removeEnded();
}

double runTime() { return now; }
void skipTime(double seconds) { now += seconds; }

double systemTime() {
  if (testStart) return *testStart + now;
  return std::chrono::duration<double>(std::chrono::system_clock::now().time_since_epoch()).count();
}

void useTestClock(double start) { testStart = start - now; }
