// The head-up display: what lies over the world for as long as the hero is in it. It opens and closes by itself.
#pragma once
#include "engine/ref.h"

NodeRef UI_MainUI_2();  // the panel at the left
NodeRef UI_MainUI_3();  // the icons along the top, with the map box
NodeRef UI_MainUI_4();  // the bar at the bottom
