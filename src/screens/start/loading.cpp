#include <algorithm>

#include "base/covered.h"
#include "base/effects.h"
#include "base/random.h"
#include "base/screen.h"
#include "base/settings.h"
#include "engine/whole_frame.h"
#include "screens/start.h"
#include "screens/start/backdrop.h"
#include "world/map.h"
#include "world/roles.h"
#include "world/world.h"

namespace {

constexpr float fullBar = 662, secondsOfTip = 5;

std::string randomTip() {
  std::vector<TableRow> tips;
  for (const TableRow row : mydb_xiaotieshi_tbl)
    if (row["出现位置|Appearposition"] == 1) tips.push_back(row);
  return anyOf(tips)["描述|describe"];
}

int lastLoadingTime = 0;

class Loading : public Page {
 public:
  explicit Loading(Journey to) : Page("游戏登陆"), journey(std::move(to)) {
    writeVersions(*this);
    hide({"logo", "side buttons", "main buttons", "legal"});  // widgets of the login in the shared layout
    showIf(!UtiltityTool.iosDebug, "loading");
    if (journey.kind == Journey::toOtherMap) picture("painting", "res/UIEditor/Ostrel/chuangjue/loadingtu.jpg");
    else preparePainting(*this);
    G_MsgLayer().setVisible(false);
    lastLoadingTime = 0;
    nextFrameIsWhole();  // so that the world doesn't show through
    write("tip", randomTip());
    every(secondsOfTip, [this] { write("tip", randomTip()); });
    if (journey.kind == Journey::arriving) awaitWorld();
    else every(everyFrame, [this](float seconds) { return fill(seconds); });
  }

  // Stops the bar at a length, for pictures of the screen.
  void stopAt(float length) {
    filled = length;
    speed = 0;
  }

 private:
  // Waits for the server's world. The text only appears after a moment, since most servers need less.
  void awaitWorld() {
    constexpr float unnoticed = 0.5f;
    hide({"loading", "progress"});
    write("percentage", "服务器正在准备游戏世界，请稍候…");
    after(unnoticed, [this] { showIf(!UtiltityTool.iosDebug, "loading"); });
    every(everyFrame, [this] {
      const bool thereYet = PlayerPool.getHero() && Map_GetNowMapData().MapID;
      if (thereYet) close();
      return !thereYet;
    });
  }

  // A page that stays open hides the change of maps, too.
  bool isNeeded() const {
    return journey.kind != Journey::toOtherMap || std::ranges::none_of(G_UILayer().children(), [this](const Held<Node>& window) {
             return window.get() != &root() && coversWorld(*window);
           });
  }

  // Fills the bar further. Returns false when it is full.
  bool fill(float seconds) {
    if (!isNeeded()) {
      root().setVisible(false);  // so that the page beneath can be tapped at once
      finish();
      return false;
    }
    filled = std::min(fullBar, filled + seconds * speed);
    widget<Image>("progress fill")->showLeft(filled);
    widget("light")->setPosition(filled, 12);
    write("percentage", "正在加载" + std::to_string(static_cast<int>(filled / fullBar * 100)) + "%");
    if (filled < fullBar) return true;
    if (journey.kind == Journey::withBurst && UtiltityTool.openingAnimation && !UtiltityTool.iosDebug) burst();
    else finish();
    return false;
  }

  void burst() {
    Node& clip = root().add(load_Ani2D("Effect_Action/45025", 0, false, [this] { finish(); }), 1);
    clip.setScale(2);
    clip.setPosition(root().centre());
  }

  void finish() {
    close();
    if (journey.arrive) journey.arrive();
    else PushUI(UI_LoginPCTest());
  }

  void closed() override {
    lastLoadingTime = static_cast<int>(systemTime() - opened);
    G_MsgLayer().setVisible(true);
    nextFrameIsWhole();
  }

  const Journey journey;
  const double opened = std::floor(systemTime());
  float filled = 0, speed = fullBar;  // in pixels; `speed` per second
};

NodeRef openHalfWay();
Slot<Loading> page{openHalfWay};
NodeRef openHalfWay() {
  const NodeRef root = UI_Loading({.kind = Journey::toOtherMap});
  page->stopAt(fullBar * 0.6f);
  return root;
}

// Opens the loading screen between maps. The way to the first map has its own screen.
PerLogin<bool> hasArrived;
const Listening travelled = mapChanged.listen([] {
  constexpr int belowNotices = 999;
  if (std::exchange(*hasArrived, true)) PushUI(UI_Loading({.arrive = [] {}, .kind = Journey::toOtherMap}), belowNotices);
});

}  // namespace

NodeRef UI_Loading(Journey journey) { return page.open(std::move(journey)); }
bool GetVisibleUI_Loading() { return page.visible(); }
int getLastLoadingTime() { return lastLoadingTime; }
