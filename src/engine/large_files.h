// Saved files that are too large to be held in memory, and folders of them. Names are relative to the writable folder.
#pragma once
#include <fstream>
#include <memory>
#include <string_view>

std::ofstream writeSaved(std::string_view name, std::ios::openmode = std::ios::trunc);  // creates missing folders
bool isSaved(std::string_view name);                           // also while another program keeps the file from being read
void removeSaved(std::string_view name);                       // a file, or a folder with everything in it
bool renameSaved(std::string_view from, std::string_view to);  // true if there is nothing to rename
// Moves all files of one folder into another, replacing those with the same name. Returns false if some couldn't be moved yet.
bool moveSaved(std::string_view from, std::string_view into);
// A lock between the clients that run on one device. Returns nullptr while another client holds the lock of this name. It is
// released when the result is destroyed, or when the client ends.
std::shared_ptr<void> claimSaved(std::string_view name);
