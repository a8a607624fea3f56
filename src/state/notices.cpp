/*
 * Downloads the notices as JSON and keeps them for getNotices. The answer comes later, so callers
 * wait for noticesTold.
 */
#include "state/notices.h"

#include <nlohmann/json.hpp>

#include "base/settings.h"
#include "engine/http.h"

using nlohmann::json;

namespace {

std::vector<NoticeRecord> notices;

std::string textIn(const json& notice, const char* member) {
  const auto found = notice.find(member);
  return found != notice.end() && found->is_string() ? found->get<std::string>() : "";
}

}  // namespace

const std::vector<NoticeRecord>& getNotices() { return notices; }

void askForNotices() {
  // [{"title": "...", "text": "..."}]
  httpGet(UtiltityTool.accountAddress("GetInfo/Notices.json"), [](const std::string& answer) {
    // With false, a broken answer throws no exception but gives a discarded value, which isn't an
    // array.
    const json told = json::parse(answer, nullptr, false);
    if (!told.is_array()) return;  // no valid answer: the known notices stay
    notices.clear();
    for (const json& notice : told)
      if (notice.is_object()) notices.push_back({textIn(notice, "title"), textIn(notice, "text")});
    std::erase_if(notices, [](const NoticeRecord& notice) { return notice.title.empty() || notice.text.empty(); });
    // A valid answer without usable notices empties the list, yet fires no event.
    if (!notices.empty()) noticesTold();
  });
}
