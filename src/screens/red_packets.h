// Ingots that somebody shares out. What the player gets is shown when the server has told.
#pragma once
#include "engine/ref.h"

NodeRef openRedPacket();  // the oldest that waits; nothing when there is none
