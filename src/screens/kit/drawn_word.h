// A word inside of others, which an operator may have drawn. His picture is named as in kit/word_art.h, or by its whole path.
//   write("state", drawnWord("wanmodian/yishuaxin", "已刷新"));
#pragma once
#include <string>

std::string drawnWord(const std::string& picture, const std::string& word);
