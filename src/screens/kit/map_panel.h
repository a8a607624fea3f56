// The panel at the left edge while the hero is in an instance, on a boss's map or in a war. It is a part of the
// HUD, and takes the place of the quests. It belongs to the map where it opened, and closes when he leaves that.
#pragma once
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "base/page.h"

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

 private:
  void leave();
  void slide();

  const MapPanelForm form;
  NodeRef asked;
  std::map<int, Timer> clocks;
  std::size_t chosenTab = 0;
  bool folded = false;
  float unfolds = 0;  // the way back
};

// Opens one: PushUI() would lay it over the screens.
void showMapPanel(NodeRef root);

// Whether the hero is in the main city or can walk there. Wars are fought elsewhere: what a server still tells of one
// then comes too late for its panel.
bool isOnOpenRoads();
