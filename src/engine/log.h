// The log is for developers; players never see it.
#pragma once
#include <functional>
#include <sstream>
#include <string>

enum class Severity { note, problem };

void writeLog(Severity, const std::string& line);

// Logs what the client does.
template <class... Words>
void debugLog(const Words&... words) {
  std::ostringstream line;
  ((line << words), ...);
  writeLog(Severity::note, line.str());
}

// Logs a fault of the client, its data or its peer. The client goes on; a test in which this happens fails.
template <class... Words>
void reportProblem(const Words&... words) {
  std::ostringstream line;
  ((line << words), ...);
  writeLog(Severity::problem, line.str());
}

// Calls the function with each line before it is written. For tests and tools.
void watchLog(std::function<void(Severity, const std::string&)>);
