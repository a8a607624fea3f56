// The winners of a draw and their prizes.
#pragma once
#include <cstdint>
#include <string>
#include <vector>

struct Win {
  std::int64_t time = 0;
  int item = 0, count = 0;
  std::string name;  // as shown; the player himself is 您
};
struct WinLog {
  std::vector<Win> own, all;
};

struct WonItem {
  int itemid = 0, itemcount = 0;
};
