#include "state/archives.h"

#include "engine/files.h"
#include "engine/zip.h"

namespace {

constexpr std::size_t largestContent = 256 << 20;

}  // namespace

bool isWhole(const std::string& archive) {
  const std::optional<std::string> content = readSaved(archive);
  return content && unzip(*content, largestContent, [](std::string_view, const std::string&) {});
}

bool unpack(const std::string& archive, const std::string& folder) {
  const std::optional<std::string> content = readSaved(archive);
  bool saved = true;
  return content && unzip(*content, largestContent, [&](std::string_view path, const std::string& file) {
           saved = saved && save(folder + std::string(path), file);
         }) && saved;
}
