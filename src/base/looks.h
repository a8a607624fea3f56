// Temporary looks of widgets: grey, shining, swept by light. A look also covers the widget's children, such as captions and
// icons. It doesn't change whether the widget takes touches.
#pragma once
#include <functional>
#include <string_view>

#include "engine/image.h"
#include "engine/node.h"

inline void FUN_Shader_HD(NodeRef node) { node->setLook(Look::grey); }
inline void FUN_Shader_Shine(NodeRef node) { node->setLook(Look::glow); }
inline void FUN_Shader_MIZI(NodeRef node) { node->setLook(Look::sweep); }
inline void FUN_Shader_GoldWeapon(NodeRef node) { node->setLook(Look::gold); }
void FUN_Shader_ShineAtten(NodeRef node);  // flashes once and fades
void FUN_Shader_Close(NodeRef node);       // removes any look, and a cool-down

// Hides the upper part of a picture: 0 hides nothing, 100 all.
void FUN_Shader_CutY(Ref<Image> picture, float percent);

// Shows a cool-down: darkens the part of the widget that corresponds to the remaining seconds. Calls `onTime` in every frame with
// the time left, at the end 0 or less; it can return false to end the cool-down early.
void FUN_Shader_CD(NodeRef widget, float remaining, float total, std::function<bool(float)> onTime = {});

// Adds a blinking highlight to a widget, or removes it. It shows `picture`, or the widget's own if none is given.
void g_CommonBlink(NodeRef widget, bool on = true, std::string_view picture = {});
