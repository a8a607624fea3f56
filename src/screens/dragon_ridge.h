// The dragon ridge, a map whose visitors have to leave most other things alone.
#pragma once

// True while the hero is on it; the player is then told so.
bool g_ShieldFunc_MoLongLing();
bool g_BackNormalCity_ClickMoLongFuncIcon();  // offers the way back to town
