// The practice world: the operator's servers in small, inside the client, so that it can be played with
// nothing else.
#pragma once

// Called at the start of the client, before it asks any server. Does nothing where the operator has his own.
void startPractice();

// Its parts.
inline constexpr char practiceHost[] = "practice";  // address of all its game servers
void startWebServices();
void startGameServer();
