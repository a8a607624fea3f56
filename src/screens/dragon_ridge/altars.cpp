// The content of the quest tracker while the altars are open: on the blood road links to the altars, and at an altar the state of
// its boss.
#include "base/screen.h"
#include "base/server_clock.h"
#include "screens/dialogs.h"
#include "screens/dragon_ridge.h"
#include "screens/kit/link_action.h"
#include "state/chat_text.h"
#include "state/dragon_ridge.h"
#include "world/map.h"

namespace {

using namespace COLOR_RICH;

// The page takes one of two forms, chosen once from the page number: links to the altars on the
// blood road, or the state of one boss at its altar. Both read the shared altar data and the time
// left until dwEndTime, and refresh on ridgeChanged and every half second. A tapped link comes
// back through the LinkAction at the end, with the monster's ID as text. The rule that colours a
// link, isOpenTo(), also helps to decide there whether the hero may go.
std::string say(std::string_view colour, std::string_view words) { return markup(20, colour, words); }
double secondsLeft() { return static_cast<double>(g_GetMoLongLing_EnergyData().dwEndTime) - server.clock(); }

std::vector<TableRow> altars() {
  std::vector<TableRow> found;
  for (const TableRow row : mydb_dragonridgemonster_tbl)
    if (row["开启刷怪"].text() == "0") found.push_back(row);
  return found;
}

// If hoursForAll were 1, this would turn true at 3600 seconds left. It stays true once the end has
// passed, because the difference is negative then.
bool isLastHour() { return secondsLeft() <= hoursForAll * 60 * 60; }
std::string hours(int count) { return std::to_string(count) + "小时"; }
std::string onlyOne() { return "前" + std::to_string(altarHours - hoursForAll) + "个小时只能进入一个祭坛"; }
bool isOpenTo(int beast) { return g_GetMoLongLing_EnergyData().nMonster == beast || isLastHour(); }

class MoLongLing_FuBenCell : public Page {
 public:
  explicit MoLongLing_FuBenCell(int page) : Page("跨服远征4") {
    constexpr int road = 5;
    root().isRow = true;  // its tags don't mix with those of the tracker
    onTap("rules", [] {
      PushUI(UI_ActivityPumpkin_Explain(markup(22, "255-165-0-255", "规则说明：\n\n") + say(White, "1.祭坛开启后的") +
                                        say(Green, hours(altarHours - hoursForAll) + "内") +
                                        say(White, "玩家只能选择一个进入\n2.") + say(Green, "最后" + hours(hoursForAll)) +
                                        say(White, "可以随意进入")));
    });
    if (page == road) showRoad();
    else showAltar();
  }

 private:
  static constexpr int links = 4;

  static std::string timeLeft() {
    return say(White, "剩余时间:") + say(Red, formatTime(std::max(secondsLeft(), 0.), "[hh]:[mm]:[ss]"));
  }

  void showRoad() {
    write("header", markup(18, White, onlyOne()));
    showLinks();
    listen(ridgeChanged, [this] { showLinks(); });
    // The status changes with every call, but the colours of the links depend on the clock only
    // when the last hours begin. The lambda remembers the previous answer, and so must be mutable,
    // to draw the links again just at that change.
    keepTelling([this, wasLastHour = isLastHour()]() mutable {
      write("status", timeLeft());
      if (wasLastHour == isLastHour()) return;
      wasLastHour = isLastHour();
      showLinks();
    });
  }

  void showLinks() const {
    const std::vector<TableRow> all = altars();
    for (int i = 0; i < links; ++i) {
      // With three altars, nodes 0 to 2 get a link and node 3 is hidden.
      if (i >= std::ssize(all)) {
        hide({nth("link", i)});
        continue;
      }
      const int beast = all[i]["怪物ID"];
      // A name like "a_b" is shown as "b". A name without an underscore gives a single piece,
      // which is shown whole.
      const Pieces names = Split(mydb_monster_tbl[beast]["MonsterName"], "_");
      write(nth("link", i), markup(20, isOpenTo(beast) ? Green : White, 11, "") +
                                link("龙源血路传送", "[" + names[names.size() > 1 ? 1 : 0] + "]", std::to_string(beast)));
    }
  }

  void showAltar() {
    hide({"rules", "links"});
    for (const TableRow altar : altars()) {
      const int beast = altar["怪物ID"];
      // The altar is recognised by the map on which its monster lives, so the page needs no altar
      // number from its caller.
      if (mydb_monster_tbl[beast]["MapID"] != Map_GetNowMapData().MapID) continue;
      write("description", altar["祭坛侧边栏描述"]);
      const auto tell = [this, beast] {
        const bool dead = g_GetMoLongLing_JiTanData().contains(beast);
        write("status", say(dead ? Red : Green, dead ? "BOSS状态：已击杀" : "BOSS状态：未击杀") + "\n" + timeLeft());
      };
      keepTelling(tell);
    }
  }

  template <class Function>
  void keepTelling(Function tell) {
    // The first call fills the page at once instead of after half a second. The listener has to be
    // registered before the timer, because std::move gives the function away.
    tell();
    listen(ridgeChanged, tell);
    every(0.5, std::move(tell));
  }
};

Slot<MoLongLing_FuBenCell> cell{[] { return cell.open(5); }};

const LinkAction altar{"龙源血路传送", [](const std::string& beast) {
                         const int wanted = Cell(beast);
                         // An nMonster of 0 means that no altar is recorded yet, so each link
                         // works although it is drawn white before the last hours.
                         if (g_GetMoLongLing_EnergyData().nMonster != 0 && !isOpenTo(wanted)) PushMsg(onlyOne());
                         else goToAltar(wanted);
                       }};

}  // namespace

NodeRef UI_MoLongLing_FuBenCell(int page) { return cell.open(page); }
void CloseUI_MoLongLing_FuBenCell() { cell.close(); }
