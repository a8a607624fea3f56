// What happens to the hero in the world.
#pragma once
#include "engine/ref.h"
#include "state/death.h"

class SlotBase;
struct Place;

// Closes what covers the world: the player has sent his hero off, and sees where he goes.
void showWorld();
void showNextMap();  // the same once he arrives: he has asked to be taken to an event
void goHunting();  // the same, to where his level hunts
void goToEvent(const Place&);  // the same; there he fights by himself. If his level keeps him out, he reads so at once

// He is dead, and chooses how he revives. Opens by itself; map mark 14: he revives soon, where he lies.
NodeRef UI_DieAndRelive(const DeathRecord&, int mapMark);
void UpdateUI_DieAndRelive();
void CloseUI_DieAndRelive();
bool isChoiceHowToRevive(const SlotBase&);  // nothing closes it by itself while he is dead: without it he can't live again

NodeRef UI_ReliveDJS(float seconds);  // counts down to his revival
void CloseUI_ReliveDJS();
