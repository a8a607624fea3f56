#include "base/screen.h"
#include "screens/start.h"
#include "state/server_list.h"
#include "state/session.h"

namespace {

constexpr int tabs = 5144333, servers = 8106, header = 7106, lastEntry = 57735, ownButton = 30465;
constexpr std::size_t pageSize = 10;
constexpr int ownPage = -1;

class ServerRow : public Row<ServerRecord> {
 public:
  explicit ServerRow(NodeRef screen) : Row("服务器新1") {
    onTap(1, [this, screen] { enterServer(screen, entry()); });
  }
  void draw(const ServerRecord& server) override {
    picture(2, serverLamp(server));
    write(3, plainText(server.name));
    write(4, server.state == 1 ? "新服" : server.state == 2 ? "爆满" : server.state == 3 ? "即将开启" : "维护中");
  }
};

struct Tab {
  int page;
  bool chosen;
};

class SelectServer : public Page {
 public:
  SelectServer() : Page("服务器主") {
    onTap(41173, Sound::close, [this] { close(); });
    onTap(ownButton, [this] { choose(ownPage); });
    onTap(lastEntry, [this] {
      if (const ServerRecord* last = lastChosenServer()) enterServer(root(), *last);
    });
    listen(serverListChanged, [this] { update(); });
    for (Event<>* entered : {&characterWanted, &worldOpen}) listen(*entered, [this] { close(); });
    update();
  }

  // A new list begins with its newest page.
  void update() override {
    showIf(!HAS_GET_SERVER_LIST, 24336);
    const ServerRecord* last = HAS_GET_SERVER_LIST ? lastChosenServer() : nullptr;
    showIf(last, lastEntry);
    if (last) {
      picture(7380, serverLamp(*last));
      write(61157, plainText(last->name));
    }
    choose(static_cast<int>((getServerList().size() + pageSize - 1) / pageSize));
  }

  // Pages are counted from 1.
  void choose(int page) {
    std::vector<ServerRecord> shown;
    if (page == ownPage) {
      shown = ownServers();
    } else {
      const std::vector<ServerRecord>& all = getServerList();
      for (std::size_t i = (page - 1) * pageSize; page > 0 && i < std::min(all.size(), page * pageSize); ++i)
        shown.push_back(all[i]);
      std::sort(shown.begin(), shown.end(), [](const auto& a, const auto& b) { return a.id > b.id; });
    }
    picture(header, page == ownPage ? "res/UIEditor/Ostrel/chuangjue/myfuwuqi.png"
                                    : "res/UIEditor/Ostrel/chuangjue/syfuwuqi.png");
    list(servers).show<ServerRow>(shown, {.gap = 7, .perLine = 2}, NodeRef(root()));
    widget<Image>(ownButton)->wear(page == ownPage ? "tab.side.on" : "tab.side.off");
    showTabs(page);
  }

 private:
  class TabRow : public Row<Tab> {
   public:
    explicit TabRow(SelectServer* screen) : Row("服务器二级") {
      onTap(45378, [this, screen] { screen->choose(entry().page); });
    }
    void draw(const Tab& tab) override {
      const std::size_t last = tab.page * pageSize;
      write(37467, std::to_string(last - pageSize + 1) + "-" + std::to_string(last) + "区");
      widget<Image>(45378)->wear(tab.chosen ? "tab.side.on" : "tab.side.off");
    }
  };

  // The newest page stands at the top.
  void showTabs(int chosen) {
    std::vector<Tab> pages;
    for (int page = static_cast<int>((getServerList().size() + pageSize - 1) / pageSize); page > 0; --page)
      pages.push_back({page, page == chosen});
    list(tabs).renew<TabRow>(pages, {.gap = 8}, this);
  }
};

Slot<SelectServer> page;

class Maintenance : public Page {
 public:
  Maintenance(std::string_view text, Align align) : Page("服务器维护") {
    write(41749, text, align);
    for (const int button : {40363, 37445}) onTap(button, [this] { close(); });
  }
};
Slot<Maintenance> maintenance{[]() -> NodeRef { return maintenance.open("服务器维护中", Align::centre); }};

}  // namespace

NodeRef UI_SelectServer() { return page.open(); }

void tempPushMsg(NodeRef screen, std::string_view markup, Align align) {
  if (!screen) return;
  if (!maintenance.root()->onScreen()) maintenance.close();  // it went with the screen that it lay on
  if (const NodeRef notice = maintenance.open(markup, align)) screen->add(Held<Node>(notice.get()), 999999999);
}
