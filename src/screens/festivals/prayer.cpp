/*
 * Shows a page on which the player prays for a discount and then buys one of three packs. The
 * packs, the discount and the counters are in newYearPrayer. The page clears it on opening, asks
 * the server for it, and redraws when prayerChanged or heroChanged reports news. Praying and
 * refreshing can change what a pack costs, so both go through awaitTerms(), which blocks the buy
 * buttons until the request has ended. A timer advances the online time every second and asks the
 * server again when another half hour is complete.
 */
#include "state/prayers.h"

#include "base/new_day.h"
#include "base/request_end.h"
#include "base/screen.h"
#include "engine/change.h"
#include "screens/dialogs.h"
#include "screens/kit/activity_hub.h"
#include "screens/kit/item_icon.h"
#include "screens/kit/waiting.h"
#include "world/roles.h"

namespace {

constexpr Ink white{20, COLOR_RICH::White}, green{20, COLOR_RICH::Green}, yellow{18, COLOR_RICH::Yellow};

TableRow pack(int place) { return mydb_xinnianqiyuan_tbl[newYearPrayer->packs[place]]; }
// The discount is in ten-thousandths: with 8000, a pack of 500 costs 400. The result can have a
// fraction, which draw() cuts off.
double priceOf(int place) { return pack(place)["礼包原价"] * newYearPrayer->nDiscount / 10000; }

class NewYearPray : public ActivityPage {
 public:
  NewYearPray() : ActivityPage("新春活动5") {
    *newYearPrayer = {};  // the packs and prices may have changed since the page was open
    onTap("pray", [this] { awaitTerms(Send_Msg_2_193()); });
    onTap("faster", [this] {
      // The price is fixed when the box is made, but the online time is checked at each call. The
      // text becomes empty when the hero has reached the full time by himself.
      const auto question = [price = rate("关键字2|key2")] {
        if (hasEnoughTime()) return std::string();
        return "是否花费" + price + "元宝快速增加30分钟在线时长，获得祈福折扣的机会";
      };
      PushUI(UI_CommonTipBox(question, {.onOk = Send_Msg_2_194}));
    });
    onTap("refresh", [this] {
      const std::string words = white("是否花费") + green(rate("关键字3|key3") + "元宝") + white("刷新礼包?");
      // The box remembers the packs that the player saw. If others have replaced them in the
      // meantime, the text becomes empty, because he would otherwise pay to replace packs he
      // hasn't seen.
      PushUI(UI_CommonTipBox([words, seen = newYearPrayer->packs] { return seen == newYearPrayer->packs ? words : ""; },
                             {.onOk = whileOpen([this] { awaitTerms(Send_Msg_2_196()); }), .align = Align::centre}));
    });
    onTap("rules", [this] { PushUI(UI_ActivityPumpkin_Explain(record().row()["活动内容描述|text1"])); });
    for (int place = 0; place < 3; ++place) onTap(nth("buy1", place), [place] { askToBuy(place); });
    FUN_Shader_MIZI(widget("faster"));
    listen(heroChanged, [this] { update(); });
    listen(prayerChanged, [this] {
      waiting.end();
      update();
    });
    every(1, [this] {
      tellTime();
      // Every half hour online brings another prayer, and a new day resets them. The server tells the numbers.
      const int halfHours = halfHoursIn(newYearPrayer->secondsOnline());
      // The comparison with told limits this to one request for a half hour, although the timer
      // runs every second: 1799 seconds give 0, 1800 give 1, and the change sends the request.
      if (changeTo(told, halfHours)) Send_Msg_2_197();
    });
    listen(dayBegan, [] { Send_Msg_2_197(); });
    waiting.ask(Send_Msg_2_197);
  }

  void draw(const ActivityDetailRecord&) override {
    const NewYearPrayRecord& prayer = *newYearPrayer;
    tellTime();
    // This takes the time that came with the record, not the running secondsOnline(). A half hour
    // completed since then still differs from told, so the timer notices it.
    told = halfHoursIn(prayer.onlineTime);
    if (root().visible()) introduce(0);  // 0: the page contains its own introduction
    // Until the record is known, a count of 0 would be misleading, so the line stays empty.
    write("left", prayer.known ? white("当前祈福剩余次数：") + green(prayer.nPrayTimes) : "");
    grey("pray", prayer.nPrayTimes == 0);
    // A discount of 8500 gives 8 tenths: the text says 8.5 and the badge shows the picture for 8.
    // With 10000 there are 10 tenths, which counts as no discount, and so does anything below
    // 1000.
    const int tenths = prayer.nDiscount / 1000;
    const bool cheaper = tenths > 0 && tenths < 10;
    write("discount", cheaper ? numberText(prayer.nDiscount / 1000.) + "折" : "暂无折扣");
    // Both conditions are needed. Once a pack is chosen and bought, the packs can no longer be
    // refreshed and the counters show nBuyTimes instead of 0.
    const bool chosen = prayer.nBuyTimes > 0 && prayer.nSelectCell;
    showIf(!chosen, "refresh");
    for (int place = 0; place < 3; ++place) {
      // The same whole number is shown and compared with the hero's ingots.
      const auto price = static_cast<std::int64_t>(priceOf(place));
      const bool there = prayer.known && pack(place);
      showIf(there, nth("slot1", place));
      if (there) iconIn(widget(nth("slot1", place)), 1.2f).setItemData(pack(place)["物品ID"], pack(place)["数量"].number());
      showIf(cheaper, nth("badge1", place));
      picture(nth("badge1", place), "res/UIEditor/Ostrel/xinchunhuodong/" + std::to_string(tenths) + "zhe.png");
      write(nth("price1", place), std::to_string(price) + "元宝");
      write(nth("counter1", place),
            "抢购(" + std::to_string(chosen ? prayer.nBuyTimes : 0) + "/" + pack(place)["限购次数"] + ")");
      // nSelectCell counts from 1, and 0 means that no pack is chosen. With 2, only the button at
      // place 1 remains.
      showIf(!prayer.nSelectCell || prayer.nSelectCell == place + 1, nth("buy1", place));
      grey(nth("buy1", place), !there || changing || PlayerPool.getHero()->dwZhuGold < price);
    }
  }

 private:
  // Only the first entry of the activity is used. Without entries the price reads "0".
  std::string rate(const char* column) const {
    const std::vector<TableRow>& entries = entriesOf(record().subid);
    return entries.empty() ? "0" : std::string(entries[0][column]);
  }

  // Keeps the player from buying until the answer has come, because it may change the packs and their prices.
  void awaitTerms(const Sent& sent) {
    // This is set before the update() at the end, so that the buy buttons turn grey at once.
    changing = true;
    // The result of the request is ignored: the buttons are released after a failure too, or the
    // page would stay blocked.
    sent.whenEnded(whileOpen([this](bool) {
      changing = false;
      update();
    }));
    update();
  }

  // Whether the hero has reached the online time that brings the last prayer.
  static bool hasEnoughTime() { return newYearPrayer->secondsOnline() >= NewYearPrayRecord::enough; }
  static int halfHoursIn(int seconds) { return seconds / (30 * 60); }

  void tellTime() const {
    const int seconds = newYearPrayer->secondsOnline();
    write("online", white("在线时长：") + green(g_GetActivitFormatTime(seconds)));
    const Ref<Image> fill = widget<Image>("progress fill");
    // The bar grows in proportion to the online time, and half of the required seconds show half
    // of its width.
    fill->showLeft(fill->size().width * static_cast<float>(seconds) / NewYearPrayRecord::enough);
    grey("faster", hasEnoughTime());
  }

  static void askToBuy(int place) {
    const auto buy = [place] { Send_Msg_2_195(place + 1); };
    // After a first purchase the pack is settled, so the question with its warning about the other
    // packs is skipped.
    if (newYearPrayer->nBuyTimes) return buy();
    const auto question = [place] {  // packs and prices change with the day
      const TableRow item = mydb_item_base_tbl[int(pack(place)["物品ID"])];
      return white("是否花费") + green(numberText(priceOf(place)) + "(现价)") + white("元宝购买选择") +
             green(item["物品名称|szName"]) + white("?\n") +
             yellow(
                 "请祈福3次之后购买礼包，可享受最大优惠！\n"
                 "购买本礼包之后今日将不可选择其他礼包，请慎重选择！\n");
    };
    PushUI(UI_CommonTipBox(question, {.onOk = buy}));
  }

  Waiting waiting{*this, "prayer"};
  // True from the sending of a prayer or a refresh until that request has ended.
  bool changing = false;
  int told = 0;  // the number of half hours for which the server has told the prayers
};

HostedPage<NewYearPray> page{{PageType::prayer}, {}, {.time = "活动倒计时："}};

}  // namespace
