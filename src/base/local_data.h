// Short texts that are kept from one start of the client to the next.
#pragma once
#include <cstdint>
#include <string>
#include <string_view>

// Scope 0 belongs to the device, 1 to the character. A key that was never stored is "".
std::string Load_Local_Data(int scope, std::string_view key);
void Save_Local_Data(int scope, std::string_view key, std::string_view value);
// Keeps the value for the device if nothing is kept under this key yet, be it by another client. Returns what is kept now; "" when
// the disk is full.
std::string keepFirst(const std::string& key, std::string_view value);

// Whose data scope 1 is: set when the character enters the world, and 0 at logout.
void setLocalDataOwner(std::int64_t characterId);
