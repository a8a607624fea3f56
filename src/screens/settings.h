// The player's choices for this device.
#pragma once
#include "engine/ref.h"

NodeRef UI_Seting_Main();
