// The hero's skills, and his dragon veins, which open slots for skills.
#pragma once
#include "engine/ref.h"

enum SkillTab { dragonVeins = 1, skillWheel = 2 };
NodeRef UI_skillMain(int tab = dragonVeins);
void CloseUI_skillMain();
