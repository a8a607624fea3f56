/*
 * Holds listeners weakly; present() drops ended ones and returns a copy, unaffected by later
 * changes.
 */
#include "base/event.h"

Listeners::~Listeners() = default;

void Listeners::add(const Listening& listener) { all.push_back(listener); }

std::vector<std::weak_ptr<void>> Listeners::present() {
  std::erase_if(all, [](const std::weak_ptr<void>& listener) { return listener.expired(); });
  return all;
}
