/*
 * Turns the text of a call into a call of a C++ function through a fixed table of names.
 * runTextAction() takes off a PushUI wrapper, splits the name from the arguments and checks both
 * before anything runs. The entry it finds gets the arguments as text and converts them itself.
 * Many entries named after a screen don't build that screen but open its feature through
 * FunctionOpen.
 */
#include "screens/text_actions.h"

#include <algorithm>

#include "base/text.h"
#include "engine/log.h"
#include "screens/arena.h"
#include "screens/gains.h"
#include "screens/god_weapons.h"
#include "screens/idle.h"
#include "screens/shop.h"
#include "screens/skills.h"
#include "screens/world.h"
#include "state/bosses.h"
#include "state/features.h"
#include "state/floor_instances.h"
#include "state/function_gate.h"
#include "state/streak.h"
#include "state/travel.h"

namespace {

// `run` is a plain function pointer, so the lambdas in the table can't capture anything and work
// from the arguments alone.
struct Permitted {
  std::string_view name;
  void (*run)(const Pieces& arguments);
};
// Ignores the arguments of the call. The function is a template parameter so that each instance
// fits the plain pointer in Permitted.
template <FunctionId function>
void open(const Pieces&) {
  FunctionOpen.OpenPanelByFunctionId(function);
}
// Keeps "no choice" apart from 0: an empty argument or "nil" gives nullopt, while "0" gives 0.
// UI_skillMain replaces nullopt with dragonVeins.
std::optional<int> choice(const Cell& given) {
  return given.empty() || given == "nil" ? std::nullopt : std::optional(int(given));
}
// Names have to match exactly. Those that begin with "UI_" can be called only inside PushUI(...),
// and the others only without it.
constexpr Permitted permitted[] = {
    {"FunctionOpen.OpenPanelByFunctionId",
     [](auto& given) { FunctionOpen.OpenPanelByFunctionId(FunctionId(int(given[0])), choice(given[1]), choice(given[2])); }},
    {"FunctionOpen.OpenPanelByFunctionIdEx",
     [](auto& given) { FunctionOpen.OpenPanelByFunctionIdEx(FunctionId(int(given[0]))); }},
    {"G_OpenNodeByFunID", [](auto& given) { G_OpenNodeByFunID(FunctionId(int(given[0]))); }},
    {"g_FindNPCandOpenPanel",
     [](auto& given) {
       // Comes first, because in the other order it could also close a panel that the next call
       // has opened.
       showWorld();
       g_FindNPCandOpenPanel(given[0]);
     }},
    {"g_RecommendHangUp", [](auto&) { goHunting(); }},
    {"send_msg_2_11", [](auto&) { send_msg_2_11(); }},
    {"send_msg_9_9", [](auto&) { send_msg_9_9(); }},
    {"send_msg_20_1", [](auto& given) { send_msg_20_1(given[0]); }},
    {"send_msg_20_27", [](auto&) { send_msg_20_27(); }},

    // Screens, which are written as PushUI(UI_...)
    {"UI_AcrossServer_Slot", [](auto&) { PushUI(UI_AcrossServer_Slot()); }},
    {"UI_JiuLongBi", [](auto& given) { PushUI(UI_JiuLongBi(given[0] == "true")); }},
    {"UI_MagicWeaponMain", [](auto& given) { PushUI(UI_MagicWeaponMain(GodWeaponTab(int(given[0])))); }},
    {"UI_shopMain", [](auto& given) { PushUI(UI_shopMain(given[0])); }},
    {"UI_skillMain",
     [](auto& given) { FunctionOpen.OpenPanelByFunctionId(features::skills, choice(given[0]).value_or(dragonVeins)); }},
    {"UI_arenaMain", open<features::arena>},
    {"UI_guildHallPanel", open<features::guild>},
    {"UI_rankList", open<features::rankings>},
    {"UI_equipIntensify", open<features::enhancement>},
    {"UI_RefineMain", open<features::refining>},
    {"UI_equipWash", open<features::washing>},
    {"UI_MainFB", open<features::storyDungeons>},
    {"UI_Mounts", open<features::mounts>},
    {"UI_Bless", open<features::blessing>},
    {"UI_welfareManager", open<features::onlineGifts>},
    {"UI_challengeMain", open<features::challenges>},
    {"UI_DecomposeMain", open<features::decomposition>},
    {"UI_worldBossPanel", open<features::worldBoss>},
    {"UI_Suit_Main", open<features::godSuits>},
    {"UI_Government", open<features::officialRanks>},
    {"UI_activityShow", open<features::siege>},
    {"UI_DailyMission", open<features::dailyTasks>},
    {"UI_ComposeNewItem", open<features::synthesis>},
    {"UI_DragonSoul", open<features::dragonSoul>},
};

// Lets through true, false, nil, and text made of digits and minus signs. An empty argument passes
// too, which calls without arguments need. Quotes, letters and nested calls don't pass.
bool isPlain(const Cell& argument) {
  return argument == "true" || argument == "false" || argument == "nil" ||
         argument.find_first_not_of("0123456789-") == argument.npos;
}

}  // namespace

void runTextAction(std::string_view call) {
  constexpr std::string_view push = "PushUI(UI_", name = "UI_";
  std::string_view action = call;
  if (call.starts_with(push) && call.ends_with("))")) {
    // Leaves the "UI_" of the prefix in place: "PushUI(UI_shopMain(5))" loses 7 characters here
    // and the last bracket below, which leaves "UI_shopMain(5)".
    action.remove_prefix(push.size() - name.size());
    action.remove_suffix(1);
  }
  const std::size_t bracket = action.find('(');
  const auto found = std::ranges::find(permitted, action.substr(0, bracket), &Permitted::name);
  // The last comparison ties the wrapper to the name. `action` differs from `call` only if a
  // wrapper came off, so "UI_shopMain(5)" on its own is refused.
  const bool isWhole = bracket != action.npos && action.ends_with(')') && action.starts_with(name) == (action != call);
  // In "UI_shopMain(5)" the bracket is at 11 of 14 characters, so one character is taken, "5".
  // isWhole has to be tested first: it guarantees both brackets, without which the subtraction
  // could wrap round.
  std::string arguments(isWhole ? action.substr(bracket + 1, action.size() - bracket - 2) : "");
  std::erase(arguments, ' ');
  const Pieces given = Split(arguments, ",");
  // All checks come before the call, so a refused text has no partial effect.
  if (found != std::end(permitted) && isWhole && std::ranges::all_of(given, isPlain)) return found->run(given);
  reportProblem("no action that may be called: ", call);
  tellNotAvailable();
}
