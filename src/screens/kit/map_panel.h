// The panel at the left edge while the hero is in an instance, on a boss's map or in a war. It is a part of the
// HUD, and takes the place of the quests. A PanelPlace opens and closes it.
#pragma once
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "base/page.h"
#include "base/per_login.h"

struct MapPanelForm {
  const char* layout;
  Tag leave = 0;                           // the button that leads out
  std::string question = "是否退出副本？";  // that it asks first; without one he leaves at once
  std::function<void()> onLeave = {};      // in place of leaving the instance
  Tag fold = 0, folds = 0;                 // the button that slides the panel off the edge, and what slides
  float foldSeconds = 0.6f;
  struct Tab {
    Tag button, content;         // shown while the tab is chosen
    void (*again)() = nullptr;  // what a tap on the chosen tab does
  };
  std::vector<Tab> tabs = {};
  bool fights = false;  // there is nothing else to do: the hero begins by himself, and rests when he leaves
  bool againstPlayers = false;
};

class MapPanel : public Page {
 protected:
  explicit MapPanel(MapPanelForm);
  void closed() override;  // panels with an end of their own call it as well

  // Writes a time that runs out, each second until it is 0, in place of what ran in that text before. The words
  // are those for the time left.
  void showTime(Tag text, double seconds, std::function<std::string(double left)> words = timeLeft,
                std::function<void()> atEnd = {});
  static std::string timeLeft(double seconds);  // 剩余时间：05:09
  void choose(std::size_t tab);
  // Tells in how many seconds the next wave comes, also of one that was announced before the panel opened.
  void announceWaves(const std::function<void(int seconds)>& tell);

 private:
  void leave();
  void slide();

  const MapPanelForm form;
  std::map<int, Timer> clocks;
  std::size_t chosenTab = 0;
  bool folded = false;
  float way = 0;  // off the edge
};

// Where a panel beside the map belongs. It is open exactly while the hero is there, and each map gets a fresh one; a
// revival, or a step aside on the same map, leaves it as it is. Best the map itself tells:
//   PanelPlace mine{panel, [] { return Map_GetNowMapData().nSpecialMark == MapMark::springMine; }, [] { return panel.open(); }};
// Else a record of the server does, which may come just before the map or at any time after it. Unless it has told of
// another place, it ends with the map; then the last function forgets what it has said:
//   PanelPlace temple{panel, [] { return jialan->inside; }, [] { return panel.open(); }, jialanChanged,
//                     [] { *jialan = {}; }};
class PanelPlace {
 public:
  using Where = std::function<int()>;  // 0: he isn't there; another number is another place, with a panel of its own

  PanelPlace(SlotBase& panel, Where, std::function<NodeRef()> open);
  template <class... Arguments>
  PanelPlace(SlotBase& panel, Where where, std::function<NodeRef()> open, Event<Arguments...>& told,
             std::function<void()> forget)
      : PanelPlace(panel, std::move(where), std::move(open)) {
    this->forget = std::move(forget);
    byRecord = true;
    listening.push_back(told.listen([this](const Arguments&...) { ask(); }));
  }
  PanelPlace(const PanelPlace&) = delete;
  PanelPlace& operator=(const PanelPlace&) = delete;

  void ask();  // whether he is there; each new map and record asks by itself

 private:
  struct Stay {
    bool inWorld = false;  // before that there is no HUD to stand in
    int place = 0;         // whose panel is open
    int told = 0, left = 0;
    double toldAt = 0, leftAt = 0;
    std::optional<double> cameAt;  // to this map
  };
  void mapChanges();
  bool goesOn() const;
  void settle(int place);

  SlotBase& panel;
  const Where where;
  const std::function<NodeRef()> open;
  std::function<void()> forget = [] {};
  bool byRecord = false;
  PerLogin<Stay> stay;
  PerLogin<Timer> arrival;
  std::vector<Listening> listening;
};
