// A few words to choose from, below the button that was tapped. A tap beside them chooses nothing.
//   showChoices(widget(13362), {"全部", "装备"}, [this](int choice) { filter(choice); });   // from 0
#pragma once
#include <functional>
#include <string_view>
#include <vector>

#include "engine/node.h"

void showChoices(NodeRef button, const std::vector<std::string_view>& names, std::function<void(int choice)> chosen);
