// Some things only happen once in a process, so each of them is measured in a process of its own.
#pragma once

// Starts the client, draws the sign-in screen and ends.
inline constexpr const char* firstPictureOnly = "--first-picture-only";
int drawFirstPicture();

// Opens every screen once, and prints the time of the slowest one in seconds and its name.
inline constexpr const char* firstOpeningsOnly = "--first-openings-only";
int tellFirstOpenings();
