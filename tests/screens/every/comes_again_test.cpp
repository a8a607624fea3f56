// A player finds everything as he has left it, after the connection broke and when he signs in again. Another player on the same
// device sees nothing of it.
#include <ranges>

#include "base/connection.h"
#include "proto/login.pb.h"
#include "screens/hud.h"
#include "screens/start.h"
#include "sight.h"
#include "state/contests.h"
#include "state/fighting.h"
#include "state/session.h"
#include "tour.h"

namespace {

constexpr int shares = 4;  // parts into which the screens are divided

// Widgets that may change.
struct Place {
  std::string_view screen, widget = "";  // empty: all widgets; otherwise, the beginning of the widget's name
};
using Places = std::vector<Place>;
const Places byItself{// These are decided at random
                      {"Activity_AllLotteryTips"},
                      {"Activity_Corona"},
                      {"Activity_LuckyStar"},
                      {"arenaMain"},
                      {"Convoy"},
                      // Other players bet, talk, send requests and wait for answers
                      {"Activity_AllLottery"},
                      {"BottomBar", "chat text"},
                      {"BottomBar", "note"},
                      {"BottomBar", "主界面UI3图标"},
                      {"BottomBar", "whisper"},
                      {"ChatManager"},
                      // Other players want to join the guild, and its members come and go
                      {"BottomBar", "social dot"},
                      {"SociallyInfo_EnterNew", "window"},
                      {"guildAppPanel"},
                      {"guildHallPanel"},
                      // Time passes
                      {"BuffDetail"},
                      {"OtherBuffDetail"},
                      {"BossMain_Enter", "open"},
                      {"EndlessAbyss", "time"},
                      {"FantasyBossInfo"},
                      {"FBLianZhan_Enter", "cooldown"},
                      {"FBLianZhan_Enter", "start"},
                      {"LeftPanel", "login reward"},
                      {"LeftPanel", "rage"},
                      {"LeftPanel", "reward"},
                      // The hero moves and meets others
                      {"BottomBar", "life"},
                      {"BottomBar", "mark"},
                      {"TopBar", "coordinates"},
                      {"TopBar", "zone"},
                      {"WorldMap", "map"},
                      {"WorldMap", "place"},
                      // Gains are celebrated before the number changes, unless the celebration is interrupted
                      {"LeftPanel", "fight power text"}};
const Places whereHeLookedLast{{"Activity_Share_2"}, {"DefendSwordTeam"}, {"PeakFB_Inside"}, {"Tiers"}};
const Places wantedUntilHeLeaves{{"Activity_CarnivalOpen_Main", "dot"},  // dots that only ask the player to look
                                 {"Activity_Operate", "dot"},           {"ItemUseTips", "ticked"},
                                 {"ItemUseTips", "unticked"},           {"RingTalk", "claim"},
                                 {"Seting_Main", "bead claims"}};
const Places ofAllPlayers{{"Activity_AllLotteryTipBox"}};
// These belong to the device: its volume, its downloads and filters, and the news that were read on it.
const Places ofTheDevice{{"BOSSNoticeConfig_Main"}, {"Download"}, {"Friend_Main"}, {"", "glow 45122"}};

class ComesAgain : public Tour, public testing::WithParamInterface<int> {
 protected:
  using Screens = std::map<std::string, Sight>;

  // Returns whether the screen is only for the way into the game, or for testers.
  static bool isOutsideTheGame(const SlotBase& screen) {
    static const std::set<std::string> outside{
        "AttDetail", "BanAccount",  "CkeckAgain",  "CreateHero",    "CreateRole",        "GMTEST",       "Loading",
        "Login",     "LoginPCTest", "Maintenance", "HotUpdateShow", "HotUpdate_Confirm", "SelectServer", "ToOtherServer"};
    return outside.contains(screen.name());
  }

  static void turnClockBack() {
    for (int frames = 0; frames < 3; ++frames) passFrame(0.01f);  // so that the server doesn't send an earlier time afterwards
    useTestClock(1'800'000'000);
  }
  void arriveInWorld() {
    for (int tenths = 0; tenths < 150 && (tenths < 5 || isOpen("CkeckAgain") || !isOpen("TopBar")); ++tenths) pass(0.1f);
    settle();
  }
  static void settle() {  // waits until a change of the hero's fight power was celebrated
    for (int halves = 10; halves > 0; --halves) passFrame(0.5f);
  }
  void comeAs(const std::string& account) {
    turnClockBack();
    signIn(typedAccount(account));
    LOGIN_DATA.address = practiceHost;
    LOGIN_DATA.port = 7000;
    LOGIN_DATA.server = 1;
    DoLoginGame(account, 1);
    arriveInWorld();
  }
  void goHome() {
    if (isAwayFromHome()) {
      g_LogOutGame();
      comeAs(hero);
    }
    backIntoTheGame();
  }

  void play() {
    enterPracticeWorld();
    const auto& all = screens();
    for (std::size_t number = GetParam(); number < all.size(); number += shares) {
      SlotBase& screen = *all[number];
      if (isOutsideTheGame(screen) || isOfHud(screen)) continue;
      for (std::size_t i = 0;; ++i) {
        if (!screen) {
          goHome();
          PushUI(screen.openSample());
          pass(0.1f);
        }
        const NodeRef button = buttonOn(screen, i);
        if (!button) break;
        button->tap();
        pass(0.05f);
        closeOthers(screen);
      }
    }
    ASSERT_TRUE(isConnected());
    goHome();
    for (const MatchType type : {soloMatch, threesMatch, teamMatch}) stopSeeking(type);  // these searches would end in any case
    send_msg_2_223(TVOT_LEAVE);
    settle();
  }

  // Reads the HUD first, because pages ask the server for more.
  Screens read() {
    static const std::regex passing("[0-9]+(分钟|分|秒)|[0-9]+:[0-9]+:[0-9]+");
    turnClockBack();
    setAutoFight(false);  // a page may have sent the hero hunting
    for (const Shortcut asks : {Shortcut::redPackets, Shortcut::friendRequests, Shortcut::guildApplicants, Shortcut::team,
                                Shortcut::threeVersusRequests, Shortcut::threeVersusInvitations, Shortcut::pavilionInvitations})
      g_UpdateShortcutNum(asks, 0);  // other players may send requests at any time
    Screens all;
    for (SlotBase* screen : screens())
      if (*screen) all[screen->name()] = sightOf(*screen->root(), passing);
    for (SlotBase* screen : screens()) {
      if (*screen || isOutsideTheGame(*screen)) continue;
      halt();  // an earlier page may have sent the hero hunting, too
      setAutoFight(false);
      PushUI(screen->openSample());
      pass(0.1f);
      if (*screen) all[screen->name()] = sightOf(*screen->root(), passing);
      for (SlotBase* open : screens())
        if (!isOfHud(*open)) open->close();
    }
    goHome();
    return all;
  }

  // Changes between the first two readings happen by themselves, so they are ignored.
  static void compare(Screens before, Screens again, Screens after, const std::vector<Places>& changing) {
    EXPECT_GT(before.size(), 380);
    const auto mayChange = [&](const std::string& screen, const std::string& widget) {
      return std::ranges::any_of(changing | std::views::join, [&](const Place& place) {
        return (place.screen.empty() || place.screen == screen) && widget.starts_with(place.widget);
      });
    };
    for (auto& [screen, sight] : before) {
      Sight &still = again[screen], &now = after[screen];
      for (const auto& [widget, shown] : now) sight[widget];
      for (const auto& [widget, shown] : sight)
        if (now[widget] != shown && still[widget] == shown && !mayChange(screen, widget))
          ADD_FAILURE() << screen << ", " << widget << "\n  no longer: " << without(now[widget], shown)
                        << "\n  but now: " << without(shown, now[widget]);
    }
  }
  static std::string without(const std::multiset<std::string>& known, const std::multiset<std::string>& shown) {
    std::vector<std::string> others;
    std::ranges::set_difference(shown, known, std::back_inserter(others));
    std::string all;
    for (const std::string& other : others) all += "\"" + other + "\" ";
    return all;
  }

  const std::string hero = "visitor", other = "another";
};

TEST_P(ComesAgain, ToFindAllAsHeHasLeftIt) {
  play();
  const Screens before = read(), again = read();
  {
    SCOPED_TRACE("once the line is back");
    send(login::Logout());
    arriveInWorld();
    compare(before, again, read(), {byItself, whereHeLookedLast});
  }
  {
    SCOPED_TRACE("in the next login");
    g_LogOutGame();
    comeAs(hero);
    compare(before, again, read(), {byItself, whereHeLookedLast, wantedUntilHeLeaves});
  }
  problems.clear();
}

TEST_P(ComesAgain, AndAnotherFindsNothingOfHis) {
  practiceAccounts()[other].characters.emplace(1, PracticeCharacter{.id = 77, .name = "白小楼", .job = 1});
  const auto visit = [&] {
    comeAs(other);
    const Screens seen = read();
    g_LogOutGame();
    return seen;
  };
  const Screens first = visit(), again = visit();
  play();
  g_LogOutGame();
  compare(first, again, visit(), {byItself, ofAllPlayers, ofTheDevice});
  problems.clear();
}

INSTANTIATE_TEST_SUITE_P(By, ComesAgain, testing::Range(0, shares));

}  // namespace
