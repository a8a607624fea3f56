// What is made of shipped files, and has to be made anew once an update has come.
#pragma once
#include <memory>
#include <vector>

// Changes with addUpdates(): others may lie in the place of files that were read before.
int filesGeneration();

// Read when it is first asked for, and anew after an update. Widgets may go on using what was read before.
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
