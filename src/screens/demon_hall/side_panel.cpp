// The panel beside the world in the demon hall, with the hero's gains there; in the room of one of its bosses, with the boss's
// state; and on the map of the soul beasts, with the price of the hero's stay.
#include <algorithm>
#include <cmath>

#include "base/globals.h"
#include "base/screen.h"
#include "base/server_clock.h"
#include "screens/dialogs.h"
#include "screens/kit/map_panel.h"
#include "screens/kit/team_list.h"
#include "screens/kit/word_art.h"
#include "screens/recharge_map.h"
#include "state/bosses.h"
#include "state/demon_hall.h"
#include "state/entrances.h"
#include "state/known_maps.h"
#include "state/team.h"
#include "state/timed_events.h"
#include "state/travel.h"
#include "world/map.h"
#include "world/roles.h"

namespace {

using namespace COLOR_RICH;

// In the order of demonBosses, as tellOfBoss() uses one index for both.
constexpr const char* about[] = {"掌握最顶级火焰魔法的魔物", "能释放无数魔物的黑暗寄生体", "拥有幻化及强大破坏力的魔王教主",
                                 "集强悍肉体与恐怖法术于一身的暗夜魔王"};

std::string say(std::string_view colour, std::string_view words, int size = 20) { return markup(size, colour, words); }

// Leads back to the map of the gate while the hall is open and the gate has a row, and to the main
// city otherwise.
void goBack() {
  const TableRow gate = mydb_mapgate_tbl[PandaemoniumInfo->mapgateid];
  send_msg_stWMPEnter(PandaemoniumInfo->isOpen && gate ? int(gate["SrcMapID"]) : maps::mainCity, 1);
}

// Returns a text like 1天2时3分4秒, without the parts that are 0.
std::string spentTime(std::int64_t seconds) {
  // From the longest unit to the shortest, as each one takes its share and leaves the rest: 93784
  // seconds give 1 day, then 2 hours from 7384, 3 minutes from 184, and 4 seconds. For 0 the text
  // is empty.
  constexpr std::pair<int, const char*> units[] = {{86'400, "天"}, {3600, "时"}, {60, "分"}, {1, "秒"}};
  std::string text;
  for (const auto& [length, unit] : units) {
    if (seconds >= length) text += std::to_string(seconds / length) + unit;
    seconds %= length;
  }
  return text;
}

// One panel for three kinds of map. The mark given to the constructor is fixed for its lifetime
// and decides which widgets show, where leaving leads, and which of the three tell functions
// update() calls.
class Pandaemonium_Inside : public MapPanel {
 public:
  explicit Pandaemonium_Inside(int mark)
      : MapPanel({.layout = "万魔殿侧边栏",
                  .leave = Tag("leave"),
                  .question = say(Red, "是否退出副本？", 24),
                  .onLeave = mark == MapMark::soulBeasts ? [] { send_msg_queryFlyMove(maps::mainCity); } : goBack,
                  .fold = Tag("fold"),
                  .folds = Tag("panel"),
                  .foldSeconds = 0.5f,
                  .tabs = {{Tag("info"), Tag("content")}, {Tag("team"), Tag("team list")}},
                  .fights = true}),
        isHall(mark == MapMark::demonHall),
        isRoom(mark == MapMark::bossRoom) {
    show({"energy bar", "rules"}, isHall);
    show({"about", "standing"}, isRoom);
    // The rooms of the bosses have no button to leave, so goBack() serves the hall.
    showIf(!isRoom, "leave");
    showIf(mark == MapMark::soulBeasts, "beasts");
    if (mark == MapMark::soulBeasts) {
      halveContent();  // only two lines are needed there
      writeDrawn(*this, "info text", "消耗", {"wanmodian/xiaohao"});
    }
    onTap("beasts", [] { PushUI(UI_RechargeMap_Boss()); });
    onTap("rules", [] { PushUI(UI_ActivityPumpkin_Explain(demonHallRules())); });
    // Finds the boss whose map the hero is on. On the other maps none matches and the index stays
    // 0, where it isn't used.
    for (std::size_t i = 0; i < demonBosses.size(); ++i)
      if (mydb_boss_tbl[demonBosses[i]]["所在地图|boss_map_id"] == Map_GetNowMapData().MapID) boss = i;
    // The width of the full bar has to be known before the first update(), which shows a share of
    // it.
    fullWidth = widget("energy")->size().width;
    listen(demonHallChanged, [this] {
      update();
      if (isRoom) after(2, askForBosses);  // a boss has been defeated
    });
    for (Event<>* change : {&teamChanged, &heroChanged}) listen(*change, [this] { showTeam(list("team list")); });
    listen(bossesChanged, [this] { update(); });
    // The minutes until a boss returns and the time of a stay run on without any event, so the
    // panel is written anew each second.
    every(1, [this] { update(); });
    if (isHall || isRoom) {
      send_msg_21_26();
      askForBosses();
    }
    showTeam(list("team list"));
    update();
  }

  void update() override {
    if (isHall) tellOfHall();
    else if (isRoom) tellOfBoss();
    else tellOfStay();
  }

 private:
  // Keeps the upper edge where it is. For a height of 200 around its middle, the new height is 100
  // and the middle rises by 50, so the lower edge rises by 100. The lines are placed from that
  // edge and must go down by 100 to stay at the same distance from the top.
  void halveContent() const {
    const Ref<Node> content = widget("content");
    const float half = content->size().height / 2;
    content->setSize({content->size().width, half});
    content->setPosition(content->position() + Vec2{0, half / 2});
    for (const Held<Node>& line : content->children()) line->setPosition(line->position() - Vec2{0, half});
  }
  static void askForBosses() { send_msg_2_11({.kind = demonHallBoss, .noPanel = true}); }

  void tellOfHall() const {
    // The lower bound of 1 keeps the division below valid if the daily maximum is 0.
    const int most = std::max<int>(globalValue(Global::weaponEnergyPerDay), 1), gained = PandaemoniumInfo->energyToday;
    write("first line", say(PaleGold, "今日已获得神兵能量："));
    // 30 of 120 show a quarter of the bar. A gain beyond the maximum still shows a full one, while
    // the text beside it gives the true numbers.
    widget<Image>("energy")->showLeft(fullWidth * std::clamp(static_cast<float>(gained) / static_cast<float>(most), 0.f, 1.f));
    write("energy text", std::to_string(gained) + "/" + std::to_string(most));
    write("second line", say(PaleGold, "入口关闭时间：") +
                             (PandaemoniumInfo->isOpen ? say(Green, endOf(presentOpening(OA_WANMOPALACE).value_or(Opening())))
                                                       : say(Red, "已关闭")));
  }

  void tellOfBoss() const {
    const int id = demonBosses[boss];
    const Cell name = mydb_boss_tbl[id]["BOSS名称|BossName"];
    const auto killer = PandaemoniumInfo->killers.find(id);
    write("first line", say(Green, shownName(name), 26));
    write("about", say(PaleGold, about[boss]));
    write("second line", say(PaleGold, "上次击杀者：") +
                             say(White, killer == PandaemoniumInfo->killers.end() ? "暂无" : plainText(killer->second)));
    const BossState* state = bossState(id);
    // Until the boss's state is known the line is emptied, rather than calling the boss ready to
    // fight.
    if (!state) return write("standing", "");
    const double left = state->dwTime();
    // Minutes are rounded up, so 90 seconds read as 2 and the last seconds as 1. The boss is
    // reported as ready only when no time is left.
    write("standing",
          say(PaleGold, "BOSS状态：") +
              (left > 0 ? say(Red, std::to_string(static_cast<int>(std::ceil(left / 60))) + "分钟复活") : say(Green, "可击杀")));
  }

  void tellOfStay() const {
    const SoulBeastStay& stay = *soulBeastStay;
    write("first line", say(PaleGold, "本次消耗元宝：") + say(Green, std::to_string(stay.ingots)) + say(PaleGold, "个"));
    // While since is 0 the stay has no beginning to count from, so no time is shown.
    write("second line", say(PaleGold, "消耗时间 : ") + say(White, stay.since ? spentTime(server.time() - stay.since) : ""));
  }

  const bool isHall, isRoom;
  // An index into both demonBosses and about, not the number of the boss in its table.
  std::size_t boss = 0;
  float fullWidth = 0;
};

Slot<Pandaemonium_Inside> panel{[] { return panel.open(MapMark::demonHall); }};

// The first function tells whether the present map wants this panel, the second opens it with the
// mark of that map. A further kind of map would need its mark here and a branch in update(), which
// treats each mark other than hall and room as a stay with the soul beasts.
PanelPlace place{panel,
                 [] {
                   const int mark = Map_GetNowMapData().nSpecialMark;
                   return mark == MapMark::demonHall || mark == MapMark::bossRoom || mark == MapMark::soulBeasts;
                 },
                 [] { return panel.open(Map_GetNowMapData().nSpecialMark); }};

}  // namespace
