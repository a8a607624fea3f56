// The demon hall, with four bosses in rooms of their own.
#pragma once
#include "engine/ref.h"

NodeRef UI_Pandaemonium_Main();
