#pragma once
#include <string>

// If the hero leads the guild, returns a text which says that he gains no contribution by giving, or pays none for taking.
// Returns "" for other members.
std::string exceptionForLeaders(bool giving);
