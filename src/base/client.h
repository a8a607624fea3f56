// Starts the client, and draws pictures of its screens.
#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "base/event.h"

// The client is ready to show its first screen.
inline Event<> clientStarts;
// The player has closed the client.
inline Event<> clientEnds;

// A picture of the game itself is wanted: the practice world signs a visitor in who has a character already.
inline Event<> visitorComes;

// Looks for resources in these folders, the first one wins, and reads the settings.
void startClient(const std::vector<std::string>& resources);

// Opens a screen by its name or the name of its layout, as a player might find it, lets its opening animations end, and writes a
// picture of it. "World" is the game itself, "" the first screen. Returns false for an unknown name.
bool writePicture(const std::string& file, std::string_view screen);
