/*
 * Sells the packs of the current day, which the player first pays for and then collects in a
 * separate step. The page picks the table rows that match the day and prize type in
 * LimitTreasureInfo, and each row reads its counts of bought and collected packs from there too.
 * When dayPacksChanged is raised, the page builds the rows again, so a tap changes no count here.
 */
#include "state/day_packs.h"

#include "base/screen.h"
#include "base/server_clock.h"
#include "screens/kit/activity_hub.h"
#include "screens/kit/button_words.h"
#include "screens/kit/reward_row.h"
#include "screens/kit/slots.h"
#include "state/activity_types.h"
#include "state/shop.h"

namespace {

class PackLine : public Row<TableRow> {
 public:
  PackLine() : Row("限时礼包1") {
    onTap("act", [this] { act(); });
  }

  void draw(const TableRow& pack) override {
    using namespace COLOR_RICH;
    g_InitItemCell(*this, {.slots = inRow("slot1", 4), .scale = 0.9f}, readRewards(pack["每日宝藏奖励"]));
    showIf(pack["是否双倍标签"] == 1, "double ingots");
    showIf(pack["是否双倍标签"] == 2, "double vip");
    const DayPacks::Count count = counts();
    // With a limit of 3 and 1 bought, 2 are left. The result doesn't go below 0 if more were
    // bought than the limit allows.
    const int limit = pack["限购次数"], left = std::max(limit - count.buynum, 0);
    write("left", markup(20, White, "可购买：") + markup(20, left ? Green : Red, std::to_string(left)) + markup(20, White, "次"),
          Align::centre);
    // Looks at the collected packs and not the bought ones. With a limit of 3, 3 bought and 2
    // collected, nothing is left to buy, but the button must remain for the last collection.
    const bool done = count.gotnum >= limit;
    showIf(done, "stamp");
    showIf(!done, "act");
    showIf(!done && isPaid(), "dot");
    writeOnButton(*this, "act", "act text",
                  markup(22, PaleGold, isPaid() ? "领  取" : "¥" + std::to_string(priceInYuan(pack["关联编号"]))));
  }

 private:
  // A pack without an entry counts as zero bought and zero collected. Being static, this also
  // serves the payment check below, which has no row to ask.
  static DayPacks::Count countsOf(const TableRow& pack) {
    const auto known = LimitTreasureInfo->infos.find(pack["档位"]);
    return known == LimitTreasureInfo->infos.end() ? DayPacks::Count() : known->second;
  }
  DayPacks::Count counts() const { return countsOf(entry()); }
  bool isPaid() const { return counts().buynum > counts().gotnum; }

  // A paid pack is collected before another can be bought. The check handed to doPaySDK holds its
  // own copies of the pack and of the count at the tap, so it doesn't depend on this row, and
  // reports success once the count has grown.
  void act() const {
    const TableRow pack = entry();
    if (isPaid()) return send_msg_28_125(pack["档位"]);
    doPaySDK(pack["关联编号"], std::max<int>(pack["充值类型"], 1),
             [pack, bought = counts().buynum] { return countsOf(pack).buynum > bought; });
  }
};

class Activity_LimitTreasure_Main : public Page {
 public:
  explicit Activity_LimitTreasure_Main(ActivityMenu menu) : Page("限时礼包") {
    onTap("close", Sound::close, [this] { close(); });
    // If several activities of this type are open in the menu, the last one sets the picture.
    for (const int mainId : ActivityInfo->openIn(menu))
      if (pageTypeOf(mainId) == PageType::dayPacks)
        picture("title art", "res/UIEditor/Ostrel/xianshilibao/" + mydb_huodongzhu_tbl[mainId]["资源图片|strTitlePath"] + ".png");
    listen(dayPacksChanged, [this] { update(); });
    every(1, [this] { tellTime(); });
    tellTime();
    update();
  }

  void update() override {
    std::vector<TableRow> packs;
    for (const TableRow pack : mydb_xianshizhigou_tbl)
      if (pack["时间"] == LimitTreasureInfo->dayindex && pack["奖励类型"] == LimitTreasureInfo->prizetype) packs.push_back(pack);
    list("offers").renew<PackLine>(packs, {.gap = 8});
  }

 private:
  void tellTime() const {
    using namespace COLOR_RICH;
    write("time", markup(20, White, "剩余时间：") + markup(20, Green, g_GetActivitFormatTime(server.untilMidnight())),
          Align::right);
  }
};

Slot<Activity_LimitTreasure_Main> page{[] { return page.open(ActivityMenu::LimitTreasure); }};
// Both menus share one slot and the same packs; the menu passed on affects just the title picture.
const ActivityOpener openers[] = {{ActivityMenu::LimitTreasure, [] { return page.open(ActivityMenu::LimitTreasure); }},
                                  {ActivityMenu::LimitTreasure_Loop, [] { return page.open(ActivityMenu::LimitTreasure_Loop); }}};

}  // namespace
