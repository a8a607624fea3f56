// The panels beside the world in wars between servers, with rankings by points.
#include <algorithm>
#include <cmath>

#include "base/screen.h"
#include "engine/change.h"
#include "screens/hud.h"
#include "screens/kit/big_digits.h"
#include "screens/kit/map_panel.h"
#include "screens/kit/part.h"
#include "screens/kit/ranking.h"
#include "screens/quests.h"
#include "screens/sieges.h"
#include "screens/world.h"
#include "state/entrances.h"
#include "state/sieges.h"
#include "state/timed_events.h"
#include "world/roles.h"

namespace {

using namespace COLOR_RICH;
constexpr Ink white{22, White}, green{22, Green}, yellow{22, Yellow};

// A ranking with a line for the hero, which shows his name once he is ranked.
class ScoreBoard : public Widgets {
 public:
  explicit ScoreBoard(std::string_view who) : Widgets("战报排行") { write("who", markup(18, BOrange, who)); }

  // Copies the scorers into the ranking and looks for the hero's own name on the way. Until it
  // turns up, his line keeps the general caption, but his points are shown either way.
  void draw(const std::vector<Scorer>& scorers, const std::string& own, int points) const {
    ShortRanking ranking{{}, {"我的排名信息", double(points), White, true}, !scorers.empty()};
    for (const Scorer& scorer : scorers) {
      ranking.all.push_back({.name = scorer.szName, .value = double(scorer.point), .isExact = true});
      if (scorer.szName == own) ranking.own.name = own;
    }
    showRanking(*this, {.rows = "rows", .place = "place", .name = "name", .value = "points"}, std::move(ranking));
  }
};

class ScorePanel : public MapPanel {
 protected:
  ScorePanel(BSActivityType war, std::string_view first, std::string_view second)
      : MapPanel({.layout = "夜战战报",
                  .leave = "leave",
                  .question = markup(24, Red, "是否确认退出活动地图？"),
                  .onLeave = [war] { send_msg_2_135(war); },
                  .fold = "fold",
                  .folds = "panel",
                  .foldSeconds = 1,
                  .tabs = {{Tag("tab1"), Tag("content1")}, {Tag("tab2"), Tag("content2")}},
                  .fights = war == BS_AT_NIGHTWAR,
                  .againstPlayers = true}) {
    write("tab1 text", first);
    write("tab2 text", second);
  }

  // Shows a floating note about points. Notes start at least `apart` seconds after each other.
  void floatPoints(int before, int now) {
    constexpr double apart = 0.5;
    if (before == now) return;
    // Remembers when the latest note starts. Gains at 10.0, 10.1 and 10.2 seconds appear at 10.0,
    // 10.5 and 11.0. After a pause, the current time is the larger value and the note starts at
    // once.
    noteAt = std::max(runTime(), noteAt + apart);
    after(noteAt - runTime(), [this, gain = std::abs(now - before)] {
      Label& note = widget("gains")->addNew<Label>();
      note.write(yellow("积分+" + std::to_string(gain)));
      // The note stands for half a second, rises and fades for another second, and then removes
      // itself, so that old notes do not pile up in the widget.
      note.run(
          sequence({wait(0.5f), together({moveBy(1, {0, 30}), fadeOut(1)}), call([node = NodeRef(note)] { node->remove(); })}));
    });
  }

 private:
  double noteAt = -1;
};

class NightSiegePanel : public ScorePanel {
 public:
  NightSiegePanel() : ScorePanel(BS_AT_NIGHTWAR, "排名", "规则") {
    addPart(widget("content1"), board);
    list("rules").write(mydb_huodong_tbl[OA_NightWar]["规则介绍"]);
    listen(nightSiegeChanged, [this] { update(); });
    listen(killStreak, [this](const std::string& name, int kills) { announce(name, kills); });
    // Ten times a second, so that the texts and the large digit change soon after a second has
    // passed.
    every(0.1, [this] { tellTime(); });
    update();
  }

  void update() override {
    board.draw(nightSiege->infos, PlayerPool.getHero()->fullname, nightSiege->mypoint);
    // std::exchange stores the new points and hands over the old ones, so each difference is shown
    // once. An update that brings no points passes equal numbers, which floatPoints ignores.
    floatPoints(std::exchange(points, nightSiege->mypoint), nightSiege->mypoint);
    tellTime();
  }

 private:
  // Shows the time until the fight begins, and then until it ends. During the fight, the players change camps every five minutes.
  void tellTime() {
    constexpr int round = 300;
    const bool fights = !nightSiege->gathers;
    // Rounds up, so 4.2 seconds show as 5, and 0 appears when the time is over. A moment in the
    // past also gives 0.
    const auto secondsTo = [](double time) { return std::max(static_cast<int>(std::ceil(time - runTime())), 0); };
    // The camps change at multiples of 300 seconds before the end: with 700 seconds left, the next
    // change is 100 seconds away.
    const int left = secondsTo(fights ? nightSiege->endsAt : nightSiege->beginsAt), change = left % round;
    board.root().setVisible(fights);
    showIf(!fights, "gathering");
    write("gathering",
          white("距离活动开启：") + green(formatTime(left)) + "\n\n" + white("当前场景人数：") + green(nightSiege->players));
    write("time left", fights ? timeLeft(left) : "");
    // No change follows in the last 300 seconds, so the frame is hidden then.
    showIf(fights && left > round, "camp change frame");
    write("camp change", markup(26, White, "距离下次变换阵营还有 ") + markup(26, Red, formatTime(change)));
    constexpr int last = 5;
    // The large digits count down to the start while the players gather, and to the next change of
    // camps during the fight. In the last round, 0 keeps them away.
    const int next = !fights ? left : left > round ? change : 0;
    // The digit is 0 while more than five seconds remain. As this runs ten times a second, the
    // countdown is started just when the digit changes, and not for a change to 0.
    if (changeTo(digit, next <= last ? next : 0) && digit)
      digits = countBigDigits(root(), digit,
                              {.picture = "res/UIEditor/Ostrel/FB/shuzi", .from = 3, .to = 1, .seconds = 0.1f, .last = digit});
  }

  void announce(const std::string& name, int kills) {
    // The bounds are inclusive: 5 kills take the first ending, 10 the second and 11 the third.
    const char* ending = kills <= 5 ? "，暴走杀戮！" : kills <= 10 ? "，超神杀戮！" : "，拜托谁去终结了他吧！";
    write("announcement", green(plainText(name)) + yellow("已连续击杀") + green(std::to_string(kills) + "人") + yellow(ending));
    show({"announcement frame"});
    // The leading colons pick the global function; without them, the name would be looked up in
    // the class and its bases first.
    silence = ::after(3, [this] { hide({"announcement frame"}); });
  }

  const ScoreBoard board{"角色"};
  // Starts with the points already held, so the constructor's update floats no note for them.
  int points = nightSiege->mypoint;
  int digit = 0;  // the large one, which is always the number in the text
  Timer digits, silence;
};

// The panel of the mine war. Like the siege of several servers, the war locks most other screens.
class MineFightInside : public ScorePanel {
 public:
  MineFightInside() : ScorePanel(BS_AT_MINEWAR, "行会排名", "个人排名") {
    addPart(widget("content1"), guilds);
    addPart(widget("content2"), players);
    listen(mineWarChanged, [this] { update(); });
    *IN_NIGHTSIEGE = true;
    update();
  }

  void update() override {
    guilds.draw(mineWar->guilds.infos, PlayerPool.getHero()->szClanName, mineWar->guilds.mypoint);
    players.draw(mineWar->players.infos, PlayerPool.getHero()->fullname, mineWar->players.mypoint);
    // Passes the gain since the last update, so the points are stored afterwards. They begin at 0,
    // and the first call therefore passes the whole score.
    g_ShowActionMedalInMingFight(mineWar->players.mypoint - points);
    points = mineWar->players.mypoint;
    showTime("time left", mineWar->endsAt - runTime());
  }

 private:
  // Takes back the lock that the constructor set, once the base class has done its own closing. If
  // the lock stayed, siegeForbids would go on refusing other screens after the war.
  void closed() override {
    MapPanel::closed();
    *IN_NIGHTSIEGE = false;
    CloseUI_MissonCollection();
    CloseUI_ReliveDJS();
  }

  const ScoreBoard guilds{"行会"}, players{"角色"};
  int points = 0;
};

// The slots stand before the places built on them, because the objects of a source file are
// initialised from top to bottom.
Slot<NightSiegePanel> nightPanel;
Slot<MineFightInside> minePanel;
// The records are reset when the hero leaves, so that the next war begins anew.
PanelPlace nightField{nightPanel, [] { return nightSiege->inside; }, [] { return nightPanel.open(); }, nightSiegeChanged,
                      [] { *nightSiege = {}; }};
PanelPlace mine{minePanel, [] { return mineWar->inside; }, [] { return minePanel.open(); }, mineWarChanged,
                [] { *mineWar = {}; }};

}  // namespace
