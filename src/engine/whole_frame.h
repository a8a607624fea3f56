// Pictures that have never been shown come some frames late. Where something takes the place of a whole screen, that would be
// seen as a flash: its first frame waits for them.
#pragma once

void nextFrameIsWhole();
