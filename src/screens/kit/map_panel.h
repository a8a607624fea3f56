// The base class of panels at the left edge of the HUD, which replace the quests while the hero is in an instance, on a boss's
// map or in a war. A PanelPlace opens and closes them.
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
  Tag leave = 0;                            // the button by which the hero leaves
  std::string question = "是否退出副本？";  // asked before he leaves; empty: he leaves at once
  std::function<void()> onLeave = {};       // replaces leaving the instance
  Tag fold = 0, folds = 0;                  // the button that slides the panel off the screen, and the widget that slides
  float foldSeconds = 0.6f;
  struct Tab {
    Tag button, content;        // the content is shown while the tab is chosen
    void (*again)() = nullptr;  // called by a tap on the tab that is chosen already
  };
  std::vector<Tab> tabs = {};
  bool fights = false;          // the hero starts fighting automatically when he arrives, and stops when he leaves
  bool againstPlayers = false;  // then he only starts when the player does
};

class MapPanel : public Page {
 protected:
  explicit MapPanel(MapPanelForm);
  void closed() override;  // a derived class that overrides it has to call it

  void offerToLeave() const;  // tells the player that the fight is won, and lights the button by which the hero leaves
  // Shows a countdown in a text, in place of an earlier one there. `words` formats the remaining time.
  void showTime(Tag text, double seconds, std::function<std::string(double left)> words = timeLeft,
                std::function<void()> atEnd = {});
  static std::string timeLeft(double seconds);  // 剩余时间：05:09
  void choose(std::size_t tab);
  // Calls `tell` with the seconds until the next wave, also for a wave that was announced before the panel opened.
  void announceWaves(const std::function<void(int seconds)>& tell);

 private:
  void leave();
  void slide();

  const MapPanelForm form;
  std::map<int, Timer> clocks;
  std::size_t chosenTab = 0;
  bool folded = false;
  float way = 0;  // how far the panel slides to leave the screen
};

// Opens a panel when the hero comes to a place, and closes it when he leaves. Each map gets a new panel; a revival or a flight
// within the map changes nothing. If possible, the place is recognized by the map:
//   PanelPlace mine{panel, [] { return Map_GetNowMapData().nSpecialMark == MapMark::springMine; }, [] { return panel.open(); }};
// Otherwise it is recognized by a record that the server sends shortly before or any time after the map. The record's event is
// the next argument. The last one is a function that resets the record when the hero leaves the map, unless the record has
// already told another place:
//   PanelPlace temple{panel, [] { return jialan->inside; }, [] { return panel.open(); }, jialanChanged,
//                     [] { *jialan = {}; }};
class PanelPlace {
 public:
  using Where = std::function<int()>;  // 0: the hero isn't there. If the number changes, a new panel opens

  PanelPlace(SlotBase& panel, Where, std::function<NodeRef()> open);
  template <class... Arguments>
  PanelPlace(SlotBase& panel, Where where, std::function<NodeRef()> open, Event<Arguments...>& told, std::function<void()> forget)
      : PanelPlace(panel, std::move(where), std::move(open)) {
    this->forget = std::move(forget);
    byRecord = true;
    listening.push_back(told.listen([this](const Arguments&...) { ask(); }));
  }
  PanelPlace(const PanelPlace&) = delete;
  PanelPlace& operator=(const PanelPlace&) = delete;

  void ask();  // checks whether the hero is there; maps and records do so by themselves

 private:
  struct Stay {
    bool inWorld = false;  // false: there is no HUD yet to show a panel in
    int place = 0;         // the place for which a panel is open
    int told = 0, left = 0;
    double toldAt = 0, leftAt = 0;
    std::optional<double> cameAt;  // when the hero came to this map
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
