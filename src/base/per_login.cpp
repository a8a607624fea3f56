/*
 * Lists each login-bound value as it is constructed, so that endLogin() can reset them all.
 */
#include "base/per_login.h"

#include <vector>

namespace {
auto& all() {
  static auto& values = *new std::vector<LoginBound*>;
  return values;
}
}  // namespace

LoginBound::LoginBound() { all().push_back(this); }

void endLogin() {
  for (LoginBound* value : all()) value->reset();
}
