// What an attribute of a fighter does, and what raises it.
#pragma once
#include <string>

inline constexpr int pkTip = 66;
// The key of an attribute row's tip: some attributes have one for each class.
int attributeTipKey(int rowId, int job);
std::string attributeTip(int key);
