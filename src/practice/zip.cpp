/*
 * Builds a ZIP archive with one stored file in memory: first the local header with the content,
 * then the directory entry, then the end record, which needs the lengths of both.
 */
#include "practice/zip.h"

#include <zlib.h>

#include <cstdint>

namespace {

// The lowest byte comes first, as ZIP demands: number(10, 2) gives the bytes 0A 00.
std::string number(std::uint32_t value, int bytes) {
  std::string low;
  for (; bytes-- > 0; value >>= 8) low += static_cast<char>(value & 0xFF);
  return low;
}

}  // namespace

// The file is stored without compression.
std::string zipOf(const std::string& path, const std::string& content) {
  const auto size = static_cast<std::uint32_t>(content.size());
  const auto sum = crc32(0, reinterpret_cast<const Bytef*>(content.data()), size);
  // Both headers contain this same run of fields. The size appears twice because stored data keeps
  // its length.
  const std::string about = number(10, 2) + number(0, 2) + number(0, 2) + number(0, 4) +
                            number(static_cast<std::uint32_t>(sum), 4) + number(size, 4) + number(size, 4) +
                            number(static_cast<std::uint32_t>(path.size()), 2) + number(0, 2);
  const std::string file = "PK\3\4" + about + path + content;
  const std::string entry =
      "PK\1\2" + number(10, 2) + about + number(0, 2) + number(0, 2) + number(0, 2) + number(0, 4) + number(0, 4) + path;
  return file + entry + "PK\5\6" + number(0, 4) + number(1, 2) + number(1, 2) +
         number(static_cast<std::uint32_t>(entry.size()), 4) + number(static_cast<std::uint32_t>(file.size()), 4) + number(0, 2);
}
