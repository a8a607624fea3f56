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
  const auto [place, isNew] = questions().emplace(std::move(name), std::move(question));
  if (!isNew) reportProblem("two answers to ", place->first);
}

bool hasRedDot(std::string_view name) {
  const auto question = questions().find(name);
  return question != questions().end() && question->second();
}
