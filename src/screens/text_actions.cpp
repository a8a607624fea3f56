#include "screens/text_actions.h"

#include <algorithm>

#include "base/function_gate.h"
#include "base/page.h"
#include "base/screen_stack.h"
#include "base/text.h"
#include "engine/log.h"
#include "screens/gains.h"
#include "screens/world.h"
#include "state/travel.h"

namespace {

struct Permitted {
  std::string_view name;
  void (*run)(const Pieces& numbers);
};
constexpr Permitted permitted[] = {
    {"FunctionOpen.OpenPanelByFunctionId",
     [](const Pieces& numbers) { FunctionOpen.OpenPanelByFunctionId(numbers[0]); }},
    {"FunctionOpen.OpenPanelByFunctionIdEx",
     [](const Pieces& numbers) { FunctionOpen.OpenPanelByFunctionIdEx(numbers[0]); }},
    {"G_OpenNodeByFunID", [](const Pieces& numbers) { G_OpenNodeByFunID(numbers[0]); }},
    {"g_FindNPCandOpenPanel",
     [](const Pieces& numbers) {
       g_FindNPCandOpenPanel(numbers[0]);
       showWorld();
     }},
    {"g_RecommendHangUp", [](const Pieces&) { goHunting(); }},
};

// "PushUI(UI_DailyMission())": of a screen that needs nothing more to open.
SlotBase* screenIn(std::string_view call) {
  constexpr std::string_view before = "PushUI(UI_", after = "())";
  if (!call.starts_with(before) || !call.ends_with(after)) return nullptr;
  return findScreen(call.substr(before.size(), call.size() - before.size() - after.size()));
}

}  // namespace

void runTextAction(std::string_view call) {
  if (SlotBase* const screen = screenIn(call)) {
    if (!*screen) PushUI(screen->openSample());
    return;
  }
  const std::size_t bracket = std::min(call.find('('), call.size());
  const std::string_view name = call.substr(0, bracket), rest = call.substr(bracket);
  const auto found = std::ranges::find(permitted, name, &Permitted::name);
  if (found != std::end(permitted) && rest.ends_with(')') &&
      rest.find_first_not_of("0123456789-,) ", 1) == rest.npos)
    found->run(Split(rest.substr(1, rest.size() - 2), ","));
  else
    reportProblem("no action that may be called: ", call);
}
