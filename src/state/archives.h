// Downloaded zip archives, whose files come to lie in a folder. All names are relative to the writable folder.
#pragma once
#include <functional>
#include <string>
#include <vector>

// Unpacks them beside the folder, a few files in every frame, and moves all of it there once it is whole. A broken archive, a
// full disk or a client that ends leave the folder as it was. The archives are gone afterwards. What has a version takes the place
// of all that lay in the folder, anything else joins it.
struct Installation {
  std::vector<std::string> archives;
  std::string folder;
  std::string version = {};  // kept in the folder's file version.pa
};
using Installed = std::function<void(bool whole, std::size_t unpacked)>;  // so many archives: the next one is at fault
void install(Installation, Installed ended);

// What a client that has ended too early has left: for the next start, before the folder is used.
void finishInstallation(const std::string& folder);
