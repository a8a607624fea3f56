// Talking with other players.
#pragma once
#include <string_view>

#include "engine/ref.h"

struct ChatPlayer;
struct ItemRecord;

NodeRef UI_ChatManager();
void CloseUI_ChatManager();
NodeRef GetChatMainNode();  // nothing while the window is closed

// These open the window where it isn't open.
void setChatTarget(const ChatPlayer&);  // the player whispers to him, until he chooses somebody else
void openWhispers();                    // what others have whispered to him
void showInChat(const ItemRecord&);     // one of the hero's items, in what he is about to say

bool InitUI_ChatManager_INPUTBOX(std::string_view text);  // joins what the player is typing; false while it is closed

// What players send across all screens, unless this player doesn't want it.
void g_settingScreenMsg(bool hide);
bool g_RefreshScreenMsg();  // it is hidden
