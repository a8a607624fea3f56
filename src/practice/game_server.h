// The practice game server, which runs inside the client.
#pragma once
#include <memory>

#include "engine/stream.h"

// Begins to serve this client, in place of the one before. `forMatches`: as the separate server on which the season matches of
// teams of three are played.
void visitPracticeServer(std::unique_ptr<Stream> client, bool forMatches = false);
bool isMatchServer();                          // whether the client is connected to the server for matches
struct PracticeCharacter* presentCharacter();  // the character that is played now; nullptr before the login

inline constexpr char matchHost[] = "practice-match";
