// Files that ship with the client, and the folder that it may write to.
#pragma once
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// Adds a folder of files that ship with the client. These folders are searched in the order in which they are added.
void addSearchPath(std::string folder);
// Add a folder with downloaded files. Updates replace files of packs, and packs replace shipped files. Data that was
// read before (engine/from_files.h) is read anew.
void addUpdates(std::string folder);
void addPacks(std::string folder);

// Changes when files have been added to one of these folders. Code that adds some calls filesHaveCome().
int filesEdition();
void filesHaveCome();

// The full path of a shipped file, or "" if it doesn't exist. Paths that lead out of the search paths aren't found.
std::string findFile(std::string_view path);
inline bool fileExists(std::string_view path) { return !findFile(path).empty(); }

// A path from findFile() from the folder on in which it was found: "update/skin/bar.png". The folders above often have the name of
// the player, who may show the log to others.
std::string nameInLog(const std::string& fullPath);

// The content of a shipped file, if it exists.
std::optional<std::string> readFile(std::string_view path);

// The folder for everything that the client saves, with a "/" at its end.
const std::string& writableFolder();
void setWritableFolder(std::string folder);

// The content of a saved file, if it exists. Names are relative to the writable folder.
std::optional<std::string> readSaved(std::string_view name);
// Replaces the whole file, or leaves the old one untouched if that fails. Creates missing folders.
bool save(std::string_view name, std::string_view content);
// Changes a file that several clients on one device share: `change` gets the present content and returns the new one, and no
// other client can save the file in between.
bool changeSaved(std::string_view name, const std::function<std::string(const std::optional<std::string>& before)>& change);
// Renames an unreadable file, so that it isn't overwritten.
void setAside(std::string_view name);
// The shipped files below a folder whose names have this ending, as paths for readFile, in alphabetical order.
std::vector<std::string> filesBelow(std::string_view folder, std::string_view ending);
