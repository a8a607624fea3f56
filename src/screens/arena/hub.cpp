/*
 * Gathers the pages of the cross-server contests under three tabs in one window. A tap on a tab or
 * a call of changeOneVOnePage() settles which page is wanted; show() opens it at its first use,
 * keeps its root and from then on only switches its visibility. The middle tab has several pages,
 * and subPage remembers which of them was last in view. Texts and the dot follow the events of
 * contests and items. Leaving during a search or in a team first asks whether to end these too,
 * and closing the hub closes the hosted pages.
 */
#include <array>

#include "base/red_dots.h"
#include "base/screen.h"
#include "screens/arena.h"
#include "screens/arena/pages.h"
#include "screens/dialogs.h"
#include "screens/dragon_ridge.h"
#include "screens/kit/tabs.h"
#include "screens/shop.h"
#include "state/contests.h"
#include "state/function_gate.h"
#include "state/items.h"
#include "state/resources.h"
#include "state/timed_events.h"

namespace {

using namespace COLOR_RICH;

// The values are the positions of the labels given to Tabs, so both must keep the same order.
enum Tab { ridge, arena, villa };

// The pages of the hub. Those of the arena tab have the index that changeOneVOnePage() takes.
struct HostedPage {
  NodeRef (*open)();
  void (*close)();
};
// Positions in pages below. Inserting a page there shifts these numbers and those that
// changeOneVOnePage() takes.
constexpr int ridgePage = 0, arenaPage = 1, teamPage = 4, villaPage = 5;
constexpr HostedPage pages[] = {{UI_AcrossServer_Project, CloseUI_AcrossServer_Project},
                                {UI_OneVOne_Main, CloseUI_OneVOne_Main},
                                {UI_OneVOne_Rank, CloseUI_OneVOne_Rank},
                                {UI_OneVOne_Season, CloseUI_OneVOne_Season},
                                {UI_ThreeVersus_Team, CloseUI_ThreeVersus_Team},
                                {UI_WolongVilla_Main, CloseUI_WolongVilla_Main}};

// An announced arena contest that is open comes first, then the villa, then an arena that is
// merely open. So if the arena and the villa are both open and neither arena contest is announced,
// the hub starts with the villa.
Tab presentTab() {
  const bool arenaIsOpen = contestIsOpen(OA_OneVOne) || contestIsOpen(OA_ThreeVersus);
  const int announced = ActivityState->nowActivity();
  if (arenaIsOpen && (announced == OA_OneVOne || announced == OA_ThreeVersus)) return arena;
  return ActivityState->IsOpenwolongVillaActivity() ? villa : arenaIsOpen ? arena : ridge;
}

class AcrossServer_Slot : public Page {
 public:
  explicit AcrossServer_Slot(Tab first = presentTab()) : Page("跨服1V1"), chosen(first) {
    onTap("close", [this] { leave(); });
    onTap("exchange", [this] {
      PushUI(UI_shopMain(chosen == villa ? villaGoods : honourGoods));
      close();
    });
    for (Event<>* event : {&contestsChanged, &itemsChanged}) listen(*event, [this] { update(); });
    showTab();
  }

  void update() override {
    tabs.dot(arena, OneVOneInfo->bPrize);
    const bool inVilla = chosen == villa;
    write("exchange text", inVilla ? "积分兑换" : "荣誉兑换");
    write("points", markup(22, White, inVilla ? "卧龙积分：" : "荣誉值：") +
                        markup(22, Green, static_cast<double>(heldOf(inVilla ? GRT_VILLA : GRT_HONOUR))));
  }

  void changeArenaPage(int page) {
    ThreeVersusInfo->isWanted = false;
    if (page == subPage) return;
    subPage = page;
    chosen = arena;
    tabs.choose(arena);
    show(page);
    update();
  }

 private:
  void choose(int tab) {
    if (const int days = daysUntilContests(); tab == arena && days > 0) {
      // chosen is still the old tab here, so this marks the tab whose page stays in view.
      tabs.choose(chosen);
      return PushMsg("距离活动开启还剩" + std::to_string(days) + "天");
    }
    ThreeVersusInfo->isWanted = false;
    chosen = tab;
    showTab();
  }
  void showTab() {
    // The team page follows membership: a hero in a team is taken to it, and one who has left his
    // team falls back from it to the arenas. The ranking and the season stay as they are for a
    // hero without a team.
    if (ThreeVersusInfo->isInTeam()) subPage = teamPage;
    else if (subPage == teamPage) subPage = arenaPage;
    show(chosen == ridge ? ridgePage : chosen == villa ? villaPage : subPage);
    update();
  }
  void show(int page) {
    for (const NodeRef& root : roots) root->setVisible(false);
    // A page is opened at the first visit only. Later visits find its root here and just make it
    // visible again.
    if (!roots[page]) {
      roots[page] = pages[page].open();
      if (roots[page]) widget("hosted")->add(Held<Node>(&*roots[page]));
    }
    roots[page]->setVisible(true);
  }

  // Closes the hub. If the player searches for opponents or is in a team, he is asked whether to leave these as well.
  void leave() {
    const auto question = []() -> std::string {  // the search may end before the player answers
      if (!ThreeVersusInfo->searches.empty())
        return markup(22, Red, "最小化不会中断匹配，但在此期间无法参与部分活动，点击退出则会退出匹配，请选择");
      return ThreeVersusInfo->isInTeam()
                 ? markup(22, Red, "最小化不会退出队伍，但在此期间无法参与部分活动，点击退出则会退出匹配，请选择")
                 : "";
    };
    // An empty text means that there is neither a search nor a team, so there is nothing to ask.
    if (question().empty()) return close();
    // Both answers close the hub. Cancel, labelled as minimising, leaves the search and the team
    // alone, while OK ends them first.
    PushUI(UI_CommonTipBox(question, {.onOk =
                                          [] {
                                            // Nothing here captures the page: quit() is static and
                                            // the slot does the closing. The answer therefore
                                            // doesn't depend on this page still being there.
                                            quit();
                                            CloseUI_AcrossServer_Slot();
                                          },
                                      .onCancel = CloseUI_AcrossServer_Slot,
                                      .align = Align::centre,
                                      .cancelText = "最小化",
                                      .okText = "退  出"}));
  }
  // Leaves the team and ends all searches. A team's search can only be ended by its leader.
  static void quit() {
    const auto& searches = ThreeVersusInfo->searches;
    // Both values are taken before anything is sent, since the steps below may change the team and
    // the searches. A hero who is only searching alone gives false for asTeam and so stays in his
    // team.
    const bool asTeam = searches.contains(teamMatch) || searches.empty(), leads = ThreeVersusInfo->isleader();
    if (asTeam && ThreeVersusInfo->isInTeam()) send_msg_2_223(TVOT_LEAVE);  // also if the search has ended by itself
    for (const MatchType type : {soloMatch, threesMatch, teamMatch}) {
      if (!searches.contains(type) || (type == teamMatch && !leads)) continue;
      stopSeeking(type);
      endSearch(type);
    }
  }

  void closed() override {
    // The pages that were never opened get the call as well.
    for (const HostedPage& page : pages) page.close();
  }

  // chosen must be declared before tabs, which starts with its value.
  int chosen, subPage = arenaPage;
  std::array<NodeRef, std::size(pages)> roots;
  Tabs tabs{*this, Tag("tabs"), {"跨服魔龙岭", "跨服竞技", "卧龙山庄"}, [this](int tab) { choose(tab); }, chosen};
};

Slot<AcrossServer_Slot> page;

const FunctionOpener opener{features::crossServer, [] { return UI_AcrossServer_Slot(); }};

const IconDot dot{HudIcon::crossServer, [] { return OneVOneInfo->bPrize; }, contestsChanged};

}  // namespace

NodeRef UI_AcrossServer_Slot() { return page.open(); }
void CloseUI_AcrossServer_Slot() { page.close(); }
void changeOneVOnePage(int wanted) {
  // Does nothing while the hub is closed.
  if (page) page->changeArenaPage(wanted);
}
NodeRef openArenaPage(int wanted) {
  // The hub has to be open first, or the change of page would be ignored.
  const NodeRef hub = UI_AcrossServer_Slot();
  changeOneVOnePage(wanted);
  return hub;
}
// Names the tab itself, so presentTab() isn't asked.
NodeRef openVilla() { return page.open(villa); }
