// Red packets: ingots that a player gives away to others. The share that this player gets is shown once the server has answered.
#pragma once
#include "engine/ref.h"

NodeRef openRedPacket();  // opens the oldest packet; returns nothing if there is none
