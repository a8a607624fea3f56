/*
 * Keeps a table from action words to functions and looks up each tapped link there; an unknown
 * word tells the player that it isn't available.
 */
#include "screens/kit/link_action.h"

#include <map>

#include "engine/label.h"
#include "state/function_gate.h"

namespace {

auto& actions() {
  // Created on first use, since LinkAction constants in other files may register before this
  // file's own globals are initialized.
  static std::map<std::string, std::function<void(const std::string&)>> actions;
  return actions;
}

void follow(const std::string& action, const std::string&, const std::string& parameter) {
  const auto known = actions().find(action);
  if (known == actions().end()) return tellNotAvailable();
  known->second(parameter);
}
[[maybe_unused]] const bool joined = (followLinks(follow), true);

}  // namespace

LinkAction::LinkAction(std::string_view word, std::function<void(const std::string&)> run) {
  // A word registered twice keeps the later function.
  actions()[std::string(word)] = std::move(run);
}
