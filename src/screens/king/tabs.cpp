/*
 * Lets the player change between the fusion and awakening pages without losing his choice on
 * either. A tap stores the choice of the page that he leaves and sets `turns` while the other page
 * opens. That page's constructor reads `turns`: if set, it takes its stored choice into `before`;
 * if not, the opening is fresh and all choices are cleared.
 */
#include "screens/king/tabs.h"

#include <algorithm>
#include <array>

#include "base/page.h"
#include "base/red_dots.h"
#include "state/function_gate.h"

namespace {

struct Tab {
  FunctionId function;
  const char* dot;
};
constexpr Tab pages[] = {{features::kingFusion, "g_EquipFuseState"}, {features::kingAwakening, "getKingWakeRedStatue"}};

int tabOf(FunctionId function) {
  return static_cast<int>(std::ranges::find(pages, function, &Tab::function) - std::begin(pages));
}

// What the player has chosen on each page; kept while he changes between them.
std::array<int, std::size(pages)> choices{};
bool turns = false;

}  // namespace

GodSuitTabs::GodSuitTabs(Page& page, int row, FunctionId function, std::function<int()> chosen)
    : returns(turns),
      before(turns ? choices[tabOf(function)] : 0),
      tabs(
          page, row, {"融合", "觉醒"},
          [this, &page, own = tabOf(function), chosen = std::move(chosen)](int tab) {
            choices[own] = chosen();
            turns = true;
            const bool opened = FunctionOpen.OpenPanelByFunctionId(pages[tab].function);
            turns = false;
            if (opened) return page.close();
            // The other page did not open, so the mark goes back to this page's tab.
            tabs.choose(own);
          },
          tabOf(function)) {
  if (!turns) choices = {};
  draw();
}

void GodSuitTabs::draw() const {
  for (const Tab& page : pages) tabs.dot(tabOf(page.function), hasRedDot(page.dot));
}
