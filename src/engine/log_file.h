// The log for those who help players: it lies beside the saves.
#pragma once
#include <memory>
#include <string>

// While what it returns lives, every line of the log also goes into client.log: those of this run, and of the one before.
std::shared_ptr<void> keepLog();
void addToLogFile(const std::string& line);  // for the log
