#include "engine/log.h"

#include <cstdio>

namespace {
std::function<void(Severity, const std::string&)> watcher;
}

void writeLog(Severity severity, const std::string& line) {
  if (watcher) watcher(severity, line);
  std::fprintf(stderr, "%s%s\n", severity == Severity::problem ? "problem: " : "", line.c_str());
}

void watchLog(std::function<void(Severity, const std::string&)> watch) { watcher = std::move(watch); }
