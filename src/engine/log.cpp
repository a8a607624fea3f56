/*
 * Hands each line of the log first to the watcher, if there is one, then to SDL's log and at last
 * to the log file.
 */
#include "engine/log.h"

#include <SDL_log.h>

#include "engine/log_file.h"

namespace {
std::function<void(Severity, const std::string&)> watcher;
}

void writeLog(Severity severity, const std::string& line) {
  if (watcher) watcher(severity, line);
  // Writes to stderr, on phones to the system's log.
  SDL_LogMessage(SDL_LOG_CATEGORY_APPLICATION, severity == Severity::problem ? SDL_LOG_PRIORITY_ERROR : SDL_LOG_PRIORITY_INFO,
                 "%s", line.c_str());
  addToLogFile(line);
}

// An empty function ends the watching.
void watchLog(std::function<void(Severity, const std::string&)> watch) { watcher = std::move(watch); }
