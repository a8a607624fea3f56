// What a feature tells the player, kept with his character: its plain numbers and yeses, by the message's
// fields.
#pragma once
#include <google/protobuf/message.h>

#include <cstdint>
#include <map>

// A number of his, and what it is when he first comes.
inline int& keptFrom(int atFirst, std::map<int, int>& kept, int key) {
  return kept.try_emplace(key, atFirst).first->second;
}

// What others remember of a character while he is gone, until the client ends.
template <class T>
T& remembered(std::int64_t character) {
  static auto& all = *new std::map<std::int64_t, T>;
  return all[character];
}

void keep(std::map<int, int>& kept, const google::protobuf::Message& told);
void recall(const std::map<int, int>& kept, google::protobuf::Message& told);  // leaves what was never kept
