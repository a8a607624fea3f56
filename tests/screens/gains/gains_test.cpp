#include "screens/gains.h"

#include "base/fighting.h"
#include "base/function_gate.h"
#include "base/map.h"
#include "base/roles.h"
#include "base/tables.h"
#include "client.h"
#include "screens/text_actions.h"
#include "state/daily_times.h"
#include "state/travel.h"

namespace {

using testing::ElementsAre;

constexpr int city = 1006, field = 1005, title = 22431, way = 31545, wayName = 41091, more = 33374,
              mask = 99999;

struct Gains : Client {
  static HeroRecord& hero() { return *PlayerPool.getHero(); }

  std::vector<std::string> ways(int type) {
    PushUI(UI_ResourceTips(type, 330));
    pass(0.4f);
    std::vector<std::string> names;
    const Ref<List> list = findScreen("ResourceTips")->root()->find<List>(27132);
    for (int row = 0; row < list->count(); ++row) {
      list->toRow(row);
      pass(0.1f);
      names.push_back(list->at(row)->find<Label>(wayName)->text());
    }
    return names;
  }
};

TEST_F(Gains, TipsListWhatTheHeroCanDoNow) {
  write("tables/shenjituijian.csv",
        "编号,功能代号,功能名称,功能排序,完成后是否消失\n"
        "1,44,每日,3,1\n2,-1,挂机,2,0\n3,113,巅峰,1,0\n4,53,副本,1,0\n");
  enterPracticeWorld();
  EXPECT_THAT(ways(1), ElementsAre("副本", "挂机", "每日"));
  EXPECT_EQ(text(title), "缺少经验?");
  EXPECT_FALSE(shows(more));
  CloseUI_ResourceTips();
  FunctionOpen.setUses(44, {5, 5});
  FunctionOpen.setUses(53, {5, 5});
  EXPECT_THAT(ways(1), ElementsAre("副本", "挂机")) << "only some leave when they are done";
  EXPECT_FALSE(UI_ResourceTips(2, 330));
}

TEST_F(Gains, TipsOfOtherResourcesDependOnTheLevel) {
  write("tables/ziyuanhuoqu.csv",
        "编号,资源类型,资源名称,功能名称,功能等级,显示顺序,功能类型,功能挂接方法\n"
        "1,2,金币,乙,85,2,3,\n2,2,金币,甲,1,1,3,\n3,2,金币,戊,86,3,3,\n4,3,装备,己,1,1,3,\n"
        "5,2,金币,丙,1,3,3,\n6,2,金币,丁,1,4,3,\n");
  enterPracticeWorld();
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
  const auto tapBeside = [] {
    touchBegan({1000, 100});
    touchEnded({1000, 100});
  };
  tapBeside();
  pass(0.1f);
  EXPECT_TRUE(isOpen("ResourceTips"));
  tapBeside();
  pass(0.3f);
  EXPECT_FALSE(isOpen("ResourceTips"));
  EXPECT_EQ(text(title), "(not shown)");
}

TEST_F(Gains, TheHeroHuntsWhereHisLevelDoes) {
  write("tables/ziyuanhuoqu.csv",
        "编号,资源类型,资源名称,功能名称,功能等级,显示顺序,功能类型\n1,2,金币,野外,1,1,3\n");
  write("tables/exp.csv",
        "编号,等级|nLevel,职业,推荐挂机点,升级所需经验|i64NeedExp,境界|nRealmLevel,显示等级|DisplaynLevel\n"
        "84,84,0,1,,,\n85,85,0,2,,,\n385,85,1,1,,,\n");
  write("tables/monster.csv",
        "编号,MapID,PointX,PointY,法师寻路点X,法师寻路点Y\n1,1005,17,17,17,17\n2,1005,17,15,17,18\n");
  enterPracticeWorld();
  const auto hunt = [this] {
    PushUI(UI_ResourceTips(2, 330));
    pass(0.4f);
    tap(way);
    EXPECT_FALSE(isOpen("ResourceTips"));
  };
  hunt();
  EXPECT_FALSE(g_getPlayerFightStatu());
  pass(0.5f);
  EXPECT_EQ(Map_GetNowMapData().MapID, field);
  EXPECT_EQ(hero().logicPos, (MapCell{17, 15}));
  EXPECT_TRUE(g_getPlayerFightStatu());

  (*VIP_RightTimes)[VIP_RIGHT::VR_FLYING] = {3, 3};
  hero().standAt({17, 17});
  hunt();
  pass(0.1f);
  EXPECT_NE(hero().logicPos, (MapCell{17, 15}));
  pass(1);
  EXPECT_EQ(hero().logicPos, (MapCell{17, 15}));
  EXPECT_TRUE(g_getPlayerFightStatu());
}

TEST_F(Gains, TextsOfTablesCallOnlyWhatIsPermitted) {
  enterPracticeWorld();
  runTextAction("g_FindNPCandOpenPanel(52101)");
  EXPECT_EQ(roadAhead()->npcId, 52101);
  runTextAction("FunctionOpen.OpenPanelByFunctionId(113)");
  pass(0.1f);
  EXPECT_TRUE(reads("巅峰等级将在150级开启"));
  EXPECT_THAT(problems, testing::IsEmpty());
  const char* const refused[] = {"",
                                 "g_LogOutGame()",
                                 "g_FindNPCandOpenPanel",
                                 "g_FindNPCandOpenPanel(",
                                 "g_FindNPCandOpenPanel(52102",
                                 "g_FindNPCandOpenPanel(os.time())",
                                 "g_FindNPCandOpenPanel(52102) g_LogOutGame()"};
  for (const char* text : refused) runTextAction(text);
  EXPECT_EQ(roadAhead()->npcId, 52101);
  EXPECT_EQ(problems.size(), std::size(refused));
  problems.clear();
}

constexpr int warehouse = 74, keeper = 52103;

class FullPage : public Page {
 public:
  FullPage() : Page("资源获取提示1") { hideHud(); }
};
Slot<FullPage> fullPage;

TEST_F(Gains, SomeFeaturesAreOfferedByAnNpcInTheCity) {
  enterPracticeWorld();
  PushUI(fullPage.open());
  G_OpenNodeByFunID(warehouse);
  EXPECT_EQ(roadAhead()->npcId, keeper);
  EXPECT_FALSE(roadAhead()->flight);
  EXPECT_FALSE(fullPage);

  hero().standAt({32, 60});  // farther from him than the place of revival
  G_OpenNodeByFunID(warehouse);
  EXPECT_EQ(roadAhead()->flight->mapId, city);

  int talks = 0;
  const Listening listening =
      npcTouched.listen([&](const RoleRef<Role>& npc) { talks += npc->crettypeid == keeper; });
  travel({.to = {field, {17, 20}}, .flight = Place{field, {17, 20}}});
  pass(0.5f);
  G_OpenNodeByFunID(warehouse);
  pass(5);
  EXPECT_EQ(Map_GetNowMapData().MapID, city);
  EXPECT_EQ(talks, 1);
}

TEST_F(Gains, NoNpcIsVisitedFromABesiegedCity) {
  write("tables/mapinfo.csv",
        "MapID,MapName,传送点坐标X|dwTransmitx,传送点坐标Y|dwTransmity,ResurPointMapID,ResurPointX,ResurPointY,"
        "特殊地图标示|nSpecialMark,支持怒技|CanAnger,是否显示目标选择\n1006,皇城,32,33,1004,,,,,\n");
  enterPracticeWorld();
  G_OpenNodeByFunID(warehouse);
  pass(0.1f);
  EXPECT_TRUE(reads("请至主城参加活动"));
  EXPECT_FALSE(roadAhead());
}

}  // namespace
