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

// Raised before a picture of the game is drawn: the practice world then signs in a visitor with a ready-made hero.
inline Event<> visitorComes;

// Reads the settings and starts the client. If several of the folders contain the same resource, the first one wins.
void startClient(const std::vector<std::string>& resources);

// Opens a screen by its name or the name of its layout, as a player might find it, lets its opening animations end, and writes a
// picture of it. "World" is the game itself, "" the first screen. Returns false for an unknown name.
bool writePicture(const std::string& file, std::string_view screen);
