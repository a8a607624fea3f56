// The log is for developers; players never see it.
#pragma once
#include <functional>
#include <sstream>
#include <string>

enum class Severity { note, problem };

void writeLog(Severity, const std::string& line);

// What the client does, for whoever follows it.
template <class... Words>
void debugLog(const Words&... words) {
  std::ostringstream line;
  ((line << words), ...);
  writeLog(Severity::note, line.str());
}

// Something is wrong with the client, its data or its peer. The client runs on; tests fail.
template <class... Words>
void reportProblem(const Words&... words) {
  std::ostringstream line;
  ((line << words), ...);
  writeLog(Severity::problem, line.str());
}

// Sees every line before it is written; for tests and tools.
void watchLog(std::function<void(Severity, const std::string&)>);
