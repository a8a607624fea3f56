// Texts that explain what an attribute does, and what raises it.
#pragma once
#include <string>

inline constexpr int pkTip = 66;
// Returns the key of the tip for a row of the attribute page. Some attributes have a tip for each class.
int attributeTipKey(int rowId, int job);
std::string attributeTip(int key);
