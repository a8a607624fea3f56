// For tests of features in which the hero grows: the panel that describes the next step, and a way to set the hero's levels.
#pragma once
#include "belongings.h"
#include "player.h"
#include "practice/growing.h"

class Grower : public Belongings {
 protected:
  // Returns a widget of the panel, even if other widgets on the page have the same tag.
  NodeRef inPanel(Tag tag) {
    NodeRef panel;
    const auto look = [&](const auto& self, Node& node) -> void {
      if (node.name == "成长" && node.onScreen()) panel = node;
      for (const Held<Node>& child : node.children()) self(self, *child);
    };
    look(look, G_UILayer());
    return panel->find(tag);
  }
  void grow() {
    inPanel("act")->tap();
    pass(0.2f);
  }
  void set(const Growing& feature, const Levels& wanted) {
    Levels& levels = levelsOf(*player, feature);
    for (auto& [place, level] : levels) level = 0;
    for (const auto& [place, level] : wanted) levels[place] = level;
    tellGrown(*player, feature);
    pass(0.1f);
  }
};
