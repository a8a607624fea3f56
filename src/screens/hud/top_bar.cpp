#include "screens/hud.h"
NodeRef UI_MainUI_3() { return {}; }
