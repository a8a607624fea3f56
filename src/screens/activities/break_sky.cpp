// Break-sky: stages with one boss each, which the hero enters with tickets.
#include "state/break_sky.h"

#include "base/screen.h"
#include "screens/dialogs.h"
#include "screens/kit/activity_hub.h"
#include "screens/kit/activity_rows.h"
#include "screens/kit/item_icon.h"
#include "screens/kit/monster_model.h"
#include "screens/kit/word_art.h"
#include "state/items.h"
#include "world/roles.h"

namespace {

// One stage in the list. The row of the activity names the stage, and the stage table supplies the
// boss, the ticket item and the limits. The button enters the stage or sells a ticket, depending
// on the tickets held.
class StageCard : public Row<ActivityCellRecord> {
 public:
  StageCard() : Row("精彩活动27.5") {
    onTap("act", [this] {
      if (hasTickets()) send_msg_2_139(stageId());
      else buyTicket();
    });
  }

  void draw(const ActivityCellRecord&) override {
    const TableRow stage = mydb_chuangtianguan_tbl[stageId()];
    const TableRow boss = bossOfBreakSky(stage);
    writeDrawn(*this, "title", boss["BOSS名称|BossName"], {"boos/" + stage["文字ID"]});
    showModel(*widget("model"), "Role_Action/" + stage["模型ID"] + "/stand/A4", bossFigure(boss),
              stageId() == breakSkyForBadges ? 1.7f : 1, 0.4f);
    // Once the attempts are used up, the card shows the second list of rewards instead of the
    // first, and no chance.
    const bool usedUp = g_GetCTGBossFBTimes(stageId()) >= stage["限制次数"];
    const std::vector<Reward> rewards = readRewards(stage[usedUp ? "展示道具2" : "展示道具"], ":");
    g_InitItemCell(*this, {.slots = {Tag("reward1"), Tag("reward2")}, .scale = 0.7f}, rewards);
    // Must follow the filling of the cells, since it replaces the number on the first icon. The
    // table gives hundredths of a percent: 2500 is shown as 25%.
    if (!usedUp && stageId() != breakSkyForBadges && !rewards.empty())  // here the count is the chance to get the item
      iconIn(widget("reward1"), 0.7f).setNumber(numberText(rewards[0].count.value_or(0) / 100) + "%");
    write("tickets", markup(20, COLOR_RICH::White, "消耗门票(" + std::to_string(held()) + "/" + stage["数量"] + ")"));
    // Caption and look ask the same question as the tap handler, so the button announces what it
    // will do.
    write("act text", hasTickets() ? "进入副本" : "购买门票");
    widget<Image>("act")->wear(hasTickets() ? "button.primary" : "button");
  }

 private:
  // The key into the stage table, stored in a text column of the activity's row.
  int stageId() const { return entry().row()["文字1|text1"]; }
  int held() const { return PackageInfo.getBagItemNumNotInBaiTanWithoutTimeOut(mydb_chuangtianguan_tbl[stageId()]["物品"]); }
  // A stage may ask for several tickets, so holding one isn't always enough.
  bool hasTickets() const { return held() >= mydb_chuangtianguan_tbl[stageId()]["数量"]; }

  // Checks the hero's money before asking, and claims the offer only after the player agrees. A
  // purchase is thus an ordinary claim of this activity's cell.
  void buyTicket() const {
    const TableRow offer = entry().row();
    const auto hero = PlayerPool.getHero();
    const bool badges = offer["子条目|subId"] == breakSkyForBadges;
    // The price in badges and the price in ingots stand in different columns.
    const std::int64_t price = badges ? offer["关键字1|key1"] : offer["关键字2|key2"];
    if (badges && hero->nowBadge < price) return PushMsg("充值徽章不足");
    if (!badges && hero->dwZhuGold < price) return PushMsg("元宝不足");
    const std::vector<Reward> goods = rewardsOf(entry());
    const int item = goods.empty() ? 0 : goods[0].itemId;
    // The confirmation keeps a copy of the entry, so what is claimed doesn't change if the card is
    // drawn anew with another one meanwhile.
    PushUI(UI_CommonTipBox(
        markup(20, COLOR_RICH::White, "是否花费" + std::to_string(price) + (badges ? "充值徽章" : "元宝") + "购买") +
            markup(20, itemColour(item), itemName(item)) + markup(20, COLOR_RICH::White, "？"),
        {.onOk = [offer = entry()] { claim(offer); }, .align = Align::centre}));
  }
};

class BreakSkyStages : public ActivityPage {
 public:
  BreakSkyStages() : ActivityPage("精彩活动27") {
    widget<List>("stages")->showBar(false);
    listen(breakSkyChanged, [this] { update(); });
    listen(itemsChanged, [this] { update(); });
    // Fresh details of this activity are followed by a new request 2_143, which is also sent when
    // the page is built. Details of other activities are ignored.
    listen(activityDetailTold, [this](int mainId) {
      if (mainId == record().subid) send_msg_2_143();
    });
    send_msg_2_143();
  }
  void draw(const ActivityDetailRecord&) override { list("stages").renew<StageCard>(cells(), {.gap = 8}); }
};

HostedPage<BreakSkyStages> page{{PageType::breakSky}, {}, {.banner = bannerLike("jingcaihuodong2/ctgjingyan.jpg")}};

}  // namespace
