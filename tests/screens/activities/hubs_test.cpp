/*
 * Tests the screens that gather the activities of one menu under tabs, from the dots and the order
 * of the tabs to claims, news and remaining times. A test usually writes the two activity tables,
 * enters the practice world, opens a hub and then plays the server: it sends lists, running
 * activities or details through the player and compares what the screen shows. The tables are
 * written before the world is entered. Requests, answers and redrawing take time, so the checks
 * come after pass, which lets the client run for some seconds.
 */
#include <cmath>

#include "base/hud_icons.h"
#include "base/request_end.h"
#include "base/requests.h"
#include "base/server_clock.h"
#include "base/text.h"
#include "client.h"
#include "engine/list.h"
#include "player.h"
#include "proto/activities.pb.h"
#include "screens/events.h"
#include "screens/hud.h"
#include "screens/items.h"
#include "screens/kit/activity_hub.h"
#include "screens/start.h"
#include "state/activity_types.h"
#include "state/items.h"
#include "world/roles.h"

namespace {

using testing::ElementsAre;

// Builds the server's answer for one activity, whose main id travels in the field subid. The masks
// have one bit per entry: with can 0b101 and had 0b001 the first entry has been claimed and the
// third still waits.
activities::ActivityDetail detail(int mainId, unsigned can, unsigned had = 0) {
  activities::ActivityDetail detail;
  detail.set_subid(mainId);
  detail.set_canawardbit(can);
  detail.set_awardedbit(had);
  return detail;
}

// The helpers stand for both sides: open and choose act as the player, answer acts as the server,
// and tabs reads back what the hub shows. All of them but play need a world that has been entered.
class Hubs : public Client {
 protected:
  // Takes rows of eight values in the order of the header, each ended by a line break. The table
  // of entries gets a header alone, so these activities offer nothing; tests that need entries
  // write both tables themselves.
  void play(const std::string& activities) {
    writeTable("huodongzhu", "主条目,活动名称,活动类型|ntype,nActivityType,关联组,主标签,组位置,排序条目|sortId\n" + activities);
    writeTable("huodongzi", "编号\n");
    enterPracticeWorld();
  }
  void open(ActivityMenu menu) {
    send_msg_28_17(menu);
    pass(0.3f);
  }
  // Sends a detail without waiting for a request, so a test can also change an activity whose tab
  // isn't the chosen one.
  void answer(const activities::ActivityDetail& detail) {
    player->reply(detail);
    pass(0.1f);
  }
  // Gives an empty reference when no hub is open. The callers below use the result unchecked, so
  // they need an open hub.
  static Ref<List> tabList() {
    for (SlotBase* screen : screens())
      if (*screen && screen->name().starts_with("Activity_"))
        if (const Ref<List> tabs = screen->root()->find<List>("tabs")) return tabs;  // the hub itself, and not one of its pages
    return {};
  }
  // The list may have no node for a tab that is out of view, and the names end at the first such
  // gap. Tests that compare all tabs therefore keep them few.
  static std::vector<std::string> tabs() {  // tabs with a dot are marked by a star
    std::vector<std::string> names;
    const Ref<List> list = tabList();
    for (int i = 0; i < list->count() && list->at(i); ++i)
      names.push_back(list->at(i)->find<Label>("tab name")->text() + (list->at(i)->find("dot")->visible() ? "*" : ""));
    return names;
  }
  void choose(int tab) {
    tabList()->at(tab)->find("tab")->tap();
    pass(0.1f);
  }
};

// Gold and ingots are fields of the hero and not items in the bag, so their two ids are answered
// separately.
int heldOf(int item) {
  const auto hero = PlayerPool.getHero();
  if (item == 701001) return static_cast<int>(hero->dwGold);
  return item == 701002 ? static_cast<int>(hero->dwZhuGold) : PackageInfo.getBagItemNumNotInBaiTan(item);
}

TEST_F(Hubs, ATabThatIsCutInHalfShowsThatMoreFollow) {
  enterPracticeWorld();
  open(ActivityMenu::Open);
  // The height of one tab is the average over the whole content. If the list shows 5.5 tabs, the
  // remainder is 0.5; anything from 0.3 to 0.7 passes, so the last visible tab is clearly cut.
  const float length = tabList()->content().size().height, tab = length / static_cast<float>(tabList()->count());
  // If all tabs fitted, none would be cut and the remainder below would mean nothing.
  ASSERT_GT(length, tabList()->size().height);
  EXPECT_NEAR(std::fmod(tabList()->size().height / tab, 1), 0.5, 0.2);
}

TEST_F(Hubs, AWishThatCameToNothingIsForgotten) {
  play("401,甲,4,57,0,0,0,1\n402,乙,4,63,0,0,0,2\n");
  enum End { fulfilled, refused, tooLate };
  for (const End end : {fulfilled, refused, tooLate}) {
    // The wish is for page type 63, which is the second activity. Without a wish the hub begins
    // with the first one, so the name on the page tells whether the wish was kept.
    g_OpenActivityPanel(ActivityMenu::Operate, 63);
    if (end == refused) {
      // Ends the request before its answer comes. The hub is then opened without a wish, and the
      // old one mustn't steer it.
      endRequests();
      send_msg_28_17(ActivityMenu::Operate);
    }
    if (end == tooLate) {
      advanceTimers(0.1f);  // time for the answer
      // The answer has had its time, but the player leaves before the hub is up. The hub must stay
      // closed, and the next opening must not remember the wish.
      turnElsewhere();
      pass(0.3f);
      EXPECT_FALSE(isOpen("Activity_Operate"));
      send_msg_28_17(ActivityMenu::Operate);
    }
    pass(0.3f);
    EXPECT_EQ(text("activity"), end == fulfilled ? "乙" : "甲") << end;
    // Each round has to start without a hub, or the next one would find the page of the last.
    findScreen("Activity_Operate")->close();
  }
}

TEST_F(Hubs, AWishIsForgottenWhenThePlayerTurnsToSomethingElse) {
  play("401,甲,4,57,0,0,0,1\n402,乙,4,63,0,0,0,2\n");
  PushUI(UI_Mine_Main());
  pass(0.5f);
  // The order matters: the first round drops a wish by closing the mine's window, and the second
  // opens the same hub without one. That it then shows the first activity proves that the wish
  // didn't survive.
  for (const bool wished : {true, false}) {
    wished ? void(g_OpenActivityPanel(ActivityMenu::Operate, 63)) : void(send_msg_28_17(ActivityMenu::Operate));
    advanceTimers(0.1f);  // time for the answer
    if (wished) tap(Tag("close"));
    pass(0.3f);
    EXPECT_EQ(isOpen("Activity_Operate"), !wished);
  }
  EXPECT_EQ(text("activity"), "甲");
}

TEST_F(Hubs, AskWhatHeCanHaveNowWithoutPesteringTheServer) {
  play("401,甲,4,57,0,0,0,1\n");
  open(ActivityMenu::Operate);
  int asked = 0;
  // From here on requests are counted and no details are sent back, so the numbers below are those
  // of the hub's own questions.
  player->on<activities::ActivityDetailRequest>([&](const auto&) { ++asked; });
  pass(10);
  EXPECT_EQ(asked, 0);
  // Any gain may make an entry claimable, so a change of the hero is what prompts the hub to ask.
  const auto earn = [] {
    ++PlayerPool.getHero()->dwGold;
    heroChanged();
    pass(1.1f);
  };
  earn();
  EXPECT_EQ(asked, 1) << "at once";
  // Six more gains take 6.6 seconds and bring one more request, not six.
  for (int monsters = 0; monsters < 6; ++monsters) earn();
  EXPECT_EQ(asked, 2);
  // Gains that fell into the pause after the second request still lead to a third, although
  // nothing new is earned now.
  pass(6);
  EXPECT_EQ(asked, 3) << "nothing is forgotten";
}

TEST_F(Hubs, ATabWhoseAnswerIsOutShowsThatItWaits) {
  play("401,甲,4,57,0,0,0,1\n402,乙,4,63,0,0,0,2\n");
  open(ActivityMenu::Operate);
  int asked = 0;
  std::function<void()> held;
  // The answer is put off and never given, which leaves the request open. The count rises once for
  // both taps on the tab and a second time for the button that asks again.
  player->on<activities::ActivityDetailRequest>([&](const auto&) { ++asked, held = player->later([] {}); });
  for (int taps = 0; taps < 2; ++taps) choose(1);
  // Counted from the first tap, the checks come after 0.4, 0.8 and 5.8 seconds: first an empty
  // page, then the note that it loads, and at last the note that the server is silent.
  pass(0.2f);
  EXPECT_FALSE(shows("activity")) << "that of the first one";
  EXPECT_FALSE(findScreen("RewardList")->root()->onScreen());
  EXPECT_FALSE(reads("正在加载")) << "it would only flash by on most lines";
  pass(0.4f);
  EXPECT_TRUE(reads("正在加载"));
  pass(5);
  EXPECT_TRUE(reads("服务器没有回应"));
  tap(Tag("again"));
  pass(0.1f);
  EXPECT_EQ(asked, 2);
  // The page must recover from the failure as soon as a detail arrives, and bring back the list
  // that was hidden meanwhile.
  answer(detail(402, 0));
  EXPECT_EQ(text("activity"), "乙");
  EXPECT_FALSE(reads("正在加载"));
  EXPECT_TRUE(findScreen("RewardList")->root()->onScreen());
}

// This screen shows an activity of a hub, and asks for the list of activities, too.
TEST_F(Hubs, AScreenThatAsksForTheListLeavesTheHubAlone) {
  play("6001,灵石矿洞,4,10,0,0,0,1\n");
  PushUI(UI_Mine_Main());
  pass(0.3f);
  // The list that the mine has asked for arrives as well, and it mustn't open the hub on its own.
  // The second half shows that the same list does open it when the player wants it.
  EXPECT_FALSE(isOpen("Activity_Operate"));
  findScreen("Mine_Main")->close();
  open(ActivityMenu::Operate);
  EXPECT_TRUE(isOpen("Activity_Operate"));
}

// Checks all shipped activities.
TEST_F(Hubs, WhatIsClaimedIsInTheBagAndClaimed) {
  enterPracticeWorld();
  int claimed = 0;
  for (const TableRow activity : mydb_huodongzhu_tbl) {
    const int mainId = activity.key();
    SCOPED_TRACE(mainId);
    send_msg_28_59(menuOf(mainId), mainId);
    pass(0.1f);
    const std::size_t offers = entriesOf(mainId).size();
    for (std::size_t i = 0; i < offers; ++i) {
      // The cell is computed from the detail of the moment and computed again after the claim,
      // because it is a copy. Both are taken at the same index, so a claim mustn't change the
      // order of the entries.
      const ActivityCellRecord before = g_OprateCellData(*ActivityInfo->detail(mainId))[i];
      if (!before.can || before.get) continue;
      // The first reward stands for the whole entry: 701001:5|702002:1 would be checked by the
      // amount of 701001 alone.
      const Cell reward = before.row()[g_GetActivtySearchTitle()];
      const int item = Split(Split(reward, "|")[0], ":")[0], held = heldOf(item);
      claim(before);
      pass(0.1f);
      const ActivityCellRecord after = g_OprateCellData(*ActivityInfo->detail(mainId))[i];
      EXPECT_EQ(after.nAwardedTime, before.nAwardedTime + 1) << before.id;
      // An entry that can be had several times may stay open after one claim, so it has to be
      // marked as claimed only where the limit is 1.
      EXPECT_TRUE(after.get || before.row()["次数限制|limitNum"] != 1) << before.id;
      const int type = pageTypeOf(mainId);
      // A claim of these two types must leave the held amount as it is. The comparison below
      // checks this too, instead of leaving them out.
      const bool onlyRaisesAShare = type == PageType::ingotRebate || type == PageType::goldRebate;
      EXPECT_EQ(heldOf(item) > held, !onlyRaisesAShare) << before.id;
      ++claimed;
      // One claim for each activity is enough, and it keeps the later entries from being judged
      // after the first has changed the state.
      break;
    }
  }
  // Guards against a run in which hardly anything could be claimed and the checks above were
  // skipped.
  EXPECT_GT(claimed, 40);
}

TEST_F(Hubs, ATapClaimsAndTheRowSaysSo) {
  enterPracticeWorld();
  g_changeBaseIconOrActivity(false);
  pass(1);
  tap(HudIcon::festivities);  // the icon in the top bar
  pass(0.3f);
  ASSERT_TRUE(isOpen("Activity_Operate2"));
  // The row is found once and asked again after the tap, so the claim has to show on this very
  // node.
  const NodeRef row = findScreen("RewardList")->root()->find<List>("rows")->at(0);
  ASSERT_TRUE(row->find("claim")->visible());
  EXPECT_FALSE(row->find("stamp")->visible());
  row->find("claim")->tap();
  pass(0.2f);
  EXPECT_FALSE(row->find("claim")->visible());
  EXPECT_TRUE(row->find("stamp")->visible());
  EXPECT_TRUE(reads("已领取"));

  findScreen("Activity_Operate2")->close();
  constexpr int days = 7;
  // Moves the server's clock by 7 times 86400 seconds, which is 604800. The short wait afterwards
  // lets the client notice it before the hub is opened again.
  server.set(server.time() + days * 86400);
  pass(1.2f);
  open(ActivityMenu::Operate2);
  EXPECT_TRUE(shows("claim")) << "after its last day it begins anew";
  EXPECT_FALSE(reads("已领取"));
}

TEST_F(Hubs, GroupsHaveOneTabAndEachTabItsOwnDot) {
  // Activities 9 and 10 share group 19, whose main tab is 10. The tab therefore bears the name of
  // 10 and stands at its place, 20, while the 99 of activity 9 has no effect.
  play(
      "7,集字,7,64,0,0,0,30\n"
      "8,登录,7,64,0,0,0,10\n"
      "9,副本一,7,122,19,10,2,99\n"
      "10,副本二,7,122,19,10,1,20\n"
      "11,特卖,7,65,0,0,0,40\n");
  open(ActivityMenu::Merge);
  EXPECT_THAT(tabs(), ElementsAre("登录", "副本二", "集字", "特卖"));
  EXPECT_EQ(text("activity"), "登录");

  // Of the mask 0b101 the bit 0b001 has been claimed, which leaves 0b100 and so a dot. The page
  // must stay with the first tab, although this answer would fit it.
  answer(detail(7, 0b101, 0b001));  // another activity with the same type of page as the first tab
  answer(detail(9, 0b1));
  answer(detail(11, 0b1));  // a shop never gets a dot because something can be bought
  EXPECT_THAT(tabs(), ElementsAre("登录", "副本二*", "集字*", "特卖"));
  EXPECT_EQ(text("activity"), "登录");

  // Everything that can be had has now been claimed, so the dot goes. It had come from activity 9
  // and stood on the tab of 10.
  answer(detail(9, 0b1, 0b1));
  EXPECT_THAT(tabs(), ElementsAre("登录", "副本二", "集字*", "特卖"));
  choose(2);
  EXPECT_EQ(text("activity"), "集字");
}

TEST_F(Hubs, ASignInHasNoGroups) {
  // Activity 8 belongs to a group, which gives it no tab in this hub. StartsWith lets a star after
  // the name pass, since dots don't matter here.
  play("7,每日签到,15,161,0,0,0,10\n8,连续签到,15,162,7,8,1,20\n9,积分商城,15,163,0,0,0,30\n");
  open(ActivityMenu::KingSign);
  EXPECT_THAT(tabs(), ElementsAre(testing::StartsWith("每日签到"), testing::StartsWith("积分商城")));
}

TEST_F(Hubs, NewsOfAnActivityShineUntilTheyHaveBeenRead) {
  writeTable("huodongzhu",
             "主条目,活动名称,活动类型|ntype,nActivityType,排序条目|sortId,活动更新版本,更新内容\n"
             "7,登录,7,64,10,2,\n"
             "8,集字,7,72,20,2,多了一个字\n"
             "9,折扣,7,65,30,1,\n"
             "10,集字二,7,72,40,2,\n");
  writeTable("huodongzi", "编号\n");
  enterPracticeWorld();
  // Writes one sign for each tab: a minus without a badge, a plus for a badge without a glow and a
  // star for one that glows.
  const auto news = [] {
    std::string found;
    for (int tab = 0; tab < 4; ++tab) {
      const NodeRef badge = tabList()->at(tab)->find("news");
      found += !badge->visible() ? '-' : badge->childNamed("glow 45122") ? '*' : '+';
    }
    return found;
  };
  open(ActivityMenu::Merge);
  EXPECT_EQ(news(), "+*-*") << "what he comes to first he sees anyway";
  // The second and the fourth activity have the same type, 72, so reading the news of one dims
  // both. The third is at version 1 and has no badge at all.
  tap(*tabList()->at(1)->find("news"));
  pass(0.3f);
  EXPECT_TRUE(reads("多了一个字"));
  EXPECT_EQ(text("activity"), "集字") << "the tab beneath it was tapped as well";
  EXPECT_EQ(news(), "++-+") << "both are of one kind";
  findScreen("Activity_Merge")->close();
  // What has been read must be remembered beyond the session, so the player logs out and in before
  // the signs are compared again.
  g_LogOutGame();
  enterPracticeWorld();
  open(ActivityMenu::Merge);
  EXPECT_EQ(news(), "++-+");
}

// In the hub of the server's first days, the masks and the offers are ordered by sub ids. The second activity of a group is its
// shop, and the days of the carnival share a tab.
TEST_F(Hubs, TheFirstDaysHaveRulesOfTheirOwn) {
  // The entry with the smaller number has the larger sub id, so an order by number and one by sub
  // id give different results.
  writeTable("huodongzi", "编号,主条目|mainId,子条目|subId,奖励物品|awardItem\n71,7,3,701001:1\n72,7,1,701001:1\n");
  writeTable("huodongzhu",
             "主条目,活动名称,活动类型|ntype,nActivityType,关联组,主标签,组位置,排序条目|sortId,"
             "排行榜结算类型|RankkprizeType\n"
             "7,充值榜,1,12,0,0,0,10,15\n8,狂欢一,1,14,0,0,0,20,\n9,狂欢二,1,14,0,0,0,30,\n"
             "10,光翼,1,20,1,10,1,40,\n11,光翼商店,1,21,1,10,2,50,\n13,七日抢购,1,4,0,0,0,60,\n"
             "14,累计充值,1,5,0,0,0,70,\n");
  enterPracticeWorld();
  open(ActivityMenu::Open);
  // The two days of the carnival share the tab of the later one, the shop 11 hides behind its
  // group, and activity 14 gets no tab.
  EXPECT_THAT(tabs(), ElementsAre("充值榜*", "狂欢二", "光翼", "七日抢购*"));
  // A dot for the first day has to appear on the shared tab. The shop's answer brings none, and
  // that of 13 even removes the dot which stood there until the player looked.
  answer(detail(8, 0b1));
  answer(detail(11, 0b1));
  answer(detail(13, 0b1));
  EXPECT_THAT(tabs(), ElementsAre("充值榜*", "狂欢二*", "光翼", "七日抢购"));

  // The bit 0b100 stands for sub id 3, which is entry 71. Sorted by sub id that entry is the
  // second cell, so the first one must stay closed.
  activities::ActivityDetail recharge = detail(7, 0b100);
  recharge.set_dayyb(300);
  recharge.set_rankvalue(5000);
  answer(recharge);
  const std::vector<ActivityCellRecord> cells = g_OprateCellData(*ActivityInfo->detail(7));
  EXPECT_THAT((std::vector{cells[0].id, cells[1].id}), ElementsAre(72, 71));
  EXPECT_FALSE(cells[0].can);
  EXPECT_TRUE(cells[1].can);
  EXPECT_EQ(g_Activity_RankValue(), std::pair(std::int64_t{5000}, std::int64_t{300}));

  findScreen("Activity_Main")->close();
  open(ActivityMenu::Open);
  EXPECT_THAT(tabs(), ElementsAre("充值榜*", "狂欢二", "光翼", "七日抢购"));

  // Activity 7 has nothing left to claim. Activity 14 has, but a dot on the icon would lead the
  // player to a hub where no tab shows it.
  answer(detail(7, 0b100, 0b100));
  answer(detail(14, 0b1));
  EXPECT_FALSE(ActivityInfo->hasDot(ActivityMenu::Open)) << "no tab leads to what is left";
}

// A dot on the icon leads to a dot inside. Goods that can be bought are no reason for a dot. The purchases of the first week only
// have one until the player has seen them.
TEST_F(Hubs, WhatIsSoldKeepsNoIconAlight) {
  play("13,七日抢购,1,4,0,0,0,60\n14,超值礼包,24,96,0,0,0,70\n");
  const auto tellAll = [] {
    activities::RunningActivities all;
    for (const int mainId : {13, 14}) {
      activities::ActivityRow& row = *all.add_rows();
      row.set_subid(mainId);
      row.set_isopen(true);
      // Both goods get the server's dot. The first week's purchases pass it on to the icon until
      // they have been seen, the gift pack ignores it.
      row.set_hasdot(true);  // the player can afford it
    }
    player->reply(all);
    pass(0.1f);
  };
  tellAll();
  EXPECT_TRUE(ActivityInfo->hasDot(ActivityMenu::Open));
  EXPECT_FALSE(ActivityInfo->hasDot(ActivityMenu::GiftPack));
  open(ActivityMenu::Open);
  EXPECT_THAT(tabs(), ElementsAre("七日抢购"));
  findScreen("Activity_Main")->close();
  tellAll();  // like on every new day
  EXPECT_FALSE(ActivityInfo->hasDot(ActivityMenu::Open));
}

TEST_F(Hubs, AShopCallsThePlayerUntilHeHasLooked) {
  play("13,特惠商店,11,58,0,0,0,60\n");
  activities::RunningActivities all;
  activities::ActivityRow& row = *all.add_rows();
  row.set_subid(13);
  row.set_isopen(true);
  row.set_hasdot(true);
  player->reply(all);
  pass(0.1f);
  EXPECT_TRUE(ActivityInfo->hasDot(13));
  // Looking at the shop is what puts out the dot. The same message with its dot is sent before and
  // after this, so the difference comes from the visit alone.
  send_msg_28_59(menuOf(13), 13);
  activities::ActivityDetail goods;
  goods.set_subid(13);
  player->reply(goods);
  pass(0.1f);
  EXPECT_FALSE(ActivityInfo->hasDot(13));
  player->reply(all);  // like after a payment
  pass(0.1f);
  EXPECT_FALSE(ActivityInfo->hasDot(13));
}

TEST_F(Hubs, OffersOfTheFirstDaysStandInTheOrderOfTheirNumbers) {
  writeTable("huodongzhu", "主条目,活动名称,活动类型|ntype,nActivityType,关联组,排序条目|sortId\n7,等级榜,1,6,0,10\n");
  // The entry with sub id 1 comes second in the table but must fill the first row. The level in
  // the hint is its 80 and not the 60 of the other entry.
  writeTable("huodongzi", "编号,主条目|mainId,子条目|subId,文字1|text1,关键字3|key3\n71,7,2,榜眼,60\n72,7,1,状元,80\n");
  enterPracticeWorld();
  open(ActivityMenu::Open);
  EXPECT_TRUE(reads("状元", *findScreen("OpeningRank")->root()->find<List>("rows")->at(0)));
  EXPECT_TRUE(reads("等级达到80可入榜。"));
}

TEST_F(Hubs, TheTabThatIsAskedForIsInView) {
  enterPracticeWorld();
  constexpr int spendWheel = 211;  // a tab at the end of the list
  ASSERT_TRUE(g_OpenActivityPanel(ActivityMenu::Operate2, spendWheel));
  pass(0.3f);
  ASSERT_TRUE(isOpen("ConsumeRotary"));
  // A tab out of view may have no node, so finding the name shows that the list has been scrolled
  // to it.
  const Ref<List> list = tabList();
  bool seen = false;
  for (int i = 0; i < list->count(); ++i)
    if (const NodeRef tab = list->at(i)) seen |= tab->find<Label>("tab name")->text() == "消费转转乐";
  EXPECT_TRUE(seen);

  PushUI(UI_BagItem_GainAll(701002));
  ASSERT_TRUE(g_OpenActivityPanel(ActivityMenu::Operate2, PageType::rechargeGoals));
  pass(0.3f);
  EXPECT_FALSE(isOpen("BagItem_GainAll")) << "it would cover what he has asked for";
}

// The tab of the carnival belongs to its latest day.
TEST_F(Hubs, ANewDayLeavesTheChosenTabAlive) {
  writeTable("huodongzhu",
             "主条目,活动名称,活动类型|ntype,nActivityType,关联组,排序条目|sortId\n"
             "160,首日,1,14,0,10\n161,次日,1,14,0,10\n162,三日,1,14,0,10\n");
  writeTable("huodongzi", "编号,主条目|mainId,子条目|subId,关键字3|key3\n1,160,1,1\n2,161,1,2\n3,162,1,3\n");
  enterPracticeWorld();
  open(ActivityMenu::Open);
  // Tells the hub that the days from 160 up to the given one are open, as a list that the server
  // sends by itself.
  const auto begun = [](int last) {
    activities::ActivityList list;
    list.set_menu(static_cast<int>(ActivityMenu::Open));
    for (int mainId = 160; mainId <= last; ++mainId) {
      auto& row = *list.add_rows();
      row.set_subid(mainId);
      row.set_isopen(true);
    }
    player->reply(list);
    pass(0.2f);
  };
  begun(161);
  choose(0);
  pass(0.2f);
  // The tab passes from the second day to the third while it is chosen. The days on its page must
  // still react to taps, which the loop tries with the newest and the oldest.
  begun(162);
  for (const auto& [day, name] : {std::pair(3, "三日"), {1, "首日"}}) {
    tap(nth("day", day));
    pass(0.2f);
    EXPECT_EQ(text("activity"), name);
  }

  // The player gains something while the answer is on its way, so the hub asks again.
  std::vector<Timer> answers;
  // Answers come 1.5 seconds late. The main id is copied into the timer, because the request
  // belongs to the handler's call, and the timers are kept outside of it.
  player->on<activities::ActivityDetailRequest>([&](const auto& request) {
    answers.push_back(after(1.5, [mainId = request.mainid()] { player->reply(detail(mainId, 0)); }));
  });
  tap(nth("day", 2));
  ++PlayerPool.getHero()->dwGold;
  pass(4);
  EXPECT_EQ(text("activity"), "次日");
}

// In a group, boxes for sale are on the same page as boxes that are given away.
TEST_F(Hubs, BoxesForSaleHaveATabWhereTheyStandAlone) {
  // The first box has no group and gets a tab. The one in group 21 leaves the tab to the boxes
  // that are given away, and the one in group 27 gets none.
  play("7,苍穹宝箱,5,78,0,0,0,10\n8,雷霆宝箱,5,78,21,9,1,20\n9,赠送宝箱,5,133,21,9,2,30\n10,星辰宝箱,5,78,27,10,1,40\n");
  open(ActivityMenu::Operate2);
  EXPECT_THAT(tabs(), ElementsAre("苍穹宝箱", "赠送宝箱"));
  EXPECT_TRUE(isOpen("TreasureBoxes"));
}

TEST_F(Hubs, WhatIsOverGivesWayToWhatStillRuns) {
  play("7,登录,7,64,0,0,0,10\n8,充值,7,56,0,0,0,20\n");
  open(ActivityMenu::Merge);
  EXPECT_EQ(text("activity"), "登录");
  activities::RunningActivities still;
  // A message about running activities replaces the earlier ones, so leaving out activity 7 ends
  // it. An empty message ends them all.
  still.add_rows()->set_subid(8);
  still.mutable_rows(0)->set_isopen(true);
  player->reply(still);
  pass(0.2f);
  EXPECT_EQ(text("activity"), "充值");
  player->reply(activities::RunningActivities());
  pass(0.2f);
  EXPECT_FALSE(shows("activity"));
  EXPECT_TRUE(reads("暂无活动"));
  player->reply(still);
  pass(0.2f);
  EXPECT_EQ(text("activity"), "充值") << "it begins anew";
}

TEST_F(Hubs, AGroupOffersOnlyWhatStillRuns) {
  writeTable("huodongzhu",
             "主条目,活动名称,活动类型|ntype,nActivityType,关联组,主标签,组位置,排序条目|sortId\n"
             "1,春节,5,70,15,1,1,10\n2,春节首充,5,75,15,1,2,20\n3,元宵,5,70,15,3,1,10\n");
  writeTable("huodongzi", "编号,主条目|mainId,子条目|subId,文字1|text1\n11,1,1,旧礼\n12,2,1,旧首充\n13,3,1,新礼\n");
  enterPracticeWorld();
  const auto run = [](std::initializer_list<int> running) {
    activities::RunningActivities all;
    for (const int mainId : running) {
      auto& row = *all.add_rows();
      row.set_subid(mainId);
      row.set_isopen(true);
    }
    player->reply(all);
    pass(0.3f);
  };
  const auto offers = [] { return std::vector{reads("旧礼"), reads("旧首充"), reads("新礼")}; };
  // The list keeps naming activities 1 and 2, whatever runs. The page therefore has to drop an
  // offer because of the message about running activities.
  player->on<activities::ActivityListRequest>([](const auto& request) {
    activities::ActivityList list;
    list.set_menu(request.menu());
    for (const int mainId : {1, 2}) {
      auto& row = *list.add_rows();
      row.set_subid(mainId);
      row.set_isopen(true);
    }
    player->reply(list);
  });
  open(ActivityMenu::Operate2);
  EXPECT_THAT(offers(), ElementsAre(true, true, false));
  // The tab belongs to activity 1, which is over now. Its group must stay reachable through
  // activity 2 and show the offer of that one alone.
  run({2});
  send_msg_28_59(ActivityMenu::Operate2, 2);
  pass(0.3f);
  EXPECT_THAT(offers(), ElementsAre(false, true, false)) << "one of them has been cut short";
  run({3});
  EXPECT_THAT(offers(), ElementsAre(false, false, true)) << "the next edition has begun";
}

// The draw has a screen of its own, but its prices are in the entries of its activity.
TEST_F(Hubs, TheNextEditionOfADrawIsOpenedAnew) {
  // Both editions share the end of their rows, so they differ in id and name, and in the price
  // that their entries give.
  const std::string row =
      "," + std::to_string(static_cast<int>(ActivityMenu::Corona)) + "," + std::to_string(PageType::fortuneWheel) + ",0,0,0,1\n";
  writeTable("huodongzhu",
             "主条目,活动名称,活动类型|ntype,nActivityType,关联组,主标签,组位置,排序条目|sortId\n"
             "1,春节" +
                 row + "2,元宵" + row);
  writeTable("huodongzi", "编号,主条目|mainId,子条目|subId,关键字2|key2\n11,1,1,50\n12,2,1,80\n");
  enterPracticeWorld();
  const auto run = [](int running) {
    activities::RunningActivities all;
    all.add_rows()->set_subid(running);
    all.mutable_rows(0)->set_isopen(running > 0);
    player->reply(all);
    pass(0.3f);
  };
  // The list is made from what runs at the moment of the request, so it agrees with the last call
  // of run.
  player->on<activities::ActivityListRequest>([](const auto&) {
    activities::ActivityList list;
    list.set_menu(static_cast<int>(ActivityMenu::Corona));
    for (const auto& [mainId, activity] : ActivityInfo->running) {
      auto& row = *list.add_rows();
      row.set_subid(mainId);
      row.set_isopen(activity.isopen);
    }
    player->reply(list);
  });
  run(1);
  open(ActivityMenu::Corona);
  EXPECT_TRUE(reads("消耗50元宝"));
  player->reply(activities::RunningActivities());
  pass(0.3f);
  EXPECT_TRUE(isOpen("Activity_Corona")) << "he may look at what he has won";
  int asked = 0;
  // The handler is set after the first opening, so the count covers what the open screen asks when
  // its activity begins anew.
  player->on<activities::ActivityDetailRequest>([&](const auto& request) {
    ++asked;
    player->reply(detail(request.mainid(), 0));
  });
  run(1);
  EXPECT_EQ(asked, 1) << "the same one begins anew";
  // Another edition has other prices, so the open screen must close instead of going on with 50
  // ingots. Opened again, it reads 80.
  run(2);
  EXPECT_FALSE(isOpen("Activity_Corona"));
  open(ActivityMenu::Corona);
  EXPECT_TRUE(reads("消耗80元宝"));
}

TEST_F(Hubs, RewardsOfEachDayCanBeHadFromMidnightOn) {
  play("7,登录,7,64,0,0,0,10\n");
  open(ActivityMenu::Merge);
  int asked = 0;
  player->on<activities::ActivityDetailRequest>([&](const auto&) { ++asked; });
  pass(3);
  EXPECT_EQ(asked, 0);
  // Sets the clock to one second before midnight. At ten o'clock, 36000 seconds of the day have
  // passed, so 86400 - 36000 - 1 = 50399 are added. The wait then crosses midnight and leaves
  // three seconds for the request.
  server.set(server.clock() + 24 * 60 * 60 - server.ofDay() - 1);
  pass(4);
  EXPECT_EQ(asked, 1);
}

TEST_F(Hubs, SuperRebatesRunSideBySideWithTabsOfTheirOwn) {
  writeTable("huodongzhu",
             "主条目,活动名称,活动类型|ntype,nActivityType,关联组,排序条目|sortId\n"
             "7,一期,5,209,0,10\n8,二期,5,209,0,20\n9,三期,5,209,0,30\n");
  writeTable("huodongzi",
             "编号,主条目|mainId,子条目|subId,文字1|text1,文字2|text2,关键字1|key1,关键字2|key2,关键字3|key3\n"
             "71,7,1,新手,1,100,702002,5\n"
             "81,8,1,豪华,1,100,702002,5\n82,8,2,至尊,2,200,702002,5\n83,8,3,王者,3,300,702002,5\n");
  enterPracticeWorld();
  open(ActivityMenu::Operate2);
  constexpr int none = 2;  // the third activity has no entries
  // Passing through the activity without entries and coming back shows that a page keeps nothing
  // of the one before it.
  for (const int tab : {1, none, 0, 1}) {
    choose(tab);
    pass(0.2f);
    EXPECT_EQ(reads("新手"), tab == 0);
    EXPECT_EQ(reads("王者"), tab == 1);
    if (tab != 1) continue;
    // This entry has 300 as its first key, which must replace the 100 of the entry shown before.
    tap("王者");
    EXPECT_TRUE(reads("每累计充值300元宝"));
    EXPECT_TRUE(findScreen("LimitRebate")->root()->find<List>("rows")->at(0)->find("slot1")->visible()) << "its reward";
  }
}

// The activities of a group answer one after the other, and each adds tabs.
TEST_F(Hubs, APageGetsTheTabsOfItsWholeGroup) {
  writeTable("huodongzhu",
             "主条目,活动名称,活动类型|ntype,nActivityType,关联组,主标签\n"
             "7,一期,5,209,4,7\n8,二期,5,209,4,7\n9,特权,5,147,5,9\n10,特权,5,147,5,9\n");
  writeTable("huodongzi",
             "编号,主条目|mainId,子条目|subId,文字1|text1,文字2|text2,关键字1|key1,类型数字|Digital\n"
             "71,7,1,新手,1,100,0\n81,8,1,豪华,2,100,0\n"
             "91,9,1,新手,0,100,1\n101,10,1,豪华,0,100,2\n");
  enterPracticeWorld();
  open(ActivityMenu::Operate2);
  // On both tabs the first name comes from one activity of the group and the second from the
  // other, so the page has to wait for both answers and join them.
  for (const int tab : {0, 1}) {
    choose(tab);
    pass(0.2f);
    EXPECT_TRUE(reads("新手")) << tab;
    tap("豪华");
    EXPECT_TRUE(reads("100")) << tab;
  }
}

// The same page serves both activities.
TEST_F(Hubs, EachTabBeginsAtItsStart) {
  writeTable("huodongzhu",
             "主条目,活动名称,活动类型|ntype,nActivityType,关联组,排序条目|sortId\n7,充值,7,69,0,10\n8,登录,"
             "7,64,0,20\n");
  std::string offers = "编号,主条目|mainId,子条目|subId\n";
  // Entries 70 to 79 go to activity 7 and 80 to 89 to activity 8. Ten rows make a list that can be
  // scrolled away from its start.
  for (int id = 70; id < 90; ++id) offers += std::to_string(id) + "," + (id < 80 ? "7" : "8") + ",1\n";
  writeTable("huodongzi", offers);
  enterPracticeWorld();
  open(ActivityMenu::Merge);
  const auto rows = [] { return findScreen("RewardList")->root()->find<List>("rows"); };
  // The two ways to refill the page are told apart here: a new answer for the same activity keeps
  // the position, and another tab resets it.
  rows()->toEnd();
  answer(detail(7, 0b1));
  EXPECT_FALSE(rows()->atStart()) << "the player has claimed something, and keeps his place";
  choose(1);
  pass(0.2f);
  EXPECT_EQ(text("activity"), "登录");
  EXPECT_TRUE(rows()->atStart());
}

TEST_F(Hubs, EachPageHasAHeadingOfItsOwn) {
  writeTable("huodongzhu",
             "主条目,活动名称,活动类型|ntype,nActivityType,关联组,排序条目|sortId,活动内容描述|text1,"
             "资源图片|strTitlePath\n"
             "7,连充,6,117,0,10,好礼,a\n8,特惠,14,147,0,10,好礼,b\n9,月充,16,176,0,10,好礼,c\n10,登录,7,64,0,"
             "10,好礼,d\n");
  writeTable("huodongzi", "编号\n");
  enterPracticeWorld();
  // An empty time means that the hub shows no remaining time at all. The banner joins the
  // picture's name from the table with a folder that depends on the hub.
  const struct {
    ActivityMenu menu;
    const char *time, *words, *banner;
  } cases[] = {{ActivityMenu::KELOWelfare, "", "活动说明：好礼", "jingcaihuodong2/c.jpg"},
               {ActivityMenu::Perfect, "剩余时间：", "活动介绍：好礼", "juemiaohuodong/a.jpg"},
               {ActivityMenu::VipFeedback, "活动倒计时：", "活动介绍：好礼", "jingcaihuodong2/b.jpg"},
               {ActivityMenu::Merge, "剩余时间：", "活动介绍：好礼", "jingcaihuodong2/d.jpg"}};
  for (const auto& one : cases) {
    SCOPED_TRACE(one.banner);
    open(one.menu);
    EXPECT_TRUE(reads(one.words));
    EXPECT_TRUE(*one.time ? text("time left").starts_with(one.time) : !shows("time left"));
    EXPECT_THAT(dynamic_cast<Image&>(*shown("banner")).path(), testing::EndsWith(one.banner));
  }
}

TEST_F(Hubs, ATreasureBoxForSaleHasATabUnlessItsGroupHasOne) {
  play("7,独箱,5,78,0,0,0,10\n8,宝箱,5,78,21,9,1,20\n9,赠箱,5,133,21,9,2,30\n");
  open(ActivityMenu::Operate2);
  EXPECT_THAT(tabs(), ElementsAre(testing::StartsWith("独箱"), testing::StartsWith("赠箱")));
}

// The tab belongs to the boxes that are given away, the remaining time to those for sale.
TEST_F(Hubs, AGroupTellsTheTimeOfTheActivityThatItSpeaksOf) {
  writeTable("huodongzhu",
             "主条目,活动名称,活动类型|ntype,nActivityType,关联组,主标签,组位置,排序条目|sortId,活动内容描述|text1\n"
             "7,宝箱,5,78,21,8,1,10,出售宝箱\n8,宝箱,5,133,21,8,2,20,赠送宝箱\n");
  writeTable("huodongzi", "编号,主条目|mainId,子条目|subId,奖励物品|awardItem\n71,7,1,702002:1\n81,8,1,702002:1\n");
  enterPracticeWorld();
  open(ActivityMenu::Operate2);
  constexpr int hour = 60 * 60;
  for (const auto& [mainId, days] : {std::pair(7, 3), {8, 5}}) {
    activities::ActivityDetail told = detail(mainId, 0);
    // The start lies an hour ahead, so 3 days and 1 hour remain. Without that hour the first
    // second would turn the 3 days into 2. The boxes for free answer last, and their 5 days
    // mustn't show.
    told.set_begintime(server.time() + hour);
    told.set_duretime(days);
    answer(told);
  }
  EXPECT_TRUE(reads("活动介绍：出售宝箱"));
  EXPECT_THAT(text("time left"), testing::StartsWith("剩余时间：3天"));
  // The label is renewed while time passes, and this must not switch it to the other activity.
  pass(2);
  EXPECT_THAT(text("time left"), testing::StartsWith("剩余时间：3天"));
}

TEST_F(Hubs, OpeningOneClosesTheOthers) {
  enterPracticeWorld();
  open(ActivityMenu::Operate);
  open(ActivityMenu::Operate2);
  EXPECT_FALSE(isOpen("Activity_Operate"));
  EXPECT_TRUE(isOpen("Activity_Operate2"));
  // The page is a screen of its own that both hubs use. It must survive the change from one hub to
  // the other, and go when the last hub closes.
  EXPECT_TRUE(isOpen("RewardList"));
  findScreen("Activity_Operate2")->close();
  EXPECT_FALSE(isOpen("RewardList"));
}

}  // namespace
