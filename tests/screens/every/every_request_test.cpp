// Every request ends, even if the server refuses everything or doesn't answer. The player can tap the button again, can close
// every window, and no window opens after he has given up.
#include <optional>
#include <set>

#include "base/covered.h"
#include "base/request_end.h"
#include "player.h"
#include "proto/fight.pb.h"
#include "state/travel.h"
#include "tour.h"

namespace {

constexpr int shares = 8;  // parts that run in parallel

using Share = std::tuple<Server::Mood, int>;

class EveryRequest : public Tour, public testing::WithParamInterface<Share> {
 protected:
  const Server::Mood mood = std::get<Server::Mood>(GetParam());

  static std::set<SlotBase*> open() {
    std::set<SlotBase*> open;
    for (SlotBase* screen : screens())
      if (*screen) open.insert(screen);
    return open;
  }
  // Opens a screen, and returns all open screens. A hosted page opens its hub, too.
  std::set<SlotBase*> visit(SlotBase& screen) {
    Server::mood = Server::serves;
    backIntoTheGame();
    PushUI(screen.openSample());
    pass(0.2f);
    Server::mood = mood;
    return open();
  }
  static void closeAllBut(const std::set<SlotBase*>& kept) {
    for (SlotBase* screen : open())
      if (!kept.contains(screen) && !isOfHud(*screen)) screen->close();
  }
  // Waits until the server has refused, or the client has stopped waiting.
  void wait() const {
    for (int halves = mood == Server::refuses ? 2 : 12; halves > 0; --halves) passFrame(0.5f);
  }
  // Returns whether the player can close the screen. Some close buttons only appear after a refusal, some ask a question first,
  // of which each answer is tried, and a hosted page closes with its hub.
  bool findsTheWayOut(const SlotBase& screen) {
    constexpr int answers = 3;
    std::vector<NodeRef> buttons, question;
    collect(G_UILayer(), buttons);
    for (const NodeRef& button : buttons)
      for (int answer = 0; answer < answers; ++answer) {
        if (!button || !button->onScreen()) break;
        const NodeRef before(*G_UILayer().children().back());
        button->tap();
        for (int quarters = 4; quarters > 0; --quarters) passFrame(0.25f);
        if (!screen) return true;
        const NodeRef top(*G_UILayer().children().back());
        question.clear();
        if (top != before) collect(*top, question);
        if (answer >= std::ssize(question)) break;
        question[answer]->tap();
        for (int quarters = 4; quarters > 0; --quarters) passFrame(0.25f);
        if (!screen) return true;
      }
    return false;
  }
  static bool asks(Node& button) {
    const int before = Server::requests();
    button.tap();
    return Server::requests() > before;
  }
};

TEST_P(EveryRequest, CanBeMadeAgainAndHoldsNobody) {
  // These screens can't be closed: they appear on the way into the game or between maps, or something else closes them.
  const std::set<std::string> holds{"AcrossServer_Project", "BossSkillTips",  "CkeckAgain",    "CreateHero",
                                    "CreateRole",           "DieAndRelive",   "Guide",         "EndlessAbyss_Inside",
                                    "HotUpdateProgress",    "HotUpdateShow",  "Loading",       "MainTestAttUI",
                                    "MoLongLing_Loading",   "Racing_Mission", "ToOtherServer", "UpdateGround"};
  const auto& all = screens();
  for (std::size_t number = std::get<int>(GetParam()); number < all.size(); number += shares) {
    SlotBase& screen = *all[number];
    SCOPED_TRACE(screen.name());
    std::set<SlotBase*> there = visit(screen);
    if (!screen) continue;
    bool leaves = isOfHud(screen) || !isCovered({667, 375, 1, 1});
    for (std::size_t i = 0;; ++i) {
      if (!screen) there = visit(screen);
      const NodeRef button = buttonOn(screen, i);
      if (!button) break;
      const int served = Server::served();
      if (asks(*button)) {
        const int asked = Server::requests();
        wait();
        closeAllBut(there);
        const bool goesOnByItself = Server::requests() > asked;  // the screen continues a series of requests
        const bool isServed = Server::served() > served;         // another button had lost the same request before
        if (screen && button && button->onScreen() && !goesOnByItself && !isServed) {
          EXPECT_TRUE(asks(*button)) << "can't be tried again: " << button->name << " " << i;
          EXPECT_TRUE(mood != Server::drops || Server::served() > served) << "isn't served: " << button->name << " " << i;
          wait();
        }
      }
      closeAllBut(there);
      leaves |= !screen;
    }
    // The screen may close by itself
    for (int quarters = 16; !leaves && quarters > 0; --quarters) {
      passFrame(0.25f);
      leaves = !screen;
    }
    leaves = leaves || findsTheWayOut(screen);
    EXPECT_TRUE(leaves || holds.contains(screen.name())) << "holds him";
    problems.clear();
  }
}

class SlowRequest : public EveryRequest {
 protected:
  // These windows show what the player has gained, a new quest, or what an NPC offers to whom the hero flies.
  const std::set<std::string> tellOfGains{"EquipEnvoy",        "EquipIntensifyAllBody", "FBSweep",
                                          "ItemUseResultShow", "LotteryEgg_Success",    "MissionTips"};

  // Returns what the server has only sent after Done, except what time, fights or other players change.
  static std::string toldTooLate() {
    const std::set<std::string> changeByThemselves{
        "Answered", "Applicants", "Applied", "BattleWill",   "Bead",          "BossOpens", "Buffs",
        "Escorts",  "EventNews",  "Foes",    "FriendList",   "LotteryStatus", "Members",   "MembershipDecided",
        "OwnRoom",  "RoyalCity",  "Team",    "TeamRequests", "VipExperience", "WarsLeft"};
    std::string late;
    for (const std::string& record : Server::toldSinceDone())
      if (!changeByThemselves.contains(record)) late += record + " ";
    return late;
  }
};

// Each message from the server looks like an answer, and the real answer comes a second late.
TEST_P(SlowRequest, IsMadeOnceAndOpensNothingForWhoHasTurnedAway) {
  const auto& all = screens();
  for (std::size_t number = std::get<int>(GetParam()); number < all.size(); number += shares) {
    SlotBase& screen = *all[number];
    SCOPED_TRACE(screen.name());
    SlowLine::seconds = 0;
    std::set<SlotBase*> there = visit(screen);
    std::optional<std::size_t> asking;
    for (std::size_t i = 0;; ++i) {
      SlowLine::seconds = 0;
      if (!screen) there = visit(screen);
      const NodeRef button = buttonOn(screen, i);
      if (!button) break;
      const Vec2 finger = button->screenPoint(button->centre());
      SlowLine::seconds = 1;
      Server::awaitDone();
      if (asks(*button)) {
        asking = i;
        passFrame(0.4f);
        Server::tellNews();
        pass(0.1f);
        const int twice = Server::twice();
        touch(finger);
        EXPECT_EQ(Server::twice(), twice) << "is paid twice: " << button->name << " " << i;
        const int map = Map_GetNowMapData().MapID;
        for (int quarters = 8; quarters > 0; --quarters) passFrame(0.25f);
        const bool mayFight = Map_GetNowMapData().MapID != map || roadAhead();
        const std::string late = mayFight ? "" : toldTooLate();
        EXPECT_EQ(late, "") << "comes after Done: " << button->name << " " << i;
      }
      closeAllBut(there);
    }
    if (!asking || isOfHud(screen)) continue;

    SlowLine::seconds = 0;
    visit(screen);
    const NodeRef button = buttonOn(screen, *asking);
    SlowLine::seconds = 1;
    const int map = Map_GetNowMapData().MapID;
    if (!button || !asks(*button)) continue;
    closeAll();
    pass(0.05f);
    turnElsewhere();
    const std::set<SlotBase*> before = open();
    for (int quarters = 5; quarters > 0; --quarters) passFrame(0.25f);
    if (Map_GetNowMapData().MapID != map || roadAhead()) continue;  // on another map, panels of that map may open
    for (SlotBase* const opened : open())
      EXPECT_TRUE(before.contains(opened) || tellOfGains.contains(opened->name()))
          << opened->name() << " opens unasked: " << *asking;
    problems.clear();
  }
}

class LateRequest : public EveryRequest {
 protected:
  // Returns whether a tap on the button leads to an order, perhaps after a question.
  static bool orders(Node& button) {
    const std::size_t before = G_UILayer().children().size();
    if (asks(button)) return true;
    for (const Tag yes : {Tag("yes"), Tag("ok"), Tag("right")}) {
      const auto& open = G_UILayer().children();
      const NodeRef answer = open.size() > before ? open.back()->find(yes) : NodeRef();
      if (answer && answer->onScreen()) return asks(*answer);
    }
    return false;
  }
  static std::map<int, std::int64_t> belongings() {
    const PracticeCharacter& character = practiceAccounts()["visitor"].characters.begin()->second;
    std::map<int, std::int64_t> held(character.resources.begin(), character.resources.end());
    for (const auto& [id, item] : character.items) held[item.dwBaseID] += item.dwCount;
    return held;
  }
  static std::string gained(const std::map<int, std::int64_t>& before) {
    std::string gained;
    for (const auto& [item, count] : belongings()) {
      const auto known = before.find(item);
      if (count > (known == before.end() ? 0 : known->second)) gained += std::to_string(item) + " ";
    }
    return gained;
  }
};

// The server needs twelve seconds for each answer, sends news in between, and sends the results of a request in reverse order.
TEST_P(LateRequest, IsPaidOnceAndToldHoweverOftenHeAsks) {
  Server::tellsBackwards = true;
  const auto& all = screens();
  for (std::size_t number = std::get<int>(GetParam()); number < all.size(); number += shares) {
    SlotBase& screen = *all[number];
    SCOPED_TRACE(screen.name());
    std::set<SlotBase*> there;
    std::set<std::string> tried;  // only one of several rows with the same content is tried
    for (std::size_t i = 0;; ++i) {
      SlowLine::seconds = 0;
      if (!screen) there = visit(screen);
      const NodeRef button = buttonOn(screen, i);
      if (!button) break;
      const std::string name = button->name;
      if (tried.contains(name)) continue;
      SlowLine::seconds = 12;
      if (orders(*button)) {
        if (!name.empty()) tried.insert(name);
        const int twice = Server::twice();
        for (int seconds = 0; seconds < 6; ++seconds) passFrame(1);
        if (button && button->onScreen()) {
          EXPECT_FALSE(button->waiting()) << "holds him: " << name << " " << i;
          orders(*button);
        }
        Server::tellNews();
        for (int seconds = 0; seconds < 5; ++seconds) passFrame(1);
        const auto before = belongings();  // only the answer counts, which is about to come
        const std::set<SlotBase*> open = EveryRequest::open();
        const NodeRef said = G_MsgLayer().childNamed("message");
        bool isTold = false;
        for (int halves = 0; halves < 4 || (halves < 40 && !isTold && !gained(before).empty()); ++halves) {
          passFrame(0.5f);
          const NodeRef word = G_MsgLayer().childNamed("message");
          isTold |= (word && word != said) || reads("获得", G_MsgLayer()) || EveryRequest::open() != open;
        }
        EXPECT_EQ(Server::twice(), twice) << "is paid twice: " << name << " " << i;
        EXPECT_TRUE(isTold || gained(before).empty()) << "isn't told: " << gained(before) << "by " << name << " " << i;
      }
      closeAllBut(there);
    }
    problems.clear();
  }
}

std::string nameOf(const testing::TestParamInfo<Share>& share) {
  constexpr const char* moods[] = {"Late", "Refused", "Ignored", "Lost"};
  return moods[std::get<0>(share.param)] + std::to_string(std::get<1>(share.param));
}
INSTANTIATE_TEST_SUITE_P(By, EveryRequest,
                         testing::Combine(testing::Values(Server::refuses, Server::isSilent, Server::drops),
                                          testing::Range(0, shares)),
                         nameOf);
INSTANTIATE_TEST_SUITE_P(By, LateRequest, testing::Combine(testing::Values(Server::serves), testing::Range(0, shares)), nameOf);
INSTANTIATE_TEST_SUITE_P(By, SlowRequest, testing::Combine(testing::Values(Server::serves), testing::Range(0, shares)), nameOf);

TEST_F(Tour, NothingIsDeniedThatTheServerHasNotToldYet) {
  constexpr struct {
    const char *screen, *words;
  } denials[] = {{"TeamMain", "附近没有队伍"},
                 {"BaitanMain", "附近暂时没有人摆摊"},
                 {"BaitanMain", "暂无摊位"},
                 {"DefendSword", "还没有房间"},
                 {"Activity_LuckyStar", "奖励已全部领取"},
                 {"RechargeMap", "未上榜"},
                 {"RechargeMap", "虚位以待"},
                 {"PeakFB_Main", "未入榜"},
                 {"Activity_FightClimb", "1月1日"}};
  enterPracticeWorld();
  for (const auto& [screen, words] : denials) {
    PushUI(findScreen(screen)->openSample());
    ASSERT_TRUE(isOpen(screen));
    EXPECT_FALSE(reads(words)) << screen;
    closeAll();
  }
}

TEST_F(Tour, AnAnswerThatComesLateOpensNothing) {
  enterPracticeWorld();
  std::vector<NodeRef> icons;
  for (SlotBase* screen : screens())
    if (*screen && isOfHud(*screen)) collect(*screen->root(), icons);
  for (const NodeRef& icon : icons) {
    if (!icon || !icon->onScreen()) continue;
    Server::mood = Server::isSilent;
    icon->tap();
    for (int halves = 12; halves > 0; --halves) passFrame(0.5f);
    closeAll();
    turnElsewhere();  // even if no page was open
    const auto before = G_UILayer().children().size();
    Server::mood = Server::serves;
    Server::answerAtLast();
    pass(0.1f);
    EXPECT_LE(G_UILayer().children().size(), before) << icon->name << ": " << G_UILayer().children().back()->name;
  }
}

TEST_F(Tour, ADeadHeroWhoseRequestIsLostGetsUpAtTheSecondTap) {
  enterPracticeWorld();
  player->hero.set_nnowhp(0);
  player->reply(fight::HeroDies());
  pass(0.1f);
  Server::mood = Server::drops;
  for (const bool isAlive : {false, true}) {
    tap(Tag("here"));
    pass(5.2f);
    EXPECT_EQ(PlayerPool.getHero()->alive(), isAlive);
  }
}

}  // namespace
