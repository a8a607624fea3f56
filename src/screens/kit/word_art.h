// What an operator has drawn for a place, or instead of words. Pictures are named below res/UIEditor/Ostrel/, without .png.
#pragma once
#include <initializer_list>
#include <string>

#include "base/widgets.h"

// Names and titles: his pictures stand in the place of the words once all of them are there.
//   writeDrawn(*this, stage, row["内功名称"], {"neigong/" + row["内功美术字"]});
void writeDrawn(const Widgets&, Tag label, const std::string& words, std::initializer_list<std::string> pictures);

// Side by side in the middle of the place, as large as they were drawn if there is room. Nothing, unless all are there.
bool showDrawn(Node& place, std::initializer_list<std::string> pictures);

// A number in digits that stand side by side in one of his pictures, from 0 on, each as wide as told. Nothing, unless it is there.
bool showDigits(Node& place, const std::string& picture, float digitWidth, int number);

// A word inside of others. His picture is named as above, or by its whole path.
//   write("state", drawnWord("wanmodian/yishuaxin", "已刷新"));
std::string drawnWord(const std::string& picture, const std::string& word);
