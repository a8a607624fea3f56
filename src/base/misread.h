#pragma once
#include <string_view>

// Logs that a table's cell holds words where the client needs a number, such as "免费" for a price. Each cell is logged once, when
// it is first used as a number: tables can't be checked earlier, since many columns may hold both.
void reportWords(std::string_view cell);
