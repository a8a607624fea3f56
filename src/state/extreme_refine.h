// Extreme attributes: an additional attribute that a piece of equipment can get.
#pragma once
#include <cstdint>
#include <map>
#include <utility>
#include <vector>

#include "state/resources.h"

struct ItemRecord;

std::pair<int, std::int64_t> extremeAttribute(const ItemRecord&);  // type and value; type 0: none
std::map<int, std::int64_t> extremeOptions(int baseId);            // the types that this item can get, with their highest values
bool isExtreme(const ItemRecord&);                                 // whether it has the highest value already
// With `directed`, the player chooses the attribute. baseId 0: the price for the lowest level, as an example.
std::vector<Cost> extremeRefineCosts(int baseId, bool directed);

void send_msg_20_152(std::int64_t item, int attributeType);  // -1: a random attribute
