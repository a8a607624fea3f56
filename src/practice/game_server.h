#pragma once
#include <memory>

#include "engine/stream.h"

// Plays the game server for this client, in place of the one before.
void visitPracticeServer(std::unique_ptr<Stream> client);
