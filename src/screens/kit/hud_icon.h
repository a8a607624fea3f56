#pragma once
#include "base/widgets.h"

// An icon of the HUD: a picture of res/skin/icon on its disc, the name below, and a red dot that is hidden.
Held<Node> hudIcon(int tag, const char* picture, std::string_view name, int dot = 0);

inline constexpr Tag iconPicture = "picture", iconName = "caption", iconNote = "note";  // in every one

// Makes an icon of the widget that the layout has for it.
void drawIcon(const Widgets& hud, Tag place, const char* picture, std::string_view name);

// In a strip across the icon, for as long as there is something to say.
void writeNote(Ref<Label> note, std::string_view words);
