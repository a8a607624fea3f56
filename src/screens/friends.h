// The player's friends, and the menu of what he can do about other players.
#pragma once
#include <cstdint>
#include <vector>

#include "engine/ref.h"

struct ChatPlayer;
struct WordChoice;

NodeRef UI_Friend_Main();  // on the dragon ridge it returns nothing, and the player is told why
NodeRef UI_Friend_search();
NodeRef UI_FriendRecommend();
NodeRef openFriendRequests();  // asks about the only request, or lists them if there are several

// Returns the entries of the menu for another player (screens/kit/word_menu.h).
std::vector<WordChoice> choicesAbout(const ChatPlayer&);
// The menu for a statue or a recommended player. Returns nothing for an empty place and for the hero himself.
NodeRef UI_PlayerStatue(const ChatPlayer&);
