// Looks for a while: grey, shining, swept by light. None of them changes whether a widget takes touches. A
// look covers what stands on the widget as well, captions and icons included.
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
void FUN_Shader_Close(NodeRef node);       // takes off any look, and a cool-down

// Hides the upper part of a picture: 0 none of it, 100 all.
void FUN_Shader_CutY(Ref<Image> picture, float percent);

// Darkens the share of the widget that is still to wait, in seconds. Tells the time left in every frame, 0 or
// less at the end; an answer of false ends it.
void FUN_Shader_CD(NodeRef widget, float remaining, float total, std::function<bool(float)> onTime = {});

// Keeps one blinking highlight on a widget, or takes it off. It shows the picture, or else the widget's own.
void g_CommonBlink(NodeRef widget, bool on = true, std::string_view picture = {});
