// The page on which the player searches for opponents: a lobby, and a room for each arena.
#include <algorithm>

#include "base/calendar.h"
#include "base/effects.h"
#include "base/globals.h"
#include "base/screen.h"
#include "base/server_clock.h"
#include "engine/sight.h"
#include "screens/arena.h"
#include "screens/arena/pages.h"
#include "screens/arena/tier_badge.h"
#include "screens/dialogs.h"
#include "screens/kit/part.h"
#include "state/contests.h"
#include "state/timed_events.h"
#include "world/map.h"

namespace {

using namespace COLOR_RICH;
constexpr Ink white{20, White}, white22{22, White}, white24{24, White}, green{20, Green}, green24{24, Green}, red{24, Red};

struct ArenaForm {
  MatchType type;
  int kind, robots;  // the kind of its event, and its index in opponentsWanted->robots
  const char *name, *start, *notHere, *rules;
};
// The order matters: the index is also that of the room and of the widgets in the lobby, and
// leaveToTeam() takes the second room for that of the threes.
constexpr ArenaForm arenas[] = {
    {soloMatch, OA_OneVOne, 0, "王者竞技场", "开始匹配", "特殊地图里，无法进行匹配", "1v1规则说明"},
    {threesMatch, OA_ThreeVersus, 1, "歧路峡谷", "单人匹配", "特殊地图，无法进行匹配", "3v3规则说明"}};

class Room : public Widgets {
 public:
  Room(const ArenaForm& form, std::function<void()> back) : Widgets("跨服竞技房间"), form(form) {
    write("name", form.name);
    onTap("back", std::move(back));
    onTap("rules", [&form] { PushUI(UI_ActivityPumpkin_Explain(std::string(mydb_kuafujingji_tbl[1][form.rules]))); });
    onTap("buy", [] { PushUI(UI_OneVOne_Buy()); });
    onTap("start", [this] { start(); });
    show({"as team"}, form.type == threesMatch);
    onTap("as team", [] { send_msg_2_223(TVOT_CEATE); });
    onTap("robots", [this] { changeRobots(); });
    onTap("ranking", [] {
      askForSeasonRanking();
      changeOneVOnePage(2);
    });
    onTap("season", [] { changeOneVOnePage(3); });
    for (int tier = 1; tier <= chests; ++tier) {
      onTap(nth("chest", tier), [tier] { PushUI(UI_OneVOne_SeasonReward(tier)); });
      const TableRow first = kuafujingji_table_index(tier);
      // A tier without a table row shows neither its chest nor the name.
      show({nth("chest", tier), nth("chest name", tier)}, bool(first));
      write(nth("chest name", tier), first["段位"]);
    }
    const Held<Node> light = load_Ani2D("Effect_Action/45159", -1);
    light->setPosition(widget("tier")->centre());
    widget("tier")->add(light);
    addPart(widget("tier"), badge);
    update();
  }

  void update() {
    drawSeason();
    const OneVOneRecord& own = *OneVOneInfo;
    write("attempts", white22("排位次数：") + markup(22, own.nTimes > 0 ? Green : Red, std::max(own.nTimes, 0)) + white22("次"));
    showIf(own.nBuyTimes < globalValue(Global::contestBoutsSoldPerDay), "buy");
    write("doubled", white("剩余战斗荣誉双倍次数：") + markup(20, own.nMultiCount > 0 ? Green : Red, own.nMultiCount));
    showIf(own.bDayWin, "first bout");
    picture("robots", opponentsWanted->robots[form.robots] ? "res/UIEditor/Ostrel/zhuangbei/gouxuan2.png"
                                                           : "res/UIEditor/Ostrel/zhuangbei/gouxuan1.png");
    // Tiers count from 1, so 0 matches none of them and all dots go out when no prize is waiting.
    const int waitsFor = own.bPrize ? static_cast<int>(mydb_kuafujingji_tbl[own.nLastIndex]["段位编号"]) : 0;
    for (int tier = 1; tier <= chests; ++tier) showIf(tier == waitsFor, nth("chest dot", tier));

    write("start text", seeks() ? "取消匹配" : form.start);
    grey("as team", seeks());
    // sought is the state drawn last, so this branch runs only when a search has begun or ended
    // since then. That includes a search that was already running when the room was built.
    if (sought != seeks()) {
      sought = !sought;
      restsAfterTap(*widget("start"));  // the button now does the opposite
      // The search is over for the player but still listed, so it was the closing of the arena
      // that ended it and not a tap.
      if (!sought && isWaiting()) PushMsg("活动已结束");
    }
    // A full redraw starts the row of dots anew with one dot.
    dots = 0;
    tellSearch();
  }

  // To be called several times a second.
  void pass() {
    // While nothing has changed, only the text of the search is renewed. The full update is left
    // to the moment at which a search begins or ends.
    if (sought == seeks()) tellSearch();
    else update();
  }

 private:
  // The server ends a search some time after the arena has closed. seeks() is false from the closing time on.
  bool isWaiting() const { return ThreeVersusInfo->searches.contains(form.type); }
  bool seeks() const { return isWaiting() && contestIsOpen(form.kind); }

  void tellSearch() {
    // Goes by sought, which both callers have matched with seeks() by now. So at() below finds an
    // entry whenever this line is passed.
    if (!sought) return write("search", "");
    // The counter runs 1, 2, 3, 4, 1 and so on. As 4 % 4 is 0, the text shows one, two, three and
    // then no dots.
    dots = dots % 4 + 1;
    write("search", markup(26, Yellow, "正在搜寻对手" + std::string(dots % 4, '.')) + "\n" +
                        markup(26, White, formatTime(std::floor(runTime() - ThreeVersusInfo->searches.at(form.type)))));
  }

  void start() const {
    constexpr int ordinary = 1;  // a search can begin on maps with this mark or a lower one
    // Comes before the test of the map, so a search can be cancelled on any map.
    if (seeks()) return stopSeeking(form.type);
    if (Map_GetNowMapData().nSpecialMark > ordinary) return PushMsg(form.notHere);
    seekOpponents(form.type);
  }

  void changeRobots() const {
    // Captures the index by value instead of the room, because the dialog may call this after the
    // room is gone. The event makes the rooms redraw the tick.
    const auto set = [place = form.robots](bool accepted) {
      opponentsWanted->robots[place] = accepted;
      contestsChanged();
    };
    // Any search blocks the change, also one for the other arena.
    if (!ThreeVersusInfo->searches.empty()) return PushMsg("需先取消匹配");
    // Accepting takes effect at once. Only refusing asks first, as it can make the search longer.
    if (!opponentsWanted->robots[form.robots]) return set(true);
    PushUI(UI_CommonTipBox(white24("取消可匹配假人会导致") + red("匹配时间过长") + "\n" + green24("建议开启"),
                           {.onOk = [set] { set(false); }, .align = Align::centre}));
  }

  void drawSeason() const {
    const OneVOneRecord& own = *OneVOneInfo;
    badge.draw(own.nIndex);
    write("points", pointsProgress(own.nIndex, own.nRank));
    // Only the arena for single players has a streak. The 0 hides it in the other room.
    drawStreak(form.type == soloMatch ? own.nVictory : 0);
    const int weekday = dateAt(server.time()).tm_wday;
    // tm_wday is 0 on Sunday, and the season ends with that day. Today is counted too: Monday
    // gives 8 - 1 = 7, Saturday 2 and Sunday 1.
    write("season ends", white("距离本赛季结束还有") + green(weekday == 0 ? 1 : 8 - weekday) +
                             white("天，本赛季结束后，根据赛季排位段位可获得相应") + green("荣誉宝箱，") + white("开启后可获得") +
                             green("元宝") + white("及") + green("大量荣誉"));
  }

  // Draws the number in Chinese numerals, from top to bottom: 三十五 for 35.
  void drawStreak(int wins) const {
    const int tens = wins / 10, units = wins % 10;
    std::vector<int> digits;
    // A single ten has no numeral in front of it: 12 gives 10 and 2, while 20 gives 2 and 10.
    // Three places are enough for numbers below 100.
    if (tens > 1) digits.push_back(tens);
    if (tens > 0) digits.push_back(10);
    if (units > 0) digits.push_back(units);
    // One win is not yet a streak.
    showIf(wins > 1, "streak");
    for (int i = 0; i < 3; ++i) {
      const Tag digit = nth("digit", i);
      const bool needed = i < static_cast<int>(digits.size());
      showIf(needed, digit);
      if (needed) picture(digit, "res/UIEditor/Ostrel/kuafu1V1/" + std::to_string(digits[i]) + ".png");
    }
  }

  static constexpr int chests = 6;  // one for each tier
  // Refers to an element of arenas, which lasts as long as the program. The functions for the taps
  // rely on this as well.
  const ArenaForm& form;
  TierBadge badge;
  // What the button and the text showed at the last redraw, which may lag behind seeks() until
  // pass() or update() runs.
  bool sought = false;
  int dots = 0;
};

class OneVOne_Main : public Page {
 public:
  OneVOne_Main() : Page("跨服1V13") {
    onTap("contest rules", [] { PushUI(UI_ActivityPumpkin_Explain(std::string(mydb_huodong_tbl[OA_Contests]["规则介绍"]))); });
    // If a match type is current, the page opens in its room, otherwise in the lobby.
    const MatchType latest = ThreeVersusInfo->currMatchType();
    for (std::size_t i = 0; i < std::size(arenas); ++i) {
      const ArenaForm& form = arenas[i];
      const int place = static_cast<int>(i);
      addPart(NodeRef(root()), rooms[i]);
      rooms[i].root().setVisible(latest == form.type);
      write(nth("arena name", place), form.name);
      onTap(nth("arena", place), [this, i] { enter(i); });
      write(nth("schedule", place), mydb_huodong_tbl[form.kind]["活动时间说明"]);
    }
    grey("arena2");
    showIf(std::ranges::none_of(arenas, [latest](const ArenaForm& form) { return form.type == latest; }), "lobby");
    listen(contestsChanged, [this] { update(); });
    // Polls, because the end of an arena's hours and the change of the day come with the clock and
    // not just with contestsChanged. The same beat moves the dots and the time of the search.
    every(0.3, [this] {
      for (Room& room : rooms) room.pass();
      coverClosed();
      leaveToTeam();
    });
    // Covers the time until the first tick of the timer.
    coverClosed();
    leaveToTeam();
  }

  void update() override {
    for (Room& room : rooms) room.update();
    leaveToTeam();
  }

 private:
  // Covers the arenas that are closed today. The day may change while the page is open.
  void coverClosed() const {
    for (int place = 0; place < std::ssize(arenas); ++place)
      showIf(!contestTakesPlaceToday(arenas[place].kind), nth("cover", place));
  }

  // Leaves the room of threes if the hero is in a team: the room is for single players, and a team has a page of its own.
  void leaveToTeam() const {
    const Room& threes = rooms[1];
    // Acts only while the room is in view, so the frequent calls don't disturb the lobby or the
    // other room.
    if (!ThreeVersusInfo->isInTeam() || !threes.root().visible()) return;
    threes.root().setVisible(false);
    show({"lobby"});
  }

  void enter(std::size_t room) {
    // The room would be left again at once by leaveToTeam(). The message of the "as team" button
    // goes out instead.
    if (arenas[room].type == threesMatch && ThreeVersusInfo->isInTeam()) return void(send_msg_2_223(TVOT_CEATE));
    change(widget("lobby"), rooms[room].root());
  }

  // Fades from one to the other. Meanwhile the page ignores taps.
  void change(NodeRef from, NodeRef to) {
    // Keeps a second tap from starting another change while this one runs.
    root().setEnabled(false);
    from->run(sequence({wait(0.1f), fadeOut(0.1f), call([this, from, to] {
                          from->setVisible(false);
                          // Restored while the node is hidden. leaveToTeam() brings the lobby back
                          // by visibility alone, and at opacity 0 it would stay unseen.
                          from->setOpacity(255);
                          to->setVisible(true);
                          to->setOpacity(0);
                          to->run(sequence({wait(0.1f), fadeIn(0.2f)}));
                          // Taps count again from here on, 0.3 seconds before the new part has
                          // fully appeared.
                          root().setEnabled(true);
                        })}));
  }

  // The functions look up both rooms and the lobby only at a tap, when the whole page has been
  // built.
  Room rooms[2]{{arenas[0], [this] { change(rooms[0].root(), widget("lobby")); }},
                {arenas[1], [this] { change(rooms[1].root(), widget("lobby")); }}};
};

// `./run --picture` draws the page with a room during a search.
Slot<OneVOne_Main> page{[] {
  ThreeVersusInfo->searches[soloMatch] = runTime();
  return UI_AcrossServer_Slot();
}};

}  // namespace

NodeRef UI_OneVOne_Main() { return page.open(); }
void CloseUI_OneVOne_Main() { page.close(); }
