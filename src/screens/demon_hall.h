// The demon hall, where four bosses wait behind doors of their own.
#pragma once
#include "engine/ref.h"

NodeRef UI_Pandaemonium_Main();
