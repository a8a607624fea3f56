// The head-up display: what lies over the world for as long as the hero is in it. It opens and closes by
// itself, and what is asked of it while it is closed has no effect.
#pragma once
#include <optional>

#include "engine/ref.h"

NodeRef UI_MainUI_2();  // the panel at the left
NodeRef UI_MainUI_3();  // the icons along the top, with the map box
NodeRef UI_MainUI_4();  // the bar at the bottom

// --- The top bar
// Shows or hides an icon. Some follow rules of their own; `force` lifts those of the siege and the daily
// missions.
void SortUI3_FunionIcon(int tag, bool visible, bool force = false);
void g_UpdateFuncIconTipDot(int dot, bool visible);
void g_setVisibleUI3_Iocn(bool visible);  // all icons together
// Features and activities take turns; without a word the other ones come.
void g_changeBaseIconOrActivity(std::optional<bool> features = {});
NodeRef g_GetMainUI3_TagNode(int tag);

// --- The bottom bar
NodeRef getMainUI_4MainNode();  // for what points at its buttons or flies to them
bool g_getNowNodeMode();  // it is folded away
