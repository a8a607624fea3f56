// The client as a whole: how it starts, ends and is pictured.
#pragma once
#include <string>
#include <string_view>
#include <vector>

// Finds its files in these folders, reads the settings and opens the first screen.
void startClient(const std::vector<std::string>& resources);

// Opens the screen of that name as a player might find it, lets its entry animations end, and writes what he
// would see. Without a name: the first screen.
bool writePicture(const std::string& file, std::string_view screen);
