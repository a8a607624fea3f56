// Finds widgets on one screen, while other visible screens use the same tags.
#pragma once
#include "base/page.h"
#include "engine/label.h"

inline NodeRef on(std::string_view screen, Tag tag) {
  const NodeRef found = findScreen(screen)->root()->find(tag);
  return found && found->onScreen() ? found : NodeRef();
}
inline std::string textOn(std::string_view screen, Tag tag) {
  const auto* label = dynamic_cast<const Label*>(on(screen, tag).get());
  return label ? label->text() : "(not shown)";
}
