#include "base/looks.h"

#include <algorithm>

#include "engine/action.h"
#include "engine/painter.h"
#include "engine/timer.h"

namespace {

constexpr int coolDownTag = -4107, blinkTag = -666666;

}  // namespace
