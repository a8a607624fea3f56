/*
 * Fetches the game servers of the account's area, keeps them in `servers` and picks the one to
 * propose. GetServerList() raises `fetches` for a new list; callbacks compare the number they
 * captured with it and drop their answer if another list has been asked for since. Answers become
 * records through readServerList(), and serverListChanged tells listeners to look again. The
 * servers entered on this device are saved as ids only and looked up in the current list.
 */
#include "state/server_list.h"

#include <algorithm>
#include <charconv>
#include <map>
#include <nlohmann/json.hpp>
#include <optional>

#include "base/local_data.h"
#include "base/random.h"
#include "base/settings.h"
#include "base/text.h"
#include "engine/http.h"
#include "state/session.h"

namespace {

std::vector<ServerRecord> servers;
bool arrived = false;
int assigned = -1;
std::string listAsked;  // the address of the list that is there or awaited
int fetches = 0;        // counts the lists asked for; answers for earlier ones are ignored
double askedAt = 0;     // run time

// Blank text gives an empty view: the first search finds nothing, so min() limits the cut to the
// whole text, and then npos + 1 wraps round to 0.
std::string_view trimmed(std::string_view text) {
  constexpr std::string_view blanks = " \t\r\n";
  text.remove_prefix(std::min(text.find_first_not_of(blanks), text.size()));
  return text.substr(0, text.find_last_not_of(blanks) + 1);
}

// The number must fill the text apart from blanks around it: " 12 " gives 12, while "12a", "" and
// a number too big for int give nothing.
std::optional<int> wholeNumber(std::string_view text) {
  text = trimmed(text);
  int number = 0;
  const auto [stop, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  if (text.empty() || error != std::errc() || stop != text.data() + text.size()) return {};
  return number;
}

// Fields may come as numbers or as texts. A record without an id is invalid.
std::optional<ServerRecord> record(int position, std::string_view id, std::string_view ip, std::string_view port,
                                   std::string_view name, std::string_view state) {
  // A state that isn't a number is kept as words, with state 0, for whyClosed() to show. A bad
  // port becomes 0 and doesn't cost the record.
  const std::optional<int> number = wholeNumber(id), stateNumber = wholeNumber(state);
  if (!number) return {};
  return ServerRecord{.position = position,
                      .id = *number,
                      .name = std::string(trimmed(name)),
                      .ip = std::string(trimmed(ip)),
                      .port = wholeNumber(port).value_or(0),
                      .state = stateNumber.value_or(0),
                      .stateWords = stateNumber ? "" : std::string(trimmed(state))};
}

std::vector<ServerRecord> readText(std::string_view answer) {
  std::vector<ServerRecord> list;
  int position = 0;
  for (const Cell entry : Split(answer, ";")) {
    // Counts broken entries too, so the others keep their place in the operator's list: if the
    // second of three is broken, the third still has position 3.
    ++position;
    const Pieces fields = Split(entry, ",");
    if (fields.size() < 5) continue;
    if (auto server = record(position, fields[0], fields[1], fields[2], fields[3], fields[4])) list.push_back(std::move(*server));
  }
  return list;
}

std::vector<ServerRecord> readJson(std::string_view answer) {
  using nlohmann::json;
  const json list = json::parse(answer, nullptr, /*allow_exceptions=*/false);
  if (!list.is_structured()) return {};

  // A JSON object hands out its keys in the order of texts, "10" before "2". This map puts them in
  // the order of numbers.
  std::map<int, ServerRecord> byPosition;
  int place = 0;
  for (const auto& [key, entry] : list.items()) {
    ++place;
    const std::optional<int> position = list.is_array() ? place : wholeNumber(key);
    if (!position || !entry.is_object()) continue;
    // Lets record() read both forms, 7 and "7". Strings are taken by get(), since dump() would
    // leave the quotes on them.
    const auto text = [&entry = entry](const char* member) {
      const auto found = entry.find(member);
      if (found == entry.end() || found->is_null() || found->is_structured()) return std::string();
      return found->is_string() ? found->get<std::string>() : found->dump();
    };
    if (auto server = record(*position, text("id"), text("ip"), text("port"), text("name"), text("state")))
      byPosition.insert_or_assign(*position, std::move(*server));
  }
  std::vector<ServerRecord> inOrder;
  for (auto& [position, server] : byPosition) inOrder.push_back(std::move(server));
  return inOrder;
}

bool onIos() { return UtiltityTool.targetPlatform == Platform::iPhone || UtiltityTool.targetPlatform == Platform::iPad; }

std::string listAddress() {
  const BuildSettings& build = UtiltityTool;
  if (build.testerMode()) return build.accountAddress("VAndroidApi/serverlist_perview.php");
  if (build.targetPlatform == Platform::android) return build.accountAddress(build.ANDROIDserverListUrl);
  if (build.targetPlatform == Platform::windows) return build.accountAddress(build.WINDOWSserverListUrl);
  return build.accountAddress(build.iosDebug ? build.IOSserverListUrlGS : build.IOSserverListUrl);
}

std::string assignedRangeAddress() {
  if (onIos()) return UtiltityTool.accountAddress("VAppleApi/guidarea/guidarea.php");
  const int area = UtiltityTool.targetPlatform == Platform::android ? wholeNumber(LOGIN_DATA.AreaID).value_or(0) : 0;
  return UtiltityTool.accountAddress("VAndroidApi/guidarea/guidarea" + std::to_string(area) + ".php");
}

// Draws a position from a range such as "3-7". "-1": new players may go anywhere.
int drawAssigned(std::string_view range) {
  const Pieces ends = Split(range, "-");
  const std::optional<int> first = wholeNumber(ends[0]), last = wholeNumber(ends[1]);
  if (ends.size() != 2 || !first || !last || *first > *last) return -1;
  return randomNumber(*first, *last);
}

void askForList(int fetch) {
  // A list that is no longer wanted isn't requested again.
  const auto willDo = [=](const std::string& answer) { return fetch != fetches || !readServerList(answer).empty(); };
  httpGetPatiently(listAsked, willDo, [=](const std::string& answer) {
    if (fetch != fetches) return;
    servers = readServerList(answer);
    if (servers.empty()) {
      listAsked.clear();  // so that the next call asks again
      return serverListFailed();
    }
    arrived = true;
    serverListChanged();
  });
}

// An id that isn't a number equals no server's id and gives nullptr. The pointer leads into
// `servers` and is void once a new answer replaces the list.
const ServerRecord* findServer(std::string_view id) {
  const std::optional<int> number = wholeNumber(id);
  const auto found = std::ranges::find_if(servers, [&](const ServerRecord& server) { return server.id == number; });
  return found == servers.end() ? nullptr : &*found;
}

// Puts the entered server in front and drops its earlier mention: entering 5 with "3,5,7" saved
// gives "5,3,7". `count` starts at 1 for that server and isn't raised for the duplicate, so at
// most 19 others follow.
void rememberServer() {
  constexpr int kept = 20;
  const std::string entered = std::to_string(LOGIN_DATA.server), earlier = Load_Local_Data(0, "ServerListStr");
  std::string own = entered;
  int count = 1;
  for (const Cell id : Split(earlier, ","))
    if (id.text() != entered && count++ < kept) own += "," + id;
  Save_Local_Data(0, "ServerChoice", entered);
  Save_Local_Data(0, "ServerListStr", own);
}
// LOGIN_DATA.server stays the same during a login to another GameServer, so such a visit, as for a
// match, isn't remembered as a choice.
const Listening newcomer = characterWanted.listen(rememberServer), returned = worldOpen.listen(rememberServer);

}  // namespace

const bool& HAS_GET_SERVER_LIST = arrived;

// For the same address, the list at hand is reported at once, and renewed only if the last request
// is over 60 seconds old. Another address starts from nothing, so that servers of the old area
// can't be chosen meanwhile.
void GetServerList() {
  const std::string address = listAddress();
  constexpr double fresh = 60;
  if (address == listAsked) {
    if (runTime() > askedAt + fresh) renewServerList();
    return serverListChanged();
  }
  listAsked = address;
  askedAt = runTime();
  servers.clear();
  arrived = false;
  assigned = -1;
  const int fetch = ++fetches;
  httpGet(assignedRangeAddress(), [=](const std::string& answer) {
    if (fetch != fetches) return;
    assigned = drawAssigned(answer);
    // The two answers may come in either order. If the list came first, listeners have seen it
    // without the assigned position and must look again; otherwise the list's own event follows.
    if (arrived) serverListChanged();
  });
  askForList(fetch);
  serverListChanged();
}

void renewServerList() {
  if (!arrived) return;  // it is on its way
  askedAt = runTime();
  // Takes the current number without raising it: a renewal belongs to the same list and becomes
  // void only when GetServerList() asks for another.
  httpGet(listAsked, [fetch = fetches](const std::string& answer) {
    std::vector<ServerRecord> news = readServerList(answer);
    if (fetch != fetches || news.empty()) return;
    servers = std::move(news);
    serverListChanged();
  });
}

const std::vector<ServerRecord>& getServerList() { return servers; }
int getAssignServer() { return assigned; }

const ServerRecord* lastChosenServer() { return findServer(Load_Local_Data(0, "ServerChoice")); }

std::vector<ServerRecord> ownServers() {
  std::vector<ServerRecord> own;
  const std::string ids = Load_Local_Data(0, "ServerListStr");
  for (const Cell id : Split(ids, ","))
    if (const ServerRecord* server = findServer(id)) own.push_back(*server);
  return own;
}

// On Windows, new players choose a server themselves.
const ServerRecord* proposedServer() {
  if (const ServerRecord* chosen = lastChosenServer()) return chosen;
  if (servers.empty() || UtiltityTool.targetPlatform == Platform::windows) return nullptr;
  // The assigned server is proposed even if it is closed. If no record has that position, the
  // search for an open one runs from the end, and the last server is taken when all are closed.
  const auto found = std::ranges::find(servers, assigned, &ServerRecord::position);
  if (found != servers.end()) return &*found;
  const auto open =
      std::find_if(servers.rbegin(), servers.rend(), [](const ServerRecord& each) { return whyClosed(each).empty(); });
  return open == servers.rend() ? &servers.back() : &*open;
}

// The result may be a view of the record's own stateWords, so it must not outlive the record.
std::string_view whyClosed(const ServerRecord& server) {
  if (server.state == 1 || server.state == 2 || UtiltityTool.testerMode()) return "";
  if (server.state == 3) return "服务器即将开启";
  if (server.state == 4) return "服务器维护中";
  return server.stateWords.empty() ? "服务器暂未开放" : std::string_view(server.stateWords);
}

std::string serverListOfArea(std::string_view area) {
  if (area == "-1") return "VAppleApi/serverlist.php";
  return "VAndroidApi/serverlist" + formEncode(area) + ".php";
}

// "3|5" gives the path of area 3 with the whole list as `info`; "3" gives the path alone. A single
// part that isn't a number above 0, as in "3|x", makes the result empty.
std::string serverListOfRoles(std::string_view areas) {
  const Pieces each = Split(areas, "|");
  const bool sound = std::ranges::all_of(each, [](const Cell area) { return wholeNumber(area).value_or(0) > 0; });
  if (each.empty() || !sound) return "";
  const std::string address = serverListOfArea(trimmed(each[0]));
  return each.size() == 1 ? address : address + "?info=" + formEncode(trimmed(areas));
}

std::vector<ServerRecord> readServerList(std::string_view answer) {
  // Far beyond any real list.
  if (answer.size() > (1 << 20)) return {};
  return answer.find('{') == answer.npos ? readText(answer) : readJson(answer);
}
