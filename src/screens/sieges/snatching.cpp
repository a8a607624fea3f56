#include "engine/log.h"
#include "state/function_gate.h"

namespace {

// Snatching treasures is disabled. Its function opens nothing and shows no message.
const FunctionOpener opener{features::snatching, [] {
                              debugLog("夺宝暂时屏蔽");
                              return NodeRef();
                            }};

}  // namespace
