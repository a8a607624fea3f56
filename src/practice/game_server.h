#pragma once
#include <memory>

#include "engine/stream.h"

// Plays the game server for this client, in place of the one before. One of them is there for the matches of
// the season of teams of three.
void visitPracticeServer(std::unique_ptr<Stream> client, bool forMatches = false);
bool isMatchServer();  // the one that is visited now
struct PracticeCharacter* presentCharacter();  // who plays there; nothing before he has signed in

inline constexpr char matchHost[] = "practice-match";
