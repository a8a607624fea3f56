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
// The same, to the place of an event, where the hero fights by himself. If his level is too low for the map, the player only reads that.
void goToEvent(const Place&);

// He is dead, and chooses how he revives. Opens by itself; map mark 14: he revives soon, where he lies.
NodeRef UI_DieAndRelive(const DeathRecord&, int mapMark);
void UpdateUI_DieAndRelive();
void CloseUI_DieAndRelive();
// Whether this is that page. What closes pages by itself has to leave it open: a dead hero can't revive without it.
bool isChoiceHowToRevive(const SlotBase&);

NodeRef UI_ReliveDJS(float seconds);  // counts down to his revival
void CloseUI_ReliveDJS();
