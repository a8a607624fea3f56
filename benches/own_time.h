// The time that the client itself computes, without that of other programs.
#pragma once
#include <ctime>

inline double ownTime() {  // of this thread, in seconds
  std::timespec now{};
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
  return static_cast<double>(now.tv_sec) + static_cast<double>(now.tv_nsec) * 1e-9;
}
