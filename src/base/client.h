// The client as a whole: how it starts, and how it is pictured.
#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "base/event.h"

// The client is ready for its first screen.
inline Event<> clientStarts;
// The player has closed it.
inline Event<> clientEnds;

// Somebody wants to see the game from within: the practice world lets him in with a character of his own.
inline Event<> visitorComes;

// Finds its files in these folders and reads the settings.
void startClient(const std::vector<std::string>& resources);

// Opens a screen by its name, or that of its layout, as a player might find it, lets its entry animations end, and
// writes what he would see: "World" is the game itself. Without a name: the first screen.
bool writePicture(const std::string& file, std::string_view screen);
