// Saves the numbers and flags of a protocol message with a character. The key of each value is its field number.
#pragma once
#include <google/protobuf/message.h>

#include <algorithm>
#include <cstdint>
#include <map>
#include <string>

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

// The same for the latest entries of a log. Each of them has a place of its own in `grown`: the log's name and a number.
template <class Entries>
void keep(std::map<std::string, std::map<int, int>>& grown, const std::string& log, const Entries& entries) {
  constexpr int most = 20;
  const int older = std::max(0, entries.size() - most);
  for (int i = older; i < entries.size(); ++i) keep(grown[log + std::to_string(i - older)], entries[i]);
}
template <class Entries>
void recall(std::map<std::string, std::map<int, int>>& grown, const std::string& log, Entries& entries) {
  for (int i = 0; grown.contains(log + std::to_string(i)); ++i) recall(grown[log + std::to_string(i)], *entries.Add());
}
