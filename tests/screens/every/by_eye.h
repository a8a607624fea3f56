// What a player can see when he looks for something on a screen.
#pragma once
#include "client.h"
#include "engine/list.h"

// Returns all words on a node. Numbers are left out, because they change.
inline std::string wordsOn(const Node& node) {
  const auto* label = dynamic_cast<const Label*>(&node);
  std::string words = label ? label->text() : "";
  std::erase_if(words, [](char letter) { return static_cast<unsigned char>(letter) < 0x80; });
  for (const Held<Node>& child : node.children()) words += wordsOn(*child);
  return words;
}

inline bool hasDot(const Node& node) {
  return node.visible() && ((dynamic_cast<const Image*>(&node) && node.name.ends_with("dot")) ||
                            std::ranges::any_of(node.children(), [](const Held<Node>& child) { return hasDot(*child); }));
}

// Scrolls the first list below the node that has more content. Returns whether there is one.
inline bool readsOn(Node& node) {
  auto* const list = dynamic_cast<List*>(&node);
  if (!list || !node.onScreen())
    return std::ranges::any_of(node.children(), [](const Held<Node>& child) { return readsOn(*child); });
  const float before = list->offset();
  const bool vertical = list->direction() == Scroll::Direction::vertical;
  list->setOffset(before + (vertical ? list->size().height : list->size().width) / 2);
  return list->offset() != before;
}
