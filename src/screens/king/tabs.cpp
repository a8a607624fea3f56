#include "screens/king/tabs.h"

#include <algorithm>

#include "base/function_gate.h"
#include "base/page.h"
#include "base/red_dots.h"

namespace {

struct Tab {
  int function;
  const char* dot;
};
constexpr Tab pages[] = {{84, "g_EquipFuseState"}, {86, "getKingWakeRedStatue"}};

int tabOf(int function) {
  return static_cast<int>(std::ranges::find(pages, function, &Tab::function) - std::begin(pages));
}

}  // namespace

GodSuitTabs::GodSuitTabs(Page& page, int row, int function)
    : tabs(page, row, {"融合", "觉醒"},
           [this, &page, function](int tab) {
             if (FunctionOpen.OpenPanelByFunctionId(pages[tab].function)) return page.close();
             tabs.choose(tabOf(function));
           },
           tabOf(function)) {
  draw();
}

void GodSuitTabs::draw() const {
  for (const Tab& page : pages) tabs.dot(tabOf(page.function), hasRedDot(page.dot));
}
