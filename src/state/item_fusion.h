// Fusing items in the furnace. The recipes (`option`) count from 1.
#pragma once
#include <string_view>
#include <vector>

#include "base/event.h"
#include "state/resources.h"

std::vector<std::string_view> fusionNames();
std::vector<Cost> fusionMaterials(int option);  // the last is the main one
Cost fusionResult(int option);                  // the item and its count
void send_msg_pbRongluItemRonghe(int option, int count);
inline Event<int> itemsFused;  // the recipe
