/*
 * Keeps one question per name, registered by RedDot objects and asked anew at each hasRedDot()
 * call, so no answer is ever stored. IconDot objects are listed separately.
 */
#include "base/red_dots.h"

#include <map>

#include "engine/log.h"

namespace {

auto& questions() {
  static auto& questions = *new std::map<std::string, std::function<bool()>, std::less<>>;
  return questions;
}

}  // namespace

RedDot::RedDot(std::string name, std::function<bool()> question) {
  // If the name is taken, the first question stays. `name` may have been moved from, so the report
  // reads it from the map.
  const auto [place, isNew] = questions().emplace(std::move(name), std::move(question));
  if (!isNew) reportProblem("two answers to ", place->first);
}

bool hasRedDot(std::string_view name) {
  if (name.empty()) return false;
  auto question = questions().find(name);
  if (question == questions().end()) {
    reportProblem("nobody answers for the red dot ", name);
    question = questions().emplace(name, [] { return false; }).first;  // so that it is reported only once
  }
  return question->second();
}

std::vector<const IconDot*>& IconDot::all() {
  static auto& all = *new std::vector<const IconDot*>;
  return all;
}
void IconDot::changed() const { iconDotChanged(this); }
