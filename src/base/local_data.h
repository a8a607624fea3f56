// Short texts that are saved on the device.
#pragma once
#include <cstdint>
#include <string>
#include <string_view>

// Scope 0 belongs to the device, scope 1 to the character. A key that was never saved reads as "".
std::string Load_Local_Data(int scope, std::string_view key);
void Save_Local_Data(int scope, std::string_view key, std::string_view value);
// Saves a value for the device unless the key has one already, which another running client may have saved. Returns the value
// that is saved now, or "" if it can't be saved.
std::string keepFirst(const std::string& key, std::string_view value);

// Sets whose data scope 1 is: called when a character enters the world, and with 0 at logout.
void setLocalDataOwner(std::int64_t characterId);
