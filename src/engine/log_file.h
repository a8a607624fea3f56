// Writes the log to a file beside the saves, which players can send to the support.
#pragma once
#include <memory>
#include <string>

// Writes every line of the log into client.log until the result is destroyed. The file also keeps the lines of the previous run.
std::shared_ptr<void> keepLog();
void addToLogFile(const std::string& line);  // called by the log
