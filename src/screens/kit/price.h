// Prices in texts name their currency by its picture.
#pragma once
#include <string>
#include <string_view>

inline constexpr std::string_view ingotPicture = "</Tres/UIEditor/Ostrel/property/iconyuanbao.png,0,-12T/>";

// "caption" and "amount" are markup.
inline std::string inIngots(std::string_view caption, std::string_view amount) {
  return std::string(caption) + std::string(ingotPicture) + std::string(amount);
}
