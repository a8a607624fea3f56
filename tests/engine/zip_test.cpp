/*
 * Reads archives from memory and checks which files come out and whether the reader calls the
 * archive whole. One sound archive is the source of most others: the test renames its folder,
 * lowers the size limit, cuts it and changes single bytes. A second one, whose path leads out of
 * the target folder, must not count as whole.
 */
#include "engine/zip.h"

#include <gtest/gtest.h>

#include <map>

namespace {

// An archive with maps/light.txt: "light " forty times, compressed.
constexpr char bytes[] =
    "\x50\x4b\x03\x04\x14\x00\x00\x00\x08\x00\x00\x00\x21\x50\xda\xbc\xb4\x83\x0b\x00\x00\x00\xf0\x00\x00\x00\x0e"
    "\x00\x00\x00\x6d\x61\x70\x73\x2f\x6c\x69\x67\x68\x74\x2e\x74\x78\x74\xcb\xc9\x4c\xcf\x28\x51\xc8\x19\x31\x24"
    "\x00\x50\x4b\x01\x02\x14\x03\x14\x00\x00\x00\x08\x00\x00\x00\x21\x50\xda\xbc\xb4\x83\x0b\x00\x00\x00\xf0\x00"
    "\x00\x00\x0e\x00\x00\x00\x00\x00\x00\x00\x00\x00\x00\x00\x80\x01\x00\x00\x00\x00\x6d\x61\x70\x73\x2f\x6c\x69"
    "\x67\x68\x74\x2e\x74\x78\x74\x50\x4b\x05\x06\x00\x00\x00\x00\x01\x00\x01\x00\x3c\x00\x00\x00\x37\x00\x00\x00"
    "\x00\x00";
// An archive with ../light.txt
constexpr char leadingOut[] =
    "\x50\x4b\x03\x04\x14\x00\x00\x00\x08\x00\x00\x00\x21\x50\x83\x16\xdc\x8c\x03\x00\x00\x00\x01\x00\x00\x00\x0c"
    "\x00\x00\x00\x2e\x2e\x2f\x6c\x69\x67\x68\x74\x2e\x74\x78\x74\xab\x00\x00\x50\x4b\x01\x02\x14\x03\x14\x00\x00"
    "\x00\x08\x00\x00\x00\x21\x50\x83\x16\xdc\x8c\x03\x00\x00\x00\x01\x00\x00\x00\x0c\x00\x00\x00\x00\x00\x00\x00"
    "\x00\x00\x00\x00\x80\x01\x00\x00\x00\x00\x2e\x2e\x2f\x6c\x69\x67\x68\x74\x2e\x74\x78\x74\x50\x4b\x05\x06\x00"
    "\x00\x00\x00\x01\x00\x01\x00\x3a\x00\x00\x00\x2d\x00\x00\x00\x00\x00";

struct Unzipped {
  bool whole;
  std::map<std::string, std::string> files;
};
// Asks whole() only after next() has returned nothing, because the verdict is about the entire
// archive. Of two files with the same path, the later would replace the earlier.
Unzipped unpack(const std::string& archive, std::size_t most = 1000) {
  ZipReader zip(archive, most);
  Unzipped result{};
  while (const std::optional<ZipReader::File> file = zip.next()) result.files[file->path] = file->content;
  result.whole = zip.whole();
  return result;
}

TEST(Zip, GivesTheFilesOfSoundArchivesOnly) {
  // The explicit length keeps the zeros inside the archive and drops the one that ends the
  // literal.
  const std::string archive(bytes, sizeof bytes - 1);
  const Unzipped sound = unpack(archive);
  EXPECT_TRUE(sound.whole);
  ASSERT_TRUE(sound.files.contains("maps/light.txt"));
  EXPECT_EQ(sound.files.at("maps/light.txt").size(), 240u);

  std::string fromWindows = archive;
  // The name stands twice, before the file's data and in the directory at the end. A changed place
  // no longer matches, so the search moves on although nothing advances the position.
  for (std::size_t at = 0; (at = fromWindows.find("maps/", at)) != std::string::npos;) fromWindows[at + 4] = '\\';
  EXPECT_TRUE(unpack(fromWindows).files.contains("maps/light.txt"));

  // From Chinese Windows; 乗 contains the code of a backslash, and 图 is the UTF-8 of another letter.
  for (const auto& [bytes, folder] :
       {std::pair("\x81\x5C\xBD\xA3", "乗剑"), {"\xCD\xBC\xCD\xBC", "图图"}, {"\xE5\x9B\xBE_", "图_"}}) {
    std::string named = archive;
    // Four bytes replace four, so the lengths stored in the archive stay right.
    for (std::size_t at = 0; (at = named.find("maps/", at)) != std::string::npos;) named.replace(at, 4, bytes);
    EXPECT_TRUE(unpack(named).files.contains(folder + std::string("/light.txt"))) << folder;
  }

  // One byte less than the content, which has 40 * 6 = 240.
  EXPECT_FALSE(unpack(archive, 239).whole);
  EXPECT_FALSE(unpack(std::string(leadingOut, sizeof leadingOut - 1)).whole);
  EXPECT_FALSE(unpack("").whole);
  // Wherever the archive is cut off or changed, only correct content is returned.
  for (std::size_t at = 0; at < archive.size(); ++at) {
    unpack(archive.substr(at));
    unpack(archive.substr(0, at));
    std::string changed = archive;
    changed[at] = static_cast<char>(changed[at] ^ 0x41);
    // The path isn't compared, since the changed byte may lie in the name. An archive that gives
    // no files passes too.
    for (const auto& [path, content] : unpack(changed).files) EXPECT_EQ(content, sound.files.at("maps/light.txt"));
  }
}

}  // namespace
