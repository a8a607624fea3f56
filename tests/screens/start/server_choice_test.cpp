/*
 * Tests the screen on which the player chooses a server. It lies over the login screen and shows
 * the servers in tabs of ten, with the player's own servers and his last one besides. The tests
 * write a server list into answers, open both screens and read the rows from top to bottom.
 * Tapping a row or the last entry either leads into the server or explains why it can't.
 */
#include "engine/stream.h"
#include "start_client.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

constexpr int closeButton = 41173, ownButton = 30465, lastEntry = 57735, tab = 45378, tabName = 37467, confirm = 40363;
constexpr Tag row = "server", rowName = "name", rowStatus = "state";

class ServerChoice : public StartClient {
 protected:
  ServerChoice() {
    Save_Local_Data(0, "PriPol", "1");
    signIn(typedAccount("甲"));
  }
  // Defines a list of servers with these ids, named "S<id>", in this order.
  void list(const std::vector<int>& ids, int state = 1) {
    std::string& list = answers["serverlist"];
    list.clear();
    for (const int id : ids)
      list += std::to_string(id) + ",practice,7000,S" + std::to_string(id) + "," + std::to_string(state) + ";";
  }
  // The login screen goes below, as in the game, and the short wait lets the list arrive.
  void open() {
    PushUI(UI_Login(), 999);
    PushUI(UI_SelectServer(), 1000);
    pass(0.1f);
  }

  // Returns the visible widgets with this tag, line by line.
  static std::vector<NodeRef> all(int tag) {
    std::vector<NodeRef> found;
    collect(tag, *findScreen("SelectServer")->root(), found);
    std::ranges::sort(found, [](const NodeRef& a, const NodeRef& b) {
      // A greater y is higher on the screen, so its negative puts the upper widgets first. Widgets
      // of the same height go from left to right.
      const Vec2 left = a->screenPoint({}), right = b->screenPoint({});
      return std::pair(-left.y, left.x) < std::pair(-right.y, right.x);
    });
    return found;
  }
  static std::vector<std::string> texts(int tag) {
    std::vector<std::string> words;
    for (const NodeRef& label : all(tag)) words.push_back(label->find<Label>(tag)->text());
    return words;
  }

 private:
  static void collect(int tag, Node& below, std::vector<NodeRef>& found) {
    // What lies below a hidden widget can't be seen either, so the search ends here.
    if (!below.visible()) return;
    // A widget may be known by its number or by its word, and both can be looked for.
    if (below.tag == tag || below.word == tag) found.push_back(below);
    for (const Held<Node>& child : below.children()) collect(tag, *child, found);
  }
};

TEST_F(ServerChoice, ShowsTensOfServersTheNewestFirst) {
  // The ids come out of order on purpose: tabs and rows have to be sorted by the screen, from 25
  // down to 1.
  list({1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 15, 12, 19, 13, 14, 11, 16, 17, 18, 20, 21, 22, 23, 25, 24});
  open();
  EXPECT_THAT(texts(tabName), ElementsAre("21-30区", "11-20区", "1-10区"));
  EXPECT_THAT(texts(rowName), ElementsAre("S25", "S24", "S23", "S22", "S21"));
  all(tab)[1]->tap();
  // The second tab has to stay open, as its rows show in the next line.
  GetServerList();  // the list has already arrived
  EXPECT_THAT(texts(rowName), ElementsAre("S20", "S19", "S18", "S17", "S16", "S15", "S14", "S13", "S12", "S11"));

  // A new list starts at its first tab again.
  list({1, 2, 3, 4, 5, 6, 7, 8, 9, 10});
  // With another address the old list no longer counts, so the next call fetches again and empties
  // the rows meanwhile.
  UtiltityTool.WINDOWSserverListUrl = "serverlist/other";
  GetServerList();
  EXPECT_TRUE(reads("服务器列表拉取中，请稍候..."));
  EXPECT_THAT(texts(rowName), IsEmpty());
  pass(0.1f);
  // Looks only within this screen, not at the login below it.
  EXPECT_FALSE(reads("服务器列表拉取中，请稍候...", *findScreen("SelectServer")->root()));
  EXPECT_THAT(texts(tabName), ElementsAre("1-10区"));
}

TEST_F(ServerChoice, KnowsThePlayersOwnServers) {
  list({1, 2, 3, 7});
  open();
  EXPECT_FALSE(shows(lastEntry));
  tap(ownButton);
  EXPECT_TRUE(reads("您还没有进入过服务器"));
  tap(closeButton);
  EXPECT_FALSE(isOpen("SelectServer"));

  // Server 99 isn't in the list and gets no row. The others keep the saved order, which isn't that
  // of their ids.
  Save_Local_Data(0, "ServerListStr", "7,3,99");
  Save_Local_Data(0, "ServerChoice", "7");
  open();
  EXPECT_TRUE(shows(lastEntry));
  tap(ownButton);
  EXPECT_THAT(texts(rowName), ElementsAre("S7", "S3"));
}

TEST_F(ServerChoice, LeadsIntoTheServerThatIsTapped) {
  list({1, 2, 3});
  Save_Local_Data(0, "ServerListStr", "3,2");
  open();
  // The rows are S3, S2, S1, so the third is a server the player hasn't entered yet.
  all(row)[2]->tap();
  EXPECT_THAT(texts(rowStatus), ElementsAre("", "", "正在进入..."));
  pass(0.2f);
  EXPECT_FALSE(isOpen("SelectServer"));
  EXPECT_EQ(LOGIN_DATA.serverName, "S1");
  EXPECT_EQ(Load_Local_Data(0, "ServerChoice"), "1");
  // The entered server moves to the front of the saved ones: 3,2 becomes 1,3,2.
  EXPECT_EQ(Load_Local_Data(0, "ServerListStr"), "1,3,2");
  pass(1.1f);
  EXPECT_TRUE(isOpen("CreateHero"));
}

TEST_F(ServerChoice, AServerThatCantBeReachedCanBeTriedAgain) {
  serveLocally("gone", [](std::unique_ptr<Stream>) {});
  answers["serverlist"] = "7,gone,7000,青云,1";
  Save_Local_Data(0, "ServerChoice", "7");
  open();
  for (int again = 0; again < 2; ++again) {
    tap(lastEntry);
    EXPECT_TRUE(reads("正在进入..."));
    pass(0.5f);
    EXPECT_TRUE(reads("无法连接"));
    // The entry offers itself again, or the second round could not tap it.
    EXPECT_TRUE(reads("进入游戏"));
    EXPECT_THAT(texts(rowStatus), ElementsAre(""));
    pass(3);
  }
}

TEST_F(ServerChoice, SaysWhyAServerCantBeEntered) {
  list({7}, 4);
  Save_Local_Data(0, "ServerChoice", "7");
  UtiltityTool.targetPlatform = Platform::iPhone;
  open();
  // The row and the last entry have to refuse in the same way.
  for (const int way : {int{row}, lastEntry}) {
    all(way)[0]->tap();
    EXPECT_EQ(text(41749), "服务器维护中");
    // A message that comes while a notice is open must not take its place.
    tempPushMsg(findScreen("SelectServer")->root(), "another");
    EXPECT_EQ(text(41749), "服务器维护中");
    tap(confirm);
    EXPECT_FALSE(shows(confirm));
  }
  // The server opens while the player looks at the list.
  list({7}, 1);
  // The tap is still judged by the old list and brings up a notice to confirm, but it also fetches
  // the new list.
  all(row)[0]->tap();
  pass(0.1f);
  tap(confirm);
  EXPECT_THAT(texts(rowStatus), ElementsAre(""));
  // Puts the maintenance back, so that the last entry is refused once more.
  list({7}, 4);
  renewServerList();
  pass(0.1f);

  // A notice closes together with its screen.
  tap(lastEntry);
  findScreen("SelectServer")->close();
  // If the old notice had stayed behind, the new screen could not show its own.
  open();
  tap(lastEntry);
  EXPECT_TRUE(shows(confirm));
}

}  // namespace
