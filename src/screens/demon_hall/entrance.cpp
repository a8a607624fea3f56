// The page of the demon hall: its four bosses with their drops, and the way to its gate.
#include <cmath>

#include "base/looks.h"
#include "base/red_dots.h"
#include "base/screen.h"
#include "base/server_clock.h"
#include "engine/change.h"
#include "screens/demon_hall.h"
#include "screens/dialogs.h"
#include "screens/kit/monster_model.h"
#include "screens/kit/reward_row.h"
#include "screens/kit/slots.h"
#include "screens/kit/word_art.h"
#include "screens/world.h"
#include "state/bosses.h"
#include "state/demon_hall.h"
#include "state/function_gate.h"
#include "state/items.h"
#include "state/timed_events.h"
#include "state/travel.h"
#include "world/map.h"
#include "world/roles.h"

namespace {

using namespace COLOR_RICH;

constexpr int bossCount = demonBosses.size(), firstHall = 16001;

// The places of the bosses in a circle, beginning with the front. The front boss is the selected one.
struct Standing {
  Vec2 at;
  float scale;
  int zOrder;
};
// The order runs round the circle: front, left, back, right. The back place is the smallest and
// has the lowest z, so that the others cover it. Neighbouring indices must stay neighbours in the
// circle, since turnTo() moves by one index at a time.
constexpr Standing standings[] = {{{368, 16}, 0.88f, 10}, {{116, 128}, 0.8f, 8}, {{368, 376}, 0.48f, 6}, {{620, 128}, 0.8f, 8}};

std::string say(std::string_view colour, std::string_view words, int size = 20) { return markup(size, colour, words); }
std::string bossName(int boss) { return std::string(shownName(mydb_boss_tbl[boss]["BOSS名称|BossName"])); }
// Returns 0 both for a boss that is back and for one whose state isn't known yet. Where the
// difference matters, as for the state text in update(), bossState() has to be asked as well.
int minutesUntil(int boss) {
  const BossState* state = bossState(boss);
  return state ? std::max(0, static_cast<int>(std::ceil(state->dwTime() / 60))) : 0;
}

// Looks through eight positions from the first one on, so 24 means 24 to 31. Empty positions are
// passed over, and one matching piece is enough.
bool wearsDemonGear(LocationType location, int first, int kind) {
  for (int position = first; position < first + 8; ++position)
    if (const auto item = EquipInfo.getWearedEquipByPos(position, location))
      if (mydb_item_equip_tbl[item->dwBaseID]["万魔装备"] == kind) return true;
  return false;
}

// Whether the hall is open and the player hasn't looked at this page yet.
bool isOpenAndNew() {
  return g_getOpenServerDays() >= FunctionOpen.GetFunctionOpenDay(features::demonHall) &&
         Load_Local_Data(1, "isOpenPandaemonium").empty();
}
const IconDot dot{HudIcon::demonHall, isOpenAndNew, functionsChanged};

// Shows the four bosses in a circle that turns to the tapped one. The models and names belong to
// all bosses and are drawn by update(); drops, first kill and killer belong to the selected one
// and are written by tellSelected(), which each turn calls too.
class Pandaemonium_Main : public Page {
 public:
  Pandaemonium_Main() : Page("万魔殿") {
    onTap("close", Sound::close, [this] { close(); });
    onTap("rules", [] { PushUI(UI_ActivityPumpkin_Explain(demonHallRules())); });
    onTap("enter", [this] { enter(); });
    for (int i = 0; i < bossCount; ++i) {
      onTap(nth("boss", i), [this, i] { turnTo(i); });
      // With the anchor at the top centre, a name keeps its upper edge when place() scales it.
      widget(nth("name", i))->setAnchorInPlace({0.5f, 1});
      // A duration of 0 puts the bosses on their places without a visible move.
      place(i, 0);
    }
    write("opens", say(BOrange, "入口每两小时开放一次"));
    write("first kill hint", markup(18, BGold, "首杀记录在合服后重置"));
    writeConditions();
    if (isOpenAndNew()) {
      // The mark is stored before the dot is told of a change, so that isOpenAndNew() already
      // answers no when asked again.
      Save_Local_Data(1, "isOpenPandaemonium", "1");
      dot.changed();
    }
    for (Event<>* change : {&itemsChanged, &heroChanged}) listen(*change, [this] { writeConditions(); });
    listen(bossesChanged, [this] { update(); });
    listen(demonHallChanged, [this] {
      update();
      after(2, askForBosses);  // a boss may have been defeated
    });
    // The opening hours depend on the clock, so they are written anew every half second without
    // waiting for an event.
    every(0.5, [this] { tellHours(); });
    send_msg_21_26();
    askForBosses();
    update();
  }

  void update() override {
    for (int i = 0; i < bossCount; ++i) {
      const int boss = demonBosses[i];
      const bool alive = minutesUntil(boss) == 0;
      // A model is built again only when its boss dies or returns. The entries of stands start
      // empty, so the first update builds all of them.
      if (changeTo(stands[i], alive)) {
        const NodeRef slot = widget(nth("boss", i));
        constexpr float ofPictures = 0.6f;
        showBoss(*slot, boss, (1 + mydb_boss_tbl[boss]["BOSS模型缩放"] / 10000) / ofPictures, ofPictures, !alive);
        slot->childNamed("model")->setLook(alive ? Look::plain : Look::grey);
      }
      // A boss without a known state counts as alive for its model, but gets no state text, so
      // nothing is claimed about it.
      const std::string state = !bossState(boss) ? ""
                                : alive          ? say(Green, "\n" + drawnWord("wanmodian/yishuaxin", "已刷新"), 18)
                                                 : say(Red, "\n" + drawnWord("wanmodian/yijisha", "已击杀"), 18);
      // The names follow the order of demonBosses, which isn't that of the picture numbers: the
      // first boss has name3.
      constexpr const char* drawnNames[] = {"wanmodian/name3", "wanmodian/name2", "wanmodian/name1", "wanmodian/name4"};
      write(nth("name", i), say(alive ? BGold : White, drawnWord(drawnNames[i], bossName(boss)), 22) + state, Align::centre);
    }
    tellHours();
    tellSelected();
  }

 private:
  static void askForBosses() { send_msg_2_11({.kind = demonHallBoss, .noPanel = true}); }

  // Counts places from the selected boss. With boss 1 selected, boss 0 gives (0 - 1 + 4) % 4 = 3,
  // the right place; adding the count keeps the remainder from being negative.
  int standingOf(int boss) const { return (boss - selected + bossCount) % bossCount; }
  void place(int boss, float seconds) const {
    const Standing& standing = standings[standingOf(boss)];
    const NodeRef slot = widget(nth("boss", boss));
    // An unfinished move is stopped first, or it would go on pulling the boss to its former place.
    slot->stopActions();
    slot->run(moveTo(seconds, standing.at));
    slot->run(scaleTo(seconds, standing.scale));
    const NodeRef name = widget(nth("name", boss));  // names have the same size in all places
    name->stopActions();
    // The name is scaled along with its slot, so the inverse scale cancels that: at the back, 0.48
    // times about 2.08 is 1.
    name->run(scaleTo(seconds, 1 / standing.scale));
    slot->setZ(standing.zOrder);
  }

  // Turns the circle to a boss, by one place at a time and in the shorter direction.
  void turnTo(int boss) {
    if (boss == selected || turning.running()) return;
    // The boss at the left place comes to the front by one step forward, the one at the right by
    // one step back. The one at the back is two steps away either way and goes backward.
    const int step = standingOf(boss) == 1 ? 1 : -1;
    const auto turn = [this, boss, step] {
      selected = (selected + step + bossCount) % bossCount;
      for (int i = 0; i < bossCount; ++i) place(i, 0.2f);
      tellSelected();
      return selected != boss;
    };
    // The first step happens at once, and the timer starts only if the boss isn't in front yet. It
    // waits 0.3 seconds between steps, longer than the 0.2 of a move, so each move ends before the
    // next. While it runs, further taps are ignored.
    if (turn()) turning = ::every(0.3, turn);
  }

  void tellSelected() const {
    const int boss = demonBosses[selected], minutes = minutesUntil(boss);
    const TableRow row = mydb_boss_tbl[boss];
    const std::string name = bossName(boss);
    g_InitItemCell(*this, {.slots = inRow("drop", 6), .scale = 0.8f}, rewardsOfClass(row));
    g_InitItemCell(*this, {.slots = inRow("first kill", 3), .scale = 0.8f}, readRewards(row["全服首杀奖励"]));
    write("drops caption", say(White, "击杀") + say(Green, name) + say(White, "概率掉落:"));
    write("first kill caption", say(White, "全服", 19) + say(Green, "第一个") + say(White, "击杀", 19) + say(Green, name) +
                                    say(White, "的玩家\n可获得以下奖励:", 19));
    // The same line has two uses: the minutes until the boss returns, or the map where it can be
    // found now.
    write("where", minutes ? say(White, "刷新时间") + say(Red, std::to_string(minutes)) + say(White, "分钟")
                           : say(White, "所在地图：") + say(Green, mydb_mapinfo_tbl[row["所在地图|boss_map_id"]]["MapName"]));
    const auto killer = PandaemoniumInfo->killers.find(boss);
    write("killer",
          say(Green, "击杀者：") + say(White, killer == PandaemoniumInfo->killers.end() ? "暂无" : plainText(killer->second)));
  }

  void tellHours() const {
    // If no further opening is known, a default Opening is used instead, so the line is still
    // written.
    const Opening next = nextOpening(OA_WANMOPALACE).value_or(Opening());
    write("next hours", say(BOrange, "下次开放时间：") + say(Green, startOf(next) + " - " + endOf(next)));
    write("enter text", PandaemoniumInfo->isOpen ? "进入万魔殿" : "入口未开启");
    g_CommonBlink(widget("enter"), PandaemoniumInfo->isOpen);
  }

  // The marks only inform the player: enter() doesn't look at them.
  void writeConditions() const {
    const double needed = mydb_mapinfo_tbl[firstHall]["进入战力"];
    const auto line = [this](int place, const std::string& words, bool met) {
      write(nth("condition", place), words);
      picture(nth("met", place), met ? "res/UIEditor/Ostrel/wanmodian/duihao.png" : "res/UIEditor/Ostrel/wanmodian/chahao.png");
    };
    constexpr int king = 1, honour = 2, fourSymbols = 24;
    write("conditions", say(Green, "进入条件："));
    // A piece of this kind may be worn in either of two locations, and one in either of them is
    // enough.
    line(0, say(White, "穿戴任意一件") + say(Green, "王者装备"),
         wearsDemonGear(LocationType::EQUIP, 0, king) || wearsDemonGear(LocationType::KINGCAST, 0, king));
    line(1, say(White, "穿戴任意一件") + say(Green, "中军级荣誉装备"),
         wearsDemonGear(LocationType::FOUR_EQUIP, fourSymbols, honour));
    line(2, say(White, "战斗力达到") + say(Green, returnNumerStr(needed)), PlayerPool.getHero()->nFighting >= needed);
  }

  void enter() {
    const int mark = Map_GetNowMapData().nSpecialMark;
    if (mark == MapMark::demonHall || mark == MapMark::bossRoom) return PushMsg("已在活动地图中");
    // The gate's number comes with the hall's state. If the table has no row for it, the entrance
    // counts as closed.
    const TableRow gate = mydb_mapgate_tbl[PandaemoniumInfo->mapgateid];
    if (!gate) return PushMsg("入口未开启");
    if (!PlayerPool.getHero()) return;
    travel({.to = {gate["SrcMapID"], {gate["SPointX"], gate["SPointY"]}}, .shoe = Road::notHere});
    showWorld();
  }

  // Compared in update() to find the bosses whose model has to change; empty until a boss is first
  // drawn.
  std::array<std::optional<bool>, bossCount> stands;  // whether each boss is drawn alive
  int selected = 0;
  Timer turning;
};

Slot<Pandaemonium_Main> page;

const FunctionOpener opener{features::demonHall, [] { return UI_Pandaemonium_Main(); }};

}  // namespace

NodeRef UI_Pandaemonium_Main() { return page.open(); }
