// The window that players see.
#pragma once
#include <string>

// Runs the client until the player closes the window or the client ends itself. Returns 1 and says why when
// there can be no window.
int runWindow(const std::string& title);

void endClient();        // after this frame
void setFrameRate(int);  // 30 or 60
