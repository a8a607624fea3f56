// New pictures appear some frames late, since they are loaded in the background. When the whole screen changes, that would look
// like a flash; so its first frame waits for them.
#pragma once

void nextFrameIsWhole();
