// Showing the world, sending the hero to places, and his death and revival.
#pragma once
#include "engine/ref.h"
#include "state/death.h"

class SlotBase;
struct Place;

// Closes all screens that cover the world, so that the player sees where the hero goes.
void showWorld();
void showNextMap();  // does so as soon as the hero arrives at an event that the player has asked to join
void goHunting();    // shows the world and sends the hero to monsters of his level
// Shows the world and sends the hero to an event, where he fights automatically. If his level is too low for the map, the player
// is told so instead.
void goToEvent(const Place&);

// Lets the player choose how the dead hero revives. It opens automatically. On maps with MapMark::quickRevival, the hero soon
// revives where he is.
NodeRef UI_DieAndRelive(const DeathRecord&, int mapMark);
void UpdateUI_DieAndRelive();
void CloseUI_DieAndRelive();
// Whether this is the page of UI_DieAndRelive(). Code that closes pages automatically has to leave it open, because a dead hero
// can't revive without it.
bool isChoiceHowToRevive(const SlotBase&);

NodeRef UI_ReliveDJS(float seconds);  // counts the seconds until the hero revives by himself
void CloseUI_ReliveDJS();
bool isRevivalAwaited();  // whether one of these two is open
