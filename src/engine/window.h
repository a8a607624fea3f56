// The client's window.
#pragma once
#include <functional>
#include <string>

// Runs the client until the player closes the window or endClient() is called. Returns 1, after telling the player why, if no
// window can be opened.
int runWindow(const std::string& title);

// Tells the player why the client can't start, and logs the cause. Returns 1, the client's exit code.
int cannotStart(const std::string& title, const std::string& forPlayer, const std::string& forLog);

void endClient();        // after this frame
void setFrameRate(int);  // 30 or 60

// Calls the function after each frame, while its pixels can still be read. For tests.
void watchFrames(std::function<void()>);
