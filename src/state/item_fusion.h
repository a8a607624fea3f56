// Items that are fused from others in the furnace, by recipes that count from 1.
#pragma once
#include <string_view>
#include <vector>

#include "base/event.h"
#include "state/resources.h"

std::vector<std::string_view> fusionNames();
std::vector<Cost> fusionMaterials(int option);  // the last is the main one
Cost fusionResult(int option);                  // an item, and how many of it
void send_msg_pbRongluItemRonghe(int option, int count);
inline Event<int> itemsFused;  // by which recipe
