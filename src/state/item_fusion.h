// Items that are fused from others in the furnace, by two recipes, 1 and 2.
#pragma once
#include <string_view>
#include <vector>

#include "base/event.h"
#include "state/resources.h"

std::string_view fusionName(int option);
std::vector<Cost> fusionMaterials(int option);  // the last is the main one
Cost fusionResult(int option);                  // an item, and how many of it
void send_msg_pbRongluItemRonghe(int option, int count);
inline Event<int> itemsFused;  // by which recipe
