// Friends and other players: what there is to know about them, and what can be done.
#pragma once
#include <cstdint>
#include <vector>

#include "engine/ref.h"

struct ChatPlayer;
struct WordChoice;

NodeRef UI_Friend_Main();  // nothing on the dragon ridge, where the player is told so
NodeRef UI_Friend_search();
NodeRef UI_FriendRecommend();
NodeRef openFriendRequests();  // the one that waits, or all of them

// What the player can do about another one, as a menu (screens/kit/word_menu.h).
std::vector<WordChoice> choicesAbout(const ChatPlayer&);
// The menu of a statue, or of somebody who is recommended. Nothing where there is nobody, or the hero himself.
NodeRef UI_PlayerStatue(const ChatPlayer&);
