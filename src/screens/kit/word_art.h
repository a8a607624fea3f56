// Shows pictures that an operator may have drawn instead of words. Their paths are relative to res/UIEditor/Ostrel/ and have no
// ".png".
#pragma once
#include <functional>
#include <initializer_list>
#include <string>

#include "base/text.h"
#include "base/widgets.h"

// For names and titles: shows the pictures instead of the words if all of them exist.
//   writeDrawn(*this, stage, row["内功名称"], {"neigong/" + row["内功美术字"]});
void writeDrawn(const Widgets&, Tag label, const std::string& words, std::initializer_list<std::string> pictures);

// Returns a function that shows a number in the place with the operator's digits for dungeons, and returns "". If these digits
// are missing, it returns the number as a text, formatted by `words`.
//   write("gained", inDigits(widget("gained"), returnNumerStr)(gained));
std::function<std::string(double)> inDigits(NodeRef place, std::function<std::string(double)> words = numberText);

// Shows pictures side by side in the middle of the place, in their own size if there is room. Returns false if one is missing.
bool showDrawn(Node& place, std::initializer_list<std::string> pictures);

// Shows a number with digits from one picture, which contains them side by side from 0 on. Returns false if the picture is
// missing.
bool showDigits(Node& place, const std::string& picture, Size digit, std::int64_t number);

// Markup for a word within a text: the operator's picture, or the word if that is missing. `picture` may also be a full path.
//   write("state", drawnWord("wanmodian/yishuaxin", "已刷新"));
std::string drawnWord(const std::string& picture, const std::string& word);

// Shows the result of a step for a moment in the middle of a page. If the picture is missing, its stand-in in skin.xml has the
// words.
void flashWord(Node& page, const std::string& picture);
