// Shows a player's head in a round frame, as large as the place.
#pragma once
#include <string>

#include "engine/ref.h"

std::string headIconPath(int job, int sex);
void showHead(NodeRef place, int job, int sex);
