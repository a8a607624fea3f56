// What an operator has drawn for a place, or instead of words. Pictures are named below res/UIEditor/Ostrel/, without .png.
#pragma once
#include <functional>
#include <initializer_list>
#include <string>

#include "base/text.h"
#include "base/widgets.h"

// Names and titles: his pictures stand in the place of the words once all of them are there.
//   writeDrawn(*this, stage, row["内功名称"], {"neigong/" + row["内功美术字"]});
void writeDrawn(const Widgets&, Tag label, const std::string& words, std::initializer_list<std::string> pictures);

// Writes numbers in the digits that he has drawn for dungeons, or else in words.
//   write("gained", inDigits(widget("gained"), returnNumerStr)(gained));
std::function<std::string(double)> inDigits(NodeRef place, std::function<std::string(double)> words = numberText);

// Side by side in the middle of the place, as large as they were drawn if there is room. Nothing, unless all are there.
bool showDrawn(Node& place, std::initializer_list<std::string> pictures);

// A number in digits that stand side by side in one of his pictures, from 0 on, each as large as told. Nothing, unless it is there.
bool showDigits(Node& place, const std::string& picture, Size digit, std::int64_t number);

// A word inside of others. His picture is named as above, or by its whole path.
//   write("state", drawnWord("wanmodian/yishuaxin", "已刷新"));
std::string drawnWord(const std::string& picture, const std::string& word);

// A word that stands in the middle of a page for a moment, and tells what has come of a step. Where he has drawn none, skin.xml says
// what the player reads.
void flashWord(Node& page, const std::string& picture);
