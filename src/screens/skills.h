// What the hero has learnt, and the dragon veins that make room for it.
#pragma once
#include "engine/ref.h"

enum SkillTab { dragonVeins = 1, skillWheel = 2 };
NodeRef UI_skillMain(int tab = dragonVeins);
void CloseUI_skillMain();
