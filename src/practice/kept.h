// Saves the numbers and flags of a protocol message with a character. The key of each value is its field number.
#pragma once
#include <google/protobuf/message.h>

#include <cstdint>
#include <map>

// Returns a saved number, which is `atFirst` until it is changed.
inline int& keptFrom(int atFirst, std::map<int, int>& kept, int key) { return kept.try_emplace(key, atFirst).first->second; }

// Returns data of a character that isn't saved, but stays until the client ends, also while the character isn't in the world.
template <class T>
T& remembered(std::int64_t character) {
  static auto& all = *new std::map<std::int64_t, T>;
  return all[character];
}

void keep(std::map<int, int>& kept, const google::protobuf::Message& told);
void recall(const std::map<int, int>& kept, google::protobuf::Message& told);  // leaves fields alone that were never saved
