// Whatever the hero gains while a page is open, money, things or levels, it then shows the same as one that is closed and
// opened anew.
#include <map>
#include <set>

#include "player.h"
#include "practice/belongings.h"
#include "tour.h"

namespace {

constexpr int together = 20;  // pages that lie open at the same time, each from another folder

class OpenPages : public Tour {
 protected:
  // What can be read and seen, by the widget that it belongs to.
  using Sight = std::map<std::string, std::multiset<std::string>>;

  static void look(const Node& node, std::string widget, bool grey, Sight& sight) {
    if (!node.visible() || node.opacity() == 0) return;
    if (!node.name.empty()) widget = node.name;
    if (node.look() != Look::plain) grey = node.look() == Look::grey;
    const auto* label = dynamic_cast<const Label*>(&node);
    const auto* image = dynamic_cast<const Image*>(&node);
    if (label || image) sight[widget].insert((label ? label->text() : image->path()) + (grey ? " (grey)" : ""));
    for (const Held<Node>& child : node.children()) look(*child, widget, grey, sight);
  }
  // Always at the same time of the same day.
  static std::map<SlotBase*, Sight> look(const std::vector<SlotBase*>& pages) {
    useTestClock(1'800'000'000);
    for (int halves = 4; halves > 0; --halves) passFrame(0.5f);
    std::map<SlotBase*, Sight> seen;
    for (SlotBase* page : pages)
      if (*page) look(*page->root(), "", false, seen[page]);
    return seen;
  }
  std::map<SlotBase*, Sight> openAnew(const std::vector<SlotBase*>& pages) {
    backIntoTheGame();
    for (SlotBase* page : pages) PushUI(page->openSample());
    return look(pages);
  }

  // Since he was poor and young.
  std::map<SlotBase*, Sight> keepOpen(const std::vector<SlotBase*>& pages) {
    hold(3, 1, 35);
    openAnew(pages);
    hold(20'000'000, 900, 90);
    return look(pages);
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
};

TEST_F(OpenPages, TellWhatTheHeroCanDoNow) {
  const std::set<std::string> others{
      "AcrossServer_Project", "CkeckAgain", "CreateHero", "AttDetail", "ChatManager",  // places, lots, seconds, others' words
      "Activity_Cornucopia", "Fazhen_Main", "GodSoldier_Main", "KingForge_Main", "Melting_ItemFuse",  // open at what he can do
      "InhibitDemonTower", "OptionBox2", "SellItemsCFM",                   // keep his choice, or his place in a list
      "Achievement_Main", "Activity_Jinyu_WinList", "ObservePanel", "RankingPage", "guildHallPanel"};  // as last told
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
      if (!kept.contains(page)) continue;  // another one has closed it
      ++compared;
      Sight& before = kept[page];
      if (before == now) continue;
      before = keepOpen({page})[page];  // a web answer may have come in between
      Sight again = openAnew({page})[page], later = look({page})[page];
      for (const auto& [widget, shown] : now) {
        if (again[widget] != shown || later[widget] != shown) continue;  // it changes by itself
        EXPECT_EQ(before[widget], shown) << page->name() << ": " << widget;
      }
    }
  }
  EXPECT_GT(compared, 300);
  problems.clear();
}

}  // namespace
