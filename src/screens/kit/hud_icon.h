#pragma once
#include "base/widgets.h"

// Creates an icon of the HUD: a picture of res/skin/icon on a disc, the name below it, and a hidden red dot.
Held<Node> hudIcon(int tag, const char* picture, std::string_view name, int dot = 0);

inline constexpr Tag iconPicture = "picture", iconName = "caption", iconNote = "note";  // widgets of every icon

// Draws an icon into a widget of the layout.
void drawIcon(const Widgets& hud, Tag place, const char* picture, std::string_view name);

// Writes a count in the corner of the icon, or words on a strip below its picture. Without either, the strip is hidden.
void writeNote(Ref<Label> note, std::string_view words);
