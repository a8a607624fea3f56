// The window that players see.
#pragma once
#include <functional>
#include <string>

// Runs the client until the player closes the window or the client ends itself. Returns 1 and says why when
// there can be no window.
int runWindow(const std::string& title);

// Tells the player why there is no game, and the log what is behind it. Returns 1, as the client then does.
int cannotStart(const std::string& title, const std::string& forPlayer, const std::string& forLog);

void endClient();        // after this frame
void setFrameRate(int);  // 30 or 60

// Sees each frame before the player does, as long as its pixels can be read; for tests.
void watchFrames(std::function<void()>);
