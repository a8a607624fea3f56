#pragma once
#include "base/widgets.h"

// An icon of the HUD: a picture of res/skin/icon on its disc, the name below, and a red dot that is hidden.
Held<Node> hudIcon(int tag, const char* picture, std::string_view name, int dot = 0);

inline constexpr int iconPicture = 1, iconName = 2, iconNote = 4;  // in every one

// Adds one where the layout has its place.
void addIcon(const Widgets& hud, Tag place, Held<Node> icon);

// In a strip across the icon, for as long as there is something to say.
void writeNote(Ref<Label> note, std::string_view words);
