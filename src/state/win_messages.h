// Reads the winners of several kinds of draws from their messages.
#pragma once
#include "base/text.h"
#include "proto/wheels.pb.h"
#include "state/wins.h"

inline WinLog readWinLog(const auto& log) {
  const auto read = [](const auto& told, bool own) {
    std::vector<Win> wins;
    for (const wheels::Win& win : told)
      if (win.time()) wins.push_back({win.time(), win.itemid(), win.count(), own ? "您" : asc2utf(win.name())});
    return wins;
  };
  return {read(log.my(), true), read(log.all(), false)};
}
