// Whatever the hero gains while a page is open (money, items or levels), the page then shows the same as if it had been closed
// and opened again. This is also true when a new day begins.
#include "player.h"
#include "practice/belongings.h"
#include "sight.h"
#include "state/fighting.h"
#include "tour.h"

namespace {

constexpr int together = 20;  // pages that are open at the same time, each from a different folder

class OpenPages : public Tour {
 protected:
  // Reads the pages, always at the same time of the day.
  std::map<SlotBase*, Sight> look(const std::vector<SlotBase*>& pages) const {
    turnClockTo(time);
    wait(2);
    std::map<SlotBase*, Sight> seen;
    static const std::regex seconds("[0-9]+秒");
    for (SlotBase* page : pages)
      if (*page) seen[page] = sightOf(*page->root(), seconds);
    return seen;
  }
  void open(const std::vector<SlotBase*>& pages) {
    backIntoTheGame();
    for (SlotBase* page : pages) PushUI(page->openSample());
    setAutoFight(false);  // some pages let the hero hunt, which would bring him money
    wait(2);
  }
  std::map<SlotBase*, Sight> openAnew(const std::vector<SlotBase*>& pages) {
    open(pages);
    return look(pages);
  }

  // Sets the clock when the server has nothing left to send, so that no earlier time arrives afterwards.
  static void turnClockTo(double moment) {
    for (int frames = 0; frames < 3; ++frames) passFrame(0.01f);  // to the server, and back
    useTestClock(moment);
  }
  static void wait(int seconds) {
    for (int halves = 2 * seconds; halves > 0; --halves) passFrame(0.5f);
  }

  static void hold(std::int64_t money, int goods, int level) {
    alter(*player, [=](PracticeCharacter& hero) {
      hero.gold = hero.ingots = money;
      hero.level = level;
      for (auto& [item, held] : hero.resources) held = money;
      for (auto& [id, item] : hero.items)
        if (item.btLocation == LocationType::BAG && !placeOf(item.dwBaseID)) item.dwCount = goods;
    });
  }

  // Compares pages that were open during a change with pages that are opened after it.
  void compare(const std::set<std::string>& others, const std::function<void()>& begins, const std::function<void()>& comes) {
    const auto keepOpen = [&](const std::vector<SlotBase*>& pages) {
      begins();
      open(pages);
      comes();
      return look(pages);
    };
    enterPracticeWorld();
    std::vector<SlotBase*> all;
    for (SlotBase* screen : screens())
      if (!*screen && !others.contains(screen->name())) all.push_back(screen);

    const std::size_t rounds = (all.size() + together - 1) / together;
    int compared = 0;
    for (std::size_t round = 0; round < rounds; ++round) {
      std::vector<SlotBase*> pages;
      for (std::size_t i = round; i < all.size(); i += rounds) pages.push_back(all[i]);
      auto kept = keepOpen(pages), fresh = openAnew(pages);
      for (auto& [page, now] : fresh) {
        if (!kept.contains(page)) continue;  // another page has closed it
        ++compared;
        Sight& before = kept[page];
        if (before == now) continue;
        Sight again = openAnew({page})[page], later = look({page})[page];
        std::erase_if(now, [&](const auto& seen) {
          const auto& [widget, shown] = seen;
          const bool changesByItself = again[widget] != shown || later[widget] != shown;
          return changesByItself || before[widget] == shown;
        });
        if (now.empty()) continue;
        before = keepOpen({page})[page];  // an answer of a web service may have arrived in between
        for (const auto& [widget, shown] : now) EXPECT_EQ(before[widget], shown) << page->name() << ": " << widget;
      }
    }
    EXPECT_GT(compared, 280);
    problems.clear();
  }

  double time = 1'800'000'000;
};

TEST_F(OpenPages, TellWhatTheHeroCanDoNow) {
  const std::set<std::string> others{
      // These show places, random names or hints, seconds, or texts and bets of others
      "AcrossServer_Project", "CkeckAgain", "CreateHero", "AttDetail", "ChatManager", "Loading", "Activity_AllLottery",
      // These open at what the hero can do
      "Activity_Cornucopia", "skillMain", "Fazhen_Main", "GodSoldier_Main", "KingForge_Main", "Melting_ItemFuse",
      "InhibitDemonTower", "OptionBox2", "SellItemsCFM",  // these keep the player's choice, or his place in a list
      // These show what the server has sent last
      "Achievement_Main", "Activity_Jinyu_WinList", "ObservePanel", "RankingPage", "StrongestPlayers", "guildHallPanel"};
  compare(others, [] { hold(3, 1, 35); }, [] { hold(20'000'000, 900, 90); });
}

TEST_F(OpenPages, TellWhatTheNewDayBrings) {
  const std::set<std::string> others{
      "AttDetail", "Activity_SpecialHandle_Rank", "MoLongLing_BossInfo",  // these show seconds
      // These count from their beginning
      "FBLianZhan_Inside", "FightDebate_Inside", "KillingFields", "OneVOne_Inside", "OneVOne_Main", "Racing_Inside",
      "CkeckAgain",                          // this one leads to another server
      "ChatManager", "Activity_AllLottery",  // others talk and bet there
      "CreateHero",                          // this one draws a random name
      "skillMain",                           // this one opens at what the hero can learn
      // These keep the player's choice
      "Activity_7DayPurchase", "Activity_Main", "Activity_FightClimb", "Carnival", "InhibitDemonTower"};
  constexpr double midnight = 1'800'028'800;
  time = midnight + 90;
  compare(
      others,
      [] {
        turnClockTo(midnight - 8);
        wait(2);
      },
      [] { wait(12); });
}

}  // namespace
