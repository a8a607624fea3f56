// Creates a row that is as high as its text, but at least as high as its layout, which has a "ground" with "words" on it.
//   lines->append(textRow("聊天1", formatMsg(record)));
#pragma once
#include <string_view>

#include "engine/node.h"

Held<Node> textRow(const char* layout, std::string_view markup);
