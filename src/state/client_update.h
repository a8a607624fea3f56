// Updates of the client's files, which the download host offers before the sign-in. They contain data and pictures, never
// executable code, and replace the files that came with the client.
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

// Activates updates that were downloaded earlier, unless the installed client is newer. Data from replaced files is read again.
void useUpdates();

// Finds out whether there is an update.
void findUpdate(UpdatesFor, std::function<void(std::optional<ClientUpdate>)> found, std::function<void()> unreachable);
// Downloads and installs an update. Nothing is installed before everything has been downloaded. `ended` gets whether it
// succeeded.
void fetchUpdate(const ClientUpdate&, std::function<void(float done)> progress, std::function<void(bool)> ended);

// Asks for the version that players should have. While a store reviews this build, which is newer than that version, `told` isn't
// called.
void askPublishedVersion(std::function<void(const std::string& version)> told);
