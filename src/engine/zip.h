// Reads zip archives in memory.
#pragma once
#include <cstdint>
#include <optional>
#include <string>

class ZipReader {
 public:
  // An archive that would unpack to more than `mostBytes` counts as broken.
  ZipReader(std::string archive, std::size_t mostBytes);

  // The path is relative and never leads out of the folder that the archive is unpacked to.
  struct File {
    std::string path, content;
  };
  std::optional<File> next();  // nothing at the end, and if the archive is broken or a path leads out of that folder
  bool whole() const { return left == 0; }

 private:
  std::string archive;
  std::size_t mostBytes, entry = 0;
  std::uint32_t left = 1;  // number of files not read yet
};
