// Extreme attributes: one that a piece of equipment has beside its own.
#pragma once
#include <cstdint>
#include <map>
#include <utility>
#include <vector>

#include "state/resources.h"

struct ItemRecord;

std::pair<int, std::int64_t> extremeAttribute(const ItemRecord&);  // its type, 0 for none, and its value
std::map<int, std::int64_t> extremeOptions(int baseId);  // the highest value of each that it can have
bool isExtreme(const ItemRecord&);                       // it has the highest value already
std::vector<Cost> extremeRefineCosts(int baseId,
                                     bool directed);  // 0: of the least piece, to show what it takes

void send_msg_20_152(std::int64_t item, int attributeType);  // -1: any
