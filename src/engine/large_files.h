// Saved files that come piece by piece and are too large to be held in memory meanwhile, and whole folders of them. Names are
// relative to the writable folder.
#pragma once
#include <fstream>
#include <memory>
#include <string_view>

std::ofstream writeSaved(std::string_view name, std::ios::openmode = std::ios::trunc);  // creates missing folders
void removeSaved(std::string_view name);  // a folder with all that is in it
bool renameSaved(std::string_view from, std::string_view to);  // where there is something
// All files of one folder into another, in the place of those that lie there. False when some couldn't be moved yet.
bool moveSaved(std::string_view from, std::string_view into);
// Several clients may run on one device. Nothing while another one has what is called so; it ends with the client at the
// latest.
std::shared_ptr<void> claimSaved(std::string_view name);
