// Zip archives that lie in memory.
#pragma once
#include <cstdint>
#include <optional>
#include <string>

class ZipReader {
 public:
  // What would unpack to more than `mostBytes` counts as broken.
  ZipReader(std::string archive, std::size_t mostBytes);

  // Its path stays below the folder that the archive is unpacked to.
  struct File {
    std::string path, content;
  };
  std::optional<File> next();  // none at the end, nor where the archive is broken or leads out of that folder
  bool whole() const { return left == 0; }

 private:
  std::string archive;
  std::size_t mostBytes, entry = 0;
  std::uint32_t left = 1;  // files that are still to come
};
