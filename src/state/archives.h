// Installs downloaded zip archives into a folder. All names are relative to the writable folder.
#pragma once
#include <functional>
#include <string>
#include <vector>

// Unpacks archives beside the folder, a few files in each frame, and moves the files into it when all are complete. If an archive
// is broken, the disk is full or the client ends, the folder stays as it was. The archives are deleted afterwards. With a
// version, the files replace everything in the folder; without one, they are added.
struct Installation {
  std::vector<std::string> archives;
  std::string folder;
  std::string version = {};  // saved in the folder as version.pa
};
using Installed = std::function<void(bool whole, std::size_t unpacked)>;  // unpacked: number of good archives
void install(Installation, Installed ended);

// Completes an installation during which the client ended, or removes its files. Call it at the start, before using the folder.
void finishInstallation(const std::string& folder);
