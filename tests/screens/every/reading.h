// Reads the texts of all screens, to find out what changes them.
#pragma once
#include <regex>

#include "client.h"
#include "state/fighting.h"
#include "world/roles.h"

class Reading : public Client {
 protected:
  using Texts = std::vector<std::string>;
  using Screens = std::map<std::string, Texts>;

  Screens readScreens() {
    Screens all;
    for (SlotBase* screen : screens()) {
      if (screen->name() == "CkeckAgain") continue;  // it leads to another server
      halt();                                        // an earlier page may have sent the hero hunting
      setAutoFight(false);
      PlayerPool.getHero()->standAt({32, 33});  // some pages tell where he is
      PushUI(screen->openSample());
      if (!*screen) continue;
      pass(0.1f);
      if (*screen) read(*screen->root(), all[screen->name()]);
      for (SlotBase* open : screens())
        if (open->root()->parent() != &G_HudLayer()) open->close();
    }
    return all;
  }

 private:
  static void read(const Node& node, Texts& texts) {
    if (!node.visible()) return;
    static const std::regex passing("[0-9]+(分钟|分|秒)");  // these texts change while time passes
    if (const auto* label = dynamic_cast<const Label*>(&node)) texts.push_back(std::regex_replace(label->text(), passing, ""));
    for (const Held<Node>& child : node.children()) read(*child, texts);
  }
};
