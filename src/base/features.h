// Features that several files ask for, by their function ids (base/function_gate.h).
#pragma once

namespace features {
inline constexpr int mounts = 17, officialRanks = 31, shoppingMall = 33, dailyTasks = 44, synthesis = 56, peakAwakening = 114;
}
