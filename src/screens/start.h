// From the start of the client into the world, and back out of it.
#pragma once
#include <string>

#include "engine/ref.h"

NodeRef UI_LoginPCTest();  // the sign-in, with which the client begins

// Ends the login, whatever is going on, and goes back to the sign-in. What belongs to the device stays.
void g_LogOutGame();
// Plays on at another game server, without the sign-in between; without an address, logs in again at the
// chosen one.
void g_SkipServer(const std::string& address = "", int port = 0);
