// What the practice world's download host sends.
#pragma once
#include <string>

std::string zipOf(const std::string& path, const std::string& content);  // an archive with one file
