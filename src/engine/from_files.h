// Data that is built from shipped files, and built again after an update.
#pragma once
#include <memory>
#include <vector>

// Changes with addUpdates() and addPacks(), since their files may replace others that were read before.
int filesGeneration();

// Built when it is first used, and again after an update. Widgets can go on using the old data.
template <class T>
class FromFiles {
 public:
  explicit FromFiles(T (*read)()) : read(read) {}
  const T& operator*() {
    if (readings.empty() || generation != filesGeneration()) {
      generation = filesGeneration();
      readings.push_back(std::unique_ptr<const T>(new T(read())));
    }
    return *readings.back();
  }
  const T* operator->() { return &**this; }

 private:
  T (*read)();
  std::vector<std::unique_ptr<const T>> readings;
  int generation = 0;
};
