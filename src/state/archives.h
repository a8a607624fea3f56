// Downloaded zip archives, named relative to the writable folder.
#pragma once
#include <string>

bool isWhole(const std::string& archive);
// Into a folder below the writable one, whatever the archive calls its files. An archive that is broken, or a disk that is
// full, leaves part of them there.
bool unpack(const std::string& archive, const std::string& folder);
