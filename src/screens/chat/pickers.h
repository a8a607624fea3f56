// What opens beside the chat window, for what the player says in it.
#pragma once
#include <optional>

#include "engine/ref.h"

NodeRef UI_chatEmotionPicker();
NodeRef UI_chatClsPicker();  // the colour of what crosses the screens
NodeRef UI_hornPanel();      // says something that nobody overhears
NodeRef UI_ChatNewQuicker();  // the ways to say something without typing
NodeRef UI_Chat_ShowItem();
NodeRef UI_QuickChatPicker(std::optional<int> channel = {});  // the window's, unless another one is given
void CloseUI_QuickChatPicker();
void closePickers();

void emtSelected(int emote);  // into what the player is typing
