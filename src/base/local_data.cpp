/*
 * Keeps the texts of each scope in memory, backed by one JSON file. Loading uses memory only; a
 * write goes through change(), which reads the file again, lays the values still unsaved over it,
 * applies the new one and writes the whole. What couldn't be written is tried again with the next
 * write, when the client ends and before the owner of scope 1 changes.
 */
#include "base/local_data.h"

#include <map>
#include <nlohmann/json.hpp>

#include "base/client.h"
#include "engine/files.h"
#include "engine/log.h"

namespace {

class Store {
 public:
  explicit Store(std::string fileName) : file(std::move(fileName)) { read(readSaved(file)); }

  // Tries again to save what didn't fit on the disk.
  void saveRest() {
    // An empty change is enough, since read() puts the unsaved values in before the file is
    // written.
    if (!unsaved.empty()) change([] {});
  }

  std::string load(std::string_view key) const {
    const auto found = values.find(key);
    return found == values.end() ? "" : found->second;
  }

  void store(std::string_view key, std::string_view value) {
    if (load(key) == value && !unsaved.contains(key)) return;
    change([&] { put(key, value); });
  }

  std::string keepFirst(const std::string& key, std::string_view value) {
    // The check has to be made inside the change, after the file was read again, to see a value
    // that another client saved meanwhile.
    change([&] {
      if (load(key).empty()) put(key, value);
    });
    // A key still listed here wasn't saved; its value is dropped from memory too, so that "" is
    // returned.
    if (unsaved.erase(key)) values.erase(key);
    return load(key);
  }

 private:
  void put(std::string_view key, std::string_view value) {
    values.insert_or_assign(std::string(key), std::string(value));
    unsaved.insert_or_assign(std::string(key), std::string(value));
  }

  // Applies a change to the file's present content, which other clients may have changed meanwhile.
  template <class Change>
  void change(Change apply) {
    // When saving fails, the change may be applied a second time, so it must give the same result
    // twice.
    const bool saved = changeSaved(file, [&](const std::optional<std::string>& content) {
      read(content);
      apply();
      return nlohmann::json(values).dump(1, ' ', false, nlohmann::json::error_handler_t::replace);
    });
    if (saved) unsaved.clear();
    else apply();
  }

  void read(const std::optional<std::string>& content) {
    try {
      if (content) values = nlohmann::json::parse(*content).get<decltype(values)>();
    } catch (const nlohmann::json::exception&) {
      setAside(file);
    }
    for (const auto& [key, value] : unsaved) values.insert_or_assign(key, value);
  }

  std::string file;
  std::map<std::string, std::string, std::less<>> values, unsaved;  // unsaved: the disk was full
};

std::optional<Store> character;

Store* storeOf(int scope) {
  static Store device("device.json");
  if (scope == 0) return &device;
  return character ? &*character : nullptr;
}

const Listening ending = clientEnds.listen([] {
  for (const int scope : {0, 1})
    if (Store* const store = storeOf(scope)) store->saveRest();
});

}  // namespace

std::string Load_Local_Data(int scope, std::string_view key) {
  const Store* store = storeOf(scope);
  return store ? store->load(key) : "";
}

void Save_Local_Data(int scope, std::string_view key, std::string_view value) {
  if (Store* store = storeOf(scope)) return store->store(key, value);
  reportProblem("nobody is in the world to keep ", key, " for");
}

std::string keepFirst(const std::string& key, std::string_view value) { return storeOf(0)->keepFirst(key, value); }

void setLocalDataOwner(std::int64_t characterId) {
  // Unsaved values live only in the store, so they get a last try before reset() discards it.
  if (character) character->saveRest();
  character.reset();
  if (characterId) character.emplace("characters/" + std::to_string(characterId) + ".json");
}
