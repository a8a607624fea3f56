/*
 * Lets the player choose a game server, either from pages of ten or from those where he has
 * characters, and shows the maintenance notice over another screen. A new list passes through
 * update() to turnTo(), which fills the rows and the page tabs. A tap on a server goes to enter(),
 * which keeps the id of the server that has to answer, so that its row and the shortcut to the
 * last server can say so. A refused login clears the id again.
 */
#include <algorithm>

#include "base/screen.h"
#include "base/settings.h"
#include "engine/change.h"
#include "screens/start.h"
#include "screens/start/backdrop.h"
#include "state/server_list.h"
#include "state/session.h"

namespace {

constexpr std::size_t pageSize = 10;
constexpr int ownPage = 0;  // the servers on which the player has characters; the other pages count from 1

class SelectServer : public SignInPage {
 public:
  SelectServer() : SignInPage("服务器主") {
    onTap("close", Sound::close, [this] { close(); });
    onTap("own servers", [this] { turnTo(ownPage); });
    onTap("last server", [this] {
      if (!lastChosenServer()) return;
      // A copy, so that the changed state below doesn't reach the stored record.
      ServerRecord last = *lastChosenServer();
      if (UtiltityTool.targetPlatform == Platform::windows)
        last.state = 1;  // counts as open on Windows, where the server itself refuses the player if it is closed
      enter(last);
    });
    listen(serverListChanged, [this] { update(); });
    listen(loginRefused, [this](int) { setEntering(0); });
    update();
  }

  // Shows the newest page of a new list. If the number of pages is the same, the page that the player has chosen stays.
  void update() override {
    showLast();
    const int count = pageCount();
    // The first count always differs from the initial -1, so shownPage isn't used before it has
    // been set. An empty list turns to page 1, which is then empty, because page 0 means the
    // player's own servers.
    turnTo(changeTo(pages, count) ? std::max(count, 1) : shownPage);
  }

 private:
  class ServerRow : public Row<ServerRecord> {
   public:
    explicit ServerRow(SelectServer* screen) : Row("服务器新1"), screen(screen) {
      onTap("server", [this] { this->screen->enter(entry()); });
    }
    void draw(const ServerRecord& server) override {
      const std::string reason = plainText(whyClosed(server)), name = plainText(server.name);
      picture("lamp", serverLamp(server));
      write("name", reason.empty() ? name : markup(24, COLOR_RICH::Gray, name));
      // The server being entered says so even if there is also a reason why it is closed.
      write("state", server.id == screen->entering ? "正在进入..." : reason);
    }

   private:
    SelectServer* screen;
  };

  struct Tab {
    int page;
    bool chosen;
  };
  class TabRow : public Row<Tab> {
   public:
    explicit TabRow(SelectServer* screen) : Row("服务器二级") {
      onTap("page", [this, screen] { screen->turnTo(entry().page); });
    }
    void draw(const Tab& tab) override {
      // Page 2 ends at 20 and reads 11-20. The label gives the full range even if the page is only
      // partly filled.
      const std::size_t last = tab.page * pageSize;
      write("page text", std::to_string(last - pageSize + 1) + "-" + std::to_string(last) + "区");
      widget<Image>("page")->wear(tab.chosen ? "tab.side.on" : "tab.side.off");
    }
  };

  // Rounds up: 20 servers make 2 pages, 23 make 3, and an empty list makes 0.
  static int pageCount() { return static_cast<int>((getServerList().size() + pageSize - 1) / pageSize); }

  // Apart from ownPage, the page must start within the list or at its end. For page 3 of 23
  // servers, it skips 20 and takes the remaining 3. The order of the list decides which page a
  // server is on; only within the page are the highest ids put first.
  static std::vector<ServerRecord> serversOn(int page) {
    if (page == ownPage) return ownServers();
    const std::vector<ServerRecord>& all = getServerList();
    const auto first = all.begin() + (page - 1) * pageSize;
    std::vector<ServerRecord> shown(first, first + std::min<std::size_t>(pageSize, all.end() - first));
    std::ranges::sort(shown, std::greater(), &ServerRecord::id);
    return shown;
  }

  void showLast() {
    const ServerRecord* last = lastChosenServer();
    showIf(last, "last server");
    if (!last) return;
    picture("last lamp", serverLamp(*last));
    write("last name", plainText(last->name));
    write("last action", last->id == entering ? "正在进入..." : "进入游戏");
  }

  void turnTo(int page) {
    const std::vector<ServerRecord> shown = serversOn(page);
    const bool own = page == ownPage;
    picture("heading", own ? "res/UIEditor/Ostrel/chuangjue/myfuwuqi.png" : "res/UIEditor/Ostrel/chuangjue/syfuwuqi.png");
    write("status", !HAS_GET_SERVER_LIST ? "服务器列表拉取中，请稍候..." : shown.empty() ? "您还没有进入过服务器" : "");
    const ListOptions twoInALine{.gap = 7, .perLine = 2};
    // changeTo() also stores the page. The page already shown, as after a new list with as many
    // pages, has its rows renewed, while a different page goes through show().
    if (!changeTo(shownPage, page)) list("servers").renew<ServerRow>(shown, twoInALine, this);
    else list("servers").show<ServerRow>(shown, twoInALine, this);
    widget<Image>("own servers")->wear(own ? "tab.side.on" : "tab.side.off");
    std::vector<Tab> tabs;  // the newest page is at the top
    for (int i = pageCount(); i > 0; --i) tabs.push_back({i, i == page});
    list("pages").renew<TabRow>(tabs, {.gap = 12}, this);
  }

  // A server that enterServer() turns down leaves 0, which also clears the mark of an earlier
  // attempt.
  void enter(const ServerRecord& server) { setEntering(enterServer(root(), server) ? server.id : 0); }

  void setEntering(int server) {
    entering = server;
    showLast();
    // Rows read the id only when they draw, so they have to be refreshed after it changes.
    list("servers")->refresh(list("servers")->count());
  }

  int entering = 0;  // the server that still has to answer; 0: none
  int pages = -1;    // number of pages in the list that is shown; -1: none yet
  int shownPage = -1;
};

Slot<SelectServer> page{[] {
  PushUI(UI_Login());
  findScreen("PrivacyPolicy")->close();  // players agree before they choose a server
  return UI_SelectServer();
}};

class Maintenance : public Page {
 public:
  Maintenance(std::string_view text, Align align) : Page("服务器维护") {
    write("message", text, align);
    for (const Tag anywhere : std::initializer_list<Tag>{"ok", "elsewhere"}) onTap(anywhere, [this] { close(); });
  }
};
Slot<Maintenance> maintenance{[]() -> NodeRef { return maintenance.open("服务器维护中", Align::centre); }};

}  // namespace

NodeRef UI_SelectServer() { return page.open(); }

// The notice becomes a child of the given screen, and one left over from a closed screen is closed
// first. The text is taken as markup, so text from a server must go through plainText() before, as
// in enterServer(). Without a screen, nothing happens.
void tempPushMsg(NodeRef screen, std::string_view markup, Align align) {
  if (!screen) return;
  if (!maintenance.root()->onScreen()) maintenance.close();  // its screen has closed
  if (const NodeRef notice = maintenance.open(markup, align)) screen->add(Held<Node>(notice.get()), 999999999);
}
