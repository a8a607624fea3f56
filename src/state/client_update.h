// Newer files of the client, offered by the download host before the sign-in. They are data and pictures, never
// anything that runs; they lie over the files that came with the client.
#pragma once
#include <functional>
#include <optional>
#include <string>
#include <vector>

struct ClientUpdate {
  struct Pack {
    std::string file;
    int kilobytes = 0;
  };
  int version = 0;
  std::vector<Pack> packs;
  int kilobytes() const;
};
enum class UpdatesFor { players, testers };

// Puts to use what has been fetched before, unless the client itself has become newer since. What was read of older files is
// read anew.
void useUpdates();

// What is newer than this client, if anything is.
void findUpdate(UpdatesFor, std::function<void(std::optional<ClientUpdate>)> found, std::function<void()> unreachable);
// Nothing is installed before all of it is here. `ended` hears whether it was.
void fetchUpdate(const ClientUpdate&, std::function<void(float done)> progress, std::function<void(bool)> ended);

// The version that players are to have. Nobody is told while a store is still reviewing this build, which is ahead then.
void askPublishedVersion(std::function<void(const std::string& version)> told);
