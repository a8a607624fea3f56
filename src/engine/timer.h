// Clocks and timers. All timers run on the client's one thread.
#pragma once
#include <cstdint>
#include <functional>
#include <type_traits>
#include <utility>

// A handle to a running timer. The timer ends when the handle is destroyed or replaced, when it has run as often as it should, or
// when its function returns false. A function can end its own timer.
class Timer {
 public:
  Timer() = default;
  ~Timer() { stop(); }
  Timer(Timer&& other) noexcept : id(std::exchange(other.id, 0)) {}
  Timer& operator=(Timer&& other) noexcept {
    if (this != &other) {
      stop();
      id = std::exchange(other.id, 0);
    }
    return *this;
  }
  void stop();
  bool running() const;

 private:
  friend Timer startTimer(double, int, std::function<bool(float)>);
  std::uint64_t id = 0;
};

inline constexpr double everyFrame = 0;
inline constexpr int endless = 0;

// Calls run(seconds since the last call) every `interval` seconds, at most once a frame, `runs` times in all.
[[nodiscard]] Timer startTimer(double interval, int runs, std::function<bool(float)> run);

// The same without a limit, also for functions that return nothing or take no argument.
template <class Function>
[[nodiscard]] Timer every(double interval, Function run) {
  return startTimer(interval, endless, [run = std::move(run)](float seconds) mutable {
    auto call = [&] {
      if constexpr (std::is_invocable_v<Function&, float>) return run(seconds);
      else return run();
    };
    if constexpr (std::is_same_v<decltype(call()), bool>) {
      return call();
    } else {
      call();
      return true;
    }
  });
}
template <class Function>
[[nodiscard]] Timer after(double seconds, Function run) {
  return startTimer(seconds, 1, [run = std::move(run)](float) mutable {
    run();
    return false;
  });
}

// Run time: seconds since the client started, as counted by frames.
double runTime();
// The device's clock, in seconds since 1970.
double systemTime();
// Runs the timers that are due. Called once a frame.
void advanceTimers(float seconds);
// For tests: sets the clock, which then advances only with frames.
void useTestClock(double now);
