// The panel beside the world in the martial contest: the life of the two crystals, and the ranking of defeated opponents.
#include <algorithm>
#include <cmath>

#include "base/screen.h"
#include "base/server_clock.h"
#include "screens/kit/map_panel.h"
#include "screens/kit/percent.h"
#include "screens/kit/ranking.h"
#include "screens/kit/result_panel.h"
#include "screens/kit/slots.h"
#include "state/martial_contest.h"
#include "state/timed_events.h"
#include "world/roles.h"

namespace {

using namespace COLOR_RICH;
constexpr Ink white{20, White}, green{20, Green}, yellow{20, Yellow};

class FightDebate_Inside : public MapPanel {
 public:
  FightDebate_Inside()
      : MapPanel({.layout = "武斗大会",
                  .leave = "leave",
                  .question = "确定退出武斗大会？",
                  .onLeave = [] { send_msg_21_17(false); },
                  .fold = "fold",
                  .folds = "panel",
                  .foldSeconds = 0.3f,
                  .tabs = {{"kills tab", "kills"}, {"rules tab", "rules"}},
                  .fights = true,
                  .againstPlayers = true}) {
    list("rules").write(white("1.活动时间内") + yellow("推倒对方基地") + white("即可获胜。\n2.未能推倒基地，") +
                        green("水晶血多") + white("的一方获胜。\n3.可同时获得") + green("参与奖励") + white("和") +
                        green("击杀排名奖励") + white("，胜利方获得奖励更丰厚。"));
    listen(martialContestChanged, [this] { update(); });
    every(1, [this] { tellTime(); });
    update();
  }

  void update() override {
    const MartialContestRecord& contest = *martialContest;
    const RoleRef<HeroRecord> hero = PlayerPool.getHero();
    std::vector<Ranked> fighters;
    for (const auto& fighter : contest.info)
      fighters.push_back({fighter.name, double(fighter.kill), fighter.zone == 1 ? Blue : Red});
    const auto own = std::ranges::find(fighters, hero->fullname, &Ranked::name);
    write("own place", own == fighters.end() ? "未上榜" : std::to_string(own - fighters.begin() + 1));
    write("own name", plainText(hero->strName));
    write("own kills", std::to_string(contest.mykill));
    showRanked(list("fighters"), std::move(fighters));
    showSide(contest.blue, "blue fill", "blue share", "blue points");
    showSide(contest.red, "red fill", "red share", "red points");
    tellTime();
  }

 private:
  // The two bars are side by side. Each one shrinks towards its outer end.
  void showSide(const MartialContestRecord::Side& side, Tag bar, Tag share, Tag points) const {
    const double left = side.maxHP > 0 ? std::clamp(double(side.HP) / double(side.maxHP), 0., 1.) : 0;
    const Ref<Image> fill = widget<Image>(bar);
    const auto [width, height] = fill->size();
    const auto shown = static_cast<float>(width * left);
    fill->showPart({bar == Tag("red fill") ? width - shown : 0, 0, shown, height});
    fill->setVisible(left > 0);
    write(share, exactPercent(std::llround(left * 10'000)));
    write(points, std::to_string(side.point));
  }

  void tellTime() const {
    const double untilFight = martialContest->beginsAt - runTime();
    showIf(untilFight <= 0, "time");
    showIf(untilFight > 0, "gathering");
    write("gathering time",
          markup(30, Green, std::to_string(static_cast<int>(untilFight)) + "秒") + markup(30, White, "后全军出击"));
    const auto left = static_cast<double>(martialContest->opentime + openingLength(OA_FightDebate) - server.time());
    write("time", markup(18, White, "活动倒计时：") + markup(18, Green, formatTime(std::max(left, 0.), "[hh]:[mm]:[ss]")));
  }
};

class FightDebate_End : public ResultPanel {
 public:
  FightDebate_End(bool won, const std::string& prize) : ResultPanel("武斗大会胜负") {
    picture("outcome", won ? "res/UIEditor/Ostrel/jingjichang/shengli.png" : "res/UIEditor/Ostrel/jingjichang/shibai.png");
    showGains({.slots = inRow("prize0", 4)}, readRewards(StringReplace(prize, ";", "|"), ","));
    leadOn("ok");
  }
};

void sample() {
  *martialContest = {.beginsAt = runTime(),
                     .opentime = server.time() - 600,
                     .info = {{"沐晚晴", 12, 2}, {"云中鹤影", 9, 1}, {"顾长风", 8, 1}, {"青丘月", 6, 2}, {"楚狂人", 5, 1}},
                     .mykill = 3,
                     .blue = {7340, 10000, 120},
                     .red = {4820, 10000, 95}};
}
Slot<FightDebate_Inside> panel{[] {
  sample();
  return panel.open();
}};
Slot<FightDebate_End> result{[] { return result.open(true, "702003,2;703004,1;701003,500000"); }};

PanelPlace place{panel, [] { return insideEvent->kind == OA_FightDebate; }, [] { return panel.open(); }, insideEventChanged,
                 leaveEvent};
const Listening left = insideEventChanged.listen([] {
  if (insideEvent->kind != OA_FightDebate) *martialContest = {};
});
const Listening over = martialContestOver.listen([](bool won, const std::string& prize) { PushUI(result.open(won, prize)); });

}  // namespace
