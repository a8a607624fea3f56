// A bench that is a process of its own: the client starts, draws the sign-in screen once and ends.
#pragma once

inline constexpr const char* firstPictureOnly = "--first-picture-only";
int drawFirstPicture();
