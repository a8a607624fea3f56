// Shows the player how something is done, step by step.
#pragma once

void PlayGuide(int number, bool masked);  // masked: he can't do anything else meanwhile
