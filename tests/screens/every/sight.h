// Collects the texts and pictures that are visible on a screen, by the name of the widget to which they belong.
#pragma once
#include <map>
#include <regex>
#include <set>
#include <string>

#include "engine/image.h"
#include "engine/label.h"

using Sight = std::map<std::string, std::multiset<std::string>>;

inline void look(const Node& node, const std::regex& passing, Sight& sight, std::string widget = "", bool grey = false) {
  if (!node.visible() || node.opacity() == 0) return;
  if (!node.name.empty()) widget = node.name;
  if (node.look() != Look::plain) grey = node.look() == Look::grey;
  const auto* label = dynamic_cast<const Label*>(&node);
  const auto* image = dynamic_cast<const Image*>(&node);
  if (label || image)
    sight[widget].insert((label ? std::regex_replace(label->text(), passing, "") : image->path()) + (grey ? " (grey)" : ""));
  for (const Held<Node>& child : node.children()) look(*child, passing, sight, widget, grey);
}
// Parts of texts that match `passing` are left out, because they change while time passes.
inline Sight sightOf(const Node& node, const std::regex& passing) {
  Sight sight;
  look(node, passing, sight);
  return sight;
}
