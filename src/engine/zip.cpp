/*
 * Unpacks a zip archive held in memory, one file per call of next(). The constructor finds the
 * record at the archive's end, which tells where the list of entries starts and how many there
 * are. next() follows that list, checks each entry and unpacks its data. `entry` and `left` move
 * on only past folders and returned files, so after a failure next() fails again at the same entry
 * and whole() stays false.
 */
#include "engine/zip.h"

#include <zlib.h>

#include <algorithm>
#include <cstdint>
#include <optional>

#include "engine/system.h"
#include "engine/utf8.h"

namespace {

constexpr int stored = 0, deflated = 8;

// Reads little-endian numbers. Beyond the end they read as 0.
class Bytes {
 public:
  explicit Bytes(std::string_view all) : all(all) {}
  std::uint32_t number(std::size_t at, int bytes) const {
    std::uint32_t value = 0;
    for (int i = bytes; i-- > 0;) value = value << 8 | (at + i < all.size() ? static_cast<unsigned char>(all[at + i]) : 0);
    return value;
  }
  std::optional<std::string_view> part(std::size_t at, std::size_t size) const {
    // Compares by subtraction, because `at + size` could overflow.
    if (at > all.size() || size > all.size() - at) return {};
    return all.substr(at, size);
  }

 private:
  std::string_view all;
};

std::optional<std::string> inflated(std::string_view packed, std::size_t size) {
  std::string content(size, '\0');
  z_stream stream{};
  // Negative window bits mean raw deflate data without zlib's header, as zip archives hold it.
  if (inflateInit2(&stream, -MAX_WBITS) != Z_OK) return {};
  stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(packed.data()));
  stream.avail_in = static_cast<uInt>(packed.size());
  stream.next_out = reinterpret_cast<Bytef*>(content.data());
  stream.avail_out = static_cast<uInt>(size);
  // The buffer has just the size that the entry states: longer data never reaches its end, and
  // shorter data fails the comparison.
  const bool whole = inflate(&stream, Z_FINISH) == Z_STREAM_END && stream.total_out == size;
  inflateEnd(&stream);
  return whole ? std::optional(std::move(content)) : std::nullopt;
}

// Expects slashes only, so next() replaces backslashes first. "a..b" passes; "a/../b" doesn't,
// though it would stay inside.
bool leadsOut(std::string_view path) {
  return path.starts_with('/') || path.find(':') != path.npos || path == ".." || path.starts_with("../") ||
         path.ends_with("/..") || path.find("/../") != path.npos;
}

// Programs on Chinese Windows write names in GBK. Some of these, such as 图, could be UTF-8 as well, but not as Chinese characters.
constexpr int saidToBeUtf8 = 0x800;
// 图 is E5 9B BE in UTF-8, which has a byte from E0 on. In GBK it is CD BC: valid UTF-8, but
// without such a byte, so it is converted.
std::string nameOf(std::string_view bytes, bool isSaidToBeUtf8) {
  const auto isChinese = [](char byte) { return static_cast<unsigned char>(byte) >= 0xE0; };
  return isSaidToBeUtf8 || (isUtf8(bytes) && std::ranges::any_of(bytes, isChinese)) ? std::string(bytes) : gbkToUtf8(bytes);
}

constexpr std::size_t endSize = 22, entrySize = 46, headerSize = 30;

}  // namespace

ZipReader::ZipReader(std::string given, std::size_t mostBytes) : archive(std::move(given)), mostBytes(mostBytes) {
  const std::size_t end = archive.rfind("PK\5\6");
  if (end == archive.npos || archive.size() - end < endSize) return;
  const Bytes bytes(archive);
  entry = bytes.number(end + 16, 4);
  left = bytes.number(end + 10, 2);
}

std::optional<ZipReader::File> ZipReader::next() {
  const Bytes bytes(archive);
  for (; left > 0; --left) {
    const auto sign = bytes.part(entry, 4);
    if (!sign || *sign != "PK\1\2") return {};
    const std::uint32_t method = bytes.number(entry + 10, 2), sum = bytes.number(entry + 16, 4),
                        packedSize = bytes.number(entry + 20, 4), size = bytes.number(entry + 24, 4),
                        nameSize = bytes.number(entry + 28, 2), header = bytes.number(entry + 42, 4);
    const auto name = bytes.part(entry + entrySize, nameSize);
    // The header before the data has its own name and extra field, whose lengths can differ from
    // those in the list.
    const auto packed = bytes.part(header + headerSize + bytes.number(header + 26, 2) + bytes.number(header + 28, 2), packedSize);
    if (!name) return {};
    std::string path = nameOf(*name, bytes.number(entry + 8, 2) & saidToBeUtf8);
    std::ranges::replace(path, '\\', '/');  // some programs on Windows write backslashes
    // The size is checked before inflated() reserves that much memory.
    if (leadsOut(path) || !packed || size > mostBytes || (method != stored && method != deflated)) return {};
    const std::size_t following = entry + entrySize + nameSize + bytes.number(entry + 30, 2) + bytes.number(entry + 32, 2);
    if (!path.ends_with('/')) {  // no folder
      std::optional<std::string> content = method == deflated ? inflated(*packed, size) : std::string(*packed);
      if (!content || content->size() != size ||
          crc32(0, reinterpret_cast<const Bytef*>(content->data()), static_cast<uInt>(size)) != sum)
        return {};
      // `mostBytes` is what remains for later files: of 100 bytes, a file of 60 leaves 40, and one
      // of 50 is then refused.
      mostBytes -= size;
      entry = following;
      --left;
      return File{std::move(path), std::move(*content)};
    }
    entry = following;
  }
  return {};
}
