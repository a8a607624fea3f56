// A menu below the button that was tapped, with the current choice marked. A tap beside it closes the menu. Returns the layer that
// catches that tap. `slides`: the menu slides out from under the button, and back.
//   showChoices(widget(13362), {"全部", "装备"}, [this](int choice) { filter(choice); });   // from 0
#pragma once
#include <functional>
#include <string_view>
#include <vector>

#include "engine/node.h"

NodeRef showChoices(NodeRef button, const std::vector<std::string_view>& names, std::function<void(int choice)> chosen,
                    int current = -1, bool slides = false);
