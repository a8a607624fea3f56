// Writes the log to a file beside the saves, which players can send to the support.
#pragma once
#include <memory>
#include <string>

// Writes every line of the log into client.log until the result is destroyed. The file also keeps the lines of earlier runs, since a
// player may start the client several times before he asks for help; the oldest lines make room when it grows large.
std::shared_ptr<void> keepLog();
void addToLogFile(const std::string& line);  // called by the log
