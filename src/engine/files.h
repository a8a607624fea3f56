// Files that ship with the client, and the folder that it may write to.
#pragma once
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// Searched in this order; the operator's files go before our own.
void addSearchPath(std::string folder);
// Lie over the client's own, the updates over the packs as well. What has been read of other files is read anew.
void addUpdates(std::string folder);
void addPacks(std::string folder);

// Changes when files have come that weren't there before; whoever puts some into a folder above says so.
int filesEdition();
void filesHaveCome();

// The place of a shipped file, or "" when there is none. A path that leads out of the search paths has none.
std::string findFile(std::string_view path);
inline bool fileExists(std::string_view path) { return !findFile(path).empty(); }

// A shipped file whole, or nothing.
std::optional<std::string> readFile(std::string_view path);

// Where the client keeps what it saves, ending in "/".
const std::string& writableFolder();
void setWritableFolder(std::string folder);

// A saved file whole, or nothing; names are relative to the writable folder.
std::optional<std::string> readSaved(std::string_view name);
// Replaces the whole file or leaves the old one as it was; creates missing folders.
bool save(std::string_view name, std::string_view content);
// For what several clients on one device share: none of them saves it between the reading and the writing here. The new content
// follows from what is there now, if anything is.
bool changeSaved(std::string_view name, const std::function<std::string(const std::optional<std::string>& before)>& change);
// Puts a file that can't be read aside under another name, so that it is never overwritten.
void setAside(std::string_view name);
// The shipped files below a folder whose names end so, as paths for readFile, in the order of the alphabet.
std::vector<std::string> filesBelow(std::string_view folder, std::string_view ending);
