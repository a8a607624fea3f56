/*
 * Checks how the game leads a hero to what he lacks: tips that list ways to get a resource, the
 * texts in tables that open screens, and G_OpenNodeByFunID(), which opens a feature, sends the
 * hero to an NPC or says why it can't. Many tests replace tables with small ones of their own.
 * They do so before enterPracticeWorld(), so the fixture leaves entering to each test. Outcomes
 * are read from the screen, from roadAhead() for journeys, and from `problems` for refused texts.
 */
#include "screens/gains.h"

#include "base/tables.h"
#include "base/text.h"
#include "client.h"
#include "screens/dialogs.h"
#include "screens/items.h"
#include "screens/text_actions.h"
#include "state/daily_times.h"
#include "state/fighting.h"
#include "state/function_gate.h"
#include "state/shop.h"
#include "state/travel.h"
#include "world/map.h"
#include "world/roles.h"

namespace {

using testing::ElementsAre;

constexpr Tag title = "question", way = "way", wayName = "way text", more = "more ways";
constexpr int city = 1006, field = 1005;

struct Gains : Client {
  static HeroRecord& hero() { return *PlayerPool.getHero(); }

  // Opens the tips for a resource type and returns the names in the order of the rows, scrolling
  // to each row before it is read. The window stays open afterwards, so a caller has to close it
  // before asking again.
  std::vector<std::string> ways(int type) {
    PushUI(UI_ResourceTips(type, 330));
    pass(0.4f);
    std::vector<std::string> names;
    const Ref<List> list = findScreen("ResourceTips")->root()->find<List>("ways");
    for (int row = 0; row < list->count(); ++row) {
      list->toRow(row);
      pass(0.1f);
      names.push_back(list->at(row)->find<Label>(wayName)->text());
    }
    return names;
  }
};

TEST_F(Gains, TipsListWhatTheHeroCanDoNow) {
  writeTable("shenjituijian",
             "编号,功能代号,功能名称,功能排序,完成后是否消失\n"
             "1,44,每日,3,1\n2,-1,挂机,2,0\n3,94,雷霆套装,1,0\n4,53,副本,1,0\n");
  enterPracticeWorld();
  // Sorted by the fourth column. 雷霆套装 is missing although its place is 1, since the hero can't use
  // that feature yet.
  EXPECT_THAT(ways(1), ElementsAre("副本", "挂机", "每日"));
  EXPECT_EQ(text(title), "缺少经验?");
  EXPECT_FALSE(shows(more));
  CloseUI_ResourceTips();
  // Both features are now used up, 5 of 5. The last column decides what follows: 每日 has 1 and
  // disappears, 副本 has 0 and stays.
  FunctionOpen.setUses(features::dailyTasks, {5, 5});
  FunctionOpen.setUses(features::experienceDungeon, {5, 5});
  EXPECT_THAT(ways(1), ElementsAre("副本", "挂机")) << "only some leave when they are done";
  // The window opened by ways() is still there, so no second one is made.
  EXPECT_FALSE(UI_ResourceTips(2, 330));
}

TEST_F(Gains, TipsOfOtherResourcesDependOnTheLevel) {
  writeTable("ziyuanhuoqu",
             "编号,资源类型,资源名称,功能名称,功能等级,显示顺序,功能类型,功能挂接方法\n"
             "1,2,金币,乙,85,2,3,\n2,2,金币,甲,1,1,3,\n3,2,金币,戊,86,3,3,\n4,3,装备,己,1,1,3,\n"
             "5,2,金币,丙,1,3,3,\n6,2,金币,丁,1,4,3,\n");
  enterPracticeWorld();
  // The hero's level is 85: 乙 needs exactly that and is listed, 戊 needs 86 and isn't. 己 belongs to
  // type 3. The rest follow the display order, not the order of the rows.
  EXPECT_THAT(ways(2), ElementsAre("甲", "乙", "丙", "丁"));
  EXPECT_EQ(text(title), "缺少金币?");
  EXPECT_TRUE(shows(more));
}

TEST_F(Gains, TipsCloseAtATapBesideThem) {
  enterPracticeWorld();
  PushUI(UI_ResourceTips(2, 330));
  pass(0.4f);
  tap(title);
  pass(0.4f);
  EXPECT_TRUE(isOpen("ResourceTips"));
  const auto tapBeside = [] { tapAt({1000, 100}); };
  // Closing takes longer than a tenth of a second, so the window is still found after the first
  // tap. A second tap during that time must not disturb the closing.
  tapBeside();
  pass(0.1f);
  EXPECT_TRUE(isOpen("ResourceTips"));
  tapBeside();
  pass(0.3f);
  EXPECT_FALSE(isOpen("ResourceTips"));
  EXPECT_EQ(text(title), "(not shown)");
}

TEST_F(Gains, TheHeroHuntsWhereHisLevelDoes) {
  writeTable("ziyuanhuoqu", "编号,资源类型,资源名称,功能名称,功能等级,显示顺序,功能类型\n1,2,金币,野外,1,1,3\n");
  enterPracticeWorld();
  const auto hunt = [this] {
    PushUI(UI_ResourceTips(2, 330));
    pass(0.4f);
    tap(way);
    EXPECT_FALSE(isOpen("ResourceTips"));
  };
  // True once the hero is on the map of a monster recommended for level 85 and within six steps of
  // its home.
  const auto isThere = [] {
    const Pieces monsters = Split(exp_table_index(85, 0)["推荐挂机点"], "|");
    constexpr int ground = 6;  // the distance that the hero moves while he fights
    return std::ranges::any_of(monsters, [](int id) {
      const Place home = placeOfMonster(id);
      return home.mapId == Map_GetNowMapData().MapID && steps(hero().logicPos, home.cell) <= ground;
    });
  };
  hunt();
  // The fight doesn't start with the tap but after he has arrived.
  EXPECT_FALSE(g_getPlayerFightStatu());
  pass(0.5f);
  EXPECT_TRUE(isThere());
  EXPECT_TRUE(g_getPlayerFightStatu());

  (*VIP_RightTimes)[VIP_RIGHT::VR_FLYING] = {3, 3};
  // Stops the fight and leads him away, so that the second hunt starts elsewhere. His flights are
  // used up by now, 3 of 3, so he has to walk: he isn't there after a tenth of a second but
  // arrives within thirty.
  setAutoFight(false);
  hero().runByAStar(17, 18);
  pass(10);
  hunt();
  pass(0.1f);
  EXPECT_FALSE(isThere());
  soon(30, [&] { return isThere() && g_getPlayerFightStatu(); });
  EXPECT_TRUE(isThere());
  EXPECT_TRUE(g_getPlayerFightStatu());
}

TEST_F(Gains, TextsOfTablesCallOnlyWhatIsPermitted) {
  enterPracticeWorld();
  runTextAction("g_FindNPCandOpenPanel(52101)");
  EXPECT_EQ(roadAhead()->npcId, 52101);
  // A permitted call to a feature that is still closed gives the player a message and doesn't
  // count as a problem.
  runTextAction("FunctionOpen.OpenPanelByFunctionId(94)");
  pass(0.1f);
  EXPECT_TRUE(reads("雷霆套装将在2转5级开启"));
  runTextAction("PushUI(UI_DailyMission())");
  EXPECT_TRUE(isOpen("DailyMission"));
  EXPECT_THAT(problems, testing::IsEmpty());
  // Each of these must be refused as a whole and reported once. The last one begins with a
  // permitted call, yet even that part may not run: the road still leads to 52101, not 52102.
  const char* const refused[] = {"",
                                 "g_LogOutGame()",
                                 "PushUI(UI_NoSuchScreen())",
                                 "g_FindNPCandOpenPanel",
                                 "g_FindNPCandOpenPanel(",
                                 "g_FindNPCandOpenPanel(52102",
                                 "g_FindNPCandOpenPanel(os.time())",
                                 "g_FindNPCandOpenPanel(52102) g_LogOutGame()"};
  for (const char* text : refused) runTextAction(text);
  EXPECT_EQ(roadAhead()->npcId, 52101);
  EXPECT_EQ(problems.size(), std::size(refused));
  problems.clear();
  pass(0.1f);
  EXPECT_TRUE(reads("该功能暂未开放"));
  runTextAction("PushUI(UI_shopMain(5))");
  EXPECT_TRUE(reads("积分商城"));
}

TEST_F(Gains, TextsOfTablesNameThePageThatTheyOpen) {
  write("tables/functionopen.csv", *readFile("tables/functionopen.csv") + "\n9001,试炼,1\n");
  enterPracticeWorld();
  using Choice = FunctionOpener::Choice;
  std::vector<std::pair<Choice, Choice>> opened;
  // Stands in for the feature's screen: it records the page and item it is given and returns an
  // empty node, so nothing opens. "9001,3" names page 3, while nil in "9001, nil, 701001" skips
  // the page and leaves just the item.
  const FunctionOpener opener{FunctionId{9001},
                              [&](Choice page, Choice item) { return opened.emplace_back(page, item), NodeRef(); }};
  for (const char* given : {"9001", "9001,3", "9001, nil, 701001"})
    runTextAction("FunctionOpen.OpenPanelByFunctionId(" + std::string(given) + ")");
  EXPECT_THAT(opened, testing::ElementsAre(std::pair(Choice(), Choice()), std::pair(Choice(3), Choice()),
                                           std::pair(Choice(), Choice(701001))));
}

TEST_F(Gains, AClosedWaySaysWhy) {
  write("tables/functionopen.csv",
        StringReplace(*readFile("tables/functionopen.csv"), "95,万魔殿,80,0,20", "95,万魔殿,80,0,9999"));
  enterPracticeWorld();
  for (const auto& [feature, words] :
       {std::pair{features::demonHall, "将在开服第9999天开启"}, {features::thunderSuit, "将在2转5级开启"}}) {
    G_OpenNodeByFunID(feature);
    pass(0.1f);
    EXPECT_TRUE(reads(words)) << feature;
  }
  // Counting the nodes of the message layer reveals any message, whatever its words.
  const std::size_t messages = G_MsgLayer().children().size();
  G_OpenNodeByFunID(features::snatching);  // is switched off
  EXPECT_EQ(G_MsgLayer().children().size(), messages);
}

constexpr int keeper = 52103;

// A page that hides the HUD, used to show that setting out for an NPC closes what is open; the
// slot is then empty.
class FullPage : public Page {
 public:
  FullPage() : Page("资源获取提示1") { hideHud(); }
};
Slot<FullPage> fullPage;

TEST_F(Gains, SomeFeaturesAreOfferedByAnNpcInTheCity) {
  enterPracticeWorld();
  PushUI(fullPage.open());
  G_OpenNodeByFunID(features::warehouse);
  EXPECT_EQ(roadAhead()->npcId, keeper);
  EXPECT_FALSE(roadAhead()->flight);
  EXPECT_FALSE(fullPage);

  hero().standAt({32, 60});  // the keeper is farther away than the place where heroes revive
  G_OpenNodeByFunID(features::warehouse);
  EXPECT_EQ(roadAhead()->flight->mapId, city);

  int talks = 0;
  // Adds 1 for each touch of the keeper and 0 for other NPCs, so the final 1 means that he was
  // addressed once and not repeatedly.
  const Listening listening = npcTouched.listen([&](const RoleRef<Role>& npc) { talks += npc->crettypeid == keeper; });
  // Puts the hero on another map first: the request must bring him back to the city and on to the
  // keeper without further taps.
  travel({.to = {field, {17, 20}}, .flight = Place{field, {17, 20}}});
  pass(0.5f);
  G_OpenNodeByFunID(features::warehouse);
  pass(5);
  EXPECT_EQ(Map_GetNowMapData().MapID, city);
  EXPECT_EQ(talks, 1);
}

TEST_F(Gains, NoNpcIsVisitedFromABesiegedCity) {
  write("tables/mapinfo.csv", StringReplace(*readFile("tables/mapinfo.csv"), ",1006,32,33", ",1004,32,33"));
  enterPracticeWorld();
  G_OpenNodeByFunID(features::warehouse);
  pass(0.1f);
  EXPECT_TRUE(reads("请至主城参加活动"));
  // Unlike in the test before, no journey may begin, so roadAhead() is empty.
  EXPECT_FALSE(roadAhead());
}

TEST_F(Gains, TheMallSellsWhatTheItemWindowShows) {
  constexpr int forGold = 702002, forIngots = 702003;
  // Links each item to its goods: 702002 is sold as 1001 for 200 gold, 702003 as 1004 for 20
  // ingots.
  write("tables/quickpurchase.csv", "编号,商品ID\n702002,1001\n702003,1004\n");
  write("tables/shopmall.csv",
        "编号,物品ID|nItemID,商品现价|nCurrCost,货币类型|btPriceType,职业限定\n"
        "1001,702002,200,1,3\n1004,702003,20,2,3\n");
  enterPracticeWorld();
  // The mall is asked for while the item's window is open, because that window determines what is
  // to be bought.
  const auto ask = [](int item) {
    PushUI(UI_BagItem_GainAll(item));
    G_OpenNodeByFunID(features::shoppingMall);
    pass(0.1f);
    CloseUI_BagItem_GainAll();
  };
  // With 5 of 5 the purchases are used up, and that is reported before any lack of money. With 4
  // one is left, and the price is what counts.
  ShopInfo->goodList[1001] = {.nClientAllTimes = 5, .nStock = 5};
  ask(forGold);
  EXPECT_TRUE(reads("提升VIP可增加购买次数或明天再试"));
  ShopInfo->goodList[1001].nStock = 4;
  hero().dwGold = 199;
  ask(forGold);
  EXPECT_TRUE(reads("金币不足，购买失败"));
  hero().dwZhuGold = 19;
  ask(forIngots);
  EXPECT_TRUE(reads("您的元宝不足，是否前往充值？"));
  CloseUI_CommonTipBox();
  EXPECT_FALSE(isOpen("QuickPurchase"));
  // Exactly the price is enough: 199 was refused, 200 opens the purchase.
  hero().dwGold = 200;
  ask(forGold);
  EXPECT_TRUE(isOpen("QuickPurchase"));
}

}  // namespace
