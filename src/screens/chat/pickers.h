// What opens beside the chat window, for what the player says in it.
#pragma once
#include "engine/ref.h"

NodeRef UI_chatEmotionPicker();
NodeRef UI_chatClsPicker();  // the colour of what crosses the screens
NodeRef UI_hornPanel();      // says something that nobody overhears
void closePickers();

void emtSelected(int emote);  // into what the player is typing
