// What the faces offer before its screen is built.
#include "base/function_gate.h"
#include "screens/activities.h"
#include "screens/guide.h"

void PlayGuide(int, bool) {}
NodeRef UI_activityShow() {
  tellNotAvailable();
  return {};
}
