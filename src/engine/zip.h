// Zip archives that lie in memory.
#pragma once
#include <functional>
#include <string>
#include <string_view>

// Hands out each file with its path, which stays below the folder that the archive is unpacked to. False when the
// archive is broken, leads out of that folder, or unpacks to more than `mostBytes`; some files may have been handed
// out by then.
bool unzip(std::string_view archive, std::size_t mostBytes,
           const std::function<void(std::string_view path, const std::string& content)>& take);
