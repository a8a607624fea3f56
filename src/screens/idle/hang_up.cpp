// Offline hunting: the hero goes on hunting while the player is away. Once the server has agreed, the client signs out after a
// countdown. After the next login, the player claims the rewards here.
#include <algorithm>
#include <array>
#include <cmath>

#include "base/globals.h"
#include "base/random.h"
#include "base/request_end.h"
#include "base/screen.h"
#include "engine/sight.h"
#include "screens/dialogs.h"
#include "screens/kit/item_icon.h"
#include "screens/kit/tabs.h"
#include "screens/kit/welfare_tab.h"
#include "screens/kit/win_log.h"
#include "screens/offers.h"
#include "screens/start.h"
#include "state/hang_up.h"
#include "state/resources.h"
#include "state/session.h"
#include "world/map.h"
#include "world/roles.h"
#include "world/world.h"

namespace {

constexpr Ink brightGold{22, COLOR_RICH::BGold}, green{22, COLOR_RICH::Green}, paleGold{22, COLOR_RICH::PaleGold},
    red{22, COLOR_RICH::Red};

constexpr int drops = 4, mostLines = 14;

// The countdown until the client signs out. It goes on while the page is closed.
struct Leaving {
  Timer countdown;
  // The seconds left, and the number of kills already accounted for in the log.
  int left = 0, lines = 0;
  std::string log;
};
PerLogin<Leaving> leaving;

// At least 1, because kills are counted by dividing by it.
int secondsPerKill() { return std::max<int>(1, globalValue(Global::secondsPerOfflineKill)); }
int secondsToLeave() { return globalValue(Global::secondsToQuitOffline); }

const Table mydb_lixianguaji_tbl{"lixianguaji"};

// Makes one line of the log about a monster picked at random from the row's list. An empty list
// gives an empty string, so the log gains nothing, though the countdown still counts the kill.
std::string kill(const TableRow& row) {
  const Pieces monsters = Split(row["可遭遇怪物及经验值"], "|");
  if (monsters.empty()) return "";
  const TableRow monster = mydb_monster_tbl[int(anyOf(monsters))];
  return paleGold("您在") + brightGold(row["对应地图"]) + paleGold("击杀了") + green(shownName(monster["MonsterName"])) +
         paleGold("，获得了") + green(monster["Experience"] + "经验。\n");
}

// Starts the countdown. This isn't part of the page, since the player may have closed it before the answer.
const Listening told = hangUpTold.listen([](bool begun) {
  *leaving = {.left = secondsToLeave()};
  // A refusal leaves the fresh state without a timer, which also ends a countdown that was
  // running.
  if (!begun) return;
  leaving->countdown = every(1, [row = mydb_lixianguaji_tbl[PlayerPool.getHero()->dwLevel]] {
    Leaving& now = *leaving;
    --now.left;
    // With 60 seconds to leave and 5 per kill, 48 left means 12 / 5 = 2 lines due. The number
    // grows by at most one per tick, since a kill takes a second or more, so a single call of
    // kill() keeps up.
    const int due = std::min((secondsToLeave() - now.left) / secondsPerKill(), mostLines);
    if (due > now.lines) {
      now.log += kill(row);
      now.lines = due;
    }
    if (now.left > 0) return true;
    CloseUI_welfareManager();
    g_LogOutGame();
    return false;
  });
});

// Stops the countdown at once, without waiting for the server's answer.
void callOff() {
  // start() sends the same message, so it mustn't go out without a countdown: a change of map
  // would then ask for offline hunting instead of ending it.
  if (!leaving->countdown.running()) return;
  leaving->countdown = {};
  send_Msg_2_68();
}
// Leaving the map or the server calls offline hunting off.
const Listening travels[] = {mapChanged.listen(callOff), serverChanges.listen(callOff)};

void start() {
  const auto isInVain = std::make_shared<bool>(false);  // the request has timed out, and the player has been told so
  send_Msg_2_68().whenEnded([isInVain, map = Map_GetNowMapData().MapID](RequestEnd end) {
    // This handler may run twice: after a time-out, and again when a late answer comes. Such an
    // answer, or one that finds the hero on another map, no longer fits what the player is doing,
    // so the hunt is called off. callOff() acts only if hangUpTold has already started the
    // countdown.
    const bool playsOn = map != Map_GetNowMapData().MapID || (*isInVain && isLate());
    if (end.answered && playsOn) callOff();
    *isInVain = !end.answered;
  });
}

class OfflineHoldon : public Page {
 public:
  OfflineHoldon() : Page("福利大厅10") {
    // tell() has to come before update(), which computes the rewards from the row and the factor
    // set there.
    tell();
    onTap("start", [this] {
      // One button both starts and cancels; the countdown decides which.
      if (!leaving->countdown.running()) return askToStart();
      callOff();
      update();
    });
    onTap("claim", [] { welfare_getAwardReq(welfareType::offlineHangUp, 0); });
    listen(welfareChanged, [this] { update(); });
    listen(heroChanged, [this] {
      tell();
      update();
    });
    listen(hangUpTold, [this](bool begun) {
      // start() calls a late answer off, so the page doesn't turn to the log for it.
      if (begun && !isLate()) tabs.choose(theLog);
      update();
    });
    every(1, [this] { update(); });
    if (leaving->countdown.running() && !hasReward()) tabs.choose(theLog);
    update();
  }

  void update() override {
    const bool waits = hasReward(), leaves = leaving->countdown.running();
    // The reward and the start button have the same place, so taps are ignored for a moment.
    if (widget("rewards")->visible() != waits) comesIntoSight(root());
    showIf(waits, "rewards");
    showIf(!waits, "rest");
    write("notice", red(leaves ? std::to_string(leaving->left) + "秒后将自动退出游戏"
                               : "游戏将在离线挂机" + std::to_string(secondsToLeave()) + "秒后退出"));
    write("start text", leaves ? "取消挂机" : "开始挂机");
    if (waits) tellReward();
    showText();
  }

 private:
  enum { theRules, theLog };

  static bool hasReward() { return WelfareInfo->waiting(welfareType::offlineHangUp) > 0; }
  static std::int64_t secondsAway() { return (*WelfareInfo)[welfareType::offlineHangUp].value; }

  // Counts whole intervals only: 150 seconds at 50 per 60 seconds give 2 * 50 = 100. An interval
  // of 0 yields nothing, which also avoids a division by zero.
  double gains(const char* seconds, const char* each, std::int64_t time) const {
    const int interval = row[seconds];
    return interval > 0 ? static_cast<double>(time / interval) * row[each].number() : 0;
  }

  void tell() {
    using namespace COLOR_RICH;
    const HeroRecord& hero = *PlayerPool.getHero();
    row = mydb_lixianguaji_tbl[hero.dwLevel];
    // In hundredths of a percent: 1250 stands for 12.5%.
    vipBonus = mydb_vipconfig_tbl[hero.VIPLevel]["离线挂机加成系数"];
    // The job is used as an index, so it must be 0, 1 or 2, in the order of these three attack
    // values.
    factor = hangUpFactor(hero.VIPLevel, hero.job, std::array{hero.nMaxPhyAtt, hero.nMaxMagicAtt, hero.nMaxDaoAtt}[hero.job]);
    const auto line = [](std::string_view name, std::string_view colour, const std::string& value) {
      return paleGold(name) + markup(22, colour, value);
    };
    constexpr int highestPlainVip = 10;
    // An interval of 10 seconds with 100 each and a factor of 1.5 gives 360 * 100 * 1.5 = 54000 an
    // hour.
    const double hourly = 3600 / std::max(1., row["获取经验间隔时间"].number()) * row["获取经验"].number() * factor;
    write(
        "information",
        line("挂机地图：", Green, row["对应地图"]) + line("\n挂机效率：", Green, numberText(hourly) + "经验/每小时") +
            line("\nVIP特权：", BGold,
                 vipBonus ? (hero.VIPLevel > highestPlainVip ? "SVIP经验加成" : "VIP经验加成") + numberText(vipBonus / 100.) + "%"
                          : "当前没有特权加成") +
            markup(22, Blue, "\t\t</S查看VIP特权-查看特权-NoS/>") + paleGold("\n可掉落道具："));
    // Vertical bars separate the items, and each item is an id and a number joined by a comma.
    // Places without an item are hidden.
    const Pieces items = Split(row["掉落道具"], "|");
    for (int i = 0; i < drops; ++i) {
      const Pieces item = Split(items[i], ",");
      showIf(!item.empty(), nth("drop", i));
      if (!item.empty()) iconIn(widget(nth("drop", i)), 0.8f).setItemData(item[0], item[1].number());
    }
  }

  void tellReward() {
    using namespace COLOR_RICH;
    const std::int64_t time = secondsAway();
    const auto line = [](std::string_view name, const std::string& value) { return paleGold(name) + green(value); };
    // 3725 seconds are told as 1 hour, 2 minutes and 5 seconds.
    write("time away", line("离线时间：", std::to_string(time / 3600) + "小时" + std::to_string(time / 60 % 60) + "分" +
                                              std::to_string(time % 60) + "秒"));
    write("kills", line("杀怪数量：", std::to_string(time / secondsPerKill())));
    write("bonus", vipBonus ? markup(20, BGold, "已享受" + numberText(vipBonus / 100.) + "%经验加成") : "");
    // The factor applies to the experience alone; the other two depend only on the time and the
    // row.
    const std::pair<int, double> rewards[] = {{GRT_EXP, gains("获取经验间隔时间", "获取经验", time) * factor},
                                              {GRT_GOLD, gains("获取金币间隔时间", "获取金币", time)},
                                              {GRT_SOUL, gains("获取魂魄间隔时间", "获取魂魄", time)}};
    for (int i = 0; i < std::ssize(rewards); ++i)
      iconIn(widget(nth("reward", i)), 0.9f).setItemData(rewards[i].first, std::floor(rewards[i].second));
    FUN_Shader_MIZI(widget("claim"));
  }

  // Shows the rules, or the log of the hunt.
  void showText() {
    ListView text = list("text");
    if (tabs.chosen() == theRules) return text.write(mydb_lixianguaji_tbl[1]["规则描述"]);
    if (!hasReward()) {
      // Forgets the log of a claimed reward, so that the next one gets its own.
      past.clear();
      return leaving->countdown.running() ? showLog(text, leaving->log) : text.write(red("当前未进行离线挂机"));
    }
    // The lines are made once and kept, since kill() picks at random and update() runs every
    // second: they would otherwise keep changing before the player's eyes.
    if (past.empty())
      for (int i = 0; i < std::min<std::int64_t>(secondsAway() / secondsPerKill(), mostLines); ++i) past += kill(row);
    text.write(past);
  }

  static void askToStart() {
    PushUI(UI_CommonTipBox(markup(20, COLOR_RICH::White,
                                  "开始离线挂机后,你将在" + std::to_string(secondsToLeave()) +
                                      "秒后自动退出游戏,离开当前地图会取消离线挂机状态。是否继续？"),
                           {.onOk = start, .align = Align::centre}));
  }

  TableRow row;
  int vipBonus = 0;
  double factor = 1;
  std::string past;
  Tabs tabs{*this, Tag("tabs"), {"规则", "挂机"}, [this](int) { update(); }};
};

// The slot's function goes through the welfare window at this tab, while the tab itself opens the
// page directly.
Slot<OfflineHoldon> page{[] { return UI_welfareManager(welfareType::offlineHangUp); }};
const WelfareTab tab{welfareType::offlineHangUp, "离线挂机", page, [] { return page.open(); }};

}  // namespace
