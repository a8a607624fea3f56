// An evening in the practice world, played only by taps.
#include "base/hud_icons.h"
#include "client.h"
#include "engine/list.h"
#include "practice/accounts.h"
#include "world/roles.h"

namespace {

class Journey : public Client {
 protected:
  // Waits as long as a patient player would.
  template <class Condition>
  void until(Condition condition, const char* what) {
    // A failed ASSERT_TRUE only leaves this function; the test itself goes on with its next step.
    ASSERT_TRUE(soon(300, condition)) << "never came: " << what;
  }
  void untilRead(const char* words) {
    until([&] { return reads(words); }, words);
  }
  void tapInTurn(std::initializer_list<const char*> words) {
    for (const char* each : words) {
      tap(each);
      pass(0.5f);
    }
  }
  // Scrolls the tracker, which shows three quests at a time.
  void turnTrackerTo(const char* quest) {
    constexpr Tag tracker = "quest slots";
    // Drags at most five times, and not at all if the quest can be read already. Nothing fails
    // here if it never appears.
    for (int pages = 0; pages < 5 && !reads(quest); ++pages) {
      const Vec2 finger = shown(tracker)->screenPoint(shown(tracker)->centre());
      touchBegan(finger);
      touchMoved(finger + Vec2{0, 40});
      touchEnded(finger + Vec2{0, 40});
      pass(0.3f);
    }
  }
  void goOnMapTo(const char* kind, const char* place) {
    constexpr Tag minimap = "map";
    constexpr int closeMap = 1;
    tap(minimap);
    pass(0.5f);
    tap(kind);
    pass(0.5f);
    List& goals = dynamic_cast<List&>(*shown("goals"));
    // The list is moved only once, to its end, and only if the place isn't found at first.
    if (!withWords(place, goals)) goals.toEnd();
    pass(0.1f);
    tap(*withWords(place, goals));
    pass(0.5f);
    if (isOpen("WorldMap")) tap(closeMap);
  }
};

// The quest is ready to be handed in before the hero goes to his defeat, so the test also shows
// that death and the return to the city don't cost him the quest. Its reward, a medal, is then
// worn and refined.
TEST_F(Journey, AQuestADeathAndAMedal) {
  constexpr int closeBag = 14503;
  enterPracticeWorld();

  turnTrackerTo("黑风寨的赏金");
  tap("黑风寨的赏金");
  untilRead("接受任务");
  EXPECT_EQ(Map_GetNowMapData().MapName, "演武场");
  tapInTurn({"接受任务", "黑风寨的赏金"});
  untilRead("(可交付)");

  // The hero goes to the mountain and its boss, which defeats him.
  goOnMapTo("地点", "黑风山");
  until([] { return Map_GetNowMapData().MapName == "黑风山"; }, "the mountain");
  goOnMapTo("怪物", "黑风寨主");
  untilRead("回城复活");
  EXPECT_TRUE(reads("您被怪物黑风寨主击败了"));
  tap("回城复活");
  until([] { return PlayerPool.getHero()->alive(); }, "life");
  EXPECT_EQ(Map_GetNowMapData().MapName, "主城");

  tap("黑风寨的赏金");
  untilRead("完成任务");
  tap("完成任务");
  until([&] { return !reads("黑风寨的赏金"); }, "the reward");
  EXPECT_TRUE(reads("获得:战神勋章×1"));
  // They name the medal too, and could be taken for the item that is tapped next.
  pass(8);  // until the messages about the reward are gone

  tapInTurn({"背包", "宝物", "勋章", "战神勋章", "穿戴"});
  tap(closeBag);
  pass(0.5f);
  tapInTurn({"培养", "精炼", "勋章"});
  EXPECT_TRUE(reads("战神勋章"));
  // The text stops at the slash, so the test doesn't depend on how many steps there are.
  EXPECT_TRUE(reads("勋章部位精炼：0/"));
  tap("开始精炼");
  untilRead("勋章部位精炼：1/");
}

// Runs for warrior, mage and taoist.
class AnyClass : public Journey, public testing::WithParamInterface<int> {
 protected:
  AnyClass() {
    // The character has to be in the account before the client enters. Its job is the test's
    // parameter, 0 to 2.
    practiceAccounts()["visitor"].characters.emplace(1, PracticeCharacter{.id = 1, .name = "青衫客", .job = GetParam()});
    enterPracticeWorld();
  }
  static HeroRecord& hero() { return *PlayerPool.getHero(); }
  // Compares only the beginning of the name, skips the dead and returns an empty reference if
  // nobody fits.
  static RoleRef<Role> find(std::string_view name) {
    for (const auto& [id, role] : PlayerPool.playerList)
      if (role->alive() && role->fullname.starts_with(name)) return role;
    return {};
  }
  // Taps the figure that stands on a cell.
  static void tapOnWorld(MapCell cell) {
    // Aims 30 above the cell's own point, at the body rather than the feet.
    const Vec2 place = G_MapLayer().children().front()->screenPoint(TransLogicPosToWorldPosVec2(cell) + Vec2{0, 30});
    touchBegan(place);
    touchEnded(place);
  }
};

TEST_P(AnyClass, FromTheFirstRingToABossAndHomeAgain) {
  constexpr const char* ring = "第1环";
  turnTrackerTo(ring);
  tap(ring);
  untilRead("接受任务");
  tapInTurn({"接受任务", ring});
  until([] { return reads("自动战斗中"); }, "the fight");
  untilRead("(可完成)");

  // The hero goes to the boss although he is still fighting.
  constexpr int bosses = HudIcon::bosses;
  tap(bosses);
  pass(1);
  tapInTurn({"血手屠夫", "前 往"});
  // The boss is looked up anew at each check, because he may not be in the list yet.
  until([] { return find("血手屠夫") && steps(hero().logicPos, find("血手屠夫")->logicPos) <= 5; }, "the boss");
  const RoleRef<Role> boss = find("血手屠夫");
  tapOnWorld(boss->logicPos);
  // The reference turns empty when the boss is gone, which is how the test sees that he is
  // defeated.
  until([&] { return !boss; }, "his end");
  EXPECT_TRUE(hero().alive());
  constexpr Tag yes = "yes";
  tap(Tag("leave"));
  pass(0.7f);
  tap(yes);
  until([] { return Map_GetNowMapData().MapName == "主城"; }, "home");
  turnTrackerTo(ring);
  tap(ring);
  untilRead("完成任务");
}
INSTANTIATE_TEST_SUITE_P(, AnyClass, testing::Range(0, 3));

}  // namespace
