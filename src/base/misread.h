#pragma once
#include <string_view>

// Somebody has written words where the client wants a number, such as "免费" for a price: the log names the table's cell, once.
// Only its use tells, for many columns hold both.
void reportWords(std::string_view cell);
