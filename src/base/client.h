// The client as a whole: its end, and pictures of its screens.
#pragma once
#include <string>
#include <string_view>

#include "base/event.h"

// The player has closed the client.
inline Event<> clientEnds;

// Raised before a picture of the game is drawn: the practice world then signs in a visitor with a ready-made hero.
inline Event<> visitorComes;

// Opens a screen by its name or the name of its layout, as a player might find it, lets its opening animations end, and writes a
// picture of it. "World" is the game itself, "" the first screen. Returns false for an unknown name.
bool writePicture(const std::string& file, std::string_view screen);
