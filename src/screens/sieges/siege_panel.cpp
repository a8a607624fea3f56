// The panel beside the world while the hero is in a siege.
#include <algorithm>

#include "base/screen.h"
#include "screens/kit/map_panel.h"
#include "state/sieges.h"

namespace {

using namespace COLOR_RICH;

constexpr std::string_view none = "--暂无--";

class GCZ_FightINFO : public MapPanel {
 public:
  GCZ_FightINFO()
      : MapPanel({.layout = "主城5",
                  .leave = "leave",
                  .question = isBetweenServers() ? "是否退出跨服攻城战活动?" : "是否退出攻城战活动?",
                  .onLeave = [] { send_msg_7_25(isBetweenServers()); },
                  .fold = "fold",
                  .folds = "panel",
                  .tabs = {{Tag("situation tab"), Tag("situation")}, {Tag("ranking tab"), Tag("ranking")}},
                  .fights = true,
                  .againstPlayers = true}) {
    listen(siegeChanged, [this] { update(); });
    every(0.1, [this] { update(); });
    update();
  }

  void update() override {
    const Siege& now = *siege;
    const double passed = runTime() - now.toldAt;
    const bool held = !now.ClanName.empty();
    const auto line = [](std::string_view caption, const std::string& value) {
      return markup(20, Orange, caption) + value + "\n";
    };
    const auto time = [](std::string_view colour, double seconds) {
      return markup(20, colour, formatTime(std::max(seconds, 0.)));
    };
    const std::string nobody = markup(20, PaleGold, none);
    write("times", line("占领行会:",
                        held ? markup(20, Blue, plainText(now.ClanName) + "<" + std::to_string(now.GuardNum) + "人>") : nobody) +
                       line("占领时间:", held ? time(PaleGold, now.OwnTime + passed) : nobody) +
                       line("还需占领:", held ? time(Green, now.WinTime - passed) + markup(20, PaleGold, "提前胜利") : nobody) +
                       line("活动关闭:", time(Red, now.EndTime - passed)) +
                       line("参与活动时长:", time(PaleGold, now.StayTime + passed)));

    constexpr int places = 3, lastRanked = 10;
    const Killers& killers = *siegeKillers;
    for (int i = 0; i < places; ++i) {
      const bool there = i < std::ssize(killers.infos);
      write(nth("name1", i), markup(20, PaleGold, there ? plainText(killers.infos[i].Name) : std::string(none)));
      write(nth("kills1", i), markup(20, PaleGold, there ? std::to_string(killers.infos[i].KillNum) : "--"));
    }
    const bool ranked = killers.myrank > 0 && killers.myrank <= lastRanked;
    write("own rank", markup(20, Orange, ranked ? std::to_string(killers.myrank) : "未上榜"));
    write("own name", markup(20, Orange, "我的排名"));
    write("own kills", markup(20, Orange, killers.mykill));
  }
};

// Whether the siege still goes on. It ends at a fixed time, or earlier if a guild has held the castle for long enough.
bool isOn() {
  const bool canBeWon = !siege->ClanName.empty() && siege->WinTime > 0;
  return runTime() - siege->toldAt < (canBeWon ? std::min(siege->WinTime, siege->EndTime) : siege->EndTime);
}

Slot<GCZ_FightINFO> panel;
// The panel stays open on both maps, castle and palace. After the end of the siege, it stays until the hero leaves.
PanelPlace place{panel, [] { return isWhereSiegesAre() && (panel || isOn()); }, [] { return panel.open(); }};
const Listening told = siegeChanged.listen([] { place.ask(); });

}  // namespace
