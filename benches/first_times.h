// What happens only once in a process is measured in one of its own.
#pragma once

// The client starts, draws the sign-in screen and ends.
inline constexpr const char* firstPictureOnly = "--first-picture-only";
int drawFirstPicture();

// The client opens every screen, and prints the seconds and the name of the slowest.
inline constexpr const char* firstOpeningsOnly = "--first-openings-only";
int tellFirstOpenings();
