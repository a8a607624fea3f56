#include "base/local_data.h"

#include <map>
#include <nlohmann/json.hpp>

#include "engine/files.h"
#include "engine/log.h"

namespace {

class Store {
 public:
  explicit Store(std::string fileName) : file(std::move(fileName)) { read(); }

  std::string load(std::string_view key) const {
    const auto found = values.find(key);
    return found == values.end() ? "" : found->second;
  }

  bool isKept(std::string_view key) const { return !unsaved.contains(key); }

  void renew() {
    read();
    for (const auto& [changed, to] : unsaved) values.insert_or_assign(changed, to);
  }

  void store(std::string_view key, std::string_view value) {
    if (load(key) == value && isKept(key)) return;
    unsaved.insert_or_assign(std::string(key), std::string(value));
    renew();
    if (save(file, nlohmann::json(values).dump(1, ' ', false, nlohmann::json::error_handler_t::replace))) unsaved.clear();
  }

 private:
  void read() {
    const std::optional<std::string> content = readSaved(file);
    if (!content) return;
    try {
      values = nlohmann::json::parse(*content).get<decltype(values)>();
    } catch (const nlohmann::json::exception&) {
      setAside(file);
    }
  }

  std::string file;
  std::map<std::string, std::string, std::less<>> values, unsaved;  // the disk was full
};

std::optional<Store> character;

Store* storeOf(int scope) {
  static Store device("device.json");
  if (scope == 0) return &device;
  return character ? &*character : nullptr;
}

}  // namespace

std::string Load_Local_Data(int scope, std::string_view key) {
  const Store* store = storeOf(scope);
  return store ? store->load(key) : "";
}

void Save_Local_Data(int scope, std::string_view key, std::string_view value) {
  if (Store* store = storeOf(scope)) return store->store(key, value);
  reportProblem("nobody is in the world to keep ", key, " for");
}

bool isKept(int scope, std::string_view key) {
  const Store* store = storeOf(scope);
  return store && store->isKept(key);
}

void renewDeviceData() { storeOf(0)->renew(); }

void setLocalDataOwner(std::int64_t characterId) {
  character.reset();
  if (characterId) character.emplace("characters/" + std::to_string(characterId) + ".json");
}
