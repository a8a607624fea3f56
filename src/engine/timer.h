// Time, and what happens after it. Everything runs in turn on one thread.
#pragma once
#include <cstdint>
#include <functional>
#include <type_traits>
#include <utility>

// Runs until its handle is destroyed or replaced, its runs are used up, or its function returns false.
// A function may end its own timer, and any other.
class Timer {
 public:
  Timer() = default;
  ~Timer() { stop(); }
  Timer(Timer&& other) noexcept : id(std::exchange(other.id, 0)) {}
  Timer& operator=(Timer&& other) noexcept {
    if (this != &other) stop(), id = std::exchange(other.id, 0);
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

// Calls run(seconds since its last call) every `interval` seconds, at most once a frame, `runs` times.
[[nodiscard]] Timer startTimer(double interval, int runs, std::function<bool(float)> run);

// The same for functions that return nothing or take no seconds.
template <class Function>
[[nodiscard]] Timer every(double interval, Function run) {
  return startTimer(interval, endless, [run = std::move(run)](float seconds) mutable {
    auto call = [&] {
      if constexpr (std::is_invocable_v<Function&, float>) return run(seconds);
      else return run();
    };
    if constexpr (std::is_same_v<decltype(call()), bool>) return call();
    else return call(), true;
  });
}
template <class Function>
[[nodiscard]] Timer after(double seconds, Function run) {
  return startTimer(seconds, 1, [run = std::move(run)](float) mutable { return run(), false; });
}

// Seconds since the client started, as frames have counted them.
double runTime();
// The device's clock, in seconds since 1970.
double systemTime();
// Lets the timers run; called once a frame.
void advanceTimers(float seconds);
// In a test the clock stands still but for the frames that the test lets pass.
void useTestClock(double now);
