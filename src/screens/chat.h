// The chat with other players.
#pragma once
#include <string_view>

#include "engine/ref.h"

struct ChatPlayer;
struct ItemRecord;

NodeRef UI_ChatManager();
void CloseUI_ChatManager();
NodeRef GetChatMainNode();  // returns nothing while the window is closed

// These functions open the window if it isn't open yet.
void setChatTarget(const ChatPlayer&);  // what the player whispers goes to this player, until another one is chosen
void openWhispers();                    // shows the whispered messages
void showInChat(const ItemRecord&);     // puts a link to one of the hero's items into the message that is being typed

bool InitUI_ChatManager_INPUTBOX(std::string_view text);  // adds to the typed message; false: the window is closed

// Hides the messages that players send across all screens.
void g_settingScreenMsg(bool hide);
bool g_RefreshScreenMsg();  // whether they are hidden
