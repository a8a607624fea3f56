// A row of a list that is as high as its text, and at least as high as its layout: a "ground" with "words" on it.
//   lines->append(textRow("聊天1", formatMsg(record)));
#pragma once
#include <string_view>

#include "engine/node.h"

Held<Node> textRow(const char* layout, std::string_view markup);
