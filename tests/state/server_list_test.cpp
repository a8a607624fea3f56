/*
 * Checks how a list of servers is read, fetched from the account web API and turned into an offer
 * for the player. The plain tests call the reading and address functions directly; the others
 * share a fixture that serves HTTP locally from `answers` and notes the requested paths in
 * `asked`. Nothing arrives until timers and HTTP are driven by hand, so a test fills `answers`,
 * calls GetServerList and then pass. Settings and login data are global, which is why the fixture
 * resets them.
 */
#include "state/server_list.h"

#include <gmock/gmock.h>

#include <map>

#include "base/local_data.h"
#include "base/settings.h"
#include "engine/http.h"
#include "engine/timer.h"
#include "own_files.h"
#include "state/session.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

// Writes a list as one text, with a space after the last server too. The words of a state follow
// its number without a separator, as in "0今晚八点开放".
std::string told(const std::vector<ServerRecord>& list) {
  std::string text;
  for (const ServerRecord& server : list) {
    text += std::to_string(server.position) + ':' + std::to_string(server.id) + ',' + server.name + ',' + server.ip + ',' +
            std::to_string(server.port) + ',' + std::to_string(server.state) + server.stateWords + ' ';
  }
  return text;
}

TEST(ServerList, IsReadInBothForms) {
  // A reader that went one call deeper for each of the 100,000 nested arrays could exhaust the
  // stack.
  const std::string deep = "{\"1\":" + std::string(100000, '[');
  const struct {
    std::string answer, read;
  } cases[] = {
      {"7,10.0.0.1,7001,青云,1;9,10.0.0.2,7002,沧海,2", "1:7,青云,10.0.0.1,7001,1 2:9,沧海,10.0.0.2,7002,2 "},
      {"7,10.0.0.1,7001,青云,1;\r\n9,10.0.0.2,7002,沧海,2;\r\n", "1:7,青云,10.0.0.1,7001,1 2:9,沧海,10.0.0.2,7002,2 "},
      // Servers are ordered by their numbers, not by texts. Numbers may be written as texts.
      {R"({"10":{"id":"30","name":"青云","ip":"a.cn","port":"7001","state":4,"stime":0},
           "2":{"id":5,"name":"沧海","ip":"b.cn","port":7002,"state":"1","showid":null}})",
       "2:5,沧海,b.cn,7002,1 10:30,青云,a.cn,7001,4 "},
      {R"([{"id":5,"name":"沧海","ip":"b.cn","port":7002,"state":"今晚八点开放"}])", "1:5,沧海,b.cn,7002,0今晚八点开放 "},
      // Broken entries are left out, and the others keep their places.
      {"x,10.0.0.1,7001,青云,1;9,10.0.0.2,7002;3,10.0.0.3,7003,流光,2", "3:3,流光,10.0.0.3,7003,2 "},
      {R"({"1":{"name":"青云"},"2":7,"x":{"id":4},"3":{"id":3}})", "3:3,,,0,0 "},
      {"", ""},
      {"0", ""},
      {"{}", ""},
      {R"({"1":{"id":5,"name":"沧)", ""},
      {"<html><style>a{b:c}</style>502 Bad Gateway</html>", ""},
      {"99999999999,10.0.0.1,7001,青云,1", ""},
      {deep, ""},
      {std::string(20 << 20, ';'), ""},
  };
  for (const auto& [answer, read] : cases) EXPECT_EQ(told(readServerList(answer)), read) << answer.substr(0, 200);
}

// An account web API whose answers the test defines. The last answer for an address is used again.
class Sources : public testing::Test {
 protected:
  Sources() {
    UtiltityTool = {};
    LOGIN_DATA = {};
    UtiltityTool.accountWebApi = "https://accounts.test/";
    UtiltityTool.targetPlatform = Platform::android;
    answerLocally(UtiltityTool.accountWebApi, [this](const HttpRequest& request) {
      const std::string path = request.url.substr(UtiltityTool.accountWebApi.size());
      asked.push_back(path);
      std::vector<std::string>& waiting = answers[path];
      if (waiting.empty()) return std::string();
      const std::string answer = waiting.front();
      if (waiting.size() > 1) waiting.erase(waiting.begin());
      return answer;
    });
  }
  // Timers run before HTTP is polled, so a request that a timer starts can be served in the same
  // frame.
  void pass(int frames = 20) {
    while (frames-- > 0) {
      advanceTimers(1);
      pollHttp();
    }
  }

  OwnFiles files;
  std::map<std::string, std::vector<std::string>> answers;
  std::vector<std::string> asked;
  const std::string area0 = "VAndroidApi/serverlist0.php", area3 = "VAndroidApi/serverlist3.php";
  int failures = 0;
  const Listening failed = serverListFailed.listen([this] { ++failures; });
};

TEST_F(Sources, AnEmptyListIsAskedForTenTimesMore) {
  // The first request and nine repeats use up the ten empty lists, and the tenth repeat gets the
  // server: 1 + 10 = 11 requests.
  answers[area0] = std::vector<std::string>(10, "0");
  answers[area0].push_back("7,10.0.0.1,7001,青云,1");
  GetServerList();
  pass(1);
  EXPECT_EQ(std::ranges::count(asked, area0), 1) << "it may be restarting";
  pass(30);
  EXPECT_TRUE(HAS_GET_SERVER_LIST);
  EXPECT_EQ(getServerList().size(), 1u);
  EXPECT_EQ(failures, 0);
  GetServerList();
  pass();
  EXPECT_EQ(std::ranges::count(asked, area0), 11);

  // A new address makes the known list invalid at once, before any answer. Here "0" comes again
  // and again, so the client gives up after 11 requests and tells it once.
  UtiltityTool.ANDROIDserverListUrl = area3;
  answers[area3] = {"0"};
  GetServerList();
  EXPECT_FALSE(HAS_GET_SERVER_LIST);
  pass(30);
  EXPECT_EQ(std::ranges::count(asked, area3), 11);
  EXPECT_EQ(failures, 1);
  EXPECT_FALSE(HAS_GET_SERVER_LIST);
}

TEST_F(Sources, WhoWaitsForASilentServiceLearnsItSoon) {
  GetServerList();
  for (const int toldThen : {0, 1}) {
    // Time jumps by 15 without a poll of HTTP. The failure is still untold after 16 and must have
    // been told, once, after 32.
    advanceTimers(15);
    pass(1);
    EXPECT_EQ(failures, toldThen);
  }
}

TEST_F(Sources, AnAccountOfAnotherAreaSeesItsOwnServers) {
  answers[area0] = {"7,10.0.0.1,7001,青云,1"};
  answers[area3] = {"8,10.0.0.2,7001,沧海,1;9,10.0.0.3,7001,流光,1"};
  answers["VAndroidApi/guidarea/guidarea0.php"] = {"1-1"};
  answers["VAndroidApi/guidarea/guidarea3.php"] = {"2-2"};
  GetServerList();
  // The second sign-in takes place before the first list has arrived.
  LOGIN_DATA.AreaID = "3";
  UtiltityTool.ANDROIDserverListUrl = serverListOfArea("3");
  GetServerList();
  // The list of area 0 is still on its way and must not be taken for that of area 3. The range has
  // to be the new one too: "2-2" assigns position 2.
  EXPECT_THAT(getServerList(), IsEmpty());
  pass();
  EXPECT_EQ(told(getServerList()), "1:8,沧海,10.0.0.2,7001,1 2:9,流光,10.0.0.3,7001,1 ");
  EXPECT_EQ(getAssignServer(), 2);
}

TEST_F(Sources, WhoComesBackSeesWhichServersHaveOpenedSince) {
  answers[area0] = {"7,a,1,青云,1", "7,a,1,青云,2;8,b,1,沧海,1"};
  for (const std::size_t servers : {1, 2}) {
    GetServerList();
    // The second call joins the request that is under way, so four calls in two rounds make two
    // requests. The 61 at the end of a round let the list grow old enough to be asked for again.
    GetServerList();
    EXPECT_EQ(HAS_GET_SERVER_LIST, servers == 2) << "the one that is known serves until then";
    pass();
    EXPECT_EQ(getServerList().size(), servers);
    pass(61);
  }
  EXPECT_EQ(std::ranges::count(asked, area0), 2);
}

TEST_F(Sources, APlayerIsOfferedTheServerThatSuitsHim) {
  answers[area0] = {"7,a,1,青云,1;8,b,1,沧海,1;9,c,1,流光,1;10,d,1,听雪,1;11,e,1,朝露,3"};
  const struct {
    const char *range, *chosen;
    std::vector<int> offered;
  } cases[] = {
      {"2-2", "", {8}},  {"-1", "", {10}},     {"99-99", "", {10}}, {"2-3", "", {8, 9}}, {"3-2", "", {10}},
      {"a-b", "", {10}}, {"<html>", "", {10}}, {"2-2", "9", {9}},   {"2-2", "77", {8}},  {"2-2", "x", {8}},
  };
  // A range counts positions, so "2-2" means server 8. Broken, reversed or too high ranges lead to
  // 10, the last server with state 1; 11 comes later but has state 3. A former choice goes before
  // the range if the list has it: "9" wins, "77" doesn't.
  for (const auto& [range, chosen, offered] : cases) {
    answers["VAndroidApi/guidarea/guidarea0.php"] = {range};
    Save_Local_Data(0, "ServerChoice", chosen);
    // The address alternates between area0 and none, as an unchanged one would let the list of the
    // case before serve.
    UtiltityTool.ANDROIDserverListUrl = UtiltityTool.ANDROIDserverListUrl == area0 ? "" : area0;
    answers[""] = answers[area0];
    GetServerList();
    pass();
    ASSERT_TRUE(proposedServer());
    EXPECT_THAT(offered, testing::Contains(proposedServer()->id)) << range << ' ' << chosen;
  }
}

TEST_F(Sources, ServersThatLetThePlayerInAreHis) {
  answers[area0] = {"7,a,1,青云,1;8,b,1,沧海,1;9,c,1,流光,1"};
  GetServerList();
  pass();
  EXPECT_THAT(ownServers(), IsEmpty());
  // The stored text has the latest first and no repeats: "7", "9,7", "77,9,7", "7,77,9". It keeps
  // 77, which the list lacks, while ownServers leaves that out and follows the order of the list.
  for (const int id : {7, 9, 77, 7}) {
    LOGIN_DATA.server = id;
    characterWanted();
    worldOpen();
  }
  EXPECT_EQ(told(ownServers()), "1:7,青云,a,1,1 3:9,流光,c,1,1 ");
  EXPECT_EQ(lastChosenServer()->id, 7);
  EXPECT_EQ(Load_Local_Data(0, "ServerListStr"), "7,77,9");
}

TEST_F(Sources, EachPlatformHasItsList) {
  const struct {
    Platform platform;
    bool review, tester;
    std::string list, range;
  } cases[] = {
      {Platform::windows, false, false, "w", "VAndroidApi/guidarea/guidarea0.php"},
      {Platform::android, false, false, "a", "VAndroidApi/guidarea/guidarea6.php"},
      {Platform::iPhone, false, false, "i", "VAppleApi/guidarea/guidarea.php"},
      {Platform::iPad, true, false, "r", "VAppleApi/guidarea/guidarea.php"},
      {Platform::iPhone, true, true, "VAndroidApi/serverlist_perview.php", "VAppleApi/guidarea/guidarea.php"},
  };
  LOGIN_DATA.AreaID = "6";
  UtiltityTool.WINDOWSserverListUrl = "w";
  UtiltityTool.ANDROIDserverListUrl = "a";
  UtiltityTool.IOSserverListUrl = "i";
  UtiltityTool.IOSserverListUrlGS = "r";
  for (const auto& [platform, review, tester, list, range] : cases) {
    UtiltityTool.targetPlatform = platform;
    UtiltityTool.iosDebug = review;
    UtiltityTool.cheatMode = tester ? UtiltityTool.testerTaps : 0;
    asked.clear();
    answers[list] = {"7,a,1,青云,1"};
    GetServerList();
    pass();
    // The order counts as well: the range is asked for before the list.
    EXPECT_THAT(asked, ElementsAre(range, list));
  }
}

TEST(ServerList, AddressesTakeNoPathFromAnArea) {
  EXPECT_EQ(serverListOfArea("-1"), "VAppleApi/serverlist.php");
  EXPECT_EQ(serverListOfArea("12"), "VAndroidApi/serverlist12.php");
  EXPECT_EQ(serverListOfArea("../x?y"), "VAndroidApi/serverlist..%2Fx%3Fy.php");
  EXPECT_EQ(serverListOfRoles("3"), "VAndroidApi/serverlist3.php");
  // With several areas the first one names the file and all of them go along as `info`, the bar
  // escaped as %7C. A single bad part, as in "3|x", voids the whole text.
  EXPECT_EQ(serverListOfRoles("3|5"), "VAndroidApi/serverlist3.php?info=3%7C5");
  for (const char* none : {"", "nil", "0", "<html>", "3|x", "|"}) EXPECT_EQ(serverListOfRoles(none), "") << none;
}

}  // namespace
