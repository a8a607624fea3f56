// A few words to choose from, below the button that was tapped; the current one is marked. A tap beside them
// chooses nothing; the answer is what catches it.
//   showChoices(widget(13362), {"全部", "装备"}, [this](int choice) { filter(choice); });   // from 0
#pragma once
#include <functional>
#include <string_view>
#include <vector>

#include "engine/node.h"

NodeRef showChoices(NodeRef button, const std::vector<std::string_view>& names,
                    std::function<void(int choice)> chosen, int current = -1);
