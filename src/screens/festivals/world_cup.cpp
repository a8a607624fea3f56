// Bets on the results of a football tournament.
#include "state/world_cup.h"

#include <algorithm>
#include <bit>

#include "base/calendar.h"
#include "base/red_dots.h"
#include "base/screen.h"
#include "base/server_clock.h"
#include "engine/flow.h"
#include "screens/dialogs.h"
#include "screens/kit/asker.h"
#include "screens/kit/tabs.h"
#include "state/activities.h"
#include "state/activity_types.h"
#include "world/roles.h"

namespace {

constexpr Ink white{20, COLOR_RICH::White}, green{20, COLOR_RICH::Green};

struct Team {
  int flag;
  const char* name;
};
// The index is the number of the team, from 1 to 32. Entry 0 stands for no team and has a null
// name. The flag is the number of a picture and differs from the team's number: team 1 has flag
// 14.
constexpr Team teams[] = {{},
                          {14, "俄罗斯"},
                          {34, "沙特"},
                          {45, "埃及"},
                          {32, "乌拉圭"},
                          {10, "葡萄牙"},
                          {24, "西班牙"},
                          {35, "摩洛哥"},
                          {6, "伊朗"},
                          {3, "法国"},
                          {21, "澳大利亚"},
                          {44, "秘鲁"},
                          {43, "丹麦"},
                          {8, "阿根廷"},
                          {46, "冰岛"},
                          {18, "克罗地亚"},
                          {5, "尼日利亚"},
                          {17, "巴西"},
                          {1, "瑞士"},
                          {31, "哥斯达黎加"},
                          {41, "塞尔维亚"},
                          {9, "德国"},
                          {19, "墨西哥"},
                          {40, "瑞典"},
                          {13, "韩国"},
                          {16, "比利时"},
                          {39, "巴拿马"},
                          {38, "突尼斯"},
                          {30, "英格兰"},
                          {37, "波兰"},
                          {36, "塞内加尔"},
                          {25, "哥伦比亚"},
                          {28, "日本"}};
constexpr int lastTeam = std::size(teams) - 1;
std::string flagOf(int team) { return "res/UIEditor/Ostrel/shijiebei/guoqi" + std::to_string(teams[team].flag) + ".png"; }
bool plays(int team) { return team >= 1 && team <= lastTeam; }
// A bet is a set of teams in 32 bits: team 1 is bit 0 and team 32 is bit 31. Team 0 must not get
// here, as it would shift by -1.
constexpr std::uint32_t bitOf(int team) { return 1u << (team - 1); }

// The number of matches is also the number of teams in a complete bet, because one team is chosen
// from each match.
struct Stage {
  int matches;
  const char* picture;
  int period;  // the row of the table that names this stage in the log of bets
};
// The stages count from 1 elsewhere, so they are looked up here with stage - 1.
constexpr Stage stages[] = {{8, "16jin8", 1}, {4, "8qiang", 3}, {2, "4qiang", 5}, {1, "juesai", 7}};

constexpr int forTheCup = 5;  // the last reward; the cup as its picture needs no name

// Returns the day in a date of the table; today if there is none.
std::string dayOf(const Cell& text) {
  const std::tm today = dateAt(server.time());
  const auto [year, month, day, hour, minute] = dateIn(text);
  return std::to_string(text ? month : today.tm_mon + 1) + "月" + std::to_string(text ? day : today.tm_mday) + "日";
}
// Without a date the period ends at midnight, which agrees with dayOf(), where a missing date
// means today.
double secondsUntil(const Cell& text) {
  return text ? static_cast<double>(momentIn(text)) - server.clock() : server.untilMidnight();
}

// This is asked on a tap and again before sending, because the period can change while a page is
// open.
bool takesBets() { return mydb_worldcup_tbl[worldCup->nPeriodType]["是否投注"] == 1; }

// Asks for the champion among the eight teams that the player has chosen. This completes the first bet.
class WorldCupChampion : public Page {
 public:
  WorldCupChampion(int stage, std::uint32_t bet) : Page("世界杯竞猜3") {
    onTap("close", Sound::close, [this] { close(); });
    std::vector<int> going;
    // Turns the bits back into a list in the order of the team numbers. With bits 0 and 2 set, it
    // holds teams 1 and 3.
    for (int team = 1; team <= lastTeam; ++team)
      if (bet & bitOf(team)) going.push_back(team);
    for (int i = 0; i < 8; ++i) {
      const bool there = i < std::ssize(going);
      showIf(there, nth("team", i));
      if (!there) continue;
      write(nth("name", i), teams[going[i]].name);
      // The team is captured by value, since the list is gone when the player taps. The loop
      // unchecks the other rows, so one champion is chosen at a time.
      onTap(nth("team", i), [this, i, team = going[i]] {
        champion = team;
        for (int row = 0; row < 8; ++row) widget<Image>(nth("check", row))->wear(row == i ? "check.on" : "check.off");
      });
    }
    onTap("bet", [this, stage, bet] {
      if (!takesBets()) return PushMsg("目前阶段不允许投注");
      if (!champion) return PushMsg("请先选择冠军队伍");
      const Asker::Answer answered(asker);
      // The eight teams and the champion go out in one request. WorldCup::bet() therefore sends
      // nothing itself for the first stage.
      send_msg_28_109(stage, bet, champion);
      close();
    });
  }

 private:
  Asker asker{*this};
  int champion = 0;
};

Slot<WorldCupChampion> championBet{[] { return championBet.open(1, 0xffu); }};

// The bets, matches and rewards are in worldCup, and the page adds only the selection that hasn't
// been bet yet. update() derives the stage from the current period first, because teamIn(),
// playing() and drawTeams() depend on it.
class WorldCup : public Page {
 public:
  WorldCup() : Page("世界杯竞猜") {
    onTap("close", Sound::close, [this] { close(); });
    onTap("rules", [] { PushUI(UI_ActivityPumpkin_Explain(description())); });
    onTap("log", [] { PushUI(UI_ActivityPumpkin_Explain(betLog(), "res/UIEditor/Ostrel/shijiebei/jingcaijilu.png")); });
    onTap("bet", [this] { bet(); });
    for (int slot = 0; slot < 16; ++slot) onTap(nth("slot", slot), [this, slot] { choose(slot); });
    for (int reward = 1; reward <= forTheCup; ++reward) {
      onTap(nth("reward", reward), [reward] { look(reward); });
      // The rows for these rewards start at 5, so reward 1 is row 5 and reward 4 is row 8. look()
      // uses the same offset.
      if (reward != forTheCup) write(nth("gift", reward), mydb_worldcupreward_tbl[reward + 4]["礼包名称"]);
    }
    picture("reward5", "res/UIEditor/Ostrel/shijiebei/guanjun.png");
    listen(worldCupChanged, [this] { update(); });
    every(0.5, [this] { tellTime(); });
    update();
    openTab(0);
    send_msg_28_107();
    send_msg_28_108();
  }

  void update() override {
    const WorldCupBetRecord& cup = *worldCup;
    const int reward = cup.reward();
    for (int i = 1; i <= forTheCup; ++i) {
      const NodeRef button = widget(nth("reward", i));
      // Only the reward that the player has reached is marked: with a dot while he can claim it,
      // with a stamp when he can't.
      button->find("dot")->setVisible(i == reward && cup.canClaim());
      button->find("stamp")->setVisible(i == reward && !cup.canClaim());
      if (i != forTheCup) button->find("marker")->setVisible(i == reward);
    }
    tabs.dot(1, cup.canClaim());

    const TableRow period = mydb_worldcup_tbl[cup.nPeriodType];
    // The clamp keeps stage within the four entries of stages and bets. The previous value is kept
    // to tell below whether a new stage has begun.
    const int before = std::exchange(stage, period ? std::clamp<int>(period["对决类型"], 1, 4) : 0);
    write("dates", period ? dayOf(period["开始时间"]) + "-" + dayOf(period["结束时间"]) : "");
    const Cell finalDay = mydb_worldcup_tbl[8]["结束时间"];
    show({"final", "final day"}, bool(finalDay));
    write("final day", dayOf(finalDay));
    write("hint", period["提示"]);
    // A bet already placed is shown as it is. Within the same stage the player's selection
    // survives an update, except for teams that no longer play. A new stage starts with nothing
    // selected.
    chosen = stage && cup.bets[stage - 1] ? cup.bets[stage - 1] : stage == before ? chosen & playing() : 0;
    if (stage) picture("stage picture", std::string("res/UIEditor/Ostrel/shijiebei/") + stages[stage - 1].picture + ".png");
    // A stage takes one bet, so the button turns grey once there is one.
    grey("bet", !stage || cup.bets[stage - 1]);
    drawTeams();

    const int champion = cup.uWorldCupBetOnChampion;
    write("guess", plays(champion) ? "已竞猜冠军球队：" : "还未竞猜冠军球队");
    show({"guess flag", "guess name"}, plays(champion));
    if (plays(champion)) {
      picture("guess flag", flagOf(champion));
      write("guess name", teams[champion].name);
    }
    tellTime();
  }

 private:
  void openTab(int tab) const {
    showIf(tab == 0, "matches");
    showIf(tab == 1, "rewards");
  }

  // Returns the team in a slot; 0: none. Two slots beside each other are a match.
  int teamIn(int slot) const {
    // The stage may have no list of matches yet, and it may use fewer than the 16 slots: with 2
    // matches, slots from 4 on are empty.
    if (!stage || stage > std::ssize(worldCup->levels) || slot / 2 >= stages[stage - 1].matches) return 0;
    const auto& matches = worldCup->levels[stage - 1];
    if (slot / 2 >= std::ssize(matches)) return 0;
    // Even slots hold the home team and odd slots the away team. Slots 4 and 5 are both match 2.
    const int team = slot % 2 ? matches[slot / 2].nAwayTeam : matches[slot / 2].nHomeTeam;
    return plays(team) ? team : 0;
  }

  std::uint32_t playing() const {
    std::uint32_t teams = 0;
    for (int slot = 0; slot < 16; ++slot)
      if (const int team = teamIn(slot)) teams |= bitOf(team);
    return teams;
  }

  void drawTeams() const {
    const int matches = stage ? stages[stage - 1].matches : 0;
    for (int match = 0; match < 8; ++match) showIf(match < matches, nth("match", match));
    const Ref<Flow> all = widget<Flow>("bracket");
    // A single match, the final, stands alone in one column. The matches are shown or hidden
    // first, so that arrange() works with those that remain.
    all->columns = matches > 1 ? 2 : 1;
    all->arrange();
    for (int slot = 0; slot < 16; ++slot) {
      const int team = teamIn(slot);
      const NodeRef button = widget(nth("slot", slot));
      button->find<Image>("flag")->show(team ? flagOf(team) : "");
      // For an empty slot this reads entry 0, whose null name must not be passed on as text.
      button->find<Label>("name")->write(teams[team].name ? teams[team].name : "");
      button->find("check")->setVisible(team && (chosen & bitOf(team)));
    }
  }

  void choose(int slot) {
    // Flipping the lowest bit gives the opponent's slot: 6 becomes 7, and 7 becomes 6.
    const int team = teamIn(slot), other = teamIn(slot ^ 1);
    if (stage && worldCup->bets[stage - 1]) return;
    if (!takesBets()) return PushMsg("目前阶段不允许投注");
    // A match can be bet on only when both of its teams are known.
    if (!team || !other) return;
    // Removing the opponent first leaves at most one selected team in a match. Tapping the other
    // side changes the choice.
    chosen = (chosen & ~bitOf(other)) | bitOf(team);
    drawTeams();
  }

  void bet() const {
    if (!stage) return;
    // As a match has at most one selected team, the right number means that each match has its
    // winner. The second stage needs 4.
    if (std::popcount(chosen) != stages[stage - 1].matches) return PushMsg("所选队伍数量不对");
    if (!takesBets()) return PushMsg("目前阶段不允许投注");
    // The first bet also needs a champion, so it goes to another page, which sends both.
    if (stage == 1) PushUI(championBet.open(stage, chosen));
    else send_msg_28_109(stage, chosen);
  }

  static void look(int reward) {
    const int row = reward + 4;
    std::vector<RewardItem> inside;
    const Cell rewards = mydb_worldcupreward_tbl[row]["奖励物品"];
    // The table separates the rewards with "|" and the id from the count with "-", so
    // "101-2|102-1" is two of item 101 and one of item 102.
    for (const Cell entry : Split(rewards, "|")) inside.push_back({Split(entry, "-")[0], Split(entry, "-")[1].number()});
    PushUI_RewardCommonTips(
        inside,
        {.fn = [row] { send_msg_28_111(row); }, .title = " ", .canClaim = worldCup->reward() == reward && worldCup->canClaim()});
  }

  void tellTime() const {
    const TableRow period = mydb_worldcup_tbl[worldCup->nPeriodType];
    if (!period) return;
    // The period can end before the server announces the next one. The countdown then stays at 0.
    const double left = std::max(secondsUntil(period["结束时间"]), 0.);
    write("time left", markup(20, COLOR_RICH::Yellow, period["备注"] + "将在" + g_GetActivitFormatTime(left) + "后结束"),
          Align::right);
  }

  // Takes the text of the first open activity of this type, and returns an empty text if there is
  // none.
  static std::string description() {
    for (const int mainId : ActivityInfo->openIn(ActivityMenu::WorldCup))
      if (pageTypeOf(mainId) == PageType::worldCup) return mydb_huodongzhu_tbl[mainId]["活动内容描述|text1"];
    return "";
  }

  static std::string betLog() {
    const std::string who = green(plainText(PlayerPool.getHero()->fullname)) + white("在");
    const auto line = [&](const Stage& stage, const std::string& what) {
      return who + green(mydb_worldcup_tbl[stage.period]["备注"]) + white("中投注了") + green(what);
    };
    std::string text;
    const int champion = worldCup->uWorldCupBetOnChampion;
    // The champion belongs to the first bet, so this line needs both and comes before the teams of
    // that bet.
    if (worldCup->bets[0] && plays(champion)) text += line(stages[0], teams[champion].name) + white("为冠军队伍") + "\n";
    for (int i = 0; i < 4; ++i) {
      std::string names;
      // Collects the names from the bits of one stage, separated by commas. A stage without a bet
      // leaves names empty and gets no line.
      for (int team = 1; team <= lastTeam; ++team)
        if (worldCup->bets[i] & bitOf(team)) names += (names.empty() ? " " : ",") + std::string(teams[team].name);
      if (!names.empty()) text += line(stages[i], names) + " \n";
    }
    return text.empty() ? "暂无记录" : text;
  }

  int stage = 0;  // the stage that is being played; 0: none
  // The selected teams as bits of bitOf(), which are either the bet already placed for this stage
  // or a choice that hasn't been sent.
  std::uint32_t chosen = 0;
  Tabs tabs{*this, Tag("tabs"), {"胜负竞猜", "冠军奖励"}, [this](int tab) { openTab(tab); }};
};

Slot<WorldCup> page;
const ActivityOpener opener{ActivityMenu::WorldCup, [] { return page.open(); }};
const ActivityDot waits{ActivityMenu::WorldCup, [] { return worldCup->canClaim(); }};
const IconDot dot{HudIcon::worldCup, [] { return worldCup->canClaim(); }, worldCupChanged};

}  // namespace
