// Red packets: ingots that a player gives away to others. The client shows the hero's share once the server has answered.
#pragma once
#include "engine/ref.h"

NodeRef openRedPacket();  // opens the oldest packet; returns nothing if there is none
