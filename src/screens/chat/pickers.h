// Panels beside the chat window that help to write a message.
#pragma once
#include <optional>

#include "engine/ref.h"

NodeRef UI_chatEmotionPicker();
NodeRef UI_chatClsPicker();   // the colour of messages that cross the screens
NodeRef UI_hornPanel();       // sends a message with a horn, which all players see
NodeRef UI_ChatNewQuicker();  // buttons to send an emote, an item or a place
NodeRef UI_Chat_ShowItem();
NodeRef UI_QuickChatPicker(std::optional<int> channel = {});  // sends to `channel`, or to that of the chat window
void CloseUI_QuickChatPicker();
void closePickers();

void emtSelected(int emote);  // adds an emote to the message that is being typed
